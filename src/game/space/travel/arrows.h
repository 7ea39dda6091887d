#pragma once

#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "display/display_object.h"
#include "game/core/vector2d.h"

namespace quennary {

class Entity;
class Player;

/// One arrow that circles the own ship and points at an entity or a place. It slides towards the ship as its
/// target comes nearer, and fades when that is close.
class ArrowGpu {
 public:
  ArrowGpu(Container& parent, std::string_view art, std::function<void()> removed);
  ~ArrowGpu();

  /// `offset` leads from the ship to the target.
  void place(Vector2D offset);

  const std::string display;  ///< the name of its art
  const Entity* entityTagret = nullptr;
  std::optional<Vector2D> vectorTagret;
  std::function<void()> removed;
  Scope scope;

 private:
  const std::shared_ptr<Container> root_ = make<Container>();
  DisplayObjectPtr clip_;
  std::optional<bool> hidden_;  // unset until it has been placed
  Scope fading_;
};

/// The arrows around the own ship, `ship.part<ArrowsGpuManager>()`. They lie under its art. An arrow's
/// callback is called when it is removed, which also happens when its entity ends.
class ArrowsGpuManager {
 public:
  static constexpr std::string_view SMALL_RED = "arrow_yellow", SMALL_YELLOW = "arrow_yellow";
  static constexpr std::string_view NORMAL_YELLOW = "mission_arrow";
  static constexpr std::string_view TANK_RED = "arrow_tank_red", TANK_ORANGE = "arrow_tank_orange";
  static constexpr std::string_view SUPPORT_RED = "arrow_engineer_red",
                                    SUPPORT_ORANGE = "arrow_engineer_orange";
  static constexpr std::string_view FIGHTER_RED = "arrow_fighter_red",
                                    FIGHTER_ORANGE = "arrow_fighter_orange";
  static constexpr std::string_view RED = "arrow_clear_red", ORANGE = "arrow_clear_orange";

  explicit ArrowsGpuManager(Player& ship);

  /// An entity has one arrow: with the same art nothing changes, so this may be repeated on a timer.
  void addEntity(Entity& entity, std::string_view art = NORMAL_YELLOW, std::function<void()> removed = {});
  void addVector(Vector2D place, std::string_view art = SMALL_YELLOW, std::function<void()> removed = {});
  void removeEntity(const Entity& entity);
  void removeVector();  ///< all that point at places
  void clear();
  /// That of the newest arrow; none if it points at a place.
  const Entity* getTarget() const { return arrows_.empty() ? nullptr : arrows_.back().entityTagret; }
  size_t size() const { return arrows_.size(); }

 private:
  void removeIf(const std::function<bool(const ArrowGpu&)>& unwanted);

  const std::shared_ptr<Container> root_ = make<Container>();
  std::list<ArrowGpu> arrows_;
};

}  // namespace quennary
