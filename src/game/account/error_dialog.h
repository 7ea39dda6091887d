#pragma once

#include <functional>
#include <string>
#include <vector>

#include "controls/layout_group.h"

namespace quennary {

/// A window that says what happened, with one or more ways to go on. It works before any content is loaded.
class UIErrorDialog : public LayoutGroup {
 public:
  struct Choice {
    std::string label;
    std::function<void()> pressed;
  };
  /// The last choice is the one that most players want.
  UIErrorDialog(const std::string& title, const std::string& text, std::vector<Choice> choices);
  std::string_view kind() const override { return "dialog"; }

 private:
  Scope scope_;
};

}  // namespace quennary
