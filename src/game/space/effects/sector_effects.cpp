/*
 * Starts a sector's effects from actions, moves them each frame and removes them when they end.
 * add() finds the row, lets its builder fill the effect and stores it in running_, which owns it.
 * The lookups search that list and skip what is disposed. Disposing only marks an effect; update()
 * alone erases it, so a pointer from add() holds until the update() after its end.
 */
#include "game/space/effects/sector_effects.h"

#include "display/engine.h"
#include "display/image.h"
#include "display/sorted_container.h"
#include "game/assets/textures/particle_effects.h"
#include "game/space/effects/effect_table.h"

namespace quennary {

SectorEffects::SectorEffects(Engine& engine, const std::shared_ptr<Container>& layer)
    : context{engine}, spark_(getParticleTexture()), placeholder_(placeholderTexture()) {
  layer->touchable = false;
  for (size_t i = 0; i < context.layers.size(); ++i)
    context.layers[i] = layer->add(make<DepthContainer>(int(i)));
  markers_ = layer->add(make<DepthContainer>(int(context.layers.size())));
}

SectorEffects::~SectorEffects() = default;

ActionEffect* SectorEffects::add(const ActionPtr& action, Value effectId) {
  action->setEffectId(std::move(effectId));
  return add(action);
}

ActionEffect* SectorEffects::add(const ActionPtr& action) {
  const EffectRow* const row = getEffectData(action->effectId());
  if (!row) return nullptr;
  auto made = std::make_unique<ActionEffect>(context, action, *row);
  if (row->needsTarget && !made->target.get()) return nullptr;
  row->build(*made);
  // A builder declines by adding no piece, as buildShot() does without a shooter. Such an effect
  // is destroyed here and never reaches running_.
  if (made->effects().empty() || made->isDisposed()) return nullptr;

  // The list holds pointers, so this reference, which the handler below captures, survives when
  // the vector grows.
  ActionEffect& effect = *running_.emplace_back(std::move(made));
  const int id = Value(row->id).number();
  const bool practises = effect.target.get() && effect.target.get()->is(EntityKind::targetDummy);
  if (!practises &&
      (id == EffectId::destruction || id == EffectId::alienDestruction || id == EffectId::cocoonDestruction))
    effect.ended.connect(effect.scope, [this, &effect] {
      // The shooter is looked up when the effect ends, so one that has gone by then doesn't count.
      if (const Entity* const by = effect.targeter.get(); by && by->isPlayer()) npcKillFinished();
    });
  started(effect);
  return &effect;
}

std::vector<ActionEffect*> SectorEffects::getEffectsBySlot(int slotId) const {
  std::vector<ActionEffect*> found;
  // The newest come first. An action without a slot reads as -1, so asking for slot -1 would find
  // those.
  for (size_t i = running_.size(); i-- > 0;)
    if (!running_[i]->isDisposed() && running_[i]->action->targeter["slotId"].number(-1) == slotId)
      found.push_back(running_[i].get());
  return found;
}

void SectorEffects::continueSpawn(int slotId) {
  // The loop walks a copy of the list, so a launch may add effects. The callback is emptied before
  // it is called, so it runs once even if it leads back here.
  for (ActionEffect* const effect : getEffectsBySlot(slotId))
    if (const auto launch = std::exchange(effect->continueSpawn, nullptr)) launch();
}

ActionEffect* SectorEffects::getHitActionEffect(int projectileId) const {
  // From the end, so that the newest wins if two share an id.
  for (size_t i = running_.size(); i-- > 0;) {
    ActionEffect& effect = *running_[i];
    if (!effect.isDisposed() && !effect.row.kind.empty() && effect.action->velocity &&
        effect.action->target["projectile_id"].number(-1) == projectileId)
      return &effect;
  }
  return nullptr;
}

void SectorEffects::addPositionMarker(Vector2D place, Rgb color) {
  constexpr size_t kMostMarkers = 100;
  // At 100 markers the front one makes room, which keeps the count from growing further.
  if (markers_->children().size() == kMostMarkers) markers_->remove(*markers_->children().front());
  const auto marker = markers_->add(make<Quad>(8.f, 8.f, color, 0.6f));
  marker->centrePivot();
  marker->moveTo(float(place.x), float(place.y));
}

void SectorEffects::update(bool slow) {
  // Effects that are added meanwhile stand behind those that are walked, and move from the next frame on.
  for (size_t i = running_.size(); i-- > 0;) {
    ActionEffect& effect = *running_[i];
    // An expired effect is disposed first and so gets no further step.
    if (context.engine.clock.now() > effect.expires) effect.dispose();
    if (!effect.isDisposed()) guarded("effect", [&] { effect.update(slow); });
  }
  // Erasing waits until the walk is over, as it would shift the indexes and destroy an effect
  // within its own update.
  std::erase_if(running_, [](const auto& effect) { return effect->isDisposed(); });
}

void SectorEffects::clear() {
  markers_->clear();
  // They are destroyed by the next update(), as one of them may be the caller.
  for (size_t i = running_.size(); i-- > 0;) running_[i]->dispose();
}

}  // namespace quennary
