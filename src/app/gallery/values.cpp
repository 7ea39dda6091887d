#include "app/gallery/cards.h"

#include <fmt/format.h>

#include "base/random.h"
#include "controls/progress_bar.h"
#include "controls/slider.h"
#include "controls/stepper.h"
#include "controls/theme.h"

namespace quennary {

void showValues(PageContext& context) {
  Cards cards(context, "Values",
              "Numbers that are set or shown. Hold a button, push a thumb, or use the arrow keys.", 2, 2);
  const float wide = std::min(cards.width, 360.f);

  Container& steppers = cards.next("Steppers", "theme::stepper(least, most)");
  const auto amounts = steppers.add(make<LayoutGroup>(column(16, {0, 8, 0, 0})));
  const auto count = amounts->add(theme::stepper(0, 10000));
  count->name = "count";
  count->setValue(42);
  const auto price =
      amounts->add(theme::label("42 torpedoes, 1,050 credits", theme::text(18, theme::kQuiet)));
  count->onChanged(context.scope, [count = count.get(), price] {
    price->setText(fmt::format("{} torpedoes, {:.0f} credits", int(count->value()), count->value() * 25));
  });
  const auto few = amounts->add(theme::stepper(1, 5, 1, false));
  few->setFormat([](double value) { return fmt::format("{} / 5", int(value)); });

  Container& sliders = cards.next("Sliders", "theme::slider(least, most, step)");
  const auto levels = sliders.add(make<LayoutGroup>(column(20, {0, 10, 0, 0})));
  const auto volume = levels->add(theme::slider(0, 100));
  volume->name = "volume";
  volume->setSize(wide, 0);
  volume->setValue(65);
  const auto zoom = levels->add(theme::slider(1, 5, 1, theme::kFaction1));
  zoom->setSize(wide, 0);
  zoom->setValue(3);
  const auto off = levels->add(theme::slider(0, 1));
  off->setSize(wide, 0);
  off->setValue(0.3);
  off->setEnabled(false);

  Container& bars = cards.next("Progress", "bar->fillTo(value)");
  const auto all = bars.add(make<LayoutGroup>(column(18, {0, 10, 0, 0})));
  const struct {
    Rgb color;
    double value, planned;
  } kinds[] = {{0xB8C4D0, 72, 0}, {theme::kAccent, 58, 70}, {theme::kSuccess, 34, 0}, {theme::kGold, 63, 68}};
  for (const auto& kind : kinds) {
    const auto bar = all->add(theme::progressBar(kind.color));
    bar->setSize(wide, 0);
    bar->setRange(0, 100);
    bar->setPlanned(kind.planned);
    bar->fillTo(kind.value, 0.8);
    context.engine.clock.every(context.scope, 3s,
                               [bar = bar.get(), random = Random(uint64_t(kind.color))]() mutable {
                                 bar->fillTo(random.real(5, 100));
                               });
  }

  Container& together = cards.next("Together", "slider->onChanged(scope, ...)");
  const auto mixed = together.add(make<LayoutGroup>(column(18, {0, 10, 0, 0})));
  const auto bar = mixed->add(theme::progressBar(theme::kFaction2, 26));
  bar->setSize(wide, 0);
  bar->setRange(0, 100);
  const auto hand = mixed->add(theme::slider(0, 100, 0, theme::kFaction2));
  hand->setSize(wide, 0);
  hand->onChanged(context.scope, [bar = bar.get(), hand = hand.get()] { bar->setValue(hand->value()); });
  hand->setValue(50);
}

}  // namespace quennary
