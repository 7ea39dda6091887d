/*
 * Sends a new pilot name to the account service and acts on the answer. The base class owns the
 * field, the busy state and both signal handlers; once the name is accepted it calls renamed(), in
 * which each derived window tells the account what comes next. A refused name leaves the window
 * open for another try.
 */
#include "game/account/inside/pilot_name_windows.h"

#include "display/stage.h"
#include "game/account/account_authentication.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/tutorial/talks/npc_dialog.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr double kBubbleGrowth = 0.35, kInputFade = 0.15;

}  // namespace

PilotNameWindow::PilotNameWindow(AccountAuthentication& account, std::string_view clip)
    : AccountWindow(account, clip),
      problem_(std::make_shared<InputErrorField>(ui->clip("error_service"), nullptr)),
      nick_(*ui, {"input_nick", "label_nick", "box_nick", "Registrierung_12"},
            RegisterInputValidator::nickBubbles(*ui)) {
  button("ok_btn", [this] { submit(); });
  sendFrom(nick_.input, [this] { submit(); });
  account.updateManager.nickUpdated.connect(scope_, [this](const AccountEvent&) {
    // Busy ends first, since renamed() hands over to the account and nothing here should touch the
    // window after that.
    showBusy(false);
    renamed();
  });
  account.updateManager.nickFailed.connect(scope_, [this](const AccountEvent& event) {
    showBusy(false);
    // A code that the name field doesn't take up is shown in the general bubble instead.
    if (!nick_.refuse(event.errorCode)) problem_->display();
  });
  showBusy(false);
}

void PilotNameWindow::submit() {
  // Both the button and the field's send key lead here, so busy_ keeps a second request from going
  // out.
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
  options.blackout = 0;
  options.fullScreen = true;
}

void UINickCompletion::opened() {
  PilotNameWindow::opened();
  ui->alpha = 0;
  UINpcDialog& leader = Global::gpuUI->get<UINpcDialog>();
  // The form fades in only after the leader's callback: with a delay of 0.35 and a fade of 0.15 it
  // is fully visible 0.5 later.
  leader.showEmpty(
      [this] { stage()->motion().tween(whileOpen_, ui, kInputFade).to("alpha", 1).delay(kBubbleGrowth); });
  leader.hideWith(whileOpen_);
}

void UINickCompletion::place() {
  // The base places the window first, as its y is then replaced by the bottom of the stage.
  PilotNameWindow::place();
  y = stage()->stageHeight();
}

void UINickCompletion::renamed() {
  Global::getMetrics()->trackTutorial("tutorial_enterusername");
  // done_ belongs to this window and may be empty; it runs before the account is told that the
  // name is complete.
  if (done_) done_();
  account_.nickCompleted();
}

UIForceNameChange::UIForceNameChange(AccountAuthentication& account)
    : PilotNameWindow(account, "UI_NAMECHANGE") {
  options.blackout = Global::gamestate->isInState(GAMESTATE_SPACE) ? 0.7f : 0;
}

void UIForceNameChange::renamed() { account_.nameChanged(); }

}  // namespace quennary
