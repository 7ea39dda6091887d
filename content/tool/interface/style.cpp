/*
 * Reads the style sheet into colours, text styles and looks, then draws looks from their stored
 * steps. Text styles resolve their colours while the sheet is read, but a look keeps its steps as
 * statements and resolves colours only when drawn, so a mistake in a step may surface late. Both
 * draw() and drawOn() call measure() first, which settles the size and stops on an unknown name,
 * and then run drawSteps(). There the area and shape set by one step stay in force for the steps
 * after it.
 */
#include "content/tool/interface/style.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace quennary {

Style::Style(const std::vector<Statement>& sheet, const Icons& icons, const std::string& accent)
    : icons_(icons) {
  // Done ahead of the main pass, so that lines which use accent get the chosen colour wherever its
  // definition stands. No other colour of the sheet is known yet, so that definition can't build
  // on one.
  if (!accent.empty())  // the colour itself may stand further below
    for (const Statement& statement : sheet)
      if (statement.kind() == "colour" && statement.word(1) == accent)
        colours_["accent"] = colour(statement.word(2), statement);
  for (const Statement& statement : sheet) {
    // Skipped, or the sheet's own accent would overwrite the one chosen above.
    if (statement.kind() == "colour" && statement.word(1) == "accent" && !accent.empty()) {
    } else if (statement.kind() == "colour") {
      colours_[statement.word(1)] = colour(statement.word(2), statement);
    } else if (statement.kind() == "text") {
      learnText(statement);
    } else if (statement.kind() == "look") {
      learnLook(statement);
    } else {
      statement.fail(fmt::format("\"{}\" is nothing a style sheet knows", statement.kind()));
    }
  }
}

void Style::learnText(const Statement& statement) {
  TextStyle style;
  for (size_t i = 2; i < statement.words.size(); ++i) {
    const std::string& word = statement.words[i];
    if (word == "like") {
      // Replaces the whole style, including what earlier words of the line have set, so it belongs
      // in front.
      style = text(statement.word(++i), statement);
    } else if (word == "head" || word == "head-bold" || word == "body" || word == "bold") {
      style.face = word;
    } else if (word == "left" || word == "center" || word == "right") {
      style.across = word;
    } else if (word == "top" || word == "middle" || word == "bottom") {
      style.down = word == "middle" ? "center" : word;
    } else if (word == "spacing") {
      style.spacing = statement.number(++i);
    } else if (word == "shadow") {
      style.shadow = statement.number(++i) / 100;
    } else if (word == "capitals") {
      style.capitals = true;
    } else if (word == "wraps") {
      // A later word can still change the place: "wraps bottom" ends at the bottom, "bottom wraps"
      // at the top.
      style.wraps = true, style.down = "top";
    } else if (std::isdigit(uint8_t(word[0]))) {
      // A word that begins with a digit is a size, so a colour can't begin with one.
      style.size = statement.number(i);
    } else {
      const Ink c = colour(word, statement);
      // Red, green and blue in one number, without the alpha: 1, 0.5 and 0 become 0xFF8000.
      style.colour = uint32_t(std::lround(c.r * 255)) << 16 | uint32_t(std::lround(c.g * 255)) << 8 |
                     uint32_t(std::lround(c.b * 255));
    }
  }
  texts_[statement.word(1)] = style;
}

TextStyle Style::text(const std::string& name, const Statement& where) const {
  const auto found = texts_.find(name);
  if (found == texts_.end()) where.fail(fmt::format("there is no text style \"{}\"", name));
  return found->second;
}

