#pragma once

#include "display/display_object.h"

namespace quennary {

/// Holds many objects whose order among each other matters little, and draws all their quads that share a
/// texture page in one call. What must lie above something else stands in a DepthContainer: a hundred ships
/// are drawn as all exhausts, then all hulls, then all names.
class SortedContainer : public Container {
 public:
  void draw(Renderer& renderer, const Look& parent) override {
    renderer.pushSorted();
    Container::draw(renderer, parent);
    renderer.popSorted();
  }
};

/// Looks exactly like a plain container, but what doesn't overlap is drawn page by page. For many small
/// things side by side, each of which changes between pictures and text.
class BatchedContainer : public Container {
 public:
  void draw(Renderer& renderer, const Look& parent) override {
    renderer.pushSorted(true);
    Container::draw(renderer, parent);
    renderer.popSorted();
  }
};

/// Inside a SortedContainer its children are drawn above everything of a lower depth; the rest has depth 0.
/// Anywhere else it is an ordinary container.
class DepthContainer : public Container {
 public:
  explicit DepthContainer(int depth) : depth_(depth) {}

  void draw(Renderer& renderer, const Look& parent) override {
    if (children().empty()) return;
    const int outer = renderer.setDepth(depth_);
    Container::draw(renderer, parent);
    renderer.setDepth(outer);
  }

 private:
  const int depth_;
};

}  // namespace quennary
