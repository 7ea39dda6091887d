#include "display/renderer.h"

#include <GLES3/gl3.h>

#include <optional>
#include <stdexcept>
#include <string>

#include "display/glyph_pages.h"
#include "platform/vertex_buffer.h"

namespace quennary {
namespace {

constexpr size_t kFirstQuads = 8192;
constexpr int kHighestMask =
    200;  // of the 255 the stencil buffer can tell apart; the rest is for nested ones

enum class Program { plain, white, matrix, shape, count };

const char* const kVertexShader = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 texel;
layout(location = 2) in vec4 color;
uniform vec4 view;
out vec2 at;
out vec4 shade;
void main() {
  at = texel;
  shade = color;
  gl_Position = vec4(place * view.xy + view.zw, 0, 1);
})";

const char* const kFragmentShaders[] = {R"(#version 300 es
precision mediump float;
uniform sampler2D page;
in vec2 at;
in vec4 shade;
out vec4 result;
void main() { result = texture(page, at) * shade; })",
                                        R"(#version 300 es
precision mediump float;
uniform sampler2D page;
in vec2 at;
out vec4 result;
void main() { result = texture(page, at); })",
                                        R"(#version 300 es
precision mediump float;
uniform sampler2D page;
uniform mat4 mix;
uniform vec4 added;
in vec2 at;
in vec4 shade;
out vec4 result;
void main() {
  vec4 texel = texture(page, at);
  // What adds light comes without alpha and leaves so.
  bool light = shade.a == 0.0 && shade.rgb != vec3(0.0);
  vec4 straight = vec4(texel.rgb * shade.rgb, light ? texel.a : texel.a * shade.a);
  if (straight.a > 0.0) straight.rgb /= straight.a;
  vec4 mixed = clamp(mix * straight + added, 0.0, 1.0);
  result = vec4(mixed.rgb * mixed.a, light ? 0.0 : mixed.a);
})",
                                        R"(#version 300 es
precision mediump float;
uniform sampler2D page;
in vec2 at;
in vec4 shade;
out vec4 result;
void main() {
  result = texture(page, at) * shade;
  if (result.a < 0.5) discard;
})"};

GLuint compile(GLenum type, const char* source) {
  const GLuint shader = glCreateShader(type);
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  return shader;
}

struct Shader {
  GLuint handle = 0;
  GLint view = -1, mix = -1, added = -1;

  void build(const char* fragment) {
    handle = glCreateProgram();
    for (const GLuint part :
         {compile(GL_VERTEX_SHADER, kVertexShader), compile(GL_FRAGMENT_SHADER, fragment)}) {
      glAttachShader(handle, part);
      glDeleteShader(part);
    }
    glLinkProgram(handle);
    GLint good = 0;
    glGetProgramiv(handle, GL_LINK_STATUS, &good);
    if (!good) {
      char log[500] = "";
      glGetProgramInfoLog(handle, sizeof log, nullptr, log);
      throw std::runtime_error(std::string("The graphics system refuses a shader: ") + log);
    }
    view = glGetUniformLocation(handle, "view");
    mix = glGetUniformLocation(handle, "mix");
    added = glGetUniformLocation(handle, "added");
  }
};

/// What a run of quads does to the mask numbers in the stencil buffer.
enum class Stencil : uint8_t { off, inside, first, deeper, back, clear };

struct Draw {
  GLuint page;
  Blend blend;
  Program program;
  Stencil stencil;
  uint8_t mask;
  int clip[4];
  uint32_t matrix;  // position in the frame's list
  size_t first, count;
};

}  // namespace

struct Renderer::Graphics {
  Shader shaders[size_t(Program::count)];
  GLuint layout = 0, indices = 0, target = 0, targetStencil = 0;
  int stencilWidth = 0, stencilHeight = 0;
  std::unique_ptr<VertexBuffer> vertices;
  std::shared_ptr<TexturePage> white, drawnInto;
  Vertex* begun = nullptr;
  std::vector<Draw> draws;
  std::vector<ColorMatrix> matrices;  // all of this frame
  int nextMask = 1, topMask = 0, deepest = 0;
  bool drawingShape = false, entering = false;

