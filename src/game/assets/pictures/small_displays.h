#pragma once

#include <functional>
#include <memory>
#include <string>

#include "display/frame_clip.h"
#include "display/image.h"

namespace quennary {

/// A box with a fill and a border around it. Its opacity is that of the box alone: what is put into it stays
/// as it is.
class BoxShape : public Container {
 public:
  explicit BoxShape(float width, float height, float line = 1, Rgb color = 0, Rgb lineColor = kWhite);

  void setSize(float width, float height);  ///< of the fill; the border comes outside
  void setWidth(float width) override { setSize(width, size_.y); }
  void setHeight(float height) override { setSize(size_.x, height); }
  void setColors(Rgb color, Rgb lineColor);
  void setOpacity(float opacity);

  // No caller in the game.
  void setLineSize(float line);  ///< how thick the border is

 private:
  void arrange();

  std::shared_ptr<Quad> fill_, bars_[4];
  Point size_;
  float line_;
};

/// Shows a picture that is too large for a single texture, from pieces that lie one below the other.
std::shared_ptr<Container> stacked(const FrameClip::Frames& pieces);

/// Stands above the game's own displays and follows one of them over the screen.
class ClassicOverlay : public Container {
 public:
  explicit ClassicOverlay(const DisplayObjectPtr& followed);
  float ox = 0, oy = 0;  ///< how far beside it

 private:
  std::weak_ptr<DisplayObject> followed_;
  Scope scope_;
};

/// A short film of the content store, over and over, 30 pictures a second. Nothing is seen until it has come.
class ClipVideoPlayer : public Container {
 public:
  explicit ClipVideoPlayer(std::string path) : path_(std::move(path)) {}

  /// From its first picture, after a moment, so that who turns pages quickly loads nothing. `shown` is called
  /// each time it begins.
  void play(std::function<void()> shown = {});
  void stop();

  // No caller in the game.
  bool isLoaded() const { return clip_ != nullptr; }

 private:
  void load();
  void show();

  const std::string path_;
  std::function<void()> shown_;
  std::shared_ptr<FrameClip> clip_;
  Scope scope_;
};

}  // namespace quennary
