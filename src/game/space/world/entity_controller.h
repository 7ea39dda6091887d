#pragma once

#include <deque>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "base/signal.h"
#include "base/value.h"
#include "game/space/world/entity.h"

namespace quennary {

class Camera;

/// Everything that stands and flies in the current sector, the own ship included. What the server announces
/// waits in a queue: a few records become entities in each frame, and only once the sector's art is loaded.
/// The server's messages about entities are handled in entity_messages.cpp.
class EntityController {
 public:
  explicit EntityController(Engine& engine);
  ~EntityController();

  /// Another sector: whatever was announced for the last one is forgotten.
  void changeLevel();
  void activateAddEntity() { creates_ = true; }
  void deactivateAddEntity() { creates_ = false; }
  bool addEntitys() const { return creates_; }
  /// Whether that ship has been announced and isn't built yet.
  bool isQueued(int id) const { return queued_.contains(id); }

  /// An id for an entity that only this client knows. The server's ids are above 0, and -1 means nobody.
  int makeUpId() { return --madeUp_; }
  /// Builds it in one of the next frames.
  void enqueue(const Value& record);
  /// Builds it at once. If its id is listed, the result is that entity; none if it stands for nothing.
  Entity* addFromData(const Value& record);
  Entity* addFromEntity(std::shared_ptr<Entity> entity);
  /// Ends whatever has had that id until now.
  void changeId(Entity& listed, int id);
  void remove(int id);
  /// Ends the own ship.
  void clear();
  /// Ends all others.
  void clearAll();

  /// A frame of the world; `slow` once in half a second, for what needs no more.
  void update(const Camera& camera, bool slow);

  /// In the order in which they came. Don't end an entity while walking it.
  const std::vector<std::shared_ptr<Entity>>& getEntityList() const { return entities_; }
  Entity* getEntity(int id) const;
  bool isListed(int id) const { return byId_.contains(id); }
  SpaceShip* getSpaceShip(int id) const;
  /// The newest first.
  std::vector<Entity*> getEntitylistByKind(EntityKind kinds) const;
  std::vector<Entity*> getEntitylistByName(std::string_view name) const;
  std::vector<Entity*> getPlayers() const {
    return getEntitylistByKind(EntityKind::player | EntityKind::netPlayer);
  }
  /// The newest of these kinds, or none; allocates nothing.
  Entity* getNewest(EntityKind kinds) const;
  Entity* getJumpgate() const { return getNewest(EntityKind::jumpgate); }
  Entity* getJumpgateFromToSectorName(std::string_view to, std::string_view from) const;
  Entity* getNetPlayerByName(std::string_view name) const;
  template <class Class>
  std::vector<Class*> getEntitylistByClass() const {
    std::vector<Class*> found;
    for (size_t i = entities_.size(); i-- > 0;)
      if (const auto one = dynamic_cast<Class*>(entities_[i].get())) found.push_back(one);
    return found;
  }

  Signal<Entity&> added, removed;
  Signal<> queueEmptied;  ///< in every frame in which entities may be built and none is waiting
  /// Storm eyes wait in the queue too, but are no entities.
  Signal<const Value&> stormBegan;
  Signal<int> stormEnded;

  // No caller in the game.
  std::vector<Entity*> getEntitylistByType(std::string_view typ) const;

 private:
  template <class Wanted>
  std::vector<Entity*> all(Wanted wanted) const;
  template <class Wanted>
  void dropQueued(Wanted wanted) {
    std::erase_if(queue_, [&](const Value& record) {
      if (!wanted(record)) return false;
      queued_.erase(record["server_uid"].number());
      return true;
    });
  }
  /// What the server tells of a ship before it is built goes into its record.
  void updateQueued(int id, std::initializer_list<std::pair<std::string_view, Value>> news);
  void unlist(Entity& entity);
  void endStorm(int id);

  void listenToShips();
  void listenToObjects();
  void listenToGroups();
  void addShip(const Value& record);
  void onMoveShip(const Value& news);
  void onRemoveShip(int id, bool dead);
  void onPutCargoCan(const Value& news);
  void removeCargoCan(int canId);
  void spawnDropBox(const Value& news);

  Engine& engine_;
  std::vector<std::shared_ptr<Entity>> entities_, ended_;
  std::unordered_map<int, Entity*> byId_;
  std::deque<Value> queue_;
  std::unordered_map<int, Value> queued_;  // the same records by their ids
  std::unordered_set<int> dead_;  // removed by the server, and waiting for the shot that destroys them
  std::unordered_set<int> storms_;
  bool creates_ = false;
  int madeUp_ = -1;
  Scope dropBox_, scope_;
};

}  // namespace quennary
