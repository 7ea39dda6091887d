#pragma once

#include <memory>
#include <string_view>

#include "controls/button.h"
#include "display/shape.h"
#include "display/text_style.h"

namespace quennary {

/// The look of everything that is not drawn by the content: dialogs before it is loaded, the gallery, the
/// debug windows. The content's own windows follow the same measures and colours.
namespace theme {

constexpr Rgb kGround = 0x070B14, kPanel = 0x13202F, kPanelLow = 0x0A111C, kRaised = 0x24384F;
constexpr Rgb kLine = 0x4A6A8C, kText = 0xE8F0F8, kQuiet = 0x9FB2C8, kDisabled = 0x5E7085;
constexpr Rgb kAccent = 0x5CC8FF, kGold = 0xFFC94D, kWarning = 0xFFB224, kDanger = 0xFF3D6E,
              kSuccess = 0x7CE38B;
constexpr Rgb kFaction1 = 0xFF4B2E, kFaction2 = 0x34E5B8;

/// What a button is for: the one main action, one that costs premium currency, any other, one that destroys.
enum class Role { main, costly, plain, danger };

TextStyle text(float size = 20, Rgb color = kText, Align align = Align::left);
TextStyle heading(float size = 27, Rgb color = kText, Align align = Align::left);

std::shared_ptr<Button> button(std::string_view label, Role role = Role::plain, Rgb accent = kAccent);
/// The same look for one that is made elsewhere.
void dress(Button& button, Role role, Rgb accent = kAccent);

/// A panel as windows have them, which takes any size: stretch it as a background.
DisplayObjectPtr panel(Rgb accent = kAccent, bool titled = false);

/// A window with a title bar and a place for its content below. The bar has `close` only when asked for.
struct WindowParts {
  std::shared_ptr<LayoutGroup> window, content;
  std::shared_ptr<Button> close;
};
WindowParts window(std::string_view title, LayoutPtr layout, Rgb accent = kAccent, bool closable = true);

}  // namespace theme
}  // namespace quennary
