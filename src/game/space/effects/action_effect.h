#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/clock.h"
#include "base/signal.h"
#include "game/space/effects/action.h"
#include "game/space/effects/effect_table.h"
#include "game/space/world/entity.h"

namespace quennary {

class ActionEffect;
class IEffect;

/// Where a piece is drawn, from the lowest. Within one layer the renderer sorts by texture page.
enum class EffectLayer { smoke, glow, missiles, energy, blasts, labels };
using EffectLayers = std::array<std::shared_ptr<Container>, size_t(EffectLayer::labels) + 1>;

/// What all effects of a sector share. Whoever wants to hear of hits connects here once, not to each shot.
struct EffectContext {
  Engine& engine;
  EffectLayers layers;
  Signal<const ActionEffect&, const IEffect&> impacted;  ///< by each piece that hits
  Signal<const ActionEffect&> completed;                 ///< right after the last of these
};

/// One visible piece of an action effect: a shot, its tail, an explosion, a text. It starts in its
/// constructor, is seen as `display`, and calls impact() when it has arrived or played to its end.
class IEffect {
 public:
  explicit IEffect(ActionEffect& owner, EffectLayer layer = EffectLayer::blasts,
                   DisplayObjectPtr display = make<Container>());
  virtual ~IEffect() = default;

  /// A frame of the world, until the piece has reported its impact; `slow` once in half a second.
  virtual void update(bool /*slow*/) {}
  /// Takes the display away and tells the owner. Only the first call counts.
  void impact();
  bool isDisposed() const { return reported_; }

  ActionEffect& owner;
  const EffectLayer layer;
  const DisplayObjectPtr display;
  Vector2D position;      ///< the target's shield lights up on this side
  bool hasImpact = true;  ///< false for tails and the like, whose end is no hit
  bool isBlast = false;   ///< a bomb, its explosion or its ring: without damage they light no shield
  Scope scope;            ///< reset when the piece or its owner ends

 private:
  friend class ActionEffect;
  bool reported_ = false, counted_ = false;
};

/// Shows one action in the world, as a few pieces that the builder of its row adds. It counts their reports,
/// tells the context of hits and completion, and has `ended` when every piece has reported, when dispose() is
/// called, or at `expires`. SectorEffects owns it.
class ActionEffect {
 public:
  static constexpr Duration kLifetime = 10s;

  ActionEffect(EffectContext& context, ActionPtr action, const EffectRow& row);
  ~ActionEffect();

  /// Makes a piece, `Piece(*this, arguments...)`. In its layer it is drawn below those added before it.
  template <class Piece, class... Arguments>
  Piece& add(Arguments&&... arguments) {
    return static_cast<Piece&>(adopt(std::make_unique<Piece>(*this, std::forward<Arguments>(arguments)...)));
  }
  const std::vector<std::unique_ptr<IEffect>>& effects() const { return pieces_; }

  /// Where pieces start, and where they fly: at the ship, or at its drone if the action names one.
  Vector2D startPosition() const;
  Vector2D targetPosition() const;
  /// From now on the pieces aim at the targeter, for rewards that fly back to it.
  void flipTarget() { target = targeter; }

  void update(bool slow);
  /// Reports its completion, unless that has happened.
  void complete();
  /// Ends it early. Pieces that have not arrived never hit, and it doesn't complete.
  void dispose();
  bool isDisposed() const { return disposed_; }

  EffectContext& context;
  Engine& engine;
  const ActionPtr action;
  const EffectRow& row;  ///< chosen at the start; the action's effect id may change afterwards
  EntityRef target, targeter;
  Duration expires;  ///< by the engine's clock; an effect that lasts longer than kLifetime moves it
  std::function<void()> continueSpawn;  ///< launches a bomb that waits for the HUD
  /// Whether the action's own result waits for this visual. Rewards and the like only follow from a result.
  bool bringsResult = false;

  Signal<> ended;
  Scope scope;  ///< reset when it ends

  // No caller in the game.
  bool targetsRendered() const;

 private:
  friend class IEffect;
  IEffect& adopt(std::unique_ptr<IEffect> piece);
  void countReports();

  std::vector<std::unique_ptr<IEffect>> pieces_;
  // Reports wait for the first frame, so that whoever added the effect can still connect to it.
  bool started_ = false, counting_ = false, complete_ = false, disposed_ = false;
};

}  // namespace quennary
