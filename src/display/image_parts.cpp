#include <optional>

#include "display/image.h"

namespace quennary {

/// For the images that are more than one whole picture: nine parts, tiles, or cut off.
struct Image::Parts {
  std::optional<Rect> grid;
  std::optional<Point> tile, shown;
  Point offset, size;  // size: given by hand, 0 while it follows the texture
};

Image::Image(TexturePtr texture) { setTexture(std::move(texture)); }
Image::~Image() = default;

Image::Parts& Image::parts() {
  if (!parts_) parts_ = std::make_unique<Parts>();
  return *parts_;
}

void Image::setTexture(TexturePtr texture) {
  texture_ = texture ? std::move(texture) : placeholderTexture();
  if (!filling_.empty()) filling_.reset();
  if (!texture_->filled()) texture_->filling().connect(filling_, [this] { setTexture(texture_); });
  page_ = texture_->page().get();
  const float width = width_, height = height_;
  measure();
  if (widthGiven_ && width_ > 0) scaleX *= width / width_;
  if (heightGiven_ && height_ > 0) scaleY *= height / height_;
  changed();
}

void Image::measure() {
  const Rect &region = texture_->region(), &inner = texture_->inner();
  u0_ = page_->across(region.x), u1_ = page_->across(region.right());
  v0_ = page_->down(region.y), v1_ = page_->down(region.bottom());
  left_ = inner.x, top_ = inner.y, right_ = inner.right(), bottom_ = inner.bottom();
  width_ = texture_->width(), height_ = texture_->height();
  if (parts_ && parts_->size.x > 0) width_ = parts_->size.x;
  if (parts_ && parts_->size.y > 0) height_ = parts_->size.y;
  if (parts_ && parts_->shown)
    width_ = std::min(width_, parts_->shown->x), height_ = std::min(height_, parts_->shown->y);
}

void Image::setSize(float width, float height) {
  setWidth(width);
  setHeight(height);
}

void Image::refit() {
  scaleX = scaleY = 1;
  widthGiven_ = heightGiven_ = false;
  if (parts_) parts_->size = {};
  measure();
}

void Image::setWidth(float width) {
  if (!parts_ || (!parts_->grid && !parts_->tile)) {
    widthGiven_ = true;
    return DisplayObject::setWidth(width);
  }
  parts_->size.x = scaleX != 0 ? width / std::abs(scaleX) : width;
  measure();
}

void Image::setHeight(float height) {
  if (!parts_ || (!parts_->grid && !parts_->tile)) {
    heightGiven_ = true;
    return DisplayObject::setHeight(height);
  }
  parts_->size.y = scaleY != 0 ? height / std::abs(scaleY) : height;
  measure();
}

void Image::setGrid(const Rect& inner) {
  parts().grid = inner;
  measure();
}

void Image::setTiles(float tileWidth, float tileHeight) {
  parts().tile =
      Point{tileWidth > 0 ? tileWidth : texture_->width(), tileHeight > 0 ? tileHeight : texture_->height()};
  measure();
}

void Image::setTileOffset(float x, float y) { parts().offset = {x, y}; }

void Image::crop(float width, float height) {
  parts().shown = Point{std::max(0.f, width), std::max(0.f, height)};
  measure();
}

Property Image::property(std::string_view named) {
  const auto shown = [this] {
    return parts_ && parts_->shown ? *parts_->shown : Point{texture_->width(), texture_->height()};
  };
  if (named == "clipWidth")
    return {[=] { return double(shown().x); }, [=, this](double value) { crop(float(value), shown().y); }};
  if (named == "clipHeight")
    return {[=] { return double(shown().y); }, [=, this](double value) { crop(shown().x, float(value)); }};
  return DisplayObject::property(named);
}

namespace {

/// Draws a part of a texture, both in its units, stretched to a place, as far as that lies within `shown`.
/// What is trimmed away stays empty.
void drawPart(Renderer& renderer, const Look& whole, const Texture& texture, const Rect& part,
              const Rect& place, Point shown) {
  if (part.empty() || place.empty()) return;
  const float across = place.width / part.width, down = place.height / part.height;
  const Rect &region = texture.region(), &inner = texture.inner();
  // The corners come from the place itself: by way of the texture, a hair's breadth that is stretched a long
  // way would end a little beside its neighbour, and a line would shine through.
  const Rect filled{place.x + (inner.x - part.x) * across, place.y + (inner.y - part.y) * down,
                    inner.width * across, inner.height * down};
  const Rect area = place.common({0, 0, shown.x, shown.y}).common(filled);
  if (area.empty()) return;
  const Rect kept{part.x + (area.x - place.x) / across, part.y + (area.y - place.y) / down,
                  area.width / across, area.height / down};
  TexturePage& page = *texture.page();
  const float scale = texture.scale();
  // Where it stretches, the colours go from the middle of the first pixel to that of the last: a single one
  // stays plain, and nothing of its neighbours comes in.
  const auto drawnIn = [&](float at, float from, float size, float stretch) {
    const float middle = from + size / 2;
    return stretch < 1.01f ? at : middle + (at - middle) * std::max(0.f, 1 - 1 / (size * scale));
  };
  const auto u = [&](float at) {
    const float x = drawnIn(at, part.x, part.width, across);
    return page.across(region.x + (x - inner.x) * scale);
  };
  const auto w = [&](float at) {
    const float y = drawnIn(at, part.y, part.height, down);
    return page.down(region.y + (y - inner.y) * scale);
  };
  const uint16_t u0 = u(kept.x), u1 = u(kept.right()), v0 = w(kept.y), v1 = w(kept.bottom());
  Look look = whole;
  do {
    Vertex* const v = renderer.quads(page, look.blend);
    const uint32_t color = look.color();
    const auto corner = [&](float x, float y, uint16_t uu, uint16_t vv) {
      const Point p = look.matrix({x, y});
      return Vertex{p.x, p.y, uu, vv, color};
    };
    v[0] = corner(area.x, area.y, u0, v0);
    v[1] = corner(area.right(), area.y, u1, v0);
    v[2] = corner(area.right(), area.bottom(), u1, v1);
    v[3] = corner(area.x, area.bottom(), u0, v1);
  } while (look.bright && look.another());
}

struct Strip {
  float from, size, place, length;
};

/// Cuts one direction into edge, middle and edge. Where the image is smaller than both edges, they shrink
/// alike.
void cut(Strip (&strips)[3], float whole, float inner, float innerSize, float length) {
  if (inner <= 0 && innerSize <= 0) innerSize = whole;
  const float before = std::clamp(inner, 0.f, whole), after = std::max(0.f, whole - before - innerSize);
  const float shrink = before + after > length && before + after > 0 ? length / (before + after) : 1;
  // A middle without width still fills the gap: it repeats the line between the edges.
  const float middle = std::max(innerSize, 0.01f);
  strips[0] = {0, before, 0, before * shrink};
  strips[1] = {std::min(before, whole - middle), middle, before * shrink,
               std::max(0.f, length - (before + after) * shrink)};
  strips[2] = {whole - after, after, length - after * shrink, after * shrink};
}

}  // namespace

void Image::drawParts(Renderer& renderer, const Look& look) {
  const Texture& texture = *texture_;
  const float wide = texture.width(), high = texture.height();
  const Point shown{width_, height_};  // the rest is cropped
  const Point size{parts_->size.x > 0 ? parts_->size.x : wide, parts_->size.y > 0 ? parts_->size.y : high};
  if (parts_->tile) {
    const Point tile = *parts_->tile;
    const auto first = [](float offset, float size) {
      return std::fmod(std::fmod(offset, size) + size, size) - size;
    };
    for (float y = first(parts_->offset.y, tile.y); y < height_; y += tile.y)
      for (float x = first(parts_->offset.x, tile.x); x < width_; x += tile.x)
        drawPart(renderer, look, texture, {0, 0, wide, high}, {x, y, tile.x, tile.y}, shown);
  } else if (parts_->grid) {
    Strip across[3], down[3];
    cut(across, wide, parts_->grid->x, parts_->grid->width, size.x);
    cut(down, high, parts_->grid->y, parts_->grid->height, size.y);
    for (const Strip& row : down)
      for (const Strip& column : across)
        if (row.size > 0 && column.size > 0)
          drawPart(renderer, look, texture, {column.from, row.from, column.size, row.size},
                   {column.place, row.place, column.length, row.length}, shown);
  } else {
    drawPart(renderer, look, texture, {0, 0, wide, high}, {0, 0, wide, high}, shown);
  }
}

}  // namespace quennary
