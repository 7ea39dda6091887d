/*
 * Builds small scenes, draws them with the real renderer into a headless window of 100 x 100 and
 * checks the pixels read back. draw() stores them in picture, which at() and expectNear() look at,
 * so a change to the scene is seen by them only after another draw(). Touches are checked through
 * the stage's hit(), which asks the scene itself. Draw calls and quads are counted where batching
 * matters.
 */
#include "display/renderer.h"
#include "base/random.h"

#include <gtest/gtest.h>

#include "display/image.h"
#include "display/shape.h"
#include "display/snapshot.h"
#include "display/sorted_container.h"
#include "display/stage.h"

namespace quennary {
namespace {

/// A small stage over dark blue, looked at pixel by pixel.
class Drawing : public testing::Test {
 protected:
  static constexpr int kSide = 100;
  // Not black: its 64 of blue tell what lets the ground through, adds to it or hides it.
  static constexpr Rgb kGround = 0x000040;

  void draw() {
    renderer.begin(kSide, kSide, kGround);
    stage->draw(renderer);
    renderer.end();
    picture = renderer.read();
  }
  Rgb at(int x, int y) const {
    const uint8_t* const pixel = picture.at(x, y);
    return Rgb(pixel[0]) << 16 | Rgb(pixel[1]) << 8 | pixel[2];
  }
  void expectNear(int x, int y, Rgb wanted) {
    // Compares blue, green and red apart, each within 2, because blending in bytes rounds.
    for (int shift = 0; shift < 24; shift += 8)
      EXPECT_NEAR(int(at(x, y) >> shift & 255), int(wanted >> shift & 255), 2)
          << x << "," << y << " is " << std::hex << at(x, y) << ", wanted " << wanted;
  }
  template <class Kind>
  std::shared_ptr<Kind> add(std::shared_ptr<Kind> object, float x, float y) {
    object->moveTo(x, y);
    return stage->scene()->add(object);
  }
  static TexturePtr plain(int width, int height, Rgb color) {
    Picture made(width, height);
    // Alpha is treated apart since its shift would be 16 - 24 = -8, which is undefined.
    for (size_t i = 0; i < made.pixels.size(); i += 4)
      for (int part = 0; part < 4; ++part)
        made.pixels[i + size_t(part)] = part == 3 ? 255 : uint8_t(color >> (16 - 8 * part));
    return Texture::whole(std::move(made));
  }

