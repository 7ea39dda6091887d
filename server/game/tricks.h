#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace quennary::server {

/// A wrong behaviour that was asked for, to see how clients bear it.
struct Trick {
  enum class How { slow, silent, refuse, missing, cut, garbage } how = How::slow;
  std::chrono::milliseconds delay{0};
};

/// Which of the next answers go wrong. Everything that is answered has a name: "game:useJumpgate",
/// "account:login", "zone:login", "/storage/textures/label.atf" ...
class Tricks {
 public:
  /// For the next `times` answers whose name contains the text.
  void add(std::string part, Trick trick, int times);
  void clear() { planned_.clear(); }
  std::optional<Trick> next(std::string_view name) { return planned_.empty() ? std::nullopt : find(name); }

 private:
  std::optional<Trick> find(std::string_view name);
  struct Planned {
    std::string part;
    Trick trick;
    int times;
  };
  std::vector<Planned> planned_;
};

}  // namespace quennary::server
