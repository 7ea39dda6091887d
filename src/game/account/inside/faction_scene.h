#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "display/image.h"
#include "display/particles.h"
#include "display/shape.h"

namespace quennary {

/// The picture behind the choice of a side: both face each other across a border of light. The chosen one
/// comes forward and takes room, the other steps back into the dark. All of it drifts a little, near things
/// more than far ones, and gives way to the mouse.
///
/// It covers the screen at any size. What stands where says the content: each part of UI_FACTION_SCENE1 and 2
/// names a picture, from far to near. They fade in as they come; until then there is the light of both sides.
class FactionScene : public Container {
 public:
  FactionScene();

  void choose(int faction);
  void point(int faction);  ///< the pointer is over it; 0 for none
  /// While the game gets ready, the chosen side alone is left.
  void setLeaving(bool leaving) { leaving_ = leaving; }
  int sideAt(Point place) const;  ///< on the stage
  /// Where the middle of a side is, across the screen.
  float middleOf(int faction) const;

 private:
  struct Part {
    Rect place;  // in units, from the middle of the side
    float depth;
    std::shared_ptr<Container> holder;
  };
  struct Side {
    std::shared_ptr<Container> all;
    std::shared_ptr<Image> sky;
    std::vector<Part> parts;
    std::shared_ptr<Particles> sparks;
    float light = 0;
  };

  void build(int faction);
  void load(const std::string& picture, std::function<void(const std::shared_ptr<Image>&)> shown);
  void pass(double seconds);
  void place(const Side& side, int faction);
  void drawBorder();
  float borderAt(float y) const;

  std::array<Side, 2> sides_;
  std::shared_ptr<Shape> mask_, line_, shade_;
  int chosen_ = 0, pointed_ = 0;
  bool leaving_ = false;
  float border_ = 0.5f;  // where it crosses the middle of the screen, as a part of the width
  Point size_, look_;    // look_: how far the pointer pulls the view
  double time_ = 0;
  Scope scope_;
};

}  // namespace quennary
