/*
 * Builds controls and text styles from texture names and numbers, so that screens share one look.
 * Buttons and the picker pass through setSkins(), text boxes through input() and labels through
 * labelFormat(); the larger controls reuse these. Nothing made is kept here: the caller gets the
 * pointer, while verticalScrollbar() changes a box that exists already.
 */
#include "game/windows/toolkit/ui_utils.h"

#include "controls/image_loader.h"
#include "controls/picker.h"
#include "controls/stepper.h"
#include "controls/toggle_switch.h"
#include "display/image.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/windows/toolkit/art.h"

namespace quennary {
namespace {

constexpr float kBigFont = 40, kBrighter = 0.7f;

// Works on whatever has this setSkin(). An empty name is skipped, so that state gets no skin from
// here. A scale of 0.5 turns a 60 by 40 texture into a skin of 30 by 20; at 1 the skin keeps its
// own size.
template <class Kind>
void setSkins(Kind& button, std::initializer_list<std::pair<PressState, std::string_view>> skins,
              float scale) {
  for (const auto& [state, texture] : skins) {
    if (texture.empty()) continue;
    const auto skin = widgetImage(texture);
    if (scale != 1) skin->setSize(skin->width() * scale, skin->height() * scale);
    button.setSkin(state.press, skin, state.selected);
  }
}

class PickerRow final : public Picker::Row {
 public:
  PickerRow() : ItemRow(row(0, {5, 0, 0, 0}, Vertical::middle)) {
    // Each state gets its own image, since the brighter colours are set on the image itself and
    // one shared by both would be bright in both.
    for (const bool hover : {false, true}) {
      const auto skin = widgetImage("station_fitting_radio_enabled");
      // An image 60 high becomes 40.2 high; the limits below are read after that, so they follow
      // the shortened skin.
      skin->setHeight(skin->height() * 0.67f);
      if (hover) skin->setColorMatrix(ColorMatrix::brightness(kBrighter));
      setSkin(hover ? Press::hover : Press::up, skin);
      setLimits({skin->width(), skin->height()}, {});
    }
    label_ = add(UIUtils::labelFactory());
    label_->setStyle(UIUtils::labelFormat(26, 0xFFFFFF));
    label_->setShadow(UIUtils::labelFilter());
  }

