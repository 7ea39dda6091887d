#pragma once

#include <optional>

#include "game/offers/purchase.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// The base of the windows that offer one pack: its price, a countdown, and a buy button that gives way to a
/// waiting mark while it is being bought here. It closes when the pack has been credited.
class OfferWindow : public UIWindow {
 protected:
  /// These lie in the layer of the pop-ups, so that a store's question comes above them.
  OfferWindow(const char* scriptName, const char* art);

  /// For build(): what is shown is what the button buys.
  void sell(const std::string& pack);
  /// Shows the time until that moment in server time, and calls expired() when it has come.
  void countDownTo(double end);
  virtual void expired() { hide(); }
  virtual void purchaseStarted() {}
  virtual void showProgress();

  std::optional<Purchase> purchase_;  ///< of the pack that is shown
};

}  // namespace quennary
