#include "game/space/hud/menu/cockpit_entry.h"

#include <algorithm>

#include "game/account/account_authentication.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/core/version.h"
#include "game/services/platform/game_services.h"
#include "game/services/platform_services.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/windows/popups/popup_manager.h"
#include "platform/device.h"
#include "platform/page.h"

namespace quennary {
namespace {

enum class Devices { all, touch, mouse };
constexpr struct PopupEntry {
  std::string_view name, icon;
  int place;
  PopupsEnum popup;
  Devices devices = Devices::all;
  const char* argument = nullptr;
} kPopupEntries[] = {
    {"ranking", "cup", 10, PopupsEnum::RANKINIG_PVP, Devices::all, "regular"},
    {"achievements", "medal", 30, PopupsEnum::ACHIEVEMENTS},
    {"premium", "solar", 40, PopupsEnum::SHOP},
    {"help_mobile", "letter-q", 50, PopupsEnum::GAME_HELP_POPUP, Devices::touch},
    {"help_browser", "letter-q", 50, PopupsEnum::GAME_HELP_POPUP, Devices::mouse},
    {"settings", "gear", 70, PopupsEnum::GAME_SETTINGS_POPUP},
    {"ranking_pvp", "swords", 110, PopupsEnum::RANKINIG_PVP, Devices::all, "leagues"},
};

bool isOffered(const PopupEntry& entry) {
  const Devices unwanted = Device::current().touch ? Devices::mouse : Devices::touch;
  return entry.devices != unwanted &&
         std::ranges::count(Global::features->rows<PopupRow>(), entry.popup, &PopupRow::id);
}

bool comesFromVk() { return Global::account->getInstallProvider() == "vk"; }

/// Whoever comes from another site logs out there.
bool mayLogOut() {
  const bool embedded = Global::account->hasInstallProvider() || Page::parameter("environment") == "facebook";
  return !Device::current().touch && !comesFromVk() && !embedded;
}

void logOut() {
  FightGroupController& groups = *Global::getGroupController();
  if (groups.hasGroup() && groups.getCurrentGroup()->isPVPMatch()) groups.leaveCurrent();
  AccountAuthentication& account = *Global::account;
  if (account.hasEmailSet() || account.isFBAccount())
    account.logout();
  else
    account.displayEmailSignup();  // or the pilot would be lost
}

std::string socialPage() {
  constexpr char kOption[] = "facebook_likeurl";
  return Global::version->hasOption(kOption) ? Global::version->address(kOption) : "";
}

GoogleGamesManager& playGames() { return *PlatformServices::get().googleGames; }

void togglePlayGames() {
  if (playGames().checkSignedIn())
    playGames().signOut();
  else
    playGames().signIn();
}

std::string playGamesLabel() {
  return Global::_ln(playGames().checkSignedIn() ? "google_play.signout.text" : "google_play.signin.text");
}

}  // namespace

void addStandardCockpitEntries(Features& features) {
  for (const PopupEntry& entry : kPopupEntries)
    features.add(CockpitEntry{
        entry.name, entry.icon, entry.place,
        [&entry] { PopupManager::open(entry.popup, entry.argument ? Value(entry.argument) : Value()); },
        [&entry] { return isOffered(entry); }});
  features.add(CockpitEntry{"logout", "door", 80, logOut, mayLogOut});
  features.add(CockpitEntry{"facebook_page", "person", 100, [] { openAddress(socialPage()); },
                            [] { return !comesFromVk() && !socialPage().empty(); }});
  features.add(CockpitEntry{"google_play", "sign-speed", 60, togglePlayGames,
                            [] { return playGames().isSupported(); }, playGamesLabel});
}

}  // namespace quennary
