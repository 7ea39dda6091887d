#pragma once

#include <memory>

#include "game/windows/ui_window.h"

namespace quennary {

class EntityDisplayGpu;
class OutpostModel;
struct OutpostUpgradeLevel;

/// The window in which the builder compares the outpost's level with the next one and orders the upgrade.
class UIOutpostUpgrade final : public UIWindow {
 public:
  UIOutpostUpgrade();
  ~UIOutpostUpgrade() override;

  /// For the outpost of the current sector, or for another. Nothing opens for one whose level is unknown.
  void show(std::shared_ptr<OutpostModel> outpost = nullptr);

 private:
  void build() override;
  void closed() override;
  void showLevel(const std::string& column, const OutpostUpgradeLevel& level);
  void showArt(std::string_view holder, int level);

  std::shared_ptr<OutpostModel> outpost_;
  std::vector<std::unique_ptr<EntityDisplayGpu>> pictures_;
};

}  // namespace quennary
