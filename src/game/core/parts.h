#pragma once

#include <memory>
#include <stdexcept>
#include <typeindex>
#include <utility>
#include <vector>

namespace quennary {

/// The row by which a feature adds an object of its own to an owner. The part's constructor takes the owner.
template <class Owner>
struct PartRow {
  std::type_index type;
  std::shared_ptr<void> (*make)(Owner& owner);

  template <class Part>
  static PartRow of() {
    return {typeid(Part),
            [](Owner& owner) -> std::shared_ptr<void> { return std::make_shared<Part>(owner); }};
  }
};

/// The parts of one owner, found by their type. They are made in the order of their rows and destroyed the
/// other way round.
template <class Owner>
class Parts {
 public:
  ~Parts() {
    while (!parts_.empty()) parts_.pop_back();
  }

  void make(Owner& owner, const std::vector<PartRow<Owner>>& rows) {
    for (const PartRow<Owner>& row : rows) parts_.emplace_back(row.type, row.make(owner));
  }
  template <class Part>
  Part& get() const {
    for (const auto& [type, part] : parts_)
      if (type == typeid(Part)) return *static_cast<Part*>(part.get());
    throw std::logic_error("a part was asked for that is not installed, or not made yet");
  }

 private:
  std::vector<std::pair<std::type_index, std::shared_ptr<void>>> parts_;
};

}  // namespace quennary
