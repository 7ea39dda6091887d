/*
 * Plays the game's effects between ships in a world without a server, one id after the other or
 * the same again. buildEffects() makes an EffectShow and the controls it reads, and from then on
 * the page's frames drive advance(). That moves the world, measures how long an effect lasts, and
 * after a short rest calls turn(), which selects an id and calls play().
 */
#include <fmt/format.h>

#include "app/gallery/content.h"
#include "app/gallery/offline_world.h"
#include "controls/layout_group.h"
#include "controls/picker.h"
#include "controls/tab_bar.h"
#include "controls/theme.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/effects/effect_console.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kPauseBetweenEffects = 0.4;
constexpr Point kBetweenShips{150, -30};

/// Plays one effect id again and again, or all of them in turn.
struct EffectShow {
  EffectShow(Engine& engine, Container& holder) : world(engine, holder) {
    for (const EffectRow& row : Global::features->rows<EffectRow>()) ids.push_back(row.id);
    Global::world->entered.connect(scope, [&camera = Global::world->camera] {
      camera.setPosition(camera.position() + kBetweenShips);
      camera.freeze();
    });
    // In the game the action's result lights the shield.
    Global::world->effects->context.impacted.connect(
        scope, [](const ActionEffect& effect, const IEffect& piece) {
          // An effect may have no target. The place of the hit is passed relative to it: a piece
          // at (110, 40) and a target at (100, 50) give (10, -10).
          Entity* const target = effect.target.get();
          if (target && (!effect.row.kind.empty() || Value(effect.row.id).number() == EffectId::impact))
            target->display().shieldImpact((piece.position - target->position).toPoint(), 0, kWhite);
        });
  }

  void play() {
    // Leaves rest as it is, so advance() tries again on the next frame until the world runs.
    if (!Global::world->isRunning()) return;
    Global::world->effects->clear();
    playing = true;
    age = rest = 0;
    ActionEffect* const effect = playSample(ids[choice->selected()]);
    if (!effect) return;
    // The tractor beam lasts until its chunk has arrived.
    if (Value(effect->row.id).number() == EffectId::tractorBeam)
      effect->engine.clock.after(effect->scope, 1s, [effect] { effect->flipTarget(); });
  }
  // Going back is a step of one less than the number of ids: with 5 of them, (3 + 4) % 5 is 2. A
  // step of 0 repeats the effect.
  void turn(size_t by) {
    choice->select((choice->selected() + by) % ids.size());
    play();
  }
  void advance(double seconds) {
    world.advance(seconds);
    (Global::world->effects->count() > 0 ? age : rest) += seconds;
    clock->setText(fmt::format("{:.2f} s", age));
    // Until something has been played the step is 0, so the show begins with the chosen id and not
    // the one after it.
    if (rest > kPauseBetweenEffects) turn(playing && order->selected() == 0 ? 1 : 0);
  }

  OfflineWorld world;
  std::vector<std::string> ids;
  Picker* choice = nullptr;
  TabBar* order = nullptr;
  TextField* clock = nullptr;
  double age = 0, rest = 0;  // seconds
  bool playing = false;
  // Declared last and so destroyed first: the handlers are gone before the world they use.
  Scope scope;
};

void buildEffects(PageContext context, GalleryContent&) {
  // Space fills the screen, wherever this page stands on it.
  const auto space = context.area.add(make<Container>());
  // Undoes the area's own place and scale: with the area at x = 190, space is moved by -190.
  space->setMatrix(context.area.matrixTo(nullptr).inverse());
  const auto show = std::make_shared<EffectShow>(context.engine, *space);

  const auto bar = context.area.add(make<LayoutGroup>(row(10)));
  bar->moveTo(24, 16);
  const auto addTurn = [&](const char* label, size_t by) {
    const auto button = bar->add(theme::button(label));
    button->name = label;
    button->onTriggered(context.scope, [show = show.get(), by] { show->turn(by); });
  };
  addTurn("Back", show->ids.size() - 1);
  show->choice = bar->add(theme::picker(show->ids)).get();
  show->choice->name = "effect";
  show->choice->setSize(230, 52);
  show->choice->select(0);
  show->choice->onChanged(context.scope, [show = show.get()] { show->play(); });
  addTurn("Next", 1);
  show->order = bar->add(theme::tabs({"In turn", "Repeat"})).get();
  show->clock = context.area.add(theme::label("", theme::text(), 90)).get();
  show->clock->moveTo(24, 80);
  // This handler owns the show once the function has returned; the buttons and the picker have
  // plain pointers to it.
  context.area.onFrame(context.scope, [show](double seconds) { show->advance(seconds); });
}

}  // namespace

void showEffects(PageContext& context) { context.content->open(context, buildEffects); }

}  // namespace quennary
