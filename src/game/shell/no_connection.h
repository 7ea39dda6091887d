#pragma once

#include <functional>

#include "game/account/error_dialog.h"

namespace quennary {

/// Says why the game can't start, and stays until the next answer about the version replaces it. It comes
/// before the languages and the art are loaded, so its notices are in English and its look is the theme's.
class UINoConnection final : public UIErrorDialog {
 public:
  enum class Reason { noConnection, update, maintenance };

  /// `again` asks anew whether the game can be played.
  UINoConnection(Reason reason, std::function<void()> again);

 private:
  struct Wording;
  static Wording wordingOf(Reason reason);
  UINoConnection(const Wording& wording, std::function<void()> again);
};

/// Says that the game has a new name, and leads to its page in the store. It can't be closed.
class UINewName final : public UIWindow {
 public:
  UINewName()
      : UIWindow({.name = "new-name", .art = "UI_NEWNAME", .closable = false, .layer = UILayer::system}) {}

 private:
  void build() override;
};

}  // namespace quennary
