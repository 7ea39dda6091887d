#include <algorithm>
#include <sstream>

#include "server/account/social_linked.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"

// An invitation pays when the invited user of the social network first plays with an account of that id.
// The shared record "invitations" has the inviter by that id, and "invitation_rewards" the friends for whom
// an inviter is still to be paid.
namespace quennary::server {
namespace {

constexpr int64_t kMostInvitations = 200;
constexpr size_t kLongestSocialId = 128;

std::string socialIdOf(Game& game, const Player& player) {
  const auto account = game.accounts.byId(player.id);
  return account ? account->social : "";
}

bool encashInvite(Call& call) {
  if (socialIdOf(call.game, call.player).empty()) return false;
  Value& invitations = call.game.players.shared("invitations");
  int64_t sent = call.player["invitations_sent"].integer();
  std::istringstream ids(call.text(0));
  for (std::string id; sent < kMostInvitations && std::getline(ids, id, ',');) {
    if (id.empty() || id.size() > kLongestSocialId || invitations.has(id) || call.game.accounts.bySocial(id))
      continue;
    invitations.set(id, call.player.id);
    ++sent;
  }
  call.player.set("invitations_sent", sent);
  return true;
}

void payRewards(Game& game, Player& inviter) {
  Value& rewards = game.players.shared("invitation_rewards");
  const std::string key = std::to_string(inviter.id);
  const Value friends = rewards[key];
  rewards.erase(key);
  const int64_t amount = std::max<int64_t>(game.rules.price("facebook_invitation_reward"), 0);
  for (const Value& id : friends.items()) {
    giveMoney(inviter, Currency::solar, amount);
    inviter.push({"onServiceAction",
                  Value::object({{"type", "invite"}, {"amount", amount}, {"type_parameter_2", id}})});
  }
}

void settleInvitations(Game& game, Player& player) {
  payRewards(game, player);
  Value& invitations = game.players.shared("invitations");
  const std::string id = socialIdOf(game, player);
  const int64_t inviterId = invitations[id].integer();
  if (inviterId == 0) return;
  // The entry stays, so that nobody is paid for the same friend again.
  invitations.set(id, 0);
  if (inviterId == player.id) return;
  game.players.shared("invitation_rewards").entry(std::to_string(inviterId)).push(id);
  if (Player* const inviter = game.players.byId(inviterId); inviter && inviter->uid != 0)
    payRewards(game, *inviter);
}

void onSocialLinked(Game& game, const SocialLinked& linked) { settleInvitations(game, linked.player); }

constexpr Listener kInvitationListeners[] = {listen<onSocialLinked>()};
constexpr Request kInvitationRequests[] = {{.name = "encashInvite", .run = encashInvite, .values = 1}};

}  // namespace

const Feature invitations{.name = "invitations",
                          .requests = kInvitationRequests,
                          .enter = settleInvitations,
                          .listeners = kInvitationListeners};

}  // namespace quennary::server
