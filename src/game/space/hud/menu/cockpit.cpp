#include "game/space/hud/menu/cockpit.h"

#include <fmt/format.h>

#include <algorithm>

#include "display/engine.h"
#include "game/assets/language/localization.h"
#include "game/core/events.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/social/chat/ui_chat_main.h"
#include "game/space/effects/reward_targets.h"
#include "game/space/hud/menu/cockpit_entry.h"
#include "game/space/hud/radar/minimap.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/toolkit/click_and_touch.h"

namespace quennary {
namespace {

constexpr std::string_view kEntryOrder[] = {"ranking",     "alliancemembers", "achievements",  "premium",
                                            "help_mobile", "help_browser",    "google_play",   "settings",
                                            "logout",      "announcement",    "facebook_page", "ranking_pvp"};
constexpr int kMenuColumns = 3, kMenuRows = 4;  // as many as the panel has room for
constexpr Point kFirstEntry{10, 6}, kEntryStep{124, 96};

const CockpitEntry* entryNamed(std::string_view name) {
  const auto& entries = Global::features->rows<CockpitEntry>();
  const auto found = std::ranges::find(entries, name, &CockpitEntry::name);
  return found == entries.end() ? nullptr : &*found;
}

}  // namespace

UICockpit::UICockpit() : UIElementGpu("UI_COCKPIT"), menu_(ui->clip("menu")) {
  name = "cockpit";
  menu_->visible = false;
  for (const DisplayObjectPtr& part : menu_->children()) part->visible = part->name == Name("cockpitbg");
  for (const CockpitEntry& entry : Global::features->rows<CockpitEntry>()) {
    const auto part = menu_->clip(entry.name);
    onPress(scope_, *part, [this, &entry] {
      if (!opened_) return;  // the second tap of a double tap
      setOpen(false);
      entry.choose();
    });
    for (const TouchKind kind : {ON_OVER, ON_OUT})
      ClickAndTouchGpu::add(scope_, *part, kind, [highlight = part->part("highlight"), kind] {
        highlight->visible = kind == ON_OVER;
      });
  }
  const auto opener = ui->button("open_btn");
  widenForFingers(*opener, {0, 0});
  setRewardTarget(RewardKind::item, opener);  // from here the way leads to the storage
  button(opener, [this] { setOpen(!opened_); });
  Global::gamepad->addGpuTrigger(scope_, opener, "right_button");
  Global::localization->updateText.connect(scope_, [this] { layOut(); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { setOpen(false); });
  whenFlightEnds(scope_, [this] { setOpen(false); });
  // It would lie over what the player has just opened.
  Global::dispatcher->addEventListener(scope_, InterfaceEvent::ELEMENT_ADDED, [this] { setOpen(false); });
}

float UICockpit::layOut() {
  menu_->text("cockpitbg/label")->setText(Global::_ln("cockpit.text"));
  shown_.clear();
  for (const std::string_view entryName : kEntryOrder) {
    const CockpitEntry* const entry = entryNamed(entryName);
    const auto part = menu_->clip(entryName);
    part->visible = entry && (!entry->shown || entry->shown());
    if (!part->visible) continue;
    part->part("highlight")->visible = false;
    part->text("label")->setText(entry->label ? entry->label()
                                              : Global::_ln(fmt::format("cockpit.menu_{}.text", entryName)));
    shown_.push_back(part);
  }
  // They fill the lowest rows, and leave the middle of the last one to the title. The rows above stay behind
  // the screen's edge.
  const int count = int(shown_.size()), unused = kMenuRows - 1 - (count + 1) / kMenuColumns;
  for (int i = 0; i < count; ++i)
    shown_[size_t(i)]->moveTo(kFirstEntry.x + kEntryStep.x * float(i % kMenuColumns),
                              kFirstEntry.y + kEntryStep.y * float(unused + i / kMenuColumns));
  return -kEntryStep.y * float(unused);
}

void UICockpit::setOpen(bool open) {
  if (std::exchange(opened_, open) == open) return;
  Container& hud = Global::gpuUI->layer(UILayer::hud);
  const float away = -menu_->localBounds().bottom();
  if (open && !std::exchange(menu_->visible, true)) menu_->y = away;
  if (open) {
    showChat(false);
    // On a phone the panel would cover its title.
    if (UIMiniMap* const map = Global::gpuUI->existing<UIMiniMap>(); map && map->isMinimapOverviewOpen())
      map->toggle();
    // Above the windows that leave the game usable, like the news.
    if (parent() == &hud) place_ = hud.indexOf(*this);
    Global::gpuUI->layer(UILayer::windows).add(shared_from_this());
  }
  navigation_.removeDPadControll();
  sliding_.reset();
  if (open) Global::engine->stage->onEscape(sliding_, [this] { setOpen(false); });
  Global::engine->motion.tween(sliding_, menu_).to("y", open ? layOut() : away).then([this, &hud] {
    if (opened_) return showGamepadOptions();
    menu_->visible = false;
    hud.insert(shared_from_this(), place_);  // below what has been opened since
    showChat(true);
  });
}

void UICockpit::showGamepadOptions() {
  if (!Global::gamepad->hasGamePad()) return;
  GamePadNavigationHelper::Elements entries;
  for (const auto& part : shown_) entries.push_back(GamePadNavigationHelper::getHelperElement(part));
  navigation_.addDPadControll(menu_, std::move(entries), {Point{30, menu_->height()}, true});
}

void UICockpit::showChat(bool shown) {
  UIChatMain* const chat = UIChatMain::current();
  if (!chat) return;
  if (shown)
    chat->enable();
  else
    chat->disable();
}

}  // namespace quennary
