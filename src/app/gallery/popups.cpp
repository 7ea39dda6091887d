/*
 * Five buttons open pop-ups of different kinds: a growing stack, a question, a window with a red
 * veil, one with a text box, and a note that leaves the rest usable. The windows go through
 * Desk::open, which scales them, connects their closing and passes them to the stage's PopupLayer,
 * while the note goes to the layer directly. All handlers share one Desk with the count of stacked
 * windows and the label that reports a closing.
 */
#include "app/gallery/gallery.h"

#include <fmt/format.h>

#include "base/random.h"
#include "controls/popup_layer.h"
#include "controls/text_box.h"
#include "controls/theme.h"
#include "display/stage.h"

namespace quennary {
namespace {

constexpr float kTextWidth = 400;

// Engine and scope are borrowed from the page and have to outlive the desk. The handlers made in
// open() hold a plain `this`, so the desk must stay alive and in place for as long as they can
// run.
struct Desk {
  Engine* engine;
  Scope* scope;
  std::shared_ptr<TextField> heard;
  // Goes up with each window of the stack and not down when one closes, so no title comes twice.
  int opened = 0;

  PopupLayer& layer() const { return PopupLayer::of(*engine->stage); }
  void open(const theme::WindowParts& parts, PopupOptions options = {}) {
    // Pop-ups stand on the stage itself, so they take the interface's scale here.
    parts.window->setScale(heard->matrixTo(nullptr).scale());
    // The close button belongs to the window, so an owning pointer in its handler would keep the
    // window alive in a ring. If the window is already gone, lock() gives null and nothing
    // happens.
    const std::weak_ptr<LayoutGroup> window = parts.window;
    const auto close = [this, window] {
      if (const auto open = window.lock()) layer().close(*open);
    };
    // A window can come without a close button, like the question below, and then there is nothing
    // to connect.
    if (parts.close) parts.close->onTriggered(*scope, close);
    parts.window->on(*scope, "closed", [this](Event&) {
      heard->setText("Closed. Open now: " + std::to_string(layer().count()));
    });
    layer().open(parts.window, std::move(options));
  }
};

// Each window carries a button that calls this again, so the stack grows by one with each press.
// Odd numbers take the second faction's color, even ones the first's.
void openNext(const std::shared_ptr<Desk>& desk) {
  const int number = ++desk->opened;
  const auto parts = theme::window(fmt::format("Window {}", number), column(16),
                                   number % 2 ? theme::kFaction2 : theme::kFaction1);
  // Each window already open takes 70 off the width of the text, down to 220: with none open it is
  // 400, then 330, 260 and 220 from there on. The count is read before this window joins the
  // layer.
  parts.content->add(
      theme::label("Each pop-up has its own veil, and the keyboard stays inside the one on top. "
                   "Escape closes it.",
                   theme::text(), std::max(220.f, kTextWidth - 70.f * float(desk->layer().count()))));
  const auto more = parts.content->add(theme::button("Another one", theme::Role::main));
  more->name = "more";
  more->onTriggered(*desk->scope, [desk] { openNext(desk); });
  desk->open(parts);
}

}  // namespace

void showPopups(PageContext& context) {
  const auto all = context.area.add(make<LayoutGroup>(column(18, {24, 16, 24, 24})));
  all->add(theme::label("Pop-ups", theme::heading()));
  const auto heard = all->add(theme::label("They stay in the middle when the window changes its size.",
                                           theme::text(18, theme::kQuiet)));
  const auto desk = std::make_shared<Desk>(Desk{&context.engine, &context.scope, heard});
  const auto button = [&](const char* label, const char* name, std::function<void()> open) {
    const auto made = all->add(theme::button(label));
    made->name = name;
    made->setSize(300, 0);
    made->onTriggered(context.scope, std::move(open));
  };

  button("A stack of them", "stack", [desk] { openNext(desk); });
  button("A question", "question", [desk] {
    const auto parts = theme::window("Sell Warden?", column(20), theme::kDanger, false);
    parts.content->add(theme::label("You get 84,000 credits. Its weapons go back to your store.",
                                    theme::text(), kTextWidth));
    const auto line = parts.content->add(make<LayoutGroup>(row(12)));
    const std::weak_ptr<LayoutGroup> window = parts.window;
    // Goes through false first, so "Keep it" stands before "Sell". Both answers do the same here
    // and close the window.
    for (const bool sell : {false, true}) {
      const auto made = line->add(
          theme::button(sell ? "Sell" : "Keep it", sell ? theme::Role::danger : theme::Role::plain));
      made->name = sell ? "sell" : "keep";
      made->onTriggered(*desk->scope, [desk, window] {
        if (const auto open = window.lock()) desk->layer().close(*open);
      });
    }
    desk->open(parts);
  });
  button("A veil of its own", "veil", [desk] {
    const auto parts = theme::window("Red alert", column(16), theme::kFaction1);
    parts.content->add(theme::label("The overlay is whatever its maker likes.", theme::text(), kTextWidth));
    // The veil is passed as a function that makes it, not as a finished object.
    desk->open(parts, {.overlay = [] { return make<Quad>(100.f, 100.f, 0x5A0A08, 0.7f); }});
  });
  button("With something to write", "write", [desk] {
    const auto parts = theme::window("New name", column(16));
    const auto box = parts.content->add(theme::textBox("Name of the ship"));
    box->setSize(kTextWidth, 0);
    parts.content->add(theme::button("Paint it on", theme::Role::main));
    desk->open(parts);
    // Comes after open(), since the box has to be on the stage before it can take the focus.
    desk->engine->stage->setFocus(box->field().shared_from_this());
  });
  button("A note that blocks nothing", "note", [desk] {
    const auto note = make<LayoutGroup>(column(0, 20));
    note->setBackground(theme::panel(theme::kGold));
    note->add(theme::label("Saved. A touch beside it closes it.", theme::text()));
    // The note doesn't pass through Desk::open, so it has to take over the interface's scale
    // itself. Its closing isn't reported in the label either.
    note->setScale(desk->heard->matrixTo(nullptr).scale());
    desk->layer().open(note, {.modal = false, .dismissed = true});
  });
}

}  // namespace quennary
