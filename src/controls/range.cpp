#include "controls/range.h"

namespace quennary {

void RangeControl::setRange(double least, double most, double step) {
  least_ = least;
  most_ = std::max(least, most);
  step_ = std::max(0.0, step);
  const double value = allowed(value_);
  if (value != value_) return setValue(value);
  valueChanged();
}

double RangeControl::allowed(double value) const {
  if (!std::isfinite(value)) return value_;
  if (step_ > 0) value = least_ + std::round((value - least_) / step_) * step_;
  return std::clamp(value, least_, most_);
}

void RangeControl::setValue(double value) {
  value = allowed(value);
  if (value == value_) return;
  value_ = value;
  valueChanged();
  raise("changed");
}

Property RangeControl::property(std::string_view named) {
  if (named == "value") return {[this] { return value_; }, [this](double value) { setValue(value); }};
  return Control::property(named);
}

}  // namespace quennary
