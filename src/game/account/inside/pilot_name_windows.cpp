#include "game/account/inside/pilot_name_windows.h"

#include "display/stage.h"
#include "game/account/account_authentication.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/metrics_tracker.h"

namespace quennary {
namespace {

constexpr double kArrival = 0.35;
constexpr float kOutside = -320;

}  // namespace

PilotNameWindow::PilotNameWindow(AccountAuthentication& account, std::string_view clip)
    : AccountWindow(account, clip),
      problem_(std::make_shared<InputErrorField>(ui->clip("error_service"), nullptr)),
      nick_(*ui, {"input_nick", "label_nick", "box_nick", "Registrierung_12"},
            RegisterInputValidator::nickBubbles(*ui)) {
  button("ok_btn", [this] { submit(); });
  sendFrom(nick_.input, [this] { submit(); });
  account.updateManager.nickUpdated.connect(scope_, [this](const AccountEvent&) {
    showBusy(false);
    renamed();
  });
  account.updateManager.nickFailed.connect(scope_, [this](const AccountEvent& event) {
    showBusy(false);
    if (!nick_.refuse(event.errorCode)) problem_->display();
  });
  showBusy(false);
}

void PilotNameWindow::submit() {
  if (busy_ || !nick_.complete()) return;
  problem_->hide();
  showBusy(true);
  account_.updateManager.activateNick(nick_.text());
}

void PilotNameWindow::showBusy(bool busy) {
  busy_ = busy;
  showWaiting("registerprogressanim", {"ok_btn", "okbtnlabel"}, busy);
}

UINickCompletion::UINickCompletion(AccountAuthentication& account, std::function<void()> done)
    : PilotNameWindow(account, "UI_NICKCOMPLETION"), done_(std::move(done)) {
  options.blackout = 0.2f;
  options.align = ALIGN_BOTTOM_LEFT;
  const bool second = Global::getBasePlayer()->getFactionId() == 2;
  ui->find(second ? "speaker1" : "speaker2")->visible = false;
}

void UINickCompletion::opened() {
  PilotNameWindow::opened();
  for (const char* speaker : {"speaker1", "speaker2"})
    stage()->motion().tween(scope_, ui->find(speaker), kArrival).from("x", kOutside);
}

void UINickCompletion::renamed() {
  Global::getMetrics()->trackTutorial("tutorial_enterusername");
  if (done_) done_();
  account_.nickCompleted();
}

UIForceNameChange::UIForceNameChange(AccountAuthentication& account)
    : PilotNameWindow(account, "UI_NAMECHANGE") {
  options.blackout = Global::gamestate->isInState(GAMESTATE_SPACE) ? 0.7f : 0;
}

void UIForceNameChange::renamed() { account_.nameChanged(); }

}  // namespace quennary
