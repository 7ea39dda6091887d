#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "display/display_object.h"
#include "display/fonts.h"
#include "display/text_style.h"

namespace quennary {

/// Text in a box, sharp at every size: its glyphs are drawn for the pixels they cover and kept in shared
/// pages. Changing it is cheap, and an unchanged one costs only its quads.
class TextField : public DisplayObject {
 public:
  /// A width or height of 0 grows with the text.
  TextField(float width, float height, std::string_view text = {}, TextStyle style = {});
  ~TextField() override;

  void setText(std::string_view text);
  /// With <b>, <i>, <u>, <br>, <font size color face>; everything else is shown as it stands. Never for what
  /// players write.
  void setMarkup(std::string_view markup);
  const std::string& text() const;  ///< as shown, without markup
  const TextStyle& style() const;
  void setStyle(const TextStyle& style);
  void setColor(Rgb color);
  /// A sharp one is drawn with the glyphs, in the same batch, and replaces that of the style.
  void setShadow(std::optional<Shadow> shadow) override;
  void setSize(float width, float height);
  void setWidth(float width) override;
  void setHeight(float height) override;

  float textWidth() const;   ///< of the longest line, as set
  float textHeight() const;  ///< of all lines
  int lineCount() const;
  /// The bounds of a character; past the last one they have no width.
  Rect characterBounds(size_t character) const;
  /// The index at which a click at this point puts the caret.
  size_t characterAt(Point local) const;

  Rect localBounds() const override;
  std::string_view kind() const override { return "text"; }
  void draw(Renderer& renderer, const Look& parent) override;

 private:
  struct Content;
  Content& arranged() const;
  void changeBox(float width, float height);

  std::unique_ptr<Content> content_;
};

/// How large a text would be, without making one.
Point measureText(std::string_view text, const TextStyle& style, float width = 0);

}  // namespace quennary
