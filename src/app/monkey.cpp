/*
 * Plays the game with random input from a console command until the time is up or nothing useful
 * can be pressed any more. Each step either injects one planned input or, once the queue is empty
 * and a short pause is over, looks for reachable buttons and plans the next deed. The buttons
 * found on the way also feed two checks that end the run as failed: none at all for too long, or
 * the same one or two for too long.
 */
#include "app/monkey.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <array>
#include <deque>
#include <map>
#include <optional>
#include <set>

#include "base/log.h"
#include "base/random.h"
#include "display/console.h"
#include "display/engine.h"
#include "platform/window.h"

namespace quennary {
namespace {

using Phase = PointerInput::Phase;

/// Longer than any loading screen, jump or talk goes without a button.
constexpr double kLongestWithoutButtons = 60;
/// Where so few buttons are left for that long, though all were pressed again and again, none of them works.
constexpr size_t kDeadEnd = 2;
constexpr int kPressesAtDeadEnd = 30;
constexpr std::array kKeys{Key('W'),   Key('A'),       Key('S'),  Key('D'),   Key('F'),    Key('R'),
                           Key('1'),   Key('2'),       Key('4'),  Key::enter, Key::escape, Key::tab,
                           Key::space, Key::backspace, Key::left, Key::down};
// Among them are a number that doesn't fit into 32 bits, signs with a meaning in quotes, markup
// and formats, and letters of two, three and four bytes in UTF-8.
constexpr std::array kTexts{"a",
                            "12",
                            "-1",
                            "999999999999",
                            "@Mira hello",
                            "'; \"\\ <b>%s{}",
                            "\u00e4\u4e2d\U0001F680",
                            "a name that is much too long for any field that one could find in the game"};

// An object that is hidden or takes no touches also rules out all that it contains. The pointers
// are good only while the tree stays as it is, so they are collected anew for each deed.
void collectButtons(const Container& from, std::vector<DisplayObject*>& found) {
  for (const DisplayObjectPtr& child : from.children()) {
    if (!child->visible || !child->touchable) continue;
    if (child->handCursor() || (child->takesFocus() && !child->keepsFocus())) found.push_back(child.get());
    if (const auto* container = dynamic_cast<const Container*>(child.get()))
      collectButtons(*container, found);
  }
}

class Monkey {
 public:
  Monkey(Engine& engine, uint64_t seed, double seconds) : engine_(engine), random_(seed), left_(seconds) {}

  std::optional<Console::Result> step(double seconds) {
    withoutButtons_ += seconds;
    // This returns before left_ is reduced, so frames that work off the queue don't count towards
    // the length of the run, though they do count in withoutButtons_.
    if (!planned_.empty()) {
      engine_.window->inject(planned_.front());
      planned_.pop_front();
      return std::nullopt;
    }
    if ((left_ -= seconds) <= 0) return Console::Result{fmt::format("{} deeds", deeds_)};
    if ((pause_ -= seconds) > 0) return std::nullopt;
    pause_ = random_.real(0, 0.3);
    ++deeds_;
    // This comes before both checks, as it updates what they read. It counts and logs a button
    // even if the deed then turns out to be a key or a text.
    const std::optional<Point> button = newestButton();
    if (button) withoutButtons_ = 0;
    if (withoutButtons_ > kLongestWithoutButtons) return Console::Result{"nothing can be pressed", false};
    if (isDeadEnd())
      return Console::Result{fmt::format("nothing but {} can be pressed", fmt::join(found_, " and ")), false};
    act(button);
    return std::nullopt;
  }

 private:
  void act(std::optional<Point> button) {
    // With a button, 0 to 9 presses it twice, 10 to 74 once, and 75 to 79 presses anywhere.
    // Without one, all below 80 press anywhere. Drags start at the button for 80 to 83 only.
    const int chance = random_.whole(0, 99);
    if (chance < 75 && button) {
      press(*button);
      if (chance < 10) press(*button);
    } else if (chance < 80) {
      press(anywhere());
    } else if (chance < 88) {
      drag(button && chance < 84 ? *button : anywhere(), anywhere());
    } else if (chance < 94) {
      hold(one(kKeys));
    } else if (chance < 98) {
      planned_.push_back(TextInput{one(kTexts)});
    } else {
      const Point place = anywhere();
      planned_.push_back(WheelInput{place.x, place.y, 0, float(random_.whole(-3, 3))});
    }
  }

  template <class Kind, size_t count>
  Kind one(const std::array<Kind, count>& all) {
    return all.at(size_t(random_.whole(0, count - 1)));
  }

  Point anywhere() {
    const Stage& stage = *engine_.stage;
    return {float(random_.real(0, stage.stageWidth())), float(random_.real(0, stage.stageHeight()))};
  }

  struct Button {
    std::string path;
    Point place;
  };

