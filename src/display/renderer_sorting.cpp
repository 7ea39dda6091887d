#include <algorithm>
#include <cstring>
#include <utility>

#include "display/glyph_pages.h"
#include "display/renderer_graphics.h"

// While the renderer sorts, quads are written into piles instead of the frame's buffer, one pile for each
// batch. Whatever changes how quads are drawn copies the piles into the buffer first.
namespace quennary {
namespace {

constexpr size_t kMostRuns = 128;  // each is compared with all before it

Rect boundsOf(const Vertex* vertices, size_t count) {
  if (count == 0) return {};
  float left = vertices->x, right = left, top = vertices->y, bottom = top;
  for (const Vertex* one = vertices; one < vertices + count; ++one) {
    left = std::min(left, one->x), right = std::max(right, one->x);
    top = std::min(top, one->y), bottom = std::max(bottom, one->y);
  }
  return {left, top, right - left, bottom - top};
}

}  // namespace

void Renderer::pushSorted(bool keepsOverlaps) {
  drawPiles();
  overlapBits_ = overlapBits_ << 1 | uint32_t(keepsOverlaps);
  ++sorting_;
  breakBatch();
}

void Renderer::popSorted() {
  drawPiles();
  --sorting_;
  overlapBits_ >>= 1;
}

void Renderer::openPile(TexturePage& page, Blend mode, size_t count) {
  Graphics& g = *graphics_;
  closePile();
  if (keepsOverlaps() && g.pilesUsed >= kMostRuns) drawPiles();
  // Where overlaps count, each run of quads gets a pile of its own.
  size_t index = keepsOverlaps() ? g.pilesUsed : 0;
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

void Renderer::rankByDepth() {
  Graphics& g = *graphics_;
  for (size_t i = 0; i < g.pilesUsed; ++i)
    g.pileOrder.push_back({2 * g.piles[i].depth + (glyphs && glyphs->holds(*g.piles[i].page)), i});
}

/// Piles of one rank have the same page and blend mode. Each takes the lowest such rank that isn't below
/// anything that it covers, or else a new one.
void Renderer::rankByOverlap() {
  Graphics& g = *graphics_;
  int ranks = 0;
  for (size_t i = 0; i < g.pilesUsed; ++i) {
    const Graphics::Pile& pile = g.piles[i];
    Graphics::Ranked one{ranks, i, boundsOf(pile.vertices.data(), pile.used), pile.page, pile.blend};
    int least = 0;
    for (const Graphics::Ranked& other : g.pileOrder)
      if (other.rank > least && other.bounds.overlaps(one.bounds)) least = other.rank;
    for (const Graphics::Ranked& other : g.pileOrder)
      if (other.rank >= least && other.rank < one.rank && other.page == one.page && other.blend == one.blend)
        one.rank = other.rank;
    if (one.rank == ranks) ++ranks;
    g.pileOrder.push_back(one);
  }
}

void Renderer::drawPiles() {
  Graphics& g = *graphics_;
  if (g.pilesUsed == 0) return;
  closePile();
  g.pileOrder.clear();
  if (keepsOverlaps())
    rankByOverlap();
  else
    rankByDepth();
  std::ranges::sort(g.pileOrder, {}, [](const auto& one) { return std::pair(one.rank, one.pile); });
  g.pilesUsed = 0;
  const int sorting = std::exchange(sorting_, 0);
  for (const Graphics::Ranked& next : g.pileOrder) {
    const Graphics::Pile& pile = g.piles[next.pile];
    if (pile.used == 0) continue;
    Vertex* const place = quads(*pile.page, pile.blend, pile.used / 4, ~pile.colored);
    std::memcpy(place, pile.vertices.data(), pile.used * sizeof(Vertex));
  }
  sorting_ = sorting;
  breakBatch();
}

}  // namespace quennary
