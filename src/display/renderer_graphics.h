#pragma once

#include <optional>
#include <string>

#include "display/renderer.h"
#include "platform/vertex_buffer.h"

namespace quennary {

/// The renderer's buffers, shaders and layers, and all its OpenGL calls.
///
/// Layers are textures that lie over a part of the frame, or all of it. Masks and groups are drawn on them at
/// their final position before the frame itself begins: switching render targets is expensive on phones. Each
/// mask or group has an area of its own there, so one or two layers do for nearly everything.
struct Renderer::Graphics {
  enum class Program : uint8_t { plain, white, matrix, masked, maskedMatrix, count };

  /// Quads that are drawn in one go, or an area of a layer that is emptied.
  struct Draw {
    uint32_t page = 0, hues = 0;  // hues: of a subsampled page
    Blend blend = Blend::normal;
    Program program = Program::plain;
    bool clears = false;
    int8_t target = kNone, mask = kNone;
    int clip[4] = {};
    uint32_t matrix = 0;  // position in the frame's list
    size_t first = 0, count = 0;
  };

  struct Shader {
    uint32_t handle = 0;
    int view = -1, mix = -1, added = -1, shift = -1;
    /// Many systems compile several at a time, as long as nobody asks for one.
    void begin(const std::string& kind);
    void finish();
  };

  struct Layer {
    std::shared_ptr<TexturePage> page;
    int x = 0, y = 0;         // where it begins in the picture, counted as OpenGL does
    uint32_t frame = 0;       // what OpenGL draws on
    std::vector<Rect> taken;  // in this frame
    uint64_t lastUsed = 0;    // picture
  };

  /// Sorted quads of one depth, page and blend mode that wait to be drawn. Piles keep their memory.
  struct Pile {
    TexturePage* page = nullptr;
    int depth = 0;
    Blend blend = Blend::normal;
    uint32_t colored = 0;
    size_t used = 0;
    std::vector<Vertex> vertices;
  };
  /// A pile's place in the order of drawing, with what decides on it: piles are compared in pairs.
  struct Ranked {
    int rank;
    size_t pile;
    Rect bounds = {};
    TexturePage* page = nullptr;
    Blend blend = Blend::normal;
  };
  /// Where the frame's own buffer goes on, while quads are written into a pile.
  struct Diverted {
    size_t pile;
    Vertex *next, *end;
    uint32_t colored;
  };

  Graphics();
  ~Graphics();
  void build();
  void allocate(size_t quads);
  void attach(TexturePage& page);
  void detach();
  void addLayer(int left, int top, int right, int bottom);
  void dropLayers(uint64_t usedBefore);
  void play(const std::vector<Draw>& list, size_t firstQuad, int width, int height);

  Shader shaders[2 * size_t(Program::count)];  // the second half for subsampled pages
  uint32_t layout = 0, indices = 0, target = 0;
  std::unique_ptr<VertexBuffer> vertices;
  std::shared_ptr<TexturePage> white, drawnInto;
  Vertex* begun = nullptr;
  std::vector<Draw> draws;
  std::vector<ColorMatrix> matrices;  // all of this frame
  std::vector<Layer> layers;
  std::vector<Pile> piles;
  size_t pilesUsed = 0;
  std::vector<Ranked> pileOrder;
  std::optional<Diverted> diverted;

 private:
  const Shader& shaderOf(const Draw& draw) const;
  void clear(const Draw& draw) const;
  void drawOn(int layer) const;
  void choose(const Draw& draw, const Draw* last, int width, int height) const;
};

}  // namespace quennary
