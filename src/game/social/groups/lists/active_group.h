#pragma once

#include <map>
#include <string>

#include "game/social/groups/group.h"
#include "game/windows/ui_window.h"

namespace quennary {

class GroupRowList;

/// One group and its members, usually the player's own. The leader sets its size, removes members and changes
/// the objective; a member leaves; a visitor goes back to the group list. It asks the server for news while
/// it is open.
class UIFightGroupActive final : public UIWindow {
 public:
  UIFightGroupActive();
  /// Without a name, the player's group. Nothing opens for a group that isn't known.
  void show(const std::string& groupName = {}, bool backToList = false);

 private:
  /// What the main button does.
  enum class Action { none, back, changeObjective, leave };

  void build() override;
  void closed() override;
  void listen();
  GroupPtr shownGroup() const;
  bool leads(const Group& group) const;
  Action action(const Group& group) const;
  void act();
  void changeSize(int by);
  void buildRows();
  void addRow(const Group& group, const GroupMember& member);
  void showAvatar(const std::shared_ptr<Container>& holder, const GroupMember& member);
  void refresh();
  void showTarget(const Group& group);
  void refreshAction(const Group& group);

  std::string groupName_, shownSector_;
  bool backToList_ = false;
  int chosenSize_ = 0;
  std::shared_ptr<GroupRowList> list_;
  std::map<int, std::shared_ptr<ClipSprite>> rows_;  // by the id of the ship
  Scope sizeSave_;                                   // outlasts the opening
};

}  // namespace quennary
