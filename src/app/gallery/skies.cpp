/*
 * Shows the game's skies behind a row of tabs. Choosing a tab works out a SkyPlan, loads its files
 * and then builds the layers, while a frame handler moves the camera at the current pace. The
 * handlers share one Sky, which keeps the camera, the layers and the pace together.
 */
#include "app/gallery/content.h"
#include "controls/tab_bar.h"
#include "controls/theme.h"
#include "game/space/sky/layers_set.h"
#include "game/space/world/camera.h"
#include "game/space/world/sector.h"

namespace quennary {
namespace {

constexpr float kSkiesMargin = 24;

/// A sky of the game, seen from a camera that drifts along until somebody drags it.
struct Sky {
  explicit Sky(Engine& engine, Container& area) : camera(engine, make<Container>()), layer(area) {
    camera.setPosition({2500, 2500});
  }
  // Stands before layers, which are built on it, so it is destroyed after them.
  Camera camera;
  Container& layer;
  std::unique_ptr<LayersSet> layers;
  Point pace{1.5f, 0.6f};
  Scope loading;
};

void buildSkies(PageContext context, GalleryContent& content) {
  // The position counts as well as the data: choose() gives index 5 a 3 where the others get 1,
  // the only difference between the two raids.
  const std::pair<const char*, Value> kinds[] = {
      {"Home", Value::object({{"name", "2_3_3_3"}})},
      {"General", Value::object({{"name", "2_20_3_3"}})},
      {"Pirates", Value::object({{"strategy", "pirate#"}})},
      {"Contested", Value::object({{"pvp_allowed", 1}})},
      {"Raid", Value::object({{"strategy", "instance#"}})},
      {"Raid 3", Value::object({{"strategy", "instance#"}})},
  };
  std::vector<std::string> names;
  for (const auto& [name, data] : kinds) names.push_back(name);

  // Skies fill the screen, wherever this page stands on it.
  const auto space = context.area.add(make<Container>());
  space->setMatrix(context.area.matrixTo(nullptr).inverse());
  const auto sky = std::make_shared<Sky>(context.engine, *space);
  const auto tabs = context.area.add(theme::tabs(names));
  tabs->moveTo(kSkiesMargin, 16);

  const auto choose = [&engine = context.engine, &assets = content.assets().assets, sky,
                       kinds = std::vector(std::begin(kinds), std::end(kinds))](size_t index) {
    const SkyPlan plan = SkyPlan::of(Sector(kinds[index].second), index == 5 ? 3 : 1);
    // Drops a load still under way, so a sky chosen earlier cannot arrive late and replace this
    // one.
    sky->loading.reset();
    assets.loadAssets(sky->loading, plan.files, [&engine, sky = sky.get(), plan] {
      // Frees the old layers first; the assignment alone would build the new ones while the old
      // still existed.
      sky->layers = nullptr;
      sky->layers = std::make_unique<LayersSet>(engine, sky->camera, plan, sky->layer, 7, 60);
    });
  };
  tabs->on(context.scope, "changed", [choose, tabs = tabs.get()](Event&) { choose(tabs->selected()); });
  choose(0);

  const auto hand = context.area.add(make<Quad>(context.width, context.height, 0, 0.f));
  // Added again to lie above the invisible quad, which would otherwise take their touches.
  context.area.add(tabs);
  hand->name = "space";
  hand->onTouch(context.scope, [sky](TouchEvent& event) {
    const Touch& touch = event.changed;
    // The camera moves against the finger, and the last step stays as the pace after release.
    if (touch.phase == Touch::Phase::moved) sky->pace = touch.previous - touch.place;
  });
  context.area.onFrame(context.scope, [sky](double) {
    const Point at = sky->camera.position();
    // The product is positive only outside 0 to the sector's width, and the pace then turns back
    // inwards.
    if (at.x * (at.x - Sector::SECTOR_WIDTH) > 0) sky->pace.x = at.x > 0 ? -1.5f : 1.5f;
    if (at.y * (at.y - Sector::SECTOR_HEIGHT) > 0) sky->pace.y = at.y > 0 ? -0.6f : 0.6f;
    sky->camera.move(sky->pace.x, sky->pace.y);
    if (sky->layers) sky->layers->update();
    sky->camera.update();
  });
}

}  // namespace

void showSkies(PageContext& context) { context.content->open(context, buildSkies); }

}  // namespace quennary
