/*
 * Starts the attribution kit when a key is set, turns its conversion data into the install
 * referrer and passes the game's reports on. The constructor raises a flag shared by the whole
 * file, listens, and then runs the setup steps in order. The static reports go through call(),
 * which drops them while the flag is down. Uninstall tracking comes last, because it needs the
 * token from the push object.
 */
#include "game/services/platform/apps_flyer_manager.h"

#include <fmt/format.h>

#include "base/json.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/services/device_words.h"
#include "game/services/platform/easy_push_notification.h"
#include "game/services/service_kit.h"
#include "game/services/surroundings.h"

namespace quennary {
namespace {

const ServiceKit kit("attribution");
// The reports are static and have no object to ask, so this tells them whether one has started the
// kit.
bool started = false;

void call(std::string_view operation, Value arguments) {
  if (started) kit.call(operation, std::move(arguments));
}

void sendEvent(const char* name, const std::string& value) {
  call("event", Value::object({{"name", name}, {"value", value}}));
}

void takeConversion(std::string_view json) {
  const Value data = parseJson(json).value_or(Value());
  // Text that is no JSON record ends here and leaves the earlier referrer as it was.
  if (!data.isObject() || !Global::referrer) return;
  std::string referrer;
  // Builds one line of pairs: a = "x" and n = 3 give a=x&n=3. Text goes in bare, other values as
  // JSON.
  for (const auto& [name, value] : data.entries())
    referrer += fmt::format("{}{}={}", referrer.empty() ? "" : "&", name.view(),
                            value.isText() ? value.text() : writeJson(value));
  Global::referrer->set(referrer);
}

void start(const std::string& key) {
  struct Step {
    int number;
    const char* operation;
    Value arguments = Value::object();
  };
  const Value appId = DeviceWords::isIOS() ? Value(serviceSetting("app_store_id")) : Value();
  // The order of this list is the order of the calls; the numbers serve the error log alone, and
  // two operations share number 4.
  std::vector<Step> steps{{1, "subscribeToConversions"},
                          {3, "setKey", Value::object({{"key", key}, {"appId", appId}})}};
  if (Surroundings::coreId() != "0")
    steps.push_back({4, "setCustomerUserId", Value::object({{"id", Surroundings::coreId()}})});
  steps.insert(steps.end(), {{4, "collectAndroidId", Value::object({{"on", true}})},
                             {5, "collectImei", Value::object({{"on", false}})},
                             {6, "trackLaunch"},
                             {7, "passDeepLinks"},
                             {8, "subscribeToValidations"}});
  // The first answer with a message ends the setup, so later steps don't run. The flag is already
  // up by then, so reports still reach the kit.
  for (const Step& step : steps)
    if (const Value error = kit.call(step.operation, step.arguments); error.has("message"))
      return Debug::callErrorLog(fmt::format("AppsFlyer init error at step {} {} {} {}", step.number,
                                             error["code"].text(), error["name"].text(),
                                             error["message"].text()));
}

}  // namespace

AppsFlyerManager::AppsFlyerManager(EasyPushNotification* push) {
  // The option from the surroundings wins over the setting.
  std::string key = Surroundings::optionText("appsflyer_api_key");
  if (key.empty()) key = serviceSetting("attribution_key");
  if (key.empty() || !kit.supported()) return;
  started = true;
  // Listening comes before start(), whose first step subscribes to conversions; an early one would
  // otherwise be missed.
  kit.listen(scope_, [](std::string_view event, const Value& data) {
    if (event == "conversion") takeConversion(data["json"].view());
  });
  start(key);
  if (!push) return;
  // Reads the token when it runs, so it serves both a token that is there now and one that comes
  // later. Spaces and angle brackets are removed: "<ab12 cd34>" becomes "ab12cd34".
  const auto registerUninstall = [push] {
    std::string token = push->getDeviceToken();
    std::erase_if(token, [](char letter) { return letter == ' ' || letter == '<' || letter == '>'; });
    call("registerUninstall", Value::object({{"token", token}}));
  };
  // A token that is already known may have been announced before this object existed, so waiting
  // for the signal could miss it.
  if (push->getDeviceToken().empty())
    push->DeviceTokenRegistered.connect(scope_, registerUninstall);
  else
    registerUninstall();
}

AppsFlyerManager::~AppsFlyerManager() { started = false; }

void AppsFlyerManager::sendPurchaseEvent(double price, Text currencyCode, Text name) {
  sendEvent("af_purchase", writeJson(Value::object({{"af_revenue", fmt::format("{}", price)},
                                                    {"af_content_id", name},
                                                    {"af_currency", currencyCode}})));
}

void AppsFlyerManager::sendTutorialCompletionEvent(Text stage) {
  sendEvent("af_tutorial_completion", writeJson(Value::object({{"af_content_id", stage}})));
}

void AppsFlyerManager::sendRegisterEvent() { sendEvent("af_complete_registration", ""); }

void AppsFlyerManager::validateAndTrackInAppPurchaseAndroid(Text signature, Text purchaseData, Text price,
                                                            Text currency, Text parameters) {
  // The kit gets these by position, so their order must stay.
  const Value texts = Value::list(
      {serviceSetting("billing_public_key"), signature, purchaseData, price, currency, parameters});
  call("validate", Value::object({{"texts", texts}}));
}

void AppsFlyerManager::validateAndTrackInAppPurchaseiOS(Text productId, Text transactionId, Text price,
                                                        Text currency, Text parameters) {
  // The empty third place keeps price, currency and parameters at the same positions as in the
  // Android list.
  call("validate",
       Value::object({{"texts", Value::list({productId, transactionId, {}, price, currency, parameters})}}));
}

}  // namespace quennary
