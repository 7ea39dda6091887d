#include "content/tool/world/hull_parts.h"

#include <utility>

#include "content/tool/noise.h"

namespace quennary {
namespace {

bool onAxis(Vec2 p) { return std::fabs(p.y) < 1e-4f; }

bool crossesAxis(const RecipeLine& line) {
  if (line.points.empty()) line.fail("a part needs points");
  if (line.has("r")) return onAxis(line.points[0]);
  return !line.has("single") && onAxis(line.points.front()) && onAxis(line.points.back());
}

/// A disc or polygon by radius, an outline that is closed across the axis, or one as it stands.
Outline outlineOf(const RecipeLine& line) {
  std::vector<Vec2> points = line.points;
  if (line.has("r")) {
    const Vec2 middle = points[0];
    const int sides = line.whole("sides", 40);
    const float radius = line.number("r"), turn = line.number("turn") * kPi / 180;
    points.clear();
    for (int i = 0; i < sides; ++i) {
      const Vec2 corner = direction(2 * kPi * (float(i) + 0.5f) / float(sides) + turn);
      points.push_back(middle + Vec2{corner.x * radius, corner.y * line.number("ry", radius)});
    }
    return Outline(std::move(points));
  }
  if (points.size() < 3) line.fail("an outline needs three points");
  const bool across = crossesAxis(line);
  points = rounded(std::move(points), line.whole("curve"), !across);
  if (across)
    for (size_t i = points.size(); i-- > 0;)
      if (!onAxis(points[i])) points.push_back({points[i].x, -points[i].y});
  return Outline(std::move(points));
}

}  // namespace

HullPart::HullPart(const RecipeLine& line, const Material& material, const Hull& hull, float grime)
    : stand_(line.stand),
      material_(material),
      outline_(outlineOf(line)),
      across_(crossesAxis(line)),
      mirrored_(!across_ && !line.has("single")) {
  const std::string_view kind = line.word(0);
  if (kind == "plate")
    kind_ = Kind::plate;
  else if (kind == "cut")
    kind_ = Kind::cut;
  else if (kind == "hole")
    kind_ = Kind::hole;
  else if (kind == "paint")
    kind_ = Kind::paint;
  else if (kind == "glow" || kind == "light")
    kind_ = Kind::glow;
  else
    line.fail("a part is a plate, cut, hole, paint, glow or light");
  // The place in the file, so that an edited recipe keeps the look of the other parts.
  seed_ = uint32_t(
      line.number("seed", std::strtof(line.place.substr(line.place.rfind(':') + 1).c_str(), nullptr)) +
      float(int(stand_.at.x * 7 + stand_.at.y * 13) & 255));
  const int copies = std::max(1, line.whole("rep"));
  for (int i = 0; i < copies; ++i)
    copies_.push_back(copyAt(line.number("at") * kPi / 180 + 2 * kPi * float(i) / float(copies)));
  top_ = line.number("z");
  hasBottom_ = line.has("z0");
  bottom_ = line.number("z0");
  bevel_ = line.number("bevel", 0.8f);
  dome_ = line.number("w");
  tilt_ = line.number("tilt");
  droop_ = line.number("droop");
  const float pixel = 100 / (hull.length * stand_.size);
  panel_ = line.number("panels", material.panel * pixel);
  slant_ = line.number("slant", 0.18f);
  seam_ = 0.4f * pixel;
  ventWidth_ = 2 * pixel;
  grime_ = grime;
  greeble_ = line.number("greeble");
  relative_ = line.has("on");
  on_ = line.number("on");
  strength_ = line.number("k", 1);
  soft_ = std::max(0.01f, line.number("soft", 0.3f));
  grid_ = line.number("grid");
  lit_ = line.number("lit", 0.4f);
  chamfer_ = line.has("chamfer");
  flesh_ = line.has("flesh");
  plain_ = line.has("noedge");
  edge_ = std::max({dome_, soft_, std::max(bevel_, 0.6f) * 1.5f + seam_});
}

HullPart::Copy HullPart::copyAt(float angle) const {
  Copy copy{std::cos(angle + stand_.turn), std::sin(angle + stand_.turn), {}};
  const Vec2 high = outline_.box().high;
  const Vec2 low{outline_.box().low.x, mirrored_ ? -high.y : outline_.box().low.y};
  for (const Vec2 corner : {low, high, Vec2{low.x, high.y}, Vec2{high.x, low.y}})
    copy.box.add(turned(corner, copy.cosine, copy.sine) * stand_.size + stand_.at);
  return copy;
}

Extent HullPart::box() const {
  Extent all;
  if (kind_ != Kind::plate) return all;
  for (const Copy& copy : copies_) all.add(copy.box);
  return all;
}

void HullPart::press(Hull& hull, int row, std::vector<Coat>& coats) const {
  for (const Copy& copy : copies_) {
    const Vec2 from = copy.box.low * hull.density + hull.origin,
               to = copy.box.high * hull.density + hull.origin;
    if (row < int(from.y) - 1 || row >= int(to.y) + 2) continue;
    const int left = std::max(0, int(from.x) - 1), right = std::min(hull.width, int(to.x) + 2);
    const float step = 1 / (stand_.size * hull.density);
    float depth = 0;  // no point is deeper than its neighbour by more than the step between them
    for (int x = left; x < right; ++x, depth -= step) {
      const size_t i = hull.index(x, row);
      if (kind_ != Kind::plate && !hull.solid[i]) continue;
      Spot spot{turned(hull.placeOf(x, row) - stand_.at, copy.cosine, -copy.sine) * (1 / stand_.size), 0, 0};
      spot.across = std::fabs(spot.at.y);
      if (mirrored_) spot.at.y = spot.across;
      if (depth < edge_) depth = outline_.depth(spot.at);
      spot.depth = depth;
      if (depth > 0)
        press(hull.surface[i], coats[size_t(x)], hull.columns[i].top, hull.columns[i].bottom, hull.solid[i],
              spot);
      else
        x += int(-depth / step);
    }
  }
}

Vec3 HullPart::Coat::dried(const Hull::Surface& surface) {
  const HullPart* const from = std::exchange(part, nullptr);
  return from ? from->coloured(*this, from->wearAt(place)) : surface.colour;
}

float HullPart::wearAt(Vec2 place) const {
  return cloudy({place.x * 0.16f, place.y * 0.5f, float(seed_) * 0.37f}, 4, 5) * material_.wear * grime_;
}

Vec3 HullPart::coloured(const Coat& coat, float wear) const {
  return material_.colour * ((1 + coat.tone * 0.30f + wear * 0.55f) * coat.shade);
}

void HullPart::press(Hull::Surface& surface, Coat& coat, float& top, float& bottom, uint8_t& solid,
                     const Spot& spot) const {
  if (kind_ == Kind::hole) {
    solid = 0;
    return;
  }
  if (kind_ == Kind::glow) return light(surface, coat, spot);
  const Plating plates = plating(spot);
  float shade = 1;
  if (kind_ == Kind::plate) {
    float height = topAt(spot) - plates.groove * 0.28f;
    if (panel_ > 0) height -= (0.5f - plates.tone) * 0.16f;
    if (greeble_ > 0) height += blocks(spot, shade);
    height = height * stand_.size + stand_.lift;
    if (relative_ && solid) height = std::max(height, top + on_ * stand_.size);
    const float base = (hasBottom_ ? bottom_ : -top_ * 0.5f) * stand_.size + stand_.lift;
    bottom = solid ? std::min(bottom, base) : std::min(base, height - 0.3f);
    if (solid && height < top) return;  // an earlier part stands out here
    top = height;
    solid = flesh_ ? 2 : 1;
    shade *= 1 - 0.38f * plates.groove;
  }
  if (plates.vent) shade *= std::fmod(spot.at.x / ventWidth_ + 100, 1.f) > 0.5f ? 0.87f : 0.62f;
  const Coat fresh{this, {spot.at.x, spot.across}, plates.tone, shade};
  if (kind_ == Kind::paint) {  // follows the surface, and flakes off
    const float wear = wearAt(fresh.place);
    const float cover = smooth(0, 0.25f, spot.depth) * (1 - 0.55f * unitRange(wear * 2)) * strength_;
    surface.colour = mix(coat.dried(surface), coloured(fresh, wear), cover);
    surface.metal = mix(surface.metal, material_.metal, cover);
    surface.rough = mix(surface.rough, material_.rough, cover);
    return;
  }
  if (kind_ == Kind::cut)
    top =
        std::max(bottom + 0.3f, top - top_ * stand_.size * (bevel_ > 0 ? unitRange(spot.depth / bevel_) : 1));
  coat = fresh;
  surface.metal = material_.metal;
  surface.rough = kind_ == Kind::cut ? material_.rough : unitRange(material_.rough + plates.tone * 0.12f);
  surface.lamp = {};
}

/// Lamps and engines; with a grid, rows of windows of which some are lit.
void HullPart::light(Hull::Surface& surface, Coat& coat, const Spot& spot) const {
  if (grid_ <= 0) {
    surface.lamp = mix(surface.lamp, material_.colour * strength_, smooth(0, soft_, spot.depth));
    return;
  }
  const float along = spot.at.x / grid_ + 50, up = (spot.across + 50) / (grid_ * 1.5f);
  const float x = along - std::floor(along), y = up - std::floor(up);
  if (x < 0.25f || x > 0.75f || y < 0.35f || y > 0.65f) return;
  const uint32_t hash = cellHash(int(along), int(up), 3, seed_);
  if (share(hash) > lit_)
    surface.colour = coat.dried(surface) * 0.45f;
  else
    surface.lamp = material_.colour * (strength_ * (0.5f + 0.8f * share(scramble(hash))));
}

/// Long plates of irregular length. Every fourth long seam is left out and one plate in eight is darker:
/// small equal panels look like tiles.
HullPart::Plating HullPart::plating(const Spot& spot) const {
  Plating out;
  if (panel_ <= 0) return out;
  const int seed = int(seed_);
  const float v = spot.across / panel_ + 0.37f * share(scramble(seed_));
  int row = int(std::floor(v));
  const float inRow = v - float(row);
  const float low = 0.25f * (share(cellHash(row, 1, seed)) - 0.5f);
  const float high = 1 + 0.25f * (share(cellHash(row + 1, 1, seed)) - 0.5f);
  if (inRow < low) --row;
  if (inRow > high) ++row;
  float seam = std::min(std::fabs(inRow - low), std::fabs(inRow - high)) * panel_;
  if ((cellHash(row, 2, seed) & 3) == 0) seam = 1e9f;

  const float plate = panel_ * 1.9f;
  const float u = (spot.at.x + spot.across * slant_) / plate + share(cellHash(row, 5, seed));
  const int column = int(std::floor(u));
  const float inColumn = u - float(column);
  const float start = 0.5f * (share(cellHash(row, column, 7, seed_)) - 0.5f);
  const float end = 1 + 0.5f * (share(cellHash(row, column + 1, 7, seed_)) - 0.5f);
  const int cell = inColumn < start ? column - 1 : inColumn > end ? column + 1 : column;
  seam = std::min(seam, std::min(std::fabs(inColumn - start), std::fabs(inColumn - end)) * plate);
  out.groove = 1 - smooth(seam_ * 0.3f, seam_, seam);
  if (!plain_) {  // one seam follows the outline
    const float edge = std::fabs(spot.depth - std::max(bevel_, 0.6f) * 1.5f);
    out.groove = std::max(out.groove, 0.6f * (1 - smooth(seam_ * 0.3f, seam_, edge)));
  }
  const uint32_t hash = cellHash(cell, row, seed + 9);
  out.tone = share(hash) - 0.5f - ((hash & 7) == 1 ? 0.55f : 0);
  out.vent = (hash & 15) == 3;
  return out;
}

float HullPart::topAt(const Spot& spot) const {
  const float aside = across_ ? spot.across : spot.at.y - outline_.box().low.y;
  const float height =
      top_ + tilt_ * (spot.at.x - (outline_.box().low.x + outline_.box().high.x) / 2) - droop_ * aside;
  if (dome_ > 0) {
    const float t = unitRange(spot.depth / dome_);
    return bottom_ + (height - bottom_) * std::sqrt(std::max(0.f, 1 - squared(1 - t)));
  }
  if (bevel_ <= 0 || spot.depth >= bevel_) return height;
  const float inside = bevel_ - spot.depth;
  return chamfer_ ? height - inside * 0.8f
                  : height - bevel_ + std::sqrt(std::max(0.f, squared(bevel_) - squared(inside)));
}

/// Machinery for trenches: blocks of two sizes.
float HullPart::blocks(const Spot& spot, float& shade) const {
  float height = 0, size = greeble_;
  for (int i = 0; i < 2; ++i, size *= 0.55f) {
    const uint32_t hash = cellHash(int(std::floor(spot.at.x / size / 1.4f)),
                                   int(std::floor((spot.across + 50) / size)), i, seed_);
    height += (share(hash) - 0.3f) * size * 0.55f;
    shade *= 0.75f + 0.5f * share(scramble(hash));
  }
  return height;
}

}  // namespace quennary
