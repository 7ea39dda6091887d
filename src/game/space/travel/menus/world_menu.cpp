#include "game/space/travel/menus/world_menu.h"

#include <algorithm>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/windows/banners/announcements.h"
#include "game/windows/layout/resizer.h"
#include "platform/device.h"
#include "rules/travel.h"

namespace quennary {
namespace {

// The room that the HUD takes at the edges, in its own units.
constexpr Point kHudTopLeft{332, 100}, kHudBottomRight{170, 210}, kTouchBottomRight{332, 210};
constexpr float kGapToShip = 12;
constexpr float kGroundOverlap = 7;  // of the ground's last piece with the lowest part

/// Where a menu on the screen goes so that the own ship isn't under it: to its right, else to its left.
/// Where the HUD leaves no room on either side it stays.
float besideShip(Point place, Point size, Point least, Point most) {
  const Player* const ship = Global::getPlayer();
  if (!ship) return place.x;
  const Camera& camera = Global::world->camera;
  const float reach = float(ship->height()) / 2 * camera.zoomScale() + kGapToShip;
  const Point middle = camera.projectToScreen(Point{float(ship->position.x), float(ship->position.y)});
  const float left = middle.x - reach - size.x, right = middle.x + reach;
  const bool covers =
      place.x > left && place.x < right && place.y > middle.y - reach - size.y && place.y < middle.y + reach;
  if (!covers) return place.x;
  if (right <= most.x) return right;
  return left >= least.x ? left : place.x;
}

}  // namespace

WorldMenu::WorldMenu(Entity& entity, std::string_view model, Point offset)
    : entity_(entity), art_(Global::models->getClip(model)), offset_(offset) {
  art_->setScale(0);
}

bool WorldMenu::isShipNear() const {
  const Player* const ship = Global::getPlayer();
  return ship && !ship->onAutopilot && ship->position.distanceTo(entity_.position) < travel_rules::kGateReach;
}

void WorldMenu::onPressed(std::string_view button, std::string_view label, std::function<void()> action) {
  art_->text(label)->touchable = false;
  widenForFingers(*art_->button(button));
  onPress(scope_, *art_->button(button), [this, action = std::move(action)] {
    if (!hidden_) action();
  });
}

void WorldMenu::setLabel(std::string_view text, std::string_view key) {
  art_->text(text)->setText(Global::_ln(key));
}

void WorldMenu::fitGroundTo(std::string_view part) {
  const DisplayObjectPtr lowest = art_->part(part), bottom = art_->part("bottom");
  // A button under the pointer is larger by its glow, which must not move the menu away from a press.
  const auto* button = dynamic_cast<const SimpleButtonGpu*>(lowest.get());
  const float height = button ? button->upState()->height() : lowest->height();
  bottom->y = lowest->y + height - kGroundOverlap;
  art_->image("mid")->setHeight(bottom->y - art_->part("mid")->y);
}

void WorldMenu::keepOnScreen() {
  if (!art_->parent()) return;
  const DisplayObjectPtr bottom = art_->part("bottom");
  placeOnScreen(*holder_, {bottom->width(), bottom->y + bottom->height()});
}

void WorldMenu::placeOnScreen(DisplayObject& holder, Point size, bool keptInside) {
  const Camera& camera = Global::world->camera;
  const float scale = Global::resizer->scaleOf(SCALEGROUP_HUD);
  holder.setScale(scale / camera.zoomScale());
  if (!keptInside) return;
  const Point taken = Device::current().touch ? kTouchBottomRight : kHudBottomRight;
  const Point least = kHudTopLeft * scale, most = camera.screen() - (taken + size) * scale;
  const Point wanted = camera.projectToScreen({holder.x, holder.y});
  Point free{std::max(least.x, std::min(wanted.x, most.x)), 0};
  const auto stayBelowNotices = [&] {
    const float taken = Announcements::get().takenAtTop(free.x, free.x + size.x * scale);
    free.y = std::max({least.y, taken, std::min(wanted.y, most.y)});
  };
  stayBelowNotices();
  free.x = besideShip(free, size * scale, least, most);
  stayBelowNotices();
  const Point place = camera.projectToWorld(free);
  holder.moveTo(place.x, place.y);
}

bool WorldMenu::unfold() {
  if (!std::exchange(hidden_, false)) return false;
  holder_->add(art_);
  folding_.reset();
  Global::engine->motion.tween(folding_, art_).to("scale", 1).ease(Ease::backOut);
  return true;
}

void WorldMenu::hide() {
  if (std::exchange(hidden_, true)) return;
  whileOpen_.reset();
  folding_.reset();
  Global::engine->motion.tween(folding_, art_).to("scale", 0).ease(Ease::backIn).then([this] {
    art_->removeFromParent();
  });
}

}  // namespace quennary
