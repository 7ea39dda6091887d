#include "game/settings/settings_views.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "game/core/global.h"
#include "game/settings/settings_controller.h"
#include "game/windows/toolkit/art.h"
#include "game/windows/ui_element.h"

namespace quennary {
namespace {

constexpr float kPanelMargin = 16, kPanelHeading = 46, kCellGap = 6, kGamePanelHeight = 124, kPanelGap = 8;
constexpr float kCellWidth = (kSettingsWidth - 2 * kPanelMargin - kCellGap) / 2;

constexpr std::string_view kNotificationOptions[] = {"factionalert", "refining", "recharge", "production",
                                                     "outpost",      "repair",   "transfer", "member_online"};
constexpr std::string_view kGameSoundOptions[] = {"music", "soundeffects"};
constexpr std::string_view kNotificationSoundOptions[] = {
    "factionalert_sound", "refining_sound", "recharge_sound", "production_sound",
    "outpost_sound",      "repair_sound",   "transfer_sound"};

}  // namespace

SettingsSwitch::SettingsSwitch(std::string_view option, std::string key, float height)
    : LayoutGroup(row(14, {14, 0, 14, 0}, Vertical::middle)) {
  setSize(kCellWidth, height);
  setBackground(make<Quad>(1.f, 1.f, theme::kRaised, 0.45f));
  const auto sign =
      add(widgetImage(fmt::format("settings_sign_{}", option.substr(0, option.find("_sound")))));
  add(theme::label(Global::_ln(fmt::format("settings.checkbox.{}", option)), theme::text(22)),
      {.widthPart = 1});
  const auto toggle = add(theme::toggleSwitch({}, {}, accentColor()));
  toggle->name = Name(key);
  toggle->setOn(Global::settingController->getData(key));
  const auto showState = [sign, toggle = toggle.get()] { sign->alpha = toggle->on() ? 1 : 0.35f; };
  showState();
  toggle->onChanged(scope_, [key = std::move(key), toggle = toggle.get(), showState] {
    showState();
    Global::settingController->saveValue(key, toggle->on());
  });
}

NotificationsSubView::NotificationsSubView()
    : NotificationsSubView("settings.group.general", kSettingsHeight, kNotificationOptions) {
  name = "notifications";
}

NotificationsSubView::NotificationsSubView(std::string_view headingKey, float height,
                                           std::span<const std::string_view> options, std::string_view prefix)
    : cells(make<LayoutGroup>(tiles(2, {kCellGap, kCellGap}))) {
  setSize(kSettingsWidth, height);
  setBackground(theme::panel(accentColor()));
  add(theme::label(Global::_ln(headingKey), theme::heading(21, accentColor())), {.left = 28, .top = 12});
  add(cells, {.top = kPanelHeading, .across = 0});
  const auto rows = float((options.size() + 1) / 2);
  for (const std::string_view option : options)
    cells->add(make<SettingsSwitch>(option, fmt::format("{}{}", prefix, option),
                                    (height - kPanelHeading - kPanelMargin + kCellGap) / rows - kCellGap));
}

SoundSettingsSubView::SoundSettingsSubView() : LayoutGroup(column(kPanelGap)) {
  name = "sound";
  add(make<NotificationsSubView>("settings.soundheader.game", kGamePanelHeight, kGameSoundOptions,
                                 "general_"));
  add(make<NotificationsSubView>("settings.soundheader.notification",
                                 kSettingsHeight - kGamePanelHeight - kPanelGap, kNotificationSoundOptions));
}

}  // namespace quennary