  // Members are built in this order and destroyed in reverse, so the window is there before the
  // renderer and the stage, and outlives them.
  std::unique_ptr<Window> window = Window::open({.width = kSide, .height = kSide, .headless = true});
  Renderer renderer;
  std::shared_ptr<Stage> stage = make<Stage>(float(kSide), float(kSide));
  Picture picture;
};

TEST_F(Drawing, SortsACrowdByDepthAndPageAndStillMasks) {
  const auto hull = plain(10, 10, 0xFF0000), plate = plain(4, 4, 0x00FF00);
  const auto crowd = add(make<SortedContainer>(), 0, 0);
  for (int i = 0; i < 400; ++i) {
    // Each hull lies where the plate of the ship before it is.
    const auto ship = crowd->add(make<Container>());
    // Ships are 6 apart and hulls 10 wide, so each hull overlaps its neighbour's. In plain order
    // the next hull would cover the plate; it shows only if all plates are drawn above all hulls.
    ship->moveTo(float(i % 10 * 6), float(i / 10));
    ship->add(make<Image>(hull));
    ship->add(make<DepthContainer>(1))->add(make<Image>(plate))->x = 6;
  }
  add(make<Image>(plain(3, 3, 0xFFFFFF)), 6, 20);
  draw();
  // One call for the 400 hulls, one for the 400 plates and one for the white image: 801 quads.
  EXPECT_EQ(renderer.lastCounts().draws, 3u);
  EXPECT_EQ(renderer.lastCounts().quads, 801u);
  expectNear(7, 1, 0x00FF00);
  expectNear(11, 1, 0xFF0000);
  expectNear(7, 21, 0xFFFFFF);

  const auto masked = make<Image>(hull);
  masked->moveTo(80, 80);
  masked->setMask(Rect{0, 0, 5, 10});
  // In the middle of the crowd, so that ships drawn before and after the masked image are both
  // checked: row 1 belongs to the first ones, row 38 to the last.
  crowd->insert(masked, 200);
  draw();
  expectNear(82, 82, 0xFF0000);
  expectNear(87, 82, kGround);
  expectNear(7, 1, 0x00FF00);
  expectNear(7, 38, 0x00FF00);
}

TEST_F(Drawing, BatchingSavesCallsAndChangesNoPixel) {
  const TexturePtr pages[] = {plain(14, 14, 0xFF0000), plain(9, 20, 0x00FF00), plain(20, 6, 0x0000FF)};
  const auto plainOne = add(make<Container>(), 0, 0);
  const auto batched = add(make<BatchedContainer>(), 0, 0);
  for (Container* const holder : std::initializer_list<Container*>{plainOne.get(), batched.get()}) {
    // Begun anew with the same seed, so both holders get the same images at the same places.
    Random chance(3);
    for (int i = 0; i < 300; ++i) {
      const auto image = make<Image>(pages[chance.whole(0, 2)]);
      image->moveTo(float(chance.real(0, kSide)), float(chance.real(0, kSide)));
      image->alpha = 0.8f;
      // Other blends, a mask and a sorted container are mixed in, so that reordering by texture
      // has to respect them to leave the picture unchanged.
      if (i % 7 == 0) image->blend = Blend::screen;
      if (i == 20) image->setMask(Rect{0, 0, 5, 5});
      Container& parent = i == 40 ? *holder->add(make<SortedContainer>()) : *holder;
      parent.add(make<DepthContainer>(i % 3))->add(image);
    }
  }
  batched->visible = false;
  draw();
  const Picture wanted = picture;
  const size_t calls = renderer.lastCounts().draws;
  // Shows the batched twin in place of the plain one. The pictures must then be equal to the byte,
  // not just near.
  std::swap(plainOne->visible, batched->visible);
  draw();
  EXPECT_TRUE(picture.pixels == wanted.pixels);
  EXPECT_LT(renderer.lastCounts().draws, calls / 2);
}

TEST_F(Drawing, MixesAndShines) {
  const auto texture = plain(10, 10, 0x804020);
  const auto with = [&](float x, float y, Blend blend, float alpha, float brightness) {
    const auto image = add(make<Image>(texture), x, y);
    image->blend = blend, image->alpha = alpha, image->brightness = brightness;
    return image;
  };
  // Half of 0x804020 over half of the ground: the blue is 0x10 + 0x20 = 0x30.
  with(0, 0, Blend::normal, 0.5f, 1);
  with(10, 0, Blend::add, 1, 1);
  // Screen takes the product off the sum: blue is 32 + 64 - 32 * 64 / 255 = 88, or 0x58, where add
  // gives 0x60.
  with(20, 0, Blend::screen, 1, 1);
  // Nothing of the ground is left, but alpha still darkens the image: 0x402010.
  with(30, 0, Blend::none, 0.5f, 1);
  // Three times 0x80 is held at 0xFF, while the other parts still grow to 0xC0 and 0x60.
  with(40, 0, Blend::normal, 1, 3);
  // Brightness comes first and alpha after it: 0x80 becomes 0xC0, then 0x60.
  with(50, 0, Blend::normal, 0.5f, 1.5f);
  with(60, 0, Blend::add, 1, 1)->setColorMatrix(ColorMatrix::saturation(-1));
  with(70, 0, Blend::normal, 1, 1)->setColorMatrix(ColorMatrix::inverted());
  with(80, 0, Blend::normal, 1.1f, 1);  // as an ease that overshoots leaves it
  draw();
  expectNear(5, 5, 0x402030);
  expectNear(15, 5, 0x804060);
  expectNear(25, 5, 0x804058);
  expectNear(35, 5, 0x402010);
  expectNear(45, 5, 0xFFC060);
  expectNear(55, 5, 0x603038);
  expectNear(65, 5, 0x4F4F8F);  // its light turned grey, still added
  expectNear(75, 5, 0x7FBFDF);
  expectNear(85, 5, 0x804020);
}

TEST_F(Drawing, SubsampledArtLooksTheSameAndTakesLessMemory) {
  // A red hull with a white star and a dark seam on it, a shadow, and a light without alpha.
  Picture art(40, 40);
  const auto paint = [&](Rect area, std::array<uint8_t, 4> color) {
    for (int y = int(area.y); y < int(area.bottom()); ++y)
      for (int x = int(area.x); x < int(area.right()); ++x) std::ranges::copy(color, art.at(x, y));
  };
  paint({5, 5, 20, 20}, {220, 40, 30, 255});
  paint({10, 10, 2, 2}, {255, 255, 255, 255});
  paint({5, 20, 20, 1}, {30, 8, 6, 255});
  paint({5, 30, 10, 5}, {0, 0, 0, 128});
  // Colour with alpha 0 covers nothing and is purely added: 120 of blue on the ground's 64 gives
  // 184, the 0xB8 expected below.
  paint({30, 5, 5, 30}, {20, 90, 120, 0});
  const Rect all{0, 0, 40, 40};
  size_t bytes = 0;
  // Shows one page three ways, plain, small and tinted, and in grey, then clears the scene so that
  // the next call starts from the same state. It leaves the size of its page in bytes.
  const auto shown = [&](PageFormat format) {
    const auto page = TexturePage::reserve(40, 40, format);
    page->update(0, PageRows(art, format));
    const auto plain = add(make<Image>(std::make_shared<Texture>(page, all)), 0, 0);
    const auto tinted = add(make<Image>(std::make_shared<Texture>(page, all)), 50, 0);
    tinted->setScale(0.5f);
    tinted->tint = 0x80FF80;
    const auto grey = add(make<Image>(std::make_shared<Texture>(page, all)), 0, 50);
    grey->setColorMatrix(ColorMatrix::saturation(-1));
    draw();
    for (const auto& image : {plain, tinted, grey}) image->removeFromParent();
    bytes = page->bytes();
    return picture;
  };
  for (const bool mipmap : {false, true}) {
    const Picture wanted = shown({.mipmap = mipmap}), found = shown({.mipmap = mipmap, .subsampled = true});
    // The size is that of the subsampled page, as it was shown last: 2.5 bytes a pixel, or 3 with
    // mipmaps, where four full channels take 4 without them.
    EXPECT_EQ(bytes, 40u * 40 * (mipmap ? 6 : 5) / 2);
    double off = 0;
    for (size_t i = 0; i < wanted.pixels.size(); ++i)
      off += std::abs(int(wanted.pixels[i]) - int(found.pixels[i]));
    EXPECT_LT(off / double(wanted.pixels.size()), 0.5) << "of 255; only where two hues meet";
    // expectNear() reads picture, so this makes it look at the subsampled result.
    picture = found;
    expectNear(15, 15, 0xDC281E);
    expectNear(2, 2, kGround);
    expectNear(32, 15, 0x145AB8);
  }
}

TEST_F(Drawing, DecodesArtForTheFirstPictureThatIsSeen) {
  int decoded = 0;
  const auto page = TexturePage::reserve(10, 10);
  page->updateWhenDrawn(0, [&decoded] {
    ++decoded;
    Picture grey(10, 10);
    std::ranges::fill(grey.pixels, uint8_t(128));
    return grey;
  });
  add(make<Image>(std::make_shared<Texture>(page, Rect{0, 0, 10, 10})), 0, 0);
  renderer.decodesArt = false;
  // With decoding switched off the draw goes on without the art, and the function is kept for
  // later.
  draw();
  EXPECT_EQ(decoded, 0);
  renderer.decodesArt = true;
  draw();
  // A second draw must use what the first one decoded.
  draw();
  EXPECT_EQ(decoded, 1);
  // The grey is 128 in all parts, so it is added to the half of the ground that shows through: 128
  // + 32 = 0xA0 of blue.
  expectNear(5, 5, 0x8080A0);
}

TEST_F(Drawing, ShowsOnlyWhatLiesUnderTheMasks) {
  const auto outer = add(make<Container>(), 10, 10);
  const auto back = outer->add(make<Quad>(80.f, 80.f, 0xFF0000));
  const auto inner = outer->add(make<Quad>(80.f, 80.f, 0x00FF00));
  const auto disc = make<Shape>();
  disc->circle({40, 40}, 30);
  disc->alpha = 0;  // how a mask looks does not matter
  outer->setMask(disc);
  const auto diamond = make<Quad>(30.f, 30.f);
  diamond->centrePivot();
  diamond->moveTo(60, 40);
  diamond->rotation = 0.785398f;
  inner->setMask(diamond);
  const auto above = add(make<Quad>(10.f, 10.f, 0xFFFFFF), 0, 0);
  // On the stage the disc is centred at 50, 50 with radius 30, and the diamond at 70, 50 reaches
  // about 21 to each side. Thus 45 is left of the diamond but in the disc, 70 is in both, and 85
  // is in the diamond but beyond the disc's edge at 80. The white quad comes after the masked
  // group and must not be cut by its mask.
  draw();
  EXPECT_EQ(at(45, 50), 0xFF0000u);
  EXPECT_EQ(at(70, 50), 0x00FF00u);
  EXPECT_EQ(at(85, 50), kGround) << "inside the diamond, outside the disc";
  EXPECT_EQ(at(15, 15), kGround);
  EXPECT_EQ(at(5, 5), 0xFFFFFFu);
  EXPECT_EQ(stage->hit({70, 50}), inner.get());
  EXPECT_EQ(stage->hit({45, 50}), back.get());
  EXPECT_EQ(stage->hit({15, 15}), stage->scene().get()) << "touches end at the mask too";

  // An empty mask must hide its object, not count as no mask; the same goes for a rectangle
  // without width.
  disc->setScale(0);
  above->setMask(Rect{0, 0, 0, 10});
  draw();
  EXPECT_EQ(at(50, 50), kGround) << "a mask without size hides all";
  EXPECT_EQ(at(5, 5), kGround);
}

TEST_F(Drawing, MasksAreSmoothAndTellEachOtherApart) {
  // Ten at the same place are more than there are layers for; each shows another stripe of its quad.
  const auto disc = make<Shape>();
  disc->circle({50, 50}, 40);
  const auto all = add(make<Container>(), 0, 0);
  all->setMask(disc);
  for (int i = 0; i < 10; ++i) {
    const auto stripe = make<Shape>();
    stripe->rect({float(i) * 10, 0, 10, 100});
    // Each quad fills the whole stage in its own red, so if its mask failed it would paint over
    // the stripes before it.
    all->add(make<Quad>(100.f, 100.f, Rgb(i * 20 + 60) << 16))->setMask(stripe);
  }
  draw();
  // The first and last stripe are left out, as the disc reaches only from 10 to 90.
  for (int i = 1; i < 9; ++i) EXPECT_EQ(at(i * 10 + 5, 50), Rgb(i * 20 + 60) << 16) << i;
  int between = 0;
  for (int x = 0; x < 50; ++x) {
    // The quads have no blue and the ground has 64, so a value in between means a pixel that is
    // partly covered.
    const int blue = int(at(x, 20) & 255);
    between += blue > 4 && blue < 60;
  }
  EXPECT_GE(between, 1) << "the disc's edge covers parts of pixels";
}

TEST_F(Drawing, FadesGroupsWhole) {
  const auto window = add(make<Container>(), 10, 10);
  window->add(make<Quad>(40.f, 40.f, 0xFF0000));
  window->add(make<Quad>(20.f, 40.f, 0x00FF00));
  window->alpha = 0.5f;
  draw();
  // Each child fades by itself here, so the red shines through the green: half of 0x80 is left of
  // it.
  expectNear(20, 20, 0x408010);
  window->setFadesWhole(true);
  // Adding the window here takes it from the scene and puts it at 10, 60 on the stage. The outer
  // alpha now has to apply to its finished picture.
  const auto outer = add(make<Container>(), 0, 50);
  outer->add(window);
  outer->alpha = 0.5f;
  window->alpha = 1;
  const auto disc = make<Shape>();
  disc->circle({20, 20}, 18);
  window->setMask(disc);
  window->setColorMatrix(ColorMatrix::inverted());
  draw();
  expectNear(20, 80, 0x7F009F);  // half of the green one turned round, nothing of the red one below
  expectNear(40, 80, 0x007F9F);
  // In the window's corner, outside the disc: the inverted colours must not spread to where the
  // group is empty.
  expectNear(12, 62, kGround);
}

TEST_F(Drawing, StretchesRepeatsAndCutsImages) {
  // Ten wide: one red column at each side, green between, blue in the very middle.
  Picture made(11, 4);
  for (int x = 0; x < 11; ++x)
    for (int y = 0; y < 4; ++y) {
      made.at(x, y)[x == 0 || x == 10 ? 0 : x == 5 ? 2 : 1] = 255;
      made.at(x, y)[3] = 255;
    }
  const auto texture = Texture::whole(made);
  const auto grid = add(make<Image>(texture), 0, 0);
  // Only the blue column stretches. The five columns on each side keep their width, so at 50 wide
  // the blue runs from 5 to 45.
  grid->setGrid({5, 0, 1, 4});
  grid->setSize(50, 8);
  const auto whole = add(make<Image>(texture), 0, 10);
  // No width given means no division across: all 11 columns grow five times, and the red one
  // covers 0 to 5.
  whole->setGrid({0, 2, 0, 0});
  whole->setSize(55, 8);
  const auto cut = add(make<Image>(texture), 0, 20);
  cut->setGrid({5, 0, 1, 4});
  cut->setSize(50, 8);
  // The layout stays that of 50, so 29 is still in the blue middle, and nothing is drawn from 30
  // on.
  cut->crop(30, 8);
  const auto tiles = add(make<Image>(texture), 0, 30);
  tiles->setTiles();
  tiles->setSize(33, 8);
  // Tiles begin at 3, and the gap before them is filled by the last columns of another tile: 2
  // shows column 10, 3 shows column 0 and 8 shows column 5.
  tiles->setTileOffset(3, 0);
  const auto shadow = add(make<Image>(plain(10, 10, 0xFFFFFF)), 60, 30);
  shadow->setShadow(DisplayObject::Shadow{.distance = 10, .angle = 0, .color = 0xFF0000, .alpha = 0.5f});
  draw();
  EXPECT_EQ(at(0, 4), 0xFF0000u);
  EXPECT_EQ(at(2, 4), 0x00FF00u) << "edges keep their size";
  expectNear(25, 4, 0x0000FF);
  EXPECT_EQ(at(49, 4), 0xFF0000u);
  EXPECT_GT(at(2, 14), 0x800000u) << "that direction stretches as a whole";
  EXPECT_EQ(at(0, 24), 0xFF0000u);
  expectNear(29, 24, 0x0000FF);
  EXPECT_EQ(at(30, 24), kGround) << "cut off, not squeezed";
  EXPECT_EQ(at(2, 34), 0xFF0000u) << "the end of the tile before";
  EXPECT_EQ(at(3, 34), 0xFF0000u);
  EXPECT_EQ(at(8, 36), 0x0000FFu);
  EXPECT_EQ(at(33, 34), kGround);
  // The shadow lies 10 to the right, from 70 to 80, and mixes half red with half of the ground.
  expectNear(75, 35, 0x800020);
}

TEST_F(Drawing, LeavesNoGapWhereAnImageStretches) {
  const auto bar = add(make<Image>(plain(434, 4, 0xFFFFFF)), 0, 0);
  bar->setGrid({217, 0, 0, 0});  // all of the middle comes from a line without width
  for (int step = 0; step < 200; ++step) {
    const float size = 480 + float(step), scale = 1 + float(step % 17) / 40;
    bar->setSize(size, 4);
    bar->setScale(scale);
    // Puts the seam between the stretched middle and the right part at 20 to 21 on the stage, at
    // another fraction of a pixel for many steps. At size 480 and scale 1, x is -242.5 and the
    // seam is at 20.5. Both ends stay outside the 40 columns checked.
    bar->x = 20.5f - std::round((size - 217) * scale);
    draw();
    for (int x = 0; x < 40; ++x) ASSERT_EQ(at(x, 2), 0xFFFFFFu) << x << " of " << size << " by " << scale;
  }
}

TEST_F(Drawing, KeepsTheSizeAnImageWasGiven) {
  const auto image = make<Image>(plain(64, 64, 0));
  image->setTexture(plain(32, 16, 0));
  EXPECT_EQ(image->width(), 32) << "that of its texture";
  // Until now the size followed the texture. From here on a new texture has to fit the given size,
  // until refit() goes back to the texture's own.
  image->setSize(48, 48);
  image->setTexture(plain(64, 64, 0));
  EXPECT_EQ(image->width(), 48);
  EXPECT_EQ(image->height(), 48);
  image->refit();
  EXPECT_EQ(image->width(), 64);
  image->setGrid({10, 10, 10, 10});
  image->setSize(100, 20);
  image->setTexture(plain(32, 32, 0));
  EXPECT_EQ(image->width(), 100);
}

TEST_F(Drawing, GivesShapesSmoothEdgesAtEveryScale) {
  const auto shape = add(make<Shape>(), 10, 10);
  shape->fill(0xFFFFFF)
      .rect({0, 0, 20, 20}, Corners::cut(8, 0, 0, 0))
      .noFill()
      .outline(1)
      .circle({50, 10}, 10);
  for (const float scale : {0.5f, 1.f, 1.3f}) {
    shape->setScale(scale);
    draw();
    const auto seen = [&](float x, float y) {
      // The shape is white and the ground has no red, so the red part alone says how much of a
      // pixel is covered. Positions are in the shape's own units.
      return int(at(int(10 + x * scale), int(10 + y * scale)) >> 16);
    };
    EXPECT_EQ(seen(10, 10), 255);
    EXPECT_EQ(seen(1, 1), 0) << "the corner is cut";
    EXPECT_EQ(seen(50, 10), 0) << "the ring is empty";
    double sum = 0;
    int between = 0;
    for (int y = 0; y < kSide; ++y)
      for (int x = 0; x < 10 + int(30 * scale); ++x) {
        const int value = int(at(x, y) >> 16);
        sum += value / 255.0;
        between += value > 20 && value < 235;
      }
    // The square has 400 and the cut corner takes 8 * 8 / 2 = 32. At scale 0.5 that makes 368 / 4
    // = 92 pixels. The columns counted end before the ring begins.
    EXPECT_NEAR(sum, (400 - 32) * double(scale * scale), 3) << "it covers its area, half pixels included";
    EXPECT_GE(between, int(6 * scale)) << "along the slanted edge";
  }
  shape->setScale(1);
  // In the shape's units this is 3, 3, and the cut takes what lies within 8 of the corner along
  // both sides together.
  EXPECT_EQ(stage->hit({13, 13}), stage->scene().get()) << "touches fall beside the cut corner";
  EXPECT_EQ(stage->hit({25, 25}), shape.get());
  EXPECT_EQ(stage->hit({60, 20}), stage->scene().get()) << "and through the ring";
}

TEST_F(Drawing, TakesSnapshots) {
  const auto group = make<Container>();
  // A snapshot is taken in the group's own coordinates, so neither this distance nor the turn may
  // show in its size of 20 x 10.
  group->moveTo(500, 500);
  group->rotation = 1;
  group->add(make<Quad>(20.f, 10.f, 0xFF0000))->moveTo(-10, 5);
  const auto masked = group->add(make<Quad>(20.f, 10.f, 0x00FF00));
  masked->moveTo(-10, 5);
  const auto mask = make<Quad>(10.f, 40.f);
  // Turned a little, so that the mask is not an upright rectangle. It covers the left half of the
  // green quad and lets the red one show on the right.
  mask->rotation = 0.01f;
  masked->setMask(mask);
  const TexturePtr texture = snapshot(renderer, *group, 2);
  ASSERT_TRUE(texture);
  // The scale of 2 asks for finer pixels; the texture still measures what the group does.
  EXPECT_EQ(texture->width(), 20);
  EXPECT_EQ(texture->height(), 10);
  add(make<Image>(texture), 30, 30);
  draw();
  EXPECT_EQ(at(35, 35), 0x00FF00u);
  EXPECT_EQ(at(45, 35), 0xFF0000u) << "masks work there as well";
  // The picture starts at the left edge of what is drawn, -10 in the group, and not at the group's
  // origin, so it begins exactly at 30.
  EXPECT_EQ(at(25, 35), kGround);
  // A group that shows nothing has no size to draw and gives null.
  EXPECT_EQ(snapshot(renderer, *make<Container>(), 1), nullptr);
}

}  // namespace
}  // namespace quennary
