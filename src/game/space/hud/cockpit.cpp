#include "game/space/hud/cockpit.h"

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/core/version.h"
#include "game/settings/settings_popup.h"
#include "game/space/map/world_map.h"
#include "game/windows/toolkit/click_and_touch.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr int kColumns = 3, kRows = 4;  // as many as the panel has room for
constexpr Point kFirst{10, 6}, kStep{124, 96};
constexpr double kSlide = 0.4;

void logout() {
  AccountAuthentication& account = *Global::account;
  if (account.hasEmailSet() || account.isFBAccount())
    account.logout();
  else
    account.displayEmailSignup();  // or the pilot would be lost
}

std::string page() {
  constexpr char kOption[] = "facebook_likeurl";
  return Global::version->hasOption(kOption) ? Global::version->address(kOption) : "";
}
bool always() { return true; }
/// Phones have no windows, and who comes from another site logs out there.
bool inWindow() { return Device::current().kind == Device::Kind::web; }

struct Entry {
  std::string_view name;
  const char* label;
  bool (*shown)();
  void (*choose)();
};
const Entry kEntries[] = {
    {"worldmap", "open_map_button.text", always, [] { Global::map->showFullMap(); }},
    {"settings", "cockpit.menu_settings.text", always,
     [] { SettingsPopup::toggle(*Global::settingController); }},
    {"fullscreen", "cockpit.menu_fullscreen.text", inWindow,
     [] {
       Window& window = *Global::engine->window;
       window.setFullscreen(!window.fullscreen());
     }},
    {"facebook_page", "cockpit.menu_facebook_page.text", [] { return !page().empty(); },
     [] { openAddress(page()); }},
    {"logout", "cockpit.menu_logout.text",
     [] { return inWindow() && !Global::account->hasInstallProvider(); }, logout},
};

}  // namespace

UICockpit::UICockpit() : art_(add(Global::models->getClip("UI_COCKPIT"))), menu_(art_->clip("menu")) {
  name = "cockpit";
  for (const DisplayObjectPtr& part : menu_->children()) part->visible = part->name == Name("cockpitbg");
  for (const Entry& entry : kEntries) {
    const auto part = menu_->clip(entry.name);
    const auto highlight = part->part("highlight");
    highlight->visible = false;
    part->setHandCursor(true);
    ClickAndTouchGpu::add(scope_, *part, ON_PRESSED, [this, &entry](TouchEvent&) {
      entry.choose();
      open(false);
    });
    for (const TouchKind kind : {ON_OVER, ON_OUT})
      ClickAndTouchGpu::add(scope_, *part, kind, [highlight = highlight.get(), kind](TouchEvent&) {
        highlight->visible = kind == ON_OVER;
      });
  }
  menu_->visible = false;
  const Rect button = art_->boundsIn(this);
  bounds_ = {-button.right(), 0, 2 * button.right(), button.bottom()};
  ClickAndTouchGpu::add(scope_, *art_->part("open_btn"), ON_PRESSED, [this](TouchEvent&) { open(!open_); });
}

void UICockpit::layOut() {
  std::vector<std::shared_ptr<ClipSprite>> shown;
  for (const Entry& entry : kEntries) {
    const auto part = menu_->clip(entry.name);
    part->visible = entry.shown();
    if (!part->visible) continue;
    part->text("label")->setText(Global::_ln(entry.label));
    shown.push_back(part);
  }
  // In the lowest rows, the last with room for the title in its middle. Those above stay behind the screen's
  // edge.
  const int free = kRows - 1 - (int(shown.size()) + 1) / kColumns;
  down_ = -kStep.y * float(free);
  for (int i = 0; i < int(shown.size()); ++i)
    shown[size_t(i)]->moveTo(kFirst.x + kStep.x * float(i % kColumns),
                             kFirst.y + kStep.y * float(free + i / kColumns));
}

void UICockpit::open(bool open) {
  open_ = open;
  const float away = -menu_->localBounds().bottom();
  if (open) {
    layOut();
    if (!std::exchange(menu_->visible, true)) menu_->y = away;
  }
  Global::engine->motion.tween(sliding_, menu_, kSlide).to("y", open ? down_ : away).then([this] {
    menu_->visible = open_;
  });
}

}  // namespace quennary
