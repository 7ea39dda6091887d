#pragma once

#include <memory>
#include <string_view>

#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// The one frame of all windows: a stretchable picture in the colour of the player's faction, with a title
/// bar if there is a title, and a close button. It lies around a content whose corner is at its own origin.
/// A UIWindow makes and fits it (Options::frame); others add it below their content.
class UIWindowFrame final : public Container {
 public:
  /// What the frame adds on each side of the content. A title bar comes on top of that.
  static constexpr float kSide = 20, kTop = 30;

  UIWindowFrame(Point contentSize, std::string_view title = {}, bool closer = true,
                bool hivespawnTheme = false);

  void fit(Point contentSize);
  /// A text, not a key. Without one there is no title bar.
  void setTitle(std::string_view title);
  /// Draws the title bar within the usual margin, for content that writes its title there itself.
  void showTitleBar();
  /// The owner says what it does, and may move it into its own container so that it lies above the content.
  const std::shared_ptr<SimpleButtonGpu>& getCloseBtn() const { return closer_; }
  /// All of the frame, without its shadow.
  Rect area() const;

 private:
  void layOut();

  const std::shared_ptr<ClipSprite> art_;
  const std::shared_ptr<SimpleButtonGpu> closer_;
  const bool hivespawn_;
  Point content_, drawn_;  // drawn_: the size that the art has now
};

}  // namespace quennary
