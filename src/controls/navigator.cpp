/*
 * Swaps one screen for another within a shared area. show() and leave() both lead to change(),
 * which lays the new screen and a touch-catching cover over the old one and hands both screens to
 * the transition. The transition calls back into finish(), which takes the old screen and the
 * cover away. Without a stage or a transition, finish() follows at once.
 */
#include "controls/navigator.h"

#include "display/image.h"
#include "display/motion.h"
#include "display/stage.h"

namespace quennary {
namespace {

// `way` is the side the new screen comes from: with 1 and a width of 400 it runs from x 400 to 0
// while the old one runs to -400; with -1 the signs turn round. `done` hangs on the new screen's
// motion, or on a timer of the same length when nothing comes.
ScreenTransition slide(double seconds, float way) {
  return [=](FrameClock& motion, Scope& scope, const std::shared_ptr<Screen>& leaving,
             const std::shared_ptr<Screen>& coming, Point size, std::function<void()> done) {
    const float from = way * size.x;
    if (leaving) motion.tween(scope, leaving, seconds).to("x", -from).ease(Ease::cubicOut);
    if (coming)
      motion.tween(scope, coming, seconds)
          .from("x", from)
          .to("x", 0)
          .ease(Ease::cubicOut)
          .then(std::move(done));
    else
      motion.after(scope, seconds, std::move(done));
  };
}

}  // namespace

ScreenTransition slideLeft(double seconds) { return slide(seconds, 1); }
ScreenTransition slideRight(double seconds) { return slide(seconds, -1); }

ScreenTransition crossFade(double seconds) {
  return [=](FrameClock& motion, Scope& scope, const std::shared_ptr<Screen>& leaving,
             const std::shared_ptr<Screen>& coming, Point, std::function<void()> done) {
    if (leaving) motion.tween(scope, leaving, seconds).to("alpha", 0);
    if (coming) motion.tween(scope, coming, seconds).from("alpha", 0);
    motion.after(scope, seconds, std::move(done));
  };
}

Navigator::Navigator() { setClipped(true); }

void Navigator::addScreen(Name id, Maker make, bool kept) { screens_[id] = {std::move(make), kept, nullptr}; }

void Navigator::listen(Name type, std::function<void(Event&)> handler) {
  heard_.emplace_back(type, handler);
  if (active_) active_->on(activeScope_, type, std::move(handler));
}

void Navigator::setClipped(bool clipped, const Edges& beyond) {
  window_ = clipped ? make<Quad>(0.f, 0.f) : nullptr;
  beyond_ = beyond;
  setMask(window_);
  rearrange();
}

bool Navigator::show(Name id, const ScreenTransition& transition) {
  const auto found = screens_.find(id);
  if (found == screens_.end()) return false;
  Entry& entry = found->second;
  std::shared_ptr<Screen> screen = entry.screen ? entry.screen : entry.make();
  if (entry.kept) entry.screen = screen;
  // Only a kept screen, or a maker that hands out the same object again, can equal the active one;
  // then nothing moves.
  if (screen == active_) return true;
  change(id, std::move(screen), transition);
  return true;
}

void Navigator::leave(const ScreenTransition& transition) {
  if (active_) change({}, nullptr, transition);
}

void Navigator::change(Name id, std::shared_ptr<Screen> screen, const ScreenTransition& transition) {
  const DisplayObjectPtr alive = shared_from_this();
  // Ends a running move first, as leaving_ and cover_ hold only one each: going from A to B and
  // then to C, `completed` for B comes before `started` for C.
  if (changing()) finish();
  activeScope_.reset();  // the old one's own notices are heard no longer
  leaving_ = std::move(active_);
  if (leaving_) leaving_->touchable = false;
  active_ = std::move(screen);
  activeId_ = id;
  if (active_) {
    active_->moveTo(0, 0);
    active_->alpha = 1;
    active_->touchable = true;
    for (const auto& [type, handler] : heard_) active_->on(activeScope_, type, handler);
    add(active_);
    active_->stretch({ownWidth(), ownHeight()});
  }
  cover_ = add(make<Quad>(0.f, 0.f, kWhite, 0.f));
  moving_ = true;
  // Copies, since the callbacks and signals below may call show() and replace both members.
  const std::shared_ptr<Screen> coming = active_, before = leaving_;
  if (before) before->leaving();
  if (coming) coming->arriving();
  started();
  changed();
  if (coming != active_) return;  // somebody has gone on already
  Stage* const here = stage();
  if (here && transition)
    transition(here->motion(), transition_, leaving_, active_, {ownWidth(), ownHeight()},
               [this] { finish(); });
  else
    finish();
}

void Navigator::finish() {
  if (!moving_) return;
  const DisplayObjectPtr alive = shared_from_this();
  // Cleared before anything else is called, so a second `done` does nothing.
  moving_ = false;
  transition_.reset();
  remove(*cover_);
  if (leaving_) remove(*leaving_);
  leaving_ = nullptr;
  const std::shared_ptr<Screen> arrived = active_;
  if (arrived) {
    // A move cut short can leave it halfway, so place and alpha get their final values here.
    arrived->moveTo(0, 0);
    arrived->alpha = 1;
    arrived->arrived();
  }
  completed();
}

Point Navigator::measure() { return active_ ? layoutSize(*active_, knownWidth()) : Point{}; }

void Navigator::arrange() {
  if (window_) {
    // With 20 beyond on the left and right, a width of 300 gives a window from -20 to 320.
    window_->moveTo(-beyond_.left, -beyond_.top);
    window_->setSize(ownWidth() + beyond_.left + beyond_.right, ownHeight() + beyond_.top + beyond_.bottom);
  }
  if (cover_) cover_->setSize(ownWidth(), ownHeight());
  for (const std::shared_ptr<Screen>& screen : {active_, leaving_})
    if (screen) screen->stretch({ownWidth(), ownHeight()});
}

}  // namespace quennary
