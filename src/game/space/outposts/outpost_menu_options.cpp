#include <algorithm>

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/social/alliances/space/stock_windows.h"
#include "game/space/outposts/outpost.h"
#include "game/space/outposts/outpost_menu.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/outpost_upgrade.h"
#include "game/space/outposts/transfers/transfer_orders.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"

// The panel of a finished outpost: upgrade, fees and material transfer.
namespace quennary {
namespace {

constexpr float kOptionPitch = 80;  // from row to row
constexpr Duration kCollectedNote = 2s;

}  // namespace

void UIOutpostMenu::prepareReadyOptions() {
  feeBarWidth_ = art_->part("ready_options/collect/bar")->width();
  firstRow_ = art_->part("ready_options/upgrade")->y;
  for (const char* part :
       {"upgrade/label", "upgrade_progress/label", "upgrade_progress/time_label", "upgrade_progress/bar",
        "transfer/label", "collect/word", "collect/label", "collect/amount_label", "collect/bar"})
    art_->clip("ready_options")->part(part)->touchable = false;
  onPressed("ready_options/upgrade/btn", [this] { openUpgrade(); });
  onPressed("ready_options/upgrade_progress/btn", [this] { speedUpUpgrade(); });
  onPressed("ready_options/collect/btn", [this] { collectFees(); });
  onPressed("ready_options/transfer/btn", [this] {
    close();
    PopupManager::open(PopupsEnum::MATERIAL_TRANSFER_POPUP);
  });
  Global::dispatcher->addEventListener(scope_, TransferEvent::NEW_TRANSFERFEE, [this] { showFees(); });
  Global::dispatcher->addEventListener(scope_, TransferEvent::FEE_COLLECTED, [this] { showFeesCollected(); });
}

void UIOutpostMenu::showReadyOptions() {
  choosePanel("ready_options");
  updateReadyOptions();
}

void UIOutpostMenu::updateReadyOptions() {
  const auto panel = art_->clip("ready_options");
  if (currentDisplay_ != panel) return;
  const OutpostModel& model = outpost_.getModel();
  const std::vector<OutpostOption> rows =
      outpostOptions(model.getType(), model.getLevel(), model.isUnderUpgrading(), OutpostViewer::of(model));
  float y = firstRow_;
  for (const auto& [name, shown] : rows) {
    panel->part(name)->visible = shown;
    panel->part(name)->y = y;
    if (shown) y += kOptionPitch;
  }
  endGroundAt(y);
  collected_.reset();
  panel->part("collectedlabel")->visible = false;
  panel->part("collectedlabel")->y = panel->part("collect")->y;
  panel->text("upgrade/label")
      ->setText(Global::_ln("space.outpost_upgrade_level.text") + " " + std::to_string(model.getLevel() + 1));
  showFees();
  if (panel->part("upgrade_progress")->visible)
    startProgress("ready_options/upgrade_progress", model.getUpgradeStart(), model.getUpgradeTime());
}

void UIOutpostMenu::showFees() {
  const auto row = art_->clip("ready_options/collect");
  const int stored = outpost_.getUsedStorageSpace(), most = outpost_.getMaximumFeeStorageSpace();
  row->text("amount_label")->setText(Utils::numberFormat(stored) + "/" + Utils::numberFormat(most));
  row->clip("bar")->setClipWidth(most > 0 ? feeBarWidth_ * std::min(1.f, float(stored) / float(most)) : 0);
}

void UIOutpostMenu::showFeesCollected() {
  const auto showNote = [this](bool shown) {
    art_->part("ready_options/collectedlabel")->visible = shown;
    art_->part("ready_options/collect")->visible = !shown;
  };
  showNote(true);
  showFees();
  collected_.reset();
  Global::engine->clock.after(collected_, kCollectedNote, [showNote] { showNote(false); });
}

void UIOutpostMenu::collectFees() {
  if (!checkRawStorage()) return;
  sendRequest(scope_, {.send = [] { Global::requests->collectOwnerFee(); }, .answer = "onOwnerFeeCollected"});
}

void UIOutpostMenu::openUpgrade() {
  if (outpost_.getModel().getType() == OutpostModel::BATTLESTAR)
    Global::gpuUI->get<UIBattlestarUpgradeWindow>().show();
  else
    Global::gpuUI->get<UIOutpostUpgrade>().show();
}

void UIOutpostMenu::speedUpUpgrade() {
  sendRequest(scope_, {.price = Price::byName("turbo_upgrade_price"),
                       .title = "upgradespeedup.title",
                       .description = "upgradespeedup.desc",
                       .product = speedUpName(outpost_.getModel().getCurrentLevelTurboTimes(),
                                              "battlestar_upgrade_speedup.name"),
                       .okText = "label.speedup.name",
                       .dialog = ServerRequest::Dialog::space,
                       .button = art_->part("ready_options/upgrade_progress/btn"),
                       .send = [] { Global::requests->speedUpUpgrade(); },
                       .answer = "onOutpostUpgradeSpeededUp"});
}

}  // namespace quennary
