#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class Engine;

/// The player's options, the switches for the server's notifications, and the flags of help that is shown
/// only once. They come with the player's information, take effect at once, and go back to the server a
/// second after the last change. Everybody reaches it as Global::settingController.
class SettingsController {
 public:
  explicit SettingsController(Engine& engine);

  /// Both as the server keeps them: "key=true;key=false;", and a number for each notification.
  void setData(std::string_view text, const Value& notifications);
  /// Whether an option or a notification is on; for the language, whether there is one.
  bool getData(std::string_view key) const;
  /// The player's choice: a flag, or the code of a language.
  void saveValue(std::string_view key, const Value& value);
  /// What applies and reports a new value of an option or a notification; empty for keys that are only kept.
  std::function<void(const Value&)> getUpdateFunction(std::string_view key);
  /// Sends a save that is still waiting now. For the end of a login, while the connection still stands.
  void flush();

  void setFBImage(bool visible);

  // Help that is shown once. getData() reads the flags by these keys.
  void setMapHelpViewed() { saveValue("general_showmaphelp", false); }
  void setOutpostDestroyViewed() { saveValue("general_show_destroy_outpost", false); }
  void setOutpostDefendHelpViewed() { saveValue("general_show_defend_outpost", false); }

  /// The choice of sound on the loading screen. It wins over what the server has stored.
  static void chooseSound(bool on);
  /// As this device was left last, before the player's options are there.
  static bool isSoundOn();

  // No caller in the game.
  std::string getStringData(std::string_view key) const;
  void setDoNotAskFB(bool never);
  void setShow_fightgroup_completed() { saveValue("general_show_fightgroup_completed", true); }

 private:
  void setDefaults();
  void read(std::string_view text, const Value& notifications);
  void takeSoundChoice();
  void update(std::string_view key, const Value& value);
  void changeLanguage(const std::string& code);
  void saveData();
  void doSaveData();

  Engine& engine_;
  Value options_, notifications_;  // the second is none until the first load
  int64_t player_ = 0;
  bool unsaved_ = false;
  bool loaded_ = false;  // the information of this login has come
  Scope saveTimeout_, scope_;
};

}  // namespace quennary
