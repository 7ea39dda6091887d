// How quickly the display tree draws: `bench-sprites N SIZE FRAMES [DUMP.png]` moves and turns N sprites of
// SIZE pixels and prints milliseconds for each frame. SCENE=mix tints all of them, adds a tenth to what lies
// below, nests them three deep and puts them behind 16 masks. Run it beside a reference in one go: only
// ratios mean anything on shared machines.
#include <sys/resource.h>
#include <time.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "display/image.h"
#include "display/stage.h"
#include "platform/window.h"

using namespace quennary;

namespace {

// The first kWarmUp frames are drawn but not timed.
constexpr int kWidth = 1024, kHeight = 700, kWarmUp = 5;

double milliseconds(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

// A page of 16 by 16 cells, each 64 pixels wide, with a colour of its own and a pattern of
// changing alpha.
Picture atlas() {
  Picture picture(1024, 1024);
  for (int y = 0; y < 1024; ++y)
    for (int x = 0; x < 1024; ++x) {
      // Pixel (70, 130) lies in cell 2 * 16 + 1 = 33 at u = 6, v = 2, and gets alpha 40 + 4 * 3 =
      // 52. Alpha runs from 40 to 229, so every pixel has to be blended.
      const int cell = y / 64 * 16 + x / 64, u = x % 64, v = y % 64, alpha = 40 + ((u ^ v) & 63) * 3;
      uint8_t* pixel = picture.at(x, y);
      // Colours are multiplied by alpha beforehand. For cell 33 the product 1221 wraps to 197 in a
      // byte, and 197 * 52 / 255 gives 40.
      pixel[0] = uint8_t(uint8_t(cell * 37) * alpha / 255);
      pixel[1] = uint8_t(u * 4 * alpha / 255);
      pixel[2] = uint8_t(v * 4 * alpha / 255);
      pixel[3] = uint8_t(alpha);
    }
  return picture;
}

// Change for each frame: pixels along both axes, and radians.
struct Mover {
  float vx, vy, turn;
};

// Adds or takes away the size once, which is enough because a step is far smaller than the range:
// -1 becomes 1023 in a width of 1024.
float wrapped(float value, float size) {
  return value < 0 ? value + size : value >= size ? value - size : value;
}

}  // namespace

int main(int count, char** words) {
  const int sprites = count > 1 ? std::atoi(words[1]) : 1000, size = count > 2 ? std::atoi(words[2]) : 64;
  const int frames = count > 3 ? std::atoi(words[3]) : 100;
  const bool mixed = std::getenv("SCENE") && !std::strcmp(std::getenv("SCENE"), "mix");

  const auto window = Window::open({.title = "bench", .width = kWidth, .height = kHeight, .headless = true});
  Renderer renderer;
  const auto stage = make<Stage>(float(kWidth), float(kHeight));
  const auto page = TexturePage::create(atlas());
  std::vector<TexturePtr> cells;
  for (int cell = 0; cell < 256; ++cell) {
    // Cuts the sprite from the middle of its cell: size 48 leaves 8 pixels on each side, so cell
    // 17 starts at 72, 72. Up to 64 the rectangle stays within the cell.
    const float inset = float(64 - size) / 2;
    cells.push_back(std::make_shared<Texture>(
        page, Rect{float(cell % 16 * 64) + inset, float(cell / 16 * 64) + inset, float(size), float(size)}));
  }

  // A fixed seed gives each run the same scene, as long as the calls of `chance` keep their order.
  uint32_t seed = 12345;
  const auto chance = [&] {
    seed = seed * 1664525u + 1013904223u;
    // The upper 24 bits fit into a float exactly, so the result stays below 1 and `chance() * 256`
    // is a valid cell.
    return float(seed >> 8) / float(1 << 24);
  };
  std::vector<std::shared_ptr<Container>> groups;
  for (int i = 0; i < (mixed ? 16 : 1); ++i) {
    auto group = stage->scene()->add(make<Container>());
    if (mixed) {
      // The masks are shifted by 8 pixels against each other, so no two groups share one: group 5
      // starts at 8, 8.
      group->setMask(Rect{float(i % 4) * 8, float(i / 4) * 8, kWidth - 32, kHeight - 32});
      // From here `group` is the innermost of three containers, while the mask stays on the
      // outermost.
      group = group->add(make<Container>())->add(make<Container>());
    }
    groups.push_back(group);
  }
  std::vector<std::shared_ptr<Image>> images;
  std::vector<Mover> movers;
  for (int i = 0; i < sprites; ++i) {
    const float x = chance() * kWidth, y = chance() * kHeight, angle = chance() * 6.2831853f;
    // Up to two pixels and three degrees a frame, either way.
    movers.push_back({chance() * 4 - 2, chance() * 4 - 2, (chance() * 6 - 3) * 0.0174533f});
    const auto image = make<Image>(cells[size_t(chance() * 256)]);
    image->moveTo(x, y);
    image->rotation = angle;
    image->centrePivot();
    if (mixed) {
      // The top bit of each channel is set, so no tint is darker than half.
      image->tint = 0x808080 | (seed & 0x7F7F7F);
      if (i % 10 == 0) image->blend = Blend::add;
    }
    // Neighbours in the list share a group: of 1000 sprites in 16 groups, 0 to 62 go into the
    // first and 63 starts the second.
    groups[size_t(i) * groups.size() / size_t(sprites)]->add(image);
    images.push_back(image);
  }

  double wall = 0, cpu = 0, main = 0;
  for (int frame = -kWarmUp; frame < frames; ++frame) {
    if (frame == 0) {
      // Completes the warm-up's work before the clocks start. The call after the loop does the
      // same for the measured frames, so that their work is counted.
      renderer.finish();
      wall = milliseconds(CLOCK_MONOTONIC);
      cpu = milliseconds(CLOCK_PROCESS_CPUTIME_ID);
      // Three views of the same frames: time passed, processor time of all threads, and that of
      // this thread alone.
      main = milliseconds(CLOCK_THREAD_CPUTIME_ID);
    }
    for (size_t i = 0; i < images.size(); ++i) {
      Image& image = *images[i];
      image.x = wrapped(image.x + movers[i].vx, kWidth);
      image.y = wrapped(image.y + movers[i].vy, kHeight);
      image.rotation = wrapped(image.rotation + movers[i].turn, 6.2831853f);
    }
    renderer.begin(kWidth, kHeight, 0x0D0D1A);
    stage->draw(renderer);
    renderer.end();
    window->show();
  }
  renderer.finish();
  std::printf("display %s n=%d size=%d wall=%.4f cpu=%.4f main=%.4f draws=%zu\n", mixed ? "mix" : "plain",
              sprites, size, (milliseconds(CLOCK_MONOTONIC) - wall) / frames,
              (milliseconds(CLOCK_PROCESS_CPUTIME_ID) - cpu) / frames,
              (milliseconds(CLOCK_THREAD_CPUTIME_ID) - main) / frames, renderer.lastCounts().draws);
}
