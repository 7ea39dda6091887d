/*
 * Draws the look of buttons, panels, badges and windows from shapes and puts controls together
 * from them. Backgrounds are Skin objects whose drawing functions run again for every new size, so
 * they hold copies of their colours and reckon with the width and height they get. button() and
 * dress() both lead to dressWith(), which derives the skins for up, hover, down and disabled from
 * a role and an accent. window() joins panel(), a title, a content group and, if wanted, a close
 * button, and hands the parts back.
 */
#include "controls/theme.h"

#include "display/image.h"

namespace quennary::theme {
namespace {

constexpr float kButtonHeight = 52, kButtonCut = 12, kTitleHeight = 60, kWindowCut = 18, kPadding = 27;

/// Light around a shape, from many faint ones of growing size.
void glow(Shape& shape, float width, float height, Rgb color, float strength) {
  // The largest ring comes first, 16.1 outwards, with a fourteenth of the innermost one's
  // strength. The rings overlap, so their light adds up towards the shape, and it reaches beyond
  // the skin's width and height. A strength of 0 draws nothing.
  constexpr int kRings = 14;
  for (int ring = kRings; ring > 0 && strength > 0; --ring) {
    const float out = float(ring) * 1.15f, near = 1 - float(ring - 1) / kRings;
    shape.noOutline()
        .fill(color, strength * 0.075f * near)
        .rect(Rect{0, 0, width, height}.grown(out), {{out, out, kButtonCut + out, out}, true});
  }
}

DisplayObjectPtr buttonSkin(Tone top, Tone bottom, Rgb line, float shine, bool pressed, Point least) {
  return make<Skin>(
      [=](Shape& shape, float width, float height) {
        glow(shape, width, height, line, shine);
        // A low button gets a smaller cut: 10 at a height of 40, the full 12 from 48 on.
        const float cut = std::min(kButtonCut, height / 4);
        shape.outline(1.5f, line)
            .fillDown(top, bottom)
            .rect({0, 0, width, height}, Corners::cut(0, 0, cut, 0));
        // The light comes from above: it lies on the upper edge, or falls into what is pressed in.
        if (pressed)
          shape.noOutline().fillDown({0, 0.35f}, {0, 0}).rect({1.5f, 1.5f, width - 3, 8});
        else
          shape.noOutline().fill(kWhite, 0.16f).rect({1.5f, 1.5f, width - 3, 1});
      },
      least);
}

void dressWith(Button& button, Role role, Rgb accent, Point least) {
  const bool filled = role == Role::main || role == Role::costly;
  // Main and costly buttons are filled with a strong colour and get dark words; the other roles
  // share the raised ground and differ in their outline, danger also in its words.
  const Rgb base = role == Role::main ? accent : role == Role::costly ? kGold : kRaised;
  const Rgb line = filled                 ? mixed(base, kWhite, 0.35f)
                   : role == Role::danger ? kDanger
                   : role == Role::choice ? kQuiet
                                          : kLine;
  const Tone light{filled ? mixed(base, kWhite, 0.12f) : mixed(kRaised, kWhite, 0.04f)};
  const Tone dark{filled ? mixed(base, 0, 0.32f) : mixed(kRaised, 0, 0.42f)};
  const auto lit = [](Tone tone) { return Tone{mixed(tone.color, kWhite, 0.16f), tone.alpha}; };
  button.setSkin(Press::up, buttonSkin(light, dark, line, 0, false, least));
  button.setSkin(Press::hover, buttonSkin(lit(light), lit(dark), mixed(line, kWhite, 0.3f), 1, false, least));
  // Light and dark change places here, which together with the inner shade makes the button look
  // pushed in.
  button.setSkin(Press::down, buttonSkin(dark, light, line, 0.5f, true, least));
  button.setSkin(Press::disabled, buttonSkin({kPanel, 0.7f}, {kPanelLow, 0.7f}, kRaised, 0, false, least));
  if (role == Role::choice) {
    // Dark enough for the same light words.
    const Tone top{mixed(accent, 0, 0.4f)}, bottom{mixed(accent, 0, 0.6f)};
    // These two replace the skins set above; up and disabled keep theirs.
    button.setSkin(Press::hover, buttonSkin(top, bottom, mixed(accent, kWhite, 0.3f), 1, false, least));
    button.setSkin(Press::down, buttonSkin(bottom, top, accent, 0.5f, true, least));
  }
  TextStyle style = heading(21, filled ? 0x0A111C : role == Role::danger ? 0xFFC2D0 : kText, Align::centre);
  style.shadow = filled ? 0 : 0.6f;
  button.setLabelStyle(style);
  button.setLabelColor(Press::disabled, kDisabled);
}

}  // namespace

// Each of the three colour bytes is mixed by itself and rounded: 0x000000 and 0xFFFFFF with a part
// of 0.35 give 0x595959. The part has to lie between 0 and 1, as a byte beyond 255 would spill
// into its neighbour.
Rgb mixed(Rgb a, Rgb b, float part) {
  Rgb result = 0;
  for (const int shift : {16, 8, 0})
    result |= Rgb(std::lround(float(a >> shift & 255) * (1 - part) + float(b >> shift & 255) * part))
              << shift;
  return result;
}

TextStyle text(float size, Rgb color, Align align) { return {.size = size, .color = color, .align = align}; }

TextStyle heading(float size, Rgb color, Align align) {
  return {.font = "heading",
          .size = size,
          .color = color,
          .bold = true,
          .align = align,
          .spacing = size * 0.05f,
          .capitals = true};
}

std::shared_ptr<TextField> label(std::string_view text, const TextStyle& style, float width) {
  const auto made = make<TextField>(width, 0.f, text, style);
  made->touchable = false;
  return made;
}

void dress(Button& button, Role role, Rgb accent) {
  dressWith(button, role, accent, {140, kButtonHeight});
  button.setPadding({20, 0, 20, 0});
  button.setTouchMargin(6);
}

std::shared_ptr<Button> button(std::string_view label, Role role, Rgb accent) {
  auto made = make<Button>(label);
  dress(*made, role, accent);
  return made;
}

std::shared_ptr<Button> button(Icon which, Role role, float size) {
  auto made = make<Button>();
  dressWith(*made, role, kAccent, {size, size});
  const bool filled = role == Role::main || role == Role::costly;
  // A button of 40 gets an icon of 18.4, dark on a filled ground like the words in dressWith().
  made->setIcon(icon(which, size * 0.46f, filled ? 0x0A111C : kText));
  made->setIcon(Press::disabled, icon(which, size * 0.46f, kDisabled));
  made->setTouchMargin(6);
  return made;
}

DisplayObjectPtr price(std::string_view amount, Rgb color) {
  const auto line = make<LayoutGroup>(row(6, {}, Vertical::middle));
  TextStyle style = text(18, color);
  style.bold = true;
  style.shadow = 0;
  style.wrap = false;
  line->add(icon(Icon::coin, 17, color));
  line->add(label(amount, style));
  return line;
}

DisplayObjectPtr badge(std::string_view amount, Rgb color) {
  const auto made = make<LayoutGroup>(row(0, {7, 1, 7, 1}, Vertical::middle, Align::centre));
  made->setBackground(make<Skin>([=](Shape& shape, float width, float height) {
    // Rounded by half the height: 26 by 26 is a circle of radius 13, and a longer amount stretches
    // it to a pill.
    shape.outline(1.5f, 0x05080E).fill(color).rect({0, 0, width, height}, Corners::round(height / 2));
  }));
  made->setLimits({26, 26}, {});
  TextStyle style = text(18, kWhite, Align::centre);
  style.bold = true;
  style.wrap = false;
  made->add(label(amount, style));
  made->touchable = false;
  return made;
}

DisplayObjectPtr inset() {
  return make<Skin>([](Shape& shape, float width, float height) {
    shape.outline(1, kRaised)
        .fillDown({0x05090F, 0.55f}, {kPanel, 0.4f})
        .rect({0, 0, width, height}, Corners::cut(0, 0, 10, 0));
  });
}

DisplayObjectPtr panel(Rgb accent, bool titled) {
  return make<Skin>(
      [=](Shape& shape, float width, float height) {
        const auto corners = [](float size) { return Corners::cut(size, 0, size, 0); };
        const Rect all{0, 0, width, height};
        // The shadow is six faint layers, from 30 outwards down to 5, moved down by 10. They
        // overlap, so it is darkest near the panel, and they come before the body, which has to
        // cover them.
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
          // Reaches from 59 to 62, across the thin line at 60, and so has to be drawn after it.
          shape.fill(accent).rect({1, kTitleHeight - 1, std::min(100.f, width - 2), 3});
        }
        // Starts where the cut corner ends and stops 1.2 before the right edge.
        shape.noOutline().fill(kWhite, 0.12f).rect({kWindowCut, 1.2f, width - kWindowCut - 1.2f, 1});
      },
      Point{60, 40});
}

WindowParts window(std::string_view title, LayoutPtr layout, Rgb accent, bool closable) {
  WindowParts parts;
  parts.window = make<LayoutGroup>(anchored());
  parts.window->setBackground(panel(accent, true));
  TextStyle style = heading();
  style.vertical = Vertical::middle;
  style.wrap = false;
  const auto name = make<TextField>(0.f, kTitleHeight, title, style);
  name->touchable = false;
  parts.window->add(name, {.left = kPadding, .top = 0});
  parts.content = make<LayoutGroup>(std::move(layout));
  // The content begins at 80, which is 20 below the title strip, and keeps 27 from the other three
  // edges.
  parts.window->add(parts.content,
                    {.left = kPadding, .top = kTitleHeight + 20, .right = kPadding, .bottom = kPadding});
  if (closable) {
    parts.close = button(Icon::cross, Role::plain, 40);
    parts.close->name = "close";
    // Added last, so it lies above the title; 10 from the top puts its 40 in the middle of the
    // strip of 60.
    parts.window->add(parts.close, {.top = 10, .right = 12});
  }
  return parts;
}

}  // namespace quennary::theme
