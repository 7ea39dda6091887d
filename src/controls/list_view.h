#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/signal.h"
#include "controls/collection.h"
#include "controls/list_plan.h"
#include "controls/list_row.h"
#include "controls/scroll_box.h"

namespace quennary {

/// How the rows of a list stand.
struct ListLines {
  bool across = false;  ///< to the right instead of downwards
  int lanes = 1;        ///< side by side; 0: as many as have room
  float laneSize = 0;   ///< how broad a lane is at least, where they are counted by it
  float gap = 0, laneGap = 0;
  float before = 0, after = 0;  ///< free space at the two ends
  bool stretched = true;        ///< rows fill their lane; else they keep their size and stand in its middle
  std::optional<float> firstGap, lastGap;  ///< instead of `gap`: after the first row, before the last
};

/// All of a list but its items (see List): rows are only made for what is seen, and used again. A tap on a
/// row selects it; "changed" tells when the selection is another. The arrow keys go from row to row, enter
/// and space tap. In a paging list with one item on each page, the selected item is the page at rest.
class ListView : public ScrollBox {
 public:
  enum class Choice { none, one, many };
  static constexpr size_t kNone = SIZE_MAX;

  explicit ListView(const ListLines& lines);
  ~ListView() override;

  void setChoice(Choice choice) { choice_ = choice; }
  /// The first selected one, or kNone.
  size_t selected() const { return selection_.empty() ? kNone : selection_.front(); }
  const std::vector<size_t>& selection() const { return selection_; }
  bool isSelected(size_t index) const;
  /// Beside the others only where many may be selected. kNone selects nothing.
  void select(size_t index, bool selected = true);

  /// Every tap, also on what is selected already.
  Signal<size_t> tapped;

  virtual size_t count() const = 0;
  /// Brings an item into the view: `at` 0 puts it at the start, 1 at the end, 0.5 in the middle.
  void showItem(size_t index, double seconds = 0.5, float at = 0.5f);
  /// The row that shows an item now; nullptr while it is out of sight.
  std::shared_ptr<ListRow> row(size_t index) const;
  size_t firstSeen() const;

  bool takesFocus() const override { return enabled() && count() > 0; }
  void focusChanged(bool focused) override;
  bool pressed(const KeyInput& key) override;
  std::string_view kind() const override { return "list"; }

 protected:
  virtual Name kindOf(size_t index) const = 0;
  virtual std::shared_ptr<ListRow> makeRow(Name kind) = 0;
  virtual void fill(ListRow& row, size_t index) = 0;
  virtual void empty(ListRow& row) = 0;
  /// What an item is called, to find it again among others; empty when that isn't known.
  virtual std::string keyOf(size_t index) const = 0;

  /// To be told of every change of the items.
  void itemsChanged(const CollectionChange& change);

  Point measure() override;
  Point contentSize(Point view) override;
  void placeContent(Point corner) override;
  void childChanged() override;
  void settle() override;
  Rect focusArea() const override;
  float wheelStep() const override;

 private:
  friend class ListRow;
  struct Live {
    size_t index;
    Name kind;
    std::shared_ptr<ListRow> row;
    bool stale;     // shows what its item was before
    float lag = 0;  // how far it still is from its place after others came or went
  };
  void tapRow(size_t index);
  void replaceAll();
  void insertItems(size_t index, size_t count);
  void removeItems(size_t index, size_t count);
  void setSelection(std::vector<size_t> selection);
  bool selectsByPage() const;
  void measureTypicalRow();
  Live& live(size_t index);
  std::shared_ptr<ListRow> take(Name kind);
  void putAway(const Live& live);
  float measureRow(size_t first);
  void place(float from);
  void put(const Live& live, float from);
  void passTime(double seconds);
  void walkTo(size_t index);
  float along(Point size) const { return lines_.across ? size.x : size.y; }
  float across(Point size) const { return lines_.across ? size.y : size.x; }
  float laneBreadth() const;
  ScrollAxis& way() { return axis(!lines_.across); }
  float from() const { return along(position()); }

  ListLines lines_;
  ListPlan plan_;
  std::vector<Live> live_;  // by index
  std::unordered_map<Name, std::vector<std::shared_ptr<ListRow>>> spare_;
  std::vector<size_t> selection_;
  std::vector<std::string> selectedKeys_;  // of selection_, as long as items have keys
  std::string firstKey_;                   // of the first one seen
  size_t first_ = 0;
  float firstOffset_ = 0;
  Choice choice_ = Choice::one;
  size_t current_ = kNone;  // where the keyboard is
  bool filling_ = false, guessed_ = false, grown_ = false, lags_ = false;
  float breadth_ = 0, total_ = 0, placed_ = 0;  // placed_: the scroll place the rows stand at
  Point typical_;                               // size of a row, as far as one can say
  Scope scope_;
};

}  // namespace quennary
