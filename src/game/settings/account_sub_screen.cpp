/*
 * Builds the account tab from the account's state at that moment: general settings above, account
 * buttons below. The picture switch and the language picker hand changes straight to the setting
 * controller. The account buttons are made by accountButton(), which closes the settings first and
 * then runs a plain function on Global::account. Nothing here listens for changes of the account,
 * so a new state shows when the screen is built again.
 */
#include "game/settings/account_sub_screen.h"

#include <algorithm>

#include "controls/theme.h"
#include "game/account/account_authentication.h"
#include "game/assets/language/localization.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/settings/settings_controller.h"
#include "game/settings/settings_views.h"
#include "game/windows/ui_element.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kSocialHeight = 290, kAccountGap = 8;
constexpr Point kLabeledSize{413, 111}, kAccountControl{270, 52};

/// A control with its description above it.
class VerticalLabeledContainer final : public LayoutGroup {
 public:
  // The size is fixed, so all entries line up whatever they hold. A control 52 high with 17 below
  // it starts at 111 - 17 - 52 = 42, which leaves that much above it for the description.
  VerticalLabeledContainer(std::string_view key, const DisplayObjectPtr& control) {
    setSize(kLabeledSize.x, kLabeledSize.y);
    setBackground(make<Quad>(1.f, 1.f, theme::kRaised, 0.45f));
    add(theme::label(Global::_ln(key), theme::text(22)), {.top = 9, .across = 0});
    add(control, {.across = 0, .down = 17});
  }
};

void connectFacebook() {
  Global::account->askForFacebook = false;
  Global::account->displayFBConnect();
}

void onRegisterAccount() { Global::account->displayPortAccount(); }

// An account with an e-mail is logged out at once. Without one, a touch device shows the login
// window and other devices show the warning about deletion first.
void onChangeAccount() {
  AccountAuthentication& account = *Global::account;
  if (account.hasEmailSet())
    account.logout();
  else if (Device::current().touch)
    account.displayLoginUI(true);
  else
    account.displayDeleteWarning();
}

}  // namespace

AccountSubScreen::AccountSubScreen(std::function<void()> close)
    : LayoutGroup(column(kAccountGap)), close_(std::move(close)) {
  name = "other";
  const auto social = add(make<NotificationsSubView>("settings.group.general", kSocialHeight))->cells;
  social->add(make<VerticalLabeledContainer>("choose_language.text", createLanguagePicker()));
  // An account already tied to Facebook keeps these rows even where Facebook isn't available, so
  // the picture can still be switched.
  if (Global::account->facebook.available() || Global::account->isFBAccount()) {
    social->add(make<VerticalLabeledContainer>("settings.showpicture.desc", createPictureSwitch()));
    social->add(make<VerticalLabeledContainer>("settings.fbconnect.desc", createFacebookControl()));
  }
  social->add(make<VerticalLabeledContainer>(
      "settings.pilot.desc", theme::label(Global::basePlayer->getName(), theme::heading(27, accentColor()))));

  // The lower group gets what the upper one and the gap leave, so that together they fill
  // kSettingsHeight exactly. A change of kSocialHeight moves the border and not the total.
  const auto actions =
      add(make<NotificationsSubView>("settings.group.account", kSettingsHeight - kSocialHeight - kAccountGap))
          ->cells;
  actions->setLayout(row(24, {0, 6, 0, 0}));
  // Securing means adding an e-mail, so the button is left out once there is one. It is the
  // advised choice and gets the main look.
  if (!Global::account->hasEmailSet())
    actions->add(accountButton("secure", "settings.portbtn.name", onRegisterAccount, true));
  actions->add(accountButton("change", "settings.changeaccount_button.text", onChangeAccount));
}

DisplayObjectPtr AccountSubScreen::createPictureSwitch() {
  const auto toggle = theme::toggleSwitch({}, {}, accentColor());
  toggle->name = "general_fbimage";
  toggle->setOn(Global::settingController->getData("general_fbimage"));
  // The switch shows its stored state for every account, but can be moved only by one that is tied
  // to Facebook.
  toggle->setEnabled(Global::account->isFBAccount());
  // Connected after setOn(), so that setting the first state can't save anything. The handler
  // holds a bare pointer, because a shared one inside the switch's own handler would keep the
  // switch alive for ever.
  toggle->onChanged(scope_, [toggle = toggle.get()] { Global::settingController->setFBImage(toggle->on()); });
  return toggle;
}

DisplayObjectPtr AccountSubScreen::createLanguagePicker() {
  // codes and names have the same order, which lets a position in the picker stand for a code.
  const std::vector<std::string> codes = Global::localization->languages();
  std::vector<std::string> names;
  for (const std::string& code : codes) names.push_back(Localization::nameOf(code));
  const auto picker = theme::picker(names, accentColor());
  picker->name = "language";
  picker->setSize(kAccountControl.x, kAccountControl.y);
  const auto chosen = std::ranges::find(codes, Global::localization->getCurrentLanguage());
  // With the codes en, de, fr and the current language fr this selects 2. A language that isn't in
  // the list selects the first entry, and that is not saved, as the handler is connected later.
  picker->select(chosen == codes.end() ? 0 : size_t(chosen - codes.begin()));
  // The codes are copied into the handler, since the local list ends with this method.
  picker->onChanged(scope_, [codes, picker = picker.get()] {
    Global::settingController->saveValue("general_language", codes.at(picker->selected()));
  });
  return picker;
}

DisplayObjectPtr AccountSubScreen::createFacebookControl() {
  // A connected account gets a text in place of the button.
  if (!Global::account->isFBAccount())
    return accountButton("connect", "settings.connectbtn.name", connectFacebook);
  return theme::label(Global::_ln("settings.fb_connected.text"), theme::heading(24, theme::kSuccess));
}

std::shared_ptr<Button> AccountSubScreen::accountButton(const char* buttonName, std::string_view key,
                                                        void (*action)(), bool advised) {
  const auto button =
      theme::button(Global::_ln(key), advised ? theme::Role::main : theme::Role::plain, accentColor());
  button->name = buttonName;
  button->setSize(kAccountControl.x, kAccountControl.y);
  button->onTriggered(scope_, [this, action] {
    close_();
    action();
  });
  return button;
}

}  // namespace quennary
