#include "controls/button.h"
#include "controls/navigator.h"
#include "controls/picker.h"
#include "controls/popup_layer.h"
#include "controls/theme.h"
#include "controls/tile.h"
#include "display/image.h"
#include "stage_fixture.h"

namespace quennary {
namespace {

using Windows = OnStage;

struct Page final : Screen {
  Page(Name id, std::string& heard) : heard(heard) { name = id; }
  ~Page() override { say("gone"); }
  void arriving() override { say("arriving"); }
  void arrived() override { say("arrived"); }
  void leaving() override { say("leaving"); }
  void say(const char* what) { heard += std::string(name.text()) + ' ' + what + ", "; }
  std::string& heard;
};

TEST_F(Windows, ScreensChangeInOrder) {
  std::string heard;
  const auto navigator = stage->scene()->add(make<Navigator>());
  navigator->setSize(1000, 700);
  for (const char* id : {"hall", "shop", "bar"})
    navigator->addScreen(id, [id, &heard] { return make<Page>(id, heard); });
  navigator->listen("screen_event",
                    [&](Event& event) { heard += std::string(event.target->name.text()) + " wants, "; });
  navigator->on(scope, "cut",
                [&](Event& event) { heard += std::string(event.target->name.text()) + " cuts, "; });
  const auto note = [&](const char* what) {
    return [&heard, what, n = navigator.get()] {
      heard += std::string(what) + ' ' + std::string(n->activeId().text()) + ", ";
    };
  };
  navigator->started.connect(scope, note("start"));
  navigator->changed.connect(scope, note("change"));
  navigator->completed.connect(scope, note("complete"));
  const auto said = [&] { return std::exchange(heard, {}); };

  EXPECT_FALSE(navigator->show("nowhere"));
  navigator->show("hall");
  EXPECT_EQ(said(), "hall arriving, start hall, change hall, hall arrived, complete hall, ");

  const std::weak_ptr<Screen> hall = navigator->active();
  navigator->show("shop", slideLeft(0.3));
  EXPECT_EQ(said(), "hall leaving, shop arriving, start shop, change shop, ");
  pass(0.15);
  // What the leaving screen raises for itself goes unheard; what bubbles still arrives.
  ASSERT_TRUE(hall.lock());
  hall.lock()->raise("screen_event");
  hall.lock()->raise("cut", {}, true);
  navigator->active()->raise("screen_event");
  EXPECT_EQ(said(), "hall cuts, shop wants, ");
  EXPECT_EQ(stage->hit({500, 300}), navigator->children().back().get()) << "neither screen takes touches";
  pass(0.3);
  EXPECT_EQ(said(), "hall gone, shop arrived, complete shop, ");

  // The next one before the last has arrived.
  navigator->show("bar", slideLeft(0.3));
  pass(0.1);
  navigator->show("hall", slideRight(0.3));
  pass(0.5);
  EXPECT_EQ(
      said(),
      "shop leaving, bar arriving, start bar, change bar, shop gone, bar arrived, complete bar, bar leaving, "
      "hall arriving, start hall, change hall, bar gone, hall arrived, complete hall, ");
  EXPECT_EQ(navigator->children().size(), 1u);
  EXPECT_EQ(navigator->active()->x, 0);
  navigator->leave();  // while there is somebody to tell
}

TEST_F(Windows, PopupsAreAStack) {
  PopupLayer& layer = PopupLayer::of(*stage);
  const auto below = stage->scene()->add(make<Button>("Below"));
  below->setSize(1000, 700);
  int taps = 0;
  below->onTriggered(scope, [&] { ++taps; });
  stage->setFocus(below);

  const auto window = [&](float width) {
    const auto made = make<LayoutGroup>();
    made->setSize(width, 300);
    const auto inside = made->add(make<Button>("Inside"));
    inside->setSize(100, 50);
    return made;
  };
  const auto first = window(600), second = window(401);
  int overlays = 0;
  layer.open(first);
  layer.open(second, {.overlay = [&] { return ++overlays, make<Quad>(1.f, 1.f, 0, 0.3f); }});
  pass(0.3);
  EXPECT_EQ(first->x, 200);
  EXPECT_EQ(second->x, 300) << "halves go up";
  EXPECT_EQ(overlays, 1);
  EXPECT_EQ(layer.top(), second);
  EXPECT_EQ(layer.find<LayoutGroup>(), first);
  tap({5, 5});
  EXPECT_EQ(taps, 0) << "nothing below can be touched";

  // The keyboard stays inside the one on top.
  for (int i = 0; i < 3; ++i) {
    press(Key::tab);
    ASSERT_TRUE(stage->focus() && stage->focus()->isInside(*second));
  }
  stage->resize(1200, 800, 1);
  EXPECT_EQ(first->x, 300);

  bool stays = true;
  second->on(scope, "closing", [&](Event& event) {
    if (stays) event.stop();
  });
  press(Key::escape);
  EXPECT_EQ(layer.count(), 2u) << "it didn't want to";
  stays = false;
  press(Key::escape);
  EXPECT_EQ(layer.top(), first);
  press(Key::escape);
  pass(0.3);
  EXPECT_EQ(layer.count(), 0u);
  EXPECT_EQ(stage->focus(), below) << "as it was before";
  tap({5, 5});
  EXPECT_EQ(taps, 1);
}

TEST_F(Windows, EscapeClosesWhatWasOpenedLast) {
  PopupLayer& layer = PopupLayer::of(*stage);
  std::string heard;
  Scope overview, menu;
  stage->key.connect(scope, [&](const KeyInput& key) {
    if (key.down) heard += "key ";
  });
  stage->onEscape(overview, [&] {
    heard += "overview ";
    overview.reset();
  });
  layer.open(make<Quad>(10.f, 10.f), {.modal = false});
  stage->onEscape(menu, [&] { heard += "menu "; });
  press(Key::escape);
  menu.reset();
  press(Key::escape);
  EXPECT_EQ(layer.count(), 0u);
  for (int i = 0; i < 2; ++i) press(Key::escape);
  EXPECT_EQ(heard, "menu overview key ") << "one at a time";
}

TEST_F(Windows, EscapePassesOverWhatIsNotSeen) {
  const auto layer = stage->scene()->add(make<Container>());
  const auto window = layer->add(make<Quad>(10.f, 10.f));
  std::string heard;
  stage->onEscape(scope, [&] { heard += "map "; });
  stage->onEscape(
      scope, [&] { heard += "window "; }, window.get());
  layer->visible = false;
  press(Key::escape);
  layer->visible = true;
  layer->alpha = 0;
  press(Key::escape);
  layer->alpha = 1;
  press(Key::escape);
  EXPECT_EQ(heard, "map map window ");
}

TEST_F(Windows, PickersOpenAList) {
  const auto picker = stage->scene()->add(theme::picker({"Red", "Green", "Blue"}));
  picker->moveTo(100, 600);
  picker->setSize(200, 50);
  pass(kFrame);
  int changes = 0;
  picker->onChanged(scope, [&] { ++changes; });
  tap(*picker);
  pass(0.3);
  ASSERT_TRUE(picker->isOpen());
  const DisplayObjectPtr list = PopupLayer::of(*stage).top();
  EXPECT_LT(list->boundsIn(nullptr).bottom(), 601) << "there is no room below it";
  tap({150, list->boundsIn(nullptr).bottom() - 20});
  EXPECT_EQ(picker->label(), "Blue");
  EXPECT_EQ(changes, 1);
  EXPECT_FALSE(picker->isOpen());
  pass(0.3);
  tap(*picker);
  pass(0.3);
  tap({700, 300});
  EXPECT_FALSE(picker->isOpen()) << "a touch beside it closes it";
  EXPECT_EQ(changes, 1);
}

TEST_F(Windows, ButtonsShareTheRoomBetweenThem) {
  const auto row = stage->scene()->add(make<Container>());
  std::string heard;
  for (int i = 0; i < 2; ++i) {
    const auto button = row->add(make<Button>());
    button->setSize(40, 40);
    button->setTouchMargin(30);
    button->x = float(100 + i * 60);
    button->y = 100;
    button->onTriggered(scope, [&heard, i] { heard += std::to_string(i); });
  }
  pass(kFrame);
  for (const float x : {75.f, 138.f, 146.f, 152.f, 163.f, 225.f}) tap({x, 120});
  EXPECT_EQ(heard, "000111") << "the nearest one has it, and none reaches over another";
}

TEST_F(Windows, AreNotTransparentToTouches) {
  PopupLayer& layer = PopupLayer::of(*stage);
  const auto note = make<LayoutGroup>();
  note->setSize(400, 200);
  note->setBackground(theme::panel());
  layer.open(note, {.modal = false, .dismissed = true, .animated = false});
  pass(kFrame);
  tap({500, 350});
  EXPECT_EQ(layer.count(), 1u) << "nothing stands there, but it is the note";
  tap({100, 100});
  EXPECT_EQ(layer.count(), 0u);
}

TEST_F(Windows, PartsGoByOneAnother) {
  const auto window = stage->scene()->add(make<LayoutGroup>());
  window->setSize(600, 400);
  const auto column = make<Quad>(200.f, 100.f), close = make<Quad>(40.f, 20.f);
  window->add(close, {.right = 0, .bottom = -15, .of = column});
  window->add(column, {.across = 0, .down = 0});
  pass(kFrame);
  EXPECT_EQ(close->x, 360);
  EXPECT_EQ(close->y, 245);
}

TEST_F(Windows, TilesAreLargeButtons) {
  std::string heard;
  const auto tile = stage->scene()->add(make<Tile>());
  tile->setSize(200, 100);
  tile->onTriggered(scope, [&] { heard += "tile "; });
  const auto info = tile->add(make<Button>(), {.top = 0, .right = 0});
  info->setSize(40, 40);
  info->onTriggered(scope, [&] { heard += "info "; });
  pass(kFrame);
  tap({20, 80});
  tap({180, 20});
  stage->setFocus(tile);
  press(Key::enter);
  tile->setEnabled(false);
  tap({20, 80});
  press(Key::enter);
  EXPECT_EQ(heard, "tile info tile ");
}

}  // namespace
}  // namespace quennary
