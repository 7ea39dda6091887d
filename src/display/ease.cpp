#include "display/ease.h"

#include <cmath>
#include <numbers>

namespace quennary {
namespace {

constexpr double kPi = std::numbers::pi;
constexpr double kOvershoot = 1.70158;  // a tenth of the way
constexpr double kPeriod = 0.3;

template <int power>
double powerIn(double part) {
  double value = part;
  for (int i = 1; i < power; ++i) value *= part;
  return value;
}

/// A curve run backwards, so that it ends as it would begin.
double turned(Curve in, double part) { return 1 - in(1 - part); }

/// Half of the way speeding up, half slowing down.
double joined(Curve in, double part) { return part < 0.5 ? in(part * 2) / 2 : 1 - in(2 - part * 2) / 2; }

double back(double part, double overshoot) { return part * part * ((overshoot + 1) * part - overshoot); }

double elastic(double part, double period) {
  if (part <= 0 || part >= 1) return part <= 0 ? 0 : 1;
  return -std::exp2(10 * (part - 1)) * std::sin((part - 1 - period / 4) * 2 * kPi / period);
}

}  // namespace

double Ease::linear(double part) { return part; }

double Ease::quadIn(double part) { return powerIn<2>(part); }
double Ease::quadOut(double part) { return turned(quadIn, part); }
double Ease::quadInOut(double part) { return joined(quadIn, part); }

double Ease::cubicIn(double part) { return powerIn<3>(part); }
double Ease::cubicOut(double part) { return turned(cubicIn, part); }
double Ease::cubicInOut(double part) { return joined(cubicIn, part); }

double Ease::quintIn(double part) { return powerIn<5>(part); }
double Ease::quintOut(double part) { return turned(quintIn, part); }
double Ease::quintInOut(double part) { return joined(quintIn, part); }

double Ease::sineIn(double part) { return part >= 1 ? 1 : 1 - std::cos(part * kPi / 2); }
double Ease::sineOut(double part) { return turned(sineIn, part); }
double Ease::sineInOut(double part) { return joined(sineIn, part); }

double Ease::backIn(double part) { return back(part, kOvershoot); }
double Ease::backOut(double part) { return turned(backIn, part); }
// Each half has half the way, so it needs more to overshoot as far.
double Ease::backInOut(double part) {
  return joined([](double half) { return back(half, kOvershoot * 1.525); }, part);
}

double Ease::elasticIn(double part) { return elastic(part, kPeriod); }
double Ease::elasticOut(double part) { return turned(elasticIn, part); }
double Ease::elasticInOut(double part) {
  return joined([](double half) { return elastic(half, kPeriod * 1.5); }, part);
}

double Ease::bounceIn(double part) { return turned(bounceOut, part); }
double Ease::bounceOut(double part) {
  // Four arcs of a falling ball, each a quarter as high as the one before.
  constexpr double kFall = 1 / 2.75, kSteepness = 7.5625;
  const auto arc = [&](double middle, double depth) {
    const double rest = part - middle * kFall;
    return kSteepness * rest * rest + 1 - depth;
  };
  if (part < kFall) return kSteepness * part * part;
  if (part < 2 * kFall) return arc(1.5, 1 / 4.0);
  if (part < 2.5 * kFall) return arc(2.25, 1 / 16.0);
  return arc(2.625, 1 / 64.0);
}
double Ease::bounceInOut(double part) { return joined(bounceIn, part); }

}  // namespace quennary
