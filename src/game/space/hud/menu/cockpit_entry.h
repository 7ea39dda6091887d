#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace quennary {

class Features;

/// The row by which a feature puts its entry into the cockpit's menu:
/// `features.add(CockpitEntry{"announcement", showEditor, isModerator})`. The name is that of the entry's art
/// in UI_COCKPIT, and decides its place. Entries that only open a pop-up of PopupsEnum need no such row: they
/// appear as soon as the pop-up has its PopupRow.
struct CockpitEntry {
  std::string_view name;
  std::function<void()> choose;
  std::function<bool()> shown;         ///< asked at each opening; unset: always
  std::function<std::string()> label;  ///< unset: the text of "cockpit.menu_", the name and ".text"
};

/// The entries for pop-ups, the account and the outside services.
void addStandardCockpitEntries(Features& features);

}  // namespace quennary
