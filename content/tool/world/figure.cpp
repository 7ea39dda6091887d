/*
 * Gives, for a point in space, the distance to the nearest part of one of five people and the
 * material of that part. The head is measured in its own turned frame, the body in one squeezed
 * sideways, and the gear in the plain one. One Hit passes from step to step and keeps the nearest
 * part, so what lies on another part must stand out from it to be seen. Armour and cloak are cut
 * from the torso's distance, which body works out first.
 */
#include "content/tool/world/figure.h"

#include "content/tool/colour.h"
#include "content/tool/noise.h"
#include "content/tool/world/solid.h"

namespace quennary {
namespace {

// Takes the first word of the table that the line has, so a line with both general and pirate
// gives a general. The failing call must not return, as no value follows it.
Figure::Role roleOf(const RecipeLine& line) {
  using Role = Figure::Role;
  constexpr std::pair<const char*, Role> kRoles[] = {{"general", Role::general},
                                                     {"admiral", Role::admiral},
                                                     {"mechanic", Role::mechanic},
                                                     {"tinkerer", Role::tinkerer},
                                                     {"pirate", Role::pirate}};
  for (const auto& [word, role] : kRoles)
    if (line.has(word)) return role;
  line.fail("a pilot is a general, admiral, mechanic, tinkerer or pirate");
}

/// How somebody carries himself: the build, and how the head is held.
struct Bearing {
  // narrow multiplies x before the body is measured, so more than 1 makes it slimmer: at 1.22 a
  // half width of 0.61 shrinks to 0.50. height is where the middle of the head lies. A positive
  // nod lowers the face, a positive tilt leans the top of the head towards negative x.
  float narrow, height, nod, tilt;
};
// One row for each Role in the order of the enum, which serves as the index; a new role needs its
// row at the same place.
constexpr Bearing kBearings[] = {{0.97f, 0.43f, 0.13f, 0},
                                 {1.10f, 0.43f, -0.03f, 0},
                                 {1.16f, 0.45f, 0.04f, 0.10f},
                                 {1.22f, 0.40f, 0, -0.08f},
                                 {1, 0.47f, 0.16f, -0.06f}};

}  // namespace

// The colours stand in the order of Material, since colour() uses the material as the index. The
// scarf has no word of its own: it is the trim at 60 percent.
Figure::Figure(const RecipeLine& line)
    : role(roleOf(line)),
      seed(uint32_t(line.whole("seed", 1))),
      colours_{colourOf(line.rgb("shell", 0x8A7F75)),      colourOf(line.rgb("glass", 0x0A1A24)),
               colourOf(line.rgb("dark", 0x26282F)),       colourOf(line.rgb("trim", 0xD6301A)),
               colourOf(line.rgb("lamp", 0xFF8A3A)),       colourOf(line.rgb("cloth", 0x40444C)),
               colourOf(line.rgb("hair", 0x5A2410)),       colourOf(line.rgb("steel", 0xB08A48)),
               colourOf(line.rgb("trim", 0xD6301A)) * 0.6f} {}

Vec3 Figure::inHead(Vec3 p) const {
  const auto [narrow, height, nod, tilt] = kBearings[size_t(role)];
  p = p - Vec3{0, height, 0.05f};
  p = {p.x + p.y * tilt, p.y - p.x * tilt, p.z};
  p = {p.x, p.y + p.z * nod, p.z - p.y * nod};
  return {p.x * 0.99f + p.z * 0.12f, p.y, p.z * 0.99f - p.x * 0.12f};
}

Figure::Hit Figure::at(Vec3 p) const {
  const Vec3 head = inHead(p);
  const float nearHead = length(head) - 0.58f;
  // Further than 0.12 outside a ball of 0.58, the ball's own distance will do. A helmet part more
  // than 0.70 from the middle of the head would therefore vanish.
  Hit hit = nearHead > 0.12f ? Hit{nearHead, Material::shell} : helmet(head);
  const float narrow = kBearings[size_t(role)].narrow;
  const Hit below = p.y > 0.55f ? Hit{p.y - 0.34f, Material::dark} : body({p.x * narrow, p.y, p.z});
  hit.take(below.distance / narrow, below.material);
  addGear(p, hit);
  // Seams, folds and blends make the distances inexact. Giving back 0.8 of them leaves a margin
  // for a caller that walks along a ray by this distance.
  hit.distance *= 0.8f;
  return hit;
}

Figure::Hit Figure::body(Vec3 p) const {
  const Vec3 half{std::fabs(p.x), p.y, p.z};
  const bool slim = role == Role::mechanic || role == Role::tinkerer;
  float torso = melted(ellipsoid(p - Vec3{0, -0.58f, 0}, {0.60f, 0.56f, 0.37f}),
                       ellipsoid(p - Vec3{0, -1.30f, -0.01f}, {slim ? 0.42f : 0.49f, 0.80f, 0.31f}), 0.12f);
  torso = melted(torso, rod(half, {0.08f, -0.06f, -0.08f}, {0.62f, -0.30f, -0.04f}, 0.15f, 0.17f), 0.10f);
  const float arm = rod(half, {0.70f, -0.36f, -0.03f}, {0.85f, -1.25f, -0.08f}, 0.205f, 0.155f);
  const float forearm = rod(half, {0.85f, -1.25f, -0.08f}, {0.74f, -1.9f, 0.2f}, 0.165f, 0.14f);
  float suit = melted(torso, std::min(arm, forearm), 0.03f);
  // Far from the suit the parts on it are not measured, and 0.36 is taken off to allow for them:
  // at 0.50 the answer is 0.14. What stands out more than 0.46 from the suit would be lost.
  if (suit > 0.46f) return {suit - 0.36f, Material::dark};
  // The creases go into suit alone, so the torso handed to the armour and the cloak stays smooth.
  if (suit < 0.04f) suit += 0.014f * noise({p.x * 5, p.y * 19 + half.x * 11, p.z * 5}, seed);  // creases
  Hit hit{suit, role == Role::general ? Material::dark : Material::cloth};

  const float ribs = 0.006f * std::sin(p.y * 120);
  hit.take(rod(p, {0, -0.1f, -0.04f}, {0, 0.3f, 0}, 0.165f, 0.14f) + ribs, Material::dark);
  addCollar(p, hit);
  addArmour(p, torso, hit);
  addShoulders(p, hit);
  const float cuff = trimmedTo(arm - 0.03f, std::fabs(p.y + 0.98f) - (slim ? 0.05f : 0.15f));
  hit.take(cuff + seam(p.y + 0.93f), slim ? Material::trim : Material::shell);
  if (role == Role::general || role == Role::pirate) addCloak(p, torso, hit);
  return hit;
}

void Figure::addCollar(Vec3 p, Hit& hit) const {
  // The collar lies on a slope: rise is 0 at y = -0.13 in front, where z is 0.3, and at y = 0.07
  // behind, where z is -0.3.
  const float out = std::hypot(p.x, p.z + 0.01f), rise = p.y + 0.03f + p.z * 0.34f;
  if (role == Role::tinkerer) {  // the globe is screwed onto it
    hit.take(
        trimmedTo(std::fabs(out - 0.315f) - 0.050f, std::fabs(rise - 0.09f) - 0.052f) + seam(rise - 0.09f),
        Material::shell);
    hit.take(std::max(std::fabs(out - 0.372f) - 0.006f, std::fabs(rise - 0.09f) - 0.010f), Material::lamp);
    return;
  }
  const float ring = out - 0.255f;
  const float high = role == Role::general ? 0.115f : role == Role::admiral ? 0.10f : 0.06f;
  hit.take(trimmedTo(std::fabs(ring + rise * 0.2f) - 0.028f, std::fabs(rise) - high),
           role == Role::general && rise > 0.085f ? Material::steel : Material::shell);
  if (role == Role::admiral) {  // two crescents stand up beside the neck
    const Vec3 half{std::fabs(p.x), p.y, p.z};
    const float crescent = trimmedTo(
        std::fabs(ellipsoid(half - Vec3{0.02f, 0.18f, -0.10f}, {0.44f, 0.36f, 0.36f})) - 0.014f,
        std::max({0.09f - p.y * 0.42f - half.x * 0.30f, p.z - 0.10f + p.y * 0.55f, 0.20f - half.x}));
    // The front cut runs where p.z + p.y * 0.55 is 0.10, so the last 0.035 before it becomes a
    // coloured edge.
    hit.take(crescent, crescent > -0.004f && p.z + p.y * 0.55f > 0.065f ? Material::trim : Material::shell);
  }
  if (role == Role::mechanic) {  // a scarf
    const float wound = std::hypot(out - 0.25f, (rise - 0.02f) * 0.9f) - 0.085f;
    // The angle is multiplied by a whole number, so the folds meet where atan2 jumps from pi to
    // -pi.
    hit.take(wound + 0.010f * std::sin(std::atan2(p.z, p.x) * 5 + rise * 75), Material::scarf);
    hit.take(rod(p, {0.10f, -0.08f, 0.34f}, {0.17f, -0.46f, 0.45f}, 0.055f, 0.085f) +
                 0.012f * std::sin(p.x * 90 + p.y * 12),
             Material::scarf);
  }
}

/// Plates and straps lie on the torso, cut out of thicker copies of it.
void Figure::addArmour(Vec3 p, float torso, Hit& hit) const {
  const float side = std::fabs(p.x);
  const bool square = role == Role::general || role == Role::pirate;
  const bool slim = role == Role::mechanic || role == Role::tinkerer;
  // The lower edge of the breastplate is a V for the square ones and a curve for the others: at
  // side 0.4 it lies at -0.72 for the general and at -0.696 for the admiral.
  const float lower = -0.84f + side * (square ? 0.30f : side * 0.9f) + (slim ? 0.08f : 0);
  const float outline =
      std::max({lower - p.y, p.y + 0.24f - side * 0.18f, side - 0.50f, slim ? -1 : 0.012f - side});
  float breast = trimmedTo(torso - 0.05f, outline);
  if (square) breast = trimmedTo(breast, p.z * 0.95f + side * 0.2f - p.y * 0.22f - 0.535f);
  breast += seam(side - 0.30f - p.y * 0.16f) + seam(p.y + 0.40f - side * 0.3f);
  hit.take(breast, std::fabs(p.y - lower - 0.09f) < 0.022f ? Material::trim : Material::shell);
  if (!slim) {
    // fmod keeps the sign of its first value, so 1.5 is added; that is ten whole bands, and the
    // count still starts at the lower edge. Each band thickens downwards from 0.012 to 0.038, and
    // the last 0.02 of its 0.15 stays open.
    const float band = std::fmod(lower - p.y + 1.5f, 0.15f);
    hit.take(
        trimmedTo(torso - 0.012f - band * 0.2f, std::max({p.y - lower + 0.02f, side - 0.33f, band - 0.13f})),
        Material::shell);
  }
  if (role == Role::mechanic || role == Role::pirate) {
    const float across =
        role == Role::pirate ? p.x * 0.75f - p.y * 0.66f - 0.45f : side - 0.30f - p.y * 0.06f;
    hit.take(trimmedTo(torso - 0.07f, std::fabs(across) - 0.05f), Material::dark);
    const float along =
        std::fmod(2 - p.y - (role == Role::pirate ? p.x : 0), role == Role::pirate ? 0.13f : 0.56f);
    hit.take(trimmedTo(torso - 0.095f,
                       std::max({std::fabs(across) - 0.062f, std::fabs(along - 0.05f) - 0.03f, p.y + 0.3f})),
             Material::steel);
  }
  if (role == Role::tinkerer) {  // bombs of her own make on a belt
    const float across = p.x * 0.72f + p.y * 0.69f + 0.46f, along = p.x * 0.69f - p.y * 0.72f;
    hit.take(trimmedTo(torso - 0.068f, std::fabs(across) - 0.048f), Material::dark);
    // Folds the belt into cells of 0.19, so one ball draws the whole row: at along = 0.30 the
    // closest middle is 0.38 and nearest is -0.08.
    const float nearest = along - 0.19f * std::round(along / 0.19f);
    const Vec3 bomb{nearest, across, torso - 0.115f};
    if (p.z > 0 && std::fabs(along) < 0.72f) {
      hit.take((length(bomb) - 0.062f) * 0.9f, Material::steel);
      hit.take((std::hypot(nearest, across) < 0.026f ? length(bomb) - 0.066f : 1.f), Material::lamp);
    }
  }
  if (role == Role::pirate || role == Role::tinkerer) return;
  const Vec3 unitBox =
      p - Vec3{role == Role::mechanic ? -0.05f : 0.24f, -0.47f - (role == Role::mechanic ? 0.1f : 0), 0.38f};
  hit.take(cutBox(unitBox, {0.11f, 0.06f, 0.05f}, 0.025f), Material::dark);
  if (std::cos(unitBox.x * 120) > -0.3f)
    hit.take(cutBox(unitBox - Vec3{0, 0, 0.04f}, {0.07f, 0.012f, 0.014f}, 0.003f), Material::lamp);
}

/// Plates that overlap down the arm. Where a cloak hangs there are none.
void Figure::addShoulders(Vec3 p, Hit& hit) const {
  const bool covered = role == Role::general || role == Role::pirate;
  if (covered && p.x < 0) return;
  const bool square = covered || role == Role::mechanic;
  const int count = role == Role::mechanic ? 1 : role == Role::tinkerer ? 1 : 3;
  const Vec3 from = Vec3{std::fabs(p.x), p.y, p.z} - Vec3{0.70f, -0.33f, -0.03f};
  for (int i = 0; i < count; ++i) {
    // Each further plate lies 0.125 lower and 0.035 further out. A plate is cut off 0.03 below its
    // middle, so the next one shows beneath it.
    const Vec3 q = from - Vec3{0.035f, -0.125f, 0} * float(i);
    const Vec3 slanted{q.x * 0.91f - q.y * 0.41f, q.x * 0.41f + q.y * 0.91f, q.z};
    const float size = (covered ? 0.32f : 0.255f) - 0.018f * float(i);
    const float plate = square ? cutBox(slanted, {size * 0.92f, size * 0.8f, size * 0.92f}, 0.14f)
                               : ellipsoid(slanted, {size * 1.08f, size * 0.9f, size});
    const bool marked = i == 0 && (role == Role::pirate ? std::sin((q.x + q.y + q.z) * 34) > 0
                                                        : std::fabs(slanted.y - 0.02f) < 0.035f);
    hit.take(trimmedTo(plate, -0.03f - slanted.y) + seam(slanted.x - 0.06f),
             marked ? Material::trim : Material::shell);
  }
  if (role == Role::admiral)  // crescents that sweep out, like the wings of his ships
    hit.take(rod(from, {-0.05f, 0.20f, 0.02f}, {0.30f, 0.30f, -0.10f}, 0.05f, 0.006f), Material::trim);
  if (role == Role::general)  // a blade on the plate
    hit.take(
        cutBox({from.x * 0.91f - from.y * 0.41f - 0.05f, from.x * 0.41f + from.y * 0.91f - 0.27f, from.z},
               {0.18f, 0.05f, 0.035f}, 0.03f),
        Material::trim);
  if (role != Role::pirate) return;
  for (const float x : {-0.08f, 0.06f, 0.19f})
    hit.take(
        rod(from, {x, 0.17f - x * 0.5f, 0.06f}, {x * 1.6f + 0.07f, 0.42f - x * 0.7f, 0.08f}, 0.045f, 0.003f),
        Material::steel);
}

/// Cloth hangs from the neck over one shoulder, in folds that spread from its clasp.
void Figure::addCloak(Vec3 p, float torso, Hit& hit) const {
  const float angle = std::atan2(p.y - 0.22f, 0.2f - p.x);
  const float folds = 0.018f * std::sin(angle * 30 + 2.5f * noise(p * 2.2f, seed));
  const float over =
      melted(torso, rod(p, {-0.68f, -0.36f, -0.03f}, {-0.80f, -1.9f, -0.08f}, 0.21f, 0.22f), 0.16f);
  // Negative where there is cloth. The general's edge is steep, at x = -0.46 for y = -1; the
  // pirate's slants across the body, and the noise makes it ragged.
  const float hem = role == Role::pirate ? p.x * 0.5f - p.y * 0.8f - 0.34f + 0.07f * noise(p * 13.f, seed)
                                         : p.x + 0.20f - p.y * 0.26f;
  const bool border = role == Role::general && hem > -0.03f && p.z > 0;
  hit.take(trimmedTo(over - 0.075f + folds, hem), border ? Material::steel : Material::cloth);
  if (role == Role::general)
    hit.take(cutBox(p - Vec3{-0.27f, -0.25f, 0.33f}, {0.065f, 0.065f, 0.045f}, 0.04f), Material::steel);
}

/// What stands beside the head: a mechanic's tool arm, or a little drone.
void Figure::addGear(Vec3 p, Hit& hit) const {
  if (role == Role::mechanic) {
    const Vec3 shoulder{0.46f, -0.05f, -0.34f}, elbow{0.62f, 0.38f, -0.30f}, wrist{0.44f, 0.66f, -0.06f};
    // The whole arm has to lie within 0.85 of the elbow: the shoulder is 0.46 away, the wrist
    // 0.41.
    if (length(p - elbow) > 0.85f) return;
    hit.take(rod(p, shoulder, elbow, 0.045f, 0.038f) + seam(p.y - 0.1f), Material::shell);
    hit.take(length(p - elbow) - 0.062f, Material::dark);
    hit.take(rod(p, elbow, wrist, 0.034f, 0.028f), Material::trim);
    hit.take(length(p - wrist) - 0.048f, Material::dark);
    for (const float way : {-1.f, 1.f})
      hit.take(rod(p, wrist, wrist + Vec3{-0.09f + 0.045f * way, 0.03f + 0.05f * way, 0.10f}, 0.020f, 0.010f),
               Material::steel);
    hit.take(length(p - wrist - Vec3{-0.03f, 0, 0.045f}) - 0.018f, Material::lamp);
  }
  if (role == Role::tinkerer) {
    const Vec3 drone = p - Vec3{0.60f, 0.30f, 0.05f};
    if (length(drone) > 0.5f) return;
    hit.take(length(drone) - 0.115f + seam(drone.y + 0.02f), Material::shell);
    const Vec3 eye = drone - Vec3{-0.035f, 0.005f, 0.10f};
    hit.take(length(eye) - 0.052f, Material::dark);
    // The light reaches 0.063 from the middle of the eye and the dark ball 0.052, so a bright
    // pupil stands out.
    hit.take(length(eye - Vec3{-0.006f, 0, 0.028f}) - 0.034f, Material::lamp);
    const Vec3 half{std::fabs(drone.x), drone.y, drone.z};
    hit.take(ellipsoid(half - Vec3{0.15f, 0.04f, 0}, {0.05f, 0.014f, 0.06f}), Material::trim);
    hit.take(rod(drone, {0.02f, 0.10f, 0}, {0.05f, 0.22f, -0.02f}, 0.010f, 0.006f), Material::dark);
  }
}

}  // namespace quennary
