/*
 * Gives the small controls the theme's look: a maker creates a bare control, hands it pictures for
 * its states, sets text styles, paddings and ranges, and returns it. Backgrounds are Skins, draw
 * functions that are given a width and a height, while marks and thumbs are drawn once at a fixed
 * size. The functions in Skins capture their colours by value, because they may run after the
 * maker has returned. The dress functions do the same for bars and rows made elsewhere, and the
 * picker's own rows pass through one of them.
 */
#include "controls/image_loader.h"
#include "controls/list_row.h"
#include "controls/picker.h"
#include "controls/progress_bar.h"
#include "controls/scroll_bar.h"
#include "controls/slider.h"
#include "controls/stepper.h"
#include "controls/tab_bar.h"
#include "controls/text_box.h"
#include "controls/theme.h"
#include "controls/toggle.h"
#include "controls/toggle_switch.h"

namespace quennary::theme {
namespace {

constexpr float kMark = 32, kRowHeight = 48, kTab = 50, kField = 48;

// Runs `draw` once, before it returns, so a caller may capture its locals by reference. The shape
// keeps the size it was drawn at.
DisplayObjectPtr shaped(float width, float height, const Skin::Draw& draw) {
  const auto shape = make<Shape>();
  draw(*shape, width, height);
  return shape;
}

/// The box or ring in front of a choice, empty or with its mark.
void markToggle(ToggleButton& toggle, bool round, Rgb accent) {
  // Disabled outranks selected, and selected outranks hover, when the line colour is chosen: a
  // disabled box keeps the dull line even with its mark.
  const auto mark = [&](Press state, bool selected) {
    const bool off = state == Press::disabled, near = state != Press::up && !off;
    const Rgb line = off ? kRaised : selected ? accent : near ? mixed(kLine, kWhite, 0.35f) : kLine;
    const auto made = make<Control>();
    made->setSize(kMark, kMark);  // without the halo, which must not push the neighbours away
    made->add(shaped(kMark, kMark, [&](Shape& shape, float size, float) {
      // The halo has a radius of 32 * 0.72 = 23 about a centre at 16, so it reaches 7 beyond the
      // box on each side.
      if (near) shape.noOutline().fill(accent, 0.14f).circle({size / 2, size / 2}, size * 0.72f);
      shape.outline(2, line).fillDown({0x05090F, 0.9f},
                                      {selected ? mixed(kPanel, accent, 0.3f) : kPanel, 0.9f});
      if (round)
        shape.circle({size / 2, size / 2}, size / 2);
      else
        shape.rect({0, 0, size, size}, Corners::cut(0, 0, 7, 0));
      if (round && selected)
        shape.noOutline().fill(off ? kDisabled : accent).circle({size / 2, size / 2}, size * 0.24f);
    }));
    // A sign of 24 in a box of 32 leaves 8, so an offset of 4 centres it. It is a child of its
    // own, added after the box to lie on top of it.
    if (selected && !round)
      made->add(icon(Icon::check, 24, off ? kDisabled : mixed(accent, kWhite, 0.4f)))->moveTo(4, 4);
    return made;
  };
  // Six pictures, three states each with and without the mark. The pressed state gets none here;
  // the scale set below is what shows a press.
  for (const bool selected : {false, true})
    for (const Press state : {Press::up, Press::hover, Press::disabled})
      toggle.setIcon(state, mark(state, selected), 12, selected);
  toggle.setLabelStyle(text(20, kQuiet));
  toggle.setLabelColor(Press::hover, kText);
  toggle.setLabelColor(Press::up, kText, true);
  toggle.setLabelColor(Press::disabled, kDisabled);
  toggle.setContentAlign(Align::left);
  toggle.setPadding({4, 6, 10, 6});
  toggle.setPressedScale(0.98f);
}

// One line of a picker's list: the text takes the spare width and the check mark stands at the
// end.
class ChoiceRow final : public ItemRow<std::string> {
 public:
  explicit ChoiceRow(Rgb accent) : ItemRow(row(10, {14, 0, 14, 0}, Vertical::middle)) {
    TextStyle style = text();
    style.shrink = true;
    style.wrap = false;
    label_ = theme::label({}, style);
    add(label_, {.widthPart = 1});
    mark_ = add(icon(Icon::check, 20, mixed(accent, kWhite, 0.3f)));
    dress(*this, accent);
    // Must follow dress(), which sets limits of its own without kRowHeight. The larger value wins:
    // a finger margin of 20 gives max(48, 40) = 48, one of 30 gives 60.
    setLimits({0, std::max(kRowHeight, fingerMargin({}).y * 2)}, {});
  }

