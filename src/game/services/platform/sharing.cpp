/*
 * Builds an invitation to the game and hands it to a kit, or else to the system's program behind
 * an address scheme. The two senders differ in their kit, their HTML layout and their scheme, and
 * both go through open(), which keeps the caller's callback in waiting_. ended() fires that
 * callback, on an event of the kit or straight after the address was opened.
 */
#include "game/services/platform/sharing.h"

#include <fmt/format.h>

#include "platform/device.h"
#include "platform/http.h"

namespace quennary {
namespace {

// The friend's language isn't known, so the invitation is English.
constexpr char kSubject[] = "Quennary";
constexpr char kFound[] =
    "I found this really cool game named Quennary - you should definitely take a look at it.";
constexpr char kEverywhere[] = "It can be played everywhere - smartphone, tablet, browser...";
constexpr char kTry[] = "Try it!";

std::string link() { return serviceSetting("website") + "/eng/"; }

}  // namespace

Sharing::Sharing(const char* kit) : kit_(kit) {
  kit_.listen(scope_, [this](std::string_view, const Value&) { ended(); });
}

void Sharing::open(Scope& scope, Done done, const std::string& html, const char* scheme) {
  waiting_ = done ? std::make_shared<Callback<>>(scope, std::move(done)) : nullptr;
  if (kit_.supported()) {
    kit_.call("open", Value::object({{"subject", kSubject}, {"body", html}, {"html", true}}));
    return;
  }
  // The line breaks and spaces of this text can't stand bare in an address, so it is encoded
  // below.
  const std::string text = fmt::format("{}\r\n{}\r\n\r\n{}\r\n{}", kFound, kEverywhere, kTry, link());
  openAddress(fmt::format("{}:?subject={}&body={}", scheme, kSubject, percentEncoded(text)));
  // No event follows an opened address, so the wait ends here.
  ended();
}

void Sharing::ended() {
  // waiting_ is emptied before the callback runs: a second event then finds nothing to call, and a
  // callback that opens another invitation doesn't lose its new entry.
  if (const auto waiting = std::exchange(waiting_, nullptr)) waiting->last();
}

void GenericMessageControllerMobile::inviteFriends(Scope& scope, Done done) {
  open(scope, std::move(done),
       fmt::format(R"(<p>{0}</p><p>{1}</p><p>{2}</p><a href="{3}" target="_blank">{3}</a>)", kFound,
                   kEverywhere, kTry, link()),
       "sms");
}

void MailControllerMobile::inviteFriendsMail(Scope& scope, Done done) {
  open(scope, std::move(done),
       fmt::format(R"({0} <br>{1} <br><br>{2}<br><br><a href="{3}">{3}</a> )", kFound, kEverywhere, kTry,
                   link()),
       "mailto");
}

}  // namespace quennary
