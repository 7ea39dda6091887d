#include "display/text_input.h"

#include "app/gallery/cards.h"
#include "base/utf8.h"
#include "controls/theme.h"

namespace quennary {

void showTextInput(PageContext& context) {
  Cards cards(context, "Text input",
              "Fields to write in, as one knows them: try the mouse, keys and the clipboard.", 2, 4);
  const float wide = cards.width, high = cards.height;
  const auto put = [&](Name name, std::string_view title, std::string_view call, InputOptions options,
                       TextStyle style = theme::text()) {
    Container& card = cards.next(title, call);
    const bool lines = options.lines;
    const float height = lines ? high - 6 : 38;
    card.add(make<Shape>())->fill(theme::kGround).outline(1, theme::kLine).rect({0, 0, wide, height});
    const auto field =
        card.add(make<InputField>(wide - 20, height - (lines ? 8 : 0), style, std::move(options)));
    field->name = name;
    field->moveTo(10, lines ? 4 : 0);
    return field;
  };

  put("line", "One line", "make<InputField>(width, height)", {.prompt = "Your name"})
      ->setText("Too long for its box, so the text moves along with the caret");
  put("password", "Password", ".kind = TextKind::password",
      {.kind = TextKind::password, .prompt = "Password"});
  put("digits", "Digits only, four at most", ".most = 4, .allows = ...",
      {.kind = TextKind::number,
       .most = 4,
       .allows = [](char32_t c) { return c >= '0' && c <= '9'; },
       .prompt = "0000"},
      theme::text(20, theme::kText, Align::centre));
  const auto disabled = put("disabled", "Disabled", "setEnabled(false)", {});
  disabled->setText("Nobody writes here");
  disabled->setEnabled(false);

  put("lines", "Several lines", ".lines = true, .enterEnds = false", {.lines = true, .enterEnds = false})
      ->setText(
          "Enter begins a new line.\nUp and down keep their column, and the wheel scrolls when there is more "
          "than the box can show.");
  const auto chat = put("message", "A message", ".lines = true; \"entered\"",
                        {.lines = true, .most = 160, .prompt = "Say something, then press enter"});
  Container& heard = cards.next("What was said", "field->on(scope, \"entered\", ...)");
  const auto said = heard.add(make<TextField>(wide, high, "", theme::text(18, theme::kQuiet)));
  chat->on(context.scope, "entered", [chat = chat.get(), said](Event&) {
    said->setText(chat->text());
    chat->setText({});
  });
  const auto counted =
      cards.next("Changes", "field->on(scope, \"changed\", ...)")
          .add(make<TextField>(wide, 0.f, "0 of 160 characters", theme::text(18, theme::kQuiet)));
  chat->on(context.scope, "changed", [chat = chat.get(), counted](Event&) {
    counted->setText(std::to_string(countCharacters(chat->text())) + " of 160 characters");
  });
}

}  // namespace quennary
