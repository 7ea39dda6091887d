#include "game/station/frame/avatar.h"

#include "game/account/account_authentication.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/toolkit/sounded_button.h"

namespace quennary {
namespace {

constexpr char kPlaceholder[] = "station_null_avatar_image";
constexpr float kAvatarSize = 97, kInset = 4;

DisplayObjectPtr offerPicture() {
  const auto button = make<SoundedButton>();
  button->name = "avatar";
  button->setSkin(Press::up, stretchableImage("station_button_up"));
  button->setSkin(Press::hover, stretchableImage("station_button_down"));
  button->setSize(kAvatarSize, kAvatarSize);
  TextStyle style = theme::text(18, theme::kText, Align::centre);
  style.shrink = true;
  style.vertical = Vertical::middle;
  const auto offer =
      theme::label(Global::_ln("station.show_fb_picture.text"), style, kAvatarSize - 2 * kInset);
  offer->setSize(kAvatarSize - 2 * kInset, kAvatarSize - 2 * kInset);
  button->setIcon(offer);
  button->onTriggered(button->companion<Scope>(), [] {
    if (Global::account->getInstallProvider() != "zarnessa") PopupManager::open(PopupsEnum::FACEBOOK_PHOTO);
  });
  return button;
}

}  // namespace

DisplayObjectPtr makeAvatar() {
  AccountAuthentication& account = *Global::account;
  const BasePlayer& player = *Global::basePlayer;
  const bool social = account.isFBAccount() && player.hasFacebookImage();
  const std::string portalId = player.getValue("zarnessa_id").text();
  const bool hasPicture = social || !portalId.empty() || !account.getPelloranUser().isNone();
  if (!hasPicture && account.facebook.available()) return offerPicture();

  const auto avatar = make<LayoutGroup>();
  avatar->setSize(kAvatarSize, kAvatarSize);
  avatar->setBackground(stationImage(kPlaceholder));
  if (!hasPicture) return avatar;
  const auto show = [&avatar = *avatar](const std::string& address) {
    avatar.add(make<URLImageLoader>(address, Point{kAvatarSize, kAvatarSize}));
  };
  if (social)
    show(SiteCalls::getFBPictureURL(player.getFBId(), "height=100&width=100"));
  else if (portalId.empty())
    show(account.getPelloranUser()["avatar_med"].text());
  else
    account.site.requestZarnessaPictureURL(
        avatar->companion<Scope>(), portalId,
        [show](const std::string&, const std::string& large) { show(large); });
  return avatar;
}

}  // namespace quennary
