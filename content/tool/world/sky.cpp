/*
 * Makes skies and single clouds from layered noise. The Sky constructor works out the Gas of every
 * pixel, closes the seams if the picture tiles, and then measures the thresholds that densityOf,
 * dustOf and colourAt read. For a sky, paint fills light_ from the gas, addStars adds to it and
 * picture converts it. paint overwrites light_, so the stars must come after it. drawCloud needs
 * only the gas and shapes its own outline and alpha from it.
 */
#include "content/tool/world/sky.h"

#include <algorithm>
#include <array>

#include "content/tool/colour.h"
#include "content/tool/noise.h"
#include "content/tool/thread_pool.h"

namespace quennary {
namespace {

/// What noise says about a point of the sky. The thresholds that make clouds of it come from the picture's
/// own distribution, so that every seed fills the sky alike.
struct Gas {
  float density, thread, large, dust, hue, fine;
};

Gas mixed(const Gas& a, const Gas& b, float k) {
  return {mix(a.density, b.density, k), mix(a.thread, b.thread, k), mix(a.large, b.large, k),
          mix(a.dust, b.dust, k),       mix(a.hue, b.hue, k),       mix(a.fine, b.fine, k)};
}

/// What bends the gas, and its large shapes.
struct Flow {
  Vec3 once, twice;
  float large, hue;
};

Flow mixed(const Flow& a, const Flow& b, float k) {
  return {mix(a.once, b.once, k), mix(a.twice, b.twice, k), mix(a.large, b.large, k), mix(a.hue, b.hue, k)};
}

// The seed picks the noise fields by small offsets, here and in gasAt.
Flow flowAt(Vec3 p, uint32_t seed) {
  // Noise bent by noise, twice: it flows instead of boiling.
  const Vec3 once{cloudy(p, 5, seed), cloudy(p + Vec3{5.2f, 1.3f, 0}, 5, seed + 1), 0};
  const Vec3 twice{cloudy(p + once * 1.4f + Vec3{1.7f, 9.2f, 0}, 5, seed + 2),
                   cloudy(p + once * 1.4f + Vec3{8.3f, 2.8f, 0}, 5, seed + 3), 0};
  return {once, twice, cloudy(p * 0.55f, 3, seed + 8), cloudy(p * 0.7f + once * 0.4f, 3, seed + 12)};
}

Gas gasAt(Vec3 p, const Flow& flow, uint32_t seed) {
  Gas gas;
  gas.large = flow.large;
  gas.hue = flow.hue;
  gas.density = cloudy(p + flow.twice * 1.7f, 7, seed + 4, 0.52f) * 1.15f + gas.large * 0.7f;
  gas.thread = ridged(p * 1.5f + flow.twice * 1.1f, 6, seed + 6, 0.55f);
  gas.dust = cloudy(p * 1.25f + flow.once * 1.9f + Vec3{0, 0, 4}, 7, seed + 10, 0.55f);
  // Wisps that follow the flow; without them the sky looks like oil when one sees it at its own size.
  gas.fine = ridged(p * 6 + flow.twice * 3.2f, 4, seed + 14, 0.62f) - 0.45f;
  return gas;
}

class Sky {
 public:
  // gas_ is filled by a member function that reads the size, seed, scale and light_.size(), so it
  // must stay declared after all of those.
  Sky(const RecipeLine& line, int width, int height)
      : width_(width),
        height_(height),
        seed_(uint32_t(line.whole("seed", 1))),
        ground_(colourOf(line.rgb("ground", 0x0A1120))),
        strength_(line.number("strength", 1)),
        dust_(line.number("dust", 1)),
        scale_(line.number("scale", 2.3f)),
        tiles_(line.has("tiles")),
        light_(size_t(width) * height),
        gas_(gasFrom(0, 0)) {
    const std::array<uint32_t, 3> usual = {0x1C4E8A, 0x2E7C96, 0x8A4A8E};
    const std::array<const char*, 3> names = {"a", "b", "c"};
    for (size_t i = 0; i < 3; ++i) colours_[i] = colourOf(line.rgb(names[i], usual[i]));
    // Must come before the thresholds, which have to describe the gas that is finally shown.
    if (tiles_) closeSeams();
    density_ = spread(&Gas::density, 0.12f, 0.985f);
    dustiness_ = spread(&Gas::dust, 0.55f, 0.97f);
    hue_ = spread(&Gas::hue, 0.06f, 0.94f);
  }

