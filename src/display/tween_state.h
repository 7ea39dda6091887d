#pragma once

#include "display/motion.h"
#include "display/motion_path.h"

namespace quennary {

/// What a Tween handle and the clock that runs it share. A running step allocates nothing and looks nothing
/// up: where the numbers lie was settled when it was set up.
struct Tween::State final : Scope::Link {
  enum class Axis : uint8_t { none, x, y };
  /// One number on its way.
  struct Track {
    explicit Track(float& number) : kind(Kind::real), address(&number) {}
    explicit Track(double& number) : kind(Kind::fine), address(&number) {}
    explicit Track(int& number) : kind(Kind::whole), address(&number) {}
    Track(Property property, Name name) : kind(Kind::property), property(std::move(property)), name(name) {}

    double read() const;
    /// Whether both change the same number.
    bool same(const Track& other) const;

    enum class Kind : uint8_t { real, fine, whole, property } kind;
    Axis axis = Axis::none;  // which side of the path it follows
    bool fromGiven = false, toGiven = false;
    void* address = nullptr;
    Property property;
    Name name;
    double first = 0, last = 0;
  };

  State(Scope& scope, const DisplayObjectPtr& object, double seconds, const void* owner);
  ~State() override;

  // While it is set up.
  void to(Track wanted, double value);
  void from(Track wanted, double value);
  void follow(float& x, float& y, std::vector<Point> points);
  template <class Use>
  void named(std::string_view property, Use&& use);

  // In this order, by the clock.
  bool wake(double seconds);  ///< whether the delay is over
  void hold();                ///< what from() has set, whoever else still changes it
  void begin();
  void step(double seconds);

  void end();

  const void* owner;
  double duration, wait = 0, pause = 0, time = 0;
  int times = 1, runs = 0;
  bool timesGiven = false, goesBack = false, begun = false;
  Curve curve = Ease::quadOut;
  std::vector<Track> tracks;
  std::unique_ptr<MotionPath> path;
  std::function<void()> begins, each, then;

 private:
  friend class Tween;
  void cancelled() noexcept override { free(); }
  void free();
  Track* track(Track wanted);
  void write(size_t index, double part);
  void call(std::function<void()>& place);

  std::weak_ptr<DisplayObject> object;
  const bool follows;  // an object, and ends with it
  Point place;         // on the path
};

}  // namespace quennary
