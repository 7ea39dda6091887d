#include "game/account/account_commands.h"

#include <algorithm>
#include <memory>

#include "display/console.h"
#include "game/account/account_authentication.h"
#include "game/account/inside/account_window.h"
#include "game/account/inside/pilot_name_windows.h"
#include "game/account/inside/server_list.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "platform/page.h"

namespace quennary {
namespace {

using Result = Console::Result;
using Words = Console::Words;

/// A page as the console describes it.
struct ScriptedPage {
  Value parameters = Value::object();
  Value social;  ///< what the network answers; none while nobody has set it up

  Value answer(std::string_view function, const Value& arguments) const {
    if (function == "parameter") return parameters[arguments.view()];
    if (function == "has") return arguments.view() == "socialLogin" && !social.isNone();
    if (function != "socialLogin" || social.isNone()) return {};
    Page::receive("socialAnswer", social);
    return true;
  }
};

struct Display {
  const char* name;
  void (*open)(AccountAuthentication& account);
};
constexpr Display kWindows[] = {
    {"question",
     [](AccountAuthentication& account) {
       account.displayConfirmDialog([] {}, "language_change_dialog.title", "language_change_dialog.desc",
                                    "ok_button.text");
     }},
    {"choice", [](AccountAuthentication& account) { account.displaySelectFactionUI(); }},
    {"login", [](AccountAuthentication& account) { account.displayLoginUI(); }},
    {"change", [](AccountAuthentication& account) { account.displayLoginUI(true); }},
    {"secure", [](AccountAuthentication& account) { account.displayPortAccount(); }},
    {"email", [](AccountAuthentication& account) { account.displayEmailSignup(); }},
    {"signup", [](AccountAuthentication& account) { account.displaySignup(); }},
    {"nick", [](AccountAuthentication& account) { account.displayNickCompletion(); }},
    {"logout", [](AccountAuthentication& account) { account.logout(); }},
    {"delete", [](AccountAuthentication& account) { account.displayDeleteWarning(); }},
    {"network",
     [](AccountAuthentication& account) {
       account.askForFacebook = false;
       account.displayFBConnect();
     }},
    {"confirm", [](AccountAuthentication& account) { account.displayFBConfirm({}, {}); }},
    {"keep",
     [](AccountAuthentication& account) { account.displayDeviceAccountLoadDialog(account.userloginData()); }},
    {"switch", [](AccountAuthentication& account) { account.displayChangeAccountDialog("Mira Tolan", {}); }},
};

void openServerListSample() {
  const Value server = Value::object({{"name", "Quennary"}, {"continent", "eu"}, {"location", "Europe"}});
  Value servers = Value::list();
  servers.push(server);
  make<ServerList>(*Global::account, Value::object({{"eu", servers}}), servers.at(0), [](const Value&) {
  })->open();
}

AccountAuthentication& theAccount() {
  if (!Global::account) throw std::runtime_error("there is no account yet");
  return *Global::account;
}

/// Without what opens it.
Value describe() {
  const AccountAuthentication& account = theAccount();
  const Value record = account.userloginData();
  return Value::object({{"id", record["id"]},
                        {"nick", record["gamenick"]},
                        {"email", record["email"]},
                        {"network", record["login_facebook"]},
                        {"guest", account.isGuestAccount()},
                        {"road", account.loginManager.road()},
                        {"window", account.window() ? account.window()->name.text() : std::string_view()}});
}

}  // namespace

void addAccountCommands(Console& console) {
  console.offer("account", describe);
  console.addQuick("account WINDOW", [](const Words& words) -> Result {
    const auto found = std::find_if(std::begin(kWindows), std::end(kWindows), [&](const Display& window) {
      return !words.empty() && words[0] == window.name;
    });
    if (found != std::end(kWindows)) return found->open(theAccount()), Result{};
    std::string names;
    for (const Display& window : kWindows) names += std::string(" ") + window.name;
    return {"one of" + names, false};
  });

  const auto page = std::make_shared<ScriptedPage>();
  const auto begin = [page] {
    Page::standIn([page](std::string_view function, const Value& arguments) {
      return page->answer(function, arguments);
    });
  };
  console.addQuick("page NAME VALUE", [page, begin](const Words& words) -> Result {
    if (words.size() != 2) return {"a name and a value", false};
    page->parameters.set(words[0], words[1]);
    begin();
    return {};
  });
  console.addQuick("social ID [EMAIL] | social cancel | social fail | social off",
                   [page, begin](const Words& words) -> Result {
                     const std::string what = words.empty() ? "off" : words[0];
                     page->social = what == "off"      ? Value()
                                    : what == "cancel" ? Value::object({{"cancelled", true}})
                                    : what == "fail"
                                        ? Value::object({{"error", "as the console wants"}})
                                        : Value::object({{"id", what},
                                                         {"token", "scripted:" + what},
                                                         {"first_name", "Mira"},
                                                         {"email", words.size() > 1 ? words[1] : ""}});
                     begin();
                     return {};
                   });
}

void addAccountSamples(Features& features) {
  constexpr std::string_view kBeforeLogin[] = {"choice", "login", "keep", "switch"};
  // Logging out is no window, and the account asks only guests for a nick.
  constexpr std::string_view kLeftOut[] = {"logout", "nick"};
  for (const Display& window : kWindows) {
    if (std::ranges::count(kLeftOut, window.name) > 0) continue;
    const bool beforeLogin = std::ranges::count(kBeforeLogin, window.name) > 0;
    features.add(Sample{std::string("account.") + window.name, [&window] { window.open(*Global::account); },
                        beforeLogin ? Sample::Where::login : Sample::Where::space});
  }
  features.add(Sample{"account.error", [] { Global::account->displayNoNetwork(); }});
  features.add(Sample{"account.nick", [] { make<UINickCompletion>(*Global::account, [] {})->open(); }});
  features.add(Sample{"account.name-change", [] { make<UIForceNameChange>(*Global::account)->open(); }});
  features.add(Sample{"account.servers", openServerListSample, Sample::Where::login});
}

}  // namespace quennary