  /// One of those that a touch reaches; few tries are enough, as most aren't covered.
  std::optional<Button> anyButton(const std::vector<DisplayObject*>& buttons) {
    Stage& stage = *engine_.stage;
    for (size_t tries = 0; tries < 20 && !buttons.empty(); ++tries) {
      const DisplayObject& button = *buttons[size_t(random_.whole(0, int(buttons.size()) - 1))];
      // Only the part on the screen counts, so a button that is half outside is pressed at the
      // middle of what is left.
      const Rect area = button.boundsIn(nullptr).common({0, 0, stage.stageWidth(), stage.stageHeight()});
      if (area.empty()) continue;
      const DisplayObject* const taker = stage.hit(area.centre());
      if (!taker || !taker->isInside(button)) continue;
      std::string path;
      // Built from the button upwards: "shop/" becomes "hud/shop/". Objects without a name are
      // skipped, so buttons whose names are all alike share one count.
      for (const DisplayObject* object = &button; object; object = object->parent())
        if (!object->name.empty()) path = fmt::format("{}/{}", object->name.text(), path);
      return Button{path, area.centre()};
    }
    return std::nullopt;
  }

  /// Of a few, the one that was chosen least often, or it would spend its time in the shop, which opens from
  /// everywhere.
  std::optional<Point> newestButton() {
    std::vector<DisplayObject*> buttons;
    collectButtons(*engine_.stage, buttons);
    std::optional<Button> newest;
    for (int i = 0; i < 5; ++i) {
      const std::optional<Button> next = anyButton(buttons);
      if (!next) break;
      // All candidates are noted, not only the chosen one, since isDeadEnd() asks what could have
      // been pressed.
      found_.insert(next->path);
      // On a tie the earlier candidate stays: of the counts 4, 1 and 1, the second wins.
      if (!newest || chosen_[next->path] < chosen_[newest->path]) newest = next;
    }
    if (!newest) return std::nullopt;
    ++chosen_[newest->path];
    ++presses_;
    logInfo("monkey", "{}", newest->path);  // after a crash, the last line tells where
    return newest->place;
  }

  // A third path proves that there is a choice, and the watch starts afresh. As left_ runs down,
  // the difference is the time since then: from 300 to 239 makes 61 seconds, which is too long
  // once more than 30 buttons were chosen as well.
  bool isDeadEnd() {
    if (found_.size() > kDeadEnd) {
      found_.clear();
      presses_ = 0;
      sinceChoice_ = left_;
    }
    return presses_ > kPressesAtDeadEnd && sinceChoice_ - left_ > kLongestWithoutButtons;
  }

  void press(Point place) {
    planned_.push_back(PointerInput{0, Phase::hover, place.x, place.y});
    planned_.push_back(PointerInput{0, Phase::began, place.x, place.y});
    planned_.push_back(PointerInput{0, Phase::ended, place.x, place.y});
  }

  // Ten inputs, and so ten frames: a drag from 0 to 80 moves by 10 each time and ends where its
  // last move was.
  void drag(Point from, Point to) {
    constexpr int kSteps = 8;
    planned_.push_back(PointerInput{0, Phase::began, from.x, from.y});
    for (int i = 1; i <= kSteps; ++i) {
      const Point place = from + (to - from) * (float(i) / kSteps);
      planned_.push_back(PointerInput{0, Phase::moved, place.x, place.y});
    }
    planned_.push_back(PointerInput{0, Phase::ended, to.x, to.y});
  }

  // The release is always planned last, so no key stays down when the next deed begins.
  void hold(Key key) {
    for (int i = random_.whole(1, 30); i > 0; --i) planned_.push_back(KeyInput{key, true, i > 1});
    planned_.push_back(KeyInput{key, false});
  }

  Engine& engine_;
  Random random_;
  std::deque<Input> planned_;          // one for each frame
  std::map<std::string, int> chosen_;  // how often, by path
  std::set<std::string> found_;        // since there was a choice between several
  // sinceChoice_ must be declared after left_, from which it takes its first value.
  double left_, pause_ = 0, withoutButtons_ = 0, sinceChoice_ = left_;
  int deeds_ = 0, presses_ = 0;
};

}  // namespace

void addMonkeyCommand(Console& console, Engine& engine) {
  console.add("monkey SEED SECONDS", [&engine](const Console::Words& words) -> Console::Job {
    if (words.size() != 2) throw std::invalid_argument("a seed and seconds");
    const auto monkey =
        std::make_shared<Monkey>(engine, uint64_t(Value(words[0]).integer()), Value(words[1]).real());
    // The job shares ownership of the monkey, which thus keeps its state from one frame to the
    // next.
    return [monkey](double seconds) { return monkey->step(seconds); };
  });
}

}  // namespace quennary
