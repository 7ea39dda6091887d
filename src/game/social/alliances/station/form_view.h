#pragma once

#include "controls/text_box.h"
#include "game/social/alliances/alliance.h"
#include "game/social/alliances/station/pieces.h"

namespace quennary {

/// Steps round a short list of values with two arrows.
class ValueStepper : public LayoutGroup {
 public:
  enum Kind { ALLIANCE_TYPE, ALLIANCE_DP_LEVEL };
  explicit ValueStepper(Kind kind);

  int getRawValue() const { return value_; }
  /// A value that the list lacks is kept until the player steps.
  void setRawValue(int value);

 private:
  void step(int way);

  const Kind kind_;
  int value_ = 0;
  std::shared_ptr<TextField> label_;
  Scope scope_;
};

/// What the form holds.
struct AllianceSettings {
  std::string name, description;
  int minDp = 0, type = Alliance::OPEN;
};

/// The form with which a player founds an alliance, and with which its founder and leaders change it.
class AllianceCreateSubUI : public AllianceSubUI {
 public:
  explicit AllianceCreateSubUI(bool isEditing);

  /// Fills the fields that the player hasn't changed.
  void commitData(const Alliance& alliance);
  AllianceSettings values() const;
  void showSaved();
  void showNameProblem(std::string_view key);
  const std::shared_ptr<Button>& submitButton() const { return submit_; }

  Signal<> submitted, leaveTriggered;

 private:
  void addButtons(LayoutGroup& card, bool isEditing);

  std::shared_ptr<AllianceEmblem> emblem_;
  std::shared_ptr<TextBox> name_, description_;
  std::shared_ptr<ValueStepper> type_, minimum_;
  std::shared_ptr<TextField> problem_, saved_;
  std::shared_ptr<Button> submit_;
  AllianceSettings filled_;
  Scope fading_;
};

}  // namespace quennary
