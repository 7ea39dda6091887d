/*
 * Builds the buttons of the station's main screen: one for each facility, and one that counts
 * running upgrades. The constructor of a facility's button decides once between three states,
 * which are not installed, locked by level, or open with badges. It reads the counts for the
 * badges from the player's parts and the station's model at that moment, so newer numbers need a
 * new button. The button stays invisible until playAnimation() brings it in.
 */
#include "game/station/frame/facility_button.h"

#include <numbers>
#include <set>

#include "base/words.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/player/fitting_mapping.h"
#include "game/player/mastery.h"
#include "game/player/mining_bots.h"
#include "game/player/prices.h"
#include "game/player/transfers.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/toolkit/ui_utils.h"
#include "rules/items.h"

namespace quennary {
namespace {

struct FacilityLook {
  std::string_view type;
  const char* icon;
  const char* unlock = "";  ///< the entry of the price list whose amount is the level that opens it
};
constexpr FacilityLook kLooks[] = {
    {MainScreenButton::HANGAR, "station_main_hangar_icon"},
    {MainScreenButton::SHOP, "station_main_shop_icon"},
    {MainScreenButton::FACTORY, "station_main_production_icon"},
    {MainScreenButton::STORAGE, "station_main_storage_icon"},
    {MainScreenButton::ALLIANCE, "station_main_alliance_icon", "alliance_unlock"},
    {MainScreenButton::MINING_BOTS, "station_main_miningbot_icon", "quest_bot_unlock"}};

constexpr Point kFacilitySize{250, 200};
constexpr float kPlateTop = 136;  // above it lies the hall
// The origin is the top right corner, so x runs from -250 to 0. The plate covers the lowest 200 -
// 136 = 64 units.
constexpr Rect kPlate{-kFacilitySize.x, kPlateTop, kFacilitySize.x, kFacilitySize.y - kPlateTop};
constexpr float kLabelLeft = 60, kLabelRight = 12;
constexpr double kFadeSeconds = 0.4;
constexpr int kAdvisedLevels = 3;  // beyond these the badge stops urging the player
// kShipClassKey is added to a ship's class in countUpgradable(), so that class 2 is entered as
// 1002 and not as item 2.
constexpr int kDeviceSlots = 4, kShipClassKey = 1000;

}  // namespace

MainScreenButton::MainScreenButton(std::string_view type, const BasePlayer& player, const StationData& model,
                                   bool installed) {
  // The type has to be one of those in kLooks, as the entry found is used directly.
  const auto& facility = *std::ranges::find(kLooks, type, &FacilityLook::type);
  button_ = add(UIUtils::buttonFactory("station_main_up", "station_main_down", "station_main_down",
                                       "station_main_disable"));
  button_->name = lowerCase(type).c_str();
  button_->setSize(kFacilitySize.x, kFacilitySize.y);
  // With its pivot at the right edge the button lies to the left of the origin and grows out of
  // its top right corner in playAnimation().
  button_->pivotX = kFacilitySize.x;
  button_->setIcon(stationImage(facility.icon));
  button_->setIconPlace(Point{12, kPlateTop + 12});
  button_->setPadding({kLabelLeft, kPlateTop, kLabelRight, 0});
  button_->setContentAlign(Align::left);
  TextStyle style = theme::heading(21);
  style.capitals = true;
  button_->setLabelStyle(style);
  button_->setLabel(Global::_ln(fmt::format("menu.{}.name", type)));
  button_->visible = false;
  button_->onTriggered(scope_, [this] { triggered(); });

  // The order of the checks matters: a facility that isn't installed is closed before its level is
  // looked at, and badges are worked out for open ones alone. The level itself is enough: with
  // opensAt 5, a player of level 5 gets in and one of level 4 sees the lock.
  const int opensAt = player.part<CustomPriceList>().getPriceByName(facility.unlock).getAmount();
  if (!installed)
    close(Global::_ln("unavailable.title"), theme::kQuiet);
  else if (opensAt > player.getXPLevel())
    lock(opensAt);
  else
    addBadges(type, player, model);
}

// Keeps the level for opensAt(), which stays 0 for facilities that are closed because they aren't
// installed.
void MainScreenButton::lock(int level) {
  opensAt_ = level;
  button_->setIcon(stationImage("station_list_lock_xp"));
  close(fmt::format("{} {} {}", Global::_ln("UI_STATION_MAINSLIDE.levellabel"), level,
                    Global::_ln("UI_STATION_MAINSLIDE.levellabel2")),
        theme::kWarning);
}

/// The plate is higher then: in some languages the reason takes two lines.
void MainScreenButton::close(std::string_view reason, Rgb color) {
  // This is 22 units above kPlateTop, so the name and a reason of up to 46 units share 200 - 114 =
  // 86 units instead of 64.
  constexpr float kTop = 114;
  button_->setIconPlace(Point{12, kTop + 22});
  button_->setPadding({kLabelLeft, kTop, kLabelRight, 0});
  button_->setEnabled(false);
  button_->setLabelColor(Press::disabled, theme::kQuiet);
  TextStyle style = theme::text(18, color);
  style.shrink = true;
  // 250 - 60 - 12 = 178 units, the same room that the padding leaves for the name.
  const float width = kFacilitySize.x - kLabelLeft - kLabelRight;
  const auto condition = theme::label(reason, style, width);
  condition->setSize(width, 46);
  button_->setDetail(condition);
}

void MainScreenButton::addBadges(std::string_view type, const BasePlayer& player, const StationData& model) {
  badges_ = add(make<LayoutGroup>(row(-6, {}, Vertical::middle, Align::right)));
  badges_->name = (lowerCase(type) + "_badges").c_str();
  badges_->touchable = false;
  badges_->setSize(kFacilitySize.x, 52);
  // The row spans x from -238 to 12 and y from 112 to 164, so its badges, aligned right, stick out
  // 12 units past the button and straddle the upper edge of the plate at 136.
  badges_->moveTo(12 - kFacilitySize.x, kPlateTop - 24);
  if (type == HANGAR) addBadge(countUpgradable(player, model), ButtonBadge::STAR_BADGE);
  if (type == FACTORY) addBadge(model.badgeReadyToCollectFactory(), ButtonBadge::GREEN_BADGE);
  if (type == MINING_BOTS) {
    const auto& bots = player.part<MiningBotStatus>();
    addBadge(bots.getCollectableSlotCount(), ButtonBadge::GREEN_BADGE);
    addBadge(bots.getDamagedSlotCount(), ButtonBadge::ORANGE_BADGE);
  }
  if (type == STORAGE) {
    const auto& transfers = player.part<MaterialTransfers>();
    addBadge(int(transfers.getArrived().size()), ButtonBadge::GREEN_BADGE);
    addBadge(int(transfers.getRunningSlots().size()), ButtonBadge::ORANGE_BADGE);
  }
  // Without a current alliance there is nothing to count. Requests to join are shown to admins
  // alone, new messages to every member.
  if (const auto& alliances = player.part<AllianceController>(); type == ALLIANCE && alliances.getCurrent()) {
    addBadge(alliances.getCurrent()->numNewMessages(), ButtonBadge::GREEN_BADGE);
    if (alliances.isAdmin()) addBadge(alliances.getCurrent()->getNumRequests(), ButtonBadge::ORANGE_BADGE);
  }
}

void MainScreenButton::addBadge(int count, ButtonBadge::Kind kind) {
  // Zero gives no badge at all, so callers can pass their counts unchecked.
  if (count <= 0) return;
  const auto badge = badges_->add(make<ButtonBadge>(std::to_string(count), kind));
  // Orange badges begin to fade in 0.2 seconds after the others, so that a pair appears one by
  // one.
  Global::engine->motion.tween(scope_, badge, kFadeSeconds)
      .to("alpha", 1)
      .delay(kind == ButtonBadge::ORANGE_BADGE ? 1.2 : 1);
}

bool MainScreenButton::isOnPlate(Point local) const { return button_->visible && kPlate.contains(local); }

// The button becomes visible when its tween begins and not when this is called, so with a delay it
// can't flash up at full size beforehand. backOut carries the scale a little beyond 1 before it
// settles.
void MainScreenButton::playAnimation(double delay) {
  Global::engine->motion.tween(scope_, button_, kFadeSeconds)
      .from("scale", 0.1)
      .to("scale", 1)
      .delay(delay)
      .ease(Ease::backOut)
      .begins([this] { button_->visible = true; });
  // The button's own alpha may say that a lesson has closed it.
  Global::engine->motion.tween(scope_, shared_from_this(), kFadeSeconds / 2)
      .from("alpha", 0)
      .to("alpha", 1)
      .delay(delay);
}

// Collects keys in a set, so whatever is found on several ships counts once. Two ships of class 3
// that both carry weapon 12 give {1003, 12}, hence 2, if the class and the weapon can be upgraded
// now.
int countUpgradable(const BasePlayer& player, const StationData& model) {
  const auto& mastery = player.part<MasteryLevelingStatus>();
  const std::vector<Robot> robots = model.getInventory().getRobots();
  std::set<int> found;
  // Empty slots give no positive id and drop out here. Items count at levels below kAdvisedLevels,
  // that is up to 2.
  const auto consider = [&](int item) {
    const int level = mastery.getItemLevel(item);
    if (item > 0 && level < kAdvisedLevels && model.isNowUpgradable(item, level)) found.insert(item);
  };
  for (const ShipObject& ship : model.getShips()) {
    const int type = ship.getItemTypeId();
    // The limit of kAdvisedLevels isn't applied to ships. The starter ship is entered under its
    // own type, apart from its class.
    if (model.isNowUpgradable(type, mastery.getTacticalClassLevel(type), true))
      found.insert(type == item::kStarterShip ? type : kShipClassKey + ship.getBlueprint().getClassType());
    for (int slot = 1; slot < FittingMapping::kSlots; ++slot) {
      const std::string_view kind = FittingMapping::MAPPING[slot];
      const WeaponType fitted = ship.getSlot(slot);
      if (kind == "primary" || kind == "secondary" || kind == "repair") consider(fitted.getItemTypeId());
      // Boosters and nuclear ammunition count while the ship has some of it on board; an assigned
      // but empty slot doesn't.
      if ((kind == "booster" || kind == "nuclear") && ship.getAmmoCount(fitted.getAmmoId()) > 0)
        consider(fitted.getAmmoId());
    }
    // Each of the four device slots, counted from 1 with the last included, can hold a robot and a
    // generator.
    for (int slot = 1; slot <= kDeviceSlots; ++slot) {
      consider(ship.getRobotDataBySlot(slot, robots).getItemTypeId());
      consider(ship.getGeneratorSlot(slot));
    }
  }
  return int(found.size());
}

// The 270 units are split into 200 for the two labels, which are fitted to 190 to keep a gap, and
// a square of 70 for the star.
MainActiveProcessesButton::MainActiveProcessesButton(int count) {
  name = "upgrades";
  setSkin(Press::up, stretchableImage("station_button_up"));
  setSkin(Press::hover, stretchableImage("station_button_down"));
  setSize(270, 70);
  const auto content = make<LayoutGroup>();
  content->setSize(270, 70);
  const auto addLabel = [&](const char* key, TextStyle style, float top) {
    content->add(fittedLabel(Global::_ln(key), 190, style), {.left = 0, .top = top});
  };
  addLabel("UI_STATION_MAINSLIDE.activeprocesses.bigLabel", theme::heading(24, theme::kText, Align::right),
           8);
  addLabel("UI_STATION_MAINSLIDE.activeprocesses.smallLabel", theme::text(20, theme::kQuiet, Align::right),
           38);
  const auto place = content->add(make<Control>(), {.top = 0, .right = 0});
  place->setSize(70, 70);
  const auto star = place->add(stationImage("station_main_big_star"));
  // The star turns around its pivot, so that has to be its centre, set at the middle of the
  // square.
  star->centrePivot();
  star->moveTo(35, 35);
  Global::engine->motion.tween(scope_, star, 2)
      .to("rotation", 2 * std::numbers::pi)
      .ease(Ease::linear)
      .repeat(0);
  // Added to the square and not to the star, so the number stays upright, and after the star, so
  // it is drawn on top. updateProcesses() needs it to exist.
  count_ = place->add(fittedLabel("", 70, theme::heading(24, theme::kText, Align::centre)));
  count_->y = 20;
  setIcon(content);
  updateProcesses(count);
}

}  // namespace quennary