void Style::learnLook(const Statement& statement) {
  Look look;
  for (size_t i = 2; i < statement.words.size(); ++i) {
    if (statement.words[i] != "like")
      statement.fail("a look begins with its name, or with \"like\" another one");
    const auto other = looks_.find(statement.word(++i));
    if (other == looks_.end()) statement.fail(fmt::format("there is no look \"{}\" yet", statement.word(i)));
    // Takes over the other look's steps and measures; the steps below are added after its own. It
    // must stand further up in the sheet, since only looks already learned are found.
    look = other->second;
  }
  for (const Statement& step : statement.inside) {
    if (step.kind() == "size") {
      look.width = step.number(1), look.height = step.number(2);
    } else if (step.kind() == "fixed") {
      look.fixed = {step.number(1), step.number(2), step.number(3), step.number(4)};
    } else if (step.kind() == "pixels") {
      look.density = step.number(1);
    } else if (step.kind() == "room") {
      // Sets all four sides anew, even below what an earlier shadow or glow asked for. Those that
      // follow can only widen it.
      look.spread = {step.number(1), step.number(1), step.number(1), step.number(1)};
    } else {
      if (step.kind() == "shadow" || step.kind() == "glow") {
        const bool shadow = step.kind() == "shadow";
        const float reach = step.number(shadow ? 1 : 2), down = shadow ? step.number(2) : 0;
        Edges& spread = look.spread;
        spread.left = std::max(spread.left, reach), spread.right = std::max(spread.right, reach);
        // A shadow moves down, so it needs less room above and more below: reach 10 and down 4 ask
        // for 6 at the top, 14 at the bottom and 10 at the sides. The largest need of all steps
        // remains.
        spread.top = std::max(spread.top, reach - down),
        spread.bottom = std::max(spread.bottom, reach + down);
      }
      look.steps.push_back(step);
    }
  }
  looks_[statement.word(1)] = std::move(look);
}

Vec2 Style::naturalSize(const std::string& look) const {
  const auto found = looks_.find(look);
  return found == looks_.end() ? Vec2{} : Vec2{found->second.width, found->second.height};
}

Part Style::measure(const std::string& name, float width, float height, float density, bool whole) const {
  const auto found = looks_.find(name);
  if (found == looks_.end()) throw std::runtime_error(fmt::format("there is no look \"{}\"", name));
  const Look& look = found->second;

  Part part;
  part.width = width, part.height = height, part.spread = look.spread, part.fixed = look.fixed;
  // The look's own density is an upper limit; it never makes a part finer than was asked for.
  part.density = look.density > 0 ? std::min(density, look.density) : density;
  // Between the fixed edges a few pixels are enough: what lies there is even or a straight gradient.
  const Edges& f = look.fixed;
  constexpr float kMiddle = 8;
  const bool fixed = f.left + f.right + f.top + f.bottom > 0;
  if (fixed && !whole) {
    // With 12 fixed at the left and right, a width of 200 shrinks to 32, while one of 30 stays.
    // Each direction is decided for itself, so if top and bottom are 0, a height of 40 shrinks to
    // 8.
    if (width > f.left + f.right + kMiddle) part.width = f.left + f.right + kMiddle, part.stretches = true;
    if (height > f.top + f.bottom + kMiddle) part.height = f.top + f.bottom + kMiddle, part.stretches = true;
  }
  return part;
}

Part Style::draw(const std::string& name, float width, float height, float density, bool whole) const {
  Part part = measure(name, width, height, density, whole);
  density = part.density;
  // Whole pixels, so that neighbouring parts and fixed edges fall between pixels and not inside them.
  const Edges& s = part.spread;
  part.picture = Picture(int(std::lround((part.width + s.left + s.right) * density)),
                         int(std::lround((part.height + s.top + s.bottom) * density)));
  // The canvas begins at minus the spread, so that 0, 0 is the corner of the box and shadows have
  // room around it.
  Canvas canvas(part.picture, density, {-s.left, -s.top});
  // The name needs no check here, since measure() has thrown if it is unknown.
  drawSteps(looks_.find(name)->second, canvas, part);
  return part;
}

