#pragma once

#include <memory>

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
  void count(Balance& balance, int64_t amount);

  DisplayObjectPtr line_;
  std::shared_ptr<LayoutGroup> greeting_, card_, balances_;
  std::shared_ptr<TextField> welcome_;
  Balance solar_, credits_;
  float hidden_ = 0;  // 1: the card is out of sight
  Scope sliding_, scope_;
};

}  // namespace quennary
