#pragma once

#include <span>
#include <vector>

#include "game/settings/game_settings_popup.h"

namespace quennary {

class RankingList;

/// The rankings, in one of two views for its whole life: pilots by period and alliances of the week, or the
/// PvP leagues by ship class, team size and period. Every settled choice of tabs asks the server anew, and
/// the last answer wins. On a phone it is laid out wide and low, so that it need not shrink to fit.
class RankingPVPPopup final : public GameSettingsPopup {
 public:
  explicit RankingPVPPopup(bool isPVP);
  /// Null until it is built.
  const RankingList* table() const { return rankingList_.get(); }

 private:
  void createLabel() override;
  void setLabels() override {}
  void createTopMenu() override;
  void createContent() override;
  void initContent() override;
  void closed() override;

  void addToggles(const char* scriptName, std::string_view keyStem, std::span<const char* const> values);
  void shareWidth();
  /// Adds a group whose parts stand below each other, or side by side in the wide layout.
  std::shared_ptr<LayoutGroup> addSection();
  void checkTogglesState();
  void setPageLabels();
  bool showsAlliances() const;

  const bool isPVP_, wide_;
  const float width_;
  std::shared_ptr<LayoutGroup> togglesLayoutGroup_;
  std::vector<std::shared_ptr<TabBar>> toggles_;
  std::shared_ptr<RankingList> rankingList_;
  std::shared_ptr<TextField> footerLabel_, footerDescription_;
  Scope settling_;
};

}  // namespace quennary