void Style::drawOn(Canvas& canvas, const std::string& name, Box box, float alpha) const {
  Part part = measure(name, box.width, box.height, canvas.density(), true);
  // Shifts the origin to the box, because the steps count from its corner: on a canvas that starts
  // at 0, 0, a box at 30, 20 gives -30, -20.
  const Vec2 corner = canvas.corner() - Vec2{box.x, box.y};
  if (alpha >= 1) {
    Canvas moved(canvas.picture(), canvas.density(), corner);
    drawSteps(looks_.find(name)->second, moved, part);
    return;
  }
  // Drawn apart and then faded as one; fading each step by itself would let the lower ones show
  // through the upper. The picture has the size of the target, so it goes back at 0, 0.
  Picture beside(canvas.picture().width(), canvas.picture().height());
  Canvas moved(beside, canvas.density(), corner);
  drawSteps(looks_.find(name)->second, moved, part);
  canvas.picture().draw(beside, 0, 0, alpha);
}

namespace {

/// From 0 to 1 along a side. Where the part stretches, all of the way lies between the fixed edges, so that
/// the gradient stays even however large the part is shown.
float along(float place, float from, float to, float fixedFrom, float fixedTo, float side, bool stretches) {
  // A part 32 wide with 12 fixed on both sides runs its gradient from 12 to 20, so the fixed edges
  // keep the plain end colours. Gradients that don't span the whole middle stay where they are.
  if (stretches && from <= fixedFrom && to >= side - fixedTo) from = fixedFrom, to = side - fixedTo;
  // The lower limit keeps an area without extent from dividing by zero.
  return std::clamp((place - from) / std::max(0.001f, to - from), 0.f, 1.f);
}

}  // namespace

