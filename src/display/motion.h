#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "base/scope.h"
#include "display/display_object.h"
#include "display/ease.h"

namespace quennary {

/// Something that moves by itself while a FrameClock runs it: frame clips, particles.
class Animated {
 public:
  virtual ~Animated() = default;
  virtual void advance(double seconds) = 0;
};

/// Animates numbers over time. It is set up in one statement:
/// `motion.tween(scope, window, 0.18).from("scale", 0.96).from("alpha", 0).then([this] { ready(); });`
///
/// The start value is read when the delay is over, unless from() gives one, which applies immediately. It
/// ends silently when its scope or object is destroyed, when it is stopped, or when newer tweens have taken
/// over all its properties; only one that finishes runs then().
///
/// The handle may be dropped, or kept to stop the tween or change its repetitions. Other calls have no effect
/// once it runs.
class Tween {
 public:
  Tween() = default;

  // Numbers of the display object it was started for. Without to(), one with from() goes to where it is now.
  Tween& to(float DisplayObject::*member, double value);
  Tween& from(float DisplayObject::*member, double value);
  /// Any DisplayObject::property(), "scale" for both axes.
  Tween& to(std::string_view property, double value);
  Tween& from(std::string_view property, double value);
  /// Leads the object along a smooth curve through these points, the last its end, at an even pace.
  Tween& along(std::vector<Point> points);

  // Other numbers, which must live as long as the scope does. Integers are truncated.
  Tween& to(double& number, double value);
  Tween& to(float& number, double value);
  Tween& to(int& number, double value);
  Tween& along(Point& place, std::vector<Point> points);
  /// Passes each intermediate value to a function.
  Tween& change(double from, double to, std::function<void(double)> set);

  Tween& ease(Curve curve);  ///< Ease::quadOut unless told otherwise
  Tween& delay(double seconds);
  /// The total number of runs, 0 for ever, with a pause between them. May be changed while it runs.
  Tween& repeat(int times, double pause = 0);
  /// Every second run goes back; for ever, unless repeat() says how often.
  Tween& yoyo();
  Tween& begins(std::function<void()> function);  ///< when the delay is over
  Tween& each(std::function<void()> function);    ///< after every step
  Tween& then(std::function<void()> function);    ///< when the last run has finished
  void stop();
  bool running() const;

 private:
  friend class FrameClock;
  struct State;
  explicit Tween(std::shared_ptr<State> state) : state_(std::move(state)) {}
  std::shared_ptr<State> state_;
};

/// Passes time on to what moves: tweens, clips, particles and delayed calls of one layer, each in the order
/// in which it was started. Without advance() they all stand still. Callbacks may start, stop and destroy
/// anything, this clock included; what they start moves from the next frame on.
class FrameClock {
 public:
  FrameClock();
  ~FrameClock();

  Tween tween(Scope& scope, const DisplayObjectPtr& object, double seconds = 0.5);
  /// For numbers that belong to no display object. `owner` names them for stop().
  Tween tween(Scope& scope, double seconds = 0.5, const void* owner = nullptr);
  /// Ends all tweens of an object where they are, without their last steps.
  void stop(const DisplayObject* object);
  void stop(const DisplayObjectPtr& object) { stop(object.get()); }
  void stop(const void* owner);
  void stopAll();

  void after(Scope& scope, double seconds, std::function<void()> function);

  /// Advances it until it is removed or destroyed; the clock does not own it.
  void add(const std::shared_ptr<Animated>& animated);
  void remove(const Animated& animated);

  void advance(double seconds);
  size_t running() const;  ///< tweens, clips and particles

 private:
  struct Content;
  std::shared_ptr<Content> content_;
};

}  // namespace quennary
