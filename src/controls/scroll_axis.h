#pragma once

#include <functional>
#include <vector>

namespace quennary {

/// How something slides along one line: pulled by a finger, thrown, springing back from its ends, resting on
/// pages, or on its way to a place. Places are distances from the start; all motion depends on the time that
/// passes, not on how it is cut into frames.
class ScrollAxis {
 public:
  /// `most`: how far it can go. With a page length it comes to rest at whole pages only.
  void setRange(double most, double view, double page = 0);
  double most() const { return most_; }
  double page() const { return page_; }

  /// Where it is, beyond the ends too while it is pulled there.
  double place() const { return place_; }
  double speed() const { return held_ ? 0 : speed_; }  ///< units a second
  bool held() const { return held_; }
  bool moving() const { return held_ || way_ != Way::rest; }

  /// How far it follows a finger past its ends, as part of the finger's way. With 0 it stops hard there.
  double beyond = 0.5;
  void grab();
  void pull(double by);  ///< the finger has moved by this much
  void pullTo(double place);
  void letGo();

  /// There in this time, or at once with 0. The target may move while it is under way.
  void goTo(double place, double seconds = 0, std::function<double()> target = {});
  /// On by this much, softly, from where an earlier nudge would have ended: for wheels.
  void nudge(double by);
  /// Where it will come to rest.
  double destination() const;
  /// What lies before this place has changed its length: everything is counted from there anew.
  void shift(double by);
  void stop();

  /// True when it has moved.
  bool advance(double seconds);

 private:
  enum class Way { rest, glide, spring, travel };
  struct Sample {
    double time, place;
  };
  double inside(double place) const;
  double reachable(double place) const { return beyond > 0 ? place : inside(place); }
  double nearestPage(double place) const;
  void springTo(double target, double stiffness);

  double most_ = 0, view_ = 1, page_ = 0;
  double place_ = 0, speed_ = 0, target_ = 0, stiffness_ = 0;
  double from_ = 0, spent_ = 0, whole_ = 0;
  std::function<double()> goal_;
  bool held_ = false, fresh_ = false;  // fresh: pulled since the last frame
  double pulled_ = 0;                  // where it would be if it followed the finger all the way
  double grabbedPage_ = 0;
  double time_ = 0, lastStep_ = 1 / 60.0;
  std::vector<Sample> samples_;  // of the last moments of a pull
  Way way_ = Way::rest;
};

}  // namespace quennary
