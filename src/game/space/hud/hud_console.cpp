#include "game/space/hud/hud_console.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <ranges>

#include "display/console.h"
#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/hud/bombs/bomb_launcher.h"
#include "game/space/hud/bombs/build_slots.h"
#include "game/space/hud/boosters/base_booster.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/hud/status/player_status.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

struct Piece {
  std::string element;
  Rect area;
};

/// Art is larger than what is seen of it, so a few units don't count.
bool overlap(const Rect& one, const Rect& other) {
  constexpr float kShadow = 4;
  const Rect both = one.common(other);
  return both.width > kShadow && both.height > kShadow;
}

/// What the player has to decide may lie in the middle of the screen.
bool mayLieInMiddle(std::string_view element) { return element == "group-wait" || element == "jobs"; }

/// "none", or the first two elements that cover each other. The middle third of the screen counts as one.
std::string firstOverlap() {
  const Point third = Global::world->camera.screen() * (1 / 3.f);
  std::vector<Piece> pieces{{"middle", {third.x, third.y, third.x, third.y}}};
  for (const DisplayObjectPtr& element : Global::gpuUI->layer(UILayer::hud).children())
    for (const Rect& area : piecesOf(*element)) pieces.push_back({std::string(element->name.text()), area});
  for (const Piece& one : pieces)
    for (const Piece& other : pieces)
      if (one.element < other.element && !(mayLieInMiddle(one.element) && other.element == "middle") &&
          overlap(one.area, other.area))
        return fmt::format("{} and {}", one.element, other.element);
  return "none";
}

/// The control that a touch on this object presses, if it belongs to the HUD.
const DisplayObject* controlOf(const DisplayObject* object) {
  if (!object || !object->isInside(Global::gpuUI->layer(UILayer::hud))) return nullptr;
  while (object && !object->handCursor()) object = object->parent();
  return object;
}

/// "none", or the controls that take touches on less than a fingertip's width or height; what is wide may
/// have half of that height. Every point of the screen is tried, so margins count and whatever a neighbour
/// covers does not.
Value smallControls() {
  constexpr int kFingertip = 44;
  struct Reach {
    std::map<int, int> inRow, inColumn;
  };
  std::map<const DisplayObject*, Reach> reaches;
  Stage& stage = *Global::engine->stage;
  for (int y = 0; y < int(stage.stageHeight()); ++y)
    for (int x = 0; x < int(stage.stageWidth()); ++x)
      if (const DisplayObject* const control = controlOf(stage.hit({float(x) + 0.5f, float(y) + 0.5f}))) {
        ++reaches[control].inRow[y];
        ++reaches[control].inColumn[x];
      }
  std::string small;
  for (const auto& [control, reach] : reaches) {
    const int width = std::ranges::max(reach.inRow | std::views::values);
    const int height = std::ranges::max(reach.inColumn | std::views::values);
    const bool wide = 2 * width >= 3 * kFingertip && 2 * height >= kFingertip;
    if (std::min(width, height) < kFingertip && !wide)
      small +=
          fmt::format("{}/{} {}x{}; ", control->parent()->name.text(), control->name.text(), width, height);
  }
  return small.empty() ? "none" : small;
}

/// What the tutorial does to the bars of boosters, devices and bombs.
struct LessonStep {
  std::string_view name;
  void (UIBaseBooster::*boosters)();
  void (UIBombLauncher::*bombs)();
};
constexpr LessonStep kLessonSteps[] = {
    {"hide", &UIBaseBooster::hideForTutorial, &UIBombLauncher::hideForTutorial},
    {"show", &UIBaseBooster::showForTutorial, &UIBombLauncher::showForTutorial},
    {"hint", &UIBaseBooster::showInfoForTutorial, &UIBombLauncher::showInfoForTutorial},
    {"no-hint", &UIBaseBooster::hideInfoForTutorial, &UIBombLauncher::hideInfoForTutorial}};

