#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace quennary::server {

/// A failure that a test has asked for, to see how clients cope with it.
struct InjectedFault {
  enum class Kind { slow, held, silent, refuse, missing, cut, trickle, garbage } kind = Kind::slow;
  std::chrono::milliseconds delay{0};
};

/// Which of the next answers go wrong. Everything that is answered has a name: "game:useJumpgate",
/// "account:login", "zone:login", "/storage/textures/label.atf" ...
class InjectedFaults {
 public:
  /// For the next `times` answers whose name contains the text; a "*" in it stands for any others.
  void add(std::string part, InjectedFault fault, int times);
  /// All goes well again, and what was held is done.
  void clear();
  /// Keeps a request of the game until then, so that a test decides what happens before its answer.
  void hold(std::function<void()> request) { held_.push_back(std::move(request)); }
  std::optional<InjectedFault> next(std::string_view name) {
    return planned_.empty() ? std::nullopt : find(name);
  }

 private:
  std::optional<InjectedFault> find(std::string_view name);
  struct Planned {
    std::string part;
    InjectedFault fault;
    int times;
  };
  std::vector<Planned> planned_;
  std::vector<std::function<void()>> held_;
};

}  // namespace quennary::server
