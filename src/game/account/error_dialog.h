#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/windows/ui_window.h"

namespace quennary {

/// A text for notices that may come before the language or its letters are there: until then it is English.
std::string noticeText(std::string_view key, std::string_view english);

/// A window above everything that says what happened, with one or more ways to go on. It is drawn by the
/// theme, so it works before any content is loaded. Its buttons don't close it.
class UIErrorDialog : public UIWindow {
 public:
  struct Choice {
    std::string label;
    std::function<void()> pressed;
  };
  /// The last choice is the one that most players want: enter takes it, and escape too if it is the only one.
  /// An empty title, text or label is replaced by a general one.
  UIErrorDialog(const std::string& title, const std::string& text, std::vector<Choice> choices);
  void close() override;

 private:
  std::function<void()> escape_;
};

}  // namespace quennary
