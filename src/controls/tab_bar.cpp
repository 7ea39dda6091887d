/*
 * Builds a row of toggle buttons with a maker function and shares the width out among them. A
 * ToggleGroup holds them from left to right and knows the selected one, while the order of the
 * children decides which lies on top. order() can therefore move children about freely, as
 * measure(), arrange() and setEnabled() go by the group.
 */
#include "controls/tab_bar.h"

namespace quennary {

TabBar::TabBar(Maker maker) : maker_(std::move(maker)) {
  group_.changed.connect(scope_, [this](size_t) {
    order();
    raise("changed");
  });
}

void TabBar::setTabs(const std::vector<std::string>& labels) {
  clear();
  group_.clear();
  for (size_t i = 0; i < labels.size(); ++i) {
    const bool first = i == 0, last = i + 1 == labels.size();
    const auto tab = maker_(first && last ? Place::only
                            : first       ? Place::first
                            : last        ? Place::last
                                          : Place::middle);
    tab->setLabel(labels[i]);
    tab->setEnabled(enabled());
    group_.add(tab);
    add(tab);
  }
  order();
}

void TabBar::setEnabled(bool enabled) {
  Control::setEnabled(enabled);
  for (const auto& tab : group_.buttons()) tab->setEnabled(enabled);
}

/// From both sides towards the selected one, each tab lies above the one before.
void TabBar::order() {
  const auto& tabs = group_.buttons();
  // With five tabs and index 2 selected, the children end as 4, 3, 0, 1, 2, the last on top.
  for (size_t i = 0; i < tabs.size(); ++i) insert(tabs[i], i < selected() ? i : 0);
  if (selected() < tabs.size()) insert(tabs[selected()], SIZE_MAX);
}

Point TabBar::measure() {
  Point size;
  const size_t count = group_.size();
  for (const auto& tab : group_.buttons()) {
    const Point its = layoutSize(*tab);
    size = {stretched_ ? std::max(size.x, its.x) : size.x + its.x, std::max(size.y, its.y)};
  }
  // Room for the widest label in every tab: 60, 80 and 100 with a gap of 4 ask for 308 instead of
  // 248.
  if (stretched_) size.x *= float(count);
  if (count > 1) size.x += gap_ * float(count - 1);
  return size;
}

void TabBar::arrange() {
  const float count = std::max(1.f, float(group_.size()));
  const float room = ownWidth() - gap_ * (count - 1), equal = room / count;
  float wanted = 0, widest = 0;
  for (const auto& tab : group_.buttons()) {
    wanted += layoutSize(*tab).x;
    widest = std::max(widest, layoutSize(*tab).x);
  }
  // Tabs that have too little room give in alike.
  const float squeeze = std::min(1.f, room / std::max(1.f, wanted));
  const float spare = stretched_ ? std::max(0.f, room - wanted) / count : 0;
  float x = 0;
  for (const auto& tab : group_.buttons()) {
    // Stretched over a room of 360, tabs of 60, 80 and 160 do not fit into 120 each, so each gets
    // 20 more: 80, 100 and 180.
    const float width = stretched_ && widest <= equal ? equal : layoutSize(*tab).x * squeeze + spare;
    layoutAt(*tab, Rect{x, 0, width, ownHeight()});
    x += width + gap_;
  }
}

}  // namespace quennary
