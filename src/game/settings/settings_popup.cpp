#include "game/settings/settings_popup.h"

#include <algorithm>

#include "controls/picker.h"
#include "controls/tab_bar.h"
#include "controls/theme.h"
#include "controls/toggle_switch.h"
#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/assets/language/localization.h"
#include "game/core/global.h"
#include "game/settings/settings_controller.h"
#include "game/windows/popups/popup_manager.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kWidth = 760, kHeight = 330, kLabel = 230;

}  // namespace

void SettingsPopup::toggle(SettingsController& settings) {
  if (const auto open = PopupManager::getPopupByClass<SettingsPopup>()) return open->close();
  PopupManager::open<SettingsPopup>(settings);
}

SettingsPopup::SettingsPopup(SettingsController& settings)
    : PopupBase("settings.title"), settings_(settings) {
  options.name = "settings";
  options.closesBeside = true;
}

void SettingsPopup::initPopup() {
  const auto tabs =
      content->add(theme::tabs({Global::_ln("settings.menu.notifications"),
                                Global::_ln("settings.menu.sound"), Global::_ln("settings.menu.other")},
                               accentColor()));
  tabs->name = "tabs";
  tabs->setStretched(true);
  tabs->setSize(kWidth, 0);
  pages_ = content->add(make<LayoutGroup>(std::make_shared<AnchorLayout>()));
  pages_->setSize(kWidth, kHeight);
  addSwitches(*page("notifications"), {"factionalert", "refining", "recharge", "production", "outpost",
                                       "repair", "transfer", "member_online"});
  const auto sound = page("sound");
  sound->add(theme::label(Global::_ln("settings.soundheader.game"), theme::heading(20, theme::kQuiet)));
  addSwitches(*sound, {"music", "soundeffects"}, "general_");
  sound->add(
      theme::label(Global::_ln("settings.soundheader.notification"), theme::heading(20, theme::kQuiet)));
  addSwitches(*sound, {"factionalert_sound", "refining_sound", "recharge_sound", "production_sound",
                       "outpost_sound", "repair_sound", "transfer_sound"});
  addAccount(*page("other"));

  const auto show = [this, tabs = tabs.get()] {
    for (size_t i = 0; i < pages_->children().size(); ++i)
      pages_->children()[i]->visible = i == tabs->selected();
  };
  tabs->onChanged(scope_, show);
  show();
}

std::shared_ptr<LayoutGroup> SettingsPopup::page(const char* name) {
  const auto page = pages_->add(make<LayoutGroup>(column(12)));
  page->name = name;
  return page;
}

void SettingsPopup::addSwitches(LayoutGroup& page, Keys names, const char* prefix) {
  const auto tiles = std::make_shared<TileLayout>();
  tiles->gap = {40, 10};
  const auto grid = page.add(make<LayoutGroup>(tiles));
  for (const std::string name : names) {
    const std::string key = prefix + name;
    const auto line = grid->add(make<LayoutGroup>(row(12, {}, Vertical::middle)));
    line->add(theme::label(Global::_ln("settings.checkbox." + name), theme::text(20), kLabel));
    const auto control = line->add(theme::toggleSwitch({}, {}, accentColor()));
    control->name = Name(key);
    control->setOn(settings_.getData(key));
    control->onChanged(scope_,
                       [this, key, control = control.get()] { settings_.saveValue(key, control->on()); });
  }
}

void SettingsPopup::addAccount(LayoutGroup& page) {
  const Localization& words = *Global::localization;
  const auto line = page.add(make<LayoutGroup>(row(20, {}, Vertical::middle)));
  line->add(theme::label(Global::_ln("choose_language.text"), theme::text(20), kLabel));
  const auto picker = line->add(theme::picker(words.languages()));
  picker->name = "language";
  picker->setSize(200, 0);
  const auto here = std::find(words.languages().begin(), words.languages().end(), words.getCurrentLanguage());
  picker->select(here == words.languages().end() ? 0 : size_t(here - words.languages().begin()));
  picker->onChanged(scope_, [this, picker = picker.get()] {
    settings_.saveValue("general_language", Global::localization->languages()[picker->selected()]);
  });
  AccountAuthentication& account = *Global::account;
  const auto button = [&](const char* name, const char* key, std::function<void()> press) {
    const auto made = page.add(theme::button(Global::_ln(key)));
    made->name = name;
    made->onTriggered(scope_, [this, press = std::move(press)] {
      close();
      press();
    });
  };
  if (!account.hasEmailSet())
    button("secure", "settings.portbtn.name", [&account] { account.displayPortAccount(); });
  button("change", "settings.changeaccount_button.text", [&account] {
    if (account.hasEmailSet()) return account.logout();
    if (Device::current().touch)
      account.displayLoginUI(true);
    else
      account.displayDeleteWarning();
  });
}

}  // namespace quennary
