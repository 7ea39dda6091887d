/*
 * Does the OpenGL work of the renderer: it builds the shader programs and buffers, keeps the
 * layers for masks and groups, and plays lists of draws. A list is gone through twice, first for
 * what is drawn on layers and then for the frame, which shows them. Between two draws only the
 * state that differs is set, so whatever touches that state elsewhere must make the next draw set
 * all of it. Colours are multiplied by their alpha wherever they are blended.
 */
#include "display/renderer_graphics.h"

#include <GLES3/gl3.h>

#include <stdexcept>
#include <string>

namespace quennary {
namespace {

// Room for a screen full of ships with their names: growing the buffers in play makes a frame late.
constexpr size_t kFirstQuads = 32768;

// Turns pixels into OpenGL's range from -1 to 1 with a factor and an offset from view. The version
// has to be the very first line, so the text starts right after the bracket.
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

const char* const kFragmentShader = R"(
precision mediump float;
uniform sampler2D page;
uniform sampler2D mask;
uniform sampler2D hues;
uniform highp ivec2 shift;
uniform mat4 mix;
uniform vec4 added;
in vec2 at;
in vec4 shade;
out vec4 result;
void main() {
  result = texture(page, at);
#ifdef SUBSAMPLED
  vec2 hue = texture(hues, at).rg;
  result = vec4(3.0 * result.r * vec3(hue.r, 1.0 - hue.r - hue.g, hue.g), result.g);
#endif
#ifdef MATRIX
  // What adds light comes without alpha and leaves so.
  bool light = shade.a == 0.0 && shade.rgb != vec3(0.0);
  vec4 straight = vec4(result.rgb * shade.rgb, light ? result.a : result.a * shade.a);
  if (straight.a > 0.0) straight.rgb /= straight.a;
  vec4 mixed = clamp(mix * straight + added, 0.0, 1.0);
  result = vec4(mixed.rgb * mixed.a, light ? 0.0 : mixed.a);
#elif !defined(WHITE)
  result *= shade;
#endif
#ifdef MASKED
  result *= texelFetch(mask, ivec2(gl_FragCoord.xy) + shift, 0).a;
#endif
})";

// In the order of Program.
const char* const kKinds[] = {"", "#define WHITE\n", "#define MATRIX\n", "#define MASKED\n",
                              "#define MASKED\n#define MATRIX\n"};

// Errors are not asked for here; a shader that does not compile makes the link fail, which
// finish() reports.
GLuint compile(GLenum type, const std::string& source) {
  const GLuint shader = glCreateShader(type);
  const char* const text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  return shader;
}

}  // namespace

// Only starts the work. Asking for the result would make the program wait for the driver, so that
// is left to finish().
void Renderer::Graphics::Shader::begin(const std::string& kind) {
  handle = glCreateProgram();
  for (const GLuint part : {compile(GL_VERTEX_SHADER, kVertexShader),
                            compile(GL_FRAGMENT_SHADER, "#version 300 es\n" + kind + kFragmentShader)}) {
    glAttachShader(handle, part);
    // The shader lives on for as long as it is attached to the program.
    glDeleteShader(part);
  }
  glLinkProgram(handle);
}

void Renderer::Graphics::Shader::finish() {
  GLint good = 0;
  glGetProgramiv(handle, GL_LINK_STATUS, &good);
  if (!good) {
    char log[500] = "";
    glGetProgramInfoLog(handle, sizeof log, nullptr, log);
    throw std::runtime_error(std::string("The graphics system refuses a shader: ") + log);
  }
  // A kind without one of these uniforms gets -1, which OpenGL passes over when it is set.
  view = glGetUniformLocation(handle, "view");
  mix = glGetUniformLocation(handle, "mix");
  added = glGetUniformLocation(handle, "added");
  shift = glGetUniformLocation(handle, "shift");
  // Uniforms are set on the program in use. The page needs no such line, as samplers start at unit
  // 0.
  glUseProgram(handle);
  glUniform1i(glGetUniformLocation(handle, "mask"), 1);
  glUniform1i(glGetUniformLocation(handle, "hues"), 2);
}

Renderer::Graphics::Graphics() {
  Picture picture(4, 4);
  std::fill(picture.pixels.begin(), picture.pixels.end(), uint8_t(255));
  white = TexturePage::create(std::move(picture));
  // The spot lies in the middle, so that smoothing meets nothing but white.
  white->whiteX = white->whiteY = 2;
  build();
}

Renderer::Graphics::~Graphics() {
  for (const Shader& shader : shaders) glDeleteProgram(shader.handle);
  glDeleteVertexArrays(1, &layout);
  glDeleteBuffers(1, &indices);
  glDeleteFramebuffers(1, &target);
  // Every layer was last used before this number, so the framebuffers of all are deleted.
  dropLayers(UINT64_MAX);
}

