#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "base/signal.h"
#include "controls/layout_group.h"

namespace quennary {

class FrameClock;

/// What a navigator shows: all of it, one at a time.
class Screen : public LayoutGroup {
 public:
  explicit Screen(LayoutPtr layout = anchored()) : LayoutGroup(std::move(layout)) {}
  virtual void arriving() {}  ///< the navigator has begun to show it
  virtual void arrived() {}   ///< it stands still and can be used: the time for long lists
  virtual void leaving() {}   ///< another one is coming; it can still be seen
};

/// Moves the new screen in and the old one out, and says when it is done. Both lie over each other; the old
/// one is missing the first time. The scope ends if the next move begins earlier.
using ScreenTransition =
    std::function<void(FrameClock& motion, Scope& scope, const std::shared_ptr<Screen>& leaving,
                       const std::shared_ptr<Screen>& coming, Point size, std::function<void()> done)>;

ScreenTransition slideLeft(double seconds = 0.32);  ///< onwards: the new one comes from the right
ScreenTransition slideRight(double seconds = 0.32);
ScreenTransition crossFade(double seconds = 0.2);

/// Shows one of many screens by their names. Each is made when it is shown and dropped when another has taken
/// its place, unless it is to be kept.
///
/// A change goes like this: the new screen is the active one; `started`; `changed`; the transition; the old
/// one leaves the stage; `completed`. During the transition neither screen takes touches, so the second half
/// of a double tap presses nothing. The notices listened for with listen() are heard from the active screen
/// only; but what the old one raises that bubbles still arrives, as it still stands in the navigator.
class Navigator : public Control {
 public:
  Navigator();

  using Maker = std::function<std::shared_ptr<Screen>()>;
  void addScreen(Name id, Maker make, bool kept = false);
  bool has(Name id) const { return screens_.contains(id); }
  /// Hears a notice of whichever screen is the active one.
  void listen(Name type, std::function<void(Event&)> handler);

  /// False when there is no such screen. Showing the active one's name again makes a new one.
  bool show(Name id, const ScreenTransition& transition = nullptr);
  /// Leaves the place empty.
  void leave(const ScreenTransition& transition = nullptr);
  Name activeId() const { return activeId_; }
  const std::shared_ptr<Screen>& active() const { return active_; }
  bool changing() const { return leaving_ || moving_; }

  Signal<> started, changed, completed;
  /// Whether screens are cut off at its edges while they move, or so far beyond them.
  void setClipped(bool clipped, const Edges& beyond = {});

  std::string_view kind() const override { return "navigator"; }

 protected:
  Point measure() override;
  void arrange() override;

 private:
  struct Entry {
    Maker make;
    bool kept;
    std::shared_ptr<Screen> screen;
  };
  void change(Name id, std::shared_ptr<Screen> screen, const ScreenTransition& transition);
  void finish();

  std::unordered_map<Name, Entry> screens_;
  std::vector<std::pair<Name, std::function<void(Event&)>>> heard_;
  Name activeId_;
  std::shared_ptr<Screen> active_, leaving_;
  std::shared_ptr<class Quad> window_, cover_;  // the second takes the touches during a transition
  Edges beyond_;
  bool moving_ = false;
  Scope activeScope_, transition_;
};

}  // namespace quennary
