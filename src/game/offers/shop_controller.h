#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/clock.h"
#include "base/signal.h"
#include "base/value.h"

namespace quennary {

class BasePlayer;

/// Something that the player has received and is to be told of.
struct Credit {
  std::string type;  ///< "packencashed" for a bought pack, else the type of the service action
  Value data;        ///< the server's message
};

/// Sends purchases for real money to the store, and queues what has been credited or given, so that each
/// thing is announced once and no two at the same time. The services send the reports of a bought pack.
class ShopController {
 public:
  explicit ShopController(BasePlayer& player);
  static ShopController& get();

  /// For a Purchase, which awaits the answer.
  void purchaseItem(const std::string& pack, Duration delay = {});
  /// False, with a word to the player, where nothing can be bought.
  static bool requireBilling();
  Signal<const std::string&> packencashed;  ///< the server has credited this pack

  /// Whoever shows it calls encasheNext() afterwards.
  Signal<const Credit&> announced;
  void encasheNext();

  /// When the last chance for a starter kit ends, in server time. It is given once in a run.
  std::optional<double> starterKitTimeout;
  double lastChanceLeft() const;

 private:
  void onSetPaymentStatus();
  void showWaitForDelivery();
  void hideWaitForDelivery();
  void onPackEncashed(const Value& news);
  void onServiceAction(const Value& action);
  void showEncashe(Credit credit);
  void announceNewest();
  void forget();

  BasePlayer& player_;
  bool delivered_ = false;  // the pack was here before the page reported its payment
  bool deliveryDialog_ = false, announcing_ = false;
  std::vector<Credit> queue_;
  Scope ordering_, nextCredit_, scope_;
};

}  // namespace quennary
