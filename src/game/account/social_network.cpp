#include "game/account/social_network.h"

#include "base/log.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "platform/page.h"

namespace quennary {
namespace {

constexpr const char* kRights = "public_profile,email,user_friends";

/// Its own window takes the player out of the game, who is not gone for that.
void setAway(bool away) { Global::gamestate->inExternalDialog = away; }

}  // namespace

SocialNetwork::SocialNetwork() {
  Page::offer(scope_, "socialAnswer", [this](const Value& answer) {
    answered(answer);
    return Value();
  });
}

std::string SocialNetwork::userId() const {
  // Scripts of pages write this where they know nobody.
  const std::string id = profile_["id"].text();
  return id == "undefined" ? "" : id;
}

void SocialNetwork::authenticate(Scope& scope, std::function<void(Outcome)> done) {
  const auto waiting = std::make_shared<Callback<Outcome>>(scope, std::move(done));
  if (authenticated()) return waiting->last(Outcome::connected);
  if (const auto before = std::exchange(waiting_, waiting)) before->last(Outcome::cancelled);
  setAway(true);
  if (!Page::call("socialLogin", Value::object({{"permissions", kRights}})).flag()) {
    logWarning("account", "the page has no login of the social network");
    if (waiting_ == waiting) waiting_ = nullptr;
    setAway(false);
    waiting->last(Outcome::missing);
  }
}

void SocialNetwork::answered(const Value& answer) {
  setAway(false);
  Outcome outcome = answer["cancelled"].flag() ? Outcome::cancelled : Outcome::failed;
  if (!answer["id"].text().empty()) profile_ = answer.clone();
  if (authenticated()) outcome = Outcome::connected;
  if (outcome == Outcome::failed)
    logWarning("account", "the social network's login failed: {}", answer["error"].text());
  if (const auto waiting = std::exchange(waiting_, nullptr)) waiting->last(outcome);
}

void SocialNetwork::disconnect() {
  if (authenticated()) Page::call("socialLogout", Value::object());
  profile_ = {};
}

void SocialNetwork::logEvent(std::string_view name, double value) const {
  Page::call("socialEvent", Value::object({{"name", name}, {"value", value}}));
}

}  // namespace quennary
