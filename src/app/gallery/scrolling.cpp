/*
 * Puts four ScrollBoxes on cards, each as large as its card: a long text, a star map that can be
 * moved both ways and zoomed, the same text with fixed bars, and a row of six pages. The contents
 * are built first at a size of their own, without knowing of the box, and setContent() then hands
 * them over. Ways, bars, paging and zoom are set on the box alone.
 */
#include "app/gallery/cards.h"

#include <fmt/format.h>

#include "app/gallery/samples.h"
#include "base/random.h"
#include "controls/layout_group.h"
#include "controls/scroll_box.h"
#include "controls/theme.h"

namespace quennary {
namespace {

/// A piece of the galaxy to look around in.
DisplayObjectPtr starMap(Renderer& renderer) {
  const auto map = make<Container>();
  const auto sky = map->add(make<Image>(samples::stars(256)));
  // The tile of 256 repeats over 1600 by 1200, a little more than six times across; its edges are
  // made to meet without a seam.
  sky->setTiles();
  sky->setSize(1600, 1200);
  // The fixed seed gives the same map at each visit. Sectors keep 60 away from the borders, which
  // leaves room for their circles.
  Random random(7);
  const auto lines = map->add(make<Shape>());
  std::vector<Point> sectors;
  for (int i = 0; i < 40; ++i) {
    const Point at{float(random.real(60, 1540)), float(random.real(60, 1140))};
    // Compares only with the sectors made before, so each link is drawn once and no sector is
    // linked to itself.
    for (const Point& other : sectors)
      if ((other - at).length() < 230) lines->outline(2, theme::kLine, 0.6f).line(at, other);
    sectors.push_back(at);
  }
  // A second round, so that the filled circles come after all links and cover their ends.
  for (size_t i = 0; i < sectors.size(); ++i) {
    const Rgb color = i % 3 == 0 ? theme::kFaction1 : i % 3 == 1 ? theme::kFaction2 : theme::kQuiet;
    lines->outline(3, color).fill(theme::kPanel).circle(sectors[i], 13);
    // The letter goes round every seven sectors while the number runs on: A-1, B-2, up to G-7,
    // then A-8. Without the cast to char the sum would be printed as a number.
    map->add(theme::label(fmt::format("{}-{}", char('A' + i % 7), i + 1), theme::text(18, theme::kQuiet)))
        ->moveTo(sectors[i].x + 18, sectors[i].y - 11);
  }
  const auto ship = map->add(make<Image>(samples::ship(renderer, theme::kFaction2)));
  ship->moveTo(sectors[3].x, sectors[3].y);
  return map;
}

// Builds a new group at each call, because two boxes show this text and a display object can stand
// in only one place.
std::shared_ptr<LayoutGroup> longText() {
  const auto all = make<LayoutGroup>(column(14, {4, 4, 16, 20}));
  const char* parts[] = {
      "Pull the text with a finger or the mouse and throw it. It slides on, springs back from its ends, and "
      "stops "
      "when it is touched.",
      "The wheel moves it softly; so do the arrow keys, page up and down, home and end, once it has the "
      "focus.",
      "A press on a button inside still counts as a press. As soon as it turns into a pull, the button lets "
      "go.",
      "The ends fade while there is more to see behind them."};
  for (int round = 0; round < 3; ++round) {
    // The full width part makes the paragraphs follow the width of the group, so they break their
    // lines to suit it.
    for (const char* part : parts) all->add(theme::label(part), {.widthPart = 1});
    const auto button = all->add(theme::button("Press or pull"));
    // Only the first of the three buttons is named, which keeps "press" unique within one text.
    button->name = round == 0 ? "press" : "";
  }
  return all;
}

}  // namespace

void showScrolling(PageContext& context) {
  Cards cards(context, "Scrolling", "A window onto something larger, for finger, mouse, wheel and keys.", 2,
              2);
  const auto box = [&](Container& card, ScrollBox::Ways ways) {
    const auto made = card.add(make<ScrollBox>(ways));
    made->setSize(cards.width, cards.height);
    return made;
  };

  const auto text = box(cards.next("Downwards", "box->setContent(group)"), ScrollBox::Ways::down);
  text->name = "text";
  text->setContent(longText());
  // The fade takes the color of the card's ground; with another one the ends would show as bars.
  text->setShade(Cards::kGround, 1);

  const auto map = box(cards.next("All ways, with zoom", "box->setZoom(0.4, 3)"), ScrollBox::Ways::both);
  map->name = "map";
  map->setContent(starMap(context.engine.renderer));
  // At the smallest zoom the map still measures 640 by 480, at the largest 4800 by 3600.
  map->setZoom(0.4f, 3);
  map->scrollTo({400, 300});

  const auto fixed = box(cards.next("Fixed bars", "box->setBars(Bars::fixed)"), ScrollBox::Ways::down);
  fixed->name = "fixed";
  fixed->setBars(ScrollBox::Bars::fixed);
  fixed->setContent(longText());
  fixed->setShade(Cards::kGround, 1);

  Container& paged = cards.next("Pages", "box->setPaging(true)");
  // Pages lie side by side, so this box moves across only.
  const auto pages = box(paged, ScrollBox::Ways::across);
  pages->name = "pages";
  pages->setBars(ScrollBox::Bars::none);
  pages->setPaging(true);
  const auto line = make<LayoutGroup>(row());
  for (int i = 0; i < 6; ++i) {
    const auto page = line->add(make<LayoutGroup>());
    // Each page is exactly as large as the box, so one page fills the view when paging comes to
    // rest. If the box changes its size, the pages have to follow.
    page->setSize(cards.width, cards.height);
    page->add(theme::label(fmt::format("{}", i + 1), theme::heading(64, theme::kAccent)),
              {.across = 0, .down = -14});
    page->add(theme::label("swipe, wheel or arrow keys", theme::text(18, theme::kQuiet)),
              {.across = 0, .down = 40});
  }
  pages->setContent(line);
}

}  // namespace quennary
