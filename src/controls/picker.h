#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "controls/button.h"
#include "controls/list.h"

namespace quennary {

/// A button that shows one of several texts and opens a list of them to choose another. The list stands below
/// the button, or above where there is more room, as large as the button is seen. Raises "changed".
class Picker : public Button {
 public:
  using Row = ItemRow<std::string>;

  /// How the rows of the list and the panel behind it look.
  struct Skins {
    std::function<std::shared_ptr<Row>()> row;
    std::function<DisplayObjectPtr()> panel;
    Edges padding = 4;
  };

  explicit Picker(Skins skins);

  void setItems(std::vector<std::string> items);
  void select(size_t index);
  size_t selected() const { return selected_; }
  /// The sign at the right end that says there is more to see.
  void setArrow(const DisplayObjectPtr& arrow, float right);

  void openList();
  void closeList();
  bool isOpen() const { return panel_ != nullptr; }

  void setEnabled(bool enabled) override;
  bool pressed(const KeyInput& key) override;
  std::string_view kind() const override { return "picker"; }

 protected:
  void tapped() override;
  void stageChanged(Stage* stage) override;

 private:
  void arrange() override;
  void placeList();

  Skins skins_;
  std::shared_ptr<Collection<std::string>> items_ = std::make_shared<Collection<std::string>>();
  size_t selected_ = SIZE_MAX;
  DisplayObjectPtr arrow_;
  float arrowRight_ = 0;
  std::shared_ptr<LayoutGroup> panel_;
  std::shared_ptr<List<std::string>> list_;
  Scope listScope_;
};

}  // namespace quennary
