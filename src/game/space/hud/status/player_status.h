#pragma once

#include "game/space/hud/status/currency_status.h"
#include "game/windows/arrows/pointer_arrow.h"
#include "game/windows/ui_element.h"

namespace quennary {

class UIMissionHeads;

/// The block in the top left corner: the balances, the places of the mission heads, and one button that
/// advertises a running discount, else the first starter kit, else the second.
class UIPlayerStatus final : public UIElementGpu {
 public:
  UIPlayerStatus();

  // Where flying rewards go.
  DisplayObjectPtr getCreditsDisplay() const { return currency_.getCashIcon(); }
  DisplayObjectPtr getSolarDisplay() const { return currency_.getSolarIcon(); }
  std::shared_ptr<ClipSprite> getOfferDisplay() const { return ui->clip("starterkitbutton"); }

  UIMissionHeads& getMissionHeads() const { return *heads_; }
  // The places of the heads: 1 is the first, any other number the second.
  std::shared_ptr<ClipSprite> getHeadContainer(int index) const {
    return ui->clip(index == 1 ? "missions/head1" : "missions/head2");
  }
  std::shared_ptr<ClipSprite> getJobHeadContainer() const { return ui->clip("missions/headjob"); }

  /// Decides anew what the offer button shows.
  void checkDiscount();

  /// Lifts the first mission head above a dimmed screen and points at it.
  void highlight();
  void removeHighlight() { arrow_.hide(); }

  // No caller in the game.
  std::shared_ptr<ClipSprite> getPriorityHeadContainer(int index) const {
    return ui->clip(index == 1 ? "missions/head1_prority" : "missions/head2_prority");
  }
  std::shared_ptr<ClipSprite> getTutorialContainer() const { return ui->clip("missions/tutorial"); }

 private:
  void showOffer(std::string_view labelKey, std::string_view icon);
  void showDiscountTime();
  void openOffer();

  UICurrencyStatus currency_;
  std::shared_ptr<UIMissionHeads> heads_;
  TutorialUIArrowGpu arrow_;
  std::string starterKit_;  // the advertised pack; empty during a discount
  Scope countdown_;
};

}  // namespace quennary
