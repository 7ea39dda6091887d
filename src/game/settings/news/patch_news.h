#pragma once

#include <vector>

#include "game/windows/ui_window.h"

namespace quennary {

/// The news that the server hands out at the login, one message on each page, in the player's language or
/// else in English. They open by themselves: when the daily bonus is closed, or without one soon after the
/// player has arrived.
class UIPatchNews final : public UIWindow {
 public:
  UIPatchNews();

  void show(const Value& news);
  /// Shows the news of this login now, unless they have been shown or there are none. For windows that greet
  /// the player, when they close: `Global::gpuUI->get<UIPatchNews>().showStored()`.
  void showStored();

 private:
  void build() override;
  void changeNews(size_t index);

  std::vector<Value> messages_;
  size_t index_ = 0;
  Scope queue_;
};

}  // namespace quennary
