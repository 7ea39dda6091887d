#include "game/core/install_referrer.h"

#include <algorithm>

#include "game/core/debug.h"
#include "game/core/query_pairs.h"
#include "game/core/remote_options.h"
#include "platform/device.h"
#include "platform/page.h"

namespace quennary {
namespace {

/// The part of the page's address that campaigns write, if this is how the player came.
std::string campaignInAddress() {
  const std::string address = Page::address();
  const size_t query = address.find('?');
  if (query == address.npos || address.find("utm_source=", query) == address.npos) return {};
  return address.substr(query + 1, address.find('#', query) - query - 1);
}

}  // namespace

InstallReferrer::InstallReferrer() : text_(Page::parameter("referrer")) {
  if (text_.empty()) text_ = campaignInAddress();
  if (text_.empty()) text_ = Device::current().installer;
  // Some only know it later.
  Page::offer(scope_, "installReferrer", [this](const Value& referrer) {
    set(referrer.text());
    Debug::callErrorLog("install event refferer:" + text_);
    return Value();
  });
}

void InstallReferrer::set(std::string text) {
  text_ = std::move(text);
  changed();
}

InstallReferrer::Marketing InstallReferrer::marketing(const RemoteOptions& options) const {
  Marketing all;
  if (text_.empty()) return all;
  const QueryPairs pairs = queryPairs(urlUnescaped(text_));
  const auto find = [&](std::string_view name) {
    const auto found = pairs.find(name);
    return found == pairs.end() ? std::string("undefined") : found->second;
  };
  const bool bySource = pairs.contains("utm_source") && !find("utm_source").empty();
  const std::string status = find("af_status");
  if (bySource)
    all = {find("utm_source"), find("utm_campaign"), find("utm_content")};
  else if (status != "Organic" && status != "Facebook Ads")
    all.identifier = text_;
  if (status == "Facebook Ads") all = {"facebookads", find("campaign_name"), find("adset_name")};

  const std::pair<const char*, std::string*> lists[] = {{"partner_tracking_vars", &all.identifier},
                                                        {"campaign_tracking_vars", &all.campaign},
                                                        {"ad_tracking_vars", &all.ad}};
  for (const auto& [list, value] : lists) {
    const Value* const found = options.find(list);
    const std::string names = found ? found->text() : "";
    for (std::string_view rest = names; !rest.empty();) {
      const std::string_view name = rest.substr(0, rest.find(' '));
      rest.remove_prefix(std::min(rest.size(), name.size() + 1));
      if (pairs.contains(name)) *value = find(name);
    }
  }
  all.sub = pairs.contains("af_sub1") ? Value(find("af_sub1")) : Value();
  return all;
}

}  // namespace quennary
