#include <fmt/format.h>

#include "app/gallery/cards.h"
#include "app/gallery/content.h"
#include "app/gallery/game_loops.h"
#include "controls/picker.h"
#include "controls/stepper.h"
#include "controls/theme.h"
#include "controls/toggle_switch.h"
#include "game/windows/toolkit/debug_window.h"
#include "game/windows/toolkit/kinetic_scroll_area.h"
#include "game/windows/toolkit/small_controls.h"
#include "game/windows/toolkit/tweens.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

constexpr double kMinute = 60000;

std::shared_ptr<SoundedButton> gameButton(std::string_view label, bool main = false) {
  const std::string name = main ? "default_green_btn_" : "default_button_";
  const auto button = UIUtils::buttonFactory(name + "up", name + "down", name + "down");
  button->setLabel(label);
  button->setLabelStyle(UIUtils::labelFormat(26, main ? 0x0A111C : 0xFFFFFF, Align::centre));
  button->setSize(160, 52);
  return button;
}

void showChoices(Container& card, const PageContext& context) {
  const auto all = card.add(UIUtils::layoutGroup(UIUtils::HLayout(0, 18, Align::left, Vertical::middle)));
  all->y = 8;
  const auto language = all->add(UIUtils::pickerFactory());
  language->name = "language";
  language->setSize(150, 0);
  language->setItems({"English", "Deutsch", "Polski"});
  language->select(0);
  const auto sound = all->add(UIUtils::toggleSwitchFactory());
  sound->setLabels("On", "Off");
  sound->setOn(true);

  const auto below = card.add(UIUtils::layoutGroup(UIUtils::HLayout(0, 18, Align::left, Vertical::middle)));
  below->y = 66;
  const std::string name = "createInstance_hivespawn_";
  const auto amount = below->add(UIUtils::numericStepperFactory(name + "minusBTN", name + "minusBTN_select",
                                                                name + "plusBTN", name + "plusBTN_select"));
  amount->setRange(0, 12, 1);
  const auto both = std::make_shared<ToggleGroup>();
  for (int i = 0; i < 2; ++i)
    below->add(UIUtils::toggleButtonFactory("checkbox_unchecked", "", "checkbox_checked", "", both.get()));
  below->on(context.scope, "removed", [both](Event&) {});
}

void showTimes(Container& card, const PageContext& context) {
  const auto slot = card.add(make<ProgressBarSmall>());
  slot->setSize(std::min(320.f, card.parent()->width() - 40), 0);
  slot->y = 8;
  const auto now = [&engine = context.engine] { return double(inMilliseconds(engine.clock.now())); };
  slot->startTime = now() - kMinute / 4;
  slot->baseEndTime = now() + kMinute;
  slot->setEndTime(slot->baseEndTime);
  context.engine.clock.every(context.scope, 1s, [=, slot = slot.get()] { slot->setValue(now()); });
  const auto robots = card.add(make<CustomProgressBar>(0, 100, 65, "station_bots_progressbar_small_black",
                                                       "station_bots_progressbar_small_blue",
                                                       "station_bots_progressbar_small_glare"));
  robots->moveTo(0, 62);
  const auto quicker = card.add(gameButton("Speed up"));
  quicker->moveTo(170, 56);
  quicker->onTriggered(context.scope, [&scope = context.scope, slot] {
    Tweens::to(scope, slot, {{"endTime", slot->endTime() - kMinute / 4}}, 1);
  });
}

std::shared_ptr<Container> friends(float width) {
  const auto rows = make<Container>();
  for (int i = 0; i < 24; ++i) {
    const auto row = rows->add(theme::button(fmt::format("Friend {}", i + 1)));
    row->setSize(width, 44);
    row->y = float(i) * 50;
  }
  return rows;
}

void buildToolkit(PageContext context, GalleryContent& content) {
  GameLoops::run(context);
  constexpr const char* kSheets[] = {
      "/ui/popups/defaults/defaults.xml",
      "/ui/popups/createinstancefightgrouppopup/createinstancefightgrouppopup.xml"};
  content.assets().assets.loadAssets(
      context.scope, {std::begin(kSheets), std::end(kSheets)}, [context]() mutable {
        Cards cards(context, "Toolkit", "The game's own controls, in the art of its content.", 2, 3);
        const float wide = cards.width, high = cards.height;

        Container& buttons = cards.next("Buttons", "UIUtils::buttonFactory(up, over, down)");
        const auto line = buttons.add(UIUtils::layoutGroup(UIUtils::HLayout(0, 14)));
        line->y = 8;
        line->add(gameButton("Main", true));
        const auto locked = line->add(gameButton("Locked"));
        locked->setEnabled(false);
        locked->alpha = 0.7f;

        showChoices(cards.next("Choices", "UIUtils::pickerFactory()"), context);
        showTimes(cards.next("Times", "bar->setEndTime(milliseconds)"), context);

        Container& lists = cards.next("A dialog's list", "KineticScrollArea2(rows, view, options)");
        lists.add(
            make<KineticScrollArea2>(friends(wide - 40), Rect{0, 0, wide - 40, high},
                                     KineticScrollArea::Options{.horizontal = false, .scrollBars = true}));

        Container& across = cards.next("The same across", "area->enableControls(place, gap)");
        const auto reports = make<Container>();
        for (int i = 0; i < 12; ++i) {
          const auto button = reports->add(theme::button(fmt::format("Report {}", i + 1)));
          button->x = float(i) * 150;
        }
        const auto area = across.add(make<KineticScrollArea>(reports, Rect{0, 0, wide, 60},
                                                             KineticScrollArea::Options{.vertical = false}));
        area->enableControls({140, 68}, 10);

        Container& tools = cards.next("For those who work on it", "window->output(text)");
        const auto window = std::make_shared<std::shared_ptr<DebugWindow>>();
        const auto notes = tools.add(gameButton("Notes"));
        notes->name = "notes";
        notes->y = 8;
        notes->onTriggered(context.scope, [window, page = &context.area, count = 0]() mutable {
          if (!*window) *window = page->add(make<DebugWindow>(300.f, 200.f, 0, 16.f));
          if (!(*window)->enabled() || !(*window)->visible) (*window)->setEnabled(true);
          (*window)->output(fmt::format("Note {}: pull me, or make me larger at the corner.", ++count));
        });
      });
}

}  // namespace

void showToolkit(PageContext& context) { context.content->open(context, buildToolkit); }

}  // namespace quennary
