#pragma once

#include <memory>

#include "display/frame_clip.h"
#include "display/text.h"

namespace quennary {

/// Stops a tree of art clips and what moves them.
struct ClipStop {
  static void stopAll(const DisplayObjectPtr& container);
};

/// Makes textures of one size from the frames of a clip, for displays that count on that.
struct TexturesGenerator {
  // No caller in the game.
  /// From the first frame to the last one named, counted from 1; -1 is the last there is. The clip stays
  /// there. What lies left of its origin or above it is cut off.
  static FrameClip::Frames texturesFromClipTimeline(FrameClip& clip, int firstFrame = 1, int lastFrame = -1);
};

/// Sets texts in the face of the player's language.
struct FontUtils {
  static void setFont(Container& container);  ///< all texts in it
  static void setTextfieldFont(TextField& text);
};

}  // namespace quennary
