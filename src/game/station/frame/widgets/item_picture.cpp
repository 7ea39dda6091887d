/*
 * Turns an item type into a picture file: the form chooses the folder and the size, the item the
 * file name. Ships are looked up in the station model and get the faction's colour as a suffix,
 * while other items use the name of their type.
 */
#include "game/station/frame/widgets/item_picture.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/station_data.h"
#include "rules/items.h"

namespace quennary {
namespace {

struct FormOfPicture {
  const char* folder;
  Point size;
};
// Indexed by ItemPicture::Form, so the order must match the enum.
constexpr FormOfPicture kForms[] = {{"station/xsmall", {93, 70}},
                                    {"station/default", {220, 155}},
                                    {"station/podest", {320, 250}},
                                    {"station/materials/size_0", {185, 190}},
                                    {"station/dock", {270, 216}}};

std::string fileOf(int itemTypeId) {
  // Credits have a fixed file and are answered before any lookup of the type.
  if (itemTypeId == item::kCredits) return "credits";
  const StationData& model = Global::basePlayer->part<StationData>();
  const ItemType& type = Global::basePlayer->getItemType(itemTypeId);
  if (type.mainCategory != "ship") return type.name;
  const ShipBlueprint ship = model.getShipBlueprintByItemTypeId(itemTypeId);
  // Without a blueprint in the model the type's own name serves as the stem.
  std::string stem = ship ? ship.type() : type.name;
  // The files of these ships are spelled otherwise than their type.
  if (stem.starts_with("A_Premium")) stem[2] = 'p';
  return stem + "_" + model.getFactionColor();
}

}  // namespace

ItemPicture::ItemPicture(Form form, int itemTypeId) : form_(form) {
  touchable = false;
  setFit(Fit::inside);
  setSize(kForms[form].size.x, kForms[form].size.y);
  setItem(itemTypeId);
}

void ItemPicture::setItem(int itemTypeId) {
  // Ids of zero and below load an empty name and never reach the lookups in fileOf().
  load(kForms[form_].folder, itemTypeId > 0 ? fileOf(itemTypeId) : "");
}

}  // namespace quennary
