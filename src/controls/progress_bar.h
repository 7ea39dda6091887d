#pragma once

#include "controls/range.h"

namespace quennary {

/// A trough that fills from the left. Behind the fill may stand a second one that shows what is planned.
class ProgressBar : public RangeControl {
 public:
  ProgressBar() = default;

  void setBackground(const DisplayObjectPtr& skin) { replacePart(background_, skin, 0); }
  /// Stretched to the part that is full, or with `cut` always as long as the bar and only partly seen.
  void setFill(const DisplayObjectPtr& skin, bool cut = false);
  void setPlannedFill(const DisplayObjectPtr& skin);
  /// Over all of it: a glare.
  void setTop(const DisplayObjectPtr& skin) { replacePart(top_, skin); }
  /// The space between the edge and the fill.
  void setInset(float inset) { arrangeBy(inset_, inset); }
  /// How far it will be full; below the value nothing is planned.
  void setPlanned(double value) { arrangeBy(planned_, value); }
  /// Goes there in this time instead of at once; the value itself is the new one already.
  void fillTo(double value, double seconds = 0.4);

  std::string_view kind() const override { return "progress"; }

 protected:
  Point measure() override;
  void arrange() override;
  void valueChanged() override;

 private:
  void fill(const DisplayObjectPtr& skin, double part) const;

  DisplayObjectPtr background_, plannedFill_, fill_, top_;
  std::shared_ptr<class Quad> window_;
  double planned_ = 0, shown_ = 0;
  float inset_ = 0;
  bool glides_ = false;
  Scope motion_;
};

}  // namespace quennary
