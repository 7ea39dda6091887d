/*
 * Answers questions of the services from the objects that Global points to. Each method tests its
 * pointer at the moment of the call and keeps nothing, so an answer can change once an account, a
 * player or a world exists. Without the object, questions get an empty or neutral value, and the
 * two methods that pass something on do nothing.
 */
#include "game/services/surroundings.h"

#include "game/account/account_authentication.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/space/world/sector_controller.h"

namespace quennary {

std::string Surroundings::coreId() {
  return std::to_string(Global::basePlayer ? Global::basePlayer->getCoreUID() : 0);
}

Value Surroundings::loginData() { return Global::account ? Global::account->userloginData() : Value(); }

std::string Surroundings::sectorName() {
  return Global::world ? Global::getSector()->getCurrent()->getName() : std::string();
}

std::string Surroundings::installReferrer() { return Global::referrer ? Global::referrer->text() : ""; }

InstallReferrer::Marketing Surroundings::marketing() {
  // The options belong to the version, so both objects are needed.
  if (!Global::referrer || !Global::version) return {};
  return Global::referrer->marketing(Global::version->options());
}

std::string Surroundings::optionText(std::string_view key) {
  // find() gives null for a missing key. A missing key, a missing version and an empty option
  // therefore all look the same to the caller.
  const Value* const option = Global::version ? Global::version->options().find(key) : nullptr;
  return option ? std::string(option->view()) : std::string();
}

bool Surroundings::optionOn(std::string_view key) {
  return Global::version && Global::version->options().on(key);
}

void Surroundings::setAway(bool away) {
  if (Global::gamestate) Global::gamestate->inExternalDialog = away;
}

void Surroundings::logSocialEvent(std::string_view name, double valueToSum, const Value& parameters) {
  if (Global::account) Global::account->facebook.logEvent(name, valueToSum, parameters);
}

}  // namespace quennary
