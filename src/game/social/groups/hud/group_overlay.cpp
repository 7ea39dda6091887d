#include "game/social/groups/hud/group_overlay.h"

#include <algorithm>

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/windows/banners/announcements.h"
#include "game/windows/layout/resizer.h"

namespace quennary {
namespace {

constexpr float kStatusEnds = 328;  // of the HUD, with the button of the news

}  // namespace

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
  popIn();
  Announcements::get().stayBelow(shared_from_this());
  Global::engine->layout.connect(whileShown_, [this] { stayBesideStatus(); });
}

void GroupOverlay::stayBesideStatus() {
  const float left = toStage({ui->localBounds().x, 0}).x;
  ui->x = std::max(0.f, (kStatusEnds * Global::resizer->scaleOf(SCALEGROUP_HUD) - left) / scaleX);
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
