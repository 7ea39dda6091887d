#pragma once

namespace quennary {

/// Easing curves map time to progress, both from 0 to 1; progress may overshoot on the way.
using Curve = double (*)(double part);

struct Ease {
  static double linear(double part);
  static double quadIn(double part), quadOut(double part), quadInOut(double part);
  static double cubicIn(double part), cubicOut(double part), cubicInOut(double part);
  static double quintIn(double part), quintOut(double part), quintInOut(double part);
  static double sineIn(double part), sineOut(double part), sineInOut(double part);
  static double backIn(double part), backOut(double part), backInOut(double part);
  static double elasticIn(double part), elasticOut(double part), elasticInOut(double part);
  static double bounceIn(double part), bounceOut(double part), bounceInOut(double part);
};

}  // namespace quennary
