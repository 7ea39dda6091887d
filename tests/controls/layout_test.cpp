#include "controls/layout_group.h"
#include "display/image.h"
#include "stage_fixture.h"

namespace quennary {
namespace {

using Layouts = OnStage;

std::shared_ptr<Quad> box(float width = 50, float height = 20) { return make<Quad>(width, height); }

TEST_F(Layouts, FollowAChildThatIsShownLater) {
  const auto group = stage->scene()->add(make<LayoutGroup>(column(10)));
  const auto first = group->add(box()), second = group->add(box());
  first->visible = false;
  EXPECT_EQ(group->height(), 20) << "known before the next frame";
  pass(kFrame);
  first->visible = true;
  pass(kFrame);
  EXPECT_EQ(second->y, 30);
  EXPECT_EQ(group->height(), 50);
}

TEST_F(Layouts, KeepChildrenThatArePlacedByHand) {
  const auto group = stage->scene()->add(make<LayoutGroup>());
  for (int i = 0; i < 8; ++i) group->add(box(), {.left = 300});
  group->clear();
  const auto child = group->add(box());  // may get the address of one of those
  child->moveTo(70, 40);
  pass(kFrame);
  EXPECT_EQ(child->x, 70);
  EXPECT_EQ(group->height(), 60);
  child->x = 100;
  pass(kFrame);
  EXPECT_EQ(group->width(), 150);
}

TEST_F(Layouts, AnchorBesideAndBelowAnotherChild) {
  const auto group = make<LayoutGroup>();
  const auto icon = group->add(box(), {.left = 5, .top = 5});
  const auto title = group->add(box(100), {.of = icon, .rightOf = 10});
  const auto text = group->add(box(100), {.of = title, .below = 4});
  EXPECT_EQ((Point{group->width(), group->height()}), (Point{165, 49}));
  EXPECT_EQ((Point{text->x, text->y}), (Point{65, 29}));
}

TEST_F(Layouts, CountTheColumnsOfTiles) {
  const struct {
    int columns, rows;
    float mostWidth;
    Point size;
  } cases[] = {{3, 0, 0, {150, 40}}, {0, 3, 0, {100, 60}}, {4, 0, 120, {100, 60}}, {6, 2, 0, {300, 40}}};
  for (const auto& each : cases) {
    const auto layout = std::make_shared<TileLayout>();
    layout->columns = each.columns;
    layout->rows = each.rows;
    layout->mostWidth = each.mostWidth;
    const auto group = make<LayoutGroup>(layout);
    for (int i = 0; i < 6; ++i) group->add(box());
    EXPECT_EQ(group->wantedSize(), each.size) << each.columns << " columns";
  }
}

}  // namespace
}  // namespace quennary
