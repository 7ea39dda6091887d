#include "game/settings/settings_controller.h"

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/assets/language/localization.h"
#include "game/assets/sound/music_stream.h"
#include "game/assets/sound/sound_manager.h"
#include "game/assets/storage/local_cache.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/settings.h"
#include "game/player/base_player.h"
#include "game/services/analytics/analytics_events.h"

namespace quennary {
namespace {

constexpr Duration kQuiet = 1s;
constexpr char kMusic[] = "general_music", kEffects[] = "general_soundeffects",
               kLanguage[] = "general_language", kSoundOff[] = "init_soundon";

}  // namespace

SettingsController::SettingsController(Engine& engine)
    : engine_(engine),
      options_(Value::object({{kMusic, !Global::settings->isTestServerGame()},
                              {kEffects, true},
                              {"general_showmaphelp", true},
                              {"general_show_destroy_outpost", true},
                              {"general_show_defend_outpost", true},
                              {"general_show_fightgroup_completed", false}})) {
  Global::basePlayer->informed.connect(scope_, [this](const Value& information) {
    setData(information["client_settings"].view(), information["notification_settings"]);
  });
}

void SettingsController::setData(std::string_view text, const Value& notifications) {
  while (!text.empty()) {
    const std::string_view pair = text.substr(0, text.find(';'));
    text.remove_prefix(std::min(text.size(), pair.size() + 1));
    const size_t middle = pair.find('=');
    if (middle == pair.npos || middle == 0 || middle + 1 == pair.size()) continue;
    // Keys of other versions are kept for them.
    options_.set(pair.substr(0, middle), pair.substr(middle + 1) == "true");
  }
  options_.erase(kLanguage);  // the one that is loaded counts
  if (!sound_.isNone())
    for (const char* key : {kMusic, kEffects}) options_.set(key, sound_);
  notifications_ = Value::object();
  for (const auto& [key, on] : notifications.entries())
    if (!(key == "id")) notifications_.set(key, on.number() == 1);
  apply(kMusic);
  apply(kEffects);
}

bool SettingsController::getData(std::string_view key) const {
  return options_[key].flag() || notifications_[key].flag();
}

void SettingsController::chooseSound(bool on) {
  sound_ = on;
  for (const char* key : {kMusic, kEffects}) options_.set(key, on);
}

void SettingsController::saveValue(std::string_view key, const Value& value) {
  const std::string option = key == kLanguage ? value.text() : value.flag() ? "true" : "false";
  OptionsAnalyticsEvent::instance().track(Value::object({{"action", key}, {"option", option}}));
  if (key == kLanguage) return changeLanguage(value.text());
  (options_.has(key) ? options_ : notifications_).set(key, value.flag());
  apply(key);
  saving_.reset();
  engine_.clock.after(saving_, kQuiet, [this] { save(); });
}

void SettingsController::apply(std::string_view key) {
  const bool on = options_[key].flag();
  if (key == kMusic) {
    Global::music->setMusicActive(on);
    Global::cache->storeValue(kSoundOff, !on);
  } else if (key == kEffects) {
    Global::sounds->setEffects(on);
  }
}

void SettingsController::changeLanguage(const std::string& code) {
  if (code == Global::localization->getCurrentLanguage()) return;
  Global::localization->storeLanguage(code);
  AccountAuthentication& account = *Global::account;
  account.displayError(Global::_ln("language_change_dialog.title"),
                       Global::_ln("language_change_dialog.desc"), Global::_ln("language_change_dialog.btn"),
                       [&account] { account.hideWindow(); });
}

std::string SettingsController::text() const {
  std::string all;
  for (const auto& [key, on] : options_.entries())
    all += std::string(key.view()) + (on.flag() ? "=true;" : "=false;");
  return all + kLanguage + "=" + Global::localization->getCurrentLanguage() + ";";
}

void SettingsController::save() {
  Global::requests->setClientSettings(text());
  const auto on = [this](const char* key) { return notifications_[key].flag(); };
  Global::requests->setNotificationSettings({.factionAlert = on("factionalert"),
                                             .factionAlertSound = on("factionalert_sound"),
                                             .recharge = on("recharge"),
                                             .rechargeSound = on("recharge_sound"),
                                             .repair = on("repair"),
                                             .repairSound = on("repair_sound"),
                                             .refining = on("refining"),
                                             .refiningSound = on("refining_sound"),
                                             .production = on("production"),
                                             .productionSound = on("production_sound"),
                                             .outpost = on("outpost"),
                                             .outpostSound = on("outpost_sound"),
                                             .memberOnline = on("member_online"),
                                             .transfer = on("transfer"),
                                             .transferSound = on("transfer_sound")});
}

}  // namespace quennary
