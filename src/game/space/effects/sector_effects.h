#pragma once

#include <memory>
#include <vector>

#include "game/space/effects/action_effect.h"

namespace quennary {

/// Whatever flies, flashes and burns in a sector for a moment. Every visual is an action handed to add(): the
/// row of its effect id builds the pieces, and this moves them until they have ended.
class SectorEffects {
 public:
  SectorEffects(Engine& engine, const std::shared_ptr<Container>& layer);
  ~SectorEffects();

  /// None if the action has no visual. Connect to the result at once, and don't keep the pointer.
  ActionEffect* add(const ActionPtr& action);
  /// Shows an action again as another effect.
  ActionEffect* add(const ActionPtr& action, Value effectId);

  /// The running effects of a weapon slot, the newest first.
  std::vector<ActionEffect*> getEffectsBySlot(int slotId) const;
  /// The newest running projectile with the server's "projectile_id".
  ActionEffect* getHitActionEffect(int projectileId) const;
  /// Launches the own bombs of a slot that were told to wait.
  void continueSpawn(int slotId);
  size_t count() const { return running_.size(); }

  /// Marks a place with a small square, for debugging movement. The newest hundred stay.
  void addPositionMarker(Vector2D place, Rgb color);

  /// A frame of the world.
  void update(bool slow);
  /// Drops all of them without a hit, for another sector.
  void clear();

  EffectContext context;
  Signal<const ActionEffect&> started;
  /// The server has confirmed an own bomb of this slot. A launcher that still plays its fire animation sets
  /// the flag, and calls continueSpawn() at the end.
  Signal<int, bool&> ownBombReady;
  Signal<> npcKillFinished;  ///< the explosion of an enemy that the own ship destroyed is over

 private:
  std::shared_ptr<Container> markers_;
  const TexturePtr spark_, placeholder_;  // held, or each shot would make them anew
  std::vector<std::unique_ptr<ActionEffect>> running_;
};

}  // namespace quennary
