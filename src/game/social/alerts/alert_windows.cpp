#include "game/social/alerts/alert_windows.h"

#include <algorithm>
#include <array>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/progress/levels/reward_tiles.h"
#include "game/progress/missions/heads/mission_heads.h"
#include "game/social/alerts/alert_art.h"
#include "game/social/alerts/faction_alert_controller.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/banners/honours.h"
#include "game/windows/pay/server_request.h"

namespace quennary {
namespace {

constexpr int kPirateFleet = -2;
constexpr size_t kSectorRows = 3;
constexpr float kVictoryEmblem = 330;
constexpr Duration kStatusPause = 2500ms;

int ownFaction() { return Global::basePlayer->getFactionId(); }

/// 1 or 2; 0 for anybody else, and without an outpost.
int outpostOwner(const AlertSector& sector) {
  const SectorPtr known = Global::getSector()->getSector(sector.getSector());
  const int owner = known && known->hasOutpost() ? known->getOutpost()->getOwnerFaction() : 0;
  return owner == 1 || owner == 2 ? owner : 0;
}

}  // namespace

AlertWindow::AlertWindow(const char* scriptName)
    : UIWindow({.name = scriptName, .art = "UI_FACTION_ALERT_VIEW_BG", .atlas = "faction_alert_dynamic"}) {}

FactionAlertController& AlertWindow::alert() { return FactionAlertController::get(); }

void AlertWindow::closed() {
  if (const std::function<void()> call = std::exchange(whenClosed_, nullptr)) call();
}

void AlertWindow::addView(std::string_view model, int backgroundFaction) {
  setVisible("faction1", backgroundFaction == 1);
  setVisible("factionp", backgroundFaction == kPirateFleet);
  setVisible("faction2", backgroundFaction != 1 && backgroundFaction != kPirateFleet);
  view_ = ui->get<Container>("content")->add(Global::models->getClip(model));
}

void AlertWindow::fillHead() const {
  view_->part("factioniconheader_1")->visible = ownFaction() == 1;
  view_->part("factioniconheader_2")->visible = ownFaction() != 1;
  view_->text("title2")->setText(Global::_ln(fmt::format("factionalert.faction{}.title", ownFaction())));
}

void AlertWindow::countDownTo(double serverTime) {
  const auto write = [this, serverTime] {
    const double left = timeUntilAlert(serverTime);
    view_->text("timeleft")->setText(Utils::timeToCountDown(left));
    return left > 0;
  };
  write();
  Global::engine->clock.every(whileOpen_, 1s, [this, write] {
    if (!write()) hide();
  });
}

void UINextFactionAlert::show() {
  if (alert().hasAlert() && !isOpen()) open();
}

void UINextFactionAlert::build() {
  addView("UI_FACTION_ALERT_NEXT_VIEW", ownFaction());
  fillHead();
  countDownTo(alert().getStartTime());
}

void UIFactionAlert::show() {
  if (alert().isRunning() && !isOpen()) open();
}

void UIFactionAlert::build() {
  const FactionAlertController& model = alert();
  const int kind = model.getType();
  if (kind == AlertKind::battleFleet) {
    addView("UI_FACTION_ALERT_BATTLEFLEET_VIEW", model.getFleetFactionId());
    fillFleet();
  } else {
    addView(kind == AlertKind::totalDomination ? "UI_FACTION_ALERT_VIEW_TOTALDOM" : "UI_FACTION_ALERT_VIEW",
            ownFaction());
    view_->text("objective")->setText(alertText(kind, ".title"));
    view_->text("objectivetitle")->setText(alertText(kind, ".text"));
    view_->text("solar")->setText(groupedGain(model.getSolarReward()));
    view_->text("dp")->setText(groupedGain(model.getDpReward()));
    view_->text("keys")->setText(groupedGain(model.getKeyReward()));
    fillStandings();
  }
  fillHead();
  countDownTo(model.getEndTime());
  model.refresh();
  Global::engine->clock.every(whileOpen_, kStatusPause, [this, kind] {
    if (alert().getType() != kind) return hide();
    alert().refresh();
    if (kind != AlertKind::battleFleet) fillStandings();
  });
}

void UIFactionAlert::fillFleet() const {
  const int fleet = alert().getFleetFactionId();
  const bool pirates = fleet == kPirateFleet;
  view_->part("titlebg_p")->visible = pirates;
  view_->part("titlebg_1")->visible = fleet == 1;
  view_->part("titlebg_2")->visible = !pirates && fleet != 1;
  showScene(*view_, pirates ? Scene::pirateFleet : fleet == 1 ? Scene::redFleet : Scene::greenFleet);
  const char* const whose = pirates ? "pirate" : fleet == ownFaction() ? "own" : "enemy";
  view_->text("header")->setText(Global::_ln(fmt::format("faction{}.name", fleet)) + " " +
                                 Global::_ln("faction_alert.fleet_incoming.text"));
  view_->text("infotext")->setText(Global::_ln(fmt::format("faction_alert.{}_fleet_incoming.text", whose)));
  view_->text("info")->setText(Global::_ln(pirates ? "faction_alert.pirate_fleet_incoming_info.text"
                                                   : "faction_alert.fleet_incoming_info.text"));
}

void UIFactionAlert::fillStandings() const {
  const std::vector<AlertSector>& sectors = alert().getSectors();
  if (alert().getType() == AlertKind::totalDomination) {
    for (const int owner : {0, 1, 2})
      view_->text(fmt::format("faction_{}", owner))
          ->setText(std::to_string(std::ranges::count(sectors, owner, outpostOwner)));
    return;
  }
  for (size_t place = 0; place < kSectorRows; ++place) {
    const auto row = view_->clip(fmt::format("row{}", place + 1));
    row->visible = place < sectors.size();
    if (!row->visible) continue;
    const AlertSector& sector = sectors[place];
    row->text("sectorname")->setText(alertSectorName(sector.getSector()));
    for (const int faction : {1, 2}) {
      row->text(fmt::format("pilot_count_faction_{}", faction))
          ->setText(std::to_string(sector.getPlayerCount(faction)));
      row->part(fmt::format("faction_{}", faction))->visible = outpostOwner(sector) == faction;
    }
  }
}

UIFactionAlertCollect::UIFactionAlertCollect() : AlertWindow("alert-reward") {
  options.art = "UI_FACTION_ALERT_REWARD";
  Dispatcher& dispatcher = *Global::dispatcher;
  dispatcher.addEventListener(scope_, FactionAlertEvent::COLLECT, [this] {
    if (UIMissionHeads* const heads = UIMissionHeads::current()) heads->removeAlertHead();
    if (alert().isWon()) open();
  });
}

void UIFactionAlertCollect::offer() {
  UIMissionHeads* const heads = UIMissionHeads::current();
  if (heads && alert().isWon() && !isOpen() && !asking_)
    heads->addAlertRewardHead(alert().getWinningFaction(), [this] { show(); });
}

void UIFactionAlertCollect::show() {
  if (isOpen() || std::exchange(asking_, true)) return;
  sendRequest(scope_, {.send = [] { Global::requests->collectFactionReward(); },
                       .answer = "onFactionAlertCollected",
                       .done = [this](const Value&) { asking_ = false; },
                       .explain =
                           [this](const Value&) {
                             // It has been collected elsewhere.
                             alert().next();
                             return false;
                           },
                       .failed =
                           [this] {
                             // The head went with the tap.
                             asking_ = false;
                             offer();
                           }});
}

void UIFactionAlertCollect::build() {
  showScene(*ui, Scene::glory);
  setText("title", Global::_ln("factionalert.won.title") + " " + Global::_ln("factionalert.won.text"));
  setText("header", Global::_ln(fmt::format("factionalert.faction{}_won.text", ownFaction())));
  setText("rewardinfo", Global::_ln(fmt::format("factionalert.won{}.desc", ownFaction())));
  showHonour(whileOpen_, *ui->clip("emblem"), Honour::victory, kVictoryEmblem);
  landEmblem(whileOpen_, ui->part("emblem"), *ui->clip("light"), kVictoryLight);
  std::vector<RewardItem> rewards{{RewardItem::Kind::solar, double(alert().getSolarReward())},
                                  {RewardItem::Kind::dp, double(alert().getDpReward())}};
  for (const int kind : alert().getCollectedKeys()) {
    const ItemType& key = Global::basePlayer->getItemTypeByName(fmt::format("Keycard{}", kind));
    if (key) rewards.push_back(RewardItem::ofType(key.id, 0));
  }
  showRewards(whileOpen_, *ui->clip("rewards"), rewards, 0.7);
  mainButton("sharebtn", [this] { close(); });
}

void UIFactionAlertCollect::close() {
  if (isOpen() && ui) collectRewards(*ui->clip("rewards"));
  AlertWindow::close();
}

void UIFactionAlertCollect::dismissed() {
  if (alert().isWon()) alert().next();
}

}  // namespace quennary
