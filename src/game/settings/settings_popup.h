#pragma once

#include "game/windows/popups/popup_base.h"

namespace quennary {

class SettingsController;

/// The window for them: what to be told of, what to hear, and the account. Whatever is changed counts at
/// once.
class SettingsPopup final : public PopupBase {
 public:
  explicit SettingsPopup(SettingsController& settings);
  /// Opens one, or closes the one that is open.
  static void toggle(SettingsController& settings);

 private:
  void initPopup() override;
  using Keys = std::initializer_list<const char*>;
  std::shared_ptr<LayoutGroup> page(const char* name);
  void addSwitches(LayoutGroup& page, Keys names, const char* prefix = "");
  void addAccount(LayoutGroup& page);

  SettingsController& settings_;
  std::shared_ptr<LayoutGroup> pages_;
};

}  // namespace quennary
