#pragma once

#include <string>
#include <string_view>

#include "base/clock.h"
#include "base/signal.h"

namespace quennary {

/// One purchase for real money, from the press until the server has credited the pack. The window in which it
/// was begun holds it and shows how far it is. A window that closes no longer waits; the purchase goes on,
/// and the ShopController announces what has come of it.
class Purchase {
 public:
  /// Does nothing while this one is under way. The delay lets a waiting mark be drawn before the store takes
  /// over.
  void begin(const std::string& pack, Duration delay = {});
  /// "preparing_payment" or "wait_for_payment_complete"; empty while nothing is awaited.
  std::string_view status() const { return status_; }
  /// The store has taken the money, and the server's word is awaited.
  bool isPaid() const;
  Signal<> progress;  ///< the status has changed

 private:
  void setStatus(std::string_view status);

  std::string_view status_;
  Scope waiting_;
};

}  // namespace quennary