 private:
  void show(const std::string& text) override { label_->setText(text); }
  std::shared_ptr<TextField> label_;
};

// Both text box factories end here. The background is optional and the limits are taken from its
// size; without one the box gets neither from here.
std::shared_ptr<TextBox> input(InputOptions options, float size, Rgb color, Align align, float width,
                               const DisplayObjectPtr& background) {
  auto box = make<TextBox>(std::move(options));
  box->setStyle(UIUtils::labelFormat(size, color, align));
  if (background) {
    box->setSkin(TextBox::Look::plain, background);
    box->setLimits({}, {background->width(), background->height()});
  }
  box->setSize(width, 0);
  box->setReadOnly(true);
  return box;
}

}  // namespace

std::shared_ptr<SoundedButton> UIUtils::buttonFactory(Texture normal, Texture hover, Texture down,
                                                      Texture disabled) {
  auto button = make<SoundedButton>();
  setSkins(
      *button,
      {{{Press::up}, normal}, {{Press::hover}, hover}, {{Press::down}, down}, {{Press::disabled}, disabled}},
      1);
  return button;
}

// No skin is set for down, and of the selected states only up has one. The group is optional.
std::shared_ptr<SoundedToggleButton> UIUtils::toggleButtonFactory(Texture normal, Texture hover,
                                                                  Texture selected, Texture disabled,
                                                                  ToggleGroup* group, float scale) {
  auto button = make<SoundedToggleButton>();
  setSkins(*button,
           {{{Press::up}, normal},
            {{Press::hover}, hover},
            {{Press::up, true}, selected},
            {{Press::disabled}, disabled}},
           scale);
  if (scale != 1) button->setPressedScale(1);
  button->setLabelStyle(labelFormat(22, 0xFFFFFF));
  if (group) group->add(button);
  return button;
}

// The larger font starts above 40, not at it: 40 gives "text" and 41 gives "heading".
TextStyle UIUtils::labelFormat(float size, Rgb color, Align align, float leading) {
  // These labels bring their own shadow, where they have one.
  return {.font = size > kBigFont ? DEFAULT_FONT_BIG : DEFAULT_FONT,
          .size = size,
          .color = color,
          .align = align,
          .leading = leading,
          .shadow = 0};
}

std::shared_ptr<TextField> UIUtils::labelFactory() {
  auto label = make<TextField>(0.f, 0.f, "", labelFormat());
  // A label on a control must not take the touches meant for it. createLabel() doesn't switch this
  // off.
  label->touchable = false;
  return label;
}

std::shared_ptr<TextField> UIUtils::createLabel(std::string_view key, float size, Rgb color, Align align,
                                                float leading) {
  return make<TextField>(0.f, 0.f, Global::_ln(key), labelFormat(size, color, align, leading));
}

DisplayObject::Shadow UIUtils::shadowFilter(float distance, float degrees, Rgb color, float alpha,
                                            float blur) {
  // Callers give degrees and the shadow holds radians: 45 becomes about 0.785.
  return {distance, degrees * float(MathUtils::DEG_TO_RAD), color, alpha, blur};
}

DisplayObjectPtr UIUtils::spaceUI(float width, float height) { return make<Quad>(width, height, 0, 0.f); }

std::shared_ptr<ToggleSwitch> UIUtils::toggleSwitchFactory() {
  auto made = make<ToggleSwitch>();
  made->setTracks(widgetImage("station_fitting_radio_enabled"),
                  widgetImage("station_fitting_radio_disabled"));
  const auto thumb = widgetImage("station_fitting_radio_trigger_up"),
             pushed = widgetImage("station_fitting_radio_trigger_down");
  // Both pictures of the thumb get the shadow, or it would vanish while the thumb is pushed.
  for (const auto& each : {thumb, pushed}) each->setShadow(shadowFilter(2, 45));
  made->setThumb(thumb, 0, pushed);
  made->setLabelStyles(labelFormat(28, 0x32CA6E), labelFormat(28, 0xFF8279));
  made->validate();
  return made;
}

std::shared_ptr<ImageLoader> UIUtils::getImageLoader() {
  auto loader = make<ImageLoader>(Global::pictures);
  loader->touchable = false;
  return loader;
}

std::shared_ptr<Picker> UIUtils::pickerFactory() {
  auto picker =
      make<Picker>(Picker::Skins{[] { return make<PickerRow>(); }, [] { return make<Container>(); }, 0});
  setSkins(*picker, {{{Press::up}, "station_fitting_radio_enabled"}}, 1);
  picker->setLabelStyle(labelFormat(26, 0xFFFFFF));
  picker->setContentAlign(Align::left);
  picker->setPadding({5, 0, 0, 0});
  // Two icons for the same reason as in PickerRow. They share texture and scale, so the place set
  // in the second pass equals the first: an icon 20 wide is put at -30, 5.
  for (const bool hover : {false, true}) {
    const auto icon = widgetImage("settings_popup_icon_down");
    icon->setScale(0.75f);
    if (hover) icon->setColorMatrix(ColorMatrix::brightness(kBrighter));
    picker->setIcon(hover ? Press::hover : Press::up, icon);
    picker->setIconPlace(Point{-icon->width() * 1.5f, 5});
  }
  return picker;
}

std::shared_ptr<Stepper> UIUtils::numericStepperFactory(Texture less, Texture lessHover, Texture more,
                                                        Texture moreHover) {
  auto stepper = make<Stepper>();
  stepper->setButtons(buttonFactory(less, lessHover), buttonFactory(more, moreHover));
  // The field comes from textInputFactory() with its defaults, so it is handed over read-only.
  stepper->setField(textInputFactory());
  return stepper;
}

std::shared_ptr<TextBox> UIUtils::textInputFactory(float size, Rgb color, Align align, float width,
                                                   const DisplayObjectPtr& background, InputOptions options) {
  return input(std::move(options), size, color, align, width, background);
}

std::shared_ptr<TextBox> UIUtils::textStageInputFactory(float size, Rgb color, Align align, float width,
                                                        const DisplayObjectPtr& background,
                                                        InputOptions options) {
  // The options are a copy, so this doesn't reach the caller's own.
  options.lines = true;
  return input(std::move(options), size, color, align, width, background);
}

void UIUtils::verticalScrollbar(ScrollBox& box) {
  box.setBars(ScrollBox::Bars::floating);
  box.setBarPlace(19, 20);
  ScrollBar& bar = box.bar(true);
  bar.setTrack(nullptr);
  // A Quad of its own for each box, so two lists don't share a thumb.
  bar.setThumb(make<Quad>(19.f, 20.f, 0x053E6B));
}

}  // namespace quennary
