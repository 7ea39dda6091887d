/*
 * Keeps pictures in OpenGL textures and brings them back after the graphics context was lost. Each
 * page enters itself in a common set and adds its size to a common sum for as long as it lives.
 * Its OpenGL texture is made by upload(), at once in create() and otherwise at the first update()
 * or handle(), which also decodes rows that were put off until then. contextLost() and
 * contextRestored() go through the set, so no owner has to register a page. A Texture is a region
 * of a page that it shares with others.
 */
#include "display/texture.h"

#include <GLES3/gl3.h>

#include <set>

namespace quennary {
namespace {

// Plain pointers that own nothing: the constructor puts a page in and the destructor takes it out,
// so the set keeps no page alive.
std::set<TexturePage*>& livingPages() {
  static std::set<TexturePage*> pages;
  return pages;
}

// The sum of bytes() over all living pages, counted from construction on, even while a reserved
// page has no texture yet.
size_t usedBytes = 0;
bool placeholdersShown = true;

// Leaves the new texture bound, which upload() relies on.
uint32_t makeTexture(int format, int levels, int width, int height) {
  uint32_t made = 0;
  glGenTextures(1, &made);
  glBindTexture(GL_TEXTURE_2D, made);
  glTexStorage2D(GL_TEXTURE_2D, levels, GLenum(format), width, height);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  // The hues keep this filter, since setSmooth() changes only the main texture.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  return made;
}

}  // namespace

TexturePage::TexturePage(int width, int height, PageFormat format)
    : width_(width), height_(height), format_(format) {
  livingPages().insert(this);
  usedBytes += bytes();
}

TexturePage::~TexturePage() {
  livingPages().erase(this);
  // bytes() depends only on size and format, which stay as constructed, so this takes off exactly
  // what was added.
  usedBytes -= bytes();
  // After contextLost() the handles are 0, so a late destructor doesn't delete names that a new
  // context may have given to others.
  if (handle_) glDeleteTextures(1, &handle_);
  if (hues_) glDeleteTextures(1, &hues_);
}

size_t TexturePage::bytes() const {
  const size_t pixels = size_t(width_) * size_t(height_) * (format_.subsampled ? 2 : 4);
  // A subsampled page of 1024 x 1024 takes 2 MB for brightness and alpha and 0.5 MB for hues; a
  // mipmap level adds another 0.5 MB. The hues have no such level.
  const size_t hues =
      format_.subsampled ? size_t(subsampledSize(width_)) * size_t(subsampledSize(height_)) * 2 : 0;
  return pixels + (format_.mipmap ? pixels / 4 : 0) + hues;
}

std::shared_ptr<TexturePage> TexturePage::create(Picture picture, Refill refill) {
  std::shared_ptr<TexturePage> page(new TexturePage(picture.width, picture.height));
  page->upload(picture.pixels.data());
  // Must follow upload(), which reads these pixels, and come before `refill` is moved away.
  if (!refill) page->kept_ = std::move(picture.pixels);
  page->refill_ = std::move(refill);
  return page;
}

std::shared_ptr<TexturePage> TexturePage::create(int width, int height) {
  std::shared_ptr<TexturePage> page(new TexturePage(width, height));
  page->refill_ = [width, height] { return Picture(width, height); };
  // New storage has undefined contents, so the zeros are really sent. The refill above gives zeros
  // too: what was drawn in later is not brought back.
  page->upload(Picture(width, height).pixels.data());
  return page;
}

std::shared_ptr<TexturePage> TexturePage::reserve(int width, int height, PageFormat format) {
  return std::shared_ptr<TexturePage>(new TexturePage(width, height, format));
}

uint32_t TexturePage::handle() {
  if (!handle_) upload(nullptr);
  // The list is emptied before the loop, so each decoder runs once, even one that returns nothing,
  // and may add new rows without disturbing the loop.
  for (const auto& [y, decode] : std::exchange(undrawn_, {}))
    if (std::optional<Picture> rows = decode()) update(y, PageRows(std::move(*rows), format_));
  return handle_;
}

void TexturePage::upload(const uint8_t* pixels) {
  // Made first, so that the main texture is the one bound when the pixels are sent.
  if (format_.subsampled) hues_ = makeTexture(GL_RG8, 1, subsampledSize(width_), subsampledSize(height_));
  handle_ = makeTexture(format_.subsampled ? GL_RG8 : GL_RGBA8, format_.mipmap ? 2 : 1, width_, height_);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  if (pixels) glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  // A new texture knows nothing of an earlier setSmooth(); this applies the remembered choice.
  setSmooth(smooth_);
}

void TexturePage::update(int x, int y, const Picture& part) {
  // A part that reaches over an edge is dropped whole, not clipped.
  if (x < 0 || y < 0 || x + part.width > width_ || y + part.height > height_ || part.empty()) return;
  if (!handle_) upload(nullptr);
  glBindTexture(GL_TEXTURE_2D, handle_);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE,
                  part.pixels.data());
  // Only pages made from a picture without a refill have a copy. It must follow each change, or a
  // restored context would show the old pixels.
  if (kept_.empty()) return;
  for (int row = 0; row < part.height; ++row)
    std::copy_n(part.at(0, row), size_t(part.width) * 4,
                &kept_[(size_t(y + row) * size_t(width_) + size_t(x)) * 4]);
}

