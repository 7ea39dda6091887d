#pragma once

#include "controls/control.h"

namespace quennary {

/// A number between two others: what sliders, steppers and progress bars have in common. Raises "changed".
class RangeControl : public Control {
 public:
  /// `step` 0: any number in between.
  void setRange(double least, double most, double step = 0);
  void setValue(double value);
  double value() const { return value_; }
  double least() const { return least_; }
  double most() const { return most_; }
  double step() const { return step_; }
  /// How far between the two it is, 0 to 1; 0 while they are the same.
  double part() const { return most_ > least_ ? (value_ - least_) / (most_ - least_) : 0; }

  Property property(std::string_view named) override;

 protected:
  virtual void valueChanged() { rearrange(); }
  double allowed(double value) const;

 private:
  double least_ = 0, most_ = 1, step_ = 0, value_ = 0;
};

}  // namespace quennary
