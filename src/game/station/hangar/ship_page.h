#pragma once

#include "controls/layout_group.h"
#include "game/player/ship_object.h"

namespace quennary {

class Button;

/// A ship in the hangar: who it is, its stars, its picture with the button to fly it, its shield and its
/// slots.
class ShipPage : public LayoutGroup {
 public:
  explicit ShipPage(const ShipObject& ship);

  int shipId() const { return ship_.getId(); }
  /// Whether it is the ship that is flown; only the others can be chosen.
  void setActive(bool active);

 private:
  void addHeader(LayoutGroup& page);
  void addCard(LayoutGroup& page);

  const ShipObject ship_;
  std::shared_ptr<Button> activate_;
  Scope scope_;
};

}  // namespace quennary
