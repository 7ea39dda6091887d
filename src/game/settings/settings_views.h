#pragma once

#include <span>
#include <string>
#include <string_view>

#include "controls/layout_group.h"

namespace quennary {

/// The size of each tab's view in the settings pop-up.
constexpr float kSettingsWidth = 864, kSettingsHeight = 432;

/// A row for one option: its sign, its name, and a switch that shows and changes it in the model.
class SettingsSwitch final : public LayoutGroup {
 public:
  /// `option` names label and sign, `key` the value in the model.
  SettingsSwitch(std::string_view option, std::string key, float height);

 private:
  Scope scope_;
};

/// A panel with a heading and two columns, of switches or of whatever is added to `cells`.
class NotificationsSubView final : public LayoutGroup {
 public:
  /// The first tab, with the switches of all notifications.
  NotificationsSubView();
  /// The keys in the model are the options with `prefix` before them.
  NotificationsSubView(std::string_view headingKey, float height,
                       std::span<const std::string_view> options = {}, std::string_view prefix = {});

  const std::shared_ptr<LayoutGroup> cells;
};

/// The second tab: music and effects, and below them which notifications make a sound.
class SoundSettingsSubView final : public LayoutGroup {
 public:
  SoundSettingsSubView();
};

}  // namespace quennary
