#pragma once

#include "base/value.h"
#include "display/geometry.h"

namespace quennary {

/// The own ship, as the server describes it. It can't be seen or steered yet.
class Player {
 public:
  explicit Player(const Value& ship) { sync(ship); }

  /// News about the same ship.
  void sync(const Value& ship) {
    data = ship;
    position = {float(ship["posx"].real()), float(ship["posy"].real())};
  }
  int id() const { return data["id"].number(-1); }

  Value data;
  Point position;
  double speed = 0;
};

}  // namespace quennary
