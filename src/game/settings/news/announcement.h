#pragma once

#include <string>

#include "game/windows/ui_window.h"

namespace quennary {

/// A moderator's message to everybody on the server, and the editor in which moderators write one. It is one
/// window, so each replaces the other. It also passes on the server's notice that a new day has begun.
class UIAnnouncement final : public UIWindow {
 public:
  UIAnnouncement();

  void show(std::string title, std::string text);
  void showEdit();

 private:
  void build() override;
  /// No field gets the keyboard by itself, which would hide its prompt.
  void opened() override {}
  void buildEditor();

  std::string title_, text_;
};

}  // namespace quennary
