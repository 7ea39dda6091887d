#pragma once

#include <memory>
#include <vector>

#include "base/signal.h"
#include "controls/button.h"

namespace quennary {

class ToggleGroup;

/// A button that stays selected: a check box, a radio button, a tab. Alone it turns on and off; in a group
/// one at a time is on. "changed" comes before "triggered".
class ToggleButton : public Button {
 public:
  explicit ToggleButton(std::string_view label = {}) : Button(label) {}
  /// In a group it deselects the others, or leaves none selected.
  void setSelected(bool selected);
  std::string_view kind() const override { return "toggle"; }
  bool pressed(const KeyInput& key) override;

 protected:
  void tapped() override;

 private:
  friend class ToggleGroup;
  void applySelection(bool selected);

  ToggleGroup* group_ = nullptr;
};

/// Keeps at most one of its buttons selected: the first one added, until another is chosen. The first
/// selection raises no `changed`. The arrow keys go from one to the next.
class ToggleGroup {
 public:
  static constexpr size_t kNone = SIZE_MAX;
  /// `optional`: none is selected at first, and a tap on the selected button deselects it.
  enum class Selection { required, optional };

  explicit ToggleGroup(Selection selection = Selection::required) : selection_(selection) {}
  ToggleGroup(const ToggleGroup&) = delete;
  ToggleGroup& operator=(const ToggleGroup&) = delete;
  ~ToggleGroup() { clear(); }

  void add(const std::shared_ptr<ToggleButton>& button);
  void clear();
  void select(size_t index);  ///< kNone selects none
  size_t selected() const { return selected_; }
  size_t size() const { return buttons_.size(); }
  const std::vector<std::shared_ptr<ToggleButton>>& buttons() const { return buttons_; }
  Signal<size_t> changed;

 private:
  friend class ToggleButton;
  size_t indexOf(const ToggleButton& button) const;
  bool step(const ToggleButton& from, int by);

  std::vector<std::shared_ptr<ToggleButton>> buttons_;
  const Selection selection_;
  size_t selected_ = kNone;
};

}  // namespace quennary
