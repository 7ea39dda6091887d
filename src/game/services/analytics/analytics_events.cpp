/*
 * Builds the nested parameter objects that catalogue events carry, and passes raised events on to
 * AnalyticsManager. A caller takes a Value from one of the AnalyticsParams builders and gives it
 * to an event's track, which keeps it in the event's own data before the controllers see it. The
 * builders share small helpers for currencies, items and transactions and touch no event
 * themselves. The attribution event takes another path: its parameters are only stored and a flag
 * is raised.
 */
#include "game/services/analytics/analytics_events.h"

#include "game/core/query_pairs.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/device_words.h"
#include "platform/page.h"

namespace quennary {
namespace {

constexpr std::pair<int, const char*> kBoosters[] = {{6, "RepairKit"},      {11, "ShieldBooster"},
                                                     {12, "DamageBooster"}, {13, "SpeedBooster"},
                                                     {15, "CloakBooster"},  {24, "SlugRolloffBooster"}};

constexpr std::pair<const char*, const char*> kSystems[] = {
    {"WIN", "WINDOWS"}, {"MAC", "OSX"}, {"LNX", "LINUX"}, {"IOS", "IOS"}, {"AND", "ANDROID"}};

/// Parameters of the attribution event, and the keys of the referrer that fill them.
constexpr std::pair<const char*, const char*> kAttribution[] = {
    {"afAttrAdgroupID", "adgroup_id"}, {"afAttrAdgroupName", "adgroup"},
    {"afAttrAdsetID", "adset_id"},     {"afAttrAdsetName", "adset"},
    {"afAttrCampaign", "campaign"},    {"afAttrCampaignID", "campaign_id"},
    {"afAttrClickTime", "click_time"}, {"afAttrInstallTime", "install_time"},
    {"afAttrAdID", "ad_id"},           {"afAttrMediaSource", "media_source"}};

// Wraps one currency as a list of one: {"virtualCurrencies": [{"virtualCurrency": {...}}]}. The
// amount is a Value, so levelUp can hand on its reward without looking at it.
Value currencies(const Value& amount, std::string_view name, std::string_view type) {
  const Value currency = Value::object(
      {{"virtualCurrencyAmount", amount}, {"virtualCurrencyName", name}, {"virtualCurrencyType", type}});
  return Value::object(
      {{"virtualCurrencies", Value::list({Value::object({{"virtualCurrency", currency}})})}});
}

Value items(int amount, std::string_view name, std::string_view type) {
  const Value item = Value::object({{"itemAmount", amount}, {"itemName", name}, {"itemType", type}});
  return Value::object({{"items", Value::list({Value::object({{"item", item}})})}});
}

// Both sides must already be product objects, as made by currencies, items or the "realCurrency"
// object in packPurchase.
Value transaction(const Value& spent, const Value& received, std::string_view name, std::string_view type) {
  return Value::object({{"productsSpent", spent},
                        {"productsReceived", received},
                        {"transactionName", name},
                        {"transactionType", type}});
}

}  // namespace

void BaseAnalyticsEvent::track(const Value& eventParams) {
  // The clone keeps what a controller adds later, such as "userLevel", out of the caller's object.
  if (eventParams.isObject()) data_.set("eventParams", eventParams.clone());
  AnalyticsManager::instance().track(*this);
}

void AppsFlyerAttributionAnalyticsEvent::setEventParams(std::string_view installReferrer) {
  // Unescaped before it is split, so that escaped separators count:
  // "af_channel%3Da%26campaign%3Db" gives two pairs and the channel "a:b".
  QueryPairs pairs = queryPairs(urlUnescaped(installReferrer));
  // Only the exact text "Organic" counts as organic; another spelling gives "NON-ORGANIC".
  Value params =
      Value::object({{"acquisitionChannel", pairs["af_channel"] + ":" + pairs["campaign"]},
                     {"afAttrStatus", pairs["af_status"] == "Organic" ? "ORGANIC" : "NON-ORGANIC"}});
  if (!pairs["is_fb"].empty()) params.set("afAttrIsFacebook", true);
  // Parameters without a value are left out instead of being sent as empty text.
  for (const auto& [parameter, key] : kAttribution)
    if (!pairs[key].empty()) params.set(parameter, pairs[key]);
  // Written straight into the event's data, not through track, so nothing is sent here. The flag
  // goes up only after the data is complete.
  instance().data().set("eventParams", params);
  isNeedSendAppsFlyerEvent = true;
}

Value AnalyticsParams::clientDevice() {
  const Value browser = Page::call("browser", {});
  // Stays when the platform code matches no entry of kSystems.
  const char* system = "BLACKBERRY";
  for (const auto& [code, name] : kSystems)
    if (DeviceWords::platformCode() == code) system = name;
  const char* const mobile = DeviceWords::isLargeTablet() ? "TABLET" : "MOBILE_PHONE";
  return Value::object({{"browserName", browser["name"].text("UNKNOWN")},
                        {"browserVersion", browser["version"].text("0.0.0")},
                        {"deviceName", "UNKNOWN"},
                        {"deviceType", DeviceWords::isDesktop() ? "PC" : mobile},
                        {"operatingSystem", system}});
}

Value AnalyticsParams::booster(int weaponSlot) {
  // A slot outside kBoosters keeps its number as its name: 11 gives "ShieldBooster", 9 gives "9".
  std::string name = std::to_string(weaponSlot);
  for (const auto& [slot, known] : kBoosters)
    if (slot == weaponSlot) name = known;
  // Using a booster is told as a trade of the booster for itself, so both sides hold the same
  // single item.
  return transaction(items(1, name, "booster"), items(1, name, "booster"), "BoosterUsed", "TRADE");
}

Value AnalyticsParams::levelUp(int level, const Value& creditsReward) {
  const Value reward = Value::object(
      {{"rewardName", "credit"}, {"rewardProducts", currencies(creditsReward, "credits", "GRIND")}});
  return Value::object({{"levelUpName", std::to_string(level)}, {"reward", reward}});
}

Value AnalyticsParams::mission(bool isTutorial, int storyId, std::string_view name) {
  return Value::object(
      {{"isTutorial", isTutorial}, {"missionID", std::to_string(storyId)}, {"missionName", name}});
}

Value AnalyticsParams::itemPurchase(const Item& item, int64_t price, bool premium,
                                    std::string_view transactionName) {
  // The flag picks name and type together, so premium prices are "Solar"/"PREMIUM" and the others
  // "Space Bucks"/"GRIND".
  const Value spent =
      premium ? currencies(price, "Solar", "PREMIUM") : currencies(price, "Space Bucks", "GRIND");
  Value params =
      transaction(spent, items(item.amount, item.name, item.mainCategory), transactionName, "PURCHASE");
  params.set("productID", std::to_string(item.id));
  return params;
}

Value AnalyticsParams::packPurchase(std::string_view pack, int64_t cents, std::string_view currency) {
  const Value spent = Value::object(
      {{"realCurrency", Value::object({{"realCurrencyAmount", cents}, {"realCurrencyType", currency}})}});
  // Captures by reference, which holds because it is only called before this method returns.
  const auto bought = [&](const Value& received, const char* name) {
    Value params = transaction(spent, received, name, "PURCHASE");
    params.set("productID", pack);
    return params;
  };
  // The prefix decides what was bought; an unmatched pack counts as a special set. Credits and
  // solar are received with the amount 1 whatever the pack's size, so "productID" is what tells
  // packs apart.
  if (pack.starts_with("credits_pack"))
    return bought(currencies(1, "credits", "GRIND"), "purchasing credits");
  if (pack.starts_with("solar_pack_")) return bought(currencies(1, "solar", "PREMIUM"), "purchasing solar");
  if (pack.starts_with("vip_pack_")) return bought(items(1, pack, "VIP"), "purchasing vip");
  return bought(items(1, pack, "Special sets"), "purchasing special sets");
}

}  // namespace quennary
