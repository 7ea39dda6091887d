#include "game/offers/friends/invite_popups.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "controls/scroll_box.h"
#include "game/account/account_authentication.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/prices.h"
#include "game/services/platform/sharing.h"
#include "game/services/platform_services.h"
#include "game/services/surroundings.h"
#include "game/windows/popups/popup_manager.h"
#include "platform/device.h"

namespace quennary {
namespace {

void showTick(const ClipSprite& row, bool ticked) {
  for (const char* part : {"active", "inactive"}) row.part(part)->touchable = false;
  row.part("active")->visible = ticked;
  row.part("inactive")->visible = !ticked;
}

}  // namespace

void InviteFriendsPopup::initPopup() {
  const bool touch = Device::current().touch;
  setText("title", Global::_ln("cockpit.menu_invitefriends.text") + "?");
  addChannel("fb", Global::account->facebook.isFacebookAuthenticated(), [this] { pickFriends(); });
  addChannel("mail", true, [this] {
    Surroundings::setAway(true);
    PlatformServices::get().mail->inviteFriendsMail(whileOpen_, [this] { shared(); });
  });
  addChannel("other", touch, [this] { share(); });
  addChannel("sms", touch, [this] { sendSms(); });
}

void InviteFriendsPopup::closed() {
  Surroundings::setAway(false);
  ArtPopup::closed();
}

void InviteFriendsPopup::addChannel(const std::string& channel, bool enabled, std::function<void()> chosen) {
  button(channel + "/btn", std::move(chosen));
  ui->button(channel + "/btn")->setEnabled(enabled);
  ui->part(channel)->alpha = enabled ? 1 : 0.5f;
}

void InviteFriendsPopup::pickFriends() { PopupManager::open<InviteFbUserPopup>(); }

void InviteFriendsPopup::sendSms() { Surroundings::setAway(openAddress("sms:")); }

void InviteFriendsPopup::share() {
  Surroundings::setAway(true);
  PlatformServices::get().other->inviteFriends(whileOpen_, [this] { shared(); });
}

void UIInviteFriendsOptions::pickFriends() { PopupManager::open<UIInviteFBUser>(); }

void InviteFbUserPopup::initPopup() {
  button("selectall/btn", [this] { selectAll(!allTicked_); });
  mainButton("send", [this] { send(); });
  showSelection();
  Global::account->facebook.getFriendList(
      whileOpen_, [this](const Value& answer) { showFriends(answer["data"].items()); });
}

void InviteFbUserPopup::showFriends(std::vector<Value> friends) {
  if (list_) list_->removeFromParent();
  friends_.clear();
  const auto rows = make<LayoutGroup>(column(4));
  for (const Value& record : friends) {
    const auto row = rows->add(Global::classloader->getClip("UI_Social_listitem"));
    row->name = Name(fmt::format("friend{}", friends_.size()));
    row->text("username")->setText(record["name"].text());
    button(row->part("btn"), [this, place = friends_.size()] {
      friends_[place].selected = !friends_[place].selected;
      rowToggled();
      showSelection();
    });
    friends_.push_back({record["id"].text(), row});
  }
  const auto holder = ui->clip("listcontent");
  const Rect room = holder->localBounds();
  const auto list = holder->add(make<ScrollBox>());
  list->setSize(room.width, room.height);
  list->setContent(rows);
  list_ = list;
  selectAll(true);
}

std::vector<std::string> InviteFbUserPopup::selectedIds() const {
  std::vector<std::string> ids;
  for (const Friend& listed : friends_)
    if (listed.selected) ids.push_back(listed.id);
  return ids;
}

void InviteFbUserPopup::selectAll(bool selected) {
  allTicked_ = selected;
  for (Friend& listed : friends_) listed.selected = selected;
  showSelection();
}

void InviteFbUserPopup::showSelection() {
  const size_t count = selectedIds().size();
  for (const Friend& listed : friends_) showTick(*listed.row, listed.selected);
  showTick(*ui->clip("selectall"), allTicked_);
  const CustomPrice reward =
      Global::basePlayer->part<CustomPriceList>().getPriceByName("facebook_invitation_reward");
  setText("revard", std::to_string(int64_t(count) * reward.getAmount()));
}

void InviteFbUserPopup::send() {
  const std::vector<std::string> ids = selectedIds();
  const auto ended = [this, ids](bool sent) {
    Surroundings::setAway(false);
    if (!sent) return;
    Global::requests->encashInvite(ids);
    close();
  };
  Surroundings::setAway(true);
  Global::account->facebook.sendRequestDialog(whileOpen_, ended, "Invite", "Invite",
                                              fmt::format("{}", fmt::join(ids, ",")));
}

void InviteFbUserPopup::closed() {
  Surroundings::setAway(false);
  ArtPopup::closed();
}

void UIInviteFBUser::showFriends(std::vector<Value> friends) {
  std::ranges::stable_sort(friends, {}, [](const Value& record) { return record["name"].text(); });
  InviteFbUserPopup::showFriends(std::move(friends));
}

void FaceBookPhotoPopup::initPopup() {
  mainButton("connect", [] { Global::account->updateManager.activateFacebook(); });
  button("later", [this] { close(); });
}

}  // namespace quennary
