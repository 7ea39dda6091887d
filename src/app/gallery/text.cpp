#include "display/text.h"

#include <fmt/format.h>

#include "app/gallery/cards.h"
#include "controls/theme.h"
#include "display/image.h"

namespace quennary {

void showText(PageContext& context) {
  FrameClock& motion = context.engine.motion;
  Cards cards(context, "Text", "Any script, sharp at any size. Changing it is as cheap as drawing it.", 3, 4);
  const float wide = cards.width, high = cards.height;
  const auto put = [&](Container& card, float y, std::string_view text, const TextStyle& style) {
    const auto field = card.add(make<TextField>(wide, 0.f, text, style));
    field->y = y;
    return field;
  };

  Container& sizes = cards.next("Sizes", "TextStyle{.size = 12}");
  float y = 0;
  for (const float size : {12.f, 15.f, 20.f, 30.f}) {
    if (y + size * 1.2f > high + 8) break;
    put(sizes, y, "Warden 8,400 Ёлка", theme::text(size));
    y += size * 1.2f;
  }

  const auto wrapped =
      put(cards.next("Wrapped", "make<TextField>(width, 0, text)"), 0,
          "Words move to the next line when the box gets too narrow for them.", theme::text(17));
  motion.tween(context.scope, wrapped, 3).to("width", wide * 0.6).ease(Ease::quadInOut).yoyo();

  Container& aligned = cards.next("Aligned", ".align = Align::centre");
  put(aligned, 0, "left", theme::text(17));
  put(aligned, 24, "centre", theme::text(17, theme::kText, Align::centre));
  put(aligned, 48, "right", theme::text(17, theme::kText, Align::right));

  TextStyle shrinking = theme::heading(24, theme::kText, Align::centre);
  shrinking.shrink = true, shrinking.wrap = false, shrinking.vertical = Vertical::middle;
  const auto label = cards.next("Shrinks to fit", ".shrink = true")
                         .add(make<TextField>(wide, high, "Ausrüstungsverwaltung", shrinking));
  motion.tween(context.scope, label, 3).to("width", wide * 0.5).ease(Ease::quadInOut).yoyo();

  put(cards.next("Marked up", "setMarkup(\"<b>...\")"), 0, {}, theme::text(17))
      ->setMarkup(
          "Some <b>bold</b>, <i>slanted</i> and <u>underlined</u> words, <font color='#FF4B2E'>red</font> "
          "and <font color='#34E5B8' size='24'>large</font> ones.");

  TextStyle clock = theme::heading(30);
  clock.evenDigits = true;
  const auto running = put(cards.next("Running numbers", ".evenDigits = true"), 10, {}, clock);
  running->onFrame(context.scope, [running, time = 8049.0](double passed) mutable {
    time -= passed;
    const int whole = int(time);
    running->setText(fmt::format("{:02}:{:02}:{:02}.{:02}", whole / 3600, whole / 60 % 60, whole % 60,
                                 int((time - whole) * 100)));
  });

  const auto scaled = cards.next("Scaled", "setScale(2); sharp again when it rests")
                          .add(make<TextField>(0.f, 0.f, "Level 14", theme::text(16)));
  scaled->centrePivot();
  scaled->moveTo(wide / 2, high / 2);
  motion.tween(context.scope, scaled, 0.6).to("scale", 3).ease(Ease::quadInOut).yoyo().repeat(0, 1);

  const auto turned =
      cards.next("Turned", "rotation").add(make<TextField>(0.f, 0.f, "Follow the beacon", theme::text(20)));
  turned->centrePivot();
  turned->moveTo(wide / 2, high / 2);
  turned->rotation = -0.25f;
  motion.tween(context.scope, turned, 4).to("rotation", 0.25).ease(Ease::quadInOut).yoyo();

  Container& pointed = cards.next("Characters", "characterAt(place), characterBounds(i)");
  const auto mark = pointed.add(make<Quad>(0.f, 0.f, theme::kAccent, 0.4f));
  const auto read =
      put(pointed, 0, "Point at any letter here: each one knows where it stands.", theme::text(18));
  read->onTouch(context.scope, [mark, read](TouchEvent& event) {
    const Rect at = read->characterBounds(read->characterAt(read->fromStage(event.changed.place)));
    mark->moveTo(at.x, at.y);
    mark->setSize(event.left ? 0 : at.width, at.height);
  });

  Container& many = cards.next("Hundreds", "all changed in every picture");
  std::vector<std::shared_ptr<TextField>> labels;
  for (float top = 0; top + 11 < high; top += 11)
    for (float left = 0; left + 34 < wide; left += 36) {
      labels.push_back(many.add(make<TextField>(0.f, 0.f, "", theme::text(10, theme::kQuiet))));
      labels.back()->moveTo(left, top);
    }
  many.onFrame(context.scope, [labels, count = 0](double) mutable {
    for (const auto& each : labels)
      each->setText(fmt::format("{:06}", count = (count * 13 + 7919) % 1000000));
  });

  Container& spaced = cards.next("Spaced", ".spacing = 5, .leading = 8");
  TextStyle airy = theme::text(18);
  airy.spacing = 5, airy.leading = 8;
  put(spaced, 0, "Letters and lines stand apart.", airy);

  Container& shaded = cards.next("Shaded", ".shadow = 0.6f");
  shaded.add(make<Quad>(wide, high - 6, 0x2E7C96));
  const float step = (high - 6) / 3;
  float below = (step - 22) / 2;
  for (const float shadow : {0.f, 0.6f, 0.85f}) {
    TextStyle style = theme::text(18, theme::kText, Align::centre);
    style.shadow = shadow;
    put(shaded, below, fmt::format("{:g}", shadow), style);
    below += step;
  }
}

}  // namespace quennary
