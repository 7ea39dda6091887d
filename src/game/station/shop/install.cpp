#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/robot.h"
#include "game/station/shop/buy_keys_dialog.h"
#include "game/station/shop/shop_menu_screen.h"
#include "game/station/shop/shop_screens.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

void showBuyKeys() {
  const auto key = [](const char* item, int amount) {
    const int type = Global::basePlayer->getItemTypeByName(item).id;
    const Value offer = Value::object({{"item_type_id", type}, {"price_level_0", 5}, {"price_level_1", 5}});
    return MissingKey{ShopOffer(offer), amount};
  };
  Global::gpuUI->get<UIBuySolarKeysDialog>().show({key("Keycard1", 2), key("Keycard3", 1)});
}

}  // namespace

void installShop(Features& features) {
  features.add(Sample{"shop.buy-keys", showBuyKeys});
  features.add(stationScreen<ShopMenuScreenUI>(ScreenId::SHOP_MENU));
  features.add(stationScreen<ShopMenuListAmmoUI>(ScreenId::SHOP_AMMO));
  features.add(stationScreen<ShopMenuListShipsUI>(ScreenId::SHOP_SHIPS));
  features.add(stationScreen<ShopListMainHolderUI>(ScreenId::SHOP_LIST));
  features.add(stationSample("shop.menu", ScreenId::SHOP_MENU));
  features.add(stationSample("shop.ammo", ScreenId::SHOP_AMMO));
  features.add(stationSample("shop.ships", ScreenId::SHOP_SHIPS));
  features.add(stationSample("shop.list", ScreenId::SHOP_LIST, [](ScreenOptions& options, StationData&) {
    options.shopData = {.selectedShopCategory = "robot", .itemTypeId = Robot::GUN2_ITEM_TYPE};
  }));
}

}  // namespace quennary
