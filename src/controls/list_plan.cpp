#include "controls/list_plan.h"

#include <algorithm>
#include <cmath>

namespace quennary {

void ListPlan::reset(size_t count, float guess) {
  guess_ = std::max(1.f, guess);
  lengths_.assign(count, {guess_, false});
  good_ = 0;
}

void ListPlan::insert(size_t index, size_t count) {
  lengths_.insert(lengths_.begin() + ptrdiff_t(index), count, {guess_, false});
  good_ = firstGap || lastGap ? 0 : std::min(good_, index / size_t(lanes) + 1);
}

void ListPlan::remove(size_t index, size_t count) {
  lengths_.erase(lengths_.begin() + ptrdiff_t(index), lengths_.begin() + ptrdiff_t(index + count));
  good_ = firstGap || lastGap ? 0 : std::min(good_, index / size_t(lanes) + 1);
}

bool ListPlan::measured(size_t index, float length) {
  Length& own = lengths_[index];
  const bool other = std::abs(own.value - length) > 0.01f;
  own = {length, true};
  if (other) good_ = std::min(good_, index / size_t(lanes) + 1);
  return other;
}

void ListPlan::forget(size_t index, size_t count) {
  for (size_t i = index; i < index + count; ++i) lengths_[i].known = false;
}

void ListPlan::assume(float guess) {
  guess_ = std::max(1.f, guess);
  for (Length& length : lengths_)
    if (!length.known) length.value = guess_;
  good_ = 0;
}

float ListPlan::gapAfter(size_t row) const {
  if (row + 1 >= rows()) return gap;
  if (row + 2 == rows() && lastGap) return *lastGap;
  return row == 0 && firstGap ? *firstGap : gap;
}

float ListPlan::rowLength(size_t row) const {
  const size_t first = row * size_t(lanes), end = std::min(first + size_t(lanes), count());
  // A guess doesn't hold beside something that was measured.
  float longest = 0, guessed = 0;
  for (size_t i = first; i < end; ++i)
    (lengths_[i].known ? longest : guessed) =
        std::max(lengths_[i].known ? longest : guessed, lengths_[i].value);
  return longest > 0 ? longest : guessed;
}

const std::vector<float>& ListPlan::starts() const {
  const size_t rows = this->rows();
  starts_.resize(rows + 1);
  if (good_ == 0) starts_[0] = before, good_ = 1;
  for (; good_ <= rows; ++good_)
    starts_[good_] = starts_[good_ - 1] + rowLength(good_ - 1) + gapAfter(good_ - 1);
  return starts_;
}

size_t ListPlan::itemAt(float place) const {
  if (lengths_.empty()) return 0;
  const std::vector<float>& all = starts();
  const auto next = std::upper_bound(all.begin(), all.end(), place);
  const size_t row = next == all.begin() ? 0 : size_t(next - all.begin()) - 1;
  return std::min(row, rows() - 1) * size_t(lanes);
}

}  // namespace quennary
