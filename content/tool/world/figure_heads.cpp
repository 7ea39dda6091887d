/*
 * Measures the five helmets in a frame whose origin is the middle of the head and whose z points
 * out of the face. Each method starts a Hit from a rough head and lets nearer parts take over, so
 * what lies on the shell is often a thicker copy of it, cut to an outline. Where something has to
 * be sunk in instead, the Hit is changed or replaced directly, as take can only add.
 */
#include "content/tool/noise.h"
#include "content/tool/world/figure.h"
#include "content/tool/world/solid.h"

namespace quennary {

Figure::Hit Figure::helmet(Vec3 p) const {
  switch (role) {
    case Role::general:
      return generalHelmet(p);
    case Role::admiral:
      return admiralHelmet(p);
    case Role::mechanic:
      return mechanicHelmet(p);
    case Role::tinkerer:
      return tinkererHelmet(p);
    case Role::pirate:
      return pirateHelmet(p);
  }
  // Reached only if role holds none of the named values; the positive distance means that nothing
  // is there.
  return {1, Material::shell};
}

/// Plates like a ship's prow, with a fork that rises from the forehead.
Figure::Hit Figure::generalHelmet(Vec3 p) const {
  const float side = std::fabs(p.x);
  const Vec3 half{side, p.y, p.z};
  // The skull is what lies behind a row of sloping planes. Their factors make slopes of about
  // length 1, which keeps the result close to a true distance. At z = 0 the sides stand at 0.245.
  float plates = side * 0.97f + p.z * 0.10f - 0.238f;
  plates = trimmedTo(plates, side * 0.56f + p.z * 0.83f - 0.298f, 0.02f);  // two faces meet in front
  plates = trimmedTo(plates, p.y * 0.86f + p.z * 0.40f + side * 0.30f - 0.318f, 0.02f);  // the forehead
  plates = trimmedTo(plates, p.y * 0.90f - p.z * 0.44f - 0.335f, 0.03f);
  plates = trimmedTo(plates, -p.z - 0.30f, 0.03f);
  plates = trimmedTo(plates, side * 0.80f - p.y * 0.62f - 0.292f, 0.02f);  // the jaw
  plates = trimmedTo(plates, -p.y * 0.96f - p.z * 0.10f - 0.292f, 0.02f);
  const float brow = 0.055f + side * 0.34f, sill = -0.035f + side * 0.30f;
  const float slit = std::max({p.y - brow, sill - p.y, 0.02f - p.z});
  // slit is negative in the opening, where the surface is pushed back by up to 0.022, so the glass
  // sits behind the shell.
  Hit hit{plates + 0.022f * smooth(0.004f, -0.008f, slit) + seam(side - 0.11f) * (p.y < sill ? 1.f : 0.f),
          slit < 0 ? Material::glass : Material::shell};
  // The forehead and the cheeks are plates of their own.
  hit.take(trimmedTo(plates - 0.026f, brow + 0.014f - p.y + std::min(p.z - 0.02f, 0.f) * 0.7f),
           side < 0.032f ? Material::trim : Material::shell);
  hit.take(
      trimmedTo(plates - 0.020f, std::max({p.y - sill + 0.03f, 0.075f + p.y * 0.15f - side, -0.02f - p.z})) +
          seam(p.y + 0.15f + side * 0.3f),
      Material::shell);
  for (int i = 0; i < 3; ++i) {  // the mouthpiece
    const Vec3 slot = half - Vec3{0, -0.15f - 0.038f * float(i), 0.27f - 0.012f * float(i)};
    hit.take(cutBox(slot, {0.052f - 0.008f * float(i), 0.010f, 0.05f}, 0.004f), Material::dark);
  }
  // The fork, like the prows of his ships: two flat blades.
  const Vec3 blade = half - Vec3{0.086f, 0.31f, 0.20f};
  // Brings the point into the blade's own frame: the blade leans back by about 22 degrees and
  // outwards by 0.22 of its height.
  const Vec3 leaning{blade.x - blade.y * 0.22f, blade.y * 0.93f - blade.z * 0.37f,
                     blade.z * 0.93f + blade.y * 0.37f};
  // The blade tapers from a half width of about 0.05 at its foot to 0.03 at its tip. Far above it
  // the value would turn negative, hence the floor of 0.01 in the next step.
  const float wide = 0.040f - leaning.y * 0.05f;
  float fork = cutBox(leaning, {std::max(0.01f, wide), 0.19f, 0.020f}, 0.008f);
  fork = trimmedTo(fork, leaning.y * 0.8f + leaning.x * 0.9f - 0.135f, 0.004f);
  hit.take(fork * 0.85f + seam(leaning.y + 0.10f), leaning.y < -0.10f ? Material::steel : Material::trim);
  hit.take(cutBox(half - Vec3{0, 0.125f, 0.285f}, {0.075f, 0.045f, 0.04f}, 0.03f), Material::steel);
  const Vec3 ear = half - Vec3{0.255f, -0.02f, -0.05f};
  hit.take(cutBox({ear.x, ear.y + ear.z * 0.35f, ear.z}, {0.035f, 0.085f, 0.11f}, 0.035f), Material::dark);
  hit.take(cutBox(ear - Vec3{0.03f, 0.01f, 0.02f}, {0.012f, 0.05f, 0.010f}, 0.004f), Material::lamp);
  return hit;
}

/// One smooth shell with a mirror for a face, before a ring of light.
Figure::Hit Figure::admiralHelmet(Vec3 p) const {
  const float side = std::fabs(p.x);
  const Vec3 half{side, p.y, p.z};
  const float shell = melted(ellipsoid(p - Vec3{0, 0.04f, -0.02f}, {0.225f, 0.315f, 0.285f}),
                             ellipsoid(p - Vec3{0, 0.12f, -0.20f}, {0.15f, 0.18f, 0.22f}), 0.08f);
  const float across = side / (0.178f - p.y * 0.05f), down = (p.y + 0.015f) / 0.225f;
  // Less than 0 inside the oval of the face and 0 on its edge. It is a ratio and no distance: 0.10
  // means a tenth wider than the oval. The back of the head gets 1, or a second face would appear
  // there.
  const float face = p.z > 0 ? std::sqrt(across * across + down * down) - 1 : 1;
  Hit hit{shell + 0.010f * smooth(0.02f, -0.03f, face), face < 0 ? Material::glass : Material::shell};
  // Written before the first take, while the Hit still stands for the bare shell; later it would
  // recolour other parts as well.
  if (face > 0 && face < 0.10f) hit.material = Material::dark;
  if (face > 0.10f) hit.distance += seam(side - 0.075f - p.z * 0.1f) * (p.y > 0 ? 1.f : 0.f);
  hit.take(trimmedTo(shell - 0.014f, std::max({side - 0.030f, -p.y + 0.235f - p.z * 0.1f})), Material::trim);
  // Crescents along the cheeks.
  hit.take(trimmedTo(shell - 0.024f,
                     std::max({std::fabs(face - 0.34f) - 0.10f, p.y - 0.06f, -0.29f - p.y, -p.z - 0.02f})),
           Material::shell);
  hit.take(trimmedTo(shell - 0.030f,
                     std::max({std::fabs(face - 0.34f) - 0.025f, p.y - 0.02f, -0.24f - p.y, -p.z - 0.02f})),
           Material::trim);
  // The ring, the mark of his faction, in six parts.
  const Vec3 behind = p - Vec3{0, 0.055f, -0.20f};
  const float angle = std::atan2(behind.y, behind.x), part = std::fabs(std::remainder(angle, kPi / 3));
  // part is 0 in the middle of a piece and pi / 6 where two meet, so gap is positive for 0.05
  // radians on either side of each joint. The 0.4 is about the ring's radius and turns that angle
  // into a length of 0.02.
  const float gap = (part - kPi / 6 + 0.05f) * 0.4f;
  hit.take(trimmedTo(ring(behind, 0.405f, 0.024f, 0.020f), gap), Material::shell);
  // This ring is not cut, so the light runs on through the gaps.
  hit.take(ring(behind - Vec3{0, 0, 0.004f}, 0.405f, 0.009f, 0.024f), Material::lamp);
  hit.take(rod(half, {0.18f, 0.05f, -0.14f}, {0.39f, 0.055f, -0.20f}, 0.016f, 0.012f), Material::steel);
  const Vec3 ear = half - Vec3{0.225f, -0.01f, -0.02f};
  hit.take(ellipsoid(ear, {0.035f, 0.075f, 0.085f}), Material::dark);
  hit.take(ellipsoid(ear - Vec3{0.03f, 0, 0.01f}, {0.012f, 0.028f, 0.030f}), Material::lamp);
  return hit;
}

/// A mechanic's cap with goggles, a breathing mask and large ear protectors.
Figure::Hit Figure::mechanicHelmet(Vec3 p) const {
  const float side = std::fabs(p.x);
  const Vec3 half{side, p.y, p.z};
  const float head = melted(ellipsoid(p - Vec3{0, 0.045f, -0.02f}, {0.235f, 0.275f, 0.285f}),
                            ellipsoid(p - Vec3{0, -0.16f, 0.06f}, {0.155f, 0.16f, 0.19f}), 0.06f);
  Hit hit{head, Material::dark};
  const float rim = p.y - 0.085f + p.z * 0.06f;
  hit.take(trimmedTo(head - 0.030f, -rim) + seam(side - 0.085f) + seam(p.z + 0.03f),
           side < 0.045f ? Material::trim : Material::shell);
  hit.take(trimmedTo(head - 0.050f, std::max(std::fabs(rim - 0.01f) - 0.022f, -p.z)), Material::shell);
  // Goggles on their strap.
  hit.take(trimmedTo(head - 0.022f, std::fabs(p.y - 0.005f) - 0.035f), Material::cloth);
  const Vec3 lens = half - Vec3{0.098f, -0.005f, 0.265f};
  const Vec3 turnedLens{lens.x * 0.955f - lens.z * 0.296f, lens.y, lens.x * 0.296f + lens.z * 0.955f};
  const float out = std::hypot(turnedLens.x, turnedLens.y);
  hit.take(std::max(out - 0.092f, std::fabs(turnedLens.z) - 0.055f) + seam(turnedLens.z - 0.01f),
           Material::steel);
  if (out < 0.074f && turnedLens.z > 0) {
    const float glass = length(turnedLens - Vec3{0, 0, -0.045f}) - 0.112f;
    // The steel is a solid disc that take would keep in front of sunken glass, so the Hit is
    // replaced. The glass is part of a ball: it reaches 0.067 in the middle, past the rim at
    // 0.055, and falls to 0.039 at its edge.
    if (glass < hit.distance + 0.02f && turnedLens.z > 0.02f)
      hit = {std::max(glass, -0.02f), Material::glass};
  }
  // The mask with a filter at each side.
  hit.take(cutBox(p - Vec3{0, -0.175f, 0.20f}, {0.085f, 0.075f, 0.075f}, 0.05f), Material::dark);
  hit.take(
      cutBox(p - Vec3{0, -0.170f, 0.285f}, {0.035f, 0.035f, 0.02f}, 0.012f) + 0.004f * std::cos(p.y * 260),
      Material::steel);
  const Vec3 filter = half - Vec3{0.115f, -0.215f, 0.19f};
  hit.take(
      rod(filter, {0, 0, 0}, {0.045f, -0.02f, 0.055f}, 0.050f, 0.050f) + seam(filter.x - filter.z * 0.4f),
      Material::trim);
  const Vec3 ear = half - Vec3{0.255f, 0.0f, -0.02f};
  hit.take(tube(ear, 0.105f, 0.045f) - 0.01f, Material::trim);
  hit.take(tube(ear - Vec3{0.045f, 0, 0}, 0.062f, 0.02f), Material::dark);
  hit.take(tube(ear - Vec3{0.06f, 0, 0}, 0.022f, 0.012f), Material::lamp);
  // A head lamp, and hair that is tied behind.
  hit.take(cutBox(p - Vec3{0.115f, 0.185f, 0.225f}, {0.042f, 0.035f, 0.05f}, 0.015f), Material::dark);
  // tube lies along its first coordinate, so x and z change places to make the lamp point
  // forwards.
  hit.take(tube({p.z - 0.275f, p.y - 0.185f, p.x - 0.115f}, 0.024f, 0.01f), Material::lamp);
  const float strands = 0.008f * std::sin(p.x * 130 + p.y * 40);
  hit.take(rod(p, {-0.10f, 0.05f, -0.28f}, {-0.30f, 0.02f, -0.34f}, 0.07f, 0.085f) + strands, Material::hair);
  hit.take(rod(p, {-0.30f, 0.02f, -0.34f}, {-0.385f, -0.28f, -0.20f}, 0.085f, 0.018f) + strands,
           Material::hair);
  return hit;
}

/// A globe of glass on a collar.
Figure::Hit Figure::tinkererHelmet(Vec3 p) const {
  const float side = std::fabs(p.x);
  const Vec3 half{side, p.y, p.z};
  const Vec3 centre = p - Vec3{0, 0.01f, 0};
  const float globe = length(centre) - 0.325f;
  // The back is a shell that comes forward over the top.
  const float edge = centre.z * 0.86f + centre.y * -0.50f;
  Hit hit{globe, Material::glass};
  // The edge of this shell slopes: it lies at z = 0.10 on top of the globe, but at z = -0.09
  // halfway down, which leaves the front clear.
  hit.take(trimmedTo(globe - 0.016f, edge + 0.075f) + seam(side - 0.09f),
           side < 0.05f ? Material::trim : Material::shell);
  hit.take(trimmedTo(globe - 0.026f, std::fabs(edge + 0.085f) - 0.020f), Material::shell);
  hit.take(trimmedTo(globe - 0.022f, centre.y + 0.235f), Material::shell);
  // Fins like those of her ships, and a lamp below each.
  const Vec3 fin = half - Vec3{0.31f, 0.02f, -0.10f};
  hit.take(ellipsoid(fin, {0.045f, 0.105f, 0.105f}), Material::dark);
  hit.take(rod(half, {0.335f, 0.04f, -0.09f}, {0.375f, 0.34f, -0.30f}, 0.034f, 0.006f), Material::trim);
  hit.take(ellipsoid(fin - Vec3{0.035f, -0.01f, 0.03f}, {0.016f, 0.034f, 0.034f}), Material::lamp);
  return hit;
}

/// A hood over a mask of stolen parts, with one good lens.
Figure::Hit Figure::pirateHelmet(Vec3 p) const {
  const float head = melted(ellipsoid(p - Vec3{0, 0.04f, -0.03f}, {0.24f, 0.29f, 0.30f}),
                            ellipsoid(p - Vec3{0, -0.15f, 0.08f}, {0.19f, 0.19f, 0.22f}), 0.05f);
  Hit hit{head, Material::dark};
  // A bone-white plate covers one half of the face, riveted iron the other.
  const float line = p.x + 0.02f - p.y * 0.18f;
  const float left = trimmedTo(head - 0.030f, std::max({line + 0.008f, p.y - 0.22f, -0.25f - p.y, -p.z})),
              right = trimmedTo(head - 0.018f, std::max({-line + 0.008f, p.y - 0.25f, -0.11f - p.y, -p.z}));
  hit.take(left + seam(p.y + 0.09f + p.x * 0.4f), Material::steel);
  hit.take(right + seam(p.y - 0.12f), Material::shell);
  hit.take(
      trimmedTo(head - 0.034f, std::max({std::fabs(p.x + 0.135f) - 0.020f, p.y - 0.2f, -0.2f - p.y, -p.z})),
      Material::trim);
  const Vec3 slit = p - Vec3{-0.105f, 0.015f + p.x * 0.25f + 0.026f, 0.27f};
  // The slit is sunk through plates that are already in the Hit, so it replaces them and has to
  // come after them. Its dark floor lies 0.020 below the surface of the left plate.
  if (std::max(std::fabs(slit.x) - 0.075f, std::fabs(slit.y) - 0.018f) < 0 && p.z > 0.1f)
    hit = {head - 0.010f, Material::dark};
  const Vec3 lens = p - Vec3{0.105f, 0.01f, 0.275f};
  const Vec3 eye{lens.x * 0.955f - lens.z * 0.296f, lens.y, lens.x * 0.296f + lens.z * 0.955f};
  const float out = std::hypot(eye.x, eye.y);
  // Each smaller part reaches a little further along the axis, 0.065, 0.069 and then 0.071, or the
  // wider disc would hide it.
  hit.take(std::max(out - 0.080f, std::fabs(eye.z) - 0.065f) + seam(eye.z - 0.02f), Material::steel);
  hit.take(std::max(out - 0.060f, std::fabs(eye.z) - 0.069f), Material::dark);
  hit.take(std::max(std::fabs(out - 0.042f) - 0.006f, std::fabs(eye.z) - 0.071f), Material::lamp);
  hit.take(ellipsoid(eye - Vec3{0, 0, 0.06f}, {0.020f, 0.020f, 0.016f}), Material::lamp);
  // Two filters of unlike size.
  hit.take(rod(p, {-0.07f, -0.22f, 0.20f}, {-0.17f, -0.30f, 0.34f}, 0.070f, 0.072f) + seam(p.z - 0.29f),
           Material::steel);
  hit.take(rod(p, {0.07f, -0.22f, 0.22f}, {0.14f, -0.27f, 0.30f}, 0.050f, 0.052f), Material::dark);
  hit.take(cutBox(p - Vec3{0, -0.20f, 0.27f}, {0.06f, 0.06f, 0.05f}, 0.03f) + 0.004f * std::cos(p.x * 240),
           Material::dark);

  const float folds = 0.012f * std::sin(p.z * 26 + p.y * 9 + 3 * noise(p * 4.f, seed));
  const float hood = melted(ellipsoid(p - Vec3{0, -0.02f, -0.05f}, {0.345f, 0.43f, 0.44f}),
                            rod(p, {0, 0.34f, 0.30f}, {0, 0.33f, -0.2f}, 0.02f, 0.08f), 0.12f);
  // Taking the size of the distance makes a hollow sheet 0.032 thick. The cut opens it in front of
  // z = 0.19 + 0.42 * p.y, so the hood reaches to 0.32 over the forehead at y = 0.3 and draws back
  // to 0.06 at y = -0.3.
  hit.take(trimmedTo(std::fabs(hood + folds) - 0.016f, p.z - 0.19f - p.y * 0.42f), Material::cloth);
  return hit;
}

}  // namespace quennary
