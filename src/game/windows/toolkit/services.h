#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "display/frame_clip.h"

namespace quennary {

class PictureCache;

/// What the game's controls need of its other parts, each as one function, so that they can be shown and
/// tested without them. The game fills this in as those parts come up; until then every function answers
/// something harmless.
struct ToolkitServices {
  /// A loaded texture by its name.
  std::function<TexturePtr(std::string_view name)> texture = [](std::string_view) {
    return placeholderTexture();
  };
  /// The pictures of a model, one for each frame.
  std::function<FrameClip::Frames(std::string_view model)> frames = [](std::string_view) {
    return FrameClip::Frames{placeholderTexture()};
  };
  /// An art clip with named parts; nullptr when there is none of that name.
  std::function<DisplayObjectPtr(std::string_view name)> clip = [](std::string_view) { return nullptr; };
  std::function<std::string(std::string_view key)> text = [](std::string_view key) {
    return std::string(key);
  };
  std::function<void(std::string_view sound, double volume)> play = [](std::string_view, double) {};
  /// The player is there: the idle check starts anew.
  std::function<void()> informInput = [] {};

  std::function<float()> globalScale = [] { return 1.f; };     ///< how large a unit of the interface is
  std::function<float()> layoutWidth = [] { return 1024.f; };  ///< of the screen as the layout sees it
  std::function<bool()> inSpace = [] { return false; };
  std::function<bool()> rewardStars = [] { return true; };  ///< whether this machine shows star bursts
  /// The pictures of the web that all screens share.
  std::function<std::shared_ptr<PictureCache>()> pictures = [] { return std::shared_ptr<PictureCache>(); };

  static ToolkitServices& get() {
    static ToolkitServices services;
    return services;
  }
  void playClick() const { play("02_click", 0.8); }
};

}  // namespace quennary
