/*
 * Lets the user walk through five places, each a screen that a Navigator makes when it is needed.
 * A button on a screen raises "go" with the id of its target; the page's listener keeps the
 * history and tells the navigator what to show. The navigator's `changed` signal then rewrites the
 * path at the top.
 */
#include "app/gallery/gallery.h"
#include "controls/navigator.h"
#include "controls/scroll_box.h"
#include "controls/theme.h"

namespace quennary {
namespace {

// `ways` holds the ids of other places. An id that no screen was added for gives a button that
// leads nowhere, since the listener ignores it.
struct Place {
  const char* id;
  const char* title;
  const char* text;
  Rgb color;
  std::vector<const char*> ways;
};

// Lives as long as the program, which lets the screen makers and button handlers keep bare
// references and pointers into it.
const Place kPlaces[] = {
    {"hall", "Station", "Where do you want to go?", theme::kAccent, {"hangar", "market", "bar"}},
    {"hangar", "Hangar", "Six ships, one of them ready.", theme::kFaction2, {"fitting"}},
    {"fitting", "Fitting", "Two slots are free.", theme::kGold, {"market"}},
    {"market", "Market", "Ore is cheap today.", theme::kFaction1, {"bar"}},
    {"bar", "Bar", "Nobody here but the robot.", 0xE0A2FF, {}},
};

/// A screen asks to go on with a notice of its own; it doesn't know who shows it.
class PlaceScreen final : public Screen {
 public:
  explicit PlaceScreen(const Place& place) : Screen(column(18, 30)) {
    name = place.id;
    setBackground(theme::panel(place.color));
    add(theme::label(place.title, theme::heading(34, place.color)));
    add(theme::label(place.text));
    // The target serves as the button's name and as the data of its notice. "back" isn't a place
    // but a word that the listener knows.
    const auto go = [this](const char* label, const char* to, theme::Role role) {
      const auto button = add(theme::button(label, role));
      button->name = to;
      button->setSize(240, 0);
      button->onTriggered(scope_, [this, to] { raise("go", to); });
    };
    for (const char* way : place.ways) go(way, way, theme::Role::main);
    // The view compares the letters; comparing the two pointers would not be reliable.
    if (std::string_view(place.id) != "hall") go("Back", "back", theme::Role::plain);
    state_ = add(theme::label("Coming", theme::text(18, theme::kQuiet)));
  }
  void arrived() override { state_->setText("Here. What takes long is filled in only now."); }
  void leaving() override { state_->setText("Leaving"); }

 private:
  std::shared_ptr<TextField> state_;
  // Ends the button handlers together with the screen. As the last member it is destroyed first,
  // while the label is still there.
  Scope scope_;
};

}  // namespace

void showScreens(PageContext& context) {
  const auto all = context.area.add(make<LayoutGroup>(column(14, {24, 16, 24, 24})));
  all->setSize(context.width, context.height);
  all->add(theme::label("Screens", theme::heading()));
  const auto way =
      all->add(theme::label("One navigator shows them, each made anew.", theme::text(18, theme::kQuiet)));
  const auto navigator = all->add(make<Navigator>(), {.widthPart = 1, .heightPart = 1});
  for (const Place& place : kPlaces)
    navigator->addScreen(place.id, [&place] { return make<PlaceScreen>(place); });

  // Holds the places passed through on the way, without the one now shown.
  const auto history = std::make_shared<std::vector<Name>>();
  // The navigator keeps this handler, so it gets a plain pointer; an owning one would make the
  // navigator hold itself.
  navigator->listen("go", [history, navigator = navigator.get()](Event& event) {
    const Name to = Name::known(event.data.view());
    if (to == "back" && !history->empty()) {
      const Name last = history->back();
      // Popped before show(), because the path is written from the history. From hall / hangar /
      // fitting, going back leaves only "hall" in it and the path reads "hall / hangar".
      history->pop_back();
      navigator->show(last, slideRight());
    } else if (navigator->has(to)) {
      // Has to come before show(), which changes the active id.
      history->push_back(navigator->activeId());
      navigator->show(to, slideLeft());
    }
  });
  navigator->changed.connect(context.scope, [way, history, navigator = navigator.get()] {
    std::string text;
    for (const Name name : *history) text += std::string(name.text()) + " / ";
    way->setText(text + std::string(navigator->activeId().text()));
  });
  // Comes last, when the screens and both handlers are in place for the first showing.
  navigator->show("hall");
}

}  // namespace quennary
