#pragma once

#include "controls/layout_group.h"

namespace quennary {

class StationData;
struct InventoryItem;

/// A material that a product needs: how much is held of how much, and two bars in the colour of its state.
/// The upper one is the storage; the lower one adds the raw material and what the refinery has in work. If
/// some is missing, a line says where it comes from.
class FactoryProductNeedItemUI : public LayoutGroup {
 public:
  static constexpr float kWidth = 480;

  FactoryProductNeedItemUI(const InventoryItem& need, const StationData& model, bool efficient, float height);
};

}  // namespace quennary
