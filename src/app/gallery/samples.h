#pragma once

#include "display/frame_clip.h"
#include "display/texture.h"

namespace quennary {

class Renderer;

/// Pictures for the pages, all made from numbers, so that the gallery needs no content.
namespace samples {

/// A soft spot of light, for particles.
TexturePtr glow(int size, Rgb color);
/// A puff of smoke.
TexturePtr smoke(int size);
/// A small ship that points to the right, 84 wide, drawn as shapes and kept as one picture.
TexturePtr ship(Renderer& renderer, Rgb trim);
/// A piece of night sky that can be repeated without a seam.
TexturePtr stars(int size);
/// Sixteen frames of something that ends.
FrameClip::Frames explosion(int size);

}  // namespace samples
}  // namespace quennary
