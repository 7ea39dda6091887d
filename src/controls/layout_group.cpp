#include "controls/layout_group.h"

namespace quennary {

LayoutGroup::LayoutGroup(LayoutPtr layout) : layout_(std::move(layout)) {}

LayoutWish& LayoutGroup::wish(const DisplayObjectPtr& child) {
  invalidate();
  return wishes_[child.get()];
}

DisplayObject* LayoutGroup::hit(Point local) {
  if (DisplayObject* found = Control::hit(local)) return found;
  return background_ ? hitAnywhere(local) : nullptr;
}

std::vector<Layout::Item>& LayoutGroup::items() {
  static const LayoutWish none;
  std::erase_if(wishes_, [this](const auto& entry) { return indexOf(*entry.first) == SIZE_MAX; });
  items_.clear();
  for (const DisplayObjectPtr& child : children()) {
    const auto found = wishes_.find(child.get());
    const auto* own = dynamic_cast<const LayoutObject*>(child.get());
    const LayoutWish& its = found != wishes_.end() ? found->second : own ? own->layoutData : none;
    if (child != background_ && child->visible && !its.free && (!own || own->includeInLayout))
      items_.push_back({child.get(), &its, {}});
  }
  return items_;
}

Point LayoutGroup::measure() { return layout_->measure(items(), knownWidth()); }

void LayoutGroup::arrange() {
  std::vector<Layout::Item>& all = items();
  layout_->measure(all, ownWidth());
  layout_->arrange(all, {ownWidth(), ownHeight()});
  if (background_) layoutAt(*background_, Rect{0, 0, ownWidth(), ownHeight()});
}

namespace {

float shareOf(Align align) { return align == Align::left ? 0 : align == Align::centre ? 0.5f : 1; }
float shareOf(Vertical align) { return align == Vertical::top ? 0 : align == Vertical::middle ? 0.5f : 1; }

/// The two directions of a line, so that rows and columns are one piece of code.
struct Direction {
  bool down;
  float along(Point size) const { return down ? size.y : size.x; }
  float across(Point size) const { return down ? size.x : size.y; }
  std::optional<float> alongPart(const LayoutWish& wish) const {
    return down ? wish.heightPart : wish.widthPart;
  }
  std::optional<float> acrossPart(const LayoutWish& wish) const {
    return down ? wish.widthPart : wish.heightPart;
  }
  Point point(float along, float across) const { return down ? Point{across, along} : Point{along, across}; }
};

float gapAfter(const LineLayout& line, size_t index, size_t count) {
  if (index + 1 >= count) return 0;
  if (index + 2 == count && line.lastGap) return *line.lastGap;
  return index == 0 && line.firstGap ? *line.firstGap : line.gap;
}

}  // namespace

Point LineLayout::measure(std::vector<Item>& items, float width) const {
  const Direction to{down};
  const float inner = std::max(0.f, width - padding.left - padding.right);
  float left = inner, shares = 0;
  for (size_t i = 0; i < items.size(); ++i) {
    Item& item = items[i];
    const float part = item.wish->widthPart.value_or(0);
    if (down || part <= 0) item.size = layoutSize(*item.object, inner * part);
    left -= (part > 0 ? 0 : item.size.x) + gapAfter(*this, i, items.size());
    shares += part;
  }
  // In a row, those that share what is left know their width only now.
  if (!down && shares > 0)
    for (Item& item : items)
      if (const float part = item.wish->widthPart.value_or(0); part > 0)
        item.size = layoutSize(*item.object, std::max(0.f, left) * part / std::max(1.f, shares));

  float length = 0, breadth = 0;
  for (size_t i = 0; i < items.size(); ++i) {
    length += (to.alongPart(*items[i].wish) ? 0 : to.along(items[i].size)) + gapAfter(*this, i, items.size());
    if (!to.acrossPart(*items[i].wish)) breadth = std::max(breadth, to.across(items[i].size));
  }
  return to.point(length, breadth) + Point{padding.left + padding.right, padding.top + padding.bottom};
}

void LineLayout::arrange(const std::vector<Item>& items, Point size) const {
  const Direction to{down};
  const Point inner{size.x - padding.left - padding.right, size.y - padding.top - padding.bottom};
  float taken = 0, shares = 0;
  for (size_t i = 0; i < items.size(); ++i) {
    const auto part = to.alongPart(*items[i].wish);
    taken += (part ? 0 : to.along(items[i].size)) + gapAfter(*this, i, items.size());
    shares += part.value_or(0);
  }
  const float left = std::max(0.f, to.along(inner) - taken);
  const float alongShare = down ? shareOf(along) : shareOf(across),
              acrossShare = down ? shareOf(across) : shareOf(along);
  float place =
      to.along({padding.left, padding.top}) + (shares > 0 ? 0 : (to.along(inner) - taken) * alongShare);
  for (size_t i = 0; i < items.size(); ++i) {
    const LayoutWish& wish = *items[i].wish;
    const auto alongPart = to.alongPart(wish), acrossPart = to.acrossPart(wish);
    const float length = alongPart ? left * *alongPart / std::max(1.f, shares) : to.along(items[i].size);
    const float breadth = acrossPart ? to.across(inner) * *acrossPart : to.across(items[i].size);
    const float beside = to.across({padding.left, padding.top}) + (to.across(inner) - breadth) * acrossShare;
    const Point at = to.point(place, beside), extent = to.point(length, breadth);
    if (alongPart || acrossPart)
      layoutAt(*items[i].object, Rect{at.x, at.y, extent.x, extent.y});
    else
      layoutAt(*items[i].object, at);
    place += length + gapAfter(*this, i, items.size());
  }
}

namespace {

Point largest(const std::vector<Layout::Item>& items) {
  Point most;
  for (const Layout::Item& item : items)
    most = {std::max(most.x, item.size.x), std::max(most.y, item.size.y)};
  return most;
}

}  // namespace

Point TileLayout::measure(std::vector<Item>& items, float) const {
  for (Item& item : items) item.size = layoutSize(*item.object);
  const Point cell = largest(items);
  const int used = std::min(columns, int(items.size())), rows = (int(items.size()) + columns - 1) / columns;
  return {padding.left + padding.right + float(used) * cell.x + float(std::max(0, used - 1)) * gap.x,
          padding.top + padding.bottom + float(rows) * cell.y + float(std::max(0, rows - 1)) * gap.y};
}

void TileLayout::arrange(const std::vector<Item>& items, Point) const {
  const Point cell = largest(items);
  for (size_t i = 0; i < items.size(); ++i) {
    const float column = float(int(i) % columns), row = float(int(i) / columns);
    layoutAt(*items[i].object,
             Point{padding.left + column * (cell.x + gap.x) + (cell.x - items[i].size.x) * shareOf(across),
                   padding.top + row * (cell.y + gap.y) + (cell.y - items[i].size.y) / 2});
  }
}

Point AnchorLayout::measure(std::vector<Item>& items, float width) const {
  Point most;
  for (Item& item : items) {
    const LayoutWish& wish = *item.wish;
    const float room =
        wish.left && wish.right ? width - *wish.left - *wish.right : width * wish.widthPart.value_or(0);
    item.size = layoutSize(*item.object, std::max(0.f, room));
    const float across =
        wish.left.value_or(0) + wish.right.value_or(0) + 2 * std::abs(wish.across.value_or(0));
    const float down = wish.top.value_or(0) + wish.bottom.value_or(0) + 2 * std::abs(wish.down.value_or(0));
    most = {std::max(most.x, item.size.x + across), std::max(most.y, item.size.y + down)};
  }
  return most;
}

void AnchorLayout::arrange(const std::vector<Item>& items, Point size) const {
  const auto along = [](std::optional<float> before, std::optional<float> after, std::optional<float> middle,
                        std::optional<float> part, float whole, float& length) {
    if (part) length = whole * *part;
    if (before && after) length = std::max(0.f, whole - *before - *after);
    if (before) return *before;
    if (after) return whole - *after - length;
    return middle ? (whole - length) / 2 + *middle : 0;
  };
  const auto put = [&](const Item& item, const Rect& frame) {
    const LayoutWish& wish = *item.wish;
    Rect place{0, 0, item.size.x, item.size.y};
    place.x = frame.x + along(wish.left, wish.right, wish.across, wish.widthPart, frame.width, place.width);
    place.y = frame.y + along(wish.top, wish.bottom, wish.down, wish.heightPart, frame.height, place.height);
    if (place.width != item.size.x || place.height != item.size.y)
      layoutAt(*item.object, place);
    else
      layoutAt(*item.object, Point{place.x, place.y});
  };
  // Those that go by another child come when that has its place.
  for (const Item& item : items)
    if (item.wish->of.expired()) put(item, {0, 0, size.x, size.y});
  for (const Item& item : items)
    if (const auto other = item.wish->of.lock()) put(item, other->matrix().around(other->localBounds()));
}

LayoutPtr column(float gap, Edges padding, Align across, Vertical along) {
  auto layout = std::make_shared<LineLayout>();
  layout->down = true, layout->gap = gap, layout->padding = padding, layout->across = across,
  layout->along = along;
  return layout;
}

LayoutPtr row(float gap, Edges padding, Vertical down, Align along) {
  auto layout = std::make_shared<LineLayout>();
  layout->down = false, layout->gap = gap, layout->padding = padding, layout->across = along,
  layout->along = down;
  return layout;
}

LayoutPtr tiles(int columns, Point gap, Edges padding, Align across) {
  auto layout = std::make_shared<TileLayout>();
  layout->columns = std::max(1, columns), layout->gap = gap, layout->padding = padding,
  layout->across = across;
  return layout;
}

LayoutPtr anchored() {
  static const LayoutPtr layout = std::make_shared<AnchorLayout>();
  return layout;
}

}  // namespace quennary
