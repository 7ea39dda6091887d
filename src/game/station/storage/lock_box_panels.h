#pragma once

// The parts of the lock-box screen. The left and the right panel show the moment they were made.

#include <map>

#include "controls/layout_group.h"

namespace quennary {

class Button;
class InventoryController;
class LockboxBlueprint;
class TextField;
struct ItemType;

/// Every kind of key with the number held, and a button that buys one more.
class KeyoverlayPanel : public LayoutGroup {
 public:
  KeyoverlayPanel();
  void setKeys(const InventoryController& inventory);

  Signal<int> triggered;  ///< with the item type of the key

 private:
  std::map<int, std::shared_ptr<TextField>> amounts_;
  Scope scope_;
};

/// A kind of box: its picture, how many are held, the keys that one needs, and the button "unlock". Keys of
/// which there are too few are amber.
class LeftLockBoxPanel : public LayoutGroup {
 public:
  static constexpr Point kSize{310, 470};

  LeftLockBoxPanel(const ItemType& box, const LockboxBlueprint& blueprint,
                   const InventoryController& inventory);

  std::shared_ptr<Button> btn;

 private:
  Scope scope_;
};

/// The six things that may be in a box. The main prize stands in the middle of the upper row.
class RightLockBoxPanel : public LayoutGroup {
 public:
  static constexpr Point kSize{540, 470};

  explicit RightLockBoxPanel(const LockboxBlueprint& blueprint);
};

/// The opening of a box: it rattles on its pedestal while the lock turns, until it bursts and the reward
/// takes the middle with the button "collect".
class CenterPanel : public LayoutGroup {
 public:
  static constexpr Point kSize{860, 470};

  explicit CenterPanel(int boxItemTypeId);
  void starAnimation(int itemTypeId, int amount);

  std::shared_ptr<Button> btn;

 private:
  void lockAnimation();

  std::shared_ptr<Container> box_, lock_;
  DisplayObjectPtr title_, subtitle_, heading_;
  Scope queue_;
};

}  // namespace quennary
