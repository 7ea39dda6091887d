#include "game/social/alliances/space/stock_windows.h"

#include "controls/theme.h"
#include "game/assets/pictures/pictures.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/space/outposts/outpost_levels.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/pay/server_request.h"

namespace quennary {
namespace {

constexpr char kBattlestarAtlas[] = "upgrade_outpost_dynamic";
constexpr int kLevelMarks = 9, kMarksPerSize = 3;

constexpr std::pair<const char*, int> kDecoders[] = {{"attack", alliance_rules::kAttackDecoding},
                                                     {"raid", alliance_rules::kRaidDecoding}};

}  // namespace

AllianceStockWindow::AllianceStockWindow(std::string id, std::string art, std::string atlas)
    : UIWindow({.name = std::move(id),
                .art = std::move(art),
                .atlas = std::move(atlas),
                .frame = Frame::standard}) {}

void AllianceStockWindow::showWhenStocked() {
  if (!AllianceController::get().getCurrent())
    return Global::basePlayer->part<NotificationController>().show(Global::_ln("alliance.members_only.text"));
  sendRequest(scope_, {.send = [] { AllianceController::get().getInventory().requestInventory(true); },
                       .answer = "onAllianceInventoryRequested",
                       .about = options.name,
                       .done = [this](const Value&) { open(); }});
}

void AllianceStockWindow::opened() {
  UIWindow::opened();
  fill();
  for (const auto notice : {AllianceEvent::INVENTORY_LIST, AllianceEvent::INVENTORY_LIST_UPDATE})
    Global::dispatcher->addEventListener(whileOpen_, notice, [this] { fill(); });
  Global::dispatcher->addEventListener(whileOpen_, ChangeLevelEvent::onLevelChange, [this] { hide(); });
  for (const auto notice : {AllianceEvent::LEAVED, AllianceEvent::KICKED, AllianceEvent::DISSOLVE})
    Global::dispatcher->addEventListener(whileOpen_, notice, [this] { hide(); });
}

void AllianceStockWindow::showItem(int item, const ItemParts& parts, float scale) {
  const bool has = item != 0 && AllianceController::get().getInventory().getItem(item).amount > 0;
  for (const std::string& part : parts.withItem) setVisible(part, has);
  for (const std::string& part : parts.withoutItem) setVisible(part, !has);
  setText(parts.amount, has ? "1/1" : "0/1");
  ui->text(parts.amount)->setColor(has ? theme::kSuccess : theme::kWarning);
  if (parts.picture.empty()) return;
  const auto holder = ui->clip(parts.picture);
  if (item == 0) return setText(parts.title, "");
  if (holder->find("picture")) return;
  const std::string type = Global::basePlayer->getItemType(item).name;
  setText(parts.title, Global::_ln(type + ".name"));
  const auto picture = holder->add(make<LoaderImage>("station/podest", type, true));
  picture->name = "picture";
  picture->setScale(scale);
}

void AllianceStockWindow::confirmButton(std::string_view path, ServerMessage answer,
                                        std::function<void()> send) {
  button(path, [this, answer, send = std::move(send)] {
    // The stock tells refusals of what is paid from it.
    const auto explain = [answer](const Value&) { return answer == "onUpdateAllianceInventory"; };
    sendRequest(scope_, {.send = send, .answer = answer, .explain = explain});
    hide();
  });
}

UIBattlestarConstructionWindow::UIBattlestarConstructionWindow()
    : AllianceStockWindow("battlestar-construction", "UI_BATTLESTAR_CONSTRUCTION", kBattlestarAtlas) {}

void UIBattlestarConstructionWindow::build() {
  confirmButton("btn", "onOutpostConstructionStarted", [] { Global::requests->constructOutpost(); });
  // Somebody else was quicker.
  Global::dispatcher->addEventListener(
      whileOpen_, OutpostEvent::CONSTRUCTION_STARTED, [this](const OutpostEvent& event) {
        if (event.outpost->getSector() == Global::getSector()->getCurrent()->getName()) hide();
      });
}

void UIBattlestarConstructionWindow::fill() {
  showItem(
      alliance_rules::battlestarKit(Global::basePlayer->getFactionId()),
      {"icon", "itemname", "itemamount", {"btn", "btn_label"}, {"itemneedfail_title", "itemneedfail_desc"}});
}

UIBattlestarUpgradeWindow::UIBattlestarUpgradeWindow()
    : AllianceStockWindow("battlestar-upgrade", "UI_BATTLESTAR_UPGRADE", kBattlestarAtlas) {}

void UIBattlestarUpgradeWindow::build() {
  const SectorPtr sector = Global::getSector()->getCurrent();
  const OutpostModel* const outpost = sector->getOutpost().get();
  // Without an outpost it shows what a first one of the player's faction needs.
  const int size = outpost ? sector->getMaxSize() : 1;
  const int level = outpost ? outpost->getLevel() : 1;
  const auto& levels = Global::basePlayer->part<OutpostUpgradeBlueprints>();
  const OutpostUpgradeLevel now = levels.getUpgradeLevel(OutpostModel::BATTLESTAR, level);
  const OutpostUpgradeLevel next = levels.getUpgradeLevel(OutpostModel::BATTLESTAR, level + 1);
  const int faction = outpost ? outpost->getOwnerFaction() : Global::basePlayer->getFactionId();
  kit_ = next ? alliance_rules::battlestarUpgradeKit(size, faction, level + 1) : 0;

  setVisible("class_1", size == 1);
  setVisible("class_2", size == 2);
  setText("details/currentlevellabel",
          fmt::format("{} ({})", Global::_ln("outpost_currentlevel.title"), level));
  setText("details/nextlevellabel", fmt::format("{} ({})", Global::_ln("outpost_nextlevel.title"),
                                                !next ? "MAX" : std::to_string(level + 1)));
  const auto showGain = [&](const std::string& row, int (OutpostUpgradeLevel::*figure)() const,
                            std::string (*write)(double)) {
    setText("details/" + row + "/c2", write((now.*figure)()));
    setText("details/" + row + "/currentcargo",
            !next ? Global::_ln("maxium_short.text") : write((next.*figure)()));
  };
  showGain("r1", &OutpostUpgradeLevel::getShield, Utils::numberFormat);
  showGain("r2", &OutpostUpgradeLevel::getVolume, Utils::numberFormat);
  showGain("r3", &OutpostUpgradeLevel::getOwnerFee, percentText);
  const int before = kMarksPerSize * (size - 1);
  for (int mark = 1; mark <= kLevelMarks; ++mark)
    setVisible(fmt::format("levelbar/level_{}", mark), mark > before && mark < before + level);
  confirmButton("upgradebtn", "onOutpostUpgradeStarted", [] { Global::requests->upgradeOutpost(); });
}

void UIBattlestarUpgradeWindow::fill() {
  showItem(kit_, {"ship",
                  "itemname",
                  "itemamount",
                  {"upgradebtn", "upgradelabel", "upgradeicon"},
                  {"itemneedfail_title"}});
}

UIInstallJumpgateLock::UIInstallJumpgateLock()
    : AllianceStockWindow("gate-lock", "UI_JUMPGATE_LOCK_DIALOG") {}

void UIInstallJumpgateLock::build() {
  confirmButton("btn", "onUpdateAllianceInventory", [] { Global::requests->lockJumpgate(); });
}

void UIInstallJumpgateLock::fill() {
  // The catalogue's name and picture of this item type are those of a player's own stock.
  showItem(alliance_rules::kConstructionKit,
           {"", "", "itemamount", {"btn", "btn_label"}, {"itemneedfail_title", "itemneedfail_desc"}});
}

UIDecodeJumpgateLock::UIDecodeJumpgateLock()
    : AllianceStockWindow("gate-decode", "UI_JUMPGATE_DECODE_DIALOG") {}

void UIDecodeJumpgateLock::show(const Sector& sector) {
  if (sector.isUnlocked() || sector.isWaitingForUnlock())
    return Global::basePlayer->part<NotificationController>().show(Global::_ln(
        sector.isUnlocked() ? "alliance.gate_open_for_others.text" : "alliance.decoder_at_work.text"));
  sectorId_ = sector.getId();
  showWhenStocked();
}

void UIDecodeJumpgateLock::build() {
  for (const auto& [word, type] : kDecoders)
    confirmButton(fmt::format("btn_{}", word), "onUpdateAllianceInventory", [this, type] {
      const SectorPtr sector = Global::getSector()->getSectorByID(sectorId_);
      if (sector && sector->isLocked()) Global::requests->unlockJumpGate(sectorId_, type);
    });
}

void UIDecodeJumpgateLock::fill() {
  for (const auto& [stem, type] : kDecoders) {
    const std::string word = stem;
    showItem(alliance_rules::decoderItem(type),
             {"icon_" + word,
              "itemname_" + word,
              "itemamount_" + word,
              {"btn_" + word, "btn_" + word + "_label"},
              {"itemneedfail_" + word + "_title"}},
             0.66f);
  }
}

}  // namespace quennary
