#include "game/station/frame/widgets/station_art.h"

#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/windows/toolkit/font_size_decrimenter.h"

namespace quennary {

std::shared_ptr<Image> stationImage(std::string_view texture) {
  return make<Image>(Global::assets->getTexture(texture));
}

std::shared_ptr<Image> stretchableImage(std::string_view texture, float edge) {
  auto image = stationImage(texture);
  image->setGrid({edge, edge, image->width() - 2 * edge, image->height() - 2 * edge});
  return image;
}

std::shared_ptr<TextField> fittedLabel(std::string_view text, float width, TextStyle style) {
  style.wrap = false;
  auto label = theme::label(text, style, width);
  label->setSize(width, style.size * 1.3f);
  FontSizeDecrimenter::checkNativeTextField(*label);
  return label;
}

}  // namespace quennary
