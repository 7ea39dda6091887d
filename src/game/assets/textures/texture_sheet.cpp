#include "game/assets/textures/texture_sheet.h"

#include <algorithm>

namespace quennary {
namespace {

constexpr size_t kMostPageBytes = 6 << 20;  // about 3 ms where the processor draws

}  // namespace

TextureSheet::TextureSheet(int width, int height, float scale, int rows, const std::vector<Rect>& pictures,
                           bool shrinks)
    : width_(width), height_(height), scale_(scale), shrinks_(shrinks) {
  const auto stripOf = [rows](float y) { return int(y) / rows * rows; };
  const int fitting = std::max(rows, stripOf(float(kMostPageBytes / 4 / size_t(width))));
  for (int top = 0; top < height;) {
    int end = pictures.empty() ? height : top + fitting;
    for (const Rect& picture : pictures)  // one that is higher than a page
      if (stripOf(picture.y) == top) end = std::max(end, int(picture.bottom()));
    end = std::min(stripOf(float(end + rows - 1)), height);
    int next = end;
    for (const Rect& picture : pictures)
      if (const int strip = stripOf(picture.y); strip > top && strip<end&& int(picture.bottom())> end)
        next = std::min(next, strip);
    pages_.push_back({top, end - top, nullptr});
    top = next;
  }
}

size_t TextureSheet::bytes() const {
  size_t all = 0;
  for (const Page& page : pages_) all += size_t(width_) * size_t(page.height) * (shrinks_ ? 5 : 4);
  return all;
}

void TextureSheet::update(int top, const Picture& strip) {
  for (Page& page : pages_) {
    if (top < page.top || top >= page.top + page.height) continue;
    if (!page.page) page.page = TexturePage::reserve(width_, page.height, shrinks_);
    page.page->update(0, top - page.top, strip);
  }
}

void TextureSheet::setWhite(Point spot) const {
  constexpr float kAround = 2;
  for (const Page& page : pages_) {
    const float y = spot.y - float(page.top);
    const bool inside = y >= kAround && y + kAround <= float(page.height);
    page.page->whiteX = inside ? spot.x : -1;
    page.page->whiteY = inside ? y : -1;
  }
}

TexturePtr cutTexture(const TextureSheetPtr& sheet, const Rect& region, const Rect& frame, float scale) {
  if (sheet)
    for (const TextureSheet::Page& page : sheet->pages_)
      if (const float y = region.y - float(page.top); y >= 0 && y + region.height <= float(page.height))
        return std::make_shared<Texture>(std::shared_ptr<TexturePage>(sheet, page.page.get()),
                                         Rect{region.x, y, region.width, region.height}, frame, scale);
  const TexturePtr sign = placeholderTexture();
  const Rect whole = frame.empty() ? region : frame, &shown = sign->region();
  return std::make_shared<Texture>(
      sign->page(), shown,
      Rect{(shown.width - whole.width) / 2, (shown.height - whole.height) / 2, whole.width, whole.height},
      scale);
}

}  // namespace quennary