  void paint() {
    SeededRandom chance(seed_ * 91 + 3);
    std::array<std::pair<Vec2, float>, 3> cores;  // three soft glows
    for (auto& core : cores) {
      const float x = chance.next(0.1f, 0.9f), y = chance.next(0.1f, 0.9f);
      core = {{x, y}, 0.10f + 0.14f * chance.next()};
    }
    inParallel(height_, [&](int y) {
      for (int x = 0; x < width_; ++x) {
        const Gas& gas = gas_[at(x, y)];
        const float density = densityOf(gas), dust = dustOf(gas);
        Vec3 c = ground_ * (1.5f + 0.9f * smooth(-0.6f, 0.6f, gas.large)) +
                 colourAt(gas) * ((0.020f + density * density * 0.46f) * strength_);
        // A tiling sky leaves the glows out, since they would break off at its border.
        for (size_t i = 0; i < cores.size() && !tiles_; ++i) {
          const Vec2 off = (Vec2{float(x) / float(width_), float(y) / float(height_)} - cores[i].first) *
                           (1 / cores[i].second);
          c += colours_[2 - i] * (std::exp(-dot(off, off) * 2.2f) * (0.015f + 0.13f * density) * strength_);
        }
        // Dust darkens by up to 0.74 at a strength of 1, and mostly where there is gas to hide.
        c = c * (1 - 0.74f * dust * smooth(0, 0.3f, density + 0.1f));
        // The sky never gets as bright as a ship.
        constexpr float kLimit = 0.095f;
        // Half the strongest channel counts as well, so a deep pure colour is held back even if
        // its brightness is low. Above the limit 35% of the excess remains: 0.295 becomes 0.165.
        // One factor for all channels keeps the hue.
        const float bright = std::max(brightness(c), 0.5f * std::max({c.x, c.y, c.z}));
        if (bright > kLimit) c = c * ((kLimit + (bright - kLimit) * 0.35f) / bright);
        // Threads and wisps come after the limit, so they are not flattened in the bright parts.
        light_[at(x, y)] = c * (0.84f + 0.42f * gas.thread + 0.75f * gas.fine * smooth(0, 0.45f, density));
      }
    });
  }

  /// Most stars are smaller than a pixel, few are large; they gather where the gas is.
  void addStars(float amount) {
    static const std::array<Vec3, 5> kTemperatures = {
        colourOf(0x9BB8FF), colourOf(0xCFDCFF), colourOf(0xFFF6EC), colourOf(0xFFE0B8), colourOf(0xFFB98A)};
    SeededRandom chance(seed_ * 17 + 5);
    // These are candidates, not stars: 1024 by 1024 pixels give 4823, and the test below drops
    // part of them.
    const int count = int(double(width_) * height_ / 1000 * 4.6 * amount);
    for (int i = 0; i < count; ++i) {
      const float x = chance.next() * float(width_), y = chance.next() * float(height_);
      // The product can round up to the full width or height, so the index is held inside.
      const Gas& gas = gas_[at(std::min(width_ - 1, int(x)), std::min(height_ - 1, int(y)))];
      const float crowd = densityOf(gas) * (1 - dustOf(gas));
      // Empty sky keeps about 35 of 100, and from a crowd of 0.6 on every candidate stays.
      if (chance.next() > 0.35f + 1.1f * crowd) continue;
      // A power law: a draw of 0.5 gives 0.64, while rare draws near 0 give large stars. The 1e-4
      // stops the size at about 301.
      const float size = std::pow(chance.next() + 1e-4f, -0.62f) - 0.9f;
      const Vec3 colour = kTemperatures[size_t(chance.next() * 4.99f)];
      const float strength = std::min(1.8f, 0.055f * size + 0.02f);
      star(x, y, 0.50f + 0.18f * std::min(3.f, size * 0.10f), colour * (strength * 1.5f));
      // Only about one draw in 180 is this large; those stars get two wide, faint halos.
      if (size < 24) continue;
      star(x, y, 2.6f, colour * 0.10f);
      star(x, y, 8, colour * 0.022f);
    }
  }

