#include "game/services/analytics/simplest_tracker.h"

#include "base/log.h"
#include "game/core/query_pairs.h"
#include "game/core/version.h"
#include "game/services/analytics/report_queue.h"
#include "game/services/device_words.h"
#include "game/services/service_kit.h"
#include "game/services/surroundings.h"

namespace quennary {
namespace {

constexpr const char* kCampaignKeys[] = {"utm_source",   "utm_medium", "utm_term",  "utm_content",
                                         "utm_campaign", "anid",       "partner_id"};

}  // namespace

bool SimplestTracker::send(const Fields& hit) const {
  const std::string address = serviceSetting("web_analytics"),
                    trackingID = serviceSetting("web_analytics_id");
  if (clientID.empty() || address.empty() || trackingID.empty()) return false;
  Fields fields{{"v", "1"},        {"tid", trackingID}, {"cid", clientID},
                {"uid", clientID}, {"an", "Quennary"},  {"av", std::to_string(Version::GAME_VERSION)}};
  fields.insert(fields.end(), hit.begin(), hit.end());
  Reports::webAnalytics.send({.address = address + "?" + formEncoded(fields)});
  return true;
}

void SimplestTracker::sendEvent(std::string_view category, std::string_view action, std::string_view label,
                                std::string_view value) const {
  Fields hit{{"t", "event"}, {"ds", DeviceWords::platform()}};
  hit.emplace_back("ec", category);
  hit.emplace_back("ea", action);
  if (!label.empty()) hit.emplace_back("el", label);
  if (!value.empty()) hit.emplace_back("ev", value);
  send(hit);
}

void SimplestTracker::sendScreenview(std::string_view screenName) const {
  send({{"ds", DeviceWords::platform()}, {"t", "screenview"}, {"cd", std::string(screenName)}});
}

void SimplestTracker::sendUtmData() {
  // In the browser the referrer is the variable of that name in the page's address.
  const std::string referrer = Surroundings::installReferrer();
  if (!isNewPlayer || utmDataSend || referrer.empty()) return;
  QueryPairs pairs = queryPairs(urlUnescaped(referrer));
  if (pairs["af_status"] == "Facebook Ads") {
    pairs["utm_source"] = "facebookads";
    pairs["utm_campaign"] = pairs["campaign_name"];
    pairs["utm_content"] = pairs["adset_name"];
  }
  Fields hit{{"ds", DeviceWords::platform()}};
  for (const char* key : kCampaignKeys)
    if (!pairs[key].empty()) hit.emplace_back(key, pairs[key]);
  utmDataSend = send(hit);
  // Only the hit's own part: the tracking id belongs in no log.
  if (utmDataSend)
    logInfo("analytics", "GA_UTM_URL: {}?{}", serviceSetting("web_analytics"), formEncoded(hit));
}

}  // namespace quennary