Console::Result playLessonStep(const Console::Words& words) {
  UIBombLauncher* const bombs = Global::gpuUI->existing<UIBombLauncher>();
  if (!bombs || words.empty()) return {"this needs the HUD and a step", false};
  if (words[0] == "block" && words.size() == 2)
    return bombs->blockSlot(Value(words[1]).number()), Console::Result{};
  if (words[0] == "head") return Global::gpuUI->get<UIPlayerStatus>().highlight(), Console::Result{};
  if (words[0] == "no-head") return Global::gpuUI->get<UIPlayerStatus>().removeHighlight(), Console::Result{};
  const auto* const step = std::ranges::find(kLessonSteps, words[0], &LessonStep::name);
  if (step == std::end(kLessonSteps)) return {"there is no such step", false};
  (bombs->*step->bombs)();
  for (const DisplayObjectPtr& element : Global::gpuUI->layer(UILayer::hud).children())
    if (auto* const bar = dynamic_cast<UIBaseBooster*>(element.get())) (bar->*step->boosters)();
  return {};
}

Console::Result raiseOutpostFlag(const Console::Words& words) {
  if (words.empty()) return {"this needs a colour", false};
  Global::dispatcher->dispatch(words[0] == "red"      ? OutpostEvent::SHIELD_CRITICAL
                               : words[0] == "orange" ? OutpostEvent::SHIELD_DANGER
                                                      : OutpostEvent::SHIELD_UNDER_ATTACK,
                               {});
  return {};
}

Value describeHud() {
  if (!Global::gpuUI || !Global::world) return {};
  return Value::object({{"overlap", firstOverlap()}, {"zoom", int(Global::world->camera.zoom() * 100)}});
}

void addHudCommands(Console& console) {
  console.addQuick("hud-lesson hide|show|hint|no-hint|head|no-head|block [SLOT]", playLessonStep);
  // Gamepads are switched off, so this is the only way to a gamepad's launch.
  console.addQuick("pad-bomb STEP", [](const Console::Words& words) -> Console::Result {
    UIBombLauncher* const bar = Global::gpuUI->existing<UIBombLauncher>();
    if (!bar || words.empty()) return {"this needs the HUD and a step", false};
    bar->movePadSelection(Value(words[0]).number() < 0 ? -1 : 1);
    return bar->checkFire() ? Console::Result{} : Console::Result{"no bomb was launched", false};
  });
  console.addQuick("outpost-flag red|orange|blue", raiseOutpostFlag);
  console.addQuick("towers COUNT", [](const Console::Words& words) -> Console::Result {
    UIBuildSlots* const bar = Global::gpuUI->existing<UIBuildSlots>();
    if (!bar || words.empty()) return {"this needs the HUD and a count", false};
    bar->controller.build(Value(words[0]).number());
    return {};
  });
  // As `finger`, but from the middle of an object, wherever the layout has put it. Finger 0 is the mouse.
  console.addQuick(
      "pull FINGER down|move|up PATH [DX DY]", [&console](const Console::Words& words) -> Console::Result {
        const DisplayObjectPtr object = words.size() >= 3 ? console.find(words[2]) : nullptr;
        if (!object) return {"this needs a finger, a phase and an object that is shown", false};
        Point place = object->boundsIn(nullptr).centre();
        if (words.size() >= 5)
          place = place + Point{float(Value(words[3]).real()), float(Value(words[4]).real())};
        using Phase = PointerInput::Phase;
        const Phase phase = words[1] == "down"   ? Phase::began
                            : words[1] == "move" ? Phase::moved
                                                 : Phase::ended;
        Global::engine->window->inject(PointerInput{Value(words[0]).number(), phase, place.x, place.y});
        return {};
      });
}

}  // namespace

void addHudConsole(Features& features) {
  features.add(ConsoleValue{"hud", describeHud});
  features.add(ConsoleValue{"small-controls", smallControls});
  features.add(ConsoleCommands{addHudCommands});
}

}  // namespace quennary
