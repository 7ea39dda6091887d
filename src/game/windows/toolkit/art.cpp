#include "game/windows/toolkit/art.h"

#include "game/assets/assets.h"
#include "game/core/global.h"

namespace quennary {

TexturePtr widgetTexture(std::string_view name) {
  return Global::assets ? Global::assets->getTexture(name) : placeholderTexture();
}

DisplayObjectPtr widgetClip(std::string_view name) {
  if (!Global::classloader || !Global::classloader->has(name)) return nullptr;
  return Global::classloader->getDisplay(name);
}

}  // namespace quennary
