#include "game/social/alliances/pilot_picture.h"

#include "game/account/account_authentication.h"
#include "game/core/global.h"
#include "game/player/base_player.h"

namespace quennary {

PictureSource PictureSource::of(const Value& pilot) {
  const bool social = pilot["picture_visible"].number() == 1 && pilot["fb_id"].integer() > 0;
  return {social ? pilot["fb_id"].text() : "", pilot["zarnessa_id"].text()};
}

void PictureSource::find(Scope& scope, bool large, std::function<void(const std::string&)> found) const {
  if (!Global::basePlayer->isProfileImageAllowed()) return;
  if (!socialId.empty())
    return found(SiteCalls::getFBPictureURL(socialId, large ? "height=200&width=200" : "type=square"));
  if (portalId.empty()) return;
  Global::account->site.requestZarnessaPictureURL(
      scope, portalId,
      [large, found](const std::string& small, const std::string& big) { found(large ? big : small); });
}

}  // namespace quennary
