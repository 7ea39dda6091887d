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

/// `ownScale` is the size of a repair's picture when the ship repairs itself.
void colorRepair(EffectGpu& piece, Rgb color, float ownScale) {
  piece.display->tint = color;
  if (piece.owner.target.id() == piece.owner.targeter.id()) piece.display->setScale(ownScale);
}

/// Plays once over a ship that is repaired, and moves with it.
class Healing : public PictureEffect {
 public:
  Healing(ActionEffect& owner, Rgb color)
      : PictureEffect(owner, EffectLayer::blasts, "HEALING_", {.loops = false}) {
    colorRepair(*this, color, 1.5f);
  }

 private:
  void step() override { moveTo(owner.target.position() + kAboveShip); }
};

/// The same for a repair generator. Its picture is one quarter, whose lower right corner belongs in the
/// middle.
class GeneratorHealing : public GroupEffect {
 public:
  GeneratorHealing(ActionEffect& owner, Rgb color) : GroupEffect(owner) {
    colorRepair(*this, color, 1.8f);
    Global::textures->createAtlas(scope, "repairkit_special", [this](const FramesPtr& frames) {
      frames_ = frames;
      begun_ = age();
      for (size_t i = 0; i < quarters_.size(); ++i) {
        quarters_[i] = group.add(make<Image>(frames->front()));
        quarters_[i]->pivotX = quarters_[i]->localBounds().width - 8;
        quarters_[i]->pivotY = quarters_[i]->localBounds().height - 8;
        quarters_[i]->rotation = float(i) * kQuarterTurn;
      }
    });
  }

 private:
  void step() override {
    constexpr Playback kOnce{28, false};
    moveTo(owner.target.position() + kAboveShip);
    for (const auto& quarter : quarters_)
      if (frames_ && !kOnce.show(*quarter, *frames_, age() - begun_)) impact();
  }

  FramesPtr frames_;
  double begun_ = 0;  // the age at which the frames came
  std::array<std::shared_ptr<Image>, 4> quarters_;
};

/// A slug that clings to a ship and turns with it, until the infection or the ship ends.
class Slug : public PictureEffect {
 public:
  explicit Slug(ActionEffect& owner) : PictureEffect(owner, EffectLayer::blasts, "sluginfection") {
    hasImpact = false;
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
    effect.add<GeneratorHealing>(color).hasImpact = !concealed;
    playSpawnSound(effect, "booster_repair");
  }
  if (concealed) return showNothing(effect);
  effect.add<Healing>(color);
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
