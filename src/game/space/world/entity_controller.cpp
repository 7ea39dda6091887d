/*
 * Turns server records into listed entities and runs them. enqueue() collects records, update()
 * builds a few per frame through addFromData() while creates_ is set, and addFromEntity() lists
 * the result. entities_ owns them in order of arrival and byId_ finds them, so both must change
 * together. An entity leaves through its ended signal, on which unlist() moves it to ended_ until
 * a timer clears that.
 */
#include "game/space/world/entity_controller.h"

#include <algorithm>

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

// A crowd of 40 records takes 8 frames.
constexpr size_t kBuiltPerFrame = 5;
constexpr double kWorldFrame = 1.0 / 60;

}  // namespace

EntityController::EntityController(Engine& engine) : engine_(engine) {
  listenToShips();
  listenToObjects();
  listenToGroups();
}

EntityController::~EntityController() = default;

void EntityController::changeLevel() {
  queue_.clear();
  // Left behind, these ids would make enqueue() refuse the same entities later.
  queued_.clear();
  creates_ = false;
}

void EntityController::enqueue(const Value& record) {
  const int id = record["server_uid"].number();
  // While a record waits, a second one with the same server_uid is dropped. Records without one
  // can't be told apart this way and all go in.
  if (record.isObject() && (id == 0 || queued_.emplace(id, record).second)) queue_.push_back(record);
}

Entity* EntityController::addFromData(const Value& record) {
  if (const Value* const storm = record.find("storm_eye")) {
    storms_.insert((*storm)["id"].number());
    stormBegan(*storm);
    return nullptr;
  }
  const int id = record["server_uid"].number();
  if (dead_.contains(id)) remove(id);  // it is back before its explosion
  if (Entity* const listed = id != 0 ? getEntity(id) : nullptr) return listed;
  const auto entity = makeEntity(engine_, record);
  if (!entity) return nullptr;

  // Rocks and gates have no faction, and pirates are everywhere: only the first enemy pilot is worth an
  // alert.
  const auto isEnemy = [own = Global::world->player.get()](const std::shared_ptr<Entity>& other) {
    return own && other->is(EntityKind::netPlayer) && other->isEnemyFrom(*own);
  };
  // Worked out before the new one is listed, or it would find itself and no alert would sound.
  const bool alerts = isEnemy(entity) && std::none_of(entities_.begin(), entities_.end(), isEnemy);
  if (!addFromEntity(entity)) return nullptr;
  if (alerts && !Global::world->sector.getCurrent()->isInstanceSector())
    Global::sounds->play("Outpost_17", SoundManager::MID_VOLUME);
  return entity.get();
}

Entity* EntityController::addFromEntity(std::shared_ptr<Entity> entity) {
  // Claims the id first, so a duplicate is turned away before entities_ is touched.
  if (!byId_.emplace(entity->getId(), entity.get()).second) return nullptr;
  Entity& listed = *entities_.emplace_back(std::move(entity));
  listed.ended.connect(scope_, [this, &listed] { unlist(listed); });
  listed.enableDisplay();
  added(listed);
  return &listed;
}

void EntityController::unlist(Entity& entity) {
  const auto found = std::find_if(entities_.rbegin(), entities_.rend(),
                                  [&](const auto& one) { return one.get() == &entity; });
  // Only the first of a batch starts the timer, which clears all that have ended by then.
  if (ended_.empty()) engine_.clock.after(scope_, 0s, [this] { ended_.clear(); });
  // The entity is still inside dispose(), so it must not be destroyed by the erase below.
  ended_.push_back(std::move(*found));
  // base() of a reverse iterator points one past its element: for index 2, found.base() is 3, and
  // std::next brings it back to 2.
  entities_.erase(std::next(found).base());
  byId_.erase(entity.getId());
  dead_.erase(entity.getId());
  if (entity.isPlayer()) Global::world->player = nullptr;
  removed(entity);
}

void EntityController::changeId(Entity& listed, int id) {
  // With the old id taken out first, a change to the same id doesn't make remove() dispose this
  // very entity. Another one that holds the new id is ended.
  byId_.erase(listed.getId());
  remove(id);
  listed.setId(id);
  byId_.emplace(id, &listed);
}

