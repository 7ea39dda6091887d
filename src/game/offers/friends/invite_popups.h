#pragma once

#include <vector>

#include "base/value.h"
#include "game/offers/art_popup.h"

namespace quennary {

/// The four ways to invite friends: the social network, mail, the device's share sheet and SMS. Those that
/// this device or account doesn't have are dimmed.
class InviteFriendsPopup : public ArtPopup {
 public:
  InviteFriendsPopup() : ArtPopup("invite", "UI_INVITEFRIENDSOPTIONS_WEB") {}

 protected:
  virtual void pickFriends();
  virtual void sendSms();
  /// The mail composer or the share sheet has ended.
  virtual void shared() {}
  void share();

 private:
  void initPopup() override;
  void closed() override;
  void addChannel(const std::string& channel, bool enabled, std::function<void()> chosen);
};

/// The same, but it closes after a message, and sends an SMS through the share sheet.
class UIInviteFriendsOptions final : public InviteFriendsPopup {
 private:
  void pickFriends() override;
  void sendSms() override { share(); }
  void shared() override { close(); }
};

/// Chooses friends of the social network, all of them at first, and shows the solar that they can bring. The
/// server hears only of invitations that were really sent.
class InviteFbUserPopup : public ArtPopup {
 public:
  InviteFbUserPopup() : ArtPopup("friend-picker", "UI_Social_senduser") {}
  /// Records of "id" and "name".
  virtual void showFriends(std::vector<Value> friends);

 protected:
  virtual void rowToggled() { allTicked_ = false; }

 private:
  struct Friend {
    std::string id;
    std::shared_ptr<ClipSprite> row;
    bool selected = true;
  };

  void initPopup() override;
  void closed() override;
  std::vector<std::string> selectedIds() const;
  void selectAll(bool selected);
  void showSelection();
  void send();

  std::vector<Friend> friends_;
  DisplayObjectPtr list_;
  bool allTicked_ = true;
};

/// The same with the friends sorted by name, and a box for all of them that only changes when it is pressed.
class UIInviteFBUser final : public InviteFbUserPopup {
 public:
  UIInviteFBUser() { options.blackout = 0.3f; }
  void showFriends(std::vector<Value> friends) override;

 private:
  void rowToggled() override {}
};

/// Offers to connect the account with the social network, so that the pilot has a picture.
class FaceBookPhotoPopup final : public ArtPopup {
 public:
  FaceBookPhotoPopup() : ArtPopup("photo-offer", "UI_FACEBOOK_PHOTO") {}

 private:
  void initPopup() override;
};

}  // namespace quennary
