#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "display/display_object.h"

namespace quennary {

enum class Align : uint8_t { left, centre, right };
enum class Vertical : uint8_t { top, middle, bottom };

struct TextStyle {
  std::string font = "text";  ///< a name of Fonts: "text", "heading", ...
  float size = 20;            ///< height of a line without leading
  Rgb color = 0xE8F0F8;
  bool bold = false;
  Align align = Align::left;
  Vertical vertical = Vertical::top;
  float leading = 0;    ///< added between lines
  float spacing = 0;    ///< added between letters
  bool wrap = true;     ///< at words, or between any two characters of Chinese and Japanese
  bool shrink = false;  ///< to fit the box, down to half its size
  float shadow = 0.6f;  ///< opacity of the one-unit shadow below; 0 for none
};

/// The faces texts are set in. A name stands for a chain: the first face that has a character draws it, so
/// that one text can mix scripts. The files come from outside and are read by FreeType; a broken one leaves a
/// log line and the built-in face.
class Fonts {
 public:
  static Fonts& shared();
  /// Adds a face to the end of a name's chain.
  bool add(std::string_view name, std::string bytes, bool bold = false, int faceInFile = 0);
  void clear(std::string_view name);
  bool has(std::string_view name) const;

  struct Faces;
  Faces& faces() { return *faces_; }

 private:
  Fonts();
  ~Fonts();
  std::unique_ptr<Faces> faces_;
};

/// Text in a box, sharp at every size: its glyphs are drawn for the pixels they cover and kept in shared
/// pages.
class TextField : public DisplayObject {
 public:
  /// A width or height of 0 grows with the text.
  TextField(float width, float height, std::string_view text = {}, TextStyle style = {});
  ~TextField() override;

  void setText(std::string_view text);
  /// With <b>, <i>, <u>, <br>, <font size color face>; everything else is shown as it stands. Never for what
  /// players write.
  void setMarkup(std::string_view markup);
  const std::string& text() const;
  const TextStyle& style() const;
  void setStyle(TextStyle style);
  void setColor(Rgb color);
  void setSize(float width, float height);
  void setWidth(float width) override;
  void setHeight(float height) override;

  float textWidth() const;   ///< of the longest line, as set
  float textHeight() const;  ///< of all lines
  int lineCount() const;
  /// Where a character stands, and which one lies at a place; for carets and selections.
  Rect characterBounds(size_t character) const;
  size_t characterAt(Point local) const;

  Rect localBounds() const override;
  std::string_view kind() const override { return "text"; }
  void draw(Renderer& renderer, const Look& parent) override;

 private:
  struct Layout;
  std::unique_ptr<Layout> layout_;
};

/// How large a text would be, without making one.
Point measureText(std::string_view text, const TextStyle& style, float width = 0);

}  // namespace quennary
