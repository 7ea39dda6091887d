#pragma once

#include "base/clock.h"
#include "game/space/travel/menus/world_menu.h"
#include "game/windows/gamepad/navigation.h"
#include "game/windows/ui_window.h"

namespace quennary {

struct CargoItem;

/// The menu beside a station: it docks, and it unloads the cargo into the storage of raw materials. Before
/// docking, what the storage can't take is thrown away.
class UIStationMenu final : public WorldMenu {
 public:
  explicit UIStationMenu(Entity& station);

  void show() override;
  void hide() override;
  /// Closes it and keeps it closed, for the tutorial.
  void block();
  void unblock() { blocked_ = false; }

 private:
  void enter();
  /// Returns how many kinds of cargo were thrown away.
  int dropExcess();
  void dock();
  void unload();
  void showCargoText(Duration delay, const std::string& cargo, int amount);

  GamePadNavigationHelper gamepadHelper_;
  bool blocked_ = false, willDock_ = false;
};

/// A window with a station's name and a button that docks.
class UIDockingDialog final : public UIWindow {
 public:
  UIDockingDialog();
  void show(std::string stationName);

 private:
  void build() override;

  std::string stationName_;
};

}  // namespace quennary
