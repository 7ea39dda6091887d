#include "game/station/hangar/slot_panel.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "display/image.h"
#include "game/assets/pictures/pictures.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/fitting_mapping.h"
#include "game/player/mastery.h"
#include "game/station/hangar/upgrade_stars.h"

namespace quennary {
namespace {

constexpr int kStarterShip = 1, kRepairSlot = 6;
constexpr float kGap = 5, kLabel = 74;
constexpr float kCell = 112, kCells = 463;  // the width of one, and of a line of them

/// What is shown of a kind of slot.
struct Kind {
  std::string_view name;
  const char* icon;   ///< of an empty one
  const char* badge;  ///< of its ammunition, which has grades; nullptr for what is only counted
  const char* ground;
};
constexpr Kind kRepair{"repair", "primary", "medicine", "hangar_ui_slot_medicine"},
    kWeapon{"weapon", "primary", "primary", "hangar_ui_slot_weapon"},
    kSecondary{"secondary", "secondary", "secondary", "hangar_ui_slot_weapon"};
constexpr Kind kOthers[] = {{"nuclear", "nuclear", nullptr, "hangar_ui_slot_item"},
                            {"booster", "booster", nullptr, "hangar_ui_slot_item"},
                            {"generator", "generator", nullptr, "hangar_ui_slot_item"},
                            {"robot", "robot", nullptr, "hangar_ui_slot_item"}};

struct Content {
  std::string picture;  ///< empty for an empty slot
  int itemType = 0;
  std::vector<int> ammo;  ///< loaded, by grade
  std::string note;       ///< how many, or for how long
};

std::shared_ptr<Image> picture(std::string_view name) {
  return make<Image>(Global::assets->getTexture(name));
}

Content contentOf(int itemType) {
  return itemType > 0 ? Content{Global::basePlayer->getItemType(itemType).name, itemType, {}, {}} : Content{};
}

Content weaponIn(const ShipObject& ship, int slot) {
  const WeaponType weapon = ship.getSlot(slot);
  if (!weapon) return {};
  Content content{weapon.getName(), weapon.getItemTypeId(), {}, {}};
  for (const int ammo : {weapon.getAmmoId(), weapon.getPremiumAmmoId(), weapon.getPlatinAmmoId()})
    content.ammo.push_back(ship.getAmmoCount(ammo));
  return content;
}

Content repairKit(const ShipObject& ship) {
  if (!ship.isSlotUsed(kRepairSlot)) return {};
  constexpr int kKits[][2] = {
      {ShipObject::REPAIRKIT_ASSAULT_GRADE_0_AMMOTYPEID, ShipObject::REPAIRKIT_ASSAULT_GRADE_1_AMMOTYPEID},
      {ShipObject::REPAIRKIT_BATTLE_GRADE_0_AMMOTYPEID, ShipObject::REPAIRKIT_BATTLE_GRADE_1_AMMOTYPEID},
      {ShipObject::REPAIRKIT_CAPITAL_GRADE_0_AMMOTYPEID, ShipObject::REPAIRKIT_CAPITAL_GRADE_1_AMMOTYPEID}};
  const auto& kits = kKits[std::clamp(ship.size(), 1, 3) - 1];
  Content content = contentOf(kits[ship.getAmmoGrade(ShipObject::REPAIRKIT_AMMOGRADE_TYPE) == 1]);
  for (const int kit : kits) content.ammo.push_back(ship.getAmmoCount(kit));
  return content;
}

/// Bombs and boosters are built in; those that are loaded fill the places one after the other.
Content loadedDevice(const ShipObject& ship, std::string_view kind, int place) {
  for (const int slot : FittingMapping::getSlotList(kind)) {
    const WeaponType device = ship.getSlot(slot);
    if (!device || ship.getAmmoCount(device.getAmmoId()) <= 0 || place-- > 0) continue;
    const int loaded = ship.getAmmoCount(device.getItemTypeId());
    return {device.getName(), device.getItemTypeId(), {}, Utils::numberToUnit(loaded)};
  }
  return {};
}

Content robotIn(const ShipObject& ship, int slot) {
  const Robot robot = ship.getRobotDataBySlot(slot, recordsOf<Robot>(ship.getData()["robots"]));
  Content content = contentOf(robot.getItemTypeId());
  if (robot) content.note = Utils::timeToCountDown(robot.getRemainingTime());
  return content;
}

Content find(const ShipObject& ship, std::string_view kind, int place) {
  if (kind == "repair") return repairKit(ship);
  if (kind == "weapon") return weaponIn(ship, 1);
  if (kind == "secondary") return weaponIn(ship, 2);
  if (kind == "generator") return contentOf(ship.getGeneratorSlot(place + 1));
  if (kind == "robot") return robotIn(ship, place + 1);
  return loadedDevice(ship, kind, place);
}

/// The level of the ship's class that opens a slot; 0 for one that is open.
int lockedUntil(const ShipObject& ship, std::string_view kind, int place) {
  const auto& mastery = Global::basePlayer->part<MasteryLevelingStatus>();
  const ShipBlueprint blueprint = ship.getBlueprint();
  const int opens = FittingMapping::getIndexLockLevel(kind, place), type = blueprint.getItemTypeId();
  if (type == kStarterShip)
    return blueprint.requiredUnlockLevel(kind) > -1 &&
                   blueprint.isLockedAtLevel(mastery.getShipLevel(type), kind)
               ? opens
               : 0;
  return opens > mastery.getTacticalClassLevel(type) ? opens : 0;
}

std::shared_ptr<TextField> words(std::string_view text, float width, float size,
                                 Align align = Align::centre) {
  TextStyle style = theme::text(size, theme::kText, align);
  style.shrink = true;
  style.wrap = false;
  const auto label = theme::label(text, style, width);
  label->setSize(width, size * 1.3f);
  return label;
}

void addAmmo(LayoutGroup& cell, const Kind& kind, const std::vector<int>& ammo) {
  for (size_t grade = 0; grade < ammo.size(); ++grade) {
    const auto badge = make<Container>();
    badge->add(picture(fmt::format("hangar_ammo_icon_{}_{}", kind.badge, grade == 1 ? "gold" : "white")));
    const std::string count =
        ammo[grade] > 9999 ? std::to_string(ammo[grade] / 1000) + "k" : std::to_string(ammo[grade]);
    badge->add(words(count, 29, 15, Align::right))->moveTo(20, 1);
    cell.add(badge, {.left = 2 + float(grade) * 54, .top = 2});
  }
}

/// As wide as its ground, or as wide as told.
std::shared_ptr<LayoutGroup> slotCell(const ShipObject& ship, const Kind& kind, int place, float width = 0) {
  const auto cell = make<LayoutGroup>();
  const int level =
      lockedUntil(ship, kind.name, kind.name == "secondary" ? std::max(ship.size() - 1, 0) : place);
  const auto ground = picture(level == 0   ? kind.ground
                              : kind.badge ? "hangar_ui_slot_medicine_locked"
                                           : "hangar_ui_slot_item_locked");
  cell->setSize(width > 0 ? width : ground->width(), ground->height());
  cell->setBackground(ground);
  if (level > 0) {
    cell->add(picture("hangar_icon_slot_line_locked"), {.across = 0, .down = -11});
    cell->add(words(fmt::format("{} {}", Global::_ln("level.text"), level), 84, 17),
              {.bottom = 4, .across = 0});
  } else {
    const Content content = find(ship, kind.name, place);
    if (content.picture.empty()) {
      const auto icon = picture(fmt::format("hangar_slot_icon_{}", kind.icon));
      icon->alpha = 0.37f;
      cell->add(icon, {.across = 0, .down = 0});
    } else {
      const auto icon = make<LoaderImage>("station/xsmall", content.picture);
      icon->setFit(ImageLoader::Fit::inside);
      icon->setSize(78, 58);
      cell->add(icon, {.across = 0, .down = kind.badge ? 2 : -6});
    }
    addAmmo(*cell, kind, content.ammo);
    if (!content.note.empty()) cell->add(words(content.note, 60, 16, Align::right), {.top = 3, .right = 6});
    if (content.itemType > 0)
      cell->add(UpgradeStars::of(content.itemType).picture(false, 1), {.bottom = 3, .across = 0});
  }
  cell->touchable = false;
  return cell;
}

std::shared_ptr<LayoutGroup> line(std::string_view key) {
  const auto made = make<LayoutGroup>(row(kGap, {}, Vertical::middle));
  TextStyle style = theme::text(17, theme::kQuiet);
  style.shrink = true;
  const auto label = made->add(theme::label(Global::_ln(key), style, kLabel));
  label->setSize(kLabel, 64);
  style.vertical = Vertical::middle;
  label->setStyle(style);
  return made;
}

}  // namespace

std::shared_ptr<LayoutGroup> slotPanel(const ShipObject& ship) {
  const auto panel = make<LayoutGroup>(column(8));
  const auto weapons = panel->add(line("station.weapons_and_repairkit.text"));
  for (const Kind& kind : {kRepair, kWeapon, kSecondary}) weapons->add(slotCell(ship, kind, 0));
  for (const Kind& kind : kOthers) {
    const int places = ship.getBlueprint().getNumAvailableSlots(kind.name);
    if (places == 0) continue;
    const auto slots = panel->add(line(fmt::format("station.{}.text", kind.name)));
    const float width = std::min(kCell, (kCells + kGap) / float(places) - kGap);
    for (int place = 0; place < places; ++place) slots->add(slotCell(ship, kind, place, width));
  }
  return panel;
}

}  // namespace quennary