  Graphics() {
    Picture picture(4, 4);
    std::fill(picture.pixels.begin(), picture.pixels.end(), uint8_t(255));
    white = TexturePage::create(std::move(picture));
    white->whiteX = white->whiteY = 2;
    build();
  }
  ~Graphics() {
    for (const Shader& shader : shaders) glDeleteProgram(shader.handle);
    glDeleteVertexArrays(1, &layout);
    glDeleteBuffers(1, &indices);
    glDeleteFramebuffers(1, &target);
    glDeleteRenderbuffers(1, &targetStencil);
  }

  void build() {
    for (size_t i = 0; i < size_t(Program::count); ++i) shaders[i].build(kFragmentShaders[i]);
    glGenVertexArrays(1, &layout);
    glGenBuffers(1, &indices);
    glGenFramebuffers(1, &target);
    glGenRenderbuffers(1, &targetStencil);
    stencilWidth = stencilHeight = 0;
    allocate(kFirstQuads);
  }

  /// Makes a texture what is drawn into, with a stencil buffer of its size for masks.
  void attach(const TexturePage& page) {
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, page.handle(), 0);
    if (stencilWidth == page.width() && stencilHeight == page.height()) return;
    stencilWidth = page.width(), stencilHeight = page.height();
    glBindRenderbuffer(GL_RENDERBUFFER, targetStencil);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, stencilWidth, stencilHeight);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, targetStencil);
  }
  void detach() {
    // A texture that stays attached would never be freed.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, 0, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
  }

  void allocate(size_t quads) {
    vertices = std::make_unique<VertexBuffer>(quads * 4 * sizeof(Vertex));
    std::vector<uint32_t> order;
    order.reserve(quads * 3 * 6);
    for (uint32_t quad = 0; quad < quads * 3; ++quad)
      for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) order.push_back(quad * 4 + corner);
    glBindVertexArray(layout);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(order.size() * 4), order.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ARRAY_BUFFER, vertices->handle());
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
    glVertexAttribPointer(1, 2, GL_UNSIGNED_SHORT, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, u)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    for (const GLuint attribute : {0, 1, 2}) glEnableVertexAttribArray(attribute);
  }

  void play(const std::vector<Draw>& list, size_t offset, int width, int height);
};

Renderer::Renderer() : clips_{Rect{}}, graphics_(std::make_unique<Graphics>()) {}
Renderer::~Renderer() = default;

const TexturePage& Renderer::solidPage() const {
  return page_ && page_->whiteX >= 0 ? *page_ : *graphics_->white;
}

void Renderer::start(int width, int height) {
  ++picture_;
  intoTexture_ = graphics_->drawnInto != nullptr;
  width_ = width;
  height_ = height;
  clips_.assign(1, Rect{0, 0, float(width), float(height)});
  matrices_.clear();
  graphics_->matrices.clear();
  masks_ = 0;
  // The stencil buffer may hold anything after a picture was shown: the first mask clears it.
  graphics_->nextMask = kHighestMask;
  counts_ = {};
  page_ = nullptr;
  next_ = end_ = nullptr;
  glViewport(0, 0, width, height);
  glDisable(GL_SCISSOR_TEST);
}