// Runs again when a lost context is back, so everything made here must be new. All programs are
// begun before the first is finished, which lets a driver work on several at once.
void Renderer::Graphics::build() {
  constexpr size_t kPrograms = size_t(Program::count);
  for (size_t i = 0; i < kPrograms; ++i) {
    shaders[i].begin(kKinds[i]);
    // The second half is for pages with hues; shaderOf() relies on this order.
    shaders[kPrograms + i].begin(std::string("#define SUBSAMPLED\n") + kKinds[i]);
  }
  for (Shader& shader : shaders) shader.finish();
  glGenVertexArrays(1, &layout);
  glGenBuffers(1, &indices);
  glGenFramebuffers(1, &target);
  allocate(kFirstQuads);
}

// Takes the quads of one part. The indices reach three times as far, because a part may start
// further back in the buffer.
void Renderer::Graphics::allocate(size_t quads) {
  vertices = std::make_unique<VertexBuffer>(quads * 4 * sizeof(Vertex));
  std::vector<uint32_t> order(quads * 3 * 6);
  uint32_t* next = order.data();
  for (uint32_t quad = 0; quad < quads * 3; ++quad)
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) *next++ = quad * 4 + corner;
  // The vertex array remembers the index buffer and where each attribute lies, so it is bound
  // first, and all of this is repeated for each new vertex buffer.
  glBindVertexArray(layout);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(order.size() * 4), order.data(), GL_STATIC_DRAW);
  glBindBuffer(GL_ARRAY_BUFFER, vertices->handle());
  const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
  // Normalized, so 65535 arrives in the shader as 1.
  glVertexAttribPointer(1, 2, GL_UNSIGNED_SHORT, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, u)));
  // Look::color() has red in the lowest byte, which comes first in memory on little-endian
  // machines.
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
  for (const GLuint attribute : {0, 1, 2}) glEnableVertexAttribArray(attribute);
}

/// Makes a texture what the picture is drawn into.
void Renderer::Graphics::attach(TexturePage& page) {
  glBindFramebuffer(GL_FRAMEBUFFER, target);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, page.handle(), 0);
}

void Renderer::Graphics::detach() {
  // A texture that stays attached would never be freed.
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, 0, 0);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

// The edges are given in OpenGL's rows, as findLayer() counts them.
void Renderer::Graphics::addLayer(int left, int top, int right, int bottom) {
  Layer layer{.page = TexturePage::reserve(right - left, bottom - top), .x = left, .y = top};
  layer.page->setSmooth(false);  // each of its pixels belongs to one of the picture's
  glGenFramebuffers(1, &layer.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, layer.frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, layer.page->handle(), 0);
  // Binds the picture's own target again, since building the layer has changed it.
  drawOn(kNone);
  layers.push_back(std::move(layer));
}

// The layers behind a dropped one move up. Surfaces and draws hold layer numbers, so none of them
// may be in use at this time.
void Renderer::Graphics::dropLayers(uint64_t usedBefore) {
  std::erase_if(layers, [&](const Layer& layer) {
    if (layer.lastUsed >= usedBefore) return false;
    glDeleteFramebuffers(1, &layer.frame);
    return true;
  });
}

void Renderer::Graphics::drawOn(int layer) const {
  // Without a layer it is the texture being drawn into, or else the screen.
  glBindFramebuffer(GL_FRAMEBUFFER, layer != kNone ? layers[size_t(layer)].frame : drawnInto ? target : 0);
}

