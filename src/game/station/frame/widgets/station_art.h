#pragma once

#include <memory>
#include <string_view>

#include "controls/theme.h"
#include "display/image.h"

namespace quennary {

/// A texture of the station's atlases, which are all loaded while the player is docked.
std::shared_ptr<Image> stationImage(std::string_view texture);
/// The same for a plate or tile that takes another size, while so much of its edges keeps its own.
std::shared_ptr<Image> stretchableImage(std::string_view texture, float edge = 14);
/// The panel under lists and loose lines of text, which the blurred deck would make hard to read. It takes
/// the size of the group whose background it is.
std::shared_ptr<Image> stationGround();
inline const Edges kGroundPadding{16, 8, 16, 8};
/// One line of this width, whose text shrinks to fit.
std::shared_ptr<TextField> fittedLabel(std::string_view text, float width, TextStyle style = theme::text());
/// For amounts such as "x10" and times such as "5h": a heading that keeps its small letters.
TextStyle amountStyle(float size, Rgb color = theme::kText, Align align = Align::left);
/// The texture as a flat sign in one colour.
std::shared_ptr<Image> signImage(std::string_view texture, Rgb color);
/// A named button with the text of a language key; the main one has the colour of the player's faction.
std::shared_ptr<Button> stationButton(Name id, std::string_view key, theme::Role role, float width,
                                      float height = 52);
/// Turns a button off, which then says below its label why it can't be pressed.
void turnOff(Button& button, std::string_view reasonKey);
/// A named button that is two textures, the second for hovering and pressing.
std::shared_ptr<Button> pictureButton(Name id, std::string_view normal, std::string_view hover);

}  // namespace quennary
