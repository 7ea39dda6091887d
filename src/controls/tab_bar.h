#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "controls/toggle.h"

namespace quennary {

/// Tabs side by side, one of them selected: that one lies above its neighbours, which may overlap. The first
/// and the last may look otherwise. Raises "changed"; what is set before anybody listens changes nothing.
class TabBar : public Control {
 public:
  enum class Place { only, first, middle, last };
  using Maker = std::function<std::shared_ptr<ToggleButton>(Place place)>;

  explicit TabBar(Maker maker);

  void setTabs(const std::vector<std::string>& labels);
  size_t count() const { return group_.size(); }
  /// To give it an icon, hang a badge on it or switch it off.
  const std::shared_ptr<ToggleButton>& tab(size_t index) const { return group_.buttons()[index]; }
  void select(size_t index) { group_.select(index); }
  size_t selected() const { return group_.selected(); }

  /// Below 0 they overlap.
  void setGap(float gap) { measureBy(gap_, gap); }
  /// Over the whole width, and equally broad unless a long label needs more.
  void setStretched(bool stretched) { measureBy(stretched_, stretched); }
  void setEnabled(bool enabled) override;
  std::string_view kind() const override { return "tabs"; }

 protected:
  Point measure() override;
  void arrange() override;

 private:
  void order();

  Maker maker_;
  ToggleGroup group_;
  float gap_ = 4;
  bool stretched_ = false;
  Scope scope_;
};

}  // namespace quennary
