#pragma once

#include "controls/layout_group.h"
#include "controls/theme.h"

namespace quennary {

class ItemPicture;

/// What the entries of the fitting's lists have in common: a card of a fixed size, with lines, a picture and
/// buttons placed from its top. An entry shows the moment it was made; its screen replaces it when the model
/// changes. Its buttons raise the events of FittingScreen with the entry's `record`.
class EntryCard : public LayoutGroup {
 public:
  static constexpr float kWidth = 242;
  /// The lowest button's top, from the card's lower edge, and the step to one above it: room for a finger
  /// each.
  static constexpr float kFooter = 70, kButtonStep = 72;

 protected:
  static constexpr float kInner = kWidth - 24;

  EntryCard(float height, Value record);

  std::shared_ptr<TextField> addLine(std::string_view text, float top, TextStyle style, float width = kInner);
  /// In the narrow font, since the names of items are long.
  std::shared_ptr<TextField> addName(std::string_view key, float top, Rgb color = theme::kText);
  std::shared_ptr<ItemPicture> addPicture(int itemTypeId, float top, float height);
  std::shared_ptr<Button> addButton(Name id, std::string_view key, float top, const char* event,
                                    theme::Role role = theme::Role::choice);
  void addInfoButton(float top);
  void report(Button& button, const char* event);

  const Value record_;
  Scope scope_;
};

}  // namespace quennary
