#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/value.h"
#include "game/assets/storage/secret.h"
#include "game/assets/storage/stored_values.h"
#include "platform/files.h"

namespace quennary {

/// What the game remembers between two runs: settings and logins by key, and the folder of downloaded files.
/// A crash at any moment leaves the old or the new state. Passwords and what can be used like one are sealed.
///
/// What a server has given out belongs to that server alone: logins, what is kept for its players, downloads.
/// Whoever plays elsewhere for an evening takes nothing along and finds everything again at home. Each server
/// has a file and a folder of its own, so two games on different servers don't disturb each other.
class LocalCache {
 public:
  static constexpr uint64_t kRoomNeeded = 30 << 20;

  explicit LocalCache(Workers& workers);
  ~LocalCache();

  Value getValue(std::string_view key) const;  ///< none when it was never stored
  void storeValue(std::string_view key, const Value& value);

  /// Which server's values count from now on. Anybody can take another server's `id`, but not its `host`, so
  /// only both together tell which it is; see hostOf().
  void useServer(const std::string& id, const std::string& host);
  /// The same as above for that server; for the device while none is known.
  Value getServerValue(std::string_view key) const;
  void storeServerValue(std::string_view key, const Value& value) { storeServerEntry({}, key, value); }
  /// One entry of a value that holds many, so that no other tab's entry is lost. None removes it. False when
  /// a page's storage is full or shut.
  bool storeServerEntry(std::string_view group, std::string_view key, const Value& value);
  /// What that server knows this device by. No other server is told the same, as it opens accounts.
  std::string deviceId();

  /// The same for one of the server's players; `account` says who that is.
  Value getAccountValue(std::string_view key) const;
  void storeAccountValue(std::string_view key, const Value& value);
  /// For what is explained to each player only once: true when it is asked for the first time.
  bool isFirstTime(std::string_view key);
  int64_t account = 0;  ///< the player's core id; 0 while nobody is known

  struct AccountData {
    std::string username, pass;
    bool isfb = false;  ///< logs in through a social network, without a name and password
  };
  AccountData getAccountData() const;
  void saveAccountData(const AccountData& data);

  /// Where what comes from that server is kept.
  Folder downloads() const;
  /// Empties that folder when it is of another version of the game or its content.
  void init(std::string_view version);
  /// Whether there is room for downloads.
  static bool hasRoom();

  // No caller in the game.
  Value getSettingsData() const { return getValue("settings"); }
  void saveSettingsData(const Value& settings) { storeValue("settings", settings); }

 private:
  StoredValues& ofServer() { return server_ ? *server_ : device_; }
  const StoredValues& ofServer() const { return server_ ? *server_ : device_; }
  Value opened(std::string_view key, const Value& value) const;
  Value sealed(std::string_view key, const Value& value);
  bool store(StoredValues& values, std::string_view group, std::string_view key, const Value& value);
  bool save(StoredValues& changed);

  Workers& workers_;
  SecretWriter secrets_;
  StoredValues device_;
  std::unique_ptr<StoredValues> server_;  // none while no server is known
};

}  // namespace quennary
