#pragma once

#include <functional>

#include "base/scope.h"
#include "game/services/service_kit.h"

namespace quennary {

/// Invites friends by a message or a mail that links to the game's site (setting "website"). A kit opens the
/// device's own sheet, with the operation open {subject, body, html}, and tells its end with any event.
/// Without one, the system's program for such messages gets the plain text.
class Sharing {
 public:
  using Done = std::function<void()>;

 protected:
  explicit Sharing(const char* kit);
  /// `done` is called once, whatever the outcome; a later call replaces it.
  void open(Scope& scope, Done done, const std::string& html, const char* scheme);

 private:
  void ended();

  const ServiceKit kit_;
  CallbackPtr<> waiting_;
  Scope scope_;
};

class GenericMessageControllerMobile : public Sharing {
 public:
  GenericMessageControllerMobile() : Sharing("shareMessage") {}
  void inviteFriends(Scope& scope, Done done = {});
};

class MailControllerMobile : public Sharing {
 public:
  MailControllerMobile() : Sharing("shareMail") {}
  void inviteFriendsMail(Scope& scope, Done done = {});
};

}  // namespace quennary
