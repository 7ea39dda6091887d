#include "game/station/upgrades/process_list_popup.h"

#include <fmt/format.h>

#include "base/words.h"
#include "controls/scroll_box.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/upgrade_status.h"
#include "game/station/upgrades/active_upgrade_view.h"
#include "game/station/upgrades/upgrade_cells.h"

namespace quennary {
namespace {

constexpr Point kProcessRow{660, 112};
constexpr float kProcessGap = 10;
constexpr float kScrollBarRoom = 14;
constexpr size_t kRowsSeen = 3;

/// By the class of a ship in lower case, or the name of a storage.
constexpr std::pair<std::string_view, const char*> kProcessIcons[] = {
    {"hunter", "role_hunter"},
    {"fighter", "role_fighter"},
    {"tank", "role_tank"},
    {"engineer", "role_engeneer"},
    {"hangar_slot", "hangar_icon"},
    {"asteroid_storage", "storage_ref_icon"},
    {"material_storage", "storage_mat_icon"}};

/// One running upgrade: what it is, the level it leads to, and its countdown.
class ActiveProcessListItem : public LayoutGroup {
 public:
  ActiveProcessListItem(const ItemType& type, const StationData& model) {
    constexpr float kLeft = 122, kText = kProcessRow.x - kLeft - 14;
    name = fmt::format("item{}", type.id).c_str();
    setSize(kProcessRow.x, kProcessRow.y);
    setBackground(theme::inset());
    const ShipBlueprint ship = model.getShipBlueprintByItemTypeId(type.id);
    const auto box = add(make<LayoutGroup>(), {.left = 10, .down = 0});
    box->setSize(100, 100);
    box->add(picture(type, ship ? lowerCase(ship.getTacticalClass()) : type.name), {.across = 0, .down = 0});

    add(fittedLabel(upgradedName(type, model), kText, theme::heading(21)), {.left = kLeft, .top = 10});
    const int level = UpgradeStatus(type.id, *Global::basePlayer, model).currentLevel + 1;
    const std::string title = fmt::format("{} {}", Global::_ln("upgrading_to_level.text"), level);
    add(make<UpgradeCountdown>(type.id, kText, title, true), {.left = kLeft, .top = 40})
        ->speedUpSent.connect(scope_,
                              [] { AmplitudeTracker::send(AmplitudeTracker::EVENT_UPGRADE_PURCHASED); });
  }

 private:
  static DisplayObjectPtr picture(const ItemType& type, std::string_view key) {
    for (const auto& [named, texture] : kProcessIcons)
      if (named == key) return stationImage(texture);
    const auto file = make<ItemPicture>(ItemPicture::NORMAL, type.id);
    file->setSize(130, 100);
    return file;
  }

  Scope scope_;
};

}  // namespace

ActiveUpgradeProcessesPopup::ActiveUpgradeProcessesPopup(bool showInfo)
    : PopupBase(showInfo ? "active_upgrade_processes.title" : "active_upgrade_processes_info.title"),
      showInfo_(showInfo) {
  options.name = "upgrades";
  loadPopupAssets("activeupgradeprocessespopup");
}

void ActiveUpgradeProcessesPopup::initPopup() {
  content->setLayout(column(16, {}, Align::centre));
  content->add(theme::label(
      Global::_ln(showInfo_ ? "active_upgrade_processes.desc" : "active_upgrade_processes_info.desc"),
      theme::text(20, theme::kQuiet, Align::centre), kProcessRow.x));
  rows_ = make<LayoutGroup>(column(kProcessGap));
  list_ = content->add(make<ScrollBox>());
  list_->setContent(rows_);
  list_->setPaging(true, kProcessRow.y + kProcessGap);
  for (const UpgradeProcess& process : Global::basePlayer->part<MasteryLevelingStatus>().getProcesses())
    addRow(process);
  mainButton(content->add(stationButton("ok", "ok_button.text", theme::Role::plain, 200)),
             [this] { hide(); });
  fitList();
  Global::engine->clock.after(whileOpen_, 1s, [this] {
    // The last upgrade may have finished while the pop-up was loading.
    if (rows_->children().empty()) return hide();
    list_->scrollTo(list_->mostPosition(), 0.5);
  });
}

void ActiveUpgradeProcessesPopup::addRow(const UpgradeProcess& process) {
  auto& model = Global::basePlayer->part<StationData>();
  const int type = process.getItemTypeId() != 0 ? process.getItemTypeId()
                                                : model.getItemTypeIdByTacticalClass(process.getCategory());
  const std::weak_ptr line =
      rows_->add(make<ActiveProcessListItem>(Global::basePlayer->getItemType(type), model));
  model.addEventListener(whileOpen_, StationDataEvents::ON_UPGRADE_FINISHED, [this, type, line] {
    if (upgradeProcessOf(type) || line.expired()) return;
    Global::engine->motion.tween(whileOpen_, line.lock(), 0.3).delay(0.7).to("alpha", 0).then([this, line] {
      if (const DisplayObjectPtr gone = line.lock()) gone->removeFromParent();
      fitList();
      if (rows_->children().empty()) hide();
    });
  });
}

void ActiveUpgradeProcessesPopup::fitList() {
  const size_t seen = std::clamp<size_t>(rows_->children().size(), 1, kRowsSeen);
  const float width = kProcessRow.x + (rows_->children().size() > kRowsSeen ? kScrollBarRoom : 0);
  list_->setSize(width, float(seen) * (kProcessRow.y + kProcessGap) - kProcessGap);
}

}  // namespace quennary
