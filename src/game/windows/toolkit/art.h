#pragma once

#include <string_view>

#include "display/display_object.h"
#include "display/image.h"

// Art for the small widgets, which the gallery and tests also show without the game's content.
namespace quennary {

/// A loaded texture of the interface, or the placeholder.
TexturePtr widgetTexture(std::string_view name);
inline std::shared_ptr<Image> widgetImage(std::string_view name) { return make<Image>(widgetTexture(name)); }
/// A library clip with named parts; nullptr when there is none of that name.
DisplayObjectPtr widgetClip(std::string_view name);

}  // namespace quennary
