#pragma once

#include "game/space/ships/space_ship.h"

namespace quennary {

/// A ship without a pilot: a pirate, an alien, a guard, a turret or a living rocket. The server decides all
/// that it does. The client turns it towards its target, and reports when a kamikaze reaches the own ship.
class NPC final : public SpaceShip {
 public:
  static constexpr std::string_view NPC_TACTIC_KAMIKAZE = "kamikaze", NPC_TACTIC_SHOOTER = "shooter",
                                    NPC_TACTIC_FLAMETHROWER = "flamethrower";

  NPC(Engine& engine, const Value& data);

  std::string_view getTactic() const { return data_["standard_tactic"].view(); }
  int range() const { return data_["range"].number(); }

  void targeting(int id) override;
  void untargeting(int id) override;
  void update(bool slow) override;

 private:
  /// In the tutorial, the ships of other players' lessons are neither seen nor felt.
  bool belongsToAnotherQuest() const;
  void playSpawnSound() const;
  void showDangerStars();

  bool kamikazeActive_ = false;
};

/// A neutral ship that belongs to a mission, with the mission's sign over it.
class MissionNPC final : public SpaceShip {
 public:
  MissionNPC(Engine& engine, Value data);
};

}  // namespace quennary
