#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/clock.h"
#include "base/scope.h"
#include "display/display_object.h"

namespace quennary {

/// How a change spreads over its time: from 0 to 1, though it may overshoot on the way.
using Curve = double (*)(double part);
struct Ease {
  static double linear(double part);
  static double quadIn(double part), quadOut(double part), quadInOut(double part);
  static double cubicIn(double part), cubicOut(double part), cubicInOut(double part);
  static double quintIn(double part), quintOut(double part), quintInOut(double part);
  static double backIn(double part), backOut(double part), backInOut(double part);
  static double elasticIn(double part), elasticOut(double part), elasticInOut(double part);
  static double bounceIn(double part), bounceOut(double part), bounceInOut(double part);
};

/// Something that moves by itself while a FrameClock runs it: frame clips, particles.
class Animated {
 public:
  virtual ~Animated() = default;
  /// False when it has come to its end and needs no more calls.
  virtual bool advance(double seconds) = 0;
};

/// Changes numbers of one object over time. Set up in one go where it is started:
/// `clock.tween(scope, window, 0.18).from(&DisplayObject::alpha, 0).to(&DisplayObject::alpha,
/// 1).ease(Ease::quadOut);`
///
/// Where it starts from is read after its delay, unless from() names it (then it holds from the call on). It
/// ends silently when its scope or its object goes, or when it is stopped: only a tween that arrives runs
/// then().
class Tween {
 public:
  Tween& to(float DisplayObject::*member, double value);
  Tween& from(float DisplayObject::*member, double value);
  Tween& to(std::string_view property, double value);  ///< any DisplayObject::property()
  Tween& from(std::string_view property, double value);
  Tween& to(Property number, double value);
  Tween& from(Property number, double value);
  /// Leads x and y along a smooth curve through these points, the last its end.
  Tween& along(std::vector<Point> points);

  Tween& ease(Curve curve);
  Tween& delay(double seconds);
  Tween& repeat(int times, double pause = 0);  ///< runs in all; 0 for ever
  Tween& yoyo();                               ///< every second run goes back
  Tween& begins(std::function<void()> function);
  Tween& each(std::function<void()> function);  ///< after every step
  Tween& then(std::function<void()> function);
  void stop();

 private:
  friend class FrameClock;
  struct State;
  explicit Tween(std::shared_ptr<State> state) : state_(std::move(state)) {}
  std::shared_ptr<State> state_;
};

/// Passes time on to what moves: tweens, clips, particles and delayed calls of one layer. Stopping it freezes
/// them all.
class FrameClock {
 public:
  FrameClock();
  ~FrameClock();

  Tween tween(Scope& scope, const DisplayObjectPtr& object, double seconds);
  /// For numbers that belong to no display object; the scope must not outlive them. `owner` names them for
  /// stop().
  Tween tween(Scope& scope, double seconds, const void* owner = nullptr);
  /// Ends all tweens of an object where they are, without their last steps.
  void stop(const void* object);

  void after(Scope& scope, double seconds, std::function<void()> function);

  /// Runs it as long as somebody else holds it, until it ends or is removed.
  void add(const std::shared_ptr<Animated>& animated);
  void remove(const Animated& animated);

  void advance(double seconds);
  size_t running() const;

 private:
  struct Content;
  std::unique_ptr<Content> content_;
};

}  // namespace quennary
