#include "game/social/alerts/alert_art.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/assets/textures/texture_library.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/world/sector_controller.h"
#include "rules/alerts.h"

namespace quennary {

void playAlertAnimation(Scope& scope, const std::shared_ptr<Container>& holder, std::string_view picture,
                        std::function<void(FrameClip&)> adjust) {
  Global::textures->createAtlas(scope, picture,
                                [holder, adjust = std::move(adjust)](const FramesPtr& frames) {
                                  const auto clip = holder->add(make<FrameClip>(*frames, 15));
                                  clip->centrePivot();
                                  clip->touchable = false;
                                  clip->play();
                                  Global::engine->motion.add(clip);
                                  if (adjust) adjust(*clip);
                                });
}

std::string alertText(int kind, std::string_view ending) {
  if (kind != AlertKind::totalDomination && kind != AlertKind::battleFleet) kind = AlertKind::sectors;
  return Global::_ln(fmt::format("factionalert.objective{}{}", kind, ending));
}

std::string alertSectorName(const std::string& sector) {
  const SectorPtr known = Global::getSector()->getSector(sector);
  return known ? known->getDisplayName() : sector;
}

double timeUntilAlert(double serverTime) { return serverTime - Global::server->getServerTime(); }

}  // namespace quennary
