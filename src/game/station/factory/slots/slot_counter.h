#pragma once

#include <functional>

#include "controls/layout_group.h"
#include "protocol/server_messages.h"

namespace quennary {

/// The foot of a screen of slots: how many the player has out of the most there can be, and the button "add",
/// which buys the next one while there is one to buy.
class FactorySlotsUI : public LayoutGroup {
 public:
  /// Texts are language keys.
  struct Slots {
    std::string facility;  ///< as in the keys of prices and texts: "refining", "production", "miningbot"
    const char *caption, *title;
    int extras, mostExtras;  ///< both with the slot of a rented pack
    std::function<void()> buy;
    ServerMessage bought;
  };

  FactorySlotsUI();
  /// Leaves it as it is, with an open question, when the counts are the same.
  void update(Slots slots);

 private:
  std::string facts_;  // what it shows
  Scope shown_;
};

}  // namespace quennary
