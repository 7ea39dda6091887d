#include <fmt/format.h>

#include "rules/chat.h"
#include "server/account/nick_changed.h"
#include "server/account/service.h"
#include "server/account/social_linked.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/notifications.h"

namespace quennary::server {
namespace {

constexpr size_t kLongestSettings = 4000;
constexpr int64_t kSession = 4 * 60 * 60'000;

/// Whoever looks at another tab or loses the line logs in again, but is still in the same session.
void countSession(Player& player, int64_t now) {
  if (now - player["session_start"].integer() < kSession) return;
  player.set("session_start", now);
  player.set("session_no", player["session_no"].integer() + 1);
}

void inform(Game& game, Player& player, Value& information) {
  const auto account = game.accounts.byId(player.id);
  if (account) game.part<LoginState>().loginHashes[player.id] = account->gameHash;
  countSession(player, game.now());
  const std::pair<Text, Value> fields[] = {{"nick", player.nick},
                                           {"faction", player["faction"]},
                                           {"avatar", player["avatar"]},
                                           {"admin", player.moderator},
                                           {"core_id", player.id},
                                           {"db_id", player.id},
                                           {"uid", player.uid},
                                           {"docked", player["docked"].integer()},
                                           {"session_no", player["session_no"]},
                                           {"playtime", player["play_time"].integer()},
                                           {"fb_id", account ? account->social : ""},
                                           {"zarnessa_id", ""},
                                           {"picture_visible", player["picture_visible"].integer()},
                                           {"last_rated_version", player["last_rated_version"].integer()},
                                           {"client_settings", player["client_settings"].text()}};
  for (const auto& [key, value] : fields) information.set(key, value);
  information.set("notification_settings", notificationSettings(player));
}

void tellSector(const Player& player, const Push& push) {
  if (player.sector)
    player.sector->push(push);
  else
    player.push(push);
}

Push nickNews(const Player& player) {
  return {"onChangeNick", Value::object({{"server_uid", player.uid}, {"nick", player.nick}})};
}

/// Clients report the name that the account service has given them, which everybody knows by then.
bool confirmNick(Call& call) {
  if (call.player.nick != call.text(0)) return false;
  call.player.push(nickNews(call.player));
  return true;
}

/// Clients report the hash that the account service gave them. A wrong one is out of date.
bool confirmHash(Call& call, int place) {
  const auto account = call.game.accounts.byId(call.player.id);
  if (!account || !sameSecret(account->gameHash, call.text(place))) return false;
  call.reply();
  return true;
}
bool setPassword(Call& call) { return confirmHash(call, 0); }
bool setSocialLogin(Call& call) {
  const auto account = call.game.accounts.byId(call.player.id);
  if (!account || account->social != call.text(0) || !confirmHash(call, 1)) return false;
  call.game.announce(SocialLinked{call.player});
  return true;
}

bool setPictureVisible(Call& call) {
  const auto account = call.game.accounts.byId(call.player.id);
  const int visible = call.number(0) == 1 && account && !account->social.empty();
  call.player.set("picture_visible", visible);
  tellSector(call.player,
             {"onSetPictureVisible", Value::object({{"server_uid", call.player.uid},
                                                    {"picture_visible", visible},
                                                    {"fb_id", visible ? account->social : ""}})});
  return true;
}

bool keep(Call& call, const char* key, size_t longest) {
  if (call.text(0).size() > longest) return false;
  call.player.set(key, call.text(0));
  return true;
}
bool setClientSettings(Call& call) { return keep(call, "client_settings", kLongestSettings); }
bool setAnalyticsId(Call& call) { return keep(call, "analytics_id", 100); }
bool setRatedVersion(Call& call) {
  call.player.set("last_rated_version", call.number(0));
  return true;
}

bool setNotifications(Call& call) {
  Value settings = Value::object();
  int place = 0;
  for (const char* name : kNotificationSwitches) settings.set(name, call.number(place++) == 1 ? 1 : 0);
  call.player.set("notification_settings", settings);
  return true;
}

bool sendAnalyticsId(Call& call) {
  call.reply(Value::object({{"deltaId", call.player["analytics_id"].text()}}));
  return true;
}

bool announce(Call& call) {
  if (call.text(0).size() + call.text(1).size() > kLongestAnnouncement) return false;
  call.game.players.push(
      {"onServerwideMessage", Value::object({{"title", call.text(0)}, {"message", call.text(1)}})});
  return true;
}

/// Counts the minutes that the pilot's profile shows.
void countPlayTime(Game& game, int64_t now) {
  struct PlayTime {
    int64_t minute = 0;
  };
  if (std::exchange(game.part<PlayTime>().minute, now / 60'000) == now / 60'000) return;
  for (Player* player : game.players.present()) {
    player->set("play_time", (*player)["play_time"].integer() + 1);
    if (Entity* ship = game.world.shipOf(*player)) ship->record.set("play_time", (*player)["play_time"]);
  }
}

/// Accepts information about the client that this server has no use for.
bool hear(Call&) { return true; }

Value allowScriptedSocial(CommandCall& call) {
  call.game.part<LoginState>().scriptedSocial = call.word(1).text() == "on";
  return {};
}

constexpr Command kCommands[] = {
    {"social", allowScriptedSocial, "on|off", "whether logins of the scripted social network are accepted"},
};

constexpr Request kRequests[] = {
    {.name = "changeNick", .run = confirmNick, .values = 1},
    {.name = "getDeltaId", .run = sendAnalyticsId, .answer = "onDeltaID"},
    {.name = "serverwideMessage", .run = announce, .values = 2, .moderators = true},
    {.name = "setClient", .run = hear},
    {.name = "setClientSettings", .run = setClientSettings, .values = 1},
    {.name = "setDeltaId", .run = setAnalyticsId, .values = 1},
    {.name = "setFacebookLogin", .run = setSocialLogin, .answer = "onFacebookLoginSet", .values = 2},
    {.name = "setLastRatedVersion", .run = setRatedVersion, .values = 1},
    {.name = "setNotificationSettings", .run = setNotifications, .values = kNotificationSwitches.size()},
    {.name = "setPassword", .run = setPassword, .answer = "onPasswordSet", .values = 1},
    {.name = "setPictureVisible", .run = setPictureVisible, .values = 1},
    {.name = "updateServerName", .run = hear},
};

}  // namespace

void changeNick(Game& game, Player& player, const std::string& nick) {
  if (player.nick == nick) return;
  game.rooms.rename(player.nick, nick);
  player.nick = nick;
  if (Entity* ship = game.world.shipOf(player)) ship->record.set("nick", nick);
  game.players.push(nickNews(player));
  game.announce(NickChanged{player});
}

const Feature profile{.name = "profile",
                      .requests = kRequests,
                      .inform = inform,
                      .second = countPlayTime,
                      .commands = kCommands};

}  // namespace quennary::server
