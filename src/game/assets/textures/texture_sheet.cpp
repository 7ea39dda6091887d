#include "game/assets/textures/texture_sheet.h"

#include <algorithm>

namespace quennary {

TextureSheet::TextureSheet(const Layout& layout, bool shrinks)
    : layout_(layout),
      shrinks_(shrinks),
      pages_(size_t((layout.height + layout.pageRows - 1) / layout.pageRows)) {}

std::vector<Rect> TextureSheet::pages() const {
  std::vector<Rect> all;
  for (size_t i = 0; i < pages_.size(); ++i)
    all.push_back({0, float(int(i) * layout_.pageRows * layout_.shrunk),
                   float(layout_.width * layout_.shrunk), float(heightOf(i) * layout_.shrunk)});
  return all;
}

size_t TextureSheet::bytes() const {
  return size_t(layout_.width) * size_t(layout_.height) * (shrinks_ ? 5 : 4);
}

int TextureSheet::heightOf(size_t page) const {
  return std::min(layout_.pageRows, layout_.height - int(page) * layout_.pageRows);
}

void TextureSheet::update(int top, const Picture& strip) {
  const size_t at = size_t(top / layout_.pageRows);
  std::shared_ptr<TexturePage>& page = pages_[at];
  if (!page) page = TexturePage::reserve(layout_.width, heightOf(at), shrinks_);
  page->update(0, top % layout_.pageRows, strip);
}

void TextureSheet::setWhite(Point spot) const {
  const Point at = spot * (1 / float(layout_.shrunk));
  for (size_t i = 0; i < pages_.size(); ++i) {
    const float y = at.y - float(int(i) * layout_.pageRows);
    const bool inside = y > 0 && y < float(heightOf(i));
    pages_[i]->whiteX = inside ? at.x : -1;
    pages_[i]->whiteY = inside ? y : -1;
  }
}

TexturePtr cutTexture(const TextureSheetPtr& sheet, const Rect& region, const Rect& frame, float scale) {
  if (sheet) {
    const TextureSheet::Layout& layout = sheet->layout();
    const float shrunk = float(layout.shrunk);
    const auto converted = [shrunk](const Rect& full) {
      return Rect{full.x / shrunk, full.y / shrunk, full.width / shrunk, full.height / shrunk};
    };
    Rect here = converted(region);
    const size_t page = size_t(here.y) / size_t(layout.pageRows);
    here.y -= float(int(page) * layout.pageRows);
    // A description that belongs to another version of the file must not lead outside.
    if (page < sheet->pages_.size() && here.bottom() <= float(sheet->heightOf(page)))
      return std::make_shared<Texture>(std::shared_ptr<TexturePage>(sheet, sheet->pages_[page].get()), here,
                                       converted(frame), scale / shrunk);
  }
  const TexturePtr sign = placeholderTexture();
  const Rect whole = frame.empty() ? region : frame, &shown = sign->region();
  return std::make_shared<Texture>(
      sign->page(), shown,
      Rect{(shown.width - whole.width) / 2, (shown.height - whole.height) / 2, whole.width, whole.height},
      scale);
}

}  // namespace quennary
