/*
 * Draws a stone breaking apart: a dust cloud, tumbling chunks over it and a flash on top. Rocks
 * and chunks are settled once, before the frames, and only read afterwards. So each frame follows
 * from its time t alone, and frames can be drawn at the same time.
 */
#include "content/tool/noise.h"
#include "content/tool/world/drawings.h"
#include "content/tool/world/paint.h"
#include "content/tool/world/rock.h"

namespace quennary {
namespace {

// Speed and size are shares of the picture's side, turn and spin are angles, and shape picks one
// of the three rocks.
struct Chunk {
  Vec2 towards;
  float speed, size, turn, spin;
  int shape;
};

/// Dust that the rock leaves, thinner as it spreads.
Picture dustCloud(int size, float t, Vec3 colour, uint32_t seed) {
  const float grown = 0.25f + 0.70f * std::sqrt(t), fade = smooth(0, 0.08f, t) * (1 - t);
  return painted(size, size, [&](Vec2 place) {
    const Vec2 p = place * (2 / float(size)) * (1 / grown);
    // Length 1 is the cloud's rim, which widens with grown from 0.25 to 0.95 of half the side.
    const float out = length(p);
    if (out > 1) return Pixel{};
    const Vec3 q{p.x * 1.6f, p.y * 1.6f, t * 0.7f + float(seed)};
    const Vec3 bend{cloudy(q, 3, seed), cloudy(q + Vec3{4, 1, 0}, 3, seed), 0};
    const float gas = 0.5f + cloudy(q * 1.5f + bend, 5, seed + 3),
                lit = 0.45f + 0.4f * gas - 0.22f * (p.x + p.y);
    const float alpha =
        smooth(0.15f, 0.75f, gas + 0.45f - out * 0.75f) * smooth(1.f, 0.8f, out) * fade * 1.1f;
    return Pixel{colour.x * lit, colour.y * lit, colour.z * lit, 1} * std::min(0.9f, alpha);
  });
}

}  // namespace

void drawBurstLine(const RecipeLine& line, Sheet& sheet) {
  const int size = line.whole("size", 180), count = line.whole("frames", 15);
  RockStyle style = rockStyle(line);
  const Vec3 dust = shownColour(line.rgb("dust", 0x9A8878)), heart = shownColour(line.rgb("light", 0xFFC88A));
  std::vector<Rock> rocks;
  for (int i = 0; i < 3; ++i) {
    rocks.emplace_back(style);
    // The rocks get the seeds s, s + 7 and s + 14; s + 21 is left for the chunks and the dust.
    style.seed += 7;
  }
  SeededRandom chance(style.seed);
  std::vector<Chunk> chunks;
  constexpr int kChunks = 44;
  for (int i = 0; i < kChunks; ++i) {
    const float small = chance.next();
    // A golden angle apart, so that they fly to all sides.
    chunks.push_back({direction(float(i) * 2.39996f + 0.5f * chance.next()),
                      0.10f + 0.90f * std::sqrt(chance.next()) * (0.80f + 0.20f * small),
                      mix(0.072f, 0.014f, std::sqrt(small)), chance.next() * 6, chance.next(-4, 4), i % 3});
  }
  sheet.frames(line, count, [&](int frame) {
    const float t = (float(frame) + 0.4f) / float(count), flown = 1 - squared(1 - t);
    Picture picture = dustCloud(size, t, dust, style.seed);
    for (const Chunk& chunk : chunks) {
      const float radius = std::max(1.5f, float(size) * chunk.size * (1 - 0.35f * t));
      const int side = int(radius * 2.9f) + 4;
      // Speed is at most 1, so a chunk's centre flies no further than 0.49 of the side and stays
      // in the picture: about 88 of 90 at size 180.
      const Vec2 place = chunk.towards * (float(size) * chunk.speed * (0.10f + 0.39f * flown));
      // Fast chunks fade first: speed 1 is gone at t = 0.8, speed 0.1 only at 0.98.
      picture.draw(rocks[size_t(chunk.shape)].draw(chunk.turn + chunk.spin * t, side, radius, 2),
                   int(float(size) / 2 + place.x) - side / 2, int(float(size) / 2 + place.y) - side / 2,
                   smooth(1.f, 0.72f, t + 0.2f * chunk.speed));
    }
    // Reaches 0 near t = 0.385, so of 15 frames the first six get light and the others skip the
    // loop.
    const float flash = squared(unitRange(1 - t * 2.6f));
    for (int y = 0; y < size && flash > 0; ++y)
      for (int x = 0; x < size; ++x) {
        const float out =
            length(Vec2{float(x) + 0.5f, float(y) + 0.5f} - Vec2{float(size) / 2, float(size) / 2}) /
            float(size);
        picture.shine(x, y, burning(heart, std::exp(-out * out * 40) * flash * 1.1f));
      }
    return picture;
  });
}

}  // namespace quennary
