#include "app/layout_check.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/utf8.h"
#include "controls/pressable.h"
#include "display/stage.h"
#include "display/text.h"

namespace quennary {
namespace {

constexpr float kUnit = 390.f / 700;  // pixels of the smallest phone for a unit of the 1024 x 700 layout
constexpr float kLeastLabel = 18, kLeastReading = 20, kLeastTouch = 72;  // units
constexpr Point kLeastWide{108, 36};    // for what is wide in the HUD, whose bars stand close together
constexpr size_t kReadingLetters = 60;  // what is longer is read, not recognised at a glance
constexpr float kRounding = 0.3f;       // units: sizes of letters go in steps
constexpr float kSeen = 0.1f;           // a lower alpha hides it
constexpr float kSpare = 1.5f;          // pixels that letters may reach over an edge, as their slopes do

bool ideograph(char32_t letter) { return letter >= 0x2E80 && letter < 0xFB00; }
bool partOfWord(char32_t letter) {
  return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
         (letter >= 'a' && letter <= 'z') || (letter >= 0xC0 && letter < 0x2000);
}

/// How a text stands in its field.
struct SetText {
  Rect place;          ///< of its letters, from the top of the capitals to the last line's foot
  float smallest = 0;  ///< the size of its smallest line
  size_t letters = 0;  ///< ideographs count twice, as they say more
  bool brokenWord = false;
};

SetText measure(const TextField& field) {
  constexpr float kCapitals = 0.19f, kFoot = 0.8f, kLine = 1.2f;  // parts of a line; of the letters' size
  SetText set;
  field.lineCount();  // lays it out, which puts the words in place of their markup
  const std::string text = field.text();
  std::string_view rest = text;
  char32_t before = 0;
  float top = -1e9f;
  for (size_t i = 0; !rest.empty(); ++i) {
    const char32_t letter = nextCharacter(rest);
    const Rect place = field.characterBounds(i);
    if (letter > ' ' && letter != 0xA0) {
      set.place = set.place.joined({place.x, place.y + place.height * kCapitals, std::max(place.width, 0.1f),
                                    place.height * (kFoot - kCapitals)});
      const float size = place.height / kLine;
      set.smallest = set.smallest > 0 ? std::min(set.smallest, size) : size;
      set.letters += ideograph(letter) ? 2 : 1;
    }
    if (place.y > top + 0.1f && partOfWord(before) && partOfWord(letter)) set.brokenWord = true;
    top = place.y;
    before = letter;
  }
  return set;
}

/// "hangar.title", "NEXT_ITEM" or "<NAME>": what should have been replaced by words.
bool isKey(std::string_view text) {
  if (const size_t open = text.find('<'); open != text.npos)
    if (const size_t close = text.find('>', open); close != text.npos && close > open + 1) {
      const std::string_view name = text.substr(open + 1, close - open - 1);
      if (std::ranges::all_of(name, [](char c) { return std::isalnum(uint8_t(c)) || c == '_'; })) return true;
    }
  bool joined = false, letters = false;
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (!std::isalnum(uint8_t(c)) && c != '.' && c != '_' && c != '-') return false;
    letters |= std::isalpha(uint8_t(c)) != 0;
    if (c == '_' || (c == '.' && i > 0 && i + 1 < text.size() && std::isalpha(uint8_t(text[i - 1])) &&
                     std::isalpha(uint8_t(text[i + 1]))))
      joined = true;
  }
  return joined && letters && !text.ends_with('.');
}

/// Where something can be seen of an object: without areas that only take touches.
Rect artOf(const DisplayObject& object) {
  if (!object.visible || object.alpha < kSeen) return {};
  const auto* const container = dynamic_cast<const Container*>(&object);
  if (!container) return object.boundsIn(nullptr);
  Rect all;
  for (const DisplayObjectPtr& child : container->children()) all = all.joined(artOf(*child));
  return all;
}

/// The window or the element of the HUD that an object stands in: what lies over another one has a ground.
const DisplayObject* elementOf(const DisplayObject& object) {
  const DisplayObject *element = &object, *layer = &object;
  for (const DisplayObject* part = &object; part->parent() && part->parent()->parent();
       part = part->parent()) {
    element = layer;
    layer = part;
  }
  return layer->name.text() == "station" ? layer : element;
}

bool isInHud(const DisplayObject& object) {
  const Container* const layer = elementOf(object)->parent();
  return layer && layer->name == Name("hud");
}

std::string pathOf(const DisplayObject& object) {
  std::string path;
  for (const DisplayObject* part = &object; part; part = part->parent()) {
    const std::string_view name = part->name.text();
    if (name.empty() || name == "interface" || name == "scene") continue;
    path = path.empty() ? std::string(name) : std::string(name) + '/' + path;
  }
  return path;
}

class LayoutCheck {
 public:
  LayoutCheck(Stage& stage, const std::function<bool(const DisplayObject&)>& concerns)
      : stage_(stage), concerns_(concerns), screen_{0, 0, stage.stageWidth(), stage.stageHeight()} {}

