#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/scope.h"
#include "game/space/map/map_rules.h"

namespace quennary {

class Engine;
class UIWorldMap;

/// Opens the map of all sectors, and takes the ship to another one.
class WorldMap {
 public:
  explicit WorldMap(Engine& engine);
  ~WorldMap();

  /// To look at.
  void showFullMap();
  /// To jump from a gate. A price above 0 brings the cargo along.
  void showJumpMap(int price = -1);
  /// To choose a sector. The map has closed and the game is back in space when either function is called.
  void showSelectMap(std::function<void(const Sector&)> selected, std::function<void()> closed = {});
  /// For the next opening only.
  void setFilter(MapFilter filter) { next_.filter = filter; }
  /// At the next opening only this sector can be picked, and the map can't be closed. The arrow's text stays
  /// until another one is given.
  void setTutorial(std::string sector, const std::string& arrowText = {});
  /// From the request to open it, also while the jump show or the loading of its art still run.
  bool isOpeningState() const { return open_; }
  bool isReady() const { return screen_ != nullptr; }
  bool isSelectMap() const { return mode_ == MapOpening::Mode::select; }
  void closeFullMap();
  /// What is heard when a map closes, and after a jump that needed none.
  void playLeaving() const;
  /// As by its close button: the game goes on in space. Does nothing during a jump.
  void closedByPlayer();

  /// Asks the server for the way there. The map stays until the ship has arrived, or nothing has happened for
  /// a while.
  void executeJumpTo(const Sector& sector, int price = -1);
  /// In the new sector.
  void arrived();

 private:
  bool begin(MapOpening::Mode mode);
  void open(std::function<void(const Sector&)> picked);
  void listen();
  static void playEntering();
  static void showSpace();

  Engine& engine_;
  std::shared_ptr<UIWorldMap> screen_;
  MapOpening next_;
  MapOpening::Mode mode_ = MapOpening::Mode::view;
  std::function<void()> closed_;
  bool open_ = false, jumping_ = false;
  Scope opening_, jump_, scope_;
};

}  // namespace quennary
