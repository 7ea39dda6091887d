#pragma once

#include "controls/layout_group.h"

namespace quennary {

class Button;
class ShopOffer;
class TextField;

/// The foot of the shop's lists: what the selected offer is, the buttons "details" and "buy", and the green
/// notice of a purchase.
class ShopList_FooterPanel : public LayoutGroup {
 public:
  static constexpr Point kSize{1000, 140};

  explicit ShopList_FooterPanel(bool withDetails);

  void show(const ShopOffer& offer);
  /// Slides in, stays a moment and leaves. A ship has no count.
  void createAmmoBoughtPanelGreen(int itemTypeId, int count);

  std::shared_ptr<Button> buybtn, showstatsbtn;

 private:
  const double slideSeconds_, leavesAfter_;  // of the notice

  std::shared_ptr<LayoutGroup> description_, figures_;
  std::shared_ptr<TextField> info_, label1_, label2_;
  std::shared_ptr<Container> notices_;
  Scope sliding_, shown_;
};

}  // namespace quennary
