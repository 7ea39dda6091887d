#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/effects/pieces/builders.h"
#include "game/space/effects/pieces/effect_gpu.h"
#include "game/space/ships/space_ship.h"

namespace quennary {
namespace {

constexpr Vector2D kAboveShip{0, -60};

/// Plays once over a ship that is repaired, and moves with it.
class Healing : public EffectGpu {
 public:
  /// `ownScale` is its size when the ship repairs itself.
  Healing(ActionEffect& owner, Rgb color, float ownScale) : EffectGpu(owner, EffectLayer::blasts) {
    display->tint = color;
    if (owner.target.id() == owner.targeter.id()) display->setScale(ownScale);
  }

  /// The generator's picture is one quarter, whose lower right corner belongs in the middle.
  void showGenerator() {
    Global::textures->createAtlas(scope, "repairkit_special", [this](const FramesPtr& frames) {
      for (int i = 0; i < 4; ++i) {
        FrameClip& quarter = addClip(*display, *frames, 28, false);
        quarter.pivotX = quarter.localBounds().width - 8;
        quarter.pivotY = quarter.localBounds().height - 8;
        quarter.rotation = float(i) * kQuarterTurn;
      }
    });
  }

 private:
  void step() override { moveTo(owner.target.position() + kAboveShip); }
};

/// A slug that clings to a ship and turns with it, until the infection or the ship ends.
class Slug : public EffectGpu {
 public:
  explicit Slug(ActionEffect& owner) : EffectGpu(owner, EffectLayer::blasts) {
    hasImpact = false;
    setDisplay("sluginfection");
    if (SpaceShip* const ship = owner.target.get()->asShip())
      ship->mods.changed.connect(scope, [this](const ModifierEvent& event) {
        if (!event.added && event.name == ModifierName::infection) impact();
      });
  }

 private:
  void step() override {
    const Entity* const host = owner.target.get();
    if (!host || host->getCurrentShield() <= 0) return impact();
    moveTo(host->position);
    display->rotation = float(host->rotation() + angle_);
    display->alpha = host->presence().alpha;
  }
  const double angle_ = effectChance().real(0, 4 * kQuarterTurn);
};

}  // namespace

void buildRepairKit(ActionEffect& effect) {
  const Entity& target = *effect.target.get();
  const bool generator = target.hasRepairGenerator();
  const Rgb color = generator ? target.getLevelColorGen(GeneratorType::REPAIRGENERATOR_ITEM_TYPE)
                              : target.getLevelColorSlot(effect.action->targeter["slot"].number());
  const bool concealed = targetIsConcealed(effect);
  if (generator) {
    Healing& healing = effect.add<Healing>(color, 1.8f);
    healing.hasImpact = !concealed;
    healing.showGenerator();
    playSpawnSound(effect, "booster_repair");
  }
  if (concealed) return showNothing(effect);
  effect.add<Healing>(color, 1.5f).setDisplay("HEALING_", 30, false);
  playSpawnSound(effect, "21_repairkit_klein");
}

void buildInfection(ActionEffect& effect) {
  constexpr double kLongest = 86'400'000;
  const double left = effect.action->target["endTime"].real() - Global::server->getServerTime();
  effect.expires = effect.engine.clock.now() + std::chrono::milliseconds(int(std::clamp(left, 0., kLongest)));
  effect.add<Slug>();
  Global::sounds->play("slug_infection");
}

}  // namespace quennary
