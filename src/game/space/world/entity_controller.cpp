#include "game/space/world/entity_controller.h"

#include <fmt/format.h>

#include <algorithm>

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/ships/ships.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr size_t kInAFrame = 5;
constexpr Duration kLastShot = 4s;
constexpr int kMoveValues = 6;  // id, x, y, angle, whether it stops, time

int idOf(const Value& record) { return record["server_uid"].number(); }

}  // namespace

EntityController::EntityController(Engine& engine) : engine_(engine) { listen(); }
EntityController::~EntityController() = default;

void EntityController::listen() {
  const auto on = [this](ServerMessage message, std::function<void(const Value&)> handler) {
    Global::server->addExtensionListener(scope_, message, std::move(handler));
  };
  on("onAddShip", [this](const Value& news) { add(news["ship"]); });
  on("onAddOtherShips",
     [this](const Value& news) { news["ships"].each([this](const Value& ship) { add(ship); }); });
  on("onSetJumpgate", [this](const Value& news) {
    Value gate = news["jumpgate"].clone();
    gate.set("npc", 1);
    gate.set("typ", "jumpgate");
    gate.set("server_uid", --madeUp_);
    gate.set("id", madeUp_);
    gate.set("posx", gate["x"]);
    gate.set("posy", gate["y"]);
    gate.set("nick", "Gate > " + gate["toSectorName"].text());
    add(gate);
  });
  on("onMoveShip", [this](const Value& news) { onMoveShip(news); });
  on("onChangeAngle", [this](const Value& news) {
    if (SpaceShip* ship = creates_ ? getSpaceShip(news["2"].number()) : nullptr)
      ship->movement().receivedAngleChange(news["3"].number() * 2);
  });
  on("onShipIsReady", [this](const Value& news) {
    const int id = idOf(news), state = news["ready"].number();
    if (SpaceShip* ship = getSpaceShip(id)) return ship->setReadyState(state);
    for (Value& waiting : queue_)
      if (idOf(waiting) == id) waiting.set("ready", state);
  });
  on("onRemoveShip", [this](const Value& news) {
    const int id = news["ship"].number();
    std::erase_if(queue_, [id](const Value& waiting) { return idOf(waiting) == id; });
    if (id != Global::server->uid()) news["dead"].number() == 1 ? lose(id) : remove(id);
  });
  on("onRemoveAllShips", [this](const Value&) { clearAll(); });
  on("onUpdateShipShield", [this](const Value& news) {
    for (const auto& entity : entities_)
      if (entity->getShipId() == news["entityId"].number())
        entity->setShield(news["shield"].number(), news["maxshield"].number());
  });
  on("onPlayerTeleported", [this](const Value& news) {
    if (Entity* entity = getEntity(news["id"].number()))
      entity->position = {news["x"].real(), news["y"].real()};
  });
  on("onChangeNick", [this](const Value& news) {
    if (SpaceShip* ship = getSpaceShip(idOf(news))) ship->setName(news["nick"].text());
  });
}

void EntityController::changeLevel() {
  queue_.clear();
  creates_ = false;
  areas_.reset();
  engine_.clock.after(areas_, 1s, [this] { addAreas(); });
}

void EntityController::addAreas() {
  const SectorPtr sector = Global::world->sector.getCurrent();
  const auto area = [this](std::string_view kind, Point place) {
    --madeUp_;
    return Value::object({{"npc", 1},
                          {"typ", kind},
                          {"id", madeUp_},
                          {"server_uid", madeUp_},
                          {"posx", place.x},
                          {"posy", place.y}});
  };
  for (const Sector::HidingSpot& spot : sector->getHidingSpots()) add(area("debris_cloud", spot.position));
  for (const char* kind : {"slow_spot", "asteroids_spot", "invisibility_spot"})
    for (const Sector::EffectArea& oval : sector->getEffectEllipses(kind)) {
      Value record = area(kind, oval.centre);
      record.set("ellipse", Value::list({oval.centre.x, oval.centre.y, oval.width, oval.height, oval.angle,
                                         oval.density}));
      add(record);
    }
}

void EntityController::add(const Value& record) {
  const int id = idOf(record);
  if (!record.isObject() || id == Global::server->uid() || getEntity(id)) return;
  const bool waits =
      std::any_of(queue_.begin(), queue_.end(), [id](const Value& other) { return idOf(other) == id; });
  if (!waits) queue_.push_back(record);
}

Entity* EntityController::addFromData(const Value& record) {
  if (getEntity(idOf(record))) return nullptr;
  const auto entity = makeEntity(engine_, record);
  if (!entity) return nullptr;
  const auto enemy = [own = Global::world->player.get()](const Entity& one) {
    return own && one.isEnemyFrom(*own) && dynamic_cast<const NetPlayer*>(&one);
  };
  const bool first =
      std::none_of(entities_.begin(), entities_.end(), [&](const auto& other) { return enemy(*other); });
  addFromEntity(entity);
  if (first && enemy(*entity) && !Global::world->sector.getCurrent()->isInstanceSector())
    Global::sounds->play("Outpost_17", SoundManager::MID_VOLUME);
  return entity.get();
}

void EntityController::addFromEntity(std::shared_ptr<Entity> entity) {
  remove(entity->getId());
  entity->enableDisplay();
  entities_.push_back(std::move(entity));
}

void EntityController::remove(int id) {
  const auto found =
      std::find_if(entities_.begin(), entities_.end(), [id](const auto& one) { return one->getId() == id; });
  if (found == entities_.end()) return;
  (*found)->disableDisplay();
  entities_.erase(found);
}

void EntityController::lose(int id) {
  if (getEntity(id))
    engine_.clock.after(scope_, kLastShot, [this, id] {
      if (const Entity* const still = getEntity(id); still && still->getCurrentShield() <= 0) remove(id);
    });
}

void EntityController::clear() {
  // Whoever asks for the own ship from now on hears that there is none.
  if (const auto own = std::exchange(Global::world->player, nullptr)) remove(own->getId());
}

void EntityController::clearAll() {
  queue_.clear();
  const Entity* const own = Global::world->player.get();
  std::erase_if(entities_, [own](const auto& entity) {
    if (entity.get() == own) return false;
    entity->disableDisplay();
    return true;
  });
}

void EntityController::update(const Camera& camera, bool slow) {
  for (size_t i = 0; i < kInAFrame && creates_ && !queue_.empty(); ++i) {
    const Value record = queue_.front();
    queue_.pop_front();
    addFromData(record);
  }
  for (size_t i = entities_.size(); i-- > 0;) {
    if (i >= entities_.size()) continue;  // an update may remove others
    const std::shared_ptr<Entity> entity = entities_[i];
    entity->update(slow);
    if (slow) entity->setInView(camera.isInside(entity->getViewRect()));
  }
}

Entity* EntityController::getEntity(int id) const {
  for (const auto& entity : entities_)
    if (entity->getId() == id) return entity.get();
  return nullptr;
}

SpaceShip* EntityController::getSpaceShip(int id) const { return dynamic_cast<SpaceShip*>(getEntity(id)); }

void EntityController::onMoveShip(const Value& news) {
  if (!creates_) return;
  for (int key = 2;; key += kMoveValues) {
    const auto value = [&](int which) -> const Value& { return news[fmt::format_int(key + which).c_str()]; };
    if (value(0).isNone()) return;
    if (SpaceShip* ship = getSpaceShip(value(0).number()))
      ship->movement().receivedMoveTo({value(1).real(), value(2).real()}, value(4).number() == 1);
  }
}

}  // namespace quennary
