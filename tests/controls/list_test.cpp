#include "controls/list.h"

#include "controls/button.h"
#include "display/image.h"
#include "stage_fixture.h"

namespace quennary {
namespace {

struct Entry {
  int id;
  float height;
};

class Row final : public ItemRow<Entry> {
 public:
  explicit Row(std::string& heard) {
    button = add(make<Button>(), {.top = 0, .right = 0});
    button->setSize(50, 20);
    button->onTriggered(scope_, [this, &heard] { heard += "button " + std::to_string(id) + ", "; });
  }
  int id = -1;
  std::shared_ptr<Button> button;

 private:
  void show(const Entry& entry) override {
    id = entry.id;
    setSize(0, entry.height);
  }
  void leave() override { id = -1; }
  Scope scope_;
};

class Lists : public OnStage {
 protected:
  Lists() {
    list = stage->scene()->add(make<List<Entry>>(ListLines{.gap = 4}));
    list->setSize(300, 400);
    list->addRows("even", [this] { return ++made, make<Row>(heard); });
    list->addRows("odd", [this] { return ++made, make<Row>(heard); });
    list->chooseRows([](const Entry& entry, size_t) -> Name { return entry.id % 2 ? "odd" : "even"; });
    list->onChanged(scope, [this] { heard += "changed, "; });
  }
  void fill(int count) {
    std::vector<Entry> all;
    for (int i = 0; i < count; ++i) all.push_back({i, float(30 + i * 37 % 60)});
    items->set(std::move(all));
    if (list->items() != items) list->setItems(items);
    pass(kFrame);
  }
  std::shared_ptr<Row> row(size_t index) { return std::static_pointer_cast<Row>(list->row(index)); }
  /// Every row that is seen shows its own item, and they stand one below the other.
  void check() {
    float end = -1e6;
    int seen = 0;
    for (size_t i = 0; i < items->size(); ++i) {
      const auto shown = row(i);
      if (!shown) continue;
      ASSERT_EQ(shown->id, (*items)[i].id);
      ASSERT_EQ(shown->ownHeight(), (*items)[i].height);
      if (seen++) {
        ASSERT_NEAR(shown->y, end + 4, 0.01) << "row " << i;
      }
      end = shown->y + shown->ownHeight();
    }
    ASSERT_GT(seen, 3);
    ASSERT_LT(seen, 20);
  }

