#pragma once

#include <functional>
#include <string_view>

#include "controls/layout_group.h"

namespace quennary {

class Button;

/// The third tab of the settings: picture, language and social network, and the buttons that secure or change
/// the account. It shows the account as it is when the pop-up opens.
class AccountSubScreen final : public LayoutGroup {
 public:
  /// `close` runs before one of the account's windows takes over.
  explicit AccountSubScreen(std::function<void()> close);

 private:
  DisplayObjectPtr createPictureSwitch();
  DisplayObjectPtr createLanguagePicker();
  DisplayObjectPtr createFacebookControl();
  std::shared_ptr<Button> accountButton(const char* buttonName, std::string_view key, void (*action)(),
                                        bool advised = false);

  const std::function<void()> close_;
  Scope scope_;
};

}  // namespace quennary
