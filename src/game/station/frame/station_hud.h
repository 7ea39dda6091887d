#pragma once

#include <memory>
#include <optional>

#include "controls/control.h"

namespace quennary {

class LayoutGroup;
class StationData;
class TextField;

/// The bar along the top of the station. On the main screen it shows the player's card, a greeting and the
/// balances; over all other screens only the balances stay. They count up or down when they change.
class StationHUD : public Control {
 public:
  explicit StationHUD(StationData& model);

  void setStateByScreen(Name screen);
  /// The balances stay as they are shown until the scope ends, so that they give no surprise away.
  void freezeBalances(Scope& scope);
  /// Keeps something that shows for a moment between the back button and what stands on the right.
  void addNotice(const std::shared_ptr<Control>& notice);

 protected:
  void arrange() override;

 private:
  struct Balance {
    std::shared_ptr<TextField> label;
    double shown = 0;
    Scope counting;
  };
  void addGreeting(const StationData& model);
  void addCard();
  void addBalances();
  void spreadBalances(bool spread);
  void count(Balance& balance, int64_t amount);

  DisplayObjectPtr line_;
  std::shared_ptr<Control> notice_;
  std::shared_ptr<LayoutGroup> greeting_, card_, balances_;
  std::optional<bool> spread_;
  Balance solar_, credits_;
  float hidden_ = 0;                  // 1: the card is out of sight
  std::optional<Callback<>> frozen_;  // only asked whether it is live
  Scope sliding_, thawing_, scope_;
};

}  // namespace quennary
