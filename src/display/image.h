#pragma once

#include <memory>

#include "display/display_object.h"
#include "display/texture.h"

namespace quennary {

/// Shows a texture, at the texture's size unless it is given another.
class Image : public DisplayObject {
 public:
  explicit Image(TexturePtr texture);
  ~Image() override;

  const TexturePtr& texture() const { return texture_; }
  /// Takes the new texture's size, unless this image has been given one of its own.
  void setTexture(TexturePtr texture);

  /// Stretches to this size, by its scale where it has neither grid nor tiles.
  void setSize(float width, float height);
  /// Resets the size to the texture's.
  void refit();
  void setWidth(float width) override;
  void setHeight(float height) override;

  /// Nine parts: `inner` (in the texture's units) stretches, the edges keep their size. An inner part without
  /// width or height stretches at that line; at 0 without size, that direction stretches as a whole.
  void setGrid(const Rect& inner);
  /// Repeats the texture over its size in steps of a tile (0: the texture's own size), begun at an offset
  /// that may be changed each frame.
  void setTiles(float tileWidth = 0, float tileHeight = 0);
  void setTileOffset(float x, float y);
  /// Shows only this much of it from the left and the top, without scaling.
  void crop(float width, float height);

  Rect localBounds() const override { return {0, 0, width_, height_}; }
  Property property(std::string_view named) override;
  std::string_view kind() const override { return "image"; }
  void draw(Renderer& renderer, const Look& parent) override;

 private:
  struct Parts;  // grid, tiles, crop
  Parts& parts();
  void measure();
  void put(Renderer& renderer, const Matrix& matrix, Blend mode, uint32_t color) const;
  void drawParts(Renderer& renderer, const Look& look);

  TexturePage* page_ = nullptr;
  float left_ = 0, top_ = 0, right_ = 0, bottom_ = 0;  // where the pixels lie
  uint16_t u0_ = 0, v0_ = 0, u1_ = 0, v1_ = 0;
  float width_ = 0, height_ = 0;
  TexturePtr texture_;
  std::unique_ptr<Parts> parts_;
  bool widthGiven_ = false, heightGiven_ = false;
  Scope filling_;  // while the texture's pixels are on their way
};

/// A rectangle of one colour. With alpha 0 it is an area that takes touches.
class Quad : public DisplayObject {
 public:
  Quad(float width, float height, Rgb color = kWhite, float opacity = 1);

  void setSize(float width, float height) { width_ = width, height_ = height; }
  void setWidth(float width) override { width_ = scaleX != 0 ? width / scaleX : width; }
  void setHeight(float height) override { height_ = scaleY != 0 ? height / scaleY : height; }
  Rect localBounds() const override { return {0, 0, width_, height_}; }
  std::string_view kind() const override { return "quad"; }
  void draw(Renderer& renderer, const Look& parent) override;

 private:
  float width_, height_;
};

}  // namespace quennary
