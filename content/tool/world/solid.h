#pragma once

#include "content/tool/vector.h"

namespace quennary {

// Distances to simple solids round the origin, negative inside: what people and their gear are made of.

inline float ellipsoid(Vec3 p, Vec3 radii) {
  const Vec3 scaled{p.x / radii.x, p.y / radii.y, p.z / radii.z};
  const Vec3 slope{scaled.x / radii.x, scaled.y / radii.y, scaled.z / radii.z};
  const float out = length(scaled);
  return out * (out - 1) / std::max(1e-4f, length(slope));
}
inline float roundBox(Vec3 p, Vec3 half, float radius) {
  const Vec3 off{std::fabs(p.x) - half.x, std::fabs(p.y) - half.y, std::fabs(p.z) - half.z};
  const Vec3 outside{std::max(off.x, 0.f), std::max(off.y, 0.f), std::max(off.z, 0.f)};
  return length(outside) + std::min(0.f, std::max({off.x, off.y, off.z})) - radius;
}
/// A box whose edges are cut off at 45 degrees: armour.
inline float cutBox(Vec3 p, Vec3 half, float cut) {
  const Vec3 off{std::fabs(p.x) - half.x, std::fabs(p.y) - half.y, std::fabs(p.z) - half.z};
  return std::max(
      {off.x, off.y, off.z, (std::max({off.x + off.y, off.y + off.z, off.x + off.z}) + cut) * 0.7071f});
}
/// A rod with round ends, whose radius changes from one end to the other.
inline float rod(Vec3 p, Vec3 from, Vec3 to, float first, float last) {
  const Vec3 along = to - from;
  const float part = unitRange(dot(p - from, along) / dot(along, along));
  return length(p - from - along * part) - mix(first, last, part);
}
/// A disc or tube that lies along x.
inline float tube(Vec3 p, float radius, float half) {
  return std::max(std::sqrt(p.y * p.y + p.z * p.z) - radius, std::fabs(p.x) - half);
}
/// Two solids that flow into each other.
inline float melted(float a, float b, float width) {
  const float share = unitRange(0.5f + 0.5f * (b - a) / width);
  return mix(b, a, share) - width * share * (1 - share);
}
/// What two solids have in common, with a slightly rounded edge.
inline float trimmedTo(float a, float b, float edge = 0.012f) { return -melted(-a, -b, edge); }
/// A seam where a surface crosses a plane, `off` from it.
inline float seam(float off, float width = 0.006f) {
  const float far = squared(off / width);
  return far < 104 ? 0.009f * std::exp(-far) : 0;  // exp() takes long to find that nothing is left
}
/// A ring round z.
inline float ring(Vec3 p, float radius, float half, float thick) {
  return std::max(std::fabs(std::hypot(p.x, p.y) - radius) - half, std::fabs(p.z) - thick);
}

}  // namespace quennary
