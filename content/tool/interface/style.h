#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "content/tool/interface/canvas.h"
#include "content/tool/interface/icon.h"
#include "content/tool/interface/script.h"

namespace quennary {

/// How a text is set. The game draws it; the tool needs it to know whether words fit, and for its previews.
struct TextStyle {
  std::string face = "body";  ///< head, head-bold, body, bold
  float size = 20;
  uint32_t colour = 0xE8F0F8;
  float spacing = 0;  ///< between letters
  bool capitals = false;
  bool fits = true;     ///< shrinks until it fits its field
  bool wraps = false;   ///< several lines
  float shadow = 0.6f;  ///< one unit below; 0 for dark text on filled buttons
  std::string across = "left", down = "center";
};

/// Distances from the edges of a box.
struct Edges {
  float left = 0, top = 0, right = 0, bottom = 0;
};

/// A drawn part of the interface. `spread` tells how far shadows and glows reach beyond the box that it was
/// drawn for; a part that stretches keeps everything outside `fixed` (from the box's edges) as it is.
struct Part {
  Picture picture;
  float width = 0, height = 0;
  Edges spread, fixed;
  bool stretches = false;
  float density = 2;  ///< pixels for each unit; soft pictures need fewer
};

/// The style sheet: colours, text styles, and how each kind of part is drawn. See
/// content/interface/README.md.
class Style {
 public:
  /// `accent` names the colour that takes the place of the sheet's own accent; empty: none does.
  Style(const std::vector<Statement>& sheet, const Icons& icons, const std::string& accent = {});

  Ink colour(const std::string& word, const Statement& where) const {
    return readColour(word, colours_, where);
  }
  TextStyle text(const std::string& name, const Statement& where) const;
  bool hasText(const std::string& name) const { return texts_.contains(name); }
  bool hasLook(const std::string& name) const { return looks_.contains(name); }
  /// A look in a certain size. Where it can, it is drawn as small as it goes and stretches; `whole` forbids
  /// that.
  Part draw(const std::string& look, float width, float height, float density, bool whole = false) const;
  /// The same without its picture.
  Part measure(const std::string& look, float width, float height, float density, bool whole = false) const;
  /// Draws a look in its full size onto a picture.
  void drawOn(Canvas& canvas, const std::string& look, Box box, float alpha = 1) const;
  /// The size a look has when nothing else is said; 0 when it has none.
  Vec2 naturalSize(const std::string& look) const;

 private:
  struct Look {
    std::vector<Statement> steps;
    float width = 0, height = 0;
    Edges fixed, spread;
    float density = 0;  ///< 0: as fine as everything else
  };
  void learnLook(const Statement& statement);
  void learnText(const Statement& statement);
  void drawSteps(const Look& look, Canvas& canvas, const Part& part) const;

  const Icons& icons_;
  Colours colours_;
  std::map<std::string, TextStyle, std::less<>> texts_;
  std::map<std::string, Look, std::less<>> looks_;
};

}  // namespace quennary
