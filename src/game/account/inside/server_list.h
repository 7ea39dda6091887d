#pragma once

#include <functional>
#include <memory>

#include "base/value.h"
#include "game/account/inside/account_window.h"

namespace quennary {

class KineticScrollArea;

/// The servers on which one can begin, by continents. Test servers aren't shown.
class ServerList : public AccountWindow {
 public:
  /// `chosen` gets the record of a server, or none when the player goes back.
  ServerList(AccountAuthentication& account, const Value& continents, const Value& current,
             std::function<void(const Value&)> chosen);

 private:
  void fill(const Value& continents, std::string_view current);

  const std::function<void(const Value&)> chosen_;
  const std::shared_ptr<Container> rows_;
  std::shared_ptr<KineticScrollArea> area_;
};

}  // namespace quennary
