/*
 * Makes the pictures, labels and buttons that the station's widgets share, so that sizes and
 * fitting are decided in one place. The other picture helpers build on stationImage(), and
 * fittedLabel() also supplies the reason shown by turnOff().
 */
#include "game/station/frame/widgets/station_art.h"

#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/windows/toolkit/font_size_decrimenter.h"
#include "game/windows/ui_element.h"

namespace quennary {

std::shared_ptr<Image> stationImage(std::string_view texture) {
  return make<Image>(Global::assets->getTexture(texture));
}

std::shared_ptr<Image> stretchableImage(std::string_view texture, float edge) {
  auto image = stationImage(texture);
  // Keeps a border of `edge` on each side and leaves the rest as the middle: a texture 64 wide
  // with an edge of 24 has a middle of 16. The texture must be larger than two edges.
  image->setGrid({edge, edge, image->width() - 2 * edge, image->height() - 2 * edge});
  return image;
}

std::shared_ptr<Image> stationGround() { return stretchableImage("station_ground"); }

std::shared_ptr<TextField> fittedLabel(std::string_view text, float width, TextStyle style) {
  // Without wrapping, a long text has to shrink instead of breaking into a second line.
  style.wrap = false;
  auto label = theme::label(text, style, width);
  // The box is set before the check, which fits the text to it. A style of size 20 gets a height
  // of 26.
  label->setSize(width, style.size * 1.3f);
  FontSizeDecrimenter::checkNativeTextField(*label);
  return label;
}

TextStyle amountStyle(float size, Rgb color, Align align) {
  TextStyle style = theme::heading(size, color, align);
  style.capitals = false;
  return style;
}

std::shared_ptr<Image> signImage(std::string_view texture, Rgb color) {
  const auto sign = stationImage(texture);
  sign->setColorMatrix(ColorMatrix::tint(color, 1) * ColorMatrix::brightness(1));
  return sign;
}

std::shared_ptr<Button> stationButton(Name id, std::string_view key, theme::Role role, float width,
                                      float height) {
  // An empty key gives a button without text and isn't looked up.
  const auto button = theme::button(key.empty() ? "" : Global::_ln(key), role, accentColor());
  button->name = id;
  button->setSize(width, height);
  return button;
}

void turnOff(Button& button, std::string_view reasonKey) {
  constexpr float kMargin = 8;
  button.setEnabled(false);
  // Takes the place of whatever detail the button had, such as a price, so an owner that enables
  // it again must set the detail anew. A button 150 wide leaves 134 for the reason.
  button.setDetail(fittedLabel(Global::_ln(reasonKey), button.wantedSize().x - 2 * kMargin,
                               theme::text(18, theme::kWarning, Align::centre)));
}

std::shared_ptr<Button> pictureButton(Name id, std::string_view normal, std::string_view hover) {
  const auto button = make<Button>();
  button->name = id;
  button->setSkin(Press::up, stationImage(normal));
  button->setSkin(Press::hover, stationImage(hover));
  return button;
}

}  // namespace quennary
