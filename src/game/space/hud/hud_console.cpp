#include "game/space/hud/hud_console.h"

#include <fmt/format.h>

#include "display/console.h"
#include "display/engine.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/hud/bombs/build_slots.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "platform/device.h"

namespace quennary {
namespace {

struct Piece {
  std::string element;
  Rect area;
};

/// What is drawn of an element, without its invisible touch areas.
void collectPieces(const DisplayObject& object, std::string_view element, std::vector<Piece>& pieces) {
  if (!object.visible || object.alpha == 0) return;
  if (const auto* const container = dynamic_cast<const Container*>(&object)) {
    for (const DisplayObjectPtr& child : container->children()) collectPieces(*child, element, pieces);
  } else if (object.kind() == "image" && object.rotation == 0) {
    pieces.push_back({std::string(element), object.boundsIn(nullptr)});
  }
}

bool overlap(const Rect& one, const Rect& other) {
  constexpr float kShadow = 4;  // art is larger than what is seen of it
  return std::min(one.right(), other.right()) - std::max(one.x, other.x) > kShadow &&
         std::min(one.bottom(), other.bottom()) - std::max(one.y, other.y) > kShadow;
}

/// "none", or the first two elements that cover each other. The middle third of the screen counts as one.
std::string firstOverlap() {
  const Point third = Global::world->camera.screen() * (1 / 3.f);
  std::vector<Piece> pieces{{"middle", {third.x, third.y, third.x, third.y}}};
  for (const DisplayObjectPtr& element : Global::gpuUI->layer(UILayer::hud).children())
    collectPieces(*element, element->name.text(), pieces);
  for (const Piece& one : pieces)
    for (const Piece& other : pieces)
      if (one.element != other.element && overlap(one.area, other.area))
        return fmt::format("{} and {}", one.element, other.element);
  return "none";
}

Value describeHud() {
  if (!Global::gpuUI || !Global::world) return {};
  return Value::object({{"overlap", firstOverlap()}, {"zoom", int(Global::world->camera.zoom() * 100)}});
}

void addHudCommands(Console& console) {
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
  features.add(ConsoleCommands{addHudCommands});
}

}  // namespace quennary
