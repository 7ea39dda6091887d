#pragma once

#include "display/display_object.h"

namespace quennary {

/// Draws an object as it looks now into a texture of its own, `scale` pixels for each unit: for what is
/// dragged, for a window that flies away, for many copies of something made of many parts. It need not be on
/// the stage. Not while a frame is being drawn. nullptr when there is nothing to see or it is too large.
///
/// The texture covers the object's bounds, so an image of it belongs at their corner:
/// `image->moveTo(bounds.x, bounds.y)`.
TexturePtr snapshot(Renderer& renderer, DisplayObject& object, float scale = 1);

}  // namespace quennary
