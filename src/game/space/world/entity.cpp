#include "game/space/world/entity.h"

#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

bool isGuest(std::string_view name) { return name.substr(0, name.find('_')) == "guest"; }

}  // namespace

Entity::Entity(Engine& engine, Value data, std::string_view layer, std::unique_ptr<EntityDisplayGpu> display)
    : engine_(engine),
      data_(std::move(data)),
      layer_(layer),
      display_(display ? std::move(display) : std::make_unique<EntityDisplayGpu>(engine)) {
  Entity::sync(data_);
  display_->setPosition(position);
}

Entity::~Entity() = default;

void Entity::sync(const Value& data) {
  data_ = data;
  id_ = data_["server_uid"].number();
  if (id_ == 0) id_ = data_["id"].number();
  position = {data_["posx"].real(), data_["posy"].real()};
  display_->getInfoHud().setShield(getCurrentShield(), getMaximumShield(), getFullMaximumShield());
}

std::string Entity::getFactionColor() const {
  const int faction = getFaction();
  return faction == 1 ? "R" : faction == 2 ? "G" : "";
}

bool Entity::isPlayer() const { return Global::server && id_ == Global::server->uid(); }

std::string Entity::getName() const {
  const std::string nick = data_["nick"].text();
  if (nick.empty()) return nick;
  const BasePlayer* const player = Global::basePlayer;
  if (player && getServerUID() != 0 && getServerUID() == player->getServerUID() &&
      !player->getName().empty() && !isGuest(player->getName()))
    return player->getName();
  if (isGuest(nick)) return getFaction() == 1 ? "Dozera Player" : "Rodadu Player";
  return nick;
}

void Entity::setShield(int shield, int most) {
  data_.set("shield", shield);
  data_.set("maxshield", most);
  display_->getInfoHud().setShield(shield, most, getFullMaximumShield());
}

void Entity::showShield(bool critical) {
  display_->getInfoHud().setShield(getCurrentShield(), getMaximumShield(), getFullMaximumShield(), critical);
}

bool Entity::hasGenerator(int itemType) const {
  bool found = false;
  data_["generators"].each([&](const Value& one) { found |= one["item_type_id"].number() == itemType; });
  return found;
}

void Entity::enableDisplay() { Global::world->scene.addGameSprite(display_->getLayerContainer(), layer_); }

void Entity::disableDisplay() {
  Global::world->scene.removeGameSprite(*display_->getLayerContainer(), layer_);
}

Rect Entity::getViewRect() const {
  const Rect& art = display_->rect();
  return {float(position.x) + art.x, float(position.y) + art.y, art.width, art.height};
}

void Entity::setInView(bool inView) {
  if (inView == inView_) return;
  inView_ = inView;
  if (inView)
    display_->onInView();
  else
    display_->onOutOfView();
}

void Entity::update(bool /*slow*/) { display_->setPosition(position); }

}  // namespace quennary