void Renderer::begin(int width, int height, Rgb background) {
  graphics_->drawnInto.reset();
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  start(width, height);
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

void Renderer::change(const TexturePage& page, Blend mode, size_t count) {
  Graphics& g = *graphics_;
  if (!fits(count)) {
    flush();
    const size_t room = g.vertices->partSize() / sizeof(Vertex) / 4;
    // A frame that did not fit the part it had needs a larger buffer from now on.
    if (g.begun || count > room) g.allocate(std::max(room * 2, count));
    g.begun = next_ = static_cast<Vertex*>(g.vertices->begin());
    if (!next_) throw std::runtime_error("The graphics system gives no memory for the picture.");
    end_ = next_ + g.vertices->partSize() / sizeof(Vertex) / 4 * 4;
  }
  const size_t first = size_t(next_ - g.begun) / 4;
  closeBatch();
  page_ = &page;
  blend_ = mode;

  Draw draw{.page = page.handle(),
            .blend = mode,
            .program = Program::plain,
            .stencil = Stencil::off,
            .mask = uint8_t(g.topMask + masks_ - 1),
            .clip = {},
            .matrix = 0,
            .first = first,
            .count = 0};
  if (!matrices_.empty()) {
    draw.program = Program::matrix;
    draw.matrix = uint32_t(g.matrices.size() - 1);
  }
  if (masks_ > 0) draw.stencil = Stencil::inside;
  if (g.drawingShape) {
    draw.program = Program::shape;
    draw.stencil = !g.entering ? Stencil::back : masks_ == 1 ? Stencil::first : Stencil::deeper;
  }
  const Rect& clip = clips_.back();
  const int left = int(std::lround(clip.x)), top = int(std::lround(clip.y));
  const int right = int(std::lround(clip.right())), bottom = int(std::lround(clip.bottom()));
  const int low = g.drawnInto ? top : height_ - bottom;
  draw.clip[0] = left, draw.clip[1] = low, draw.clip[2] = std::max(0, right - left);
  draw.clip[3] = std::max(0, bottom - top);
  g.draws.push_back(draw);
}

void Renderer::closeBatch() {
  Graphics& g = *graphics_;
  if (!g.draws.empty()) {
    Draw& last = g.draws.back();
    last.count = size_t(next_ - g.begun) / 4 - last.first;
    if (!colored_ && last.program == Program::plain) last.program = Program::white;
  }
  colored_ = 0;
}

void Renderer::flush() {
  Graphics& g = *graphics_;
  if (!g.begun) return;
  if (glyphs) glyphs->upload();
  const size_t written = size_t(next_ - g.begun);
  closeBatch();
  const size_t offset = g.vertices->finish(written * sizeof(Vertex));
  g.play(g.draws, offset / sizeof(Vertex) / 4, width_, height_);
  counts_.quads += written / 4;
  counts_.draws += g.draws.size();
  g.draws.clear();
}

void Renderer::finishPart() {
  flush();
  graphics_->begun = nullptr;
  next_ = end_ = nullptr;
  page_ = nullptr;
}

void Renderer::end() {
  finishPart();
  if (graphics_->drawnInto) graphics_->detach();
  graphics_->drawnInto.reset();
}

void Renderer::Graphics::play(const std::vector<Draw>& list, size_t firstQuad, int width, int height) {
  const float up = drawnInto ? 1.f : -1.f;
  glBindVertexArray(layout);
  glActiveTexture(GL_TEXTURE0);
  glEnable(GL_BLEND);
  const Draw* last = nullptr;
  for (const Draw& draw : list) {
    if (draw.stencil == Stencil::clear) {
      glDisable(GL_SCISSOR_TEST);
      glStencilMask(255);
      glClearStencil(0);
      glClear(GL_STENCIL_BUFFER_BIT);
      last = nullptr;
      continue;
    }
    if (draw.count == 0) continue;
    const Shader& shader = shaders[size_t(draw.program)];
    if (!last || last->program != draw.program) {
      glUseProgram(shader.handle);
      glUniform4f(shader.view, 2 / float(width), up * 2 / float(height), -1, -up);
    }
    if (draw.program == Program::matrix &&
        (!last || last->program != draw.program || last->matrix != draw.matrix)) {
      const auto& m = matrices[draw.matrix].rows;
      float mix[16], added[4];
      for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) mix[column * 4 + row] = m[row][column];
        added[row] = m[row][4];
      }
      glUniformMatrix4fv(shader.mix, 1, GL_FALSE, mix);
      glUniform4fv(shader.added, 1, added);
    }
    if (!last || last->page != draw.page) glBindTexture(GL_TEXTURE_2D, draw.page);
    if (!last || last->blend != draw.blend) {
      if (draw.blend == Blend::none)
        glBlendFunc(GL_ONE, GL_ZERO);
      else if (draw.blend == Blend::screen)
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
      else
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
    if (!last || !std::equal(draw.clip, draw.clip + 4, last->clip)) {
      const bool all =
          draw.clip[0] <= 0 && draw.clip[1] <= 0 && draw.clip[2] >= width && draw.clip[3] >= height;
      (all ? glDisable : glEnable)(GL_SCISSOR_TEST);
      if (!all) glScissor(draw.clip[0], draw.clip[1], draw.clip[2], draw.clip[3]);
    }
    if (!last || last->stencil != draw.stencil || last->mask != draw.mask) {
      const bool shape = draw.stencil > Stencil::inside;
      (draw.stencil == Stencil::off ? glDisable : glEnable)(GL_STENCIL_TEST);
      glColorMask(!shape, !shape, !shape, !shape);
      glStencilMask(shape ? 255 : 0);
      // A first mask writes its own number; one inside it counts up from there, and down again on the way
      // back.
      const int compared = draw.stencil == Stencil::deeper ? draw.mask - 1 : draw.mask;
      glStencilFunc(draw.stencil == Stencil::first ? GL_ALWAYS : GL_EQUAL, compared, 255);
      glStencilOp(GL_KEEP, GL_KEEP,
                  draw.stencil == Stencil::first    ? GL_REPLACE
                  : draw.stencil == Stencil::deeper ? GL_INCR
                  : draw.stencil == Stencil::back   ? GL_DECR
                                                    : GL_KEEP);
    }
    glDrawElements(GL_TRIANGLES, GLsizei(draw.count * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>((firstQuad + draw.first) * 24));
    last = &draw;
  }
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_STENCIL_TEST);
  glColorMask(1, 1, 1, 1);
}

