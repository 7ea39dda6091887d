#pragma once

#include <string>

#include "base/value.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// What the two ends of a raid share: the window opens a moment after the server's message, and its only
/// button takes the group home. A pause or a lost line doesn't take the result from the player.
class InstanceResultWindow : public UIWindow {
 public:
  /// `result` is that message.
  void show(const Value& result);

 protected:
  InstanceResultWindow(const char* name, const char* art, const char* titleKey);
  void showSoon(const Value& result);
  /// Writes the title, and makes that part the way out.
  void buildFrame(std::string_view exitButton);

  Value result_;

 private:
  void closed() override;

  const char* const titleKey_;
  Scope pending_;
};

/// The raid is won: its rewards spring up one after the other.
class UIInstanceSuccess final : public InstanceResultWindow {
 public:
  UIInstanceSuccess();

 private:
  void build() override;
};

/// The raid is lost, and why. It also says why the server would not let one be founded or launched.
class UIInstanceFailure final : public InstanceResultWindow {
 public:
  UIInstanceFailure();

 private:
  void build() override;
};

}  // namespace quennary
