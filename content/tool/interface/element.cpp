#include "content/tool/interface/element.h"

#include <fmt/format.h>

#include <cstdlib>
#include <map>

namespace quennary {

namespace {

/// "300x52", "300x" or "x52".
bool readSize(const std::string& word, Element& element) {
  const size_t cross = word.find('x');
  if (cross == std::string::npos || word.find_first_not_of("0123456789.x") != std::string::npos) return false;
  if (cross > 0) element.width = std::strtof(word.c_str(), nullptr);
  if (cross + 1 < word.size()) element.height = std::strtof(word.c_str() + cross + 1, nullptr);
  return word.size() > 1;
}

bool isNumber(const std::string& word) {
  return !word.empty() && word.find_first_not_of("0123456789.-") == std::string::npos && word != "-";
}

/// One number for all edges, or LEFT TOP RIGHT BOTTOM.
Edges readEdges(const Statement& line, size_t& at) {
  const float first = line.number(at++);
  if (at + 2 >= line.words.size() || !isNumber(line.words[at]) || !isNumber(line.words[at + 2]))
    return {first, first, first, first};
  at += 3;
  return {first, line.number(at - 3), line.number(at - 2), line.number(at - 1)};
}

}  // namespace

std::vector<Element> ElementReader::read(const std::vector<Statement>& statements) const {
  std::vector<Element> elements;
  for (const Statement& statement : statements) elements.push_back(read(statement));
  return elements;
}

Element ElementReader::read(const Statement& line) const {
  using Kind = Element::Kind;
  using Flow = Element::Flow;
  static const std::map<std::string, Kind, std::less<>> kinds = {
      {"row", Kind::order},   {"column", Kind::order}, {"stack", Kind::order},   {"space", Kind::order},
      {"paint", Kind::image}, {"image", Kind::image},  {"group", Kind::group},   {"holder", Kind::group},
      {"text", Kind::text},   {"input", Kind::input},  {"button", Kind::button}, {"frames", Kind::frames},
      {"spin", Kind::spin},   {"area", Kind::area}};
  const auto kind = kinds.find(line.kind());
  if (kind == kinds.end()) line.fail(fmt::format("there is no part \"{}\"", line.kind()));

  Element element;
  element.kind = kind->second;
  element.source = &line;
  if (line.kind() == "row") element.flow = Flow::row;
  if (line.kind() == "column") element.flow = Flow::column;
  if (line.kind() == "holder") element.centred = true, element.across = element.down = Element::Align::centre;
  size_t at = 1;
  if (line.kind() == "space") {
    if (at < line.words.size()) {
      element.width = element.height = line.number(at++);
    } else {
      element.grows = true;
    }
  } else if (element.kind != Kind::order && line.kind() != "paint") {
    element.name = line.word(at++);
    if (element.name.empty() || element.name[0] == '"' || element.name[0] == '@')
      line.fail("its name is missing");
    if (element.name == "_") element.name.clear();
  }
  if (element.kind == Kind::text) element.style = style_.text("text", line);
  if (element.kind == Kind::input) element.style = style_.text("input", line);
  while (at < line.words.size())
    if (!readPlace(line, at, element)) readShown(line, at, element);
  element.inside = read(line.inside);
  return element;
}

bool ElementReader::readPlace(const Statement& line, size_t& at, Element& element) const {
  using Align = Element::Align;
  const std::string& word = line.words[at];
  const bool text = element.kind == Element::Kind::text || element.kind == Element::Kind::input;
  if (readSize(word, element)) {
  } else if (word == "at") {
    element.place = Vec2{line.number(at + 1), line.number(at + 2)};
    at += 2;
  } else if (word == "fill") {
    element.grows = true;
  } else if (word == "wide") {
    element.across = Align::fill;
  } else if (word == "high") {
    element.down = Align::fill;
  } else if (word == "gap") {
    element.gap = line.number(++at);
  } else if (word == "pad") {
    element.pad = readEdges(line, ++at);
    return true;
  } else if (word == "left" || word == "center" || word == "right") {
    if (text)
      element.style.across = word;
    else
      element.across = word == "left" ? Align::start : word == "right" ? Align::end : Align::centre;
  } else if (word == "top" || word == "middle" || word == "bottom") {
    if (text)
      element.style.down = word == "middle" ? "center" : word;
    else
      element.down = word == "top" ? Align::start : word == "bottom" ? Align::end : Align::centre;
  } else if (word == "centred") {
    element.centred = true;
  } else if (word == "column" && element.kind == Element::Kind::group) {
    element.flow = Element::Flow::column;
  } else if (word == "row" && element.kind == Element::Kind::group) {
    element.flow = Element::Flow::row;
  } else {
    return false;
  }
  ++at;
  return true;
}

void ElementReader::readShown(const Statement& line, size_t& at, Element& element) const {
  using Kind = Element::Kind;
  const std::string& word = line.words[at++];
  const bool text = element.kind == Kind::text || element.kind == Kind::input;
  if (word[0] == '"') {
    element.text = word.substr(1);
  } else if (word[0] == '@') {
    element.key = word.substr(1);
    Wording wording = words_(element.key);
    if (element.text.empty()) element.text = std::move(wording.english);
    element.longest = std::move(wording.longest);
  } else if (word == "alpha") {
    element.alpha = line.number(at++);
  } else if (word == "touch") {
    element.touch = readEdges(line, at);
  } else if (word == "hidden") {
    element.hidden = true;
  } else if (word == "rough") {
    element.rough = true;
  } else if (word == "whole") {
    element.whole = true;
  } else if (word == "icon") {
    element.icon = line.word(at++);
    element.iconSize = isNumber(line.word(at)) ? line.number(at++) : 32;
  } else if (word == "colour") {
    element.colour = line.word(at++);
    if (text) {
      const Ink c = style_.colour(element.colour, line);
      element.style.colour =
          uint32_t(c.r * 255 + 0.5f) << 16 | uint32_t(c.g * 255 + 0.5f) << 8 | uint32_t(c.b * 255 + 0.5f);
    }
  } else if (text && style_.hasText(word)) {
    const TextStyle before = element.style;
    element.style = style_.text(word, line);
  } else if (text && isNumber(word)) {
    element.style.size = line.number(at - 1);
  } else if (element.kind == Kind::spin && isNumber(word)) {
    element.gap = line.number(at - 1);  // how many pictures a turn
  } else if (element.kind == Kind::frames && !element.looks.empty()) {
    const size_t dots = word.find("..");  // 0..29 stands for all numbers between
    if (dots == std::string::npos) {
      element.labels.push_back(word);
    } else {
      const int last = std::atoi(word.c_str() + dots + 2);
      for (int i = std::atoi(word.c_str()); i <= last; ++i) element.labels.push_back(std::to_string(i));
    }
  } else if (!text && (style_.hasLook(word) || icons_.has(word))) {
    element.looks.push_back(word);
  } else if (element.kind == Kind::frames) {
    element.looks.push_back(word);
  } else {
    line.fail(fmt::format("what is \"{}\" here?", word));
  }
}

namespace {

using Kind = Element::Kind;
using Flow = Element::Flow;
using Align = Element::Align;

/// Measures from the inside out, then places from the outside in.
class Layout {
 public:
  Layout(const Style& style, const Type& type) : style_(style), type_(type) {}

