#pragma once

#include "base/scope.h"
#include "controls/layout_group.h"

namespace quennary {

class SettingsController;

/// The window for them: what to be told of, what to hear, and the account. Whatever is changed counts at
/// once.
class SettingsPopup final : public LayoutGroup {
 public:
  explicit SettingsPopup(SettingsController& settings);
  /// Opens one, or closes the one that is open.
  static void toggle(SettingsController& settings);

 private:
  using Keys = std::initializer_list<const char*>;
  std::shared_ptr<LayoutGroup> page(const char* name);
  void addSwitches(LayoutGroup& page, Keys names, const char* prefix = "");
  void addAccount(LayoutGroup& page);
  void close();

  SettingsController& settings_;
  std::shared_ptr<LayoutGroup> pages_;
  Scope scope_;
};

}  // namespace quennary