  std::vector<LayoutFault> run() {
    visit(stage_, 1, {});
    for (size_t i = 0; i < texts_.size(); ++i)
      for (size_t j = i + 1; j < texts_.size(); ++j) compare(texts_[i], texts_[j]);
    return std::move(faults_);
  }

 private:
  /// What limits the sight of an object's children.
  struct Window {
    std::optional<Rect> fixed;           ///< nothing scrolls in it: what it cuts off is never seen
    std::optional<Rect> scrolled;        ///< what lies outside can be scrolled in
    bool turns = false;                  ///< what is small beside the middle gets large there
    bool flies = false;                  ///< with the world or the map, and not in one place of the screen
    const DisplayObject* map = nullptr;  ///< it moves under all that lies on the screen
  };
  struct Shown {
    const TextField* field;
    const DisplayObject* element;
    Rect place;
  };

  void visit(DisplayObject& object, float alpha, Window window) {
    alpha *= std::clamp(object.alpha, 0.f, 1.f);
    if (!object.visible || alpha < kSeen) return;
    const bool world = object.name.text() == "world";
    if (world && !concerns_(object)) return;
    window.flies |= world || object.name.text() == "territories";
    if (window.turns && object.scaleX < 1) return;
    window.turns |= object.kind() == "carousel";
    if (scrolls(object)) window.scrolled = window.scrolled ? window.scrolled->common(screen_) : screen_;
    if (scrolls(object) && fillsScreen(object)) window.map = &object;
    if (const std::optional<Rect> shown = object.maskBounds()) {
      std::optional<Rect>& limit = window.scrolled ? window.scrolled : window.fixed;
      limit = limit ? limit->common(*shown) : shown;
    }
    if (concerns_(object)) {
      if (const auto* field = dynamic_cast<const TextField*>(&object)) checkText(*field, window);
      if (Pressable::belongsTo(object) && object.touchable) checkTouch(object, window);
    }
    if (const auto* container = dynamic_cast<const Container*>(&object))
      for (const DisplayObjectPtr& child : container->children()) visit(*child, alpha, window);
  }

  static bool scrolls(const DisplayObject& object) {
    const std::string_view kind = object.kind();
    return kind == "scroll" || kind == "list" || kind == "kinetic" || kind == "navigator";
  }

  /// But for a strip at one edge, perhaps.
  bool fillsScreen(const DisplayObject& object) const {
    constexpr float kMost = 0.75f;
    const Rect seen = object.boundsIn(nullptr).common(screen_);
    return seen.width * seen.height > kMost * screen_.width * screen_.height;
  }

  void add(std::string kind, const DisplayObject& object, std::string_view text, float amount,
           std::string what) {
    std::string line(text);
    std::ranges::replace(line, '\n', ' ');
    faults_.push_back({std::move(kind), pathOf(object), std::move(line), std::move(what), amount});
  }

  void checkText(const TextField& field, const Window& window) {
    const SetText set = measure(field);
    if (set.letters == 0) return;
    const Matrix toScreen = field.matrixTo(nullptr);
    const Rect place = toScreen.around(set.place);
    if (window.scrolled && place.common(*window.scrolled) != place) return;
    if (!window.flies) texts_.push_back({&field, window.map ? window.map : elementOf(field), place});
    const std::string& text = field.text();

    if (isKey(text)) add("key", field, text, 100, "a key is shown in place of its text");

    const TextStyle& style = field.style();
    const float scale = toScreen.scale() / kUnit, drawn = set.smallest * scale;
    const float least = set.letters > kReadingLetters ? kLeastReading : kLeastLabel;
    const Rect box = field.localBounds();
    if (drawn < least - kRounding) {
      std::string why = fmt::format("{:.1f} units high, {} is the least", drawn, least);
      if (set.smallest < style.size - 0.1f) {
        const Point whole = measureText(text, style, style.wrap ? box.width : 0);
        why += fmt::format("; shrunk from {:.1f}, where it takes {:.0f} x {:.0f} of {:.0f} x {:.0f}",
                           style.size * scale, whole.x, whole.y, box.width, box.height);
      }
      add("small", field, text, least - drawn, std::move(why));
    }

    const float across = field.textWidth() - box.width, down = field.textHeight() - box.height;
    if (across > 1)
      add("cut", field, text, across,
          fmt::format("{:.0f} wider than its field of {:.0f}", across, box.width));
    else if (set.brokenWord)
      add("cut", field, text, 10, fmt::format("a word is broken in a field of {:.0f}", box.width));
    if (field.lineCount() > 1 && down > 0.2f * set.smallest)
      add("cut", field, text, down,
          fmt::format("{} lines are {:.0f} higher than their field of {:.0f}", field.lineCount(), down,
                      box.height));
    if (window.fixed)
      if (const float hidden = beyond(place, *window.fixed); hidden > kSpare)
        add("cut", field, text, hidden / kUnit, fmt::format("{:.0f} units are cut off", hidden / kUnit));
    if (const float out = beyond(place, screen_); out > kSpare && !window.flies)
      add("outside", field, text, out / kUnit, fmt::format("{:.0f} units outside the screen", out / kUnit));
  }

