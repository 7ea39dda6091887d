#pragma once

#include <memory>
#include <string>

#include "game/social/groups/creation/crew.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// The last step of creating a group, as the pop-up and the window both show it: objective, sector, size and
/// wanted ships, and for a raid its difficulty and the player's tickets. Its owner wires "confirmbtn" and
/// "back_btn".
class GroupForm final : public UIElementGpu {
 public:
  /// What the check box stands for.
  enum class Option { none, privateGroup, beginners };

  /// Changes `crew`, which has to outlive `whileOpen`.
  GroupForm(Scope& whileOpen, std::string sector, std::string objective, GroupCrew& crew, Option option);
  /// Asks the server for the group.
  void send() const;

 private:
  bool isRaid() const { return objective_ == Objective::raid; }
  bool isMatch() const { return objective_ == Objective::deathmatch; }
  /// A button that changes the form.
  void control(const std::string& part, std::function<void()> change);
  void setUpRaid();
  void setUpSector();
  void setUpOption();
  void refresh();

  Scope& whileOpen_;
  const std::string sector_, objective_;
  GroupCrew& crew_;
  const Option option_;
  bool ticked_;
  int difficulty_ = 0;
};

}  // namespace quennary
