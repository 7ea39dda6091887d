#include <algorithm>
#include <cstring>
#include <utility>

#include "display/glyph_pages.h"
#include "display/renderer_graphics.h"

// While the renderer sorts, quads are written into piles instead of the frame's buffer, one pile for each
// batch. Whatever changes how quads are drawn copies the piles into the buffer first.
namespace quennary {

void Renderer::pushSorted() {
  drawPiles();
  ++sorting_;
  breakBatch();
}

void Renderer::popSorted() {
  drawPiles();
  --sorting_;
}

void Renderer::openPile(const TexturePage& page, Blend mode, size_t count) {
  Graphics& g = *graphics_;
  closePile();
  size_t index = 0;
  for (; index < g.pilesUsed; ++index)
    if (const auto& pile = g.piles[index]; pile.page == &page && pile.depth == depth_ && pile.blend == mode)
      break;
  if (index == g.piles.size()) g.piles.emplace_back();
  Graphics::Pile& pile = g.piles[index];
  if (index == g.pilesUsed) {
    ++g.pilesUsed;
    pile.page = &page;
    pile.depth = depth_;
    pile.blend = mode;
    pile.colored = 0;
    pile.used = 0;
  }
  if (const size_t needed = pile.used + 4 * count; pile.vertices.size() < needed) {
    // Touching fresh memory is what takes time, so the room that is reserved is filled in small steps.
    const size_t size = needed + std::clamp<size_t>(needed, 256, 4096);
    if (pile.vertices.capacity() < size) pile.vertices.reserve(4 * size);
    pile.vertices.resize(size);
  }
  g.diverted = {index, next_, end_, std::exchange(colored_, pile.colored)};
  next_ = pile.vertices.data() + pile.used;
  end_ = pile.vertices.data() + pile.vertices.size();
  page_ = &page;
  blend_ = mode;
}

void Renderer::closePile() {
  Graphics& g = *graphics_;
  if (!g.diverted) return;
  Graphics::Pile& pile = g.piles[g.diverted->pile];
  pile.used = size_t(next_ - pile.vertices.data());
  pile.colored = std::exchange(colored_, g.diverted->colored);
  next_ = g.diverted->next;
  end_ = g.diverted->end;
  g.diverted.reset();
  breakBatch();
}

void Renderer::drawPiles() {
  Graphics& g = *graphics_;
  if (g.pilesUsed == 0) return;
  closePile();
  g.pileOrder.clear();
  for (size_t i = 0; i < g.pilesUsed; ++i)
    g.pileOrder.emplace_back(2 * g.piles[i].depth + (glyphs && glyphs->holds(*g.piles[i].page)), i);
  std::sort(g.pileOrder.begin(), g.pileOrder.end());
  g.pilesUsed = 0;
  const int sorting = std::exchange(sorting_, 0);
  for (const auto& [rank, index] : g.pileOrder) {
    const Graphics::Pile& pile = g.piles[index];
    if (pile.used == 0) continue;
    Vertex* const place = quads(*pile.page, pile.blend, pile.used / 4, ~pile.colored);
    std::memcpy(place, pile.vertices.data(), pile.used * sizeof(Vertex));
  }
  sorting_ = sorting;
  breakBatch();
}

}  // namespace quennary
