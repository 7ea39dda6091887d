#include "game/social/groups/hud/group_overlay.h"

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/windows/roots/interface_rows.h"

namespace quennary {

GroupOverlay::GroupOverlay(const char* scriptName) {
  name = Name(scriptName);
  visible = false;
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { hide(); });
}

void GroupOverlay::showArt(std::string_view model) {
  hide();
  setArt(model);
  visible = true;
  touchable = false;
  Global::dispatcher->dispatch(InterfaceEvent::ELEMENT_ADDED);
  popIn();
}

void GroupOverlay::popIn() {
  Global::engine->motion.tween(whileShown_, ui, 1).from("scale", 0.8).to("scale", 1).ease(Ease::elasticOut);
}

void GroupOverlay::hide() {
  whileShown_.reset();
  visible = false;
  if (const auto old = std::exchange(ui, nullptr)) old->removeFromParent();
}

}  // namespace quennary
