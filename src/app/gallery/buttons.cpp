#include "app/gallery/gallery.h"
#include "controls/theme.h"

namespace quennary {

void showButtons(GalleryRoom& room) {
  const auto all = room.area.add(make<LayoutGroup>(column(22, {40, 30, 40, 30})));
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
    button->onTriggered(room.scope,
                        [heard, label = std::string(label)] { heard->setText(label + " was pressed."); });
  }
  const auto off = line->add(theme::button("Locked"));
  off->setEnabled(false);

  const auto factions = all->add(make<LayoutGroup>(row(16)));
  factions->add(theme::button("Launch", theme::Role::main, theme::kFaction1));
  factions->add(theme::button("Вылет", theme::Role::main, theme::kFaction2));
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

  const auto parts = theme::window("Hangar", column(14), theme::kFaction2);
  parts.content->add(make<TextField>(
      380.f, 0.f,
      "A window takes the size its content needs. Its title, panel and buttons come from one theme.",
      theme::text()));
  parts.content->add(theme::button("Continue", theme::Role::main, theme::kFaction2));
  all->add(parts.window);
}

}  // namespace quennary
