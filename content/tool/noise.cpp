#include "content/tool/noise.h"

namespace quennary {
namespace {

float fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

/// The slope of one corner of the cell, one of sixteen directions, at this distance from it.
float corner(uint32_t hash, float x, float y, float z) {
  hash = (hash ^ hash >> 15) * 0x846ca68bu >> 28;
  const float p = hash < 8 ? x : y, q = hash < 4 ? y : hash == 12 || hash == 14 ? x : z;
  return ((hash & 1) ? -p : p) + ((hash & 2) ? -q : q);
}

}  // namespace

float noise(Vec3 p, uint32_t seed) {
  const float fx = std::floor(p.x), fy = std::floor(p.y), fz = std::floor(p.z);
  const float x = p.x - fx, y = p.y - fy, z = p.z - fz;
  const uint32_t x0 = uint32_t(int(fx)) * 0x9E3779B1u, x1 = x0 + 0x9E3779B1u;
  const uint32_t y0 = uint32_t(int(fy)) * 0x85EBCA77u, y1 = y0 + 0x85EBCA77u;
  const uint32_t z0 = uint32_t(int(fz)) * 0xC2B2AE3Du + seed * 0x27D4EB2Fu, z1 = z0 + 0xC2B2AE3Du;
  const auto at = [](uint32_t a, uint32_t b, uint32_t c) {
    const uint32_t h = (a ^ (b << 7 | b >> 25) ^ (c << 15 | c >> 17)) * 0x7feb352du;
    return h;
  };
  const float u = fade(x), v = fade(y), w = fade(z);
  const float near =
      mix(mix(corner(at(x0, y0, z0), x, y, z), corner(at(x1, y0, z0), x - 1, y, z), u),
          mix(corner(at(x0, y1, z0), x, y - 1, z), corner(at(x1, y1, z0), x - 1, y - 1, z), u), v);
  const float far =
      mix(mix(corner(at(x0, y0, z1), x, y, z - 1), corner(at(x1, y0, z1), x - 1, y, z - 1), u),
          mix(corner(at(x0, y1, z1), x, y - 1, z - 1), corner(at(x1, y1, z1), x - 1, y - 1, z - 1), u), v);
  return mix(near, far, w);
}

float cloudy(Vec3 p, int layers, uint32_t seed, float gain) {
  float weight = 1, sum = 0, all = 0;
  for (int i = 0; i < layers; ++i) {
    sum += weight * noise(p, seed + uint32_t(i) * 17);
    all += weight;
    weight *= gain;
    p = p * 2.03f + Vec3{3.1f, 1.7f, 5.3f};
  }
  return sum / all;
}

float ridged(Vec3 p, int layers, uint32_t seed, float gain) {
  float weight = 1, sum = 0, all = 0, follow = 1;
  for (int i = 0; i < layers; ++i) {
    const float crest = squared(1 - std::fabs(noise(p, seed + uint32_t(i) * 31))) * follow;
    follow = unitRange(crest * 1.6f);  // fine crests grow on coarse ones only
    sum += weight * crest;
    all += weight;
    weight *= gain;
    p = p * 2.05f + Vec3{7.1f, 2.7f, 4.3f};
  }
  return sum / all;
}

}  // namespace quennary
