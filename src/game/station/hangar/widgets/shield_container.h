#pragma once

#include "controls/layout_group.h"
#include "game/player/processes.h"

namespace quennary {

class Button;
class GpuStationController;
class ProgressBar;
class ShipObject;
class StationData;
class TextField;

/// What the shield block shows at one moment.
struct ShieldReading {
  enum State { IDLE, RECHARGING, RESTORING };

  /// The processes may be empty or over. A recharge, which fills the shield up to the ship's capacity, comes
  /// before a restore, which brings that capacity back.
  static ShieldReading of(const ShipObject& ship, const ShieldProcess& recharge, const ShieldProcess& restore,
                          double now);

  State state = IDLE;
  double shield = 0, capacity = 0;
  double timeLeft = 0;  ///< in milliseconds
};

/// The shield of a ship in the hangar: a bar with its value, and while the shield is recharged or restored
/// the two steps, a countdown and the button "speedup". It follows the ship once a second, and glides ahead
/// when the server has granted a speed-up.
class ShieldContainer : public LayoutGroup {
 public:
  ShieldContainer();

  /// Shows this ship from now on.
  void commitData(int shipId, StationData& model, GpuStationController& controller);
  /// The grey look of a place without a ship.
  void hide();
  /// Stops following the ship.
  void clear();

 private:
  ShieldProcess processOf(ShieldReading::State state) const;
  ShieldReading read() const;
  void update();
  void show(const ShieldReading& reading);
  void buildProcessPanel(ShieldReading::State state);
  void askForSpeedUp();
  void onSpeedup(ShieldReading::State state, int processId);

  int shipId_ = 0;
  StationData* model_ = nullptr;
  GpuStationController* controller_ = nullptr;
  ShieldReading shown_;
  bool animating_ = false;
  std::shared_ptr<ProgressBar> bar_;
  std::shared_ptr<TextField> caption_, value_, ready_, countdown_;
  std::shared_ptr<LayoutGroup> fullPanel_, processPanel_;
  std::shared_ptr<Button> speedUp_;
  Scope panelScope_, timer_, following_;
};

}  // namespace quennary