  static float beyond(const Rect& place, const Rect& limit) {
    return std::max({limit.x - place.x, limit.y - place.y, place.right() - limit.right(),
                     place.bottom() - limit.bottom()});
  }

  void checkTouch(DisplayObject& object, const Window& window) {
    const Rect place = object.boundsIn(nullptr);
    if (place.empty() || (window.scrolled && place.common(*window.scrolled) != place)) return;
    const bool background = place.width > screen_.width * 0.95f && place.height > screen_.height * 0.95f;
    if (background) return;
    if (const Rect art = artOf(object).common(place); !art.empty() && !window.flies)
      if (const float out = beyond(art, screen_); out > 2 * kSpare)
        add("outside", object, "", out / kUnit, fmt::format("{:.0f} units outside the screen", out / kUnit));
    const Point middle = place.common(screen_).centre();
    if (!takes(object, middle)) {
      // Its neighbours may: the mark of the one that is chosen lies on its button.
      const DisplayObject* const taker = stage_.hit(middle);
      if (taker && taker->isInside(*object.parent())) return;
      // What has appeared below a window can be pressed when that has closed.
      if (taker && (taker->name == Name("veil") || (isInHud(object) && !isInHud(*taker)))) return;
      return add("covered", object, "", kLeastTouch,
                 fmt::format("\"{}\" takes the touches on its middle", taker ? pathOf(*taker) : ""));
    }
    if (object.kind() == "button" && !object.listens("triggered"))
      add("dead", object, "", kLeastTouch, "nothing happens when it is pressed");
    const float least = kLeastTouch * kUnit;
    Point best;
    for (const float part : {0.5f, 0.25f, 0.75f}) {  // its middle may lie on a flag that sticks out
      const Point from{place.x + place.width * part, middle.y};
      if (!takes(object, from)) continue;
      const Point reached{reach(object, from, {1, 0}, least) + reach(object, from, {-1, 0}, least),
                          reach(object, from, {0, 1}, least) + reach(object, from, {0, -1}, least)};
      if (std::min(reached.x, reached.y) > std::min(best.x, best.y)) best = reached;
      if (std::min(best.x, best.y) >= least - kSpare) return;
      if (isInHud(object) && best.x >= kLeastWide.x * kUnit && best.y >= kLeastWide.y * kUnit) return;
    }
    add("touch", object, "", (least - std::min(best.x, best.y)) / kUnit,
        fmt::format("takes touches on {:.0f} x {:.0f} units, {} is the least",
                    std::min(best.x, least) / kUnit, std::min(best.y, least) / kUnit, kLeastTouch));
  }

  bool takes(const DisplayObject& object, Point place) const {
    if (!screen_.contains(place)) return false;
    const DisplayObject* const taker = stage_.hit(place);
    return taker && taker->isInside(object);
  }

  /// How far from its middle an object takes touches in one direction; more than `most` doesn't matter.
  float reach(const DisplayObject& object, Point middle, Point way, float most) const {
    float near = 0, far = most;
    for (float half = most; far - near > 0.5f; half = (near + far) / 2)
      (takes(object, middle + way * half) ? near : far) = half;
    return near;
  }

  void compare(const Shown& lower, const Shown& upper) {
    if (lower.element != upper.element) return;
    const Rect common = lower.place.common(upper.place);
    if (common.width <= kSpare || common.height <= kSpare) return;
    add("overlap", *upper.field, upper.field->text(), common.height / kUnit,
        fmt::format("lies {:.0f} x {:.0f} units over \"{}\"", common.width / kUnit, common.height / kUnit,
                    lower.field->text()));
  }

  Stage& stage_;
  const std::function<bool(const DisplayObject&)>& concerns_;
  const Rect screen_;
  std::vector<Shown> texts_;
  std::vector<LayoutFault> faults_;
};

}  // namespace

std::vector<LayoutFault> findLayoutFaults(Stage& stage,
                                          const std::function<bool(const DisplayObject&)>& concerns) {
  return LayoutCheck(stage, concerns).run();
}

}  // namespace quennary
