#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/scope.h"
#include "game/space/map/ui_world_map.h"

namespace quennary {

class Engine;

/// Opens the map of all sectors, and takes the ship to another one.
class WorldMap {
 public:
  explicit WorldMap(Engine& engine);
  ~WorldMap();

  /// To look at.
  void showFullMap();
  /// To jump from a gate. A price above 0 brings the cargo along.
  void showJumpMap(int price = -1);
  /// To choose a sector; the map closes before that is told.
  void showSelectMap(UIWorldMap::Open open, std::function<void(const Sector&)> selected);
  bool isOpeningState() const { return screen_ != nullptr; }
  void closeFullMap();

  /// Asks the server for the way there. The map stays until the ship has arrived, or nothing has happened for
  /// a while.
  void executeJumpTo(const Sector& sector, int price = -1);
  /// In the new sector.
  void arrived();

 private:
  void open(const UIWorldMap::Open& open, std::function<void(const Sector&)> picked);
  void closedByPlayer();
  static void showSpace();

  Engine& engine_;
  std::shared_ptr<UIWorldMap> screen_;
  bool jumps_ = false, jumping_ = false;
  Scope opening_, jump_, scope_;
};

}  // namespace quennary
