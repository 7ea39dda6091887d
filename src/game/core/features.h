#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/value.h"

namespace quennary {

class Console;

/// What the features bring to the game, as rows of tables. Each feature has one function, in its install.cpp,
/// that adds its rows; shell/feature_list.cpp calls them all before the game is made. A kind of row is
/// declared by whoever reads it, so the readers know no feature and the features share no file.
class Features {
 public:
  template <class Row>
  void add(Row row) {
    std::shared_ptr<void>& table = tables_[typeid(Row)];
    if (!table) table = std::make_shared<std::vector<Row>>();
    static_cast<std::vector<Row>*>(table.get())->push_back(std::move(row));
  }

  /// In the order in which they were added.
  template <class Row>
  const std::vector<Row>& rows() const {
    static const std::vector<Row> none;
    const auto table = tables_.find(typeid(Row));
    return table == tables_.end() ? none : *static_cast<const std::vector<Row>*>(table->second.get());
  }

 private:
  std::unordered_map<std::type_index, std::shared_ptr<void>> tables_;
};

/// A value for the console's `get`, `expect` and `until`. It may be read before the player has logged in.
struct ConsoleValue {
  std::string name;
  std::function<Value()> read;
};

/// Adds a feature's commands to the console, if there is one.
struct ConsoleCommands {
  std::function<void(Console&)> addTo;
};

/// A window, pop-up or station screen that the console's `open NAME` shows with believable data.
struct Sample {
  enum class Where : uint8_t { space, station, login };

  std::string name;  ///< the feature, a dot and the window: "hangar.ship-info"
  std::function<void()> open;
  Where where = Where::space;  ///< where the player has to be for it
};

}  // namespace quennary
