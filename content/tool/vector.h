/*
 * Small vectors and scalar helpers for drawing, passed around by value and without shared state.
 * They build on one another: length() takes the root of dot(), unit() divides by length(), and
 * smooth() lets unitRange() hold it between its ends.
 */
#pragma once

#include <algorithm>
#include <cmath>

namespace quennary {

constexpr float kPi = 3.14159265f;

struct Vec2 {
  float x = 0, y = 0;
};
inline Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
inline Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
inline Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
inline float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
inline float length(Vec2 a) { return std::sqrt(dot(a, a)); }
// A quarter turn, with cosine 0 and sine 1, takes {1, 0} to {0, 1}.
inline Vec2 turned(Vec2 a, float cosine, float sine) {
  return {a.x * cosine - a.y * sine, a.x * sine + a.y * cosine};
}
inline Vec2 direction(float angle) { return {std::cos(angle), std::sin(angle)}; }

/// A place, a direction or a colour in linear light.
struct Vec3 {
  float x = 0, y = 0, z = 0;
};
inline Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
inline Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
inline Vec3 operator*(Vec3 a, float k) { return {a.x * k, a.y * k, a.z * k}; }
inline Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
inline Vec3& operator+=(Vec3& a, Vec3 b) { return a = a + b; }
inline float dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 cross(Vec3 a, Vec3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float length(Vec3 a) { return std::sqrt(dot(a, a)); }
inline Vec3 unit(Vec3 a) {
  const float size = length(a);
  // A vector without length has no direction; it becomes +z, so that nothing is divided by zero.
  return size > 0 ? a * (1 / size) : Vec3{0, 0, 1};
}

inline float squared(float v) { return v * v; }
inline float unitRange(float v) { return v < 0 ? 0 : v > 1 ? 1 : v; }
// The share is not limited: 1.5 goes half the distance beyond b.
inline float mix(float a, float b, float share) { return a + (b - a) * share; }
inline Vec3 mix(Vec3 a, Vec3 b, float share) { return a + (b - a) * share; }
/// 0 below `from`, 1 above `to`, a soft step between.
inline float smooth(float from, float to, float v) {
  // The ends must differ, as their distance is the divisor. With from above to the step falls:
  // smooth(1, 0.7f, 0.85f) has t = 0.5 and gives 0.5.
  const float t = unitRange((v - from) / (to - from));
  return t * t * (3 - 2 * t);
}

}  // namespace quennary
