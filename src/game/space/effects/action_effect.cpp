#include "game/space/effects/action_effect.h"

#include <algorithm>

#include "display/engine.h"
#include "game/space/robots/client_entity_controller.h"

namespace quennary {
namespace {

constexpr size_t kUsualPieces = 4;  // a shot with its tails

const ClientRobot* droneOf(int robot) { return robot == -1 ? nullptr : clientEntities().getRobot(robot); }

}  // namespace

IEffect::IEffect(ActionEffect& owner, EffectLayer layer, DisplayObjectPtr display)
    : owner(owner), layer(layer), display(std::move(display)), position(owner.startPosition()) {}

void IEffect::impact() {
  if (std::exchange(reported_, true)) return;
  scope.reset();
  display->removeFromParent();
  owner.countReports();
}

ActionEffect::ActionEffect(EffectContext& context, ActionPtr action, const EffectRow& row)
    : context(context),
      engine(context.engine),
      action(std::move(action)),
      row(row),
      target(this->action->targetId),
      targeter(this->action->targeterId, target.position()),
      expires(engine.clock.now() + kLifetime) {
  pieces_.reserve(kUsualPieces);
}

ActionEffect::~ActionEffect() {
  for (const auto& piece : pieces_) piece->display->removeFromParent();
}

IEffect& ActionEffect::adopt(std::unique_ptr<IEffect> piece) {
  Container& layer = *context.layers[size_t(piece->layer)];
  const auto above = std::find_if(pieces_.rbegin(), pieces_.rend(),
                                  [&](const auto& other) { return other->display->parent() == &layer; });
  if (!piece->isDisposed() && !disposed_)
    layer.insert(piece->display, above == pieces_.rend() ? SIZE_MAX : layer.indexOf(*(*above)->display));
  return *pieces_.emplace_back(std::move(piece));
}

Vector2D ActionEffect::startPosition() const {
  if (const ClientRobot* const drone = droneOf(action->robot)) return drone->position;
  return targeter.position();
}

Vector2D ActionEffect::targetPosition() const {
  if (const ClientRobot* const drone = droneOf(action->targetrobot)) return drone->position;
  return target.position();
}

bool ActionEffect::targetsRendered() const {
  const auto inView = [](const EntityRef& reference) {
    return reference.get() && reference.get()->isInView();
  };
  return inView(target) || inView(targeter);
}

void ActionEffect::update(bool slow) {
  if (!std::exchange(started_, true)) countReports();
  for (size_t i = pieces_.size(); i-- > 0 && !disposed_;)
    if (!pieces_[i]->isDisposed()) pieces_[i]->update(slow);
}

void ActionEffect::countReports() {
  if (!started_ || disposed_ || std::exchange(counting_, true)) return;
  const auto waitsFor = [this](bool hitsOnly) {
    return std::ranges::any_of(
        pieces_, [=](const auto& piece) { return !piece->counted_ && (!hitsOnly || piece->hasImpact); });
  };
  // A listener may end further pieces, so the search begins anew after each one.
  for (size_t i = 0; i < pieces_.size() && !disposed_; ++i) {
    IEffect& piece = *pieces_[i];
    if (!piece.isDisposed() || std::exchange(piece.counted_, true)) continue;
    if (piece.hasImpact) {
      context.impacted(*this, piece);
      if (!waitsFor(true)) complete();
    }
    i = SIZE_MAX;
  }
  counting_ = false;
  if (!waitsFor(false)) dispose();
}

void ActionEffect::complete() {
  if (!std::exchange(complete_, true)) context.completed(*this);
}

void ActionEffect::dispose() {
  if (std::exchange(disposed_, true)) return;
  for (const auto& piece : pieces_) {
    piece->scope.reset();
    piece->display->removeFromParent();
  }
  ended();
  scope.reset();
}

}  // namespace quennary
