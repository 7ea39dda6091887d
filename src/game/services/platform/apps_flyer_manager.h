#pragma once

#include <string_view>

#include "base/scope.h"

namespace quennary {

class EasyPushNotification;

/// Install attribution (settings "attribution_key" and "app_store_id"). The object starts the kit and turns
/// its conversion data into the install referrer; the reports are static and do nothing before that.
///
/// Kit "attribution": setKey, setCustomerUserId, collectAndroidId, collectImei, trackLaunch, passDeepLinks,
/// subscribeToConversions, subscribeToValidations, event {name, value}, registerUninstall {token}, validate.
/// An operation that fails answers {code, name, message}. Its event: conversion {json}.
class AppsFlyerManager {
 public:
  using Text = std::string_view;

  explicit AppsFlyerManager(EasyPushNotification* push);
  ~AppsFlyerManager();

  static void sendPurchaseEvent(double price, Text currencyCode, Text name);
  static void sendTutorialCompletionEvent(Text stage);
  static void sendRegisterEvent();
  static void validateAndTrackInAppPurchaseAndroid(Text signature, Text purchaseData, Text price,
                                                   Text currency, Text parameters);

  // No caller in the game.
  static void validateAndTrackInAppPurchaseiOS(Text productId, Text transactionId, Text price, Text currency,
                                               Text parameters);

 private:
  Scope scope_;
};

}  // namespace quennary
