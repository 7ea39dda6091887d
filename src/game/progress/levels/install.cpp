#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/levels/level_up_alert.h"
#include "game/progress/levels/level_up_rewards.h"
#include "game/progress/levels/level_up_windows.h"
#include "game/progress/levels/map/level_map.h"
#include "game/progress/levels/upgrade_windows.h"
#include "game/space/ships/player.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr int kSampleRepairKit = 54;

UILevelUpAlert& levelSplashes() { return Global::gpuUI->get<UILevelUpAlert>(); }
int flownShipType() { return Global::getPlayer()->getShipBlueprint().getItemTypeId(); }
int firstGunType() { return Global::getPlayer()->weapons.getSlot(WeaponSlot::WEAPON_ENERGY)->item_type_id; }

}  // namespace

void installLevels(Features& features) {
  features.add(playerPart<LevelUpRewards>());
  features.add(dialog<UILevelUpAlert>());
  features.add(PopupRow{PopupsEnum::LEVELUP_COMPLETE, [](const Value& level) {
                          PopupManager::open<LevelUPCompletePopup>(level.isNone() ? 1 : level.number());
                        }});
  features.add(ConsoleValue{"daily-dp",
                            [] { return Value(Global::basePlayer ? Global::basePlayer->getDailyDP() : 0); }});

  features.add(Sample{"levels.xp-splash", [] { levelSplashes().showXP(14); }});
  features.add(Sample{"levels.dp-splash", [] { levelSplashes().showDP(7); }});
  features.add(Sample{"levels.ship-splash", [] { levelSplashes().showShip(3, flownShipType()); }});
  features.add(Sample{"levels.weapon-splash", [] { levelSplashes().showWeapon(2, firstGunType()); }});
  features.add(Sample{"levels.daily-splash", [] { levelSplashes().showDailyDp(kSampleRepairKit); }});
  features.add(Sample{"levels.xp", [] { Global::gpuUI->get<UILevelUPComplete>().show(14); }});
  features.add(Sample{"levels.dp", [] { Global::gpuUI->get<UILevelUPDPComplete>().show(7); }});
  features.add(Sample{"levels.ship", [] { Global::gpuUI->get<UIShipUpgrade>().show(); }});
  features.add(Sample{"levels.weapon", [] { Global::gpuUI->get<UIWeaponUpgrade>().show(firstGunType()); }});
  features.add(Sample{"levels.map", [] { Global::gpuUI->get<UILevelMap>().show(); }});
  features.add(Sample{"levels.popup", [] { PopupManager::open(PopupsEnum::LEVELUP_COMPLETE, 7); },
                      Sample::Where::station});
}

}  // namespace quennary
