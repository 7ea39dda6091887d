/*
 * Keeps a text with its style and box, and puts off laying it out until somebody measures or draws
 * it. Setters that affect the layout store the new value and note how much has become stale;
 * arranged() then catches up and hands out the layout that measuring and drawing read. The version
 * of the shared fonts counts as input too, so a field that nobody has touched may still be set
 * again.
 */
#include "display/text.h"

#include "display/glyph_run.h"
#include "display/text_layout.h"
#include "display/text_markup.h"

namespace quennary {

struct TextField::Content {
  enum class Due { nothing, arranging, setting };  // what has to be done before it can be drawn or measured

  std::string text, markup;
  TextStyle style;
  float width = 0, height = 0;
  TextLayout layout;
  GlyphRun run;
  std::optional<GlyphRun::Shadow> shadow;
  Due due = Due::setting;
  uint32_t fonts = 0;

  // Needs the enumerators in rising order: a resize after a new text leaves the larger task
  // pending, as max(setting, arranging) is setting.
  void change(Due what) { due = std::max(due, what); }
};

TextField::TextField(float width, float height, std::string_view text, TextStyle style)
    : content_(std::make_unique<Content>()) {
  content_->text = text;
  content_->style = std::move(style);
  content_->width = width;
  content_->height = height;
}

TextField::~TextField() = default;

void TextField::setText(std::string_view text) {
  Content& c = *content_;
  // The same words that came from markup still have to be set again, to lose their spans.
  if (text == c.text && c.markup.empty()) return;
  c.text = text;
  c.markup.clear();
  c.change(Content::Due::setting);
  if (c.width <= 0 || c.height <= 0) changed();
}

void TextField::setMarkup(std::string_view markup) {
  Content& c = *content_;
  if (markup.empty()) return setText({});
  if (markup == c.markup) return;
  c.markup = markup;
  // Fills the text, so that text() is right at once; the spans are read again in arranged(), with
  // the style of that moment.
  readMarkup(markup, c.style, c.text);
  c.change(Content::Due::setting);
  if (c.width <= 0 || c.height <= 0) changed();
}

const std::string& TextField::text() const { return content_->text; }
const TextStyle& TextField::style() const { return content_->style; }

void TextField::setStyle(const TextStyle& style) {
  Content& c = *content_;
  TextStyle before = std::exchange(c.style, style);
  // With the paint taken over from the new style, a difference that is left needs a new layout:
  // red to blue at the same size compares equal and ends here.
  before.color = style.color;
  before.shadow = style.shadow;
  before.shadowColor = style.shadowColor;
  if (before == style) return;
  c.change(Content::Due::setting);
  changed();
}

void TextField::setColor(Rgb color) { content_->style.color = color; }

void TextField::setShadow(std::optional<Shadow> shadow) {
  content_->shadow.reset();
  // One shadow at a time: blurred beyond 1 it goes to DisplayObject, else it joins the glyphs, its
  // angle and distance turned into an offset (0 and 4 give 4, 0).
  if (!shadow || shadow->blur > 1) return DisplayObject::setShadow(shadow);
  DisplayObject::setShadow(std::nullopt);
  const Point offset = Point{std::cos(shadow->angle), std::sin(shadow->angle)} * shadow->distance;
  content_->shadow = {shadow->alpha, shadow->color, offset};
}

void TextField::changeBox(float width, float height) {
  Content& c = *content_;
  if (width == c.width && height == c.height) return;
  c.width = width;
  c.height = height;
  c.change(Content::Due::arranging);
  changed();
}

void TextField::setSize(float width, float height) { changeBox(width, height); }
// The width asked for includes the scale: 200 at a scaleX of 2 stores 100.
void TextField::setWidth(float width) { changeBox(scaleX != 0 ? width / scaleX : width, content_->height); }
void TextField::setHeight(float height) {
  changeBox(content_->width, scaleY != 0 ? height / scaleY : height);
}

TextField::Content& TextField::arranged() const {
  Content& c = *content_;
  const uint32_t fonts = Fonts::shared().version();
  if (c.fonts != fonts) c.due = Content::Due::setting;
  if (c.due == Content::Due::nothing) return c;
  if (c.due == Content::Due::setting) {
    std::vector<TextSpan> spans;
    if (!c.markup.empty()) spans = readMarkup(c.markup, c.style, c.text);
    c.layout.set(c.text, c.style, std::move(spans));
  }
  c.layout.arrange(c.style, c.width, c.height);
  c.run.changed();
  c.due = Content::Due::nothing;
  // The version was read before the work, so fonts that change during it cause another setting at
  // the next call.
  c.fonts = fonts;
  return c;
}

float TextField::textWidth() const { return arranged().layout.width(); }
float TextField::textHeight() const { return arranged().layout.height(); }
int TextField::lineCount() const { return int(arranged().layout.lines().size()); }

Rect TextField::characterBounds(size_t character) const {
  const TextLayout& layout = arranged().layout;
  // An index past the end, SIZE_MAX too, becomes the place after the last letter, where a caret
  // can stand.
  const size_t at = std::min(character, layout.letters().size());
  const TextLayout::Line& line = layout.lines()[layout.lineOf(at)];
  const float width = at < line.end ? layout.letters()[at].width * layout.scale() : 0;
  return {line.left + layout.offsetOf(at), line.top, width, line.height};
}

size_t TextField::characterAt(Point local) const {
  const TextLayout& layout = arranged().layout;
  const std::vector<TextLayout::Line>& lines = layout.lines();
  size_t line = 0;
  while (line + 1 < lines.size() && local.y >= lines[line + 1].top) ++line;
  return layout.nearest(lines[line], local.x - lines[line].left);
}

Rect TextField::localBounds() const {
  const Content& c = *content_;
  if (c.width > 0 && c.height > 0) return {0, 0, c.width, c.height};
  const TextLayout& layout = arranged().layout;
  return {0, 0, c.width > 0 ? c.width : layout.width(), c.height > 0 ? c.height : layout.height()};
}

void TextField::draw(Renderer& renderer, const Look& parent) {
  const Look look = lookIn(parent);
  if (look.alpha <= 0 || content_->text.empty()) return;
  // Has to be asked before arranged(), which overwrites the version. New fonts can resize a box
  // that grows with its text, though no setter has run to report it.
  const bool otherFonts = content_->fonts != 0 && content_->fonts != Fonts::shared().version();
  Content& c = arranged();
  if (otherFonts && (c.width <= 0 || c.height <= 0)) changed();
  GlyphRun::Shadow shadow = c.shadow.value_or(GlyphRun::Shadow{c.style.shadow, c.style.shadowColor});
  if (renderer.drawsMask()) shadow.alpha = 0;
  c.run.draw(renderer, look, c.layout, c.style.color, shadow);
}

Point measureText(std::string_view text, const TextStyle& style, float width) {
  static TextLayout layout;
  layout.set(text, style);
  layout.arrange(style, width, 0);
  return {layout.width(), layout.height()};
}

}  // namespace quennary