  Picture picture() const {
    Picture out(width_, height_);
    for (size_t i = 0; i < light_.size(); ++i) out.pixels()[i] = toPixel(exposed(light_[i] * 0.9f), 1);
    return out;
  }

  // The wisps shift the density before the threshold, so they fray the outline of a cloud, and the
  // threads then vary its inside.
  float densityOf(const Gas& gas) const {
    return smooth(density_.x, density_.y, gas.density + 0.16f * gas.fine) * (0.55f + 0.75f * gas.thread);
  }
  float dustOf(const Gas& gas) const { return smooth(dustiness_.x, dustiness_.y, gas.dust) * dust_; }
  Vec3 colourAt(const Gas& gas) const {
    // Runs from 0 to 2 over the three colours: 0.5 lies halfway between the first two, 1 is the
    // second, 1.5 halfway to the third.
    const float hue = unitRange((gas.hue - hue_.x) / (hue_.y - hue_.x)) * 2;
    return hue < 1 ? mix(colours_[0], colours_[1], hue) : mix(colours_[1], colours_[2], hue - 1);
  }
  const Gas& gasOf(int x, int y) const { return gas_[at(x, y)]; }

 private:
  size_t at(int x, int y) const { return size_t(y) * width_ + x; }

  /// The gas of a picture whose corner lies there, in pixels. Its flow changes so slowly that every fourth
  /// pixel is enough.
  std::vector<Gas> gasFrom(int left, int top) const {
    constexpr int kStep = 4;
    const auto placeOf = [&](int x, int y) {
      // The width always spans scale_ units of noise, so a larger picture shows the same sky in
      // more detail.
      const float unit = scale_ / float(width_);
      return Vec3{float(left + x) * unit, float(top + y) * unit, float(seed_) * 1.37f};
    };
    // Two extra nodes, because the last pixel still needs one beyond it: a width of 10 gives nodes
    // at 0, 4, 8 and 12, and pixel 9 lies between the last two.
    const int across = width_ / kStep + 2, down = height_ / kStep + 2;
    std::vector<Flow> flows(size_t(across) * down);
    inParallel(down, [&](int y) {
      for (int x = 0; x < across; ++x)
        flows[size_t(y) * across + x] = flowAt(placeOf(x * kStep, y * kStep), seed_);
    });
    std::vector<Gas> gas(light_.size());
    inParallel(height_, [&](int y) {
      for (int x = 0; x < width_; ++x) {
        const Flow* const near = &flows[size_t(y / kStep) * across + x / kStep];
        const float u = float(x % kStep) / kStep, v = float(y % kStep) / kStep;
        // Blends the four nodes around the pixel. Only the flow is interpolated; gasAt runs at
        // each pixel, which keeps the fine detail sharp.
        const Flow flow = mixed(mixed(near[0], near[1], u), mixed(near[across], near[across + 1], u), v);
        gas[at(x, y)] = gasAt(placeOf(x, y), flow, seed_);
      }
    });
    return gas;
  }

  /// Mixes four copies, each of which fades out towards the border where its neighbour comes in.
  void closeSeams() {
    const std::vector<Gas> left = gasFrom(-width_, 0), above = gasFrom(0, -height_),
                           corner = gasFrom(-width_, -height_);
    for (int y = 0; y < height_; ++y)
      for (int x = 0; x < width_; ++x) {
        // At the left border the picture is its own; towards the right it becomes the copy from
        // one width before. The last column is thus almost the noise of column -1, which fits
        // column 0 when the tile repeats. The same holds from top to bottom.
        const float u = smooth(0, 1, float(x) / float(width_)), v = smooth(0, 1, float(y) / float(height_));
        const size_t i = at(x, y);
        gas_[i] = mixed(mixed(gas_[i], left[i], u), mixed(above[i], corner[i], u), v);
      }
  }

