#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// What client and server agree on about talking.
namespace quennary {

constexpr size_t kLongestChatMessage = 1000;   ///< bytes
constexpr size_t kLongestAnnouncement = 1000;  ///< bytes of title and text together

/// A private message that begins so invites to the room whose name follows.
constexpr std::string_view kChatInvitation = "-inviteto>";
constexpr std::string_view kPrivateRoomPrefix = "private:";

inline std::string privateRoomName(std::string_view invited, std::string_view starter) {
  return std::string(kPrivateRoomPrefix).append(invited).append("#").append(starter);
}

/// The other pilot of a private room; empty when it is no private room of this pilot.
inline std::string_view privatePartner(std::string_view room, std::string_view pilot) {
  const size_t mark = room.find('#');
  if (!room.starts_with(kPrivateRoomPrefix) || mark == room.npos) return {};
  const std::string_view invited = room.substr(0, mark).substr(kPrivateRoomPrefix.size());
  const std::string_view starter = room.substr(mark + 1);
  if (invited == pilot) return starter;
  return starter == pilot ? invited : std::string_view();
}

/// A private room is called after its pilots, so it changes its name with them. Others keep theirs.
inline std::string renamedRoom(std::string_view room, std::string_view pilot, std::string_view name) {
  const std::string_view partner = privatePartner(room, pilot);
  if (partner.empty()) return std::string(room);
  return room.ends_with(partner) ? privateRoomName(name, partner) : privateRoomName(partner, name);
}

}  // namespace quennary
