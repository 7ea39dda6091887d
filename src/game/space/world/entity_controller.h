#pragma once

#include <deque>
#include <memory>
#include <string_view>
#include <vector>

#include "base/scope.h"
#include "base/value.h"
#include "game/space/world/entity.h"

namespace quennary {

class Camera;
class Player;
class SpaceShip;

/// Everything that stands and flies in the current sector, the own ship included. What the server announces
/// waits in a queue: a few of it come into being with each frame, and only once the sector's pictures are
/// there.
class EntityController {
 public:
  explicit EntityController(Engine& engine);
  ~EntityController();

  /// Another sector: whatever was announced for the last one is forgotten.
  void changeLevel();
  void activateAddEntity() { creates_ = true; }
  void deactivateAddEntity() { creates_ = false; }
  bool addEntitys() const { return creates_; }

  /// At once; none if there is nothing to be seen for such a record, or it is here already.
  Entity* addFromData(const Value& record);
  void addFromEntity(std::shared_ptr<Entity> entity);
  void remove(int id);
  /// Destroyed: it stays until the last shot has reached it.
  void lose(int id);
  /// Ends the own ship; all the others.
  void clear();
  void clearAll();

  /// A frame of the world; `slow` once in half a second, for what needs no more.
  void update(const Camera& camera, bool slow);

  const std::vector<std::shared_ptr<Entity>>& all() const { return entities_; }
  Entity* getEntity(int id) const;
  SpaceShip* getSpaceShip(int id) const;
  template <class Kind>
  std::vector<Kind*> getEntitylistByClass() const {
    std::vector<Kind*> found;
    for (const auto& entity : entities_)
      if (const auto one = dynamic_cast<Kind*>(entity.get())) found.push_back(one);
    return found;
  }

 private:
  void listen();
  void add(const Value& record);
  void onMoveShip(const Value& news);
  void addAreas();

  Engine& engine_;
  std::vector<std::shared_ptr<Entity>> entities_;
  std::deque<Value> queue_;
  bool creates_ = false;
  int madeUp_ = -1;  // the last id that was given here, below those of the server; -1 is nobody
  Scope areas_, scope_;
};

/// What a record of the server stands for; none for what is never seen.
std::shared_ptr<Entity> makeEntity(Engine& engine, const Value& record);

}  // namespace quennary
