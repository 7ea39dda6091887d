#include "game/settings/settings_controller.h"

#include <fmt/format.h>

#include <algorithm>

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/assets/language/localization.h"
#include "game/assets/sound/music_stream.h"
#include "game/assets/sound/sound_manager.h"
#include "game/assets/storage/local_cache.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/settings.h"
#include "game/player/base_player.h"
#include "game/services/analytics/analytics_events.h"
#include "game/windows/popups/alert.h"

namespace quennary {
namespace {

constexpr Duration kSaveDelay = 1s;
constexpr char kMusic[] = "general_music", kEffects[] = "general_soundeffects",
               kLanguage[] = "general_language", kPicture[] = "general_fbimage";
constexpr char kOutpostAttack[] = "notification_outpostattack";  // the one option that isn't reported
constexpr char kSoundOff[] = "init_soundon", kStoredCopy[] = "settings";
constexpr char kSoundChoice[] = "preAudioSettings";  // of the loading screen, until it is saved

constexpr struct {
  const char* key;
  bool atFirst;
  bool updated;  // applied at each login, and so reported
} kOptions[] = {
    {kMusic, true, true},
    {kEffects, true, true},
    {"general_autologin", false, false},
    {kPicture, false, true},
    {"notification_playsound", true, true},
    {"notification_buddyonline", true, true},
    {kOutpostAttack, true, true},
    {"notification_refiningfinish", true, true},
    {"notification_productionfinish", true, true},
    {"notification_repairfinish", true, true},
    {"general_showmaphelp", true, false},
    {"general_show_destroy_outpost", true, false},
    {"general_show_defend_outpost", true, false},
    {"general_show_fightgroup_completed", false, false},
};

constexpr std::string_view kReportedSwitches[] = {
    "factionalert", "factionalert_sound", "recharge",   "recharge_sound",   "repair",  "repair_sound",
    "refining",     "refining_sound",     "production", "production_sound", "outpost", "outpost_sound"};

std::string optionText(const Value& value) {
  if (value.isText()) return value.text();
  return value.flag() ? "true" : "false";
}

void reportOption(std::string_view key, const Value& value) {
  OptionsAnalyticsEvent::instance().track(Value::object({{"action", key}, {"option", optionText(value)}}));
}

}  // namespace

SettingsController::SettingsController(Engine& engine) : engine_(engine) {
  setDefaults();
  Global::basePlayer->informed.connect(scope_, [this](const Value& information) {
    setData(information["client_settings"].view(), information["notification_settings"]);
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { loaded_ = false; });
}

void SettingsController::setDefaults() {
  options_ = Value::object();
  for (const auto& option : kOptions) options_.set(option.key, option.atFirst);
  options_.set(kMusic, !Global::settings->isTestServerGame());
  options_.set(kLanguage, Global::localization->getCurrentLanguage());
  unsaved_ = false;
}

void SettingsController::setData(std::string_view text, const Value& notifications) {
  // Another player begins with options of its own.
  if (const int64_t player = Global::cache->account; std::exchange(player_, player) != player) setDefaults();
  // What was changed just before the line broke is newer than what the server knows.
  if (!unsaved_) read(text, notifications);
  options_.set(kPicture, Global::basePlayer->isProfileImageAllowed(true));
  options_.set(kLanguage, Global::localization->getCurrentLanguage());
  takeSoundChoice();
  engine_.clock.after(scope_, kSaveDelay,
                      [this] { Global::cache->storeValue(kStoredCopy, options_.clone()); });

  for (const Value& loaded : {options_.clone(), notifications_.clone()}) {
    for (const auto& [key, value] : loaded.entries())
      if (const auto apply = getUpdateFunction(key.view())) apply(value);
  }
  loaded_ = true;
  if (unsaved_) saveData();
}

void SettingsController::read(std::string_view text, const Value& notifications) {
  while (!text.empty()) {
    const std::string_view pair = text.substr(0, text.find(';'));
    text.remove_prefix(std::min(text.size(), pair.size() + 1));
    const size_t middle = pair.find('=');
    if (middle == pair.npos || middle == 0) continue;
    const std::string_view rest = pair.substr(middle + 1), value = rest.substr(0, rest.find('='));
    // Keys of other versions are kept for them.
    if (!value.empty()) options_.set(pair.substr(0, middle), value == "true");
  }
  notifications_ = Value::object();
  for (const auto& [key, on] : notifications.entries())
    if (key != "id") notifications_.set(key, on.number() == 1);
}

std::function<void(const Value&)> SettingsController::getUpdateFunction(std::string_view key) {
  const bool updated = std::ranges::any_of(
      kOptions, [key](const auto& option) { return option.updated && option.key == key; });
  if (!updated && key != kLanguage && !notifications_.has(key)) return {};
  return [this, key = std::string(key)](const Value& value) { update(key, value); };
}

bool SettingsController::getData(std::string_view key) const {
  return key == kLanguage || options_[key].flag() || notifications_[key].flag();
}

std::string SettingsController::getStringData(std::string_view key) const {
  const Value& value = options_[key];
  return value.isText() || value.flag() ? optionText(value) : "";
}

bool SettingsController::isSoundOn() { return !Global::cache->getValue(kSoundOff).flag(); }

void SettingsController::chooseSound(bool on) {
  Global::cache->storeValue(kSoundOff, !on);
  Global::cache->storeValue(kSoundChoice, on);
  SettingsController* const settings = Global::settingController;
  if (settings && settings->loaded_) settings->takeSoundChoice();
}

void SettingsController::takeSoundChoice() {
  const Value chosen = Global::cache->getValue(kSoundChoice);
  if (chosen.isNone()) return;
  for (const char* key : {kMusic, kEffects}) options_.set(key, chosen.flag());
  saveData();
}

void SettingsController::saveValue(std::string_view key, const Value& value) {
  update(key, value);
  saveData();
}

void SettingsController::setFBImage(bool visible) {
  if (visible != getData(kPicture)) saveValue(kPicture, visible);
}

void SettingsController::setDoNotAskFB(bool never) { Global::cache->storeValue("donotaskfacebook", never); }

void SettingsController::update(std::string_view key, const Value& value) {
  const bool isOption = options_.has(key), on = value.flag();
  if (isOption ? key != kOutpostAttack : std::ranges::count(kReportedSwitches, key) > 0)
    reportOption(key, value);
  if (key == kLanguage) return changeLanguage(value.text());
  (isOption ? options_ : notifications_).set(key, on);
  if (key == kMusic) {
    Global::music->setMusicActive(on);
    Global::cache->storeValue(kSoundOff, !on);
  } else if (key == kEffects) {
    Global::sounds->setEffects(on);
  }
}

void SettingsController::changeLanguage(const std::string& code) {
  if (code == options_[kLanguage].view()) return;
  options_.set(kLanguage, code);
  Global::localization->storeLanguage(code);
  showAlert({.title = "language_change_dialog.title",
             .description = "language_change_dialog.desc",
             .okText = "language_change_dialog.btn"});
}

void SettingsController::saveData() {
  unsaved_ = true;
  saveTimeout_.reset();
  engine_.clock.after(saveTimeout_, kSaveDelay, [this] { flush(); });
}

void SettingsController::flush() {
  saveTimeout_.reset();
  // Until the player's information has come, the server knows better. A choice of sound is saved with it.
  if (loaded_ && Global::server->getSFS().connected() && std::exchange(unsaved_, false)) doSaveData();
}

void SettingsController::doSaveData() {
  if (Global::account->isFBAccount()) Global::requests->setPictureVisible(getData(kPicture));
  std::string text;
  for (const auto& [key, value] : options_.entries())
    text += fmt::format("{}={};", key.view(), optionText(value));
  Global::requests->setClientSettings(text);
  Global::cache->storeValue(kStoredCopy, options_.clone());
  Global::cache->storeValue(kSoundChoice, {});
  if (notifications_.isNone()) return;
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
