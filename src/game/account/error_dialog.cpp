#include "game/account/error_dialog.h"

#include <algorithm>

#include "controls/theme.h"

namespace quennary {
namespace {

constexpr float kWidth = 506;  // or more for a long title

}  // namespace

UIErrorDialog::UIErrorDialog(const std::string& title, const std::string& text, std::vector<Choice> choices)
    : LayoutGroup(column()) {
  name = "dialog";
  const float width = std::max(kWidth, measureText(title, theme::heading()).x);
  const auto parts = theme::window(title, column(26, {}, Align::centre), theme::kAccent, false);
  parts.content->add(theme::label(text, theme::text(20, theme::kText, Align::centre), width))->name = "desc";
  const auto buttons = parts.content->add(make<LayoutGroup>(row(14)));
  for (Choice& choice : choices) {
    const bool last = &choice == &choices.back();
    const auto button =
        buttons->add(theme::button(choice.label, last ? theme::Role::main : theme::Role::plain));
    button->name = last ? "closer" : "other";
    button->setLimits({200, 52}, {});
    if (choice.pressed) button->onTriggered(scope_, std::move(choice.pressed));
  }
  add(parts.window);
}

}  // namespace quennary
