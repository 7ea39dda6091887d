#include "game/space/travel/menus/world_menu.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/social/chat/ui_chat_main.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/windows/layout/hud_room.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/travel.h"

namespace quennary {
namespace {

constexpr float kGapToHull = 12, kGapToPlate = 8;
constexpr float kRightOfSlots = 0.6f;  // of the screen's width
constexpr float kGroundOverlap = 7;    // of the ground's last piece with the lowest part

Rect onScreen(const Rect& world) {
  const Camera& camera = Global::world->camera;
  const Point corner = camera.projectToScreen({world.x, world.y});
  return {corner.x, corner.y, world.width * camera.zoomScale(), world.height * camera.zoomScale()};
}

Rect hullOnScreen(const Entity& entity) {
  const float reach = float(entity.height()) / 2;
  const Point middle = entity.position.toPoint();
  return onScreen({middle.x - reach, middle.y - reach, 2 * reach, 2 * reach}).grown(kGapToHull);
}

/// Of an entity's name and shield, beside which `holder` stands.
Rect plateOnScreen(Entity& entity, const DisplayObject& holder) {
  return onScreen(entity.display().getInfoHud().container->areaIn(*holder.parent())).grown(kGapToPlate);
}

/// Moves something of the HUD's scale to the room that is free nearest to a place on the screen.
void moveToRoom(DisplayObject& holder, Point size, Point wanted, const std::vector<Rect>& avoid) {
  WorldMenu::scaleLikeHud(holder);
  const Point shown = size * Global::resizer->scaleOf(SCALEGROUP_HUD);
  const Point free = Global::gpuUI->room().find({wanted.x, wanted.y, shown.x, shown.y}, holder, avoid);
  const Point place = Global::world->camera.projectToWorld(free);
  holder.moveTo(place.x, place.y);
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
  placeOnScreen(*holder_, {bottom->width(), bottom->y + bottom->height()}, entity_);
}

void WorldMenu::scaleLikeHud(DisplayObject& holder) {
  holder.setScale(Global::resizer->scaleOf(SCALEGROUP_HUD) / Global::world->camera.zoomScale());
}

void WorldMenu::placeOnScreen(DisplayObject& holder, Point size, Entity& entity, bool aside) {
  std::vector<Rect> avoid;
  if (const Player* const ship = Global::getPlayer()) avoid.push_back(hullOnScreen(*ship));
  // Fingers press it a little below its strip too.
  if (const UIChatMain* const chat = UIChatMain::current()) avoid.push_back(chat->boundsIn(nullptr));
  avoid.push_back(plateOnScreen(entity, holder));
  if (aside) avoid.push_back(hullOnScreen(entity));
  // The mouse aims at rocks, and would press the menu instead.
  for (const Entity* const rock : Global::world->entities.getEntitylistByKind(EntityKind::asteroid))
    if (rock->isInView()) avoid.push_back(hullOnScreen(*rock));
  moveToRoom(holder, size, Global::world->camera.projectToScreen({holder.x, holder.y}), avoid);
}

void WorldMenu::placeAtLowerEdge(DisplayObject& holder, Point size, Entity& entity) {
  const Point screen = Global::world->camera.screen();
  std::vector<Rect> avoid;
  if (entity.getCurrentShield() > 0) avoid.push_back(plateOnScreen(entity, holder));
  moveToRoom(holder, size, {screen.x * kRightOfSlots, screen.y}, avoid);
}

bool WorldMenu::unfold() {
  if (!std::exchange(hidden_, false)) return false;
  holder_->add(art_);
  Global::gpuUI->room().add(holder_, HudRoom::Kind::menu);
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
