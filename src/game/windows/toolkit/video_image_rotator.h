#pragma once

#include <memory>
#include <string>

#include "game/assets/pictures/pictures.h"
#include "game/assets/pictures/small_displays.h"

namespace quennary {

/// A picture that comes to life: a still one from the content store, with a short film in its place while
/// that plays. Both stand in the middle of its origin. Small and iOS devices show the still one only.
class VideoImageRotator : public Container {
 public:
  void play();
  void stop();
  void dispose();

  std::shared_ptr<LoaderImage> image;

  // No caller in the game.
  /// By file and folder below "ui".
  void setImage(std::string_view file, std::string_view folder);
  void setVideo(std::string_view file, std::string_view folder);  ///< after the picture

 private:
  std::shared_ptr<ClipVideoPlayer> video_;
  std::string path_;
};

}  // namespace quennary