  std::shared_ptr<List<Entry>> list;
  std::shared_ptr<Collection<Entry>> items = std::make_shared<Collection<Entry>>();
  std::string heard;
  int made = 0;
};

TEST_F(Lists, UseTheirRowsAgainWhereverTheyGo) {
  fill(10000);
  check();
  for (int flick = 0; flick < 6; ++flick) {
    pull({100, 350}, {0, -45}, 6);
    touch(Phase::ended, {100, 80});
    for (int frame = 0; frame < 40; ++frame) {
      pass(kFrame);
      check();
    }
  }
  EXPECT_GT(list->firstSeen(), 20u);
  list->showItem(5000, 0.5);
  pass(0.6);
  check();
  ASSERT_TRUE(row(5000));
  EXPECT_NEAR(row(5000)->y + row(5000)->ownHeight() / 2, 200, 1) << "in the middle of the view";
  EXPECT_LT(made, 40) << "rows of two kinds for what is seen, however far it goes";
}

TEST_F(Lists, KeepWhatIsSeenInPlaceWhileLengthsAboveTurnOut) {
  fill(3000);
  list->showItem(2000, 0, 0);
  pass(kFrame);
  // Upwards nobody has measured anything yet, so each row that comes in is longer or shorter than thought.
  touch(Phase::began, {100, 100});
  touch(Phase::moved, {100, 120});
  pass(kFrame);
  for (int i = 0; i < 60; ++i) {
    const size_t watched = list->firstSeen() + 3;
    const float before = row(watched)->y;
    touch(Phase::moved, {100, 120 + float(i + 1) * 7});
    pass(kFrame);
    ASSERT_NEAR(row(watched)->y, before + 7, 1) << "the rows follow the finger";
  }
  EXPECT_LT(list->firstSeen(), 1996u);
}

TEST_F(Lists, FindTheSelectionAgainInNewData) {
  list->tellApart([](const Entry& entry) { return std::to_string(entry.id); });
  fill(100);
  tap(*row(2));
  EXPECT_EQ(heard, "changed, ");
  tap(*row(2));
  EXPECT_EQ(heard, "changed, ") << "it was selected already";

  std::vector<Entry> turned(items->begin(), items->end());
  std::reverse(turned.begin(), turned.end());
  items->set(turned);
  EXPECT_EQ(list->selected(), 97u);
  items->insert(0, {500, 40});
  items->remove(5);
  EXPECT_EQ(list->selected(), 97u);
  EXPECT_EQ(list->selectedItem()->id, 2);
  EXPECT_EQ(heard, "changed, ");
  items->remove(97);
  EXPECT_EQ(list->selected(), ListView::kNone);
  EXPECT_EQ(heard, "changed, changed, ");

  list->showItem(10, 0, 0);
  pass(1);
  check();
  list->select(10);
  items->set({{1000, 40}, {1001, 40}, {1002, 40}, {1003, 40}, {1004, 40}});
  pass(1);
  EXPECT_EQ(list->selected(), ListView::kNone) << "it isn't there any more";
  check();
  items->set({});
  pass(kFrame);
  EXPECT_FALSE(row(0));
}

TEST_F(Lists, TellTapsPullsAndButtonsApart) {
  fill(50);
  tap(*row(1)->button);
  EXPECT_EQ(heard, "button 1, ") << "the row under it isn't tapped";
  heard.clear();
  const Point button = row(3)->button->boundsIn(nullptr).centre();
  pull(button, {0, -6}, 4);
  touch(Phase::ended, button + Point{0, -24});
  pass(0.5);
  EXPECT_EQ(heard, "") << "what began as a press turned into a pull";
  EXPECT_GT(list->position().y, 10);
}

TEST_F(Lists, TakeNoPressOfWhoeverTapsOnWhereARowHasMoved) {
  list->setCentred(true);
  list->tapped.connect(scope, [&](size_t index) { items->remove(index); });
  const struct {
    const char* what;
    int count;
    size_t tapped;
  } cases[] = {
      {"the next ones move up", 50, 2}, {"the end moves down", 50, 49}, {"all go to the middle", 5, 2}};
  for (const auto& [what, count, tapped] : cases) {
    fill(count);
    list->showItem(tapped, 0);
    pass(1);
    const Rect area = row(tapped)->boundsIn(nullptr);
    const Point place{area.x + 20, area.y + 8};
    for (int i = 0; i < 5; ++i) {
      tap(place);
      pass(0.3);
    }
    EXPECT_EQ(items->size(), count - 1) << what;
    pass(0.5);
    tap(place);
    EXPECT_EQ(items->size(), count - 2) << what;
  }
  fill(50);
  list->showItem(0, 0);
  pass(1);
  tap(*row(3));
  tap(*row(1));
  EXPECT_EQ(items->size(), 48) << "the one above has stayed where it was";

  // An answer that comes late removes it during the next press.
  const Point place = row(2)->boundsIn(nullptr).centre();
  touch(Phase::began, place);
  pass(0.15);
  items->remove(2);
  pass(kFrame);
  touch(Phase::ended, place);
  pass(0.4);
  tap(place);
  EXPECT_EQ(items->size(), 47) << "the next was still on its way when the finger lifted";
}

TEST_F(Lists, GoFromRowToRowByKeys) {
  fill(1000);
  stage->setFocus(list);
  for (int i = 0; i < 30; ++i) press(Key::down);
  pass(0.5);
  ASSERT_TRUE(row(30)) << "it follows the keyboard";
  press(Key::enter);
  EXPECT_EQ(list->selected(), 30u);
  press(Key::end);
  pass(0.5);
  press(Key::space);
  EXPECT_EQ(list->selected(), 999u);
}

TEST_F(Lists, StandInTheMiddleWhereTheyFit) {
  list->setCentred(true);
  items->set({{0, 40}, {1, 40}, {2, 40}, {3, 40}});
  list->setItems(items);
  pass(kFrame);
  check();
  EXPECT_EQ(row(0)->y, (400 - 4 * 40 - 3 * 4) / 2);
  pull({20, 200}, {0, 10}, 5);
  touch(Phase::ended, {20, 250});
  pass(1);
  EXPECT_EQ(row(0)->y, (400 - 4 * 40 - 3 * 4) / 2);
  fill(50);
  EXPECT_EQ(row(0)->y, 0);
}

}  // namespace
}  // namespace quennary
