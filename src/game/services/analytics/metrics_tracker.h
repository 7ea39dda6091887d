#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace quennary {

/// Reports progress, kills, purchases and the use of features to three outlets at once;
/// `Global::getMetrics()` is always there. The outlets are the social network's app events and two kits:
///
///   "gameMetrics"   start, design {id, value}, business {id, amount, currency}; nothing before `init`
///   "usageMetrics"  setup, login, signup, birthYear, featureUsage, levelUp, itemPurchase, featurePurchase,
///                   currencyPurchase
class MetricsTracker {
 public:
  using Text = std::string_view;
  static constexpr char HARD_CURRENCY[] = "hart", SOFT_CURRENCY[] = "soft";

  /// During the tutorial, new levels and the use of features aren't reported. Purchases always are.
  bool tutorialBlock = false;

  void init();  ///< counts once in a run
  void setup(bool forceUpdate = false, int userId = -1);
  void login();
  void trackSignUp(int coreId);
  void trackRegister();

  /// `subStep` brings its own separator.
  void trackTutorial(Text step, bool start = false, Text subStep = {});
  void trackLevelUp(int level);
  void trackDominationLevelUp(int level);
  void trackNPCKills(int kills);
  void trackPVPKills(int kills);
  void trackFeatureUsage(Text type, Text subType, Text subSubType = {});
  void trackFeatureUsageForce(Text type, Text subType, Text subSubType = {});
  void trackDesignEvent(Text event, double value = 0);
  void trackBusinessEvent(Text event, Text currency, double amount);
  void trackVirtualGoodsItemPurchase(Text category, int itemId, Text itemName, Text url, int64_t price,
                                     Text currencyType);
  void trackVirtualGoodsFeaturePurchase(Text featureType, Text featureSubType, int64_t price,
                                        Text currencyType);
  void trackVirtualCurrencyPurchase(int64_t amount, Text currencyType, Text paymentType, double revenue,
                                    Text revenueCurrency, double payout, Text payoutCurrency);

 private:
  void trackKills(int kills, Text usage, Text design, Text social);

  bool inited = false, isSetup = false;
  std::string identifier;
};

}  // namespace quennary
