/*
 * Builds one slot cell of a ship, once, in its constructor. A ShipSlot tells whether the slot is
 * locked; a locked cell shows its unlock level and takes no presses. Otherwise findContent gathers
 * ids, amounts and time, showContent lays them out, and a transparent button on top reports
 * presses with the arguments for the fitting screen. Nothing here follows later changes, so new
 * data needs a new cell.
 */
#include "game/station/hangar/widgets/slot_line_item.h"

#include <fmt/format.h>

#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/frame/slot_kinds.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/ship_slot.h"
#include "game/station/hangar/widgets/ship_stars.h"

namespace quennary {
namespace {

constexpr float kEmptyAlpha = 0.37f;

/// A short text on a dark plate.
std::shared_ptr<LayoutGroup> amountPlate(std::string_view texture, std::string_view text, float width) {
  const auto plate = make<LayoutGroup>();
  plate->setBackground(stretchableImage(texture, 6));
  plate->setSize(width, 22);
  plate->add(fittedLabel(text, width - 4, theme::text(18, theme::kText, Align::centre)),
             {.across = 0, .down = 1});
  return plate;
}

}  // namespace

AmmoItem::AmmoItem(int count, std::string_view slotType, size_t grade) {
  // Only grade 1 gets the gold ground; grades 0 and 2 are both white.
  const auto ground = stationImage(
      fmt::format("hangar_ammo_icon_{}_{}", slotKind(slotType).ammoGround, grade == 1 ? "gold" : "white"));
  setSize(ground->width(), ground->height());
  setBackground(ground);
  add(fittedLabel(countText(count), 42,
                  theme::text(18, count == 0 ? theme::kQuiet : theme::kText, Align::right)),
      {.right = 4, .down = 0});
}

std::string AmmoItem::countText(int count) {
  // The division cuts off and doesn't round: 9999 stays "9999", 10000 becomes "10k" and 12999
  // becomes "12k".
  return count > 9999 ? fmt::format("{}k", count / 1000) : std::to_string(count);
}

std::string_view SlotLineItem::getSlotIconByType(std::string_view slotType) {
  return slotKind(slotType).icon;
}

const ItemType& SlotLineItem::getRepairItemType(int size, int index, const StationData& model) {
  const ItemType* const kit = model.getInventory().getItemType(item::repairKitFor(size, index != 0));
  // The shared unknown type stands in for a kit the inventory doesn't have, so the returned
  // reference is valid either way.
  return kit ? *kit : ItemType::unknown;
}

WeaponType SlotLineItem::getDeviceWithAmmoInSlot(const std::vector<int>& slots, int index,
                                                 const ShipObject& ship) {
  for (const int slot : slots) {
    const WeaponType device = ship.getSlot(slot);
    // The index is counted down only at loaded devices, because && stops before it otherwise. With
    // index 1 and the second and third slots loaded, the second lowers it to 0 and the third is
    // returned. An index beyond the loaded devices gives an empty WeaponType.
    if (device && ship.getAmmoCount(device.getAmmoId()) > 0 && index-- == 0) return device;
  }
  return {};
}

SlotLineItem::SlotLineItem(std::string_view lineType, int index, const HangarShipData& ship, float width)
    : type_(lineType == "weapon" ? kSlotKinds[std::clamp(index, 0, 2)].type : lineType),
      primaryLine_(lineType == "weapon") {
  // Cells of the weapon line are named by their slot type alone, the others by type and a number
  // from 1, so index 0 ends in "1".
  name = (primaryLine_ ? type_ : fmt::format("{}{}", type_, index + 1)).c_str();
  const ShipSlot slot(type_, index, ship.shipData, ship.model);
  isSlotLocked = slot.isLocked;
  const ShipSlotKind& look = slotKind(type_);
  const auto ground =
      stretchableImage(fmt::format("hangar_ui_slot_{}", isSlotLocked ? look.lockedGround : look.ground));
  setSize(width, ground->height());
  setBackground(ground);
  if (isSlotLocked) {
    showLock(slot.unlockLevel, width);
    // Leaving here means that a locked cell never gets a button and so never fires the signal.
    return;
  }

  const Content content = findContent(slot, ship);
  showContent(content, ship, width);
  // Added after the content, so it lies above it and covers the whole cell. Its normal skin is
  // fully transparent, and hovering or pressing tints the cell.
  const auto button = add(make<Button>(), {.left = 0, .top = 0, .right = 0, .bottom = 0});
  const auto shine = make<Quad>(1.f, 1.f, theme::kAccent, 0.12f);
  button->setSkin(Press::up, make<Quad>(1.f, 1.f, theme::kAccent, 0.f));
  button->setSkin(Press::hover, shine);
  button->setSkin(Press::down, shine);
  // The arguments are copied into the handler now, so a press reports what the cell showed when it
  // was built. A secondary slot is sent as "weapon" and told apart by its index, 2.
  button->onTriggered(scope_, [this, wish = TransitionData{.shipId = ship.shipData.getId(),
                                                           .type = type_ == "secondary" ? "weapon" : type_,
                                                           .itemTypeId = content.itemTypeId,
                                                           .slotIndex = index}] { triggered(wish); });
}

SlotLineItem::Content SlotLineItem::findContent(const ShipSlot& slot, const HangarShipData& entry) const {
  const ShipObject& ship = entry.shipData;
  const WeaponType& device = slot.device;
  Content content{.itemTypeId = slot.itemTypeId, .pictured = slot.itemTypeId};
  if (slot.robot) content.time = Utils::timeToCountDown(slot.robot.getRemainingTime());
  if (type_ == "repair") {
    // The picture follows the grade of repair kit chosen on the ship, while the stars keep to the
    // fitted item. With nothing fitted, the pictured kit supplies the stars too.
    const bool better = ship.getAmmoGrade(ShipObject::REPAIRKIT_AMMOGRADE_TYPE) == 1;
    content.pictured = getRepairItemType(ship.size(), better, entry.model).id;
    if (device)
      content.ammo = {ship.getAmmoCount(device.getAmmoIdByGrade(0)),
                      ship.getAmmoCount(device.getPremiumAmmoId())};
    else
      content.itemTypeId = content.pictured;
  } else if (device && primaryLine_) {
    // The position in this list is the grade that showContent hands to AmmoItem, so the order
    // matters: the premium amount must stay second to get the gold ground.
    content.ammo = {ship.getAmmoCount(device.getAmmoId()), ship.getAmmoCount(device.getPremiumAmmoId()),
                    ship.getAmmoCount(device.getPlatinAmmoId())};
  } else if (device) {
    content.quantity = AmmoItem::countText(slot.amount);
  }
  return content;
}

void SlotLineItem::showContent(const Content& content, const HangarShipData& ship, float width) {
  if (content.itemTypeId == 0) {
    add(stationImage(getSlotIconByType(type_)), {.across = 0, .down = 0})->alpha = kEmptyAlpha;
    return;
  }
  // The badges stand in a column at the left; picture and stars share what remains.
  const auto badges = add(make<LayoutGroup>(column(4)), {.left = 6, .down = 0});
  for (size_t grade = 0; grade < content.ammo.size(); ++grade)
    badges->add(make<AmmoItem>(content.ammo[grade], type_, grade));
  // Read after the badges are added, since their width decides it. Half of it shifts the picture
  // to the middle of the free part: in a cell of 200 with 50 of badges, 56 is taken, and a shift
  // of 28 puts the centre at 128, midway between 56 and 200.
  const float taken = content.ammo.empty() ? 0 : badges->width() + 6;

  // Below a time there is no room for both, so the stars stand to the left of the picture.
  const bool timed = !content.time.empty();
  const auto picture = add(make<ItemPicture>(ItemPicture::SMALL, content.pictured),
                           {.across = timed ? 26 : taken / 2, .down = timed ? 11.f : -8.f});
  // The width is capped at 100, and less if the badges leave less. A time plate lowers the height
  // from 60 to 46 outside the weapon line.
  picture->setSize(std::min(width - taken - 4, 100.f), primaryLine_ ? 74 : timed ? 46 : 60);
  if (!content.quantity.empty())
    add(amountPlate("hangar_ui_quantity_back", content.quantity, 42), {.top = 3, .right = 3});
  if (timed) add(amountPlate("hangar_ui_slot_item_header", content.time, width - 6), {.top = 2, .across = 0});
  // Uses itemTypeId and not the pictured type, which can differ in a repair cell.
  const auto stars = add(starRow(UpgradeStatus(content.itemTypeId, ship.player, ship.model)));
  // Beside the picture there is room for 52, so a row of 65 shrinks to 0.8 and a shorter one keeps
  // its size.
  if (timed) stars->setScale(std::min(1.f, 52 / stars->width()));
  wish(stars) = timed ? LayoutWish{.across = -24, .down = 11} : LayoutWish{.bottom = 3, .across = taken / 2};
}

// Only the secondary slot has the extra word above the lock sign; other cells show just the sign
// and the level.
void SlotLineItem::showLock(int level, float width) {
  touchable = false;
  const TextStyle style = theme::text(18, theme::kQuiet, Align::centre);
  const auto lines = add(make<LayoutGroup>(column(0, {}, Align::centre)), {.across = 0, .down = 0});
  if (type_ == "secondary") lines->add(fittedLabel(Global::_ln("station.locked.text"), width - 8, style));
  lines->add(stationImage("hangar_icon_slot_line_locked"));
  lines->add(
      theme::label(fmt::format("{} {}", Global::_ln("hangar.slot_unlock_level"), level), style, width - 8));
}

}  // namespace quennary
