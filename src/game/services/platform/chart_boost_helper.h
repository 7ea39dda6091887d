#pragma once

#include "game/services/service_kit.h"

namespace quennary {

/// Starts the ad network (kit "ads"), on every platform with the same id. Nothing else of it is used.
struct ChartBoostHelper {
  static void initAndroid() {
    const std::string appId = serviceSetting("ads_app_id");
    if (appId.empty()) return;
    ServiceKit("ads").call("start",
                           Value::object({{"appId", appId}, {"signature", serviceSetting("ads_signature")}}));
  }
};

}  // namespace quennary
