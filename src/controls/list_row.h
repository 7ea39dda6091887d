#pragma once

#include "controls/layout_group.h"
#include "controls/pressable.h"

namespace quennary {

class ListView;

/// One row, tile or card of a list. The list makes as many as are seen and gives each one item after the
/// other, so a row must set everything it shows each time. What it waits for (a picture, a second) it asks
/// for with `shown`, which ends when the row gets another item.
class ListRow : public LayoutGroup {
 public:
  explicit ListRow(LayoutPtr layout = anchored());

  size_t index() const { return index_; }
  bool selected() const { return selected_; }
  ListView* list() const { return list_; }
  /// A background for each state; it takes the row's size.
  void setSkin(Press state, const DisplayObjectPtr& skin, bool selected = false);

  DisplayObject* hit(Point local) override;
  std::string_view kind() const override { return "row"; }

 protected:
  Scope shown;
  Press press() const { return press_.state(); }
  /// It is pressed, hovered or selected, or no longer.
  virtual void stateChanged() {}

 private:
  friend class ListView;
  void show();
  void select(bool selected);

  ByState<DisplayObjectPtr> skins_;
  DisplayObjectPtr skin_;
  ListView* list_ = nullptr;
  size_t index_ = SIZE_MAX;
  bool selected_ = false;
  Pressable press_;
};

}  // namespace quennary
