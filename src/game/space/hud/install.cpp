#include "game/core/features.h"
#include "game/core/global.h"
#include "game/social/chat/ui_chat.h"
#include "game/space/combat/weapon_controller.h"
#include "game/space/hud/booster_bar.h"
#include "game/space/hud/cockpit.h"
#include "game/space/hud/fire_button.h"
#include "game/space/hud/level_bars.h"
#include "game/space/hud/player_status.h"
#include "game/space/hud/radar/minimap.h"
#include "game/space/hud/touch_pads.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kWeapon = 160;  // from one weapon to the other

Placement at(Point align, Point offset = {}) { return {align, offset, SCALEGROUP_HUD}; }

}  // namespace

void installHud(Features& features) {
  features.add(hudElement<UIPlayerStatus>(at(ALIGN_TOP_LEFT, {6, 6}), INITTWEEN_GROUP_LEFT));
  features.add(hudElement<UIXPBar>(at(ALIGN_TOP_LEFT, {6, 97}), INITTWEEN_GROUP_LEFT));
  features.add(hudElement<UIDPBar>(at(ALIGN_TOP_LEFT, {6, 146}), INITTWEEN_GROUP_LEFT));
  features.add(hudElement<FireButton>(at(ALIGN_CENTER_RIGHT, {0, -kWeapon / 2}), INITTWEEN_GROUP_RIGHT, 0,
                                      WeaponController::WEAPON_ENERGY));
  features.add(hudElement<FireButton>(at(ALIGN_CENTER_RIGHT, {0, kWeapon / 2}), INITTWEEN_GROUP_RIGHT, 0,
                                      WeaponController::WEAPON_MISSILE));
  if (Device::current().touch) {
    features.add(hudElement<SteeringPad>(at(ALIGN_BOTTOM_LEFT), INITTWEEN_GROUP_LEFT));
    features.add(hudElement<FiringPad>(at(ALIGN_BOTTOM_RIGHT), INITTWEEN_GROUP_RIGHT));
  } else {
    features.add(hudElement<ActionBar>(at(ALIGN_BOTTOM_RIGHT), INITTWEEN_GROUP_RIGHT));
    features.add(hudElement<BoosterBar>(at(ALIGN_BOTTOM_LEFT), INITTWEEN_GROUP_LEFT));
  }
  features.add(hudElement<BombLauncher>(at(ALIGN_BOTTOM_CENTER), INITTWEEN_GROUP_BOTTOM));
  features.add(InterfaceRow{typeid(UIChatTopDisplay),
                            [] { return make<UIChatTopDisplay>(*Global::chat, *Global::roomManager); },
                            at(ALIGN_TOP_CENTER), INITTWEEN_GROUP_TOP});
  features.add(hudElement<UICockpit>(at(ALIGN_TOP_CENTER), INITTWEEN_GROUP_TOP));
  features.add(hudElement<UIMiniMap>({ALIGN_TOP_RIGHT, {}, SCALEGROUP_HUD, Point{}}, INITTWEEN_NONE, 1));
}

}  // namespace quennary
