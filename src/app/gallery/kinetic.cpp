/*
 * Shows the game's own scrolling, rewards and turning controls outside the game. GameLoops::run()
 * comes first, since these controls move with the loops in Global, which it provides for as long
 * as the page is there. The list and the map each get their content, the visible part and the
 * bounds of the whole. The rotators are driven by the engine's motion instead.
 */
#include <fmt/format.h>

#include "app/gallery/cards.h"
#include "app/gallery/game_loops.h"
#include "app/gallery/samples.h"
#include "controls/theme.h"
#include "game/assets/pictures/small_displays.h"
#include "game/windows/toolkit/kinetic_area_gpu.h"
#include "game/windows/toolkit/kinetic_scroll_area.h"
#include "game/windows/toolkit/rotators.h"
#include "game/windows/toolkit/star_bursts.h"

namespace quennary {
namespace {

std::shared_ptr<Container> rows(float width, int count) {
  const auto all = make<Container>();
  for (int i = 0; i < count; ++i) {
    const auto row = all->add(make<Shape>());
    row->outline(1, theme::kRaised)
        .fillDown({theme::kPanel}, {theme::kPanelLow})
        .rect({0, 0, width, 54}, Corners::cut(0, 0, 9, 0));
    // Rows are 54 high and stand 60 apart. The list's bounds below count with the same 60: 40 rows
    // make 2400.
    row->y = float(i) * 60;
    all->add(theme::label(fmt::format("Member {}", i + 1)))->moveTo(16, row->y + 15);
  }
  return all;
}

}  // namespace

void showKinetic(PageContext& context) {
  GameLoops::run(context);
  Cards cards(context, "Kinetic", "What the game's own windows move and turn.", 2, 2);
  const float wide = cards.width, high = cards.height;

  Container& first = cards.next("A list made of a container", "KineticScrollListGpu(rows, view, bounds)");
  const auto members = rows(wide, 40);
  const auto list = first.add(
      make<KineticScrollListGpu>(members, Rect{0, 0, wide, high}, Rect{0, 0, wide, 40 * 60}, false));
  list->resize(0, 0, int(wide), int(high));
  const auto state = first.add(theme::label("", theme::text(18, theme::kGold)));
  state->moveTo(wide - 130, -42);
  // The listener may report the same state many times, so the text is set only when it changes.
  // The -2 is none of the states named below, so the first report gets through.
  list->onMoveListener([state = state.get(), shown = -2](int now, int) mutable {
    if (std::exchange(shown, now) == now) return;
    state->setText(now == -1  ? "at the start"
                   : now == 1 ? "at the end"
                   : now == 2 ? "all of it"
                              : "in between");
  });

  Container& second = cards.next("A map between two fingers", "KineticScrollAreaGpu(map, view, bounds)");
  const auto map = make<Container>();
  const auto sky = map->add(make<Image>(samples::stars(256)));
  sky->setTiles();
  sky->setSize(1024, 768);
  const auto window = second.add(make<Container>());
  // Cuts off the map at the card's edge, and the sign too, since both are children of this window.
  window->setMask(Rect{0, 0, wide, high});
  window->add(make<KineticScrollAreaGpu>(map, Rect{0, 0, wide, high}, Rect{0, 0, 1024, 768}, 0.5f, 2.f));
  // The sign follows its place on the map, but doesn't grow with it.
  const auto place = map->add(make<Container>());
  place->moveTo(200, 120);
  // Put into the window and not into the map, whose scale would reach it there; the empty
  // container on the map only marks the place.
  const auto sign = window->add(make<ClassicOverlay>(place));
  sign->add(make<BoxShape>(76.f, 26.f, 3.f, theme::kPanel, theme::kAccent))->setOpacity(0.6f);
  sign->add(theme::label("Narobi", theme::text(18)))->moveTo(10, 2);

  Container& third = cards.next("Rewards", "burst->explosion(x, y, 10, 0, 9)");
  const auto burst = third.add(make<StarBurst2Gpu>());
  const auto fountain = third.add(make<StarBurstGpu>());
  const auto button = third.add(theme::button("Celebrate", theme::Role::costly));
  button->moveTo((wide - 140) / 2, high / 2 - 26);
  button->name = "celebrate";
  button->onTriggered(context.scope, [=] {
    // Six bursts from 0.2 to 0.8 of the width, the same stretch that the fountain's line covers.
    for (int i = 0; i < 6; ++i)
      burst->explosion(wide * (0.2f + 0.12f * float(i)), high / 2, 14, 0, 6, i * 120);
    fountain->spawnLine(8, wide * 0.2f, wide * 0.6f, high * 0.7f);
  });

  Container& fourth = cards.next("Turning", "DisplayRotator(degrees a second, object)");
  // The sign gives the direction and also picks radius and colour, so the two rings lie inside
  // each other and turn against one another.
  for (const float turn : {60.f, -35.f}) {
    const auto ring = fourth.add(make<Shape>());
    ring->moveTo(wide / 2, high / 2);
    const float radius = high * (turn > 0 ? 0.36f : 0.27f);
    // 1.047 is about a sixth of a full turn; arcs of 0.7 leave gaps of about 0.35 between them,
    // which make the turning visible.
    for (int i = 0; i < 6; ++i)
      ring->outline(6, turn > 0 ? theme::kAccent : theme::kFaction2)
          .arc({}, radius, float(i) * 1.047f, float(i) * 1.047f + 0.7f);
    const auto rotator = std::make_shared<DisplayRotator>(turn, ring);
    context.engine.motion.add(rotator);
    // Does nothing when called: its capture keeps the rotator alive for as long as the handler
    // exists.
    ring->on(context.scope, "removed", [rotator](Event&) {});
  }
}

}  // namespace quennary
