#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/scope.h"
#include "game/space/map/map_rules.h"

namespace quennary {

class Engine;
class UIWorldMap;

/// Opens the map of all sectors, to look at or to pick one. Where a pick on the way through a gate leads is
/// up to Jump.
class WorldMap {
 public:
  explicit WorldMap(Engine& engine);
  ~WorldMap();

  /// To look at.
  void showFullMap();
  /// To jump from a gate; the map opens when the ship has dived into it. A price above 0 brings the cargo
  /// along.
  void showJumpMap(int price = -1);
  void openJumpMap();
  static void executeJumpTo(const Sector& sector);
  /// To choose a sector. The map has closed and the game is back in space when either function is called.
  void showSelectMap(std::function<void(const Sector&)> selected, std::function<void()> closed = {});
  /// For the next opening only, also if that is refused.
  void setFilter(MapFilter filter) { next_.filter = filter; }
  /// At the next opening only this sector can be picked, and the map can't be closed. The arrow's text stays
  /// until another one is given. With a reason, the map begins with that.
  void setTutorial(std::string sector, const std::string& arrowText = {}, std::string reason = {});
  /// From the request to open it, also while the ship dives into the gate or the map's art still loads.
  bool isOpeningState() const { return open_; }
  bool isReady() const { return screen_ != nullptr; }
  bool isSelectMap() const { return mode_ == MapOpening::Mode::select; }
  void closeFullMap();
  /// As by its close button: the ship flies on. Does nothing once a jump has its goal.
  void closedByPlayer();
  /// What is heard when a map closes, and after a jump that needed none.
  void playLeaving() const;

  /// The ship goes there: the map follows it and takes no more input.
  void showGoal(const Sector& sector);
  /// Dives into the new sector.
  void zoomOutFullMap();

 private:
  MapOpening takeNext(MapOpening::Mode mode);
  void open(const MapOpening& opening, std::function<void(const Sector&)> picked);
  void show(const MapOpening& opening, std::function<void(const Sector&)> picked);
  void listen();
  static void playEntering();

  Engine& engine_;
  std::shared_ptr<UIWorldMap> screen_;
  MapOpening next_;
  MapOpening jumpMap_;  ///< for the end of the ship's way into the gate
  MapOpening::Mode mode_ = MapOpening::Mode::view;
  std::function<void()> closed_;
  bool open_ = false;
  Scope opening_, scope_;
};

}  // namespace quennary
