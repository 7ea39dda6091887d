/*
 * Shows two forms: one that checks what was entered, and a longer one inside a scrolling box. In
 * the first, the button and the password box's "entered" event run the same check, which marks the
 * wrong boxes and writes one answer below the button. In the second, a label follows the text and
 * counts the characters that are left. Nothing is sent anywhere.
 */
#include "app/gallery/cards.h"

#include <fmt/format.h>

#include "base/utf8.h"
#include "controls/picker.h"
#include "controls/scroll_box.h"
#include "controls/text_box.h"
#include "controls/theme.h"
#include "controls/toggle.h"

namespace quennary {

void showForms(PageContext& context) {
  Cards cards(context, "Forms",
              "Frames show where one writes, what is wrong and what is locked. Tab goes on.", 2, 1);

  Container& first = cards.next("Sign up", "theme::textBox(prompt)");
  const auto form = first.add(make<LayoutGroup>(column(12, {4, 8, 4, 8})));
  // Fills a narrow card but stops at 460: a card of 600 still gets a form of 460.
  const float wide = std::min(cards.width, 460.f);
  form->setSize(wide, 0);
  const auto field = [&](const char* caption, const std::shared_ptr<TextBox>& box) {
    form->add(theme::label(caption, theme::text(18, theme::kQuiet)));
    form->add(box, {.widthPart = 1});
    return box;
  };
  const auto name = field("Pilot name", theme::textBox("At least three letters"));
  name->name = "pilot";
  InputOptions secret;
  secret.kind = TextKind::password;
  secret.prompt = "Password";
  const auto password = field("Password", theme::textBox(std::move(secret)));
  const auto locked = field("Account", theme::textBox(""));
  locked->setText("QN-48213-K");
  locked->setEnabled(false);
  const auto terms = form->add(theme::checkBox("I fly at my own risk"));
  // Made before the button because the check needs it, but added after it, so that it stands
  // below.
  const auto answer = theme::label("", theme::text(18, theme::kQuiet), cards.width - 20);
  const auto go = form->add(theme::button("Enlist", theme::Role::main, theme::kFaction2));
  go->name = "enlist";
  form->add(answer);
  // The boxes are captured as plain pointers, since the password box holds a copy of this handler
  // itself and would otherwise keep itself alive.
  const auto send = [=, name = name.get(), password = password.get(), terms = terms.get()] {
    name->setWrong(name->text().size() < 3);
    password->setWrong(password->text().empty());
    // Both boxes are marked on each run, but the answer names just the first problem: with "Al"
    // and no password both are wrong, and the text speaks of the name.
    answer->setText(name->text().size() < 3    ? "That name is too short."
                    : password->text().empty() ? "You need a password."
                    : !terms->selected()       ? "And the risk?"
                                               : "Welcome aboard, " + name->text() + ".");
  };
  go->onTriggered(context.scope, send);
  password->on(context.scope, "entered", [send](Event&) { send(); });

  Container& second = cards.next("A longer text, in a box that scrolls", "options.lines = true");
  const auto box = second.add(make<ScrollBox>());
  box->setSize(wide, cards.height);
  const auto letter = make<LayoutGroup>(column(14, {4, 8, 14, 8}));
  letter->add(theme::label("To", theme::text(18, theme::kQuiet)));
  letter->add(theme::picker({"Alliance leader", "Dock master", "Support"}), {.widthPart = 1});
  letter->add(theme::label("Message", theme::text(18, theme::kQuiet)));
  InputOptions lines;
  lines.lines = true;
  lines.enterEnds = false;
  // The same 400 stands in the label's first text and in the subtraction below; the three have to
  // change together.
  lines.most = 400;
  lines.prompt = "What is it about?";
  const auto text = letter->add(theme::textBox(std::move(lines)), {.widthPart = 1});
  text->name = "letter";
  text->setSize(0, 170);
  const auto left = letter->add(theme::label("400 characters left", theme::text(18, theme::kQuiet)));
  // Counts characters and not bytes, so "Żar" takes 3 from the 400 although it is 4 bytes long in
  // UTF-8.
  text->onChanged(context.scope, [left, text = text.get()] {
    left->setText(fmt::format("{} characters left", 400 - countCharacters(text->text())));
  });
  letter->add(theme::label("Copy to", theme::text(18, theme::kQuiet)));
  for (const char* to : {"Fleet channel", "Own log", "Lawyer"}) letter->add(theme::checkBox(to));
  letter->add(theme::button("Send", theme::Role::main));
  box->setContent(letter);
  box->setShade(Cards::kGround, 1);
}

}  // namespace quennary
