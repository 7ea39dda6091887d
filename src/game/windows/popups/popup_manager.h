#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/value.h"
#include "game/core/dispatcher.h"

namespace quennary {

class PopupBase;

/// The pop-ups that other features open without knowing their class.
enum class PopupsEnum {
  ACHIEVEMENTS,
  FACEBOOK_PHOTO,
  FEEDBACK_START_POPUP,
  FIGHTGROUP_SELECT_LOCATION_POPUP,
  GAME_HELP_POPUP,
  GAME_SETTINGS_POPUP,
  INVITE_FRIENDS,
  LEVELUP_COMPLETE,  ///< with the level as its argument
  MATERIAL_TRANSFER_POPUP,
  RANKINIG_PVP,  ///< with the argument "regular" for the rankings outside PvP
  SHOP,          ///< the premium shop
  STATION_ACTIVE_PROCESS,
};

/// How the feature that has such a pop-up opens it: a row for its install.cpp.
struct PopupRow {
  PopupsEnum id;
  std::function<void(const Value& argument)> open;
};

struct PopupEvent {
  std::string className;  ///< "MissionsPopup"
  PopupBase* popup = nullptr;
  static constexpr Notice<PopupEvent> POPUP_OPEN{"popup_open"};  ///< one that loads files is built; unheard
  static constexpr Notice<PopupEvent> POPUP_CLOSE{"popup_close"};
};

/// Opens and finds pop-ups. There is no queue: a new one lies on top of those that are open.
struct PopupManager {
  /// `args` go to its constructor. One that needs no files is built when this returns.
  template <class Kind, class... Args>
  static std::shared_ptr<Kind> open(Args&&... args) {
    const auto popup = std::make_shared<Kind>(std::forward<Args>(args)...);
    popup->open();
    return popup;
  }
  static void open(PopupsEnum id, const Value& argument = {});

  /// The modal pop-up on top; nullptr when there is none.
  static std::shared_ptr<PopupBase> getCurrentPopup();
  /// The first one opened of this class; nullptr when there is none.
  template <class Kind>
  static std::shared_ptr<Kind> getPopupByClass() {
    for (const auto& popup : openPopups())
      if (auto found = std::dynamic_pointer_cast<Kind>(popup)) return found;
    return nullptr;
  }
  static std::vector<std::shared_ptr<PopupBase>> openPopups();

  // No caller in the game.
  /// Closes that one without running its callbacks.
  static void closeCurrentPopup();
};

}  // namespace quennary
