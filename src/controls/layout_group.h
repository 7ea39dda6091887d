#pragma once

#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "controls/control.h"
#include "display/text.h"

namespace quennary {

struct Edges {
  float left = 0, top = 0, right = 0, bottom = 0;
  Edges() = default;
  Edges(float all) : left(all), top(all), right(all), bottom(all) {}
  Edges(float l, float t, float r, float b) : left(l), top(t), right(r), bottom(b) {}
  friend bool operator==(const Edges&, const Edges&) = default;
};

/// What a child says about its place. Which of it counts depends on the layout.
struct LayoutWish {
  bool free = false;  ///< stands where it is; the layout passes it over
  std::optional<float> widthPart,
      heightPart;  ///< 0 to 1 of the group, or a share of what rows and columns leave
  std::optional<float> left, top, right, bottom;  ///< distance to the group's edges (anchored)
  std::optional<float> across, down;              ///< distance of the middles (anchored)
  std::weak_ptr<const DisplayObject> of;  ///< another child, whose edges and middle count instead (anchored)
  /// With `of`: stands outside that child, with this gap between the two.
  std::optional<float> leftOf, above, rightOf, below;
};

/// For children that know themselves how they want to stand.
struct LayoutObject {
  LayoutWish layoutData;
  bool includeInLayout = true;
  virtual ~LayoutObject() = default;
};

/// Where the children of a group go.
class Layout {
 public:
  struct Item {
    DisplayObject* object;
    const LayoutWish* wish;
    Point size;  ///< that it wants; measure() finds out
  };
  virtual ~Layout() = default;
  /// The size they need together. `width` is what the group will have, or 0 while that depends on them.
  virtual Point measure(std::vector<Item>& items, float width) const = 0;
  virtual void arrange(const std::vector<Item>& items, Point size) const = 0;
};
using LayoutPtr = std::shared_ptr<const Layout>;

/// One after another, downwards or to the right. Gaps may be negative, so that neighbours overlap.
struct LineLayout final : Layout {
  bool down = true;
  Edges padding;
  float gap = 0;
  std::optional<float> firstGap, lastGap;  ///< after the first, before the last
  Align across = Align::left;
  Vertical along = Vertical::top;

  Point measure(std::vector<Item>& items, float width) const override;
  void arrange(const std::vector<Item>& items, Point size) const override;
};

/// In rows of equal cells, filled row by row. A child that is smaller than its cell is aligned in it.
struct TileLayout final : Layout {
  int columns = 2;       ///< 0: as many as `rows` needs, or else as many as fit into the width
  int rows = 0;          ///< room is kept for at least so many
  float mostWidth = 0;   ///< fewer columns are used where they would be wider; 0 for no limit
  bool centred = false;  ///< the block of cells stands in the middle of a larger group
  Edges padding;
  Point gap;
  Align across = Align::centre;

  Point measure(std::vector<Item>& items, float width) const override;
  void arrange(const std::vector<Item>& items, Point size) const override;
};

/// By their wishes: so far from an edge, from the middle, stretched between two edges, or beside an earlier
/// child. Along an axis for which a child has no wish it stays where it was put, and the group's size
/// includes it there.
struct AnchorLayout final : Layout {
  Point measure(std::vector<Item>& items, float width) const override;
  void arrange(const std::vector<Item>& items, Point size) const override;
};

LayoutPtr column(float gap = 0, Edges padding = {}, Align across = Align::left,
                 Vertical along = Vertical::top);
LayoutPtr row(float gap = 0, Edges padding = {}, Vertical down = Vertical::top, Align along = Align::left);
LayoutPtr tiles(int columns, Point gap = {}, Edges padding = {}, Align across = Align::centre);
LayoutPtr anchored();
/// For a group whose children are placed by hand.
inline LayoutPtr noLayout() { return anchored(); }

/// Lays out its visible children, over a background that takes its size. It follows when a child is shown or
/// hidden, and when one that is placed by hand moves.
class LayoutGroup : public Control {
 public:
  explicit LayoutGroup(LayoutPtr layout = anchored());

  void setLayout(const LayoutPtr& layout) { measureBy(layout_, layout ? layout : noLayout()); }
  /// The wish of a child; change it before the next frame is drawn.
  LayoutWish& wish(const DisplayObjectPtr& child);
  /// Puts a child on top with its wish: `panel->add(close, {.top = 8, .right = 8})`.
  template <class Kind>
  std::shared_ptr<Kind> add(std::shared_ptr<Kind> child, LayoutWish its) {
    wishes_[child.get()] = {child, std::move(its)};
    invalidate();
    return Container::add(std::move(child));
  }
  using Container::add;
  void setBackground(const DisplayObjectPtr& skin) { replacePart(background_, skin, 0); }

  /// With a background it takes touches all over it: windows are not transparent to them.
  DisplayObject* hit(Point local) override;
  std::string_view kind() const override { return "group"; }

 protected:
  Point measure() override;
  void arrange() override;
  void stageChanged(Stage* stage) override;

 private:
  struct Wish {
    std::weak_ptr<DisplayObject> child;  // tells it from a later one at the same address
    LayoutWish wish;
  };
  /// What the last layout saw of a child's plain members.
  struct Seen {
    bool visible;
    std::optional<Point> place;  // of one that is placed by hand
  };
  std::vector<Layout::Item>& items();
  bool outdated() const;

  LayoutPtr layout_;
  DisplayObjectPtr background_;
  std::vector<Layout::Item> items_;  // of the layout that is being made; kept for its memory
  std::unordered_map<const DisplayObject*, Wish> wishes_;
  std::vector<Seen> seen_;
  bool wishChanged_ = false;
  Scope watching_;
};

}  // namespace quennary