void Renderer::Graphics::clear(const Draw& draw) const {
  glEnable(GL_SCISSOR_TEST);
  const Layer& layer = layers[size_t(draw.target)];
  // The clip counts from the corner of the picture and the scissor from that of the layer.
  // Clearing keeps to the scissor, so other masks in the same layer stay.
  glScissor(draw.clip[0] - layer.x, draw.clip[1] - layer.y, draw.clip[2], draw.clip[3]);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

const Renderer::Graphics::Shader& Renderer::Graphics::shaderOf(const Draw& draw) const {
  return shaders[size_t(draw.program) + (draw.hues ? size_t(Program::count) : 0)];
}

/// Says what has changed since the last draw on the same target, if there was one.
void Renderer::Graphics::choose(const Draw& draw, const Draw* last, int width, int height) const {
  const Shader& shader = shaderOf(draw);
  // Each program has its own uniforms, so a change of program sends again those that the draw
  // uses.
  const bool another = !last || &shaderOf(*last) != &shader;
  const bool onLayer = draw.target != kNone;
  const int x = onLayer ? layers[size_t(draw.target)].x : 0, y = onLayer ? layers[size_t(draw.target)].y : 0;
  const bool matrix = draw.program == Program::matrix || draw.program == Program::maskedMatrix;
  if (another) {
    const float up = drawnInto ? 1.f : -1.f;
    glUseProgram(shader.handle);
    // At width 800, x = 400 becomes 400 * 2 / 800 - 1 = 0. For the screen y is turned round, so
    // that 0 becomes 1, the upper edge; in a texture 0 becomes -1, the first row.
    glUniform4f(shader.view, 2 / float(width), up * 2 / float(height), -1, -up);
  }
  if (matrix && (another || last->matrix != draw.matrix)) {
    const auto& m = matrices[draw.matrix].rows;
    float mix[16], added[4];
    for (int row = 0; row < 4; ++row) {
      // OpenGL takes matrices column by column, while ours are kept in rows.
      for (int column = 0; column < 4; ++column) mix[column * 4 + row] = m[row][column];
      // The fifth column is what is added to each part, which a 4 x 4 matrix can't hold.
      added[row] = m[row][4];
    }
    glUniformMatrix4fv(shader.mix, 1, GL_FALSE, mix);
    glUniform4fv(shader.added, 1, added);
  }
  if (draw.mask != kNone && (another || last->mask != draw.mask)) {
    const Layer& mask = layers[size_t(draw.mask)];
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, mask.page->handle());
    glActiveTexture(GL_TEXTURE0);
    // Leads from a pixel of the target to the same pixel in the mask. With the target's layer at
    // 64 and the mask's at 128 it is -64: pixel 100 is 164 in the picture and 36 in the mask.
    glUniform2i(shader.shift, x - mask.x, y - mask.y);
  }
  if (!last || last->page != draw.page) glBindTexture(GL_TEXTURE_2D, draw.page);
  if (draw.hues && (!last || last->hues != draw.hues)) {
    glActiveTexture(GL_TEXTURE2);
    glBindTexture(GL_TEXTURE_2D, draw.hues);
    glActiveTexture(GL_TEXTURE0);
  }
  // The source is multiplied by its alpha already, hence GL_ONE throughout. Additive quads have
  // alpha 0, so the last case keeps all that lies below and adds to it.
  if (!last || last->blend != draw.blend) {
    if (draw.blend == Blend::none)
      glBlendFunc(GL_ONE, GL_ZERO);
    else if (draw.blend == Blend::screen)
      glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
    else
      glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  }
  if (!last || !std::equal(draw.clip, draw.clip + 4, last->clip)) {
    // A clip around the whole picture needs no scissor.
    const bool all =
        draw.clip[0] <= 0 && draw.clip[1] <= 0 && draw.clip[2] >= width && draw.clip[3] >= height;
    (all ? glDisable : glEnable)(GL_SCISSOR_TEST);
    if (!all) glScissor(draw.clip[0] - x, draw.clip[1] - y, draw.clip[2], draw.clip[3]);
  }
}

void Renderer::Graphics::play(const std::vector<Draw>& list, size_t firstQuad, int width, int height) {
  glBindVertexArray(layout);
  glActiveTexture(GL_TEXTURE0);
  glEnable(GL_BLEND);
  const Draw* last = nullptr;
  const auto run = [&](const Draw& draw) {
    if (draw.clears) {
      // Clearing sets its own scissor, so the next draw must not rely on what was set before.
      clear(draw);
      last = nullptr;
      return;
    }
    choose(draw, last, width, height);
    // Six indices of four bytes make 24 per quad, so quad 100 starts at byte 2400.
    glDrawElements(GL_TRIANGLES, GLsizei(draw.count * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>((firstQuad + draw.first) * 24));
    last = &draw;
  };
  int target = kNone;
  for (const Draw& draw : list) {
    // Draws without quads are left out, unless they clear.
    if (draw.target == kNone || (draw.count == 0 && !draw.clears)) continue;
    if (draw.target != target) {
      drawOn(target = draw.target);
      // The viewport keeps the size of the picture and is moved, so that the layer's corner of the
      // picture falls on pixel 0. The view of the shaders can then stay as it is.
      glViewport(-layers[size_t(target)].x, -layers[size_t(target)].y, width, height);
      last = nullptr;
    }
    run(draw);
  }
  if (target != kNone) {
    drawOn(kNone);
    glViewport(0, 0, width, height);
    last = nullptr;
  }
  // Each pass keeps the order of the list, so what lies on top stays there.
  for (const Draw& draw : list)
    if (draw.target == kNone && draw.count > 0) run(draw);
  // A scissor left on would also limit the next glClear().
  glDisable(GL_SCISSOR_TEST);
}

}  // namespace quennary