  /// The values below which these shares of the picture lie.
  Vec2 spread(float Gas::*field, float low, float high) const {
    std::vector<float> values;
    // Every 97th value is enough for a share of the whole. The picture must have at least one
    // pixel, or there is no value to pick.
    for (size_t i = 0; i < gas_.size(); i += 97) values.push_back(gas_[i].*field);
    const auto value = [&](float part) {
      const auto place = values.begin() + ptrdiff_t(part * float(values.size() - 1));
      // This only partly sorts the list. The second call reorders the same values again, which
      // does not change its answer.
      std::nth_element(values.begin(), place, values.end());
      return *place;
    };
    const float first = value(low);
    return {first, value(high)};
  }

  void star(float x, float y, float size, Vec3 colour) {
    // At four sizes from the centre the bell has fallen to exp(-8), about 0.0003, so the cut is
    // not seen.
    const int reach = int(size * 4) + 1;
    for (int v = int(y) - reach; v <= int(y) + reach; ++v)
      for (int u = int(x) - reach; u <= int(x) + reach; ++u) {
        if (!tiles_ && (u < 0 || v < 0 || u >= width_ || v >= height_)) continue;
        const float dx = float(u) + 0.5f - x, dy = float(v) + 0.5f - y;
        // In a tiling sky a star at the border goes on at the opposite side. Adding one width is
        // enough as long as `reach` does not exceed the picture, and the widest halo reaches 33
        // pixels.
        light_[at((u + width_) % width_, (v + height_) % height_)] +=
            colour * std::exp(-(dx * dx + dy * dy) / (2 * size * size));
      }
  }

  int width_, height_;
  uint32_t seed_;
  Vec3 ground_;
  std::array<Vec3, 3> colours_;
  float strength_, dust_, scale_;
  bool tiles_;
  std::vector<Vec3> light_;
  std::vector<Gas> gas_;
  Vec2 density_, dustiness_, hue_;
};

}  // namespace

Picture drawSky(const RecipeLine& line, int width, int height) {
  // A height of 0 asks for a square.
  Sky sky(line, width, height ? height : width);
  sky.paint();
  sky.addStars(line.number("stars", 1));
  return sky.picture();
}

Picture drawCloud(const RecipeLine& line, int width, int height) {
  // paint is not called: only the gas, its thresholds and the colours are used.
  const Sky sky(line, width, height);
  const float strength = line.number("strength", 1), cover = line.number("cover", 0.3f);
  Picture picture(width, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const Gas& gas = sky.gasOf(x, y);
      const Vec2 off{(float(x) + 0.5f) * 2 / float(width) - 1, (float(y) + 0.5f) * 2 / float(height) - 1};
      // The outline follows the gas too: no cloud is a disc.
      const float edge = smooth(1.0f, 0.15f, length(off) - 0.35f * gas.density);
      const float density = sky.densityOf(gas) * edge;
      const Vec3 light = sky.colourAt(gas) * (std::pow(density, 1.5f) * 0.20f * strength);
      // Light and cover are separate: the colour grows with density to the power 1.5, the alpha in
      // proportion to it, scaled by `cover`.
      const float alpha = cover * density * smooth(1.f, 0.8f, std::max(std::fabs(off.x), std::fabs(off.y)));
      const Pixel shine = toPixel(exposed(light), 1);
      const float fade = smooth(1.f, 0.8f, std::max(std::fabs(off.x), std::fabs(off.y)));
      // The alpha already contains this fade, so only the colours are multiplied; both reach 0 at
      // the border of the picture.
      picture.at(x, y) = {shine.r * fade, shine.g * fade, shine.b * fade, alpha};
    }
  return picture;
}

}  // namespace quennary
