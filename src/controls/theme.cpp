#include "controls/theme.h"

namespace quennary::theme {
namespace {

constexpr float kButtonHeight = 52, kButtonCut = 12, kTitleHeight = 60, kWindowCut = 18;

Rgb mixed(Rgb a, Rgb b, float part) {
  Rgb result = 0;
  for (const int shift : {16, 8, 0})
    result |= Rgb(std::lround(float(a >> shift & 255) * (1 - part) + float(b >> shift & 255) * part))
              << shift;
  return result;
}

/// A shape that is drawn anew for the size it is given.
class Skin final : public Control {
 public:
  using Draw = std::function<void(Shape& shape, float width, float height)>;
  Skin(Draw draw, Point least) : draw_(std::move(draw)), shape_(make<Shape>()) {
    setLimits(least, {});
    add(shape_);
  }

 protected:
  void arrange() override {
    shape_->clear();
    draw_(*shape_, ownWidth(), ownHeight());
  }

 private:
  Draw draw_;
  std::shared_ptr<Shape> shape_;
};

DisplayObjectPtr buttonSkin(Tone top, Tone bottom, Rgb line, float glow) {
  return make<Skin>(
      [=](Shape& shape, float width, float height) {
        const Corners corners = Corners::cut(0, 0, kButtonCut, 0);
        for (int ring = 8; ring > 0 && glow > 0; --ring) {
          const float out = float(ring) * 1.5f;
          shape.noOutline()
              .fill(line, glow * 0.045f)
              .rect(Rect{0, 0, width, height}.grown(out), Corners::cut(0, 0, kButtonCut + out * 0.6f, 0));
        }
        shape.outline(1.5f, line).fillDown(top, bottom).rect({0, 0, width, height}, corners);
        shape.noOutline().fill(0xFFFFFF, 0.16f).rect({1.5f, 1.5f, width - 3, 1});
      },
      Point{140, kButtonHeight});
}

}  // namespace

TextStyle text(float size, Rgb color, Align align) { return {.size = size, .color = color, .align = align}; }

TextStyle heading(float size, Rgb color, Align align) {
  return {
      .font = "heading", .size = size, .color = color, .bold = true, .align = align, .spacing = size * 0.05f};
}

void dress(Button& button, Role role, Rgb accent) {
  const bool filled = role == Role::main || role == Role::costly;
  const Rgb base = role == Role::main ? accent : role == Role::costly ? kGold : kRaised;
  const Rgb line = filled ? mixed(base, kWhite, 0.35f) : role == Role::danger ? kDanger : kLine;
  const Tone light{filled ? mixed(base, kWhite, 0.12f) : mixed(kRaised, kWhite, 0.04f)};
  const Tone dark{filled ? mixed(base, 0, 0.32f) : mixed(kRaised, 0, 0.42f)};
  const auto lit = [](Tone tone) { return Tone{mixed(tone.color, kWhite, 0.16f), tone.alpha}; };
  button.setSkin(Press::up, buttonSkin(light, dark, line, 0));
  button.setSkin(Press::hover, buttonSkin(lit(light), lit(dark), mixed(line, kWhite, 0.3f), 1));
  button.setSkin(Press::down, buttonSkin(dark, light, line, 0.5f));
  button.setSkin(Press::disabled, buttonSkin({kPanel, 0.7f}, {kPanelLow, 0.7f}, kRaised, 0));
  TextStyle style = heading(21, filled ? 0x0A111C : role == Role::danger ? 0xFFC2D0 : kText, Align::centre);
  style.shadow = filled ? 0 : 0.6f;
  button.setLabelStyle(style);
  button.setLabelColor(Press::disabled, kDisabled);
  button.setPadding({20, 0, 20, 0});
  button.setTouchMargin(8);
}

std::shared_ptr<Button> button(std::string_view label, Role role, Rgb accent) {
  auto made = make<Button>(label);
  dress(*made, role, accent);
  return made;
}

DisplayObjectPtr panel(Rgb accent, bool titled) {
  return make<Skin>(
      [=](Shape& shape, float width, float height) {
        const auto corners = [](float size) { return Corners::cut(size, 0, size, 0); };
        const Rect all{0, 0, width, height};
        for (int ring = 6; ring > 0; --ring) {
          const float out = float(ring) * 5;
          shape.noOutline().fill(0, 0.055f).rect(Rect{0, 10, width, height}.grown(out),
                                                 corners(kWindowCut + out * 0.6f));
        }
        shape.noOutline().fill(0x03060B).rect(all.grown(1), corners(kWindowCut + 0.6f));
        shape.outline(1.2f, kLine, 0.9f)
            .fillDown({kPanel, 0.97f}, {kPanelLow, 0.97f})
            .rect(all, corners(kWindowCut));
        if (titled) {
          shape.noOutline().fillAcross({accent, 0.30f}, {accent, 0.03f});
          shape.rect({1, 1, width - 2, kTitleHeight - 1}, Corners::cut(kWindowCut - 1, 0, 0, 0));
          shape.fill(accent, 0.35f).rect({1, kTitleHeight, width - 2, 1});
          shape.fill(accent).rect({1, kTitleHeight - 1, std::min(100.f, width - 2), 3});
        }
        shape.noOutline().fill(kWhite, 0.12f).rect({kWindowCut, 1.2f, width - kWindowCut - 1.2f, 1});
      },
      Point{60, 40});
}

WindowParts window(std::string_view title, LayoutPtr layout, Rgb accent, bool closable) {
  WindowParts parts;
  parts.window = make<LayoutGroup>(anchored());
  parts.window->setBackground(panel(accent, true));
  const auto name = make<TextField>(0.f, kTitleHeight, title, heading());
  TextStyle style = heading();
  style.vertical = Vertical::middle;
  style.wrap = false;
  name->setStyle(style);
  name->touchable = false;
  parts.window->add(name, {.left = 27, .top = 0});
  parts.content = make<LayoutGroup>(std::move(layout));
  parts.window->add(parts.content, {.left = 27, .top = kTitleHeight + 20, .right = 27, .bottom = 27});
  if (closable) {
    parts.close = button("×");
    parts.close->setPadding({});
    parts.close->setSize(40, 40);
    parts.close->name = "close";
    parts.window->add(parts.close, {.top = 10, .right = 12});
  }
  return parts;
}

}  // namespace quennary::theme
