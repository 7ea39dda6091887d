#include "content/tool/world/figure.h"

#include "content/tool/colour.h"
#include "content/tool/noise.h"
#include "content/tool/world/solid.h"

namespace quennary {
namespace {

/// What two solids have in common, with a slightly rounded edge.
float trimmedTo(float a, float b, float edge = 0.012f) { return -melted(-a, -b, edge); }

}  // namespace

Figure::Figure(const RecipeLine& line)
    : square(line.has("square")),
      cloak(line.has("cloak")),
      engineer(line.has("engineer")),
      pirate(line.has("pirate")),
      seed(uint32_t(line.whole("seed", 1))),
      colours_{
          colourOf(line.rgb("shell", 0x8A7F75)), colourOf(line.rgb("glass", 0x0A1A24)),
          colourOf(line.rgb("dark", 0x26282F)),  colourOf(line.rgb("trim", 0xD6301A)),
          colourOf(line.rgb("lamp", 0xFF8A3A)),  colourOf(line.rgb("cloth", 0x40444C)),
          colourOf(line.rgb("hair", 0x5A2410)),  colourOf(line.rgb("steel", pirate ? 0xB8AE98 : 0xB08A48))} {}

Vec3 Figure::inHead(Vec3 p) const {
  p = p - Vec3{0, 0.47f, 0.05f};
  const float nod = pirate ? 0.16f : engineer ? 0.02f : 0.07f, tilt = engineer ? 0.09f : pirate ? -0.06f : 0;
  p = {p.x + p.y * tilt, p.y - p.x * tilt, p.z};
  p = {p.x, p.y + p.z * nod, p.z - p.y * nod};
  return {p.x * 0.99f + p.z * 0.12f, p.y, p.z * 0.99f - p.x * 0.12f};
}

Figure::Hit Figure::at(Vec3 p) const {
  const Vec3 head = inHead(p);
  const float nearHead = length(head) - 0.56f;
  Hit hit = nearHead > 0.12f ? Hit{nearHead, Material::shell} : helmet(head);
  const float narrowed = engineer ? 1.17f : 1;
  const Hit below = p.y > 0.5f ? Hit{p.y - 0.34f, Material::dark} : body({p.x * narrowed, p.y, p.z});
  hit.take(below.distance / narrowed, below.material);
  addGear(p, hit);
  hit.distance *= 0.8f;
  return hit;
}

Figure::Hit Figure::helmet(Vec3 p) const {
  const float side = std::fabs(p.x);
  const Vec3 half{side, p.y, p.z};
  float shell = melted(ellipsoid(p - Vec3{0, 0.04f, -0.03f}, {0.265f, 0.30f, 0.335f}),
                       ellipsoid(p - Vec3{0, -0.16f, 0.05f}, {0.225f, 0.25f, 0.28f}), 0.05f);
  // Cheeks that run into a chin, and for angular armour a keel over the forehead.
  shell = trimmedTo(shell, side * 0.80f + p.z * 0.42f - p.y * 0.42f - 0.305f);
  shell = trimmedTo(shell, -p.y * 0.92f - p.z * 0.38f - 0.27f);
  if (square) {
    shell = trimmedTo(shell, side * 0.42f + p.z * 0.66f + p.y * 0.62f - 0.305f);
    shell = trimmedTo(shell, side * 0.80f + p.y * 0.60f - 0.265f);
  }

  const float brow = engineer ? 0.16f - side * side * 1.1f
                     : square ? 0.045f + side * 0.20f
                              : 0.085f + side * 0.1f;
  const float sill = engineer ? -0.17f + side * 0.42f
                     : square ? -0.075f + side * 0.22f
                              : -0.19f + side * 0.78f;
  const float visor = std::max({p.y - brow, sill - p.y, 0.03f - p.z});
  Hit hit{shell + 0.016f * smooth(0.004f, -0.008f, visor), visor < 0.014f ? Material::dark : Material::shell};
  if (visor < 0) hit.material = Material::glass;
  if (p.y < sill - 0.014f && p.y > sill - 0.075f && p.z > 0) hit.material = Material::dark;

  // The crown is a plate of its own, which overhangs the visor.
  const bool stripe = square ? side < 0.045f : std::fabs(side - 0.10f) < 0.022f;
  hit.take(trimmedTo(shell - 0.022f, brow + 0.012f - p.y + std::min(p.z, 0.f) * 0.5f),
           stripe ? Material::trim : Material::shell);
  const Vec3 ear = half - Vec3{0.255f, -0.05f, -0.06f};
  hit.take(cutBox({ear.x, ear.y + ear.z * 0.3f, ear.z}, {0.04f, 0.10f, 0.10f}, 0.045f), Material::dark);
  hit.take(cutBox(ear - Vec3{0.025f, 0, 0.04f}, {0.02f, 0.035f, 0.009f}, 0.004f), Material::lamp);
  if (cloak && square)
    hit.take(trimmedTo(ellipsoid(p - Vec3{0, 0.15f, -0.08f}, {0.1f, 0.29f, 0.37f}), side - 0.018f),
             Material::trim);
  if (cloak && !square)  // crescents that sweep back, like the wings of their ships
    hit.take(rod(half, {0.255f, 0.07f, 0.06f}, {0.25f, 0.22f, -0.46f}, 0.045f, 0.008f), Material::trim);
  if (engineer) hit.take(rod(p, {-0.29f, 0, -0.1f}, {-0.31f, 0.42f, -0.16f}, 0.011f, 0.005f), Material::dark);

  // The breathing mask, with its slits.
  const Vec3 mask = p - Vec3{0, engineer ? -0.27f : -0.245f, 0.26f};
  const float slits = 0.005f * smooth(-0.3f, 0.3f, std::cos(p.x * 190));
  hit.take(
      cutBox({mask.x, mask.y, mask.z - mask.y * 0.25f}, {0.09f, engineer ? 0.06f : 0.09f, 0.085f}, 0.05f) +
          slits,
      Material::dark);
  if (!pirate) return hit;

  hit.take(trimmedTo(rod(half, {0.08f, -0.22f, 0.2f}, {0.26f, -0.34f, 0.38f}, 0.07f, 0.075f),
                     dot(half - Vec3{0.2f, -0.3f, 0.32f}, unit({0.18f, -0.12f, 0.18f}))),
           Material::steel);
  const float folds = 0.012f * std::sin(p.z * 26 + p.y * 9 + 3 * noise(p * 4.f, seed));
  const float hood = melted(ellipsoid(p - Vec3{0, -0.02f, -0.05f}, {0.36f, 0.43f, 0.44f}),
                            rod(p, {0, 0.33f, 0.27f}, {0, 0.33f, -0.2f}, 0.03f, 0.08f), 0.12f);
  hit.take(trimmedTo(std::fabs(hood + folds) - 0.016f, p.z - 0.17f - p.y * 0.42f), Material::cloth);
  return hit;
}

Figure::Hit Figure::body(Vec3 p) const {
  const Vec3 half{std::fabs(p.x), p.y, p.z};
  float torso =
      melted(ellipsoid(p - Vec3{0, -0.58f, 0}, {0.60f, 0.56f, 0.37f}),
             ellipsoid(p - Vec3{0, -1.30f, -0.01f}, {engineer ? 0.42f : 0.49f, 0.80f, 0.31f}), 0.12f);
  torso = melted(torso, rod(half, {0.08f, -0.06f, -0.08f}, {0.62f, -0.30f, -0.04f}, 0.15f, 0.17f), 0.10f);
  const float arm = rod(half, {0.70f, -0.36f, -0.03f}, {0.85f, -1.25f, -0.08f}, 0.205f, 0.155f);
  const float forearm = rod(half, {0.85f, -1.25f, -0.08f}, {0.74f, -1.9f, 0.2f}, 0.165f, 0.14f);
  float suit = melted(torso, std::min(arm, forearm), 0.03f);
  if (suit > 0.34f) return {suit - 0.24f, Material::dark};
  if (suit < 0.04f) suit += 0.014f * noise({p.x * 5, p.y * 19 + half.x * 11, p.z * 5}, seed);  // creases
  Hit hit{suit, cloak ? Material::dark : Material::cloth};

  const float ribs = 0.006f * std::sin(p.y * 120);
  hit.take(rod(p, {0, -0.1f, -0.04f}, {0, 0.3f, 0}, 0.17f, 0.145f) + ribs, Material::dark);
  const float ring = std::hypot(p.x, p.z + 0.01f) - 0.255f, rise = p.y + 0.03f + p.z * 0.34f;
  hit.take(trimmedTo(std::fabs(ring + rise * 0.2f) - 0.028f, std::fabs(rise) - (cloak ? 0.115f : 0.06f)),
           cloak && rise > 0.085f ? Material::steel : Material::shell);
  addArmour(p, torso, hit);
  addShoulder(p, hit);
  hit.take(trimmedTo(arm - 0.03f, std::fabs(p.y + 0.98f) - (engineer ? 0.05f : 0.15f)),
           engineer ? Material::trim : Material::shell);

  if (cloak || pirate) {
    // Cloth hangs from the neck over one shoulder, in folds that spread from its clasp.
    const float angle = std::atan2(p.y - 0.22f, 0.2f - p.x);
    const float folds = 0.018f * std::sin(angle * 30 + 2.5f * noise(p * 2.2f, seed));
    const float over =
        melted(torso, rod(p, {-0.68f, -0.36f, -0.03f}, {-0.80f, -1.9f, -0.08f}, 0.21f, 0.22f), 0.16f);
    const float hem =
        pirate ? p.x * 0.5f - p.y * 0.8f - 0.34f + 0.07f * noise(p * 13.f, seed) : p.x + 0.20f - p.y * 0.26f;
    const bool border = cloak && hem > -0.04f && p.z > 0;
    hit.take(trimmedTo(over - 0.075f + folds, hem), border ? Material::steel : Material::cloth);
    if (cloak)
      hit.take(cutBox(p - Vec3{-0.27f, -0.25f, 0.33f}, {0.065f, 0.065f, 0.045f}, 0.04f), Material::steel);
  }
  return hit;
}

/// Plates and straps lie on the torso, cut out of thicker copies of it.
void Figure::addArmour(Vec3 p, float torso, Hit& hit) const {
  const float side = std::fabs(p.x);
  const float lower = -0.84f + side * (square ? 0.30f : side * 0.9f) + (engineer ? 0.08f : 0);
  const float outline =
      std::max({lower - p.y, p.y + 0.24f - side * 0.18f, side - 0.50f, engineer ? -1 : 0.012f - side});
  float breast = trimmedTo(torso - 0.05f, outline);
  if (square) breast = trimmedTo(breast, p.z * 0.95f + side * 0.2f - p.y * 0.22f - 0.535f);
  hit.take(breast, std::fabs(p.y - lower - 0.09f) < 0.03f ? Material::trim : Material::shell);
  if (!engineer) {
    const float band = std::fmod(lower - p.y + 1.5f, 0.15f);
    hit.take(
        trimmedTo(torso - 0.012f - band * 0.2f, std::max({p.y - lower + 0.02f, side - 0.33f, band - 0.13f})),
        Material::shell);
  }
  if (!cloak) {
    const float across = pirate ? p.x * 0.75f - p.y * 0.66f - 0.45f : side - 0.30f - p.y * 0.06f;
    hit.take(trimmedTo(torso - 0.07f, std::fabs(across) - 0.05f), Material::dark);
    const float along = std::fmod(2 - p.y - (pirate ? p.x : 0), pirate ? 0.13f : 0.56f);
    hit.take(trimmedTo(torso - 0.095f,
                       std::max({std::fabs(across) - 0.062f, std::fabs(along - 0.05f) - 0.03f, p.y + 0.3f})),
             Material::steel);
  }
  if (pirate) return;
  const Vec3 unitBox = p - Vec3{engineer ? 0 : 0.24f, -0.47f, engineer ? 0.41f : 0.37f};
  hit.take(cutBox(unitBox, {0.11f, 0.06f, 0.05f}, 0.025f), Material::dark);
  if (std::cos(unitBox.x * 120) > -0.3f)
    hit.take(cutBox(unitBox - Vec3{0, 0, 0.04f}, {0.07f, 0.012f, 0.014f}, 0.003f), Material::lamp);
}

/// Three plates that overlap down the arm. The other shoulder of a leader or pirate is under cloth.
void Figure::addShoulder(Vec3 p, Hit& hit) const {
  if (p.x < 0 && !engineer) return;
  const Vec3 from = Vec3{std::fabs(p.x), p.y, p.z} - Vec3{0.70f, -0.33f, -0.03f};
  for (int i = 0; i < (engineer ? 2 : 3); ++i) {
    const Vec3 q = from - Vec3{0.035f, -0.125f, 0} * float(i);
    const Vec3 slanted{q.x * 0.91f - q.y * 0.41f, q.x * 0.41f + q.y * 0.91f, q.z};
    const float size = (engineer ? 0.245f : 0.30f) - 0.018f * float(i);
    const float plate = square ? cutBox(slanted, {size * 0.92f, size * 0.8f, size * 0.92f}, 0.14f)
                               : ellipsoid(slanted, {size * 1.08f, size * 0.9f, size});
    const bool marked = i == 0 && (pirate ? std::sin((q.x + q.y + q.z) * 34) > 0 : slanted.y < 0.04f);
    hit.take(trimmedTo(plate, -0.03f - slanted.y), marked ? Material::trim : Material::shell);
  }
  if (!pirate) return;
  for (const float x : {-0.08f, 0.06f, 0.19f})
    hit.take(
        rod(from, {x, 0.17f - x * 0.5f, 0.06f}, {x * 1.6f + 0.07f, 0.42f - x * 0.7f, 0.08f}, 0.045f, 0.003f),
        Material::steel);
}

/// The hose from the mask, and the engineer's braid.
void Figure::addGear(Vec3 p, Hit& hit) const {
  if (length(p - Vec3{0, -0.1f, 0.2f}) > 0.9f) return;
  constexpr Vec3 kHose[] = {{0, 0.17f, 0.28f},      {0.02f, 0.03f, 0.37f},  {0.09f, -0.11f, 0.41f},
                            {0.20f, -0.19f, 0.38f}, {0.33f, -0.18f, 0.28f}, {0.42f, -0.09f, 0.10f}};
  if (!cloak)
    for (size_t i = 1; i < std::size(kHose); ++i)
      hit.take(
          rod(p, kHose[i - 1], kHose[i], 0.034f, 0.034f) + 0.005f * std::sin((p.x - p.y - p.z * 0.4f) * 130),
          Material::dark);
  if (!engineer) return;
  for (int i = 0; i < 13; ++i) {
    const float t = float(i) / 12, weave = i % 2 ? 0.03f : -0.03f;
    const Vec3 at{-0.22f - 0.26f * t + 0.16f * t * t, 0.26f - 0.86f * t, -0.04f + 0.86f * t - 0.42f * t * t};
    const float thick = 0.056f - 0.024f * t;
    hit.take(rod(p, at + Vec3{weave, 0.04f, 0}, at - Vec3{weave * 0.3f, 0.04f, -0.02f}, thick, thick * 0.8f),
             i == 11 ? Material::trim : Material::hair);
  }
}

}  // namespace quennary
