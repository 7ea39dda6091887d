/*
 * to() and yoyo() both end in fromTo(), which starts a tween on the engine's motion and sets on it
 * only what the caller gave. to() passes no first values, and yoyo() turns the tween it gets from
 * to() into one that goes back and forth.
 */
#include "game/windows/toolkit/tweens.h"

#include "display/engine.h"
#include "game/core/global.h"

namespace quennary {

Tween Tweens::to(Scope& scope, const DisplayObjectPtr& target, Values values, double duration, Curve ease,
                 double delay, Done done) {
  return fromTo(scope, target, {}, values, duration, ease, delay, std::move(done));
}

Tween Tweens::yoyo(Scope& scope, const DisplayObjectPtr& target, Values values, double duration, Curve ease,
                   double delay) {
  return to(scope, target, values, duration, ease, delay).yoyo();
}

Tween Tweens::fromTo(Scope& scope, const DisplayObjectPtr& target, Values first, Values last, double duration,
                     Curve ease, double delay, Done done) {
  Tween tween = Global::engine->motion.tween(scope, target, duration);
  for (const auto& [name, value] : first) tween.from(name, value);
  for (const auto& [name, value] : last) tween.to(name, value);
  // A null curve or a delay of 0 or less leaves the tween's own setting.
  if (ease) tween.ease(ease);
  if (delay > 0) tween.delay(delay);
  if (done) tween.then(std::move(done));
  return tween;
}

void Tweens::stop(const DisplayObjectPtr& target) { Global::engine->motion.stop(target); }
void Tweens::stopAll() { Global::engine->motion.stopAll(); }

}  // namespace quennary
