#include "game/services/analytics/mix_panel_helper.h"

#include "game/services/service_kit.h"
#include "game/services/surroundings.h"

namespace quennary {
namespace {

const ServiceKit kit("productAnalytics");
bool started = false;
Value dataProperties = Value::object();

bool active() { return started && Surroundings::optionOn("mp_status"); }

void call(std::string_view operation, const char* key, const Value& value) {
  if (active()) kit.call(operation, Value::object({{key, value}}));
}

}  // namespace

void MixPanelHelper::init() {
  const std::string token = Surroundings::optionText("mp_t");
  if (started || token.empty() || !Surroundings::optionOn("mp_status")) return;
  started = true;
  call("start", "token", token);
}

void MixPanelHelper::identify(std::string_view uid) { call("identify", "id", uid); }

void MixPanelHelper::registerProperty(std::string_view key, std::string_view value) {
  if (!active()) return;
  dataProperties.set(key, value);
  call("register", "properties", dataProperties.clone());
}

void MixPanelHelper::eventPropertiesToProfile() { call("setProfile", "properties", dataProperties.clone()); }
void MixPanelHelper::trackLogin() { call("track", "name", "login"); }
void MixPanelHelper::trackRegister() { call("track", "name", "signup"); }
void MixPanelHelper::trackPayment(double price) { call("charge", "price", price); }

}  // namespace quennary
