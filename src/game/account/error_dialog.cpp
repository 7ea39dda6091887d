#include "game/account/error_dialog.h"

#include <algorithm>

#include "base/utf8.h"
#include "controls/scroll_box.h"
#include "controls/theme.h"
#include "display/fonts.h"
#include "game/core/global.h"
#include "platform/window.h"

namespace quennary {
namespace {

constexpr float kWidth = 506;  // or more for a long title
constexpr Point kButton{200, 52};
constexpr float kGap = 14, kButtonsSeen = 4.5f;  // half a button tells that there are more

std::string orDefault(const std::string& text, const char* key, const char* english) {
  return text.empty() ? noticeText(key, english) : text;
}

bool canBeDrawn(std::string_view text) {
  Typeface& face = Fonts::shared().typeface("text", false);
  while (!text.empty())
    if (const Glyph& glyph = face.glyph(nextCharacter(text)); glyph.face && glyph.index == 0) return false;
  return true;
}

}  // namespace

std::string noticeText(std::string_view key, std::string_view english) {
  if (Global::_lnCheck(key))
    if (std::string text = Global::_ln(key); canBeDrawn(text)) return text;
  return std::string(english);
}

UIErrorDialog::UIErrorDialog(const std::string& title, const std::string& text, std::vector<Choice> choices)
    : UIWindow({.name = "notice", .layer = UILayer::system}) {
  if (choices.size() == 1) escape_ = choices.front().pressed;
  const std::string heading = orDefault(title, "facebookconnecterror.title", "That didn't work");
  const float width = std::max(kWidth, measureText(heading, theme::heading()).x);
  const auto parts = theme::window(heading, column(26, {}, Align::centre), accentColor(), false);
  parts.content
      ->add(theme::label(orDefault(text, "facebookconnecterror.desc", "Please try again later."),
                         theme::text(20, theme::kText, Align::centre), width))
      ->name = "desc";
  const bool below = choices.size() > 2;
  const auto buttons = make<LayoutGroup>(below ? column(kGap, {}, Align::centre) : row(kGap));
  std::shared_ptr<ScrollBox> list;
  if (below) {
    list = parts.content->add(make<ScrollBox>());
    list->setContent(buttons);
    list->setSize(width, std::min(float(choices.size()), kButtonsSeen) * (kButton.y + kGap) - kGap);
  } else {
    parts.content->add(buttons);
  }
  for (Choice& choice : choices) {
    const bool last = &choice == &choices.back();
    const auto made =
        buttons->add(theme::button(orDefault(choice.label, "mission.closebtn.text", "Close"),
                                   last ? theme::Role::main : theme::Role::plain, accentColor()));
    made->name = last ? "closer" : "other";
    made->setLimits(kButton, {});
    if (last)
      mainButton(made, std::move(choice.pressed));
    else
      button(made, std::move(choice.pressed));
  }
  setContent(parts.window)->name = "dialog";
  if (!list) return;
  parts.window->validate();
  list->scrollTo(list->mostPosition());
}

void UIErrorDialog::close() {
  if (escape_) escape_();
}

}  // namespace quennary
