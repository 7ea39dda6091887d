#pragma once

#include <string>
#include <string_view>

#include "base/signal.h"
#include "base/value.h"

namespace quennary {

class RemoteOptions;

/// What brought the player to the game: the advertisement, campaign or site, as the device or the page tells
/// it in pairs "name=value&name=value". It goes along when an account is made.
class InstallReferrer {
 public:
  InstallReferrer();

  /// As it was told; empty when nobody knows.
  const std::string& text() const { return text_; }
  void set(std::string text);
  Signal<> changed;

  struct Marketing {
    std::string identifier, campaign, ad;
    Value sub = "";  ///< none when the text has no such part
  };
  /// What the text means, with the names that the remote options add.
  Marketing marketing(const RemoteOptions& options) const;

 private:
  std::string text_;
  Scope scope_;
};

}  // namespace quennary