  Vec2 measure(Element& element) const {
    Vec2 size = inner(element);
    if (element.width > 0) size.x = element.width;
    if (element.height > 0) size.y = element.height;
    element.box.width = size.x, element.box.height = size.y;
    return size;
  }

  void place(Element& element, Box box) const {
    element.box = box;
    element.lineWidth = box.width;
    const Edges& pad = element.pad;
    const Box room{box.x + pad.left, box.y + pad.top, box.width - pad.left - pad.right,
                   box.height - pad.top - pad.bottom};
    if (element.flow == Flow::stack)
      placeStack(element, room);
    else
      placeLine(element, room);
  }

 private:
  Vec2 inner(Element& element) const {
    Vec2 size;
    const bool row = element.flow == Flow::row, stack = element.flow == Flow::stack;
    int count = 0;
    for (Element& child : element.inside) {
      const Vec2 one = measure(child);
      if (child.place) {
        size.x = std::max(size.x, one.x + std::abs(child.place->x) * (child.place->x > 0));
        size.y = std::max(size.y, one.y + std::abs(child.place->y) * (child.place->y > 0));
      } else if (stack) {
        size = {std::max(size.x, one.x), std::max(size.y, one.y)};
      } else {
        const float gap = count++ ? element.gap : 0;
        size = row ? Vec2{size.x + one.x + gap, std::max(size.y, one.y)}
                   : Vec2{std::max(size.x, one.x), size.y + one.y + gap};
      }
    }
    size = size + Vec2{element.pad.left + element.pad.right, element.pad.top + element.pad.bottom};
    const Vec2 own = shown(element);
    return {std::max(size.x, own.x), std::max(size.y, own.y)};
  }

