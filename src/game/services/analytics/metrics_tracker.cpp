/*
 * Turns progress, kills, purchases and the use of features into reports for the two metrics kits
 * and the social network. Reports to a kit pass through toGameMetrics or toUsageMetrics, which
 * drop them when that kit's key isn't set. For game metrics, init has to run first, with a player
 * present; for usage metrics, setup names the customer, and login and trackSignUp call it
 * themselves. trackTutorial switches tutorialBlock, which then holds back new levels and ordinary
 * feature usage.
 */
#include "game/services/analytics/metrics_tracker.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "base/log.h"
#include "game/account/account_authentication.h"
#include "game/account/player_device.h"
#include "game/assets/storage/local_cache.h"
#include "game/core/global.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/services/device_words.h"
#include "game/services/platform/apps_flyer_manager.h"
#include "game/services/service_kit.h"
#include "game/services/surroundings.h"
#include "platform/device.h"

namespace quennary {
namespace {

// Must stay in ascending order, because trackKills looks it up with a binary search.
constexpr int kKillMilestones[] = {1, 3, 5, 20, 50, 100, 250, 500, 1000, 5000, 10000, 50000, 100000};
// Ends in a figure dash, not a hyphen. It is both the type of the tutorial's usage reports and the
// start of its design event ids, so a change renames both.
constexpr char kTutorial[] = "Tutorial\u2012";
// Steps missing here are reported under their own id.
constexpr std::pair<std::string_view, const char*> kStepNames[] = {
    {"tutorial_start", "Begin"},
    {"tutorial_fly_beacon", "Navigation"},
    {"tutorial_fight_beacons", "Aiming"},
    {"tutorial_fight_destroy_pirates_3", "NPC"},
    {"tutorial_pvp_tutorial", "Fly_to_PVP"},
    {"tutorial_fly_to_moonstone_sector", "FlyToMoonstone"},
    {"tutorial_enterusername", "Enter_Username"},
    {"tutorial_nuclear_launch", "Nuclear"},
    {"tutorial_signup", "Passed_Signup"},
    {"tutorial_mine_moonstone_30", "Mine"},
    {"tutorial_transfer_moonstone_30", "Transfer"},
    {"tutorial_use_jumpgate", "Jumpgate"},
    {"tutorial_enter_station", "Station"},
    {"tutorial_collect_transfer_30", "Collect"},
    {"tutorial_refine_moonstone_30", "Refine"},
    {"tutorial_speed_up_refine", "Speedup_Refine"},
    {"tutorial_produce_repairkit", "Produce"},
    {"tutorial_speed_up_production", "Speedup Production"},
    {"tutorial_install_repairkit", "Install"},
    {"tutorial_shop_buy_ammo", "Buy_Ammo"},
    {"tutorial_change_mission", "Start_Mission"},
    {"tutorial_first_fight", "Start_Sector"},
    {"tutorial_jump_home", "Jump_Home"},
    {"tutorial_show_fightgroups", "Show_Fightgroups"},
    {"tutorial_destroy_pirateoutpost", "Destroy_Pirateoutpost"}};

const ServiceKit gameMetrics("gameMetrics"), usageMetrics("usageMetrics");

void toGameMetrics(std::string_view operation, Value report) {
  // The key is read at each call, so reports begin to flow as soon as the settings hold one.
  if (!serviceSetting("game_metrics_key").empty()) gameMetrics.call(operation, std::move(report));
}

void toUsageMetrics(std::string_view operation, Value report = Value::object()) {
  if (!serviceSetting("usage_metrics_key").empty()) usageMetrics.call(operation, std::move(report));
}

Value balances() {
  const BasePlayer* const player = Global::basePlayer;
  // Before the player exists the report carries a null instead of zero balances.
  if (!player) return {};
  return Value::object({{"SOFT_CURRENCY", player->getCredits()}, {"HARD_CURRENCY", player->getSolar()}});
}

// Doesn't look at tutorialBlock; that is up to the caller. The money is a parameter because
// tutorial steps are sent without balances.
void reportUsage(std::string_view type, std::string_view subType, std::string_view subSubType,
                 const Value& money) {
  toUsageMetrics("featureUsage", Value::object({{"type", type},
                                                {"subType", subType},
                                                {"subSubType", subSubType},
                                                {"balances", money},
                                                {"quantity", 1}}));
}

// The common end of both virtual goods reports. The caller fills in what was bought, with "type"
// at least, since the log line reads it; price, currency and balances are added here.
void reportGoods(std::string_view operation, Value report, int64_t price, std::string_view currency) {
  logDebug("analytics", "{} of {} for {} {}", operation, report["type"].view(), price, currency);
  report.set("value", price);
  report.set("currency", currency);
  report.set("quantity", 1);
  report.set("isFreeAction", false);
  report.set("balances", balances());
  toUsageMetrics(operation, report);
}

/// The device and where the player came from.
void describeUser(Value& start) {
  const Device& device = Device::current();
  // The whole system text stands as the major version, until the iOS branch below replaces it with
  // the number alone.
  start.set("os_major", device.system);
  if (DeviceWords::isAndroid()) start.set("android_id", device.id);
  if (DeviceWords::isIOS()) {
    // Cuts the text down to the version: "iPhone OS 9.3.5" gives "9.3.5" as os_minor and "9" as
    // os_major. Without a digit the search returns npos, and substr would throw; min turns that
    // into the end of the text and so an empty version.
    std::string version =
        device.system.substr(std::min(device.system.find_first_of("0123456789"), device.system.size()));
    version = version.substr(0, version.find(' '));
    start.set("ios_id", device.id);
    start.set("os_minor", version);
    start.set("os_major", version.substr(0, version.find('.')));
  }
  const InstallReferrer::Marketing marketing = Surroundings::marketing();
  // The pairs hold references into `marketing`, which therefore has to be a named local that lives
  // through the loop. The identifier serves as both publisher and site.
  const std::pair<const char*, const std::string&> sources[] = {{"install_publisher", marketing.identifier},
                                                                {"install_site", marketing.identifier},
                                                                {"install_campaign", marketing.campaign},
                                                                {"install_ad", marketing.ad}};
  for (const auto& [key, value] : sources)
    if (!value.empty()) start.set(key, value);
}

}  // namespace

void MetricsTracker::init() {
  // Without a player it returns before setting the flag, so a later call can still do the work.
  if (inited || !Global::basePlayer) return;
  // Set before the reports below, since trackDesignEvent drops its event while this is false.
  inited = true;
  const bool mobile = Device::current().touch;
  const char* const platform = !mobile ? "Web" : DeviceWords::isIOS() ? "ios" : "android";
  const int sessions = Global::basePlayer->getSessionCount();
  Value start = Value::object({{"secretKey", serviceSetting("game_metrics_secret")},
                               {"gameKey", serviceSetting("game_metrics_key")},
                               {"build", fmt::format("v{}", Version::GAME_VERSION)},
                               {"session", fmt::format("sessioncount_{}", sessions)},
                               {"user", "user_" + Surroundings::coreId()},
                               {"mobile", mobile},
                               {"platform", platform},
                               {"device", platform}});
  describeUser(start);
  // The session's start goes out ahead of its first design event.
  toGameMetrics("start", start);
  trackDesignEvent("Login;Event", 1);
  Surroundings::logSocialEvent("kv_login", 0,
                               Value::object({{"kv_userid", Surroundings::coreId()},
                                              {"kv_sessioncount", sessions},
                                              {"kv_version", Version::GAME_VERSION}}));
}

void MetricsTracker::setup(bool forceUpdate, int userId) {
  // Once set up, an unforced call ends here and its userId is not looked at.
  if (isSetup && !forceUpdate) return;
  isSetup = true;
  // -1 stands for no id given. The core id is then used unless it is "0", and failing both the
  // identifier stays as it was.
  if (userId != -1)
    identifier = std::to_string(userId);
  else if (Surroundings::coreId() != "0")
    identifier = Surroundings::coreId();
  const Device& device = Device::current();
  std::string country = device.language;
  // The country is the language in capitals: "de" gives the country "DE" and the language "de_DE".
  // The cast matters because toupper is undefined for negative char values.
  for (char& letter : country) letter = char(std::toupper(uint8_t(letter)));
  const std::string space =
      device.touch ? (DeviceWords::isIOS() ? "iOS::" : "android::") + DeviceWords::device() : "web";
  toUsageMetrics("setup", Value::object({{"ApiKey", serviceSetting("usage_metrics_key")},
                                         {"Language", device.language + "_" + country},
                                         {"Space", space},
                                         {"Country", country},
                                         {"Version", std::to_string(Version::GAME_VERSION)},
                                         {"UniqueCustomerIdentifier", identifier}}));
}

void MetricsTracker::login() {
  // Forced, so that the service has the current identifier before the login is counted.
  setup(true);
  toUsageMetrics("login");
  // This is how the service tells these devices from the rest.
  if (PlayerDevice::model() == "Nexus 7") toUsageMetrics("birthYear", Value::object({{"year", 1930}}));
}

void MetricsTracker::trackSignUp(int coreId) {
  // Comes first so that the customer is named before the sign-up. It does nothing if an earlier
  // setup has already run.
  setup(false, coreId);
  const InstallReferrer::Marketing marketing = Surroundings::marketing();
  // Without marketing data the partner becomes "organic_default"; with the identifier "a" and the
  // campaign "b" it is "a_b".
  const std::string source = marketing.identifier.empty() ? "organic" : marketing.identifier;
  const std::string campaign = marketing.campaign.empty() ? "default" : marketing.campaign;
  const Value click = Global::cache ? Global::cache->getValue("UniqueCustomerClickToken") : Value();
  toUsageMetrics("signup", Value::object({{"clickToken", click},
                                          {"identifier", source},
                                          {"partner", source + "_" + campaign},
                                          {"campaign", campaign},
                                          {"ad", "default"},
                                          {"landingPage", "default"}}));
}

// Goes through AppsFlyer alone, not to the metrics kits.
void MetricsTracker::trackRegister() { AppsFlyerManager::sendRegisterEvent(); }

void MetricsTracker::trackTutorial(Text step, bool start, Text subStep) {
  // The first two steps block at their start and at their end. "tutorial_fight_beacons" blocks at
  // its start and lifts the block at its end, and the end of the pirates' step lifts it in any
  // case. Other steps leave it alone.
  if (step == "tutorial_start" || step == "tutorial_fly_beacon") tutorialBlock = true;
  if (step == "tutorial_fight_beacons") tutorialBlock = start;
  if (step == "tutorial_fight_destroy_pirates_3" && !start) tutorialBlock = false;
  std::string name(step);
  for (const auto& [key, known] : kStepNames)
    if (key == step) name = known;
  // A start wins over a sub-step. "tutorial_fight_beacons" gives "Aiming_Start" or "Aiming_End",
  // and with the sub-step "_Retry" it gives "Aiming_Retry".
  name += start ? "_Start" : subStep.empty() ? "_End" : subStep;
  // Calls reportUsage directly, past tutorialBlock, because the steps themselves must be reported
  // while the block is on.
  reportUsage(kTutorial, name, "", {});
  // Dropped before init, while the usage report and the social event still go out.
  trackDesignEvent(kTutorial + name);
  Surroundings::logSocialEvent(name);
}

void MetricsTracker::trackLevelUp(int level) {
  if (!tutorialBlock) toUsageMetrics("levelUp", Value::object({{"level", level}}));
}

void MetricsTracker::trackDominationLevelUp(int level) {
  // Goes through trackFeatureUsage, so the tutorial holds it back as it does ordinary levels.
  trackFeatureUsage("domination_level_up", std::to_string(level));
}

void MetricsTracker::trackNPCKills(int kills) { trackKills(kills, "npc_kills", "Kill:NPC", "kv_npckill"); }
void MetricsTracker::trackPVPKills(int kills) { trackKills(kills, "pvp_kills", "Kill;PVP", "kv_pvpkill"); }

void MetricsTracker::trackKills(int kills, Text usage, Text design, Text social) {
  // `kills` is compared as a running total: 20 is reported, 21 is not, and a total that jumps from
  // 19 to 21 skips that milestone. During the tutorial only the design event gets through, as
  // trackFeatureUsage is blocked.
  if (std::ranges::binary_search(kKillMilestones, kills)) {
    trackFeatureUsage(usage, std::to_string(kills));
    trackDesignEvent(design, kills);
  }
  // Outside the milestone check, so the social network hears of each call.
  Surroundings::logSocialEvent(social, 1, Value::object({{"kv_sector", Surroundings::sectorName()}}));
}

void MetricsTracker::trackFeatureUsage(Text type, Text subType, Text subSubType) {
  if (!tutorialBlock) trackFeatureUsageForce(type, subType, subSubType);
}

// The way past tutorialBlock, for features that must be counted during the tutorial too.
void MetricsTracker::trackFeatureUsageForce(Text type, Text subType, Text subSubType) {
  reportUsage(type, subType, subSubType, balances());
}

void MetricsTracker::trackDesignEvent(Text event, double value) {
  // Events before init are lost, not queued.
  if (inited) toGameMetrics("design", Value::object({{"id", event}, {"value", value}}));
}

void MetricsTracker::trackBusinessEvent(Text event, Text currency, double amount) {
  if (inited)
    toGameMetrics(
        "business",
        Value::object({{"id", event}, {"amount", std::llround(amount * 100)}, {"currency", currency}}));
  // Needs an account but not init, and passes the amount on unconverted.
  if (Global::account)
    Global::account->facebook.logPurchase(amount, currency, Value::object({{"fb_content_id", event}}));
}

// Ignores tutorialBlock, as do the other purchases. The item is nested under "item", with the
// category beside it as "type".
void MetricsTracker::trackVirtualGoodsItemPurchase(Text category, int itemId, Text itemName, Text url,
                                                   int64_t price, Text currencyType) {
  const Value item = Value::object({{"id", itemId}, {"url", url}, {"name", itemName}});
  reportGoods("itemPurchase", Value::object({{"type", category}, {"item", item}}), price, currencyType);
}

// Differs from an item purchase in having a sub-type instead of an item; reportGoods adds the same
// price, currency and balances.
void MetricsTracker::trackVirtualGoodsFeaturePurchase(Text featureType, Text featureSubType, int64_t price,
                                                      Text currencyType) {
  reportGoods("featurePurchase", Value::object({{"type", featureType}, {"subType", featureSubType}}), price,
              currencyType);
}

// For currency bought with money, so it bypasses reportGoods: no balances or quantity are added.
// Revenue and payout each bring their own currency and are sent as given, without rounding or
// conversion.
void MetricsTracker::trackVirtualCurrencyPurchase(int64_t amount, Text currencyType, Text paymentType,
                                                  double revenue, Text revenueCurrency, double payout,
                                                  Text payoutCurrency) {
  logDebug("analytics", "currencyPurchase of {} {} for {} {}", amount, currencyType, revenue,
           revenueCurrency);
  toUsageMetrics("currencyPurchase", Value::object({{"amount", amount},
                                                    {"currency", currencyType},
                                                    {"paymentType", paymentType},
                                                    {"revenue", revenue},
                                                    {"revenueCurrency", revenueCurrency},
                                                    {"payout", payout},
                                                    {"payoutCurrency", payoutCurrency},
                                                    {"isFreeAction", false}}));
}

}  // namespace quennary
