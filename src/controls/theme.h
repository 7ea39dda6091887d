#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "controls/button.h"
#include "controls/icons.h"
#include "controls/picker.h"
#include "controls/progress_bar.h"
#include "controls/skin.h"
#include "controls/slider.h"
#include "controls/stepper.h"
#include "controls/tab_bar.h"
#include "controls/text_box.h"
#include "controls/toggle.h"
#include "controls/toggle_switch.h"
#include "display/text_style.h"

namespace quennary {

class ListRow;
class ScrollBar;

/// The look of everything that is not drawn by the content: dialogs before it is loaded, the gallery, the
/// debug windows. The content's own windows follow the same measures and colours. Every state can be told
/// without its colour: by a mark, a line, a glow or the way the light falls.
namespace theme {

constexpr Rgb kGround = 0x070B14, kPanel = 0x13202F, kPanelLow = 0x0A111C, kRaised = 0x24384F;
constexpr Rgb kLine = 0x4A6A8C, kText = 0xE8F0F8, kQuiet = 0x9FB2C8, kDisabled = 0x5E7085;
constexpr Rgb kAccent = 0x5CC8FF, kGold = 0xFFC94D, kWarning = 0xFFB224, kDanger = 0xFF3D6E,
              kSuccess = 0x7CE38B;
constexpr Rgb kFaction1 = 0xFF4B2E, kFaction2 = 0x34E5B8;

/// What a button is for: the one main action, one that costs premium currency, any other, one that destroys,
/// or the action of one among equal cards or rows, which is filled only under the pointer.
enum class Role { main, costly, plain, danger, choice };

Rgb mixed(Rgb a, Rgb b, float part);
TextStyle text(float size = 20, Rgb color = kText, Align align = Align::left);
TextStyle heading(float size = 27, Rgb color = kText, Align align = Align::left);
/// Text that lets touches through to what it stands on. A width of 0 grows with it.
std::shared_ptr<TextField> label(std::string_view text, const TextStyle& style = theme::text(),
                                 float width = 0);

std::shared_ptr<Button> button(std::string_view label, Role role = Role::plain, Rgb accent = kAccent);
/// A square one with a sign instead of a word.
std::shared_ptr<Button> button(Icon icon, Role role = Role::plain, float size = 52);
/// The same look for one that is made elsewhere.
void dress(Button& button, Role role, Rgb accent = kAccent);
/// The second line of a costly button: the coin and how many.
DisplayObjectPtr price(std::string_view amount, Rgb color = 0x0A111C);

std::shared_ptr<ToggleButton> checkBox(std::string_view label, Rgb accent = kAccent);
std::shared_ptr<ToggleButton> radioButton(std::string_view label, Rgb accent = kAccent);
/// Without words it shows a line and a ring.
std::shared_ptr<ToggleSwitch> toggleSwitch(std::string_view on = {}, std::string_view off = {},
                                           Rgb accent = kAccent);
std::shared_ptr<TabBar> tabs(const std::vector<std::string>& labels, Rgb accent = kAccent);
std::shared_ptr<Picker> picker(std::vector<std::string> items, Rgb accent = kAccent);
std::shared_ptr<Stepper> stepper(double least, double most, double step = 1, bool writable = true);
std::shared_ptr<Slider> slider(double least, double most, double step = 0, Rgb accent = kAccent);
std::shared_ptr<ProgressBar> progressBar(Rgb color = kAccent, float height = 16);
std::shared_ptr<TextBox> textBox(std::string_view prompt);
std::shared_ptr<TextBox> textBox(InputOptions options);
void dress(ScrollBar& bar);
/// For rows and cards of lists.
void dress(ListRow& row, Rgb accent = kAccent);
/// A number in a corner: news, new mail.
DisplayObjectPtr badge(std::string_view text, Rgb color = kDanger);

/// A panel as windows have them, which takes any size: stretch it as a background.
DisplayObjectPtr panel(Rgb accent = kAccent, bool titled = false);
/// A quiet one inside a window, for what belongs together.
DisplayObjectPtr inset();

/// A window with a title bar and a place for its content below. The bar has `close` only when asked for.
struct WindowParts {
  std::shared_ptr<LayoutGroup> window, content;
  std::shared_ptr<Button> close;
};
WindowParts window(std::string_view title, LayoutPtr layout, Rgb accent = kAccent, bool closable = true);

}  // namespace theme
}  // namespace quennary
