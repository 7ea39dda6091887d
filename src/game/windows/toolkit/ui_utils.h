#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "controls/layout_group.h"
#include "display/text_input.h"
#include "game/windows/toolkit/sounded_button.h"

namespace quennary {

class ImageLoader;
class Picker;
class ScrollBox;
class Stepper;
class TextBox;
class ToggleSwitch;

/// Makes controls in the game's own look, from textures by their names: one call for each, then the screen
/// sets labels, sizes and handlers. An empty name means none.
struct UIUtils {
  using Texture = std::string_view;
  static constexpr const char* DEFAULT_FONT = "text";
  static constexpr const char* DEFAULT_FONT_BIG = "heading";  ///< for letters above 40

  template <class... Children>
  static std::shared_ptr<LayoutGroup> layoutGroup(LayoutPtr layout, const Children&... children) {
    auto group = make<LayoutGroup>(std::move(layout));
    (group->add(children), ...);
    return group;
  }
  static LayoutPtr HLayout(float padding = 0, float gap = 0, Align across = Align::left,
                           Vertical down = Vertical::top) {
    return row(gap, padding, down, across);
  }

  static std::shared_ptr<SoundedButton> buttonFactory(Texture normal, Texture hover = {}, Texture down = {},
                                                      Texture disabled = {});
  /// A scale other than 1 is that of the skin; such a button doesn't shrink when it is pressed.
  static std::shared_ptr<SoundedToggleButton> toggleButtonFactory(Texture normal, Texture hover = {},
                                                                  Texture selected = {},
                                                                  Texture disabled = {},
                                                                  ToggleGroup* group = nullptr,
                                                                  float scale = 1);

  static std::shared_ptr<TextField> labelFactory();
  static TextStyle labelFormat(float size = 24, Rgb color = 0, Align align = Align::left, float leading = 0);
  static std::shared_ptr<TextField> createLabel(std::string_view key, float size = 24, Rgb color = 0,
                                                Align align = Align::centre, float leading = 0);
  static DisplayObject::Shadow labelFilter(Rgb color = 0) { return shadowFilter(1, 45, color, 1, 0); }
  static DisplayObject::Shadow shadowFilter(float distance = 1, float degrees = 45, Rgb color = 0,
                                            float alpha = 1, float blur = 1);

  static std::shared_ptr<ToggleSwitch> toggleSwitchFactory();
  static std::shared_ptr<ImageLoader> getImageLoader();
  static std::shared_ptr<Picker> pickerFactory();
  static std::shared_ptr<Stepper> numericStepperFactory(Texture less, Texture lessHover, Texture more,
                                                        Texture moreHover);
  /// Only shows what it says; whoever wants typing calls setReadOnly(false).
  static std::shared_ptr<TextBox> textInputFactory(float size = 31, Rgb color = 0xFFFFFF,
                                                   Align align = Align::centre, float width = 50,
                                                   const DisplayObjectPtr& background = nullptr,
                                                   InputOptions options = {});
  /// Gives a list the dark thumb beside its right edge.
  static void verticalScrollbar(ScrollBox& box);

  // No caller in the game.
  static LayoutPtr VLayout(float padding = 0, float gap = 0, Align across = Align::left,
                           Vertical down = Vertical::top) {
    return column(gap, padding, across, down);
  }
  static std::optional<DisplayObject::Shadow> labelFilterHangar(Rgb = 0) { return std::nullopt; }
  /// Takes room in a layout and shows nothing.
  static DisplayObjectPtr spaceUI(float width = 5, float height = 5);
  /// textInputFactory() for several lines.
  static std::shared_ptr<TextBox> textStageInputFactory(float size = 31, Rgb color = 0xFFFFFF,
                                                        Align align = Align::centre, float width = 50,
                                                        const DisplayObjectPtr& background = nullptr,
                                                        InputOptions options = {});
};

}  // namespace quennary
