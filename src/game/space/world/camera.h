#pragma once

#include <functional>

#include "display/display_object.h"

namespace quennary {

class Engine;

/// Decides which part of the sector is seen, and how large. The scene shows what it says at the end of each
/// frame of the world, so whatever else moves with it reads the same values before that.
///
/// `zoom` is how far away it is: things are seen at 1 / zoom² of their size.
class Camera {
 public:
  /// Moves this part of the scene.
  Camera(Engine& engine, std::shared_ptr<Container> scene);

  const Point& position() const { return position_; }  ///< in the middle of the screen
  void setPosition(Point position);
  /// Further by so much, unless it is frozen. Steps too small to be seen are left out.
  void move(float dx, float dy);
  /// The way it has come in this frame.
  const Point& moveDelta() const { return moved_; }
  /// Goes on, from here.
  void unfreeze(Point position);

  /// Where things are seen, from the middle of the screen: with the shaking.
  Point view() const { return {position_.x + shake_.x, position_.y + shake_.y}; }
  /// Knocks the view aside, from where it swings back.
  void shake(Point direction, float distance = 33, double seconds = 0.75);

  // Zoom, freely or by steps: 0 shows the world largest, 4 smallest. Steps follow the screen's size.
  float zoom() const { return zoom_; }
  void zoom(float zoom) { zoom_ = zoom; }
  float zoomScale() const { return 1 / (zoom_ * zoom_); }
  static float scaleToZoom(float scale);
  float getZoomByStep(int step) const;
  float maxZoom() const { return getZoomByStep(3); }  ///< as far as the player sees while flying
  int zoomStep() const { return step_; }              ///< -1 when it is none of them
  void zoomStep(int step);
  void tweenZoomStep(int step, double seconds = 4);
  void tweenZoomValue(float zoom, double seconds = 4);
  /// `again` is called when the screen has changed its size, to find the zoom for that.
  void tweenZoomValue(Scope& scope, float zoom, double seconds, std::function<void()> again);

  Point projectToScreen(Point world) const;
  Point projectToWorld(Point screen) const;
  /// Whether any of it is on the screen or near, as of the last frame.
  bool isInside(const Rect& area) const;

  /// The screen's size, and its middle.
  Point screen() const;
  Point centre() const { return screen() * 0.5f; }

  /// Shows what it was told, at the end of each frame of the world.
  void update();

  // No caller in the game.
  void freeze();
  void tweenZoomOffset(float offset, double seconds = 4);
  /// Changes too small to be seen are left out.
  void zoomBy(float delta);
  float zoomDelta() const { return zoomDelta_; }    ///< of the last frame
  float zoomOffset() const { return zoomOffset_; }  ///< the sum of all offsets

 private:
  void measure();
  void tweenZoom(float zoom, double seconds);

  Engine& engine_;
  std::shared_ptr<Container> scene_;
  Point position_, moved_, shake_;
  Rect seen_;
  float zoom_ = 1, shownZoom_ = 1, zoomDelta_ = 0, zoomOffset_ = 0, steps_[5] = {};
  int step_ = -1;
  bool frozen_ = false;
  CallbackPtr<> again_;
  Point measured_;  // the screen, when the steps were found
  Scope zooming_, shaking_, scope_;
};

}  // namespace quennary