void TexturePage::update(int y, const PageRows& rows) {
  if (rows.width != width_ || y < 0 || y + rows.height > height_) return;
  if (!handle_) upload(nullptr);
  const GLenum parts = format_.subsampled ? GL_RG : GL_RGBA;
  // OpenGL expects rows padded to four bytes by default, but two bytes a pixel at a width of 3
  // make rows of 6.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glBindTexture(GL_TEXTURE_2D, handle_);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, width_, rows.height, parts, GL_UNSIGNED_BYTE, rows.pixels.data());
  // Level 1 and the hues exist only if the page's format has them, so the rows must be made in
  // that same format. Of 5 rows, 2 go to this level but 3 to the hues.
  if (!rows.half.empty())
    glTexSubImage2D(GL_TEXTURE_2D, 1, 0, y / 2, width_ / 2, rows.height / 2, parts, GL_UNSIGNED_BYTE,
                    rows.half.data());
  if (rows.hues.empty()) return;
  glBindTexture(GL_TEXTURE_2D, hues_);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y / 2, subsampledSize(width_), subsampledSize(rows.height), GL_RG,
                  GL_UNSIGNED_BYTE, rows.hues.data());
}

void TexturePage::setSmooth(bool smooth) {
  smooth_ = smooth;
  if (!handle_) return;
  const GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
  glBindTexture(GL_TEXTURE_2D, handle_);
  // With a mipmap level, `smooth` decides only how the page looks enlarged.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, format_.mipmap ? GL_LINEAR_MIPMAP_LINEAR : filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

size_t TexturePage::bytesInUse() { return usedBytes; }

void TexturePage::contextLost() {
  // Nothing is deleted, as the textures went with their context. This must come before
  // contextRestored(), which overwrites the handles.
  for (TexturePage* page : livingPages()) page->handle_ = page->hues_ = 0;
}

void TexturePage::contextRestored() {
  for (TexturePage* page : livingPages()) {
    const Picture again = page->refill_ ? page->refill_() : Picture();
    // upload() reads as many bytes as the page's own size asks for, so a picture of another size
    // must not get there. An empty one fails here too and leads to the copy.
    if (again.width == page->width_ && again.height == page->height_) {
      page->upload(again.pixels.data());
    } else if (!page->kept_.empty()) {
      page->upload(page->kept_.data());
    } else {
      page->upload(nullptr);
      // Clears the undefined storage, in the page's own format.
      page->update(0, PageRows(Picture(page->width_, page->height_), page->format_));
    }
  }
}

Texture::Texture(std::shared_ptr<TexturePage> page, Rect region, Rect frame, float scale)
    : page_(std::move(page)), region_(region), scale_(scale) {
  const bool trimmed = frame.width > 0 && frame.height > 0;
  width_ = (trimmed ? frame.width : region.width) / scale;
  height_ = (trimmed ? frame.height : region.height) / scale;
  // A region of 100 x 60 with the frame {-10, -5, 128, 80} at scale 2 is shown as 64 x 40, with
  // its pixels at 5, 2.5 and 50 x 30 large.
  inner_ = {trimmed ? -frame.x / scale : 0, trimmed ? -frame.y / scale : 0, region.width / scale,
            region.height / scale};
}

TexturePtr Texture::whole(Picture picture) {
  const Rect all{0, 0, float(picture.width), float(picture.height)};
  return std::make_shared<Texture>(TexturePage::create(std::move(picture)), all);
}

void Texture::fill(const Texture& with) {
  // The assignment replaces filling_ as well, so the signal is held here and raised last, when
  // listeners already find the new page and size.
  const auto filling = filling_;
  *this = with;
  if (filling) (*filling)();
}

void showPlaceholders(bool shown) { placeholdersShown = shown; }

TexturePtr placeholderTexture() {
  // Shared while somebody holds it, and drawn anew after the last one lets go. A change by
  // showPlaceholders() shows only then.
  static std::weak_ptr<const Texture> kept;
  if (TexturePtr texture = kept.lock()) return texture;
  Picture picture(32, 32);
  // Without the sign the loop is skipped and the picture stays transparent.
  for (int y = 0; y < 32 && placeholdersShown; ++y)
    for (int x = 0; x < 32; ++x) {
      // Diagonal stripes, four steps of x + y each: a sum of 3 is in a bright one, 6 in a dark
      // one, 9 in a bright one again.
      const bool edge = x == 0 || y == 0 || x == 31 || y == 31, stripe = (x + y) / 4 % 2 == 0;
      uint8_t* pixel = picture.at(x, y);
      pixel[0] = edge || stripe ? 208 : 32;
      pixel[1] = edge || stripe ? 64 : 24;
      pixel[2] = edge || stripe ? 176 : 40;
      pixel[3] = 255;
    }
  TexturePtr texture = Texture::whole(std::move(picture));
  kept = texture;
  return texture;
}

}  // namespace quennary
