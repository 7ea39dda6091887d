#pragma once

#include <memory>
#include <string>

#include "game/social/groups/creation/crew.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// The last step of creating a group, as the pop-up and the window both show it: objective, sector, size and
/// wanted ships, and for a raid its difficulty. Its owner wires "confirmbtn", "back_btn" and a raid's
/// tickets.
class GroupForm final : public UIElementGpu {
 public:
  /// Changes `crew`, which has to outlive it.
  GroupForm(std::string sector, std::string objective, GroupCrew& crew);
  /// Shows a check box: VIPs may found private groups, and pilots of starter ships matches among themselves.
  void addOption();
  /// Asks the server for the group. The player is told if none comes.
  void send() const;
  bool isRaid() const { return objective_ == Objective::raid; }

 private:
  enum class Option { none, privateGroup, beginners };

  Option offeredOption() const;
  bool isMatch() const { return objective_ == Objective::deathmatch; }
  /// A button that changes the form.
  void control(const std::string& part, std::function<void()> change);
  void setUpRaid();
  void setUpSector();
  void refresh();

  const std::string sector_, objective_;
  GroupCrew& crew_;
  Option option_ = Option::none;
  bool ticked_ = false;
  int difficulty_ = 0;
};

}  // namespace quennary
