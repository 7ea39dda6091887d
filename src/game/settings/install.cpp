#include "game/core/features.h"
#include "game/core/global.h"
#include "game/settings/settings_popup.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {

void installSettings(Features& features) {
  const auto toggle = [] { SettingsPopup::toggle(*Global::settingController); };
  features.add(PopupRow{PopupsEnum::GAME_SETTINGS_POPUP, [toggle](const Value&) { toggle(); }});
  features.add(Sample{"settings.popup", toggle});
  // TODO(settings): its rows.
}

}  // namespace quennary