void EntityController::remove(int id) {
  if (Entity* const entity = getEntity(id)) entity->dispose();
}

void EntityController::clear() {
  if (Player* const own = Global::world->player.get()) own->dispose();
}

void EntityController::clearAll() {
  while (!storms_.empty()) endStorm(*storms_.begin());
  queue_.clear();
  queued_.clear();
  // all() gives a separate list, as each dispose() takes its entity out of entities_.
  for (Entity* const entity : all([](const Entity& one) { return !one.isPlayer(); })) entity->dispose();
}

void EntityController::endStorm(int id) {
  // Records still waiting go too, or the storm would begin after its end. The -1 keeps records
  // without a storm from matching an id of 0.
  dropQueued([id](const Value& record) { return record["storm_eye"]["id"].number(-1) == id; });
  if (storms_.erase(id) > 0) stormEnded(id);
}

void EntityController::update(const Camera& camera, bool slow) {
  for (size_t i = 0; i < kBuiltPerFrame && creates_ && !queue_.empty(); ++i) {
    // Taken out of the queue before it is built, so a record that fails isn't tried again.
    const Value record = std::move(queue_.front());
    queue_.pop_front();
    queued_.erase(record["server_uid"].number());
    guarded("entity", [&] {
      // Of a crowd that arrives, only the ships near the screen are drawn before the next test.
      Entity* const entity = addFromData(record);
      if (entity && entity->is(EntityKind::netPlayer | EntityKind::npc))
        entity->setInView(camera.isInside(entity->getViewRect()));
    });
  }
  // Signalled in every frame that finds the queue empty while creates_ is set, not just once.
  if (creates_ && queue_.empty()) queueEmptied();
  // Backwards, so those still to come keep their index when this one ends.
  for (size_t i = entities_.size(); i-- > 0;) {
    if (i >= entities_.size()) continue;  // an update may end others
    Entity& entity = *entities_[i];
    entity.update(slow);
    if (slow) entity.setInView(entity.isPlayer() || camera.isInside(entity.getViewRect()));
    if (entity.isInView()) entity.display().advance(kWorldFrame);
  }
}

Entity* EntityController::getEntity(int id) const {
  const auto found = byId_.find(id);
  return found == byId_.end() ? nullptr : found->second;
}

SpaceShip* EntityController::getSpaceShip(int id) const {
  Entity* const entity = getEntity(id);
  return entity ? entity->asShip() : nullptr;
}

template <class Wanted>
std::vector<Entity*> EntityController::all(Wanted wanted) const {
  // Newest first, as new entities are appended; the searches by gate and by pilot name thus return
  // the latest match.
  std::vector<Entity*> found;
  for (size_t i = entities_.size(); i-- > 0;)
    if (wanted(*entities_[i])) found.push_back(entities_[i].get());
  return found;
}

std::vector<Entity*> EntityController::getEntitylistByKind(EntityKind kinds) const {
  return all([kinds](const Entity& one) { return one.is(kinds); });
}

std::vector<Entity*> EntityController::getEntitylistByType(std::string_view typ) const {
  // Reads "typ", a different key from the "type" behind Entity::getType().
  return all([typ](const Entity& one) { return one.data()["typ"].view() == typ; });
}

std::vector<Entity*> EntityController::getEntitylistByName(std::string_view name) const {
  // Compares the name as shown, so an NPC is found by its translated name.
  return all([name](const Entity& one) { return one.getName() == name; });
}

Entity* EntityController::getNewest(EntityKind kinds) const {
  for (size_t i = entities_.size(); i-- > 0;)
    if (entities_[i]->is(kinds)) return entities_[i].get();
  return nullptr;
}

Entity* EntityController::getJumpgateFromToSectorName(std::string_view to, std::string_view from) const {
  for (Entity* const gate : getEntitylistByKind(EntityKind::jumpgate))
    if (gate->data()["toSectorName"].view() == to && gate->data()["fromSectorName"].view() == from)
      return gate;
  return nullptr;
}

Entity* EntityController::getNetPlayerByName(std::string_view name) const {
  for (Entity* const entity : getEntitylistByName(name))
    if (entity->is(EntityKind::netPlayer)) return entity;
  return nullptr;
}

}  // namespace quennary