 private:
  void show(const std::string& item) override { label_->setText(item); }
  // The mark is made transparent rather than removed, so it stays a child of the row and the text
  // need not move when the choice changes.
  void stateChanged() override { mark_->alpha = selected() ? 1 : 0; }

  std::shared_ptr<TextField> label_;
  std::shared_ptr<Shape> mark_;
};

// The background of a text box. `shine` is the strength of the glow around it, 0 for none, and
// `wrong` adds marks that tell the error without its colour.
DisplayObjectPtr fieldSkin(Rgb line, float width, float shine, float opacity, bool wrong) {
  return make<Skin>(
      [=](Shape& shape, float w, float h) {
        const auto corners = Corners::cut(0, 0, 9, 0);
        // Six faint layers lie over each other, grown by 9 down to 1.5. Next to the border all six
        // overlap and at the rim only one remains, so the glow fades outwards. Their corners grow
        // with them, which keeps the glow round.
        for (int ring = 6; ring > 0 && shine > 0; --ring)
          shape.noOutline()
              .fill(line, shine * 0.05f)
              .rect(Rect{0, 0, w, h}.grown(float(ring) * 1.5f), Corners::round(float(ring) * 1.5f + 4));
        shape.outline(width, line)
            .fillDown({0x03060B, opacity}, {0x0B1420, opacity})
            .rect({0, 0, w, h}, corners);
        // A shadow below the upper edge makes the field look sunken. It starts inside the outline,
        // by the width of the line.
        shape.noOutline().fillDown({0, 0.4f}, {0, 0}).rect({width, width, w - 2 * width, 7});
        // A bar down the left side and an exclamation mark at the right. The sign is measured from
        // the top right corner, so it stays by the first line when the box is taller.
        if (wrong)
          shape.fill(line)
              .rect({0, 0, 5, h})
              .polygon({{w - 22, 8}, {w - 14, 8}, {w - 16, 24}, {w - 20, 24}})
              .circle({w - 18, 31}, 3);
      },
      Point{60, kField});
}

}  // namespace

std::shared_ptr<ToggleButton> checkBox(std::string_view label, Rgb accent) {
  auto made = make<ToggleButton>(label);
  markToggle(*made, false, accent);
  return made;
}

// Only the mark differs from a check box. Until it is added to a ToggleGroup it turns on and off
// by itself and deselects no other.
std::shared_ptr<ToggleButton> radioButton(std::string_view label, Rgb accent) {
  auto made = make<ToggleButton>(label);
  markToggle(*made, true, accent);
  return made;
}

std::shared_ptr<ToggleSwitch> toggleSwitch(std::string_view on, std::string_view off, Rgb accent) {
  auto made = make<ToggleSwitch>();
  // The signs stand in for words only when both are missing; with a single word given, neither
  // sign is drawn and the wider track is used.
  const bool signs = on.empty() && off.empty();
  const auto track = [=](bool which) {
    return make<Skin>(
        [=](Shape& shape, float width, float height) {
          const Rgb line = which ? mixed(accent, kWhite, 0.25f) : kLine;
          const Tone top{which ? mixed(accent, 0, 0.5f) : 0x05090F},
              bottom{which ? mixed(accent, 0, 0.15f) : kPanel};
          shape.outline(1.5f, line)
              .fillDown(top, bottom)
              .rect({0, 0, width, height}, Corners::cut(0, 0, 11, 0));
          // On a track 96 wide the line stands at 25 and the ring at 71, so the states differ in
          // both the sign and its place.
          if (signs && which)
            shape.noOutline().fill(kText).rect({width * 0.26f, height * 0.3f, 3.5f, height * 0.4f});
          if (signs && !which)
            shape.outline(3, kQuiet).noFill().circle({width * 0.74f, height / 2}, height * 0.2f);
        },
        Point{signs ? 96.f : 110.f, 44});
  };
  made->setTracks(track(true), track(false));
  const auto thumb = shaped(44, 38, [](Shape& shape, float width, float height) {
    shape.outline(1.5f, mixed(kLine, kWhite, 0.5f))
        .fillDown({mixed(kRaised, kWhite, 0.35f)}, {kRaised})
        .rect({0, 0, width, height}, Corners::cut(0, 0, 9, 0));
    shape.noOutline().fill(kWhite, 0.5f);
    for (const float x : {-6.f, 0.f, 6.f}) shape.rect({width / 2 + x - 1, height * 0.3f, 2, height * 0.4f});
  });
  // The thumb is 38 high, and 3 above and below it make up the 44 of the track.
  made->setThumb(thumb, 3);
  made->setLabels(on, off);
  made->setLabelStyles(heading(17, 0x04121C), heading(17, kQuiet));
  return made;
}

std::shared_ptr<TabBar> tabs(const std::vector<std::string>& labels, Rgb accent) {
  auto made = make<TabBar>([accent](TabBar::Place place) {
    // A tab that stands alone counts as both first and last, so it gets both cut corners.
    const bool first = place == TabBar::Place::first || place == TabBar::Place::only;
    const bool last = place == TabBar::Place::last || place == TabBar::Place::only;
    const Corners corners = Corners::cut(first ? 12 : 0, 0, last ? 12 : 0, 0);
    const auto skin = [=](Press state, bool selected) {
      return make<Skin>(
          [=](Shape& shape, float width, float height) {
            const Rgb base = selected                ? mixed(kPanel, accent, 0.4f)
                             : state == Press::hover ? kRaised
                                                     : kPanel;
            // Pressing darkens the top by 0.35. On an unselected tab that is more than the 0.25 at
            // the bottom, so the light seems to come from below.
            const float down = state == Press::down ? 0.35f : 0;
            shape.outline(selected ? 1.5f : 1, selected ? mixed(accent, 0, 0.25f) : kRaised)
                .fillDown({mixed(base, 0, down)}, {mixed(base, 0, selected ? 0.45f : 0.25f)})
                .rect({0, 0, width, height}, corners);
            // On the first tab the bar begins at 12, to keep off the cut corner: 72 wide, it runs
            // from 12 to 72.
            if (selected)
              shape.noOutline().fill(accent).rect({first ? 12.f : 0.f, 0, width - (first ? 12 : 0), 4});
          },
          Point{72, kTab});
    };
    auto tab = make<ToggleButton>();
    for (const Press state : {Press::up, Press::hover, Press::down}) {
      tab->setSkin(state, skin(state, false));
      // A selected tab has no separate skin for hover, because the drawing above would give the
      // same picture as for up.
      if (state != Press::hover) tab->setSkin(state, skin(state, true), true);
    }
    tab->setLabelStyle(heading(19, kQuiet, Align::centre));
    tab->setLabelColor(Press::hover, kText);
    tab->setLabelColor(Press::up, kWhite, true);
    tab->setLabelColor(Press::disabled, kDisabled);
    tab->setPadding({12, 2, 12, 0});
    tab->setPressedScale(1);
    return tab;
  });
  made->setTabs(labels);
  return made;
}

std::shared_ptr<Picker> picker(std::vector<std::string> items, Rgb accent) {
  Picker::Skins skins;
  // Rows and panel are passed as functions, so that the picker can make as many as it needs, each
  // row with its own text and mark.
  skins.row = [accent] { return make<ChoiceRow>(accent); };
  skins.panel = [] {
    return make<Skin>([](Shape& shape, float width, float height) {
      const auto corners = Corners::cut(0, 0, 12, 0);
      // The shadow is moved down by 8 and grown by up to 24, so it shows 16 above the panel but 32
      // below it. The layers overlap, which makes it darkest near the panel.
      for (int ring = 6; ring > 0; --ring)
        shape.noOutline().fill(0, 0.07f).rect(Rect{0, 8, width, height}.grown(float(ring) * 4), corners);
      shape.outline(1.5f, kLine).fillDown({kPanel}, {kPanelLow}).rect({0, 0, width, height}, corners);
    });
  };
  auto made = make<Picker>(std::move(skins));
  // Comes before the label, padding and scale calls, so that these have the last word over the
  // general button look.
  dress(*made, Role::plain);
  made->setLabelStyle(text());
  made->setLabelColor(Press::disabled, kDisabled);
  made->setContentAlign(Align::left);
  // The 46 at the right keep the text off the arrow: 20 for the sign, 16 for its distance and 10
  // to spare.
  made->setPadding({16, 0, 46, 0});
  made->setPressedScale(1);
  made->setArrow(icon(Icon::down, 20, mixed(accent, kWhite, 0.2f)), 16);
  // The items go in before the selection, since index 0 refers to them.
  made->setItems(std::move(items));
  made->select(0);
  return made;
}

std::shared_ptr<Stepper> stepper(double least, double most, double step, bool writable) {
  auto made = make<Stepper>();
  made->setButtons(button(Icon::minus), button(Icon::plus));
  InputOptions options;
  options.kind = TextKind::number;
  options.most = 12;
  const auto field = textBox(std::move(options));
  // From here on the general look that textBox() gave the field is replaced: centred bold digits,
  // narrow paddings, and a height of 52 to match the default size of the two square buttons.
  TextStyle style = text(22, kText, Align::centre);
  style.bold = true;
  field->setStyle(style);
  field->setPadding({8, 0, 8, 0});
  field->setSize(96, 52);
  made->setField(field, writable);
  made->setRange(least, most, step);
  return made;
}

std::shared_ptr<Slider> slider(double least, double most, double step, Rgb accent) {
  auto made = make<Slider>();
  // Track and fill share this drawing and differ only in their colours, so their outlines match
  // where one covers the other.
  const auto trough = [](Tone top, Tone bottom, Rgb line) {
    return make<Skin>(
        [=](Shape& shape, float width, float height) {
          shape.outline(1, line).fillDown(top, bottom).rect({0, 0, width, height}, Corners::round(3));
        },
        Point{180, 10});
  };
  made->setTrack(trough({0x03060B}, {0x0B1420}, kLine));
  made->setFill(
      trough({mixed(accent, kWhite, 0.25f)}, {mixed(accent, 0, 0.25f)}, mixed(accent, kWhite, 0.3f)));
  // Capturing by reference is right here only because shaped() draws at once; the Skins above need
  // copies.
  made->setThumb(shaped(30, 38, [&](Shape& shape, float width, float height) {
    shape.outline(1.5f, mixed(accent, kWhite, 0.5f))
        .fillDown({mixed(kRaised, kWhite, 0.35f)}, {kRaised})
        .rect({0, 0, width, height}, Corners::cut(0, 0, 9, 0));
    shape.noOutline().fill(accent).rect({width / 2 - 1.5f, height * 0.25f, 3, height * 0.5f});
  }));
  made->setRange(least, most, step);
  return made;
}

std::shared_ptr<ProgressBar> progressBar(Rgb color, float height) {
  auto made = make<ProgressBar>();
  // The cut corner follows the height: 16 gives 6.4.
  const float cut = height * 0.4f;
  made->setBackground(make<Skin>(
      [=](Shape& shape, float w, float h) {
        shape.outline(1, kLine).fill(0x020408, 0.85f).rect({0, 0, w, h}, Corners::cut(0, 0, cut, 0));
      },
      Point{120, height}));
  const auto fill = [=](float alpha) {
    return make<Skin>([=](Shape& shape, float w, float h) {
      // A fill that has barely begun is narrower than the cut, so the cut is held to the width: at
      // w = 2 it is 2 instead of 6.4.
      shape.fillDown({mixed(color, kWhite, 0.4f), alpha}, {mixed(color, 0, 0.2f), alpha})
          .rect({0, 0, w, h}, Corners::cut(0, 0, std::min(cut, w), 0));
    });
  };
  // The planned part is the same picture at about a third of the opacity, so it reads as a paler
  // stretch of the same bar.
  made->setPlannedFill(fill(0.35f));
  made->setFill(fill(1), true);
  made->setInset(2);
  return made;
}

std::shared_ptr<TextBox> textBox(std::string_view prompt) {
  InputOptions options;
  options.prompt = prompt;
  return textBox(std::move(options));
}

std::shared_ptr<TextBox> textBox(InputOptions options) {
  // Read before `options` is moved into the box, and needed afterwards to choose the padding.
  const bool lines = options.lines;
  auto made = make<TextBox>(std::move(options));
  // The looks differ in more than colour: the line is 1.2 wide at rest, 2.4 with a full glow in
  // focus, and 2 with a weaker glow and the error marks when wrong. Disabled is fainter.
  made->setSkin(TextBox::Look::plain, fieldSkin(kLine, 1.2f, 0, 0.9f, false));
  made->setSkin(TextBox::Look::focused, fieldSkin(kAccent, 2.4f, 1, 1, false));
  made->setSkin(TextBox::Look::disabled, fieldSkin(kRaised, 1, 0, 0.4f, false));
  made->setSkin(TextBox::Look::wrong, fieldSkin(kDanger, 2, 0.6f, 1, true));
  made->setStyle(text());
  made->setPadding(lines ? Edges(14, 11, 14, 11) : Edges(14, 0, 14, 0));
  return made;
}

void dress(ScrollBar& bar) {
  bar.setTrack(make<Skin>([](Shape& shape, float width, float height) {
    // Half the shorter side rounds the ends fully whether the bar stands or lies: 8 by 200 gives a
    // radius of 4.
    shape.fill(0x020408, 0.45f).rect({0, 0, width, height}, Corners::round(std::min(width, height) / 2));
  }));
  bar.setThumb(make<Skin>([](Shape& shape, float width, float height) {
    shape.outline(1, 0x05080E, 0.6f)
        .fill(mixed(kLine, kWhite, 0.35f))
        .rect({0, 0, width, height}, Corners::round(std::min(width, height) / 2));
  }));
}

void dress(ListRow& row, Rgb accent) {
  row.setLimits({0, fingerMargin({}).y * 2}, {});
  const auto skin = [=](Press state, bool selected) {
    return make<Skin>([=](Shape& shape, float width, float height) {
      // Low rows get a smaller cut: 48 high gives the full 10, 20 high gives 5.
      const Corners corners = Corners::cut(0, 0, std::min(10.f, height / 4), 0);
      const Rgb base =
          state == Press::up ? kPanel : mixed(kPanel, kRaised, state == Press::hover ? 0.7f : 0.3f);
      const Rgb top = selected ? mixed(base, accent, 0.26f) : base, bottom = mixed(top, 0, 0.35f);
      shape.outline(selected ? 2 : 1, selected             ? accent
                                      : state == Press::up ? kRaised
                                                           : kLine)
          .fillDown({state == Press::down ? bottom : top, 0.95f},
                    {state == Press::down ? top : bottom, 0.95f})
          .rect({0, 0, width, height}, corners);
      // The bar at the left edge tells a selected row apart without its colour.
      if (selected) shape.noOutline().fill(accent).rect({0, 0, 6, height});
    });
  };
  for (const Press state : {Press::up, Press::hover, Press::down})
    for (const bool selected : {false, true}) row.setSkin(state, skin(state, selected), selected);
}

}  // namespace quennary::theme
