/*
 * Tests where displays and windows end up on screens of several sizes, and which of them lies on
 * top. The fixture puts its own engine, resizer, dispatcher and keyboard into the globals before
 * it builds the UI, and takes the UI down before it clears them. Tests then change the stage or
 * end a scope and compare positions, scales and hits.
 */
#include <gtest/gtest.h>

#include "display/engine.h"
#include "display/image.h"
#include "game/core/dispatcher.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller.h"
#include "game/windows/ui_window.h"

namespace quennary {
namespace {

class InterfaceLayout : public testing::Test {
 protected:
  InterfaceLayout() {
    Global::engine = &engine;
    Global::resizer = &resizer;
    Global::dispatcher = &dispatcher;
    Global::keyboard = &keyboard;
    // Built here and not with the other members, because those are made before the globals are
    // set.
    ui.emplace(engine);
  }
  ~InterfaceLayout() override {
    // The UI has to go while the globals still point at living objects.
    ui.reset();
    Global::engine = nullptr;
    Global::resizer = nullptr;
    Global::dispatcher = nullptr;
    Global::keyboard = nullptr;
  }
  void resize(float width, float height) {
    engine.stage->resize(width, height, 1);
    // Runs the layout at once, so that a test can check positions right after the new size.
    engine.layout();
  }

  Engine engine{{.width = 1024, .height = 768, .headless = true}};
  Dispatcher dispatcher;
  Resizer resizer{engine};
  Keyboard keyboard{engine, dispatcher};
  std::optional<UIController> ui;
};

class BlankWindow final : public UIWindow {
 public:
  explicit BlankWindow(UILayer layer = UILayer::windows)
      : UIWindow({.layer = layer, .group = SCALEGROUP_ORIGINAL, .animated = false}) {}

 private:
  void build() override { add(make<Quad>(600.f, 400.f)); }
};

TEST_F(InterfaceLayout, PlacesByAnchorOffsetAndBound) {
  // On 1024 x 768 a bound of 200 x 100 in the centre starts at 512 - 100 and 384 - 50. Without a
  // bound the quad's own 40 x 20 counts, hence 984 and 748. The last case shows the HUD group
  // scaling offsets by 0.9 at this size: -10 becomes -9 and 100 becomes 90.
  const std::pair<Placement, Point> cases[] = {
      {{.align = ALIGN_CENTER, .bound = Point{200, 100}}, {412, 334}},
      {{.align = ALIGN_CENTER_RIGHT, .bound = Point{}}, {1024, 384}},
      {{.align = ALIGN_BOTTOM_RIGHT}, {984, 748}},
      {{.offset = {-10, 100}, .group = SCALEGROUP_HUD}, {-9, 90}},
  };
  for (const auto& [placement, place] : cases) {
    const auto quad = make<Quad>(40.f, 20.f);
    resizer.registerElementGpu(quad, placement);
    EXPECT_EQ(Point(quad->x, quad->y), place);
  }
}

TEST_F(InterfaceLayout, FitsIntoARectangle) {
  const auto quad = make<Quad>(200.f, 100.f);
  // By default the rectangle is covered: the quad keeps its height of 100 and sticks out by 50 on
  // both sides. With false it fits inside at half size, with 25 free above and below.
  Resizer::fitIntoRect(*quad, {0, 0, 100, 100});
  EXPECT_EQ(quad->boundsIn(nullptr), (Rect{-50, 0, 200, 100}));
  Resizer::fitIntoRect(*quad, {0, 0, 100, 100}, false);
  EXPECT_EQ(quad->boundsIn(nullptr), (Rect{0, 25, 100, 50}));
}

TEST_F(InterfaceLayout, WindowsStayCentredReadableAndOnTheScreen) {
  BlankWindow& window = *ui->s3d->layer(UILayer::hud).add(make<BlankWindow>());
  window.open();
  // The window is 600 x 400. At 640 x 296 a scale of 0.85 would need a height of 340, so it
  // shrinks to 0.7 and takes 280. At 600 x 960 the 0.85 takes 510 of the width and stays.
  const std::pair<Point, float> screens[] = {
      {{2048, 1400}, 2}, {{844, 390}, 0.85f}, {{640, 296}, 0.7f}, {{600, 960}, 0.85f}};
  for (const auto& [screen, scale] : screens) {
    resize(screen.x, screen.y);
    EXPECT_FLOAT_EQ(window.scaleX, scale);
    EXPECT_LE((window.boundsIn(nullptr).centre() - screen * 0.5f).length(), 1);
  }
}

TEST_F(InterfaceLayout, AWindowGoesWithItsOpenersScope) {
  const auto window = make<BlankWindow>();
  Scope opener;
  window->open();
  window->hideWith(opener);
  opener.reset();
  EXPECT_FALSE(window->isOpen());
  EXPECT_FALSE(keyboard.locked());
}

TEST_F(InterfaceLayout, ANoticeStaysAboveAWindowThatOpensLater) {
  const auto notice = make<BlankWindow>(UILayer::notices), window = make<BlankWindow>(UILayer::classic);
  // The notice must win by its layer alone, although the window opens after it.
  notice->options.modal = false;
  notice->open();
  window->open();
  EXPECT_TRUE(engine.stage->hit({512, 384})->isInside(*notice));
}

TEST_F(InterfaceLayout, TheNewestBlackoutCountsAndEndsAnOlderFade) {
  UIControllerGpu& root = *ui->s3d;
  Scope first, second;
  // This fade to 1 takes 2 seconds. If it still ran under the second blackout, the 3 seconds below
  // would bring alpha to 1 and not leave it at 0.5.
  root.enableBlackout(first, 1, 2);
  root.enableBlackout(second, 0.5f);
  engine.motion.advance(3);
  EXPECT_EQ(root.getBlackout().alpha, 0.5f);
  // Ending the newest blackout brings back the older one with its full alpha; the display leaves
  // the stage when no blackout is left.
  second.reset();
  EXPECT_EQ(root.getBlackout().alpha, 1);
  first.reset();
  EXPECT_FALSE(root.getBlackout().onStage());
}

TEST_F(InterfaceLayout, PuttingALiftedDisplayBackLeavesAMapInTheHighlightLayer) {
  UIControllerGpu& root = *ui->s3d;
  const auto home = root.layer(UILayer::windows).add(make<Container>());
  const auto lifted = home->add(make<Quad>(5.f, 5.f)), map = make<Quad>(50.f, 50.f);
  home->moveTo(100, 50);
  lifted->moveTo(10, 10);
  root.addHighlightDisplay(map);
  root.highlightDisplay(lifted);
  // Lifting keeps the place on the screen: home at 100, 50 plus 10, 10 inside it. Putting it back
  // restores both the parent and the place within it.
  EXPECT_EQ(Point(lifted->x, lifted->y), Point(110, 60));
  root.revertHighlightDisplay();
  EXPECT_EQ(lifted->parent(), home.get());
  EXPECT_EQ(Point(lifted->x, lifted->y), Point(10, 10));
  EXPECT_EQ(engine.stage->hit({20, 20}), map.get());
}

}  // namespace
}  // namespace quennary
