#pragma once

#include <vector>

#include "game/station/factory/slots/slot_view.h"
#include "game/station/frame/station_data_events.h"

namespace quennary {

/// A place in a tab of the factory.
struct FactoryEntry {
  int slotId = 0;
  ProductionSlot job;  ///< empty for a free slot
  bool extra = false;  ///< the offer of a temporary slot
};

/// The player's own slots, then the jobs in slots beyond them, then the offer of a temporary slot while there
/// are as many jobs as own slots, or one more.
std::vector<FactoryEntry> factoryEntries(std::vector<ProductionSlot> jobs, int ownSlots);

/// A refining, whose yield can be raised while it runs and which needs room in the storage.
class RefiningSlotView : public SlotView {
 public:
  explicit RefiningSlotView(const RefinementSlot& job);

 private:
  Content content() const override;
  std::optional<Offer> offer() const override;
  std::string_view storage() const override { return StorageChange::kMaterials; }

  const RefinementSlot job_;
};

/// A production. A tap on its collect button raises COLLECTED_PRODUCT on the StationUI.
class ProductionSlotView : public SlotView {
 public:
  static constexpr const char* COLLECTED_PRODUCT = "collected_product";

  explicit ProductionSlotView(const ProductionSlot& job);

 private:
  Content content() const override;
  void collecting() override;

  const ProductionSlot job_;
};

}  // namespace quennary
