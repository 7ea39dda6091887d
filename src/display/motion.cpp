/*
 * Runs tweens and animated objects from one advance() call for each frame, tweens first. The lists
 * live in a shared Content, and methods that run callbacks hold a reference of their own, so a
 * callback may destroy the clock. While running is set, entries are only ended, emptied or
 * appended, and tidy() erases them later; the loops rely on this because they go by index.
 */
#include "display/motion.h"

#include "display/tween_state.h"

namespace quennary {

struct FrameClock::Content {
  std::vector<std::shared_ptr<Tween::State>> tweens;
  std::vector<std::weak_ptr<Animated>> animated;
  bool running = false;

  void tidy() {
    std::erase_if(tweens, [](const auto& tween) { return !tween->live(); });
    std::erase_if(animated, [](const auto& each) { return each.expired(); });
  }

  void runTweens(double seconds);
  void takeOver(const Tween::State& newer);
  void runAnimated(double seconds);
  template <class Condition>
  void stopWhere(Condition&& condition);
};

void FrameClock::Content::runTweens(double seconds) {
  const size_t count = tweens.size();
  // Those that run already go first: one that ends now must not lose its end to one that begins now.
  for (size_t i = 0; i < count; ++i) {
    // The copy keeps the tween alive and reachable, since a callback in step() may append to the
    // list and move its storage.
    const std::shared_ptr<Tween::State> tween = tweens[i];
    if (tween->begun && tween->live()) tween->step(seconds);
  }
  for (size_t i = 0; i < tweens.size(); ++i) {
    const std::shared_ptr<Tween::State> tween = tweens[i];
    if (tween->begun || !tween->live()) continue;
    // Tweens appended during this call have an index of count or more and are held without wake(),
    // so they use up none of this frame's time.
    if (i >= count || !tween->wake(seconds)) {
      tween->hold();
      continue;
    }
    // Older tweens give up their tracks before this one begins. live() is asked anew each time
    // because the call before may have ended it.
    if (tween->live()) takeOver(*tween);
    if (tween->live()) tween->begin();
    if (tween->live()) tween->step(0);
  }
}

// If the newer tween moves x, an older one with x and alpha keeps alpha, while one with x alone
// ends. Null owners count as equal, so there same() alone decides.
void FrameClock::Content::takeOver(const Tween::State& newer) {
  for (size_t i = 0; i < tweens.size(); ++i) {
    if (tweens[i]->owner != newer.owner || tweens[i].get() == &newer) continue;
    const std::shared_ptr<Tween::State> older = tweens[i];
    // Without the check for empty tracks, a tween that only waits to call a function would be
    // ended below.
    if (!older->begun || older->tracks.empty()) continue;
    std::erase_if(older->tracks, [&](const auto& track) {
      return std::any_of(newer.tracks.begin(), newer.tracks.end(),
                         [&](const auto& taken) { return taken.same(track); });
    });
    if (older->tracks.empty()) older->end();
  }
}

void FrameClock::Content::runAnimated(double seconds) {
  const size_t count = animated.size();
  for (size_t i = 0; i < count; ++i)
    if (const std::shared_ptr<Animated> each = animated[i].lock())
      guarded("animation", [&] { each->advance(seconds); });
}

template <class Condition>
void FrameClock::Content::stopWhere(Condition&& condition) {
  // What they hold may start others while it is freed; the list must not be tidied meanwhile.
  const bool before = std::exchange(running, true);
  // The size is read anew each time, so matching tweens that are started while others end are
  // stopped too.
  for (size_t i = 0; i < tweens.size(); ++i) {
    const std::shared_ptr<Tween::State> tween = tweens[i];
    if (tween->live() && condition(*tween)) tween->end();
  }
  running = before;
}

FrameClock::FrameClock() : content_(std::make_shared<Content>()) {}
FrameClock::~FrameClock() { stopAll(); }

Tween FrameClock::tween(Scope& scope, const DisplayObjectPtr& object, double seconds) {
  std::vector<std::shared_ptr<Tween::State>>& tweens = content_->tweens;
  // Tidying only when the storage is full keeps most starts cheap and lets ended tweens make room
  // before it grows.
  if (tweens.size() == tweens.capacity() && !content_->running) content_->tidy();
  return Tween(tweens.emplace_back(std::make_shared<Tween::State>(scope, object, seconds, object.get())));
}

Tween FrameClock::tween(Scope& scope, double seconds, const void* owner) {
  Tween tween = this->tween(scope, nullptr, seconds);
  tween.state_->owner = owner;
  return tween;
}

// This tween has no owner, and stop() ignores null, so only its scope or stopAll() can cancel the
// call.
void FrameClock::after(Scope& scope, double seconds, std::function<void()> function) {
  tween(scope, seconds).then(std::move(function));
}

// The cast selects the overload for owners; without it this function would call itself.
void FrameClock::stop(const DisplayObject* object) { stop(static_cast<const void*>(object)); }

void FrameClock::stop(const void* owner) {
  const std::shared_ptr<Content> content = content_;
  if (owner) content->stopWhere([&](const auto& tween) { return tween.owner == owner; });
}

void FrameClock::stopAll() {
  const std::shared_ptr<Content> content = content_;
  content->stopWhere([](const auto&) { return true; });
}

void FrameClock::add(const std::shared_ptr<Animated>& animated) {
  if (!animated) return;
  for (const auto& known : content_->animated)
    if (known.lock() == animated) return;
  if (!content_->running) content_->tidy();
  content_->animated.push_back(animated);
}

// Empties the entry rather than erasing it, because runAnimated() may be walking the list.
void FrameClock::remove(const Animated& animated) {
  for (auto& known : content_->animated)
    if (known.lock().get() == &animated) known.reset();
}

void FrameClock::advance(double seconds) {
  const std::shared_ptr<Content> content = content_;
  if (content->running) return;  // from inside one of its own callbacks
  content->running = true;
  content->runTweens(seconds);
  content->runAnimated(seconds);
  content->running = false;
  content->tidy();
}

// Ended entries can stay listed until the next tidy(), so the sizes of the lists would count too
// many.
size_t FrameClock::running() const {
  const auto moves = [](const auto& tween) { return tween->live(); };
  const auto there = [](const auto& animated) { return !animated.expired(); };
  return size_t(std::count_if(content_->tweens.begin(), content_->tweens.end(), moves) +
                std::count_if(content_->animated.begin(), content_->animated.end(), there));
}

}  // namespace quennary
