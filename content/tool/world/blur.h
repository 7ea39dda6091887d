/*
 * Blurs a map in place with running sums, so that a larger radius costs hardly more. Each round
 * averages along rows from map into half, then along columns from half back into map; two stores
 * are needed because a window still reads points whose average is already written.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "content/tool/thread_pool.h"

namespace quennary {

/// Averages a map over 2 * radius + 1 points each way; two or three times come close to a soft bell.
template <class T>
void blur(std::vector<T>& map, int width, int radius, int times) {
  const int height = int(map.size()) / width;
  constexpr int kColumns = 64;  // walked together, so that memory is read in order
  const float weight = 1.f / float(2 * radius + 1);
  std::vector<T> half(map.size());
  for (int round = 0; round < times; ++round) {
    inParallel(height, [&](int y) {
      const T* from = &map[size_t(y) * width];
      T* to = &half[size_t(y) * width];
      T sum{};
      for (int x = -radius; x <= radius; ++x) sum = sum + from[std::clamp(x, 0, width - 1)];
      for (int x = 0; x < width; ++x) {
        to[x] = sum * weight;
        // For a row 3, 0, 0 and radius 1 the first sum is 3 + 3 + 0 = 6, as the border point
        // counts again; then 6 + 0 - 3 = 3. The averages are 2 and 1.
        sum = sum + from[std::min(width - 1, x + radius + 1)] - from[std::max(0, x - radius)];
      }
    });
    inParallel((width + kColumns - 1) / kColumns, [&](int block) {
      // Width 100 makes two blocks, of 64 and 36 columns.
      const int first = block * kColumns, count = std::min(kColumns, width - first);
      std::vector<T> sums(size_t(count), T{});
      const auto row = [&](int y) { return &half[size_t(std::clamp(y, 0, height - 1)) * width + first]; };
      for (int y = -radius; y <= radius; ++y)
        for (int x = 0; x < count; ++x) sums[x] = sums[x] + row(y)[x];
      for (int y = 0; y < height; ++y) {
        T* to = &map[size_t(y) * width + first];
        const T *in = row(y + radius + 1), *out = row(y - radius);
        for (int x = 0; x < count; ++x) {
          to[x] = sums[x] * weight;
          sums[x] = sums[x] + in[x] - out[x];
        }
      }
    });
  }
}

}  // namespace quennary
