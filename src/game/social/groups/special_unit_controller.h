#pragma once

namespace quennary {

class Player;

/// Points the pilots of support ships and fighters to members of their group whose shields are low, with an
/// arrow in the art of the member's class. It is a part of the own ship.
class SpecialUnitController {
 public:
  explicit SpecialUnitController(Player& ship);

 private:
  void updateArrows() const;

  Player& ship_;
};

}  // namespace quennary
