#pragma once

#include <vector>

#include "controls/theme.h"
#include "game/station/frame/basic_station_screen.h"

namespace quennary {

class PagedList;
class ScrollBox;
struct TimedProcess;

/// The size of slots, materials, products and bots in a row.
constexpr Point kStationCard{244, 440};
constexpr float kCardInside = 220;

/// A card's background in place, and its children one below the other.
void dressCard(LayoutGroup& card, std::string_view background);
/// The name at the head of a card.
std::shared_ptr<TextField> cardTitle(std::string_view key, Rgb color = theme::kText);
/// A caption with a value at its right.
std::shared_ptr<LayoutGroup> cardFact(std::string_view key, const DisplayObjectPtr& value);
std::shared_ptr<LayoutGroup> cardFact(std::string_view key, std::string_view value, Rgb color = theme::kText);
/// Adds an item in the light, which takes the height that the card's other children leave; with `above` so
/// much of it stays free for a button.
std::shared_ptr<LayoutGroup> addCardStage(LayoutGroup& card, int itemTypeId, float above = 0);

/// A screen of the factory or the mining bots: a heading, tabs if it has any, and a row of cards that is
/// paged sideways.
class CardScreen : public BasicStationScreen {
 protected:
  static inline const LayoutWish kFooter{.bottom = 8, .across = 0};

  CardScreen();

  void setHeading(std::string_view titleKey, std::string_view descriptionKey);
  /// "tabs", whose buttons have these names. Each entry is a name and a language key.
  std::shared_ptr<TabBar> addTabs(std::initializer_list<std::pair<const char*, const char*>> tabs);
  /// Those that weren't in the row before fade in. `emptyKey` says why there are none. False when all were
  /// there.
  bool setCards(const std::vector<DisplayObjectPtr>& cards, std::string_view emptyKey = {});
  const std::vector<DisplayObjectPtr>& cards() const { return row_->children(); }
  /// The card that shows this job, to be kept with its open confirmation and its animations; or nullptr.
  DisplayObjectPtr cardOf(const TimedProcess& job) const;
  /// The card that was made for these facts, or a new one. They name all that can change on it.
  DisplayObjectPtr cardOf(const std::string& facts, const std::function<DisplayObjectPtr()>& make) const;
  void fadeCards(bool in);
  void rewind();
  void hidePagingButtons();
  /// Far enough that this card is seen.
  void reveal(const DisplayObject& card);

 private:
  std::shared_ptr<PagedList> list_;
  std::shared_ptr<ScrollBox> box_;
  std::shared_ptr<LayoutGroup> row_;
  DisplayObjectPtr heading_;
  std::shared_ptr<TextField> empty_;
  Scope fading_;
};

}  // namespace quennary
