#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/settings/feedback/feedback_popups.h"
#include "game/settings/game_settings_popup.h"
#include "game/settings/help/game_help_popup.h"
#include "game/settings/news/announcement.h"
#include "game/settings/news/patch_news.h"
#include "game/settings/settings_controller.h"
#include "game/space/hud/menu/cockpit_entry.h"
#include "game/windows/popups/single_popup.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

void editAnnouncement() { Global::gpuUI->get<UIAnnouncement>().showEdit(); }

void showSampleAnnouncement() {
  Global::gpuUI->get<UIAnnouncement>().show(
      "Maintenance", "The server restarts in ten minutes. Please dock at your station.");
}

void showSampleNews() {
  const Value message =
      Value::object({{"seq_no", 1},
                     {"title.en", "The outer ring opens"},
                     {"msg.en", "New [y1]jumpgates[/y1] lead to sectors that nobody holds yet."},
                     {"picture1", "sectors"}});
  Global::gpuUI->get<UIPatchNews>().show(
      Value::object({{"size", 1}, {"msg", Value::object({{"1", message}})}}));
}

/// The options and notifications that are on: `expect settings.general_music true`.
Value readSettings() {
  Value all = Value::object();
  if (!Global::settingController) return all;
  for (const char* key : {"general_music", "general_soundeffects", "general_showmaphelp", "general_fbimage",
                          "refining", "outpost_sound"})
    all.set(key, Global::settingController->getData(key));
  return all;
}

}  // namespace

void installSettings(Features& features) {
  features.add(singlePopup<GameSettingsPopup>(PopupsEnum::GAME_SETTINGS_POPUP));
  features.add(singlePopup<GameHelpPopup>(PopupsEnum::GAME_HELP_POPUP));
  features.add(singlePopup<FeedbackStartPopup>(PopupsEnum::FEEDBACK_START_POPUP));
  features.add(dialog<UIPatchNews>());
  features.add(dialog<UIAnnouncement>());
  features.add(CockpitEntry{"announcement", "speaker", 90, editAnnouncement,
                            [] { return Global::basePlayer->isModerator(); }});
  features.add(ConsoleValue{"settings", readSettings});

  features.add(Sample{"settings.popup", openOnce<GameSettingsPopup>});
  features.add(Sample{"settings.help", openOnce<GameHelpPopup>});
  features.add(Sample{"settings.feedback", openOnce<FeedbackStartPopup>});
  features.add(Sample{"settings.feedback-rate", openOnce<FeedbackRatePopup>});
  features.add(Sample{"settings.feedback-form", openOnce<FeedbackMessagePopup>});
  features.add(Sample{"settings.feedback-support", openOnce<FeedbackSupportPopup>});
  features.add(Sample{"settings.news", showSampleNews});
  features.add(Sample{"settings.announcement", showSampleAnnouncement});
  features.add(Sample{"settings.announcement-editor", editAnnouncement});
}

}  // namespace quennary
