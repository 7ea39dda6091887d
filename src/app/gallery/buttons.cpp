/*
 * Builds the gallery page for buttons: rows of them in their roles, colours and sizes, then a
 * themed window beside a tile that can be pressed. Everything hangs in one column, in the order in
 * which it is added. The first row and the tile report presses by writing to one shared text
 * field, `heard`, which their handlers hold by shared pointer; the other buttons are only there to
 * be looked at.
 */
#include "app/gallery/gallery.h"
#include "controls/theme.h"
#include "controls/tile.h"

namespace quennary {
namespace {

/// Pressed as a whole, with a button of its own that isn't.
std::shared_ptr<Tile> packTile(Scope& scope, const std::shared_ptr<TextField>& heard) {
  const auto tile = make<Tile>();
  tile->name = "pack";
  tile->setSize(250, 220);
  tile->setPressedScale(0.98f);
  // Hover and down get the same skin, a raised panel with a gold line of 2. What tells a press
  // apart is the scale set above, which takes the width from 250 to 245.
  for (const Press state : {Press::up, Press::hover, Press::down})
    tile->setSkin(state, make<Skin>([=](Shape& shape, float width, float height) {
                    // The skin draws for whatever size it is given, so nothing here repeats the
                    // tile's 250 by 220. `state` is captured by value, as the loop variable is
                    // gone when the drawing happens.
                    const Rgb base = state == Press::up ? theme::kPanel : theme::kRaised;
                    shape
                        .outline(state == Press::up ? 1 : 2, state == Press::up ? theme::kLine : theme::kGold)
                        .fillDown({base}, {theme::kPanelLow})
                        .rect({0, 0, width, height}, Corners::cut(14, 0, 14, 0));
                  }));
  const auto words = tile->add(make<LayoutGroup>(column(6, {}, Align::centre)), {.across = 0, .down = 10});
  words->add(icon(Icon::star, 56, theme::kGold));
  words->add(theme::label("Pilot's crate", theme::heading(22)));
  words->add(theme::price("250", theme::kGold));
  const auto info = tile->add(theme::button(Icon::search, theme::Role::plain, 40), {.top = 10, .right = 10});
  info->onTriggered(scope, [heard] { heard->setText("What is in it?"); });
  tile->onTriggered(scope, [heard] { heard->setText("The crate was pressed."); });
  return tile;
}

}  // namespace

void showButtons(PageContext& context) {
  const auto all = context.area.add(make<LayoutGroup>(column(22, {40, 30, 40, 30})));
  // Made before the buttons, because their handlers capture it, but added only after the three
  // rows, which puts it below them.
  const auto heard = make<TextField>(500.f, 30.f, "Press one.", theme::text(20, theme::kQuiet));
  const struct {
    const char* label;
    theme::Role role;
  } kinds[] = {{"Launch", theme::Role::main},
               {"Details", theme::Role::plain},
               {"Upgrade", theme::Role::costly},
               {"Sell", theme::Role::danger}};

  const auto line = all->add(make<LayoutGroup>(row(16)));
  for (const auto& [label, role] : kinds) {
    const auto button = line->add(theme::button(label, role));
    button->name = label;
    // The capture makes a std::string of the label, since a plain char pointer could not be joined
    // to the text with a plus.
    button->onTriggered(context.scope,
                        [heard, label = std::string(label)] { heard->setText(label + " was pressed."); });
  }
  const auto off = line->add(theme::button("Locked"));
  off->setEnabled(false);

  const auto factions = all->add(make<LayoutGroup>(row(16)));
  factions->add(theme::button("Launch", theme::Role::main, theme::kFaction1));
  factions->add(theme::button("Вылет", theme::Role::main, theme::kFaction2));
  // A long word in a fixed width, to show how a button copes with a label that is wider than
  // usual.
  const auto narrow = factions->add(theme::button("Ausrüstungsverwaltung"));
  narrow->setSize(220, 0);
  const auto signs = all->add(make<LayoutGroup>(row(16, {}, Vertical::middle)));
  const auto upgrade = signs->add(theme::button("Upgrade", theme::Role::costly));
  upgrade->setDetail(theme::price("1,250"));
  upgrade->setSize(0, 62);
  const auto repair = signs->add(theme::button("Repair"));
  repair->setIcon(icon(Icon::gear, 22, theme::kAccent), 10);
  for (const Icon which : {Icon::left, Icon::right, Icon::search, Icon::lock, Icon::star})
    signs->add(theme::button(which));
  all->add(heard);

  // Gives two handles: what belongs inside is added to `content`, while `window` is what goes on
  // the page.
  const auto parts = theme::window("Hangar", column(14), theme::kFaction2);
  parts.content->add(make<TextField>(
      380.f, 0.f,
      "A window takes the size its content needs. Its title, panel and buttons come from one theme.",
      theme::text()));
  parts.content->add(theme::button("Continue", theme::Role::main, theme::kFaction2));
  const auto below = all->add(make<LayoutGroup>(row(24)));
  below->add(parts.window);
  below->add(packTile(context.scope, heard));
}

}  // namespace quennary
