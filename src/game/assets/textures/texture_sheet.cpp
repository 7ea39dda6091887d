/*
 * Cuts textures from a file that may not have come yet, and spreads its rows over pages. The store
 * sets the layout, hands over the rows and then calls settle(), which moves the sheet from empty
 * to filled or late. Until it is filled, textures that are cut show nothing or the placeholder and
 * are remembered weakly in unfilled_, so that settle() can fill the same objects later.
 */
#include "game/assets/textures/texture_sheet.h"

#include <algorithm>

namespace quennary {

bool TextureSheet::setLayout(const Layout& layout) {
  if (!pages_.empty()) return layout == layout_;
  layout_ = layout;
  // Rounded up: 1300 rows on pages of 512 give three pages, the last with 276 rows. They stay null
  // until pageAt() makes them.
  pages_.resize(size_t((layout.height + layout.pageRows - 1) / layout.pageRows));
  return true;
}

size_t TextureSheet::bytes() const {
  size_t all = 0;
  for (const auto& page : pages_)
    if (page) all += page->bytes();
  return all;
}

int TextureSheet::heightOf(size_t page) const {
  return std::min(layout_.pageRows, layout_.height - int(page) * layout_.pageRows);
}

TexturePage& TextureSheet::pageAt(int top) {
  const size_t at = size_t(top / layout_.pageRows);
  std::shared_ptr<TexturePage>& page = pages_[at];
  if (!page) page = TexturePage::reserve(layout_.width, heightOf(at), format());
  return *page;
}

void TextureSheet::update(int top, const PageRows& strip) {
  pageAt(top).update(top % layout_.pageRows, strip);
}

void TextureSheet::updateWhenDrawn(int top, TexturePage::Decode strip) {
  pageAt(top).updateWhenDrawn(top % layout_.pageRows, std::move(strip));
}

void TextureSheet::settle(bool filled) {
  const auto alive = shared_from_this();  // whatever those do who are told
  state_ = filled ? State::filled : State::late;
  // Repeated here because setWhite() only stores the spot until the sheet is filled.
  setWhite(white_);
  // A late sheet keeps its list, so that the same textures can be filled if the file comes after
  // all.
  const auto parts = filled ? std::exchange(unfilled_, {}) : unfilled_;
  for (const auto& [part, place] : parts)
    if (const auto texture = part.lock()) texture->fill(textureOf(place));
  for (const auto& callback : std::exchange(waiting_, {})) callback->last();
}

void TextureSheet::whenSettled(Scope& scope, std::function<void()> done) {
  if (state_ != State::empty) return done();
  // The callback holds the sheet, which holds the callback, until settle() takes the list out.
  waiting_.push_back(
      std::make_shared<Callback<>>(scope, [alive = shared_from_this(), done = std::move(done)] { done(); }));
}

void TextureSheet::setWhite(Point spot) {
  white_ = spot;
  if (!filled()) return;
  // With `shrunk` 2 and pages of 512 rows, a spot at y 1200 becomes 600: outside page 0, and row
  // 88 of page 1. The other pages get -1.
  const Point at = spot * (1 / float(layout_.shrunk));
  for (size_t i = 0; i < pages_.size(); ++i) {
    const float y = at.y - float(int(i) * layout_.pageRows);
    const bool inside = y > 0 && y < float(heightOf(i));
    pages_[i]->whiteX = inside ? at.x : -1;
    pages_[i]->whiteY = inside ? y : -1;
  }
}

TexturePtr TextureSheet::cut(const Rect& region, const Rect& frame, float scale) {
  const Part part{region, frame, scale};
  const auto texture = std::make_shared<Texture>(textureOf(part));
  if (!filled()) unfilled_.emplace_back(texture, part);
  return texture;
}

void TextureSheet::cutInto(const std::shared_ptr<Texture>& texture, const Rect& region, const Rect& frame,
                           float scale) {
  const Part part{region, frame, scale};
  texture->fill(textureOf(part));
  if (!filled()) unfilled_.emplace_back(texture, part);
}

Texture TextureSheet::textureOf(const Part& part) const {
  const auto onPage = [this](const std::shared_ptr<TexturePage>& page) {
    // Points to the page but shares ownership of the sheet, so that a texture keeps the whole
    // sheet alive, even while it shows only the placeholder.
    return std::shared_ptr<TexturePage>(std::const_pointer_cast<TextureSheet>(shared_from_this()),
                                        page.get());
  };
  if (filled()) {
    const float shrunk = float(layout_.shrunk);
    const auto converted = [shrunk](const Rect& full) {
      return Rect{full.x / shrunk, full.y / shrunk, full.width / shrunk, full.height / shrunk};
    };
    // With `shrunk` 2 and pages of 512 rows, a region at y 1200 moves to 600, which is row 88 of
    // page 1. The scale is divided too, so that the picture keeps its size in units.
    Rect here = converted(part.region);
    const size_t page = size_t(here.y) / size_t(layout_.pageRows);
    here.y -= float(int(page) * layout_.pageRows);
    // A description that belongs to another version of the file must not lead outside.
    if (page < pages_.size() && pages_[page] && here.bottom() <= float(heightOf(page)))
      return {onPage(pages_[page]), here, converted(part.frame), part.scale / shrunk};
  }
  // In the middle of where the picture will be. While that is on its way, there is nothing to be seen.
  const Rect whole = part.frame.empty() ? part.region : part.frame;
  const Rect shown = state_ == State::empty ? Rect{} : placeholder_->region();
  // The frame keeps the full size of the picture around what is shown: a placeholder 20 wide in a
  // picture 100 wide gives an x of -40, which centres it.
  Texture texture(
      onPage(placeholder_->page()), shown,
      Rect{(shown.width - whole.width) / 2, (shown.height - whole.height) / 2, whole.width, whole.height},
      part.scale);
  if (!filled()) texture.expectPixels();
  return texture;
}

}  // namespace quennary
