/*
 * Gathers the quads of a frame in vertex memory, next to a list of draws that says with which
 * page, blend mode, clip, mask and matrix each run of them is drawn. The list is played when the
 * memory is full, when layers run short, and when the frame is read or ended. Whatever changes the
 * state first draws the sorted piles, which belong to the old state, and then forgets the current
 * page, so that the next quads open a new batch. Each push needs its pop before end().
 */
#include "display/renderer.h"

#include <GLES3/gl3.h>

#include <stdexcept>

#include "display/glyph_pages.h"
#include "display/renderer_graphics.h"

namespace quennary {
namespace {

// From six layers on, findLayer() first tries to free old ones before it adds another. The first
// two are made only as large as needed.
constexpr size_t kMostLayers = 6, kSmallLayers = 2;
constexpr int kLayerStep = 64;         // pixels
constexpr uint64_t kLongUnused = 600;  // pictures

}  // namespace

// One clip is there from the start, so clip() has something to return before the first begin().
Renderer::Renderer() : clips_{Rect{}}, graphics_(std::make_unique<Graphics>()) {}
Renderer::~Renderer() = default;

// Staying on the current page saves a batch. Right after breakBatch() there is none, and the plain
// white page is taken.
TexturePage& Renderer::solidPage() const { return page_ && page_->whiteX >= 0 ? *page_ : *graphics_->white; }

// Both begin() set drawnInto before they call this, as the direction of the rows depends on it.
void Renderer::start(int width, int height) {
  Graphics& g = *graphics_;
  ++frameNumber_;
  intoTexture_ = g.drawnInto != nullptr;
  width_ = width;
  height_ = height;
  clips_.assign(1, Rect{0, 0, float(width), float(height)});
  matrices_.clear();
  g.matrices.clear();
  surface_ = {};
  outer_.clear();
  // In frame 1200 this drops the layers last used before frame 600. It must happen between frames,
  // since dropping changes the numbers of the layers that stay.
  if (frameNumber_ % kLongUnused == 0) g.dropLayers(frameNumber_ - kLongUnused);
  for (Graphics::Layer& layer : g.layers) layer.taken.clear();
  counts_ = {};
  sorting_ = depth_ = 0;
  overlapBits_ = 0;
  g.pilesUsed = 0;
  g.diverted.reset();
  page_ = nullptr;
  // With both null fits() fails, so the first quads() goes to change() for memory.
  next_ = end_ = nullptr;
  glViewport(0, 0, width, height);
  glDisable(GL_SCISSOR_TEST);
}

void Renderer::begin(int width, int height, Rgb background) {
  graphics_->drawnInto.reset();
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  start(width, height);
  // The colour is 0xRRGGBB: in 0x336699 red is 51, which gives 0.2.
  glClearColor(float(background >> 16 & 255) / 255, float(background >> 8 & 255) / 255,
               float(background & 255) / 255, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::begin(const std::shared_ptr<TexturePage>& target) {
  graphics_->drawnInto = target;
  graphics_->attach(*target);
  start(target->width(), target->height());
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

// Called by quads() when page or mode differ or the room is used up. In a sorted stretch the quads
// go to a pile instead.
void Renderer::change(TexturePage& page, Blend mode, size_t count) {
  using Program = Graphics::Program;
  Graphics& g = *graphics_;
  if (sorting_ > 0) return openPile(page, mode, count);
  if (!fits(count)) {
    flush();
    const size_t room = g.vertices->partSize() / sizeof(Vertex) / 4;
    // A frame that did not fit the part it had needs a larger buffer from now on.
    if (g.begun || count > room) g.allocate(std::max(room * 2, count));
    g.begun = next_ = static_cast<Vertex*>(g.vertices->begin());
    if (!next_) throw std::runtime_error("The graphics system gives no memory for the picture.");
    // Rounded down to whole quads.
    end_ = next_ + g.vertices->partSize() / sizeof(Vertex) / 4 * 4;
  }
  openBatch();
  page_ = &page;
  blend_ = mode;
  Graphics::Draw& draw = g.draws.back();

  // Only the alpha of a mask's shape counts, so it goes without the colour matrix.
  const bool masked = surface_.mask != kNone, mixed = !matrices_.empty() && !surface_.shape;
  // page_ remains the page that was asked for even if white is shown, so further quads for it
  // still join the batch.
  TexturePage& shown = decodesArt || page.decoded() ? page : *g.white;
  draw.page = shown.handle();
  draw.hues = shown.hues();
  // What replaces the ground does so only as far as the mask shows it.
  draw.blend = masked && mode == Blend::none ? Blend::normal : mode;
  draw.program = mixed ? (masked ? Program::maskedMatrix : Program::matrix)
                       : (masked ? Program::masked : Program::plain);
  // Draws are played later, so they keep the number of their matrix. The newest in the list has to
  // be the one that holds now.
  if (mixed) draw.matrix = uint32_t(g.matrices.size() - 1);
}

void Renderer::openBatch() {
  Graphics& g = *graphics_;
  closeBatch();
  Graphics::Draw& draw = g.draws.emplace_back();
  draw.first = size_t(next_ - g.begun) / 4;
  draw.target = int8_t(surface_.target), draw.mask = int8_t(surface_.mask);
  const Rect& clip = clips_.back();
  // Edges are rounded, not sizes, so that clips which share an edge at 10.4 both meet at 10.
  const int left = int(std::lround(clip.x)), top = int(std::lround(clip.y));
  const int right = int(std::lround(clip.right())), bottom = int(std::lround(clip.bottom()));
  // OpenGL counts the rows of the frame from the bottom: at height 600 a clip from 100 to 150
  // starts at 450. Textures are drawn with their first row first.
  draw.clip[0] = left, draw.clip[1] = g.drawnInto ? top : height_ - bottom;
  draw.clip[2] = std::max(0, right - left), draw.clip[3] = std::max(0, bottom - top);
}

void Renderer::closeBatch() {
  Graphics& g = *graphics_;
  if (!g.draws.empty()) {
    Graphics::Draw& last = g.draws.back();
    last.count = size_t(next_ - g.begun) / 4 - last.first;
    // colored_ gathers the inverted colours, so it is zero only if each was told to be full white.
    // Quads whose colour was not told count as coloured.
    if (!colored_ && last.program == Graphics::Program::plain) last.program = Graphics::Program::white;
  }
  colored_ = 0;
}

void Renderer::flush() {
  Graphics& g = *graphics_;
  // Without a part no quads are waiting; a draw that only clears a layer stays in the list for the
  // next flush.
  if (!g.begun) return;
  // Has to come before play(), which draws from the glyph pages.
  if (glyphs) glyphs->upload();
  const size_t written = size_t(next_ - g.begun);
  closeBatch();
  // The offset is in bytes and play() wants a quad number: at 16 bytes per vertex, byte 2097152 is
  // quad 32768.
  const size_t offset = g.vertices->finish(written * sizeof(Vertex));
  g.play(g.draws, offset / sizeof(Vertex) / 4, width_, height_);
  counts_.quads += written / 4;
  counts_.draws += g.draws.size();
  g.draws.clear();
}

void Renderer::finishPart() {
  drawPiles();
  flush();
  // Left set, it would make change() believe that the frame had outgrown its part, and enlarge the
  // buffer.
  graphics_->begun = nullptr;
  next_ = end_ = nullptr;
  page_ = nullptr;
}

void Renderer::end() {
  finishPart();
  if (graphics_->drawnInto) graphics_->detach();
  graphics_->drawnInto.reset();
}

void Renderer::pushClip(const Rect& pixels) {
  drawPiles();
  const Rect inner = clips_.back().common(pixels);
  // A clip that changes nothing keeps the batch going.
  if (!(inner == clips_.back())) breakBatch();
  clips_.push_back(inner);
}

void Renderer::popClip() {
  drawPiles();
  // Needs a clip below the top one; that of the whole frame must stay.
  if (!(clips_[clips_.size() - 2] == clips_.back())) breakBatch();
  clips_.pop_back();
}

/// A layer with this area free. Not the one that is drawn on, nor the one looked through: OpenGL can't do
/// both with one texture.
int Renderer::findLayer(const Rect& area) {
  std::vector<Graphics::Layer>& layers = graphics_->layers;
  // Layers count rows as OpenGL does. In a frame of height 600 an area at 100 with height 50
  // covers rows 450 to 500.
  const float from = intoTexture_ ? area.y : float(height_) - area.bottom();
  const int left = int(area.x), right = int(std::ceil(area.right()));
  const int top = int(from), bottom = int(std::ceil(from + area.height));
  const auto covers = [&](const Graphics::Layer& layer) {
    return left >= layer.x && top >= layer.y && right <= layer.x + layer.page->width() &&
           bottom <= layer.y + layer.page->height();
  };
  // An area stays taken even after its mask or group is popped. play() draws all layers before the
  // frame, so a second mask there would replace the first before the frame had looked through it.
  const auto find = [&] {
    for (size_t i = 0; i < layers.size(); ++i)
      if (int(i) != surface_.target && int(i) != surface_.mask && covers(layers[i]) &&
          std::none_of(layers[i].taken.begin(), layers[i].taken.end(),
                       [&](const Rect& taken) { return taken.overlaps(area); }))
        return int(i);
    return kNone;
  };
  int found = find();
  if (found == kNone && layers.size() >= kMostLayers) {
    // Those whose masks and groups are done are free again once that is drawn.
    finishPart();
    finish();
    for (size_t i = 0; i < layers.size(); ++i) {
      // Layers that the current surface or an outer one still draws on or looks through keep their
      // areas.
      const auto needs = [&](const Surface& surface) {
        return surface.target == int(i) || surface.mask == int(i);
      };
      if (!needs(surface_) && std::none_of(outer_.begin(), outer_.end(), needs)) layers[i].taken.clear();
    }
    found = find();
  }
  if (found == kNone) {
    // Most frames only have a small mask or two. What moves or is one of many gets all the room it may need.
    const auto begin = [](int at) { return at / kLayerStep * kLayerStep; };
    // With steps of 64, an area from 100 to 150 gets room from 64 to 192, but not beyond the
    // picture.
    const auto end = [](int at, int most) {
      return std::min(most, (at + kLayerStep - 1) / kLayerStep * kLayerStep);
    };
    if (layers.size() < kSmallLayers)
      graphics_->addLayer(begin(left), begin(top), end(right, width_), end(bottom, height_));
    else
      graphics_->addLayer(0, 0, width_, height_);
    found = int(layers.size()) - 1;
  }
  layers[size_t(found)].taken.push_back(area);
  layers[size_t(found)].lastUsed = frameNumber_;
  return found;
}

/// False when nothing of it can be seen. leave() belongs to it in either case.
bool Renderer::enterLayer(const Rect& pixels, bool shape) {
  // Rounded outwards to whole pixels, 10.3 to 20.6 becoming 10 to 21, so that the pixels of the
  // layer and the picture coincide.
  const float left = std::floor(pixels.x), top = std::floor(pixels.y);
  pushClip({left, top, std::ceil(pixels.right()) - left, std::ceil(pixels.bottom()) - top});
  outer_.push_back(surface_);
  breakBatch();
  if (clip().empty()) return false;
  // A shape is drawn through the mask that it stands in; a group is shown through it when it is done.
  surface_ = {findLayer(clip()), shape ? surface_.mask : kNone, shape};
  // This draw gets no quads. It only tells play() to clear the area, which may hold something
  // older; what follows opens its own batch.
  openBatch();
  graphics_->draws.back().clears = true;
  return true;
}

void Renderer::leave() {
  drawPiles();
  surface_ = outer_.back();
  outer_.pop_back();
  popClip();
  // Needed even if the clip was the same, because the surface has changed.
  breakBatch();
}

bool Renderer::beginMask(const Rect& pixels) { return enterLayer(pixels, true); }

void Renderer::endMask() {
  drawPiles();
  const Surface& outer = outer_.back();
  // The layer just drawn on becomes the mask, and drawing returns to the outer target. An outer
  // mask is already contained in it, as the shape was drawn through that one.
  surface_ = {outer.target, surface_.target, outer.shape};
  breakBatch();
}

void Renderer::popMask() { leave(); }

void Renderer::pushGroup(const Rect& pixels) { enterLayer(pixels, false); }

void Renderer::popGroup(float alpha, Blend blend) {
  // Both are read before leave() takes them away. If the group was empty, the layer number is that
  // of the outer surface, but then nothing below uses it.
  const Rect area = clip();
  const int layer = surface_.target;
  leave();
  if (area.empty()) return;
  // Its colours have been through the matrix already.
  std::vector<ColorMatrix> none;
  std::swap(matrices_, none);
  const Graphics::Layer& from = graphics_->layers[size_t(layer)];
  TexturePage& page = *from.page;
  const auto across = [&](float x) { return page.across(x - float(from.x)); };
  // With height 600, a layer at row 448 and an area from 100 to 150, its top lies at row 52 of the
  // layer and its bottom at row 2.
  const auto down = [&](float y) {
    return page.down((intoTexture_ ? y : float(height_) - y) - float(from.y));
  };
  Look look;
  look.alpha = alpha, look.blend = blend;
  const uint16_t u0 = across(area.x), u1 = across(area.right()), v0 = down(area.y), v1 = down(area.bottom());
  const uint32_t color = look.color();
  Vertex* const v = quads(page, blend);
  v[0] = {area.x, area.y, u0, v0, color};
  v[1] = {area.right(), area.y, u1, v0, color};
  v[2] = {area.right(), area.bottom(), u1, v1, color};
  v[3] = {area.x, area.bottom(), u0, v1, color};
  // In a sorted stretch the quad waits in a pile, and it must be drawn while the matrices are
  // still put aside.
  drawPiles();
  std::swap(matrices_, none);
  breakBatch();
}

void Renderer::pushColorMatrix(const ColorMatrix& matrix) {
  drawPiles();
  // Each entry is the product with all outer ones, so the last alone says everything.
  matrices_.push_back(matrices_.empty() ? matrix : matrices_.back() * matrix);
  graphics_->matrices.push_back(matrices_.back());
  breakBatch();
}

void Renderer::popColorMatrix() {
  drawPiles();
  matrices_.pop_back();
  // The outer matrix is added once more, since change() refers to the newest; earlier entries may
  // still be needed by draws that wait.
  if (!matrices_.empty()) graphics_->matrices.push_back(matrices_.back());
  breakBatch();
}

void Renderer::finish() { glFinish(); }

Picture Renderer::read() {
  finishPart();
  Picture picture(width_, height_);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  if (graphics_->drawnInto) return picture;
  const size_t row = size_t(width_) * 4;
  // OpenGL gives the bottom row first. At height 5 two pairs are swapped and the middle row stays.
  for (int y = 0; y < height_ / 2; ++y)
    std::swap_ranges(picture.at(0, y), picture.at(0, y) + row, picture.at(0, height_ - 1 - y));
  return picture;
}

// Keeps flush() from using memory of the lost context.
void Renderer::contextLost() { graphics_->begun = nullptr; }

void Renderer::contextRestored() {
  graphics_->vertices.reset();
  // The framebuffers are not deleted one by one, as their names went with the old context.
  graphics_->layers.clear();
  graphics_->build();
}

}  // namespace quennary
