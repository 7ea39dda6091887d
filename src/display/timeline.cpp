/*
 * Runs a container through numbered frames. Actions are collected first; play() then hooks
 * advance() to the container's frame ticks, and advance() turns passed seconds into steps, each
 * made by enter(), which runs that frame's actions in the order they were added. running_ holds
 * the tick and doubles as the playing flag, while actions_ is kept apart from it, so stop() leaves
 * the actions in place for a restart().
 */
#include "display/timeline.h"

#include "base/log.h"
#include "display/frame_clip.h"

namespace quennary {

Timeline& Timeline::of(Container& container) {
  Timeline& timeline = container.companion<Timeline>();
  timeline.container_ = &container;
  return timeline;
}

Timeline& Timeline::atFrame(Scope& scope, size_t frame, std::function<void()> function) {
  actions_.push_back({frame, std::make_shared<Callback<>>(scope, std::move(function))});
  return *this;
}

Timeline& Timeline::atChild(size_t frame, std::string path,
                            std::function<void(const DisplayObjectPtr&)> function) {
  return atFrame(scope_, frame, [this, path = std::move(path), function = std::move(function)] {
    if (const DisplayObjectPtr child = container_->find(path))
      function(child);
    else
      logError("timeline", "{} has no part '{}'", container_->name.text(), path);
  });
}

Timeline& Timeline::showChild(size_t frame, std::string path, bool visible) {
  return atChild(frame, std::move(path),
                 [visible](const DisplayObjectPtr& child) { child->visible = visible; });
}

Timeline& Timeline::playChild(size_t frame, std::string path) {
  return atChild(frame, std::move(path), [](const DisplayObjectPtr& child) {
    if (auto* container = dynamic_cast<Container*>(child.get())) return of(*container).restart();
    auto* const clip = dynamic_cast<FrameClip*>(child.get());
    if (!clip) return;
    struct Driver {
      Scope scope;
    };
    Scope& driver = clip->companion<Driver>().scope;
    // A second start must not hook advance() again, or the clip would run at double speed.
    if (driver.empty()) clip->onFrame(driver, [clip](double seconds) { clip->advance(seconds); });
    clip->goTo(0);
    clip->play();
  });
}

Timeline& Timeline::stopChild(size_t frame, std::string path) {
  return atChild(frame, std::move(path), [](const DisplayObjectPtr& child) {
    if (auto* container = dynamic_cast<Container*>(child.get())) of(*container).stop();
    if (auto* clip = dynamic_cast<FrameClip*>(child.get())) clip->stop();
  });
}

void Timeline::play(size_t frames, double perSecond, bool loop) {
  frames_ = std::max<size_t>(1, frames);
  perSecond_ = perSecond;
  loop_ = loop;
  elapsed_ = 0;
  if (!playing()) container_->onFrame(running_, [this](double seconds) { advance(seconds); });
  enter(0);
}

void Timeline::advance(double seconds) {
  elapsed_ += seconds * perSecond_;
  // A slow tick can cross several frames: 0.1 s at 24 per second adds 2.4, so two frames are
  // entered and 0.4 stays. playing() is asked each round because an action may stop the timeline.
  while (playing() && elapsed_ >= 1) {
    elapsed_ -= 1;
    if (frame_ + 1 < frames_) {
      enter(frame_ + 1);
      continue;
    }
    if (loop_)
      enter(0);
    else
      stop();
    container_->raise("complete");
  }
}

void Timeline::enter(size_t frame) {
  const DisplayObjectPtr alive = container_->weak_from_this().lock();  // an action may remove the container
  frame_ = frame;
  for (size_t i = 0; i < actions_.size(); ++i) {
    if (actions_[i].frame != frame) continue;
    // Held by its own pointer and reached by index, since an action may add further actions and so
    // move the vector's storage.
    const CallbackPtr<> callback = actions_[i].callback;
    (*callback)();
  }
}

}  // namespace quennary
