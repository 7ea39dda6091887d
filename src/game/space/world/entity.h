#pragma once

#include <memory>
#include <string>

#include "base/signal.h"
#include "base/value.h"
#include "game/core/vector2d.h"
#include "game/space/displays/entity_display_gpu.h"

namespace quennary {

/// Anything in a sector that the server knows: ships, stations, gates, rocks, areas. It keeps what the server
/// said of it, and its looks. EntityController owns all of them; whoever has to do with one for longer keeps
/// its id.
class Entity {
 public:
  /// In that layer of the world's scene.
  Entity(Engine& engine, Value data, std::string_view layer, std::unique_ptr<EntityDisplayGpu> display = {});
  virtual ~Entity();
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;

  const Value& data() const { return data_; }
  /// Of players the number of their user on the game server.
  int getId() const { return id_; }
  int getShipId() const { return data_["id"].number(); }
  int getServerUID() const { return data_["user"].number(); }  ///< of the pilot's account
  std::string getType() const { return data_["type"].text(); }
  int getSize() const { return data_["size"].number(); }
  /// 1 and 2 are the players' sides, 3 and 4 pirates and aliens.
  virtual int getFaction() const { return data_["faction"].number(); }
  std::string getFactionColor() const;  ///< as pictures are called by it: "R", "G" or nothing
  bool isNPC() const { return getFaction() == 3; }
  bool isPlayer() const;  ///< the own ship
  bool isEnemyFrom(const Entity& other) const { return getFaction() != other.getFaction() && !isNPC(); }

  std::string getName() const;
  virtual void setName(const std::string& nick) { data_.set("nick", nick); }
  std::string getAllianceName() const { return data_["alliance_name"].text(); }
  std::string getGroupName() const { return data_["fightgroup_name"].text(); }

  int getCurrentShield() const { return data_["shield"].number(); }
  int getMaximumShield() const { return data_["maxshield"].number(); }
  int getFullMaximumShield() const { return data_["full_maxshield"].number(); }
  virtual void setShield(int shield, int most);
  /// What it has left after a shot that is still on its way, and then that it has arrived.
  void keepShield(int shield) { data_.set("shield", shield); }
  void showShield(bool critical);
  bool hasGenerator(int itemType) const;

  Vector2D position;
  EntityDisplayGpu& display() const { return *display_; }
  virtual void enableDisplay();
  virtual void disableDisplay();

  /// Around it, in the world; empty until its art is there.
  Rect getViewRect() const;
  void setInView(bool inView);
  bool isInView() const { return inView_; }

  /// A frame of the world; `slow` once in half a second.
  virtual void update(bool slow);
  /// The server's newer description.
  virtual void sync(const Value& data);

 protected:
  Engine& engine_;
  Value data_;
  const std::string layer_;
  Scope scope_;

 private:
  const std::unique_ptr<EntityDisplayGpu> display_;
  int id_ = 0;
  bool inView_ = true;
};

}  // namespace quennary
