#pragma once

#include "base/value.h"
#include "game/windows/ui_window.h"

namespace quennary {

class Sector;

/// A member of the player's alliance calls for help: who it is and where, and a button that flies there. A
/// call is dropped if it comes soon after the hit of an enemy pilot or of a raid, while another is shown, or
/// from where the ship could not go. One that a pause or a lost line has closed is shown again afterwards.
class UIHelpRequest final : public UIWindow {
 public:
  UIHelpRequest();
  void show(std::shared_ptr<Sector> where, Value pilot);

 private:
  void receive(const Value& request);
  void build() override;
  void closed() override;

  std::shared_ptr<Sector> sector;
  Value playerData;
  Value call_;  // until it is answered
};

}  // namespace quennary
