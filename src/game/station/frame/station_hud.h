#pragma once

#include <memory>

#include "controls/control.h"

namespace quennary {

class TextField;

/// The bar along the top of the station. On the main screen it shows who the player is and greets him; over
/// all others only the balances stay.
class StationHUD : public Control {
 public:
  StationHUD();

  void showAll(bool all);

 protected:
  void arrange() override;

 private:
  /// A balance that counts up or down to its new value.
  struct Balance {
    std::shared_ptr<TextField> label;
    double shown = 0;
    Scope counting;
  };
  void addGreeting();
  void addCard();
  void addBalances();
  void count(Balance& balance, int64_t amount);

  DisplayObjectPtr line_, strip_;
  std::shared_ptr<Container> greeting_, card_, purse_;
  std::shared_ptr<TextField> welcome_;
  DisplayObjectPtr screenButton_;
  Balance solar_, credits_;
  float hidden_ = 0;  // 1: out of sight
  Scope sliding_, scope_;
};

}  // namespace quennary