  Vec2 shown(const Element& element) const {
    switch (element.kind) {
      case Kind::text:
      case Kind::input: {
        const std::string& words = element.longest.empty() ? element.text : element.longest;
        const float line = std::ceil(element.style.size * Type::kLine + 4);
        if (!element.style.wraps) return {std::ceil(type_.width(element.style, words)) + 4, line};
        const float width = element.width > 0 ? element.width : element.lineWidth;
        if (width <= 0) return {40, line};
        const float lines = float(type_.lines(element.style, words, width).size());
        return {element.width, std::ceil(lines * element.style.size * Type::kLine) + 4};
      }
      case Kind::image:
      case Kind::button:
      case Kind::frames:
      case Kind::spin: {
        if (element.looks.empty()) return {};
        const Vec2 size = style_.naturalSize(element.looks.front());
        if (size.x > 0) return size;
        return element.kind == Kind::frames
                   ? style_.naturalSize(element.looks.front() + "." + element.labels.front())
               : style_.hasLook(element.looks.front()) ? Vec2{}
                                                       : Vec2{32, 32};
      }
      default:
        return {};
    }
  }

  /// What fills the breadth of its column or stack when nothing else is said.
  static bool fills(const Element& element, bool stack) {
    switch (element.kind) {
      case Kind::order:
        return element.flow != Flow::stack || !element.inside.empty() || stack;
      case Kind::text:
      case Kind::input:
        return true;
      case Kind::group:
        return !element.centred;
      case Kind::image:
      case Kind::frames:
      case Kind::area:
        return true;
      case Kind::button:
        return stack;
      case Kind::spin:
        return false;
    }
    return false;
  }

  static float aligned(Align align, float from, float room, float size) {
    if (align == Align::centre) return from + (room - size) / 2;
    if (align == Align::end) return from + room - size;
    return from;
  }

  void placeStack(Element& element, Box room) const {
    for (Element& child : element.inside) {
      Box box = child.box;
      if (child.place) {
        const auto at = [](float value, float from, float side) {
          return value < 0 ? from + side + value : from + value;
        };
        box.x = at(child.place->x, room.x, room.width), box.y = at(child.place->y, room.y, room.height);
        if (child.width <= 0 && (child.grows || child.across == Align::fill))
          box.width = room.right() - box.x;
        if (child.height <= 0 && (child.grows || child.down == Align::fill))
          box.height = room.bottom() - box.y;
      } else {
        const auto side = [&](Align align, float given, float natural, float all) {
          const bool fill =
              align == Align::fill || (align == Align::unset && given <= 0 && fills(child, true));
          return fill ? all : natural;
        };
        box.width = side(child.across, child.width, box.width, room.width);
        box.height = side(child.down, child.height, box.height, room.height);
        const auto middle = [](Align align) { return align == Align::unset ? Align::centre : align; };
        box.x = aligned(middle(child.across), room.x, room.width, box.width);
        box.y = aligned(middle(child.down), room.y, room.height, box.height);
      }
      place(child, box);
    }
  }

  void placeLine(Element& element, Box room) const {
    const bool row = element.flow == Flow::row;
    float used = 0, growing = 0;
    int count = 0;
    for (const Element& child : element.inside) {
      if (child.place) continue;
      used += (row ? child.box.width : child.box.height) + (count++ ? element.gap : 0);
      growing += child.grows;
    }
    const float left = (row ? room.width : room.height) - used;  // below 0: growing parts shrink
    float pen = row ? room.x : room.y;
    if (growing == 0) {
      const Align align = row ? element.across : element.down;
      if (align == Align::centre && left > 0) pen += left / 2;
      if (align == Align::end && left > 0) pen += left;
    }
    for (Element& child : element.inside) {
      Box box = child.box;
      if (child.place) {
        box.x = room.x + child.place->x, box.y = room.y + child.place->y;
        place(child, box);
        continue;
      }
      const float more = child.grows ? left / growing : 0;
      if (row) {
        box.width += more;
        const bool fill = child.down == Align::fill ||
                          (child.down == Align::unset && child.height <= 0 &&
                           (child.kind == Kind::order || child.kind == Kind::group) && fills(child, false));
        if (fill) box.height = room.height;
        box.x = pen;
        box.y =
            aligned(child.down == Align::unset ? Align::centre : child.down, room.y, room.height, box.height);
        pen += box.width + element.gap;
      } else {
        box.height += more;
        const bool fill = child.across == Align::fill ||
                          (child.across == Align::unset && child.width <= 0 && fills(child, false));
        if (fill) box.width = room.width;
        box.x = aligned(child.across, room.x, room.width, box.width);
        box.y = pen;
        pen += box.height + element.gap;
      }
      place(child, box);
    }
  }

  const Style& style_;
  const Type& type_;
};

}  // namespace

Vec2 layOut(Element& root, const Style& style, const Type& type) {
  const Layout layout(style, type);
  // Twice: only a placed text of several lines knows how high it is.
  Vec2 size = layout.measure(root);
  layout.place(root, {0, 0, size.x, size.y});
  size = layout.measure(root);
  layout.place(root, {0, 0, size.x, size.y});
  return size;
}

}  // namespace quennary
