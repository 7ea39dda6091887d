#include "game/station/fitting/consumable_entry.h"

#include <fmt/format.h>

#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/items.h"
#include "game/station/fitting/fitting_screen.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr float kConsumableHeight = 344, kDeviceHeight = 460;

bool isDevice(std::string_view section) { return section != "repair" && section != "weapon"; }

}  // namespace

FittingAmmoItemRenderer::FittingAmmoItemRenderer(const Data& data)
    : EntryCard(
          isDevice(data.sectionType) ? kDeviceHeight : kConsumableHeight,
          Value::object(
              {{"slotType", data.sectionType}, {"itemTypeId", data.itemType.id}, {"itemId", data.itemId}})) {
  name = fmt::format("item{}", data.itemType.id).c_str();
  const bool device = isDevice(data.sectionType), selected = data.isItemSelected;
  const auto plate = stationImage(
      fmt::format("station_fitting_{}_{}", device ? "robot" : "ammo", selected ? "equipped" : "normal"));
  setBackground(plate);
  addName(data.itemType.name + ".name", 8);
  const float pictureHeight = device ? 150 : 104;
  addPicture(data.itemType.id, 40, pictureHeight);
  if (data.iconTexture.empty())
    addInfoButton(40);
  else
    add(stationImage(data.iconTexture), {.top = 44, .right = 10});

  const float top = 44 + pictureHeight;
  const std::string held = Utils::numberFormat(data.inventoryAmmoCount);
  const auto installed = double(data.installedAmmoCount);
  if (data.sectionType == "robot") {
    addCount("time", "UI_STATION_ROBOT_SELECT.lifetime", Utils::timeToCountDown(installed), top, 0, selected);
  } else if (data.sectionType == "generator") {
    addCount("held", "station.mainbutton_view_INVENTORY_VIEW.text", held, top, 0, selected);
  } else {
    addCount("loaded", "amounte_equiped.text", Utils::numberFormat(installed), top, -1, selected);
    addCount("held", "amounte_inventory.text", held, top, 1, selected);
  }
  add(theme::label(Global::_ln(data.itemType.name + ".shortdesc"),
                   theme::text(18, theme::kQuiet, Align::centre), kInner),
      {.top = top + 60, .across = 0});
  addActions(data, (device ? kDeviceHeight : kConsumableHeight) - kFooter);
}

/// `side` is -1 for the left half, 1 for the right and 0 for the whole width.
void FittingAmmoItemRenderer::addCount(Name id, std::string_view captionKey, const std::string& value,
                                       float top, int side, bool selected) {
  const float width = side == 0 ? kInner : kInner / 2;
  const auto lines =
      add(make<LayoutGroup>(column(-2)), {.top = top, .across = float(side) * (width / 2 + 2)});
  lines->add(fittedLabel(Global::_ln(captionKey), width,
                         theme::text(18, selected ? theme::kText : theme::kAccent, Align::centre)));
  lines->add(fittedLabel(value, width, amountStyle(24, theme::kText, Align::centre)))->name = id;
}

void FittingAmmoItemRenderer::addActions(const Data& data, float top) {
  const std::string& section = data.sectionType;
  const bool held = data.inventoryAmmoCount > 0;
  const auto restock = data.isItemSelected ? theme::Role::main : theme::Role::choice;
  if (section == "weapon")
    addButton("install", "restock_button.text", top, FittingScreen::FIT_ITEM, restock);
  else if (section == "repair")
    addButton("install", "get_more_button.text", top, FittingScreen::FIT_ITEM, restock);
  else if (section == "robot" && data.isItemSelected)
    addButton("install", "deactivate_button.text", top, FittingScreen::UNINSTALL_ITEM, theme::Role::plain);
  else if (section == "robot")
    addButton("install", "activate_button.text", top, FittingScreen::INSTALL_ITEM);
  else if (held)
    addButton("install", section == "generator" ? "install.name" : "install_button.text", top,
              FittingScreen::INSTALL_ITEM);
  else
    addButton("install", "get_more_button.text", top,
              section == "generator" ? FittingScreen::GET_MORE_ITEMS : FittingScreen::INSTALL_ITEM,
              theme::Role::plain);

  if (data.isProducable && section != "nuclear" && !held && data.installedAmmoCount < 1)
    addButton("produce", "produce_button.text", top - kButtonStep, FittingScreen::PRODUCE_ITEM,
              theme::Role::plain);
}

FittingShopLinkItemRenderer::FittingShopLinkItemRenderer() : EntryCard(kDeviceHeight, Value::object()) {
  const auto button = pictureButton("shop", "station_fitting_item_to_buy", "station_fitting_item_to_buy");
  report(*add(button, {.left = 0, .top = 0, .right = 0, .bottom = 0}), FittingScreen::GET_MORE_ITEMS);
  add(theme::label(Global::_ln("get_more_robots.text"), theme::heading(22, theme::kText, Align::centre),
                   kInner),
      {.across = 0, .down = -60});
}

}  // namespace quennary
