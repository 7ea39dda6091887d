#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace quennary {

class Features;

/// The row by which a feature puts its entry into the cockpit's menu:
/// `features.add(CockpitEntry{"announcement", "speaker", 90, showEditor, isModerator})`. Entries that only
/// open a pop-up of PopupsEnum stand in a table of cockpit_entry.cpp instead.
struct CockpitEntry {
  std::string_view name;
  std::string_view icon;  ///< one of those that the recipe of UI_COCKPIT_ENTRY lists
  int place;              ///< lower ones come first
  std::function<void()> choose;
  std::function<bool()> shown;         ///< asked at each opening; unset: always
  std::function<std::string()> label;  ///< unset: the text of "cockpit.menu_", the name and ".text"
};

/// The entries for pop-ups, the account and the outside services.
void addStandardCockpitEntries(Features& features);

}  // namespace quennary
