#pragma once

#include <functional>
#include <initializer_list>
#include <string_view>
#include <utility>

#include "display/motion.h"

namespace quennary {

/// A short form of `Global::engine->motion.tween(...)`, to which it forwards: half a second, softly ending,
/// unless told otherwise. Values are numbers of the object by name ("x", "alpha", "scale", "scrollTo"); a
/// path, other numbers and more callbacks are set on the tween that is returned.
struct Tweens {
  using Values = std::initializer_list<std::pair<std::string_view, double>>;
  using Done = std::function<void()>;

  /// From what they are when the delay is over.
  static Tween to(Scope& scope, const DisplayObjectPtr& target, Values values, double duration = 0.5,
                  Curve ease = nullptr, double delay = 0, Done done = {});
  /// There and back without end, or as often as repeat() says.
  static Tween yoyo(Scope& scope, const DisplayObjectPtr& target, Values values, double duration = 0.5,
                    Curve ease = nullptr, double delay = 0);
  /// The first values hold from the call on, during the delay too.
  static Tween fromTo(Scope& scope, const DisplayObjectPtr& target, Values first, Values last,
                      double duration = 0.5, Curve ease = nullptr, double delay = 0, Done done = {});
  /// Where they are, without the callback.
  static void stop(const DisplayObjectPtr& target);
  static void stopAll();

  // No caller in the game.
  static void stopAllOf(const DisplayObjectPtr& target) { stop(target); }
};

}  // namespace quennary
