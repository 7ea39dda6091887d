#pragma once

#include <span>
#include <vector>

#include "game/settings/game_settings_popup.h"

namespace quennary {

class RankingList;

/// The rankings, in one of two views for its whole life: pilots by period and alliances of the week, or the
/// PvP leagues by ship class, team size and period. Every settled choice of tabs asks the server anew, and
/// the last answer wins.
class RankingPVPPopup final : public GameSettingsPopup {
 public:
  explicit RankingPVPPopup(bool isPVP);

 private:
  void setLabels() override {}
  void createTopMenu() override;
  void createContent() override;
  void initContent() override;

  void addToggles(const char* scriptName, std::string_view keyStem, std::span<const char* const> values);
  void checkTogglesState();
  void setPageLabels();
  bool showsAlliances() const;

  const bool isPVP_;
  std::vector<std::shared_ptr<TabBar>> toggles_;
  std::shared_ptr<RankingList> rankingList_;
  std::shared_ptr<TextField> footerLabel_, footerDescription_;
  Scope settling_;
};

}  // namespace quennary
