#pragma once

#include "game/space/travel/menus/world_menu.h"

namespace quennary {

class Jumpgate;

/// The menu beside a gate. Its button asks about running transfers and cargo and then opens the jump map;
/// gates of PvP matches and fight groups jump without the map. For ten seconds after an enemy's hit a
/// countdown stands in the button's place. A second button takes a group home to refit, or lets an alliance's
/// leader lock the gate.
class UIJumpGateMenu final : public WorldMenu {
 public:
  explicit UIJumpGateMenu(Jumpgate& gate);

  void show() override;
  /// While it is blocked it opens and closes, but its button is left to the tutorial.
  void block() { isBlocked_ = true; }
  void unblock() { isBlocked_ = false; }
  /// Whether it shows the countdown. Then it stays open when the ship flies away.
  bool isLocked() const;

 private:
  void arrange();
  void setDefaultMenuArrange();
  void use(bool skipTransferCheck = false, bool skipCargoCheck = false);
  void refit();

  Jumpgate& gate_;
  const float barWidth_;  // when it is full
  int jumpPriceConfirmed_ = -1;
  bool isBlocked_ = false;
  Scope question_;
};

}  // namespace quennary
