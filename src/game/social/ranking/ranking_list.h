#pragma once

#include <vector>

#include "controls/list.h"
#include "game/social/ranking/ranking_entry.h"

namespace quennary {

class RankingCells;

/// The table of the ranking pop-up: column titles, the scrolling rows, and below them the player's own entry,
/// which comes in a message of its own and is never looked up in the rows.
class RankingList final : public LayoutGroup {
 public:
  /// The league view has three wide value columns instead of six.
  RankingList(bool isPVP, float width, float height);

  /// `rows` is a list, or an object whose values are the rows. Without any the titles stay as they were.
  void updateData(const Value& rows, RankingEntry::Kind kind);
  void updatePlayerData(const Value& record, RankingEntry::Kind kind);
  void stopScrolling() { list_->stopMoving(); }
  /// For the console: how many entries it has, the first one seen, and how many rows it has ever built.
  Value described() const;

 private:
  void showTitles(RankingEntry::Kind kind);

  const bool isPVP_;
  std::shared_ptr<RankingCells> titles_, own_;
  std::shared_ptr<List<RankingEntry>> list_;
  std::shared_ptr<TextField> emptyNote_;
  int rowsBuilt_ = 0;
  Scope fading_;
};

}  // namespace quennary
