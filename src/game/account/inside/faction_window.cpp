/*
 * Lets the player pick a side and a server, then creates a guest account or completes an announced
 * one with them. Touches and arrow keys lead to press, the server list to chooseServer, and start
 * sends what both have left in faction_ and server_. From then on busy_ blocks further choices
 * until failed clears it. The scene behind owns the moving border, and place reads it to keep each
 * panel over its side.
 */
#include "game/account/inside/faction_window.h"

#include <algorithm>

#include "base/random.h"
#include "controls/press.h"
#include "controls/theme.h"
#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/account/inside/server_list.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/core/version.h"
#include "game/services/analytics/account_reports.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/toolkit/tweens.h"
#include "platform/window.h"

namespace quennary {
namespace {

constexpr double kChange = 0.3;
constexpr float kBehind = 0.8f, kMargin = 20;
constexpr float kPanelAbove = 190;  // its middle above the lower edge of the buttons
constexpr const char* kPanels[] = {"faction_r", "faction_g"};

// The first server whose id matches the proposal wins; without a match it is the fallback entry.
// The result refers into `servers`, so it has to be copied, as chooseServer does, if it is to
// outlive that.
const Value& proposedServer(const Value& servers) {
  const std::string proposed = servers["preselect_server"].text();
  for (const auto& [code, continent] : servers["continents"].entries())
    for (const Value& server : continent.items())
      if (server["server_id"].text() == proposed) return server;
  return servers["fallback"];
}

}  // namespace

bool UISelectFaction::usable(const Value& servers) {
  // This tests the very server that the constructor will choose, so a fallback without an id makes
  // the answer false as well.
  return !proposedServer(servers)["server_id"].text().empty();
}

UISelectFaction::UISelectFaction(AccountAuthentication& account, const Value& servers)
    : AccountWindow(account, "UI_SELECTFACTION"),
      scene_(make<FactionScene>()),
      problem_(std::make_shared<InputErrorField>(ui->clip("start/error_service"), nullptr)),
      servers_(servers) {
  options.blackout = 0;
  insert(scene_, 0);
  scene_->onTouch(scope_, [this](TouchEvent& event) {
    const int side = scene_->sideAt(event.changed.place);
    scene_->point(event.left || busy_ ? 0 : side);
    // A tap counts for the side on which it began, while the highlight follows the current place.
    // The border may still be moving between the two.
    if (event.tapped()) press(scene_->sideAt(event.changed.began));
  });
  scene_->setHandCursor(true);
  ui->find("head")->touchable = false;
  for (const int faction : {1, 2})
    ui->find(kPanels[faction - 1])->onTouch(scope_, [this, faction](TouchEvent& event) {
      // Panels answer for their own side wherever they are touched, even where one reaches across
      // the border.
      scene_->point(event.left || busy_ ? 0 : faction);
      if (event.tapped()) press(faction);
    });

  ui->find("servers/changeserverbtn")->visible = !Global::version->isReviewVersion();
  // Whoever knows what to do only has to press enter.
  button("start/guest_btn", [this] { start(); });
  button("other/login_btn", [this] { account_.displayLoginUI(); });
  button("servers/changeserverbtn", [this] { openServers(); });
  // Both managers are heard because an attempt that begins as a registration can go on as a login,
  // see failed().
  const auto hear = [this](const AccountEvent& event) { failed(event.errorCode); };
  account.registerManager.failed.connect(scope_, hear);
  account.loginManager.failed.connect(scope_, hear);

  chooseServer(proposedServer(servers));
  // The value acts as the chance of side 2: with 0.3, about three windows in ten open with that
  // side chosen.
  const bool second = Random(uint64_t(wallMilliseconds())).real() < servers["preselect_faction"].real();
  // This calls select and not press, so the proposal makes no click and isn't reported as the
  // player's choice. As the scene's first choice it also takes effect at once, and a duration of 0
  // does the same for the panels.
  select(second ? 2 : 1);
  showPanels(0);
  showBusy(false);
}
UISelectFaction::~UISelectFaction() = default;

void UISelectFaction::opened() {
  AccountWindow::opened();
  // Being static, this is shared by all windows of this kind: the greeting is played once in a run
  // of the program.
  static bool greeted = false;
  if (!std::exchange(greeted, true)) Global::sounds->play("Registrierung_01", 0.5);
}

/// Its parts keep to their places of the screen, whatever shape that has.
void UISelectFaction::place() {
  const Stage& stage = *Global::engine->stage;
  const float scale = Global::resizer->globalScale();
  ui->setScale(scale);
  // Positions are in units of the scaled clip: a stage 1600 wide at scale 0.8 offers 2000.
  const float width = stage.stageWidth() / scale, height = stage.stageHeight() / scale;
  // `corner` tells which point of the group's ground comes to stand on `at`, as parts of its size.
  // With {0.5, 1}, a ground of 300 by 100 at {1000, 980} puts the group at 850, 880. Only the
  // ground is measured, so other contents don't shift the group.
  const auto stand = [&](const char* part, Point at, Point corner) {
    const DisplayObjectPtr group = ui->find(part), ground = ui->find(std::string(part) + "/ground");
    group->moveTo(std::round(at.x - ground->width() * corner.x),
                  std::round(at.y - ground->height() * corner.y));
  };
  const float foot = height - kMargin;
  stand("head", {width / 2, kMargin}, {0.5f, 0});
  stand("servers", {kMargin, foot}, {0, 1});
  stand("start", {width / 2, foot}, {0.5f, 1});
  stand("other", {width - kMargin, kMargin}, {1, 0});  // the sound switch has the corner below
  for (const int faction : {1, 2})
    ui->find(kPanels[faction - 1])->moveTo(scene_->middleOf(faction) / scale, foot - kPanelAbove);
}

void UISelectFaction::select(int faction) {
  faction_ = faction;
  scene_->choose(faction);
}

void UISelectFaction::press(int faction) {
  // The scene stays touchable while the server list is open, so the list has to be asked for here
  // too.
  if (busy_ || list_) return;
  playClick(*this);
  AccountReports::tutorialStep(AccountReports::kFactionSelected);
  // Pressing the chosen side again still clicks and is reported, but starts no sound or movement
  // of its own.
  if (faction == faction_) return;
  Global::sounds->play(faction == 1 ? "Registrierung_18" : "Registrierung_19", 0.5);
  select(faction);
  showPanels(kChange);
}

void UISelectFaction::showPanels(double seconds) {
  // A quick second choice drops the tweens of the first, which would otherwise pull the same
  // properties the other way.
  motion_.reset();
  for (const int faction : {1, 2}) {
    const auto panel = ui->clip(kPanels[faction - 1]);
    const bool chosen = faction == faction_;
    const auto turn = [&](const DisplayObjectPtr& part, std::string_view property, double value) {
      Tweens::to(motion_, part, {{property, value}}, seconds, Ease::quadOut);
    };
    turn(panel, "scale", chosen ? 1 : kBehind);
    turn(panel->find("bg/active"), "alpha", chosen ? 1 : 0);
    turn(panel->find("bg/inactive"), "alpha", chosen ? 0 : 1);
  }
  // The button is in the colour of the side for which one starts.
  ui->find("start/guest_btn")->tint = faction_ == 1 ? theme::kFaction1 : theme::kFaction2;
}

bool UISelectFaction::pressed(const KeyInput& key) {
  // The arrows are used up here even while busy, when press() ignores them. With the list open
  // they go on to the base class.
  if (key.down && !list_ && (key.key == Key::left || key.key == Key::right)) {
    press(key.key == Key::left ? 1 : 2);
    return true;
  }
  return AccountWindow::pressed(key);
}

void UISelectFaction::openServers() {
  if (busy_) return;
  Global::sounds->play("Registrierung_14", 0.5);
  AccountReports::tutorialStep(AccountReports::kServerSelected);
  list_ = make<ServerList>(account_, servers_["continents"], server_, [this](const Value& server) {
    // An empty value keeps the server chosen before. list_ is emptied in either case, because
    // press() and pressed() take a set list_ for an open one.
    if (!server.isNone()) chooseServer(server);
    std::exchange(list_, nullptr)->hide();
    ui->visible = true;
  });
  ui->visible = false;
  list_->open();
  list_->hideWith(scope_);
}

void UISelectFaction::chooseServer(const Value& server) {
  server_ = server;
  ui->text("servers/server_name")->setText(server["name"].text());
}

void UISelectFaction::start() {
  if (busy_) return;
  problem_->hide();
  // Busy comes before the request, since failed() ignores errors that arrive while the window
  // isn't busy.
  showBusy(true);
  const std::string server = server_["server_id"].text();
  if (account_.userUpdateData().isNone())
    account_.registerManager.createGuestAccount(faction_, server);
  else
    account_.registerManager.externalComplete(faction_, server);
}

void UISelectFaction::failed(const std::string& code) {
  if (!busy_) return;  // a login that the player has turned away from
  if (code == refusal::kRefused) {
    // An earlier registration has worked, but its answer was lost. There is nothing left to complete, and
    // what was no login before may be one now. A guest is whoever this device belongs to.
    const bool guest = account_.userUpdateData().isNone();
    account_.setUserUpdateData({});
    account_.loginManager.forgetRefusals();
    // If a login gets under way, the window stays busy, and a failure of that login comes back to
    // this method. Otherwise the refusal is shown like any other error.
    if (guest ? account_.loginManager.deviceLogin() : account_.loginManager.autoLogin()) return;
  }
  showBusy(false);
  problem_->display();
}

void UISelectFaction::showBusy(bool busy) {
  busy_ = busy;
  scene_->setLeaving(busy);
  showWaiting("start/loginprogressanim", {"start/guest_label"}, busy);
  // Whoever has an account without a side completes that one, and nobody gets into two at once.
  const bool login = !busy && account_.userUpdateData().isNone();
  ui->find("other/login_btn")->visible = ui->find("other/login_label")->visible = login;
}

}  // namespace quennary
