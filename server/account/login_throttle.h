#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <string>
#include <utility>

namespace quennary::server {

/// Slows down the guessing of passwords. After a few attempts with one name or e-mail address from one place,
/// each further one has to wait twice as long as the last, up to a minute. Attempts from other places, and
/// logins that need no typed password, are not affected, so guessing can't lock the owner out. It doesn't
/// know accounts: a wait for an e-mail address after guesses at a name would tell that both are one player's.
class LoginThrottle {
 public:
  /// Counts an attempt before its outcome is known, so that parallel guesses count too. False: too early.
  bool admit(const std::string& identity, const std::string& place, int64_t now);
  void succeeded(const std::string& identity, const std::string& place) {
    attempts_.erase(keyOf(identity, place));
  }

 private:
  /// Accounts are found regardless of case. A number, as what is typed may be long.
  using Key = std::pair<size_t, std::string>;
  static Key keyOf(std::string identity, const std::string& place);

  struct Attempts {
    int count = 0;
    int64_t nextAt = 0;
  };
  std::map<Key, Attempts> attempts_;
};

}  // namespace quennary::server
