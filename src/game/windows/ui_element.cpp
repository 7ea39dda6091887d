/*
 * Puts a model's art on a window element and wires its parts to handlers. setArt() fills ui, which
 * button() searches when it is given a path, so the art has to be there first. What a press does
 * is kept with the part, so wiring again replaces the handler and adds no second listener.
 */
#include "game/windows/ui_element.h"

#include "controls/press.h"
#include "controls/theme.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/windows/toolkit/display_helpers.h"

namespace quennary {
namespace {

/// What a press on a part does now. A part that outlives one opening of its window is wired at each of them.
struct PartPress {
  CallbackPtr<> press;
  Scope listening;
};

/// Art is flat: the label and the icon of a button are its later siblings.
void letTouchesThroughTo(const DisplayObject& button) {
  const Container* const around = button.parent();
  if (!around) return;
  // Two units of slack let a label that sticks out slightly still count as inside.
  const Rect area = button.boundsIn(around).grown(2);
  for (size_t i = around->indexOf(button) + 1; i < around->children().size(); ++i) {
    DisplayObject& above = *around->children()[i];
    const Rect place = above.boundsIn(around);
    const bool inside = area.contains({place.x, place.y}) && area.contains({place.right(), place.bottom()});
    const auto* const holder = dynamic_cast<const Container*>(&above);
    // A container counts as a picture only when its single child is named "image".
    const bool picture = holder && holder->children().size() == 1 && holder->child("image");
    if (inside && (above.kind() == "text" || above.kind() == "image" || picture)) above.touchable = false;
  }
}

}  // namespace

Rgb accentColor() {
  const int faction = Global::basePlayer ? Global::basePlayer->getFactionId() : 0;
  return faction == 1 ? theme::kFaction1 : faction == 2 ? theme::kFaction2 : theme::kAccent;
}

std::string textOf(std::string_view keyOrText) {
  return Global::_lnCheck(keyOrText) ? Global::_ln(keyOrText) : std::string(keyOrText);
}

UIElementGpu::UIElementGpu(std::string_view model) {
  if (!model.empty()) setArt(model);
}

void UIElementGpu::setArt(std::string_view model) {
  if (ui) ui->removeFromParent();
  ModelLibrary& library = *Global::classloader;
  // Global::classloader is asked first and Global::models serves the rest; fonts are set only on
  // clips from the first.
  ui = add(library.has(model) ? library.getClip(model) : Global::models->getClip(model));
  if (library.has(model)) FontUtils::setFont(*ui);
}

DisplayObjectPtr UIElementGpu::button(std::string_view path, std::function<void()> press) {
  const DisplayObjectPtr part = ui->part(path);
  button(part, std::move(press));
  return part;
}

void UIElementGpu::button(const DisplayObjectPtr& part, std::function<void()> press) {
  part->touchable = true;
  letTouchesThroughTo(*part);
  PartPress& wired = part->companion<PartPress>();
  // Anything but null here means an earlier call has set up the listener, which looks up
  // wired.press at each press.
  if (std::exchange(wired.press, std::make_shared<Callback<>>(scope_, std::move(press)))) return;
  onPress(wired.listening, *part, [&wired] {
    // The copy keeps the running handler alive when it wires this part anew.
    const CallbackPtr<> current = wired.press;  // it may replace itself
    (*current)();
  });
}

}  // namespace quennary
