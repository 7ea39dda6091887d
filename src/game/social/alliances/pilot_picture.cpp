#include "game/social/alliances/pilot_picture.h"

#include "game/account/account_authentication.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance.h"

namespace quennary {

PictureSource PictureSource::of(const AllianceMember& member) {
  const bool social = member.showFBImage() && member.getFBId() > 0;
  return {social ? std::to_string(member.getFBId()) : "", member.getZarnessaId()};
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
