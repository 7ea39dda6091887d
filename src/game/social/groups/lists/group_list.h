#pragma once

#include <string>
#include <vector>

#include "game/windows/ui_window.h"

namespace quennary {

class Group;
class GroupRowList;

/// The open groups of the player's faction that have not taken off, for a player who looks for one. A row
/// joins its group or shows its members, and the window's own button goes on to create a group.
class UIFightGroupList final : public UIWindow {
 public:
  UIFightGroupList();
  void show();
  void resetList();

 private:
  struct Row {
    std::string group;
    std::shared_ptr<ClipSprite> art;
    bool recounted = false;  ///< somebody has come or gone, so the count stands out
    bool leaving = false;
  };

  void build() override;
  void closed() override;
  void addRow(const Group& group);
  void recount(Group& group);
  void refresh();
  void refreshRow(Row& row, const Group& group);
  void join(const std::string& group);
  void showMembers(const std::string& group, bool backToList);

  std::shared_ptr<GroupRowList> list_;
  std::vector<Row> rows_;
  Scope rebuild_;
};

}  // namespace quennary
