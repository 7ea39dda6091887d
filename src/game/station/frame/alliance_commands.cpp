#include "base/utf8.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/station_controller.h"
#include "rules/alliances.h"

// The commands of the station's alliance screens.
namespace quennary {
namespace {

void announce(std::string_view key, std::string_view argument, const std::string& alliance) {
  Global::requests->sendAllianceMessage(fmt::format("{}{}?{}", alliance_rules::kNoticePrefix, key, argument),
                                        alliance);
}

}  // namespace

void GpuStationController::allianceCreate(const std::string& name, const std::string& description, int minDp,
                                          int type) {
  Global::requests->createAlliance(name, description, name, minDp, type);
}

void GpuStationController::allianceJoin(const std::string& alliance) {
  Global::requests->joinAlliance(alliance);
}

void GpuStationController::allianceRequestInvite(const std::string& alliance) {
  Global::requests->inviteRequestIntoAlliance(alliance);
}

void GpuStationController::allianceLeave(const BasePlayer& player) {
  if (!player.isInAlliance()) return;
  announce("notify.alliance_member_left.text", player.getName(), player.getAllianceName());
  Global::requests->leaveAlliance(player.getAllianceName());
}

void GpuStationController::allianceSendMessage(const std::string& message, const std::string& alliance) {
  std::string harmless = message;
  if (harmless.starts_with(alliance_rules::kNoticePrefix))
    harmless.insert(alliance_rules::kNoticePrefix.size() - 1, " ");
  Global::requests->sendAllianceMessage(harmless, alliance);
}

void GpuStationController::allianceChangeDescription(const std::string& description,
                                                     const std::string& alliance) {
  announce("notify.desc_changed.text",
           fmt::format("\"{}...\"", description.substr(
                                        0, characterOffset(description, alliance_rules::kQuotedDescription))),
           alliance);
  Global::requests->changeDescription(description, alliance);
}

void GpuStationController::allianceChangeInvitationType(const std::string& type,
                                                        const std::string& alliance) {
  Global::requests->changeInvitationType(type, alliance);
}

void GpuStationController::allianceChangeMinDP(int minDp, const std::string& alliance) {
  Global::requests->changeMinDp(minDp, alliance);
}

void GpuStationController::allianceRequestMessages(const std::string& alliance) {
  Global::requests->getAllianceMessages(alliance);
}

void GpuStationController::allianceInvitationAccept(const std::string& alliance, int memberId) {
  Global::requests->acceptInviteRequestIntoAlliance(alliance, memberId);
}

void GpuStationController::allianceInvitationDecline(const std::string& alliance, int memberId) {
  Global::requests->declineInvitationRequestIntoAlliance(alliance, memberId);
}

void GpuStationController::allianceMemberMakeFounder(int userId, const std::string& userName,
                                                     const std::string& alliance) {
  Global::requests->changeFounder(userId, alliance);
  announce("notify.other_is_founder_now.text", userName, alliance);
}

void GpuStationController::allianceMemberMakeLeader(int userId, const std::string& userName,
                                                    const std::string& alliance) {
  Global::requests->assignLeader(alliance, userId);
  announce("notify.other_is_leader_now.text", userName, alliance);
}

void GpuStationController::allianceMemberMakeMember(int userId, const std::string& userName,
                                                    const std::string& alliance) {
  Global::requests->deposeLeader(alliance, userId);
  announce("notify.other_is_member_now.text", userName, alliance);
}

void GpuStationController::allianceMemberMakeKick(int userId, const std::string& userName,
                                                  const std::string& alliance) {
  Global::requests->kickFromAlliance(userId, alliance);
  announce("notify.member_kicked_from_alliance.text", userName, alliance);
}

void GpuStationController::allianceDissolve(const std::string& alliance) {
  Global::requests->dissolveAlliance(alliance);
}

}  // namespace quennary