void Renderer::pushClip(const Rect& pixels) {
  const Rect inner = clips_.back().common(pixels);
  if (!(inner == clips_.back())) breakBatch();
  clips_.push_back(inner);
}

void Renderer::popClip() {
  if (!(clips_[clips_.size() - 2] == clips_.back())) breakBatch();
  clips_.pop_back();
}

void Renderer::beginShape(bool entering) {
  Graphics& g = *graphics_;
  breakBatch();
  if (entering && masks_++ == 0) {
    g.topMask = g.nextMask;
    g.deepest = 0;
    if (g.topMask >= kHighestMask) {
      g.topMask = 1;
      closeBatch();
      Draw clear{};
      clear.stencil = Stencil::clear;
      clear.first = size_t(next_ - g.begun) / 4;
      g.draws.push_back(clear);
    }
  }
  g.deepest = std::max(g.deepest, masks_);
  g.nextMask = g.topMask + g.deepest;
  g.drawingShape = true;
  g.entering = entering;
}

void Renderer::endShape() {
  graphics_->drawingShape = false;
  breakBatch();
}

void Renderer::leaveMask() {
  endShape();
  --masks_;
}

void Renderer::pushColorMatrix(const ColorMatrix& matrix) {
  matrices_.push_back(matrices_.empty() ? matrix : matrices_.back() * matrix);
  graphics_->matrices.push_back(matrices_.back());
  breakBatch();
}

void Renderer::popColorMatrix() {
  matrices_.pop_back();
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
  for (int y = 0; y < height_ / 2; ++y)
    std::swap_ranges(picture.at(0, y), picture.at(0, y) + row, picture.at(0, height_ - 1 - y));
  return picture;
}

void Renderer::contextLost() { graphics_->begun = nullptr; }

void Renderer::contextRestored() {
  graphics_->vertices.reset();
  graphics_->build();
}

ColorMatrix operator*(const ColorMatrix& outer, const ColorMatrix& inner) {
  ColorMatrix product;
  for (int row = 0; row < 4; ++row)
    for (int column = 0; column < 5; ++column) {
      float sum = column == 4 ? outer.rows[row][4] : 0;
      for (int i = 0; i < 4; ++i) sum += outer.rows[row][i] * inner.rows[i][column];
      product.rows[row][column] = sum;
    }
  return product;
}

ColorMatrix ColorMatrix::brightness(float added) {
  ColorMatrix m;
  for (int i = 0; i < 3; ++i) m.rows[i][4] = added;
  return m;
}

ColorMatrix ColorMatrix::saturation(float amount) {
  const float kept = 1 + amount, weights[3] = {0.299f, 0.587f, 0.114f};
  ColorMatrix m;
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      m.rows[row][column] = weights[column] * (1 - kept) + (row == column ? kept : 0);
  return m;
}

ColorMatrix ColorMatrix::tint(Rgb color, float strength) {
  const float weights[3] = {0.299f, 0.587f, 0.114f};
  ColorMatrix m;
  for (int row = 0; row < 3; ++row) {
    const float part = float(color >> (16 - 8 * row) & 255) / 255;
    for (int column = 0; column < 3; ++column)
      m.rows[row][column] = strength * part * weights[column] + (row == column ? 1 - strength : 0);
  }
  return m;
}

ColorMatrix ColorMatrix::inverted() {
  ColorMatrix m;
  for (int i = 0; i < 3; ++i) m.rows[i][i] = -1, m.rows[i][4] = 1;
  return m;
}

}  // namespace quennary
