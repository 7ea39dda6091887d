#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>

namespace quennary::server {

/// Slows down the guessing of passwords. After a few attempts on one account from one address, each further
/// one has to wait twice as long as the last, up to a minute. Attempts from other addresses, and logins that
/// need no typed password, are not affected, so guessing can't lock the owner out.
class LoginThrottle {
 public:
  /// Counts an attempt before its outcome is known, so that parallel guesses count too. False: too early.
  bool admit(int64_t account, const std::string& address, int64_t now);
  void succeeded(int64_t account, const std::string& address) { attempts_.erase({account, address}); }

 private:
  struct Attempts {
    int count = 0;
    int64_t nextAt = 0;
  };
  std::map<std::pair<int64_t, std::string>, Attempts> attempts_;
};

}  // namespace quennary::server
