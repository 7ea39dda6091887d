#pragma once

#include "game/windows/popups/popup_base.h"

namespace quennary {

class Alliance;

/// What a tap on a pilot's ship opens: picture, levels and record of fights, with buttons to join its
/// alliance or accept its request, to invite it into the fight group, and to chat in private. It keeps a copy
/// of the ship's record, so it outlasts the ship.
class UIPilotProfile final : public UIWindow {
 public:
  UIPilotProfile();
  /// Shows nothing for an id that is no pilot's ship.
  void show(int playerId);

 private:
  void build() override;
  Rect contentArea() override;
  void showFacts();
  void showAllianceButton();
  void offerToJoin(const Alliance& alliance);
  void offerAllianceAction(const char* labelKey, std::function<void()> action);
  void showRequestSent(const char* key, bool closes);
  void showGroupButton();
  void showChatButton();
  void setButton(const std::string& stem, bool shows);

  int shipId_ = 0;
  Value ship_;
  std::string name_;  ///< as its plate says it, which hides the made-up nicks of guests
  std::function<void()> allianceAction_;
};

/// The short form of the profile: the pilot's name and alliance.
class PilotProfilePopup final : public PopupBase {
 public:
  explicit PilotProfilePopup(int playerId);

 private:
  void initPopup() override;
  void opened() override;

  const int playerId_;
};

}  // namespace quennary