void Style::drawSteps(const Look& look, Canvas& canvas, const Part& part) const {
  Box area{0, 0, part.width, part.height};
  Shape shape = cutBox(area, {});
  // A place from the left or top; below 0 from the right or bottom. A size of 0 or less ends that far from
  // there.
  const auto region = [&](const Statement& step) {
    const auto place = [](float value, float side) { return value < 0 ? side + value : value; };
    Box box{place(step.number(1), part.width), place(step.number(2), part.height), 0, 0};
    const float width = step.number(3), height = step.number(4);
    // In a part 100 wide, x = -30 starts at 70, and a width of -5 then ends at 95, which makes 25.
    box.width = width > 0 ? width : part.width + width - box.x;
    box.height = height > 0 ? height : part.height + height - box.y;
    return box;
  };
  const auto gradient = [&](const Statement& step, size_t first, bool across) -> Paint {
    const Ink from = colour(step.word(first), step);
    const std::string second = step.word(first + 1);
    // The second colour may be left out: a word that begins with a digit or a minus is already a
    // number, and the fill is then even.
    const bool two = !second.empty() && !std::isdigit(uint8_t(second[0])) && second[0] != '-';
    const Ink to = two ? colour(second, step) : from;
    // The area is copied as it stands at this step, but the part is only referred to, so the paint
    // must not outlive this call.
    return [=, &part](Vec2 p) {
      const float way = across ? along(p.x, area.x, area.right(), part.fixed.left, part.fixed.right,
                                       part.width, part.stretches)
                               : along(p.y, area.y, area.bottom(), part.fixed.top, part.fixed.bottom,
                                       part.height, part.stretches);
      return mixed(from, to, way);
    };
  };
  /// The first number behind the colours.
  const auto numbers = [](const Statement& step) {
    // For "line RED BLUE 2 1" this gives 3, for "line RED 2 1" it gives 2. Without numbers it ends
    // past the last word, and the caller's fallbacks apply.
    size_t at = 1;
    while (at < step.words.size() && !std::isdigit(uint8_t(step.words[at][0])) && step.words[at][0] != '-')
      ++at;
    return at;
  };

  for (const Statement& step : look.steps) {
    const std::string& kind = step.kind();
    if (kind == "area") {
      area = region(step);
      // A new area also drops the earlier shape and starts again as a plain box, so corners,
      // round, oval or gon have to follow it.
      shape = cutBox(area, {});
    } else if (kind == "corners") {
      shape = cutBox(area, {step.number(1), step.number(2), step.number(3), step.number(4)});
    } else if (kind == "round") {
      shape = roundBox(area, step.number(1));
    } else if (kind == "oval") {
      shape = oval(area);
    } else if (kind == "gon") {
      shape =
          gon(area.centre(), std::min(area.width, area.height) / 2, int(step.number(1)), step.number(2, 0));
    } else if (kind == "shadow") {
      canvas.shadow(shape, step.number(1), step.number(2), step.number(3) / 100);
    } else if (kind == "glow") {
      canvas.glow(shape, colour(step.word(1), step), step.number(2));
    } else if (kind == "fill" || kind == "across") {
      canvas.fill(shape, gradient(step, 1, kind == "across"));
    } else if (kind == "soft") {  // brightest in the middle, gone at the edge
      const Ink middle = colour(step.word(1), step);
      const Vec2 centre = area.centre();
      const float radius = std::min(area.width, area.height) / 2;
      canvas.fill(disc(centre, radius), [=](Vec2 p) {
        const float part = std::max(0.f, 1 - length(p - centre) / radius);
        // Level at both ends, so neither the middle nor the rim shows a crease; halfway out the
        // strength is 0.5. It fills its own disc and ignores the current shape.
        return middle.faded(part * part * (3 - 2 * part));
      });
    } else if (kind ==
               "sector") {  // sector COLOUR FROM TO: a slice of the area, in degrees clockwise from the top
      const Ink slice = colour(step.word(1), step);
      const Vec2 centre = area.centre();
      const float from = step.number(2), to = step.number(3);
      canvas.fill(shape, [=](Vec2 p) {
        // Swapping the usual arguments puts 0 at the top and 90 at the right. The result runs from
        // -180 to 180 and is brought to 0 to 360 below, so a slice across the top has to be
        // written as two, such as 350 to 360 and 0 to 10.
        float angle = std::atan2(p.x - centre.x, centre.y - p.y) * 180 / kPi;
        if (angle < 0) angle += 360;
        return angle >= from && angle < to ? slice : slice.faded(0);
      });
    } else if (kind == "light") {
      canvas.light(shape, gradient(step, 1, false));
    } else if (kind == "line") {
      const size_t at = numbers(step);
      const float width = step.number(at, 1), inset = step.number(at + 1, 0);
      // Inset 2 and width 1 cover what lies between 2 and 3 units inside the edge.
      canvas.fill(shape.grown(-inset).outlined(width), gradient(step, 1, false));
    } else if (kind == "icon") {  // icon NAME COLOUR|- SIZE [MOVED-X MOVED-Y]
      std::string given = step.word(3);
      // Reading stops at the percent sign: "80%" in an area of 50 by 40 gives 80, then 32.
      float size = std::strtof(given.c_str(), nullptr);
      if (given.ends_with('%')) size *= std::min(area.width, area.height) / 100;
      const Vec2 middle = area.centre();
      const Box box{middle.x - size / 2 + step.number(4, 0), middle.y - size / 2 + step.number(5, 0), size,
                    size};
      std::optional<Ink> flat;
      if (step.word(2) != "-") flat = colour(step.word(2), step);
      icons_.draw(canvas, step.word(1), box, flat);
    } else if (kind == "grid") {  // grid COLOUR STEP: fine lines
      const float every = step.number(2);
      const Ink colourOfLines = colour(step.word(1), step);
      const float thin = 0.5f;
      canvas.light(shape, [=](Vec2 p) {
        const auto near = [&](float v) { return std::abs(v / every - std::round(v / every)) * every; };
        const float distance = std::min(near(p.x - area.x - every / 2), near(p.y - area.y - every / 2));
        // Full strength up to 0.5 from the middle of a line, gone at 1.
        return colourOfLines.faded(std::clamp(1 - (distance - thin) * 2, 0.f, 1.f));
      });
    } else {
      step.fail(fmt::format("\"{}\" is nothing a look can do", kind));
    }
  }
}

}  // namespace quennary
