#include "controls/layout_group.h"

#include "display/stage.h"

namespace quennary {
namespace {

/// A child's wishes along one axis.
struct Anchors {
  std::optional<float> start, end, middle, part, before, after;

  bool none() const { return !start && !end && !middle && !part && !before && !after; }
  float margins() const { return start.value_or(0) + end.value_or(0) + 2 * std::abs(middle.value_or(0)); }
  /// Where the child begins in a frame that is `whole` long. Stretches `length` where that is wished.
  float place(float whole, float& length) const {
    if (part) length = whole * *part;
    if (start && end) length = std::max(0.f, whole - *start - *end);
    if (before) return -*before - length;
    if (after) return whole + *after;
    if (start) return *start;
    if (end) return whole - *end - length;
    return middle ? (whole - length) / 2 + *middle : 0;
  }
};

Anchors horizontal(const LayoutWish& wish) {
  return {wish.left, wish.right, wish.across, wish.widthPart, wish.leftOf, wish.rightOf};
}

Anchors vertical(const LayoutWish& wish) {
  return {wish.top, wish.bottom, wish.down, wish.heightPart, wish.above, wish.below};
}

bool placedByHand(const LayoutWish& wish) {
  return wish.of.expired() && horizontal(wish).none() && vertical(wish).none();
}

Rect anchoredPlace(const Layout::Item& item, const Rect& frame) {
  const Anchors across = horizontal(*item.wish), down = vertical(*item.wish);
  Rect place{0, 0, item.size.x, item.size.y};
  place.x = frame.x + across.place(frame.width, place.width);
  place.y = frame.y + down.place(frame.height, place.height);
  if (!item.wish->of.expired() || (!across.none() && !down.none())) return place;
  const Rect now = item.object->matrix().around(item.object->localBounds());
  if (across.none()) place.x = now.x;
  if (down.none()) place.y = now.y;
  return place;
}

}  // namespace

LayoutGroup::LayoutGroup(LayoutPtr layout) : layout_(layout ? std::move(layout) : noLayout()) {}

LayoutWish& LayoutGroup::wish(const DisplayObjectPtr& child) {
  invalidate();
  wishChanged_ = true;  // an ancestor may have measured the group just now, before the caller writes the wish
  Wish& entry = wishes_[child.get()];
  if (entry.child.expired()) entry = {child, {}};
  return entry.wish;
}

void LayoutGroup::stageChanged(Stage* stage) {
  watching_.reset();
  if (stage)
    stage->beforeLayout.connect(watching_, [this] {
      if (outdated()) invalidate();
    });
  Control::stageChanged(stage);
}

bool LayoutGroup::outdated() const {
  if (wishChanged_) return true;
  for (size_t i = 0; i < std::min(seen_.size(), children().size()); ++i) {
    const DisplayObject& child = *children()[i];
    if (child.visible != seen_[i].visible) return true;
    if (seen_[i].place && !(*seen_[i].place == Point{child.x, child.y})) return true;
  }
  return false;
}

DisplayObject* LayoutGroup::hit(Point local) {
  if (DisplayObject* found = Control::hit(local)) return found;
  return background_ ? hitAnywhere(local) : nullptr;
}

std::vector<Layout::Item>& LayoutGroup::items() {
  static const LayoutWish none;
  std::erase_if(wishes_, [](const auto& entry) { return entry.second.child.expired(); });
  const bool anchors = dynamic_cast<const AnchorLayout*>(layout_.get()) != nullptr;
  wishChanged_ = false;
  items_.clear();
  seen_.clear();
  for (const DisplayObjectPtr& child : children()) {
    const auto found = wishes_.find(child.get());
    const auto* own = dynamic_cast<const LayoutObject*>(child.get());
    const LayoutWish& its = found != wishes_.end() ? found->second.wish : own ? own->layoutData : none;
    seen_.push_back({child->visible, std::nullopt});
    if (child == background_ || !child->visible || its.free || (own && !own->includeInLayout)) continue;
    items_.push_back({child.get(), &its, {}});
    if (anchors && placedByHand(its)) seen_.back().place = Point{child->x, child->y};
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

struct Grid {
  int columns;
  Point cell, size;
};

Grid gridOf(const TileLayout& tiles, const std::vector<Layout::Item>& items, float width) {
  const Point cell = largest(items), gap = tiles.gap;
  const Point padding{tiles.padding.left + tiles.padding.right, tiles.padding.top + tiles.padding.bottom};
  const int count = int(items.size());
  const auto fitting = [&](float room) {
    return room > 0 ? int((room - padding.x + gap.x + 0.5f) / std::max(1.f, cell.x + gap.x)) : count;
  };
  int columns = tiles.columns;
  if (columns <= 0) columns = tiles.rows > 0 ? (count + tiles.rows - 1) / tiles.rows : fitting(width);
  columns = std::max(1, std::min({columns, count, fitting(tiles.mostWidth)}));
  const int rows = std::max(tiles.rows, (count + columns - 1) / columns);
  const auto length = [](int cells, float cell, float gap) {
    return float(cells) * cell + float(std::max(0, cells - 1)) * gap;
  };
  return {columns, cell, padding + Point{length(columns, cell.x, gap.x), length(rows, cell.y, gap.y)}};
}

}  // namespace

Point TileLayout::measure(std::vector<Item>& items, float width) const {
  for (Item& item : items) item.size = layoutSize(*item.object);
  return gridOf(*this, items, width).size;
}

void TileLayout::arrange(const std::vector<Item>& items, Point size) const {
  const Grid grid = gridOf(*this, items, size.x);
  const Point corner = Point{padding.left, padding.top} + (centred ? (size - grid.size) * 0.5f : Point{});
  for (size_t i = 0; i < items.size(); ++i) {
    const float column = float(int(i) % grid.columns), row = float(int(i) / grid.columns);
    const Point spare = grid.cell - items[i].size;
    layoutAt(*items[i].object, corner + Point{column * (grid.cell.x + gap.x) + spare.x * shareOf(across),
                                              row * (grid.cell.y + gap.y) + spare.y / 2});
  }
}

Point AnchorLayout::measure(std::vector<Item>& items, float width) const {
  Point most;
  std::vector<Rect> places;  // in a group that is just large enough for each child
  for (Item& item : items) {
    const LayoutWish& wish = *item.wish;
    const float room =
        wish.left && wish.right ? width - *wish.left - *wish.right : width * wish.widthPart.value_or(0);
    item.size = layoutSize(*item.object, std::max(0.f, room));
    const Point needed = item.size + Point{horizontal(wish).margins(), vertical(wish).margins()};
    Rect frame{0, 0, needed.x, needed.y};
    const auto other = wish.of.lock();
    for (size_t i = 0; other && i < places.size(); ++i)
      if (items[i].object == other.get()) frame = places[i];
    const Rect place = places.emplace_back(anchoredPlace(item, frame));
    most = {std::max({most.x, needed.x, place.right()}), std::max({most.y, needed.y, place.bottom()})};
  }
  return most;
}

void AnchorLayout::arrange(const std::vector<Item>& items, Point size) const {
  const auto put = [&](const Item& item, const Rect& frame) {
    if (placedByHand(*item.wish)) {
      if (auto* control = dynamic_cast<Control*>(item.object)) control->validate();
      return;
    }
    const Rect place = anchoredPlace(item, frame);
    if (place.width != item.size.x || place.height != item.size.y)
      layoutAt(*item.object, place);
    else
      layoutAt(*item.object, Point{place.x, place.y});
  };
  // Those that depend on another child come when that has its place.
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
  layout->columns = columns, layout->gap = gap, layout->padding = padding, layout->across = across;
  return layout;
}

LayoutPtr anchored() {
  static const LayoutPtr layout = std::make_shared<AnchorLayout>();
  return layout;
}

}  // namespace quennary
