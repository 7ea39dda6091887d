/*
 * Paints the gallery's textures from numbers. Most are soft radial gradients that a PictureBrush
 * lays into a Picture, which then becomes a Texture; the ship is drawn as a Shape instead and
 * needs the renderer for a snapshot. Where chance plays a part the generator has a fixed seed, so
 * the same size gives the same picture again.
 */
#include "app/gallery/samples.h"

#include "base/random.h"
#include "display/picture_brush.h"
#include "display/shape.h"
#include "display/snapshot.h"

namespace quennary::samples {

using Mix = PictureBrush::Mix;

TexturePtr glow(int size, Rgb color) {
  Picture picture(size, size);
  const float half = float(size) / 2;
  // The alpha drops quickly at first and then slowly, which gives a small white core in a wide
  // halo. It reaches 0 at the rim, so the square of the texture doesn't show.
  PictureBrush(picture).radial({half, half}, half,
                               {{0, kWhite}, {0.15f, color, 0.9f}, {0.4f, color, 0.3f}, {1, color, 0}});
  return Texture::whole(std::move(picture));
}

TexturePtr smoke(int size) {
  Picture picture(size, size);
  PictureBrush brush(picture);
  Random random(5);
  const float half = float(size) / 2;
  for (int lobe = 0; lobe < 9; ++lobe) {
    // Turning by 2.4 radians and moving out with the square root spreads the lobes evenly. The
    // last is 0.38 of the half size away and at most 0.6 wide in radius, which is 0.98 together,
    // so no lobe is cut at the edge.
    const float angle = float(lobe) * 2.4f, away = half * 0.4f * std::sqrt(float(lobe) / 9);
    const float grey = float(random.real(0.5, 0.8)) * 255, radius = half * float(random.real(0.4, 0.6));
    // Red and green are the same grey and blue is a tenth stronger, which makes the smoke slightly
    // cold: 200 gives a blue of about 220.
    const Rgb color = Rgb(grey) << 16 | Rgb(grey) << 8 | Rgb(std::min(255.f, grey * 1.1f));
    brush.radial({half + std::cos(angle) * away, half + std::sin(angle) * away}, radius,
                 {{0, color, 0.45f}, {0.5f, color, 0.3f}, {1, color, 0}});
  }
  return Texture::whole(std::move(picture));
}

TexturePtr ship(Renderer& renderer, Rgb trim) {
  // Painted from back to front: wings, trim, hull, cockpit, engines. The outlines mirror each
  // other about y = 20, so a change on one side needs its twin on the other.
  const auto drawn = make<Shape>();
  const Tone light{0xCFC2AC}, steel{0x8A7F75}, dark{0x3A3835};
  drawn->fillDown(steel, dark).polygon({{8, 6}, {40, 0}, {62, 14}, {62, 26}, {40, 40}, {8, 34}, {22, 20}});
  drawn->fill(trim)
      .polygon({{16, 5}, {40, 0}, {48, 5}, {20, 11}})
      .polygon({{16, 35}, {40, 40}, {48, 35}, {20, 29}});
  drawn->fillDown(light, steel).polygon({{14, 14}, {58, 10}, {92, 18}, {92, 22}, {58, 30}, {14, 26}});
  drawn->fillDown({0x5CC8FF}, {0x13202F}).polygon({{56, 15}, {72, 18}, {72, 22}, {56, 25}, {52, 20}});
  drawn->fill(0xFFD9A0).rect({8, 15, 7, 4}).rect({8, 21, 7, 4});
  return snapshot(renderer, *drawn, 2);
}

TexturePtr stars(int size) {
  Picture picture(size, size);
  PictureBrush brush(picture);
  brush.linear({}, {0, 1}, {{0, 0x0A1120}});
  Random random(3);
  // Clouds and large stars keep clear of the edges, or they would be cut there.
  const auto inside = [&](double margin) { return float(random.real(margin, 1 - margin) * size); };
  const float whole = float(size);
  // Clouds stay 0.35 of the size away from the edges and reach 0.33, so they end just before them.
  for (const Rgb cloud : {0x1C4E8A, 0x2E7C96, 0x8A4A8E, 0x1C4E8A})
    brush.radial({inside(0.35), inside(0.35)}, whole * 0.33f,
                 {{0, cloud, 0.35f}, {0.5f, cloud, 0.14f}, {1, cloud, 0}}, Mix::add);
  // These stars are single pixels, so they may lie on an edge without breaking the seam. A size of
  // 256 gets 262 of them.
  for (int i = 0; i < size * size / 250; ++i) {
    uint8_t* const pixel = picture.at(random.whole(0, size - 1), random.whole(0, size - 1));
    // The product of two random numbers is mostly small, so there are many faint stars and few
    // bright ones.
    const double bright = random.real() * random.real();
    for (int part = 0; part < 3; ++part)
      pixel[part] = uint8_t(std::min(255.0, pixel[part] + 230 * bright * random.real(0.8, 1.1)));
  }
  // The margin of 0.03 has to be larger than the greatest radius of 3.5: at 256 it is 7.7, but
  // below a size of about 117 a star could be cut.
  for (int i = 0; i < size / 20; ++i)
    brush.radial({inside(0.03), inside(0.03)}, float(random.real(1.5, 3.5)),
                 {{0, kWhite}, {0.4f, 0xB0D8FF, 0.5f}, {1, 0x5CC8FF, 0}}, Mix::add);
  return Texture::whole(std::move(picture));
}

FrameClip::Frames explosion(int size) {
  constexpr int kFrames = 16, kLobes = 11;
  FrameClip::Frames frames;
  const float half = float(size) / 2;
  for (int frame = 0; frame < kFrames; ++frame) {
    Picture picture(size, size);
    PictureBrush brush(picture);
    // Starts over with the same seed in each frame, so a lobe keeps its direction, distance and
    // size and only time moves it. The number and order of the draws must therefore not depend on
    // the frame.
    Random random(12);
    // Time runs from 0 to exactly 1. The spread is fast at first and slow at the end: frame 5 has
    // a time of 0.33 and a spread of 0.56 already.
    const float time = float(frame) / (kFrames - 1), spread = 1 - (1 - time) * (1 - time);
    for (int lobe = 0; lobe < kLobes; ++lobe) {
      const float angle = float(lobe) * 2.39996f + float(random.real()), far = float(random.real(0.15, 0.55));
      const float radius = half * (0.12f + float(random.real(0.2, 0.36)) * spread);
      const Point place{half + std::cos(angle) * far * spread * half,
                        half + std::sin(angle) * far * spread * half};
      // Each cools from white over orange to smoke, some sooner than others.
      const float heat = std::clamp(1.25f - time * float(random.real(1.1, 1.8)), 0.f, 1.f),
                  left = 1 - time * time;
      const Rgb outer = heat > 0.6f ? 0xFFB040 : heat > 0.25f ? 0xD8501C : 0x4A3A38;
      const Rgb inner = heat > 0.5f ? 0xFFF4D8 : heat > 0.2f ? 0xFF9A38 : 0x5A4A48;
      brush.radial(place, radius, {{0, inner, 0.9f * left}, {0.55f, outer, 0.6f * left}, {1, outer, 0}});
    }
    // Grows from 0.25 to 0.95 of the half size. With the 0.03 added at its outer side it ends at
    // 0.98, still inside the picture.
    const float ring = 0.25f + 0.7f * spread;
    brush.radial(
        {half, half}, half,
        {{ring - 0.12f, 0xFFC080, 0}, {ring, 0xFFE0B0, 0.5f * (1 - time)}, {ring + 0.03f, 0xFFC080, 0}},
        Mix::add);
    frames.push_back(Texture::whole(std::move(picture)));
  }
  return frames;
}

}  // namespace quennary::samples
