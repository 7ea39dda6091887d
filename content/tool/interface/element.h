#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/tool/interface/script.h"
#include "content/tool/interface/style.h"
#include "content/tool/interface/type.h"

namespace quennary {

/// One part of a window as its recipe describes it, and after layOut() with its place. Rows, columns and
/// stacks only order what is in them; everything else becomes a part of the model that the game builds.
struct Element {
  enum class Kind { order, group, text, input, image, button, frames, spin, area };
  enum class Flow { column, row, stack };
  enum class Align { unset, start, centre, end, fill };

  Kind kind = Kind::order;
  std::string name;  ///< empty: the game never asks for it
  const Statement* source = nullptr;

  // What it shows.
  std::vector<std::string> looks;  ///< looks or icons; of frames, one for each
  std::vector<std::string> labels;
  std::string icon;  ///< drawn on a button's looks
  float iconSize = 0;
  std::string colour;  ///< of icons that are shown as flat signs
  TextStyle style;
  std::string text, key;
  std::string longest;  ///< of all translations; there must be room for it
  float lineWidth = 0;  ///< set by layOut(): where a text of several lines breaks
  float alpha = 1;
  Edges touch;          ///< a button takes touches this far outside, too
  bool hidden = false;  ///< most of the time; previews leave it out
  bool rough = false;   ///< drawn with one pixel for each unit, where there are many of a kind
  bool whole = false;   ///< never stretched

  // Where it stands.
  Flow flow = Flow::stack;
  float width = 0, height = 0;  ///< 0: as large as what it holds
  bool grows = false;           ///< takes what is left in its row or column
  std::optional<Vec2> place;    ///< from the left and top; below 0 from the right and bottom
  Align across = Align::unset, down = Align::unset;
  Edges pad;
  float gap = 0;
  bool centred = false;  ///< its own coordinates begin at its centre, where it turns and grows from

  std::vector<Element> inside;
  Box box;  ///< set by layOut(), in the coordinates of the model
};

/// What a language key says in English, and its longest translation.
struct Wording {
  std::string english, longest;
};

/// Reads the lines of a window.
class ElementReader {
 public:
  using Words = std::function<Wording(const std::string& key)>;
  ElementReader(const Style& style, const Icons& icons, Words words)
      : style_(style), icons_(icons), words_(std::move(words)) {}

  Element read(const Statement& statement) const;
  std::vector<Element> read(const std::vector<Statement>& statements) const;

 private:
  bool readPlace(const Statement& line, size_t& at, Element& element) const;
  void readShown(const Statement& line, size_t& at, Element& element) const;

  const Style& style_;
  const Icons& icons_;
  Words words_;
};

/// Places everything inside a window. Returns its size.
Vec2 layOut(Element& root, const Style& style, const Type& type);

}  // namespace quennary
