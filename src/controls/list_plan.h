#pragma once

#include <cstddef>
#include <optional>
#include <vector>

namespace quennary {

/// Where the rows of a long list lie, of which most have never been seen: their lengths are guessed until
/// somebody measures them. With several lanes, that many items share a row, and the longest one counts.
class ListPlan {
 public:
  int lanes = 1;
  float gap = 0, before = 0, after = 0;    ///< between rows, and before the first and after the last
  std::optional<float> firstGap, lastGap;  ///< instead of `gap`: after the first row, before the last

  /// Starts over; `guess` is how long an item will be.
  void reset(size_t count, float guess);
  void insert(size_t index, size_t count);
  void remove(size_t index, size_t count);
  /// False when it was as long before.
  bool measured(size_t index, float length);
  /// What was measured no longer holds: the breadth or the items changed.
  void forget(size_t index, size_t count);
  /// A better guess, for all that nobody has measured.
  void assume(float guess);

  size_t count() const { return lengths_.size(); }
  size_t rows() const { return (count() + size_t(lanes) - 1) / size_t(lanes); }
  float start(size_t item) const { return starts()[item / size_t(lanes)]; }
  float length(size_t item) const { return rowLength(item / size_t(lanes)); }
  float total() const { return starts().back() + (rows() ? after - gap : after); }
  /// The first item of the row at a distance from the start, the last one beyond the end.
  size_t itemAt(float place) const;
  float guess() const { return guess_; }

 private:
  struct Length {
    float value;
    bool known;
  };
  float gapAfter(size_t row) const;
  float rowLength(size_t row) const;
  const std::vector<float>& starts() const;  ///< of every row, and where the next one would be

  std::vector<Length> lengths_;
  float guess_ = 40;
  mutable std::vector<float> starts_;
  mutable size_t good_ = 0;  // how many of the starts hold
};

}  // namespace quennary
