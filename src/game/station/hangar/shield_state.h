#pragma once

#include <memory>

#include "controls/control.h"
#include "game/player/ship_object.h"

namespace quennary {

class ProgressBar;
class TextField;

/// The shield of a ship in the hangar. While it is being recharged or its full strength restored, the bar
/// follows that from second to second.
class ShieldState : public Control {
 public:
  explicit ShieldState(const ShipObject& ship);

 protected:
  Point measure() override;
  void arrange() override {}

 private:
  void look();
  void show(int value, int most, std::string_view state, double timeLeft = 0);

  const ShipObject ship_;
  std::shared_ptr<ProgressBar> bar_;
  std::shared_ptr<TextField> value_, state_;
  Scope scope_;
};

}  // namespace quennary
