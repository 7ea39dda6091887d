/*
 * Builds the page of controls that choose among a few things, from check boxes to tabs.
 * showChoices() asks Cards for one card after another and fills it, mostly with a group whose
 * layout places the controls. Only the radio buttons have a handler here, and it is tied to
 * context.scope. slantedTabs() gives a TabBar tabs of its own look, through a function that makes
 * the button for a given place in the bar.
 */
#include "app/gallery/cards.h"
#include "controls/picker.h"
#include "controls/tab_bar.h"
#include "controls/theme.h"
#include "controls/toggle.h"
#include "controls/toggle_switch.h"

namespace quennary {
namespace {

/// Slanted tabs that overlap: each stands a little over the next one.
std::shared_ptr<TabBar> slantedTabs() {
  const auto tabs = make<TabBar>([](TabBar::Place place) {
    const auto tab = make<ToggleButton>();
    for (const bool selected : {false, true})
      tab->setSkin(Press::up,
                   make<Skin>(
                       [=](Shape& shape, float width, float height) {
                         // The top edge is drawn in by 22 at a slanted side while the bottom keeps
                         // the full width: a middle tab 120 wide runs from 22 to 98 at the top.
                         // The outer sides of the first and the last tab stay upright.
                         const float slant = 22;
                         const float left = place == TabBar::Place::first ? 0 : slant;
                         const float right = place == TabBar::Place::last ? 0 : slant;
                         const Rgb color = selected ? theme::kFaction2 : theme::kLine;
                         shape.outline(selected ? 2 : 1.2f, color)
                             .fillDown({theme::mixed(theme::kPanel, color, selected ? 0.5f : 0.2f)},
                                       {theme::mixed(theme::kPanelLow, color, 0.12f)})
                             .polygon({{left, 0}, {width - right, 0}, {width, height}, {0, height}});
                       },
                       Point{120, 46}),
                   selected);
    tab->setLabelStyle(theme::heading(18, theme::kQuiet, Align::centre));
    tab->setLabelColor(Press::up, kWhite, true);
    // More than the slant of 22, so that the label keeps clear of the sloping sides.
    tab->setPadding({28, 0, 28, 0});
    tab->setPressedScale(1);
    return tab;
  });
  // A negative gap pulls neighbours together: two tabs of 120 take 224 instead of 240.
  tabs->setGap(-16);
  tabs->setTabs({"Own", "Allies", "All"});
  return tabs;
}

}  // namespace

void showChoices(PageContext& context) {
  Cards cards(context, "Choices", "One or several of a few. Arrow keys go on within a group, tab leaves it.",
              2, 3);

  Container& boxes = cards.next("Check boxes", "theme::checkBox(label)");
  const auto checks = boxes.add(make<LayoutGroup>(column(2)));
  for (const char* label : {"Music", "Particles", "Screen shake"}) checks->add(theme::checkBox(label));
  // The cast isn't checked at run time, so the first child has to stay a check box.
  static_cast<ToggleButton&>(*checks->children()[0]).setSelected(true);
  const auto locked = checks->add(theme::checkBox("Ray tracing"));
  locked->setSelected(true);
  locked->setEnabled(false);
  checks->setLayout(tiles(2, {30, 6}, {}, Align::left));

  Container& radios = cards.next("Radio buttons", "ToggleGroup group; group.add(button)");
  const auto group = std::make_shared<ToggleGroup>();
  const auto column1 = radios.add(make<LayoutGroup>(tiles(2, {30, 6}, {}, Align::left)));
  for (const char* label : {"Fighter", "Miner", "Freighter", "Scout"})
    group->add(column1->add(theme::radioButton(label)));
  // Starts with the first button's text, since the handler below writes only when the group
  // reports a change.
  const auto chosen = radios.add(theme::label("Fighter", theme::text(18, theme::kQuiet)));
  chosen->moveTo(0, cards.height - 26);
  // The captured pointers keep the group and the label alive for as long as this handler exists.
  group->changed.connect(
      context.scope, [group, chosen](size_t index) { chosen->setText(group->buttons()[index]->label()); });

  Container& switches = cards.next("Switches", "theme::toggleSwitch()");
  const auto both = switches.add(make<LayoutGroup>(tiles(2, {36, 18}, {0, 8, 0, 0}, Align::left)));
  both->add(theme::toggleSwitch())->setOn(true);
  both->add(theme::toggleSwitch("On", "Off", theme::kFaction2));
  both->add(theme::toggleSwitch("Вкл", "Выкл", theme::kFaction1))->setOn(true);
  const auto off = both->add(theme::toggleSwitch());
  off->setEnabled(false);

  Container& pickers = cards.next("Pickers", "theme::picker(texts)");
  const auto row1 = pickers.add(make<LayoutGroup>(row(20, {0, 8, 0, 0})));
  const auto language =
      row1->add(theme::picker({"English", "Deutsch", "Русский", "Français", "Español", "Polski", "Português",
                               "Türkçe", "中文", "한국어", "日本語"}));
  language->name = "language";
  language->setSize(190, 0);
  const auto none = row1->add(theme::picker({"One"}));
  none->setEnabled(false);
  none->setSize(150, 0);

  Container& bars = cards.next("Tabs", "theme::tabs(labels)");
  const auto tabs = bars.add(theme::tabs({"Ships", "Weapons", "Devices"}));
  tabs->y = 8;
  // Never wider than the card: 500 gives 380, 300 gives 300.
  tabs->setSize(std::min(cards.width, 380.f), 0);
  // A child of the tab, so it moves along with it.
  const auto news = tabs->tab(1)->add(theme::badge("3"));
  news->moveTo(-8, -8);

  Container& slanted = cards.next("Tabs that overlap", "tabs->setGap(-16)");
  slanted.add(slantedTabs())->y = 8;
}

}  // namespace quennary
