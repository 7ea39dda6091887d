/*
 * Keeps one alliance in memory: its members, its join requests and a board that stays unset until
 * setMessages. Changes here touch only this copy and send nothing to the server. The time of the
 * last look at a board lies in the local cache under a single key, so it is shared by whatever
 * alliance the player is in, and isNew measures messages against it.
 */
#include "game/social/alliances/alliance.h"

#include <algorithm>

#include "game/assets/storage/local_cache.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"

namespace quennary {
namespace {

constexpr char kLastCheckKey[] = "last_alliance_message_check";

// The copy is made before erase, which moves the later entries down and invalidates pointers that
// getMember gave out.
std::optional<AllianceMember> takeOut(std::vector<AllianceMember>& list, int id) {
  const auto found = std::ranges::find(list, id, &AllianceMember::getId);
  if (found == list.end()) return {};
  AllianceMember taken = *found;
  list.erase(found);
  return taken;
}

}  // namespace

// A message dated exactly at the last check counts as read; markMessagesChecked relies on this.
bool AllianceMessage::isNew() const {
  return getTime() > Alliance::getLastCheckTime() && getSenderId() != Global::basePlayer->getServerUID();
}

Alliance::Alliance(Value data) : Record(std::move(data)) {
  data_["members"].each([this](const Value& member) { members_.emplace_back(member, getName()); });
  data_["requests"].each([this](const Value& request) { addRequest(request["player"]); });
}

int64_t Alliance::getDpPoints() const {
  int64_t sum = 0;
  for (const AllianceMember& member : members_) sum += member.getDPPoints();
  return sum;
}

AllianceMember* Alliance::getMember(int id) {
  const auto found = std::ranges::find(members_, id, &AllianceMember::getId);
  return found == members_.end() ? nullptr : &*found;
}

std::optional<AllianceMember> Alliance::removeMember(int id) { return takeOut(members_, id); }

bool Alliance::hasRequestFrom(int id) const {
  return std::ranges::count(requests_, id, &AllianceMember::getId) > 0;
}

std::optional<AllianceMember> Alliance::removeRequest(int id) { return takeOut(requests_, id); }

void Alliance::setMessages(const Value& messages) {
  messages_ = recordsOf<AllianceMessage>(messages);
  std::ranges::sort(*messages_, std::greater(), &AllianceMessage::getId);
}

// Before the board is loaded the message is not stored, but the caller still gets it to announce.
AllianceMessage Alliance::addMessage(const Value& message) {
  if (messages_) messages_->emplace(messages_->begin(), message);
  return AllianceMessage(message);
}

int Alliance::numNewMessages() const {
  return messages_ ? int(std::ranges::count_if(*messages_, &AllianceMessage::isNew)) : 0;
}

int64_t Alliance::getLastCheckTime() { return Global::cache->getServerValue(kLastCheckKey).integer(); }

void Alliance::markMessagesChecked() const {
  // This device's idea of the server's time may lag behind the newest message that it shows.
  int64_t checked = int64_t(Global::server->getServerTime());
  // With the clock at 1000 and a message dated 1200, 1200 is stored, and that message is no longer
  // new.
  if (messages_)
    for (const AllianceMessage& message : *messages_) checked = std::max(checked, message.getTime());
  Global::cache->storeServerValue(kLastCheckKey, checked);
}

}  // namespace quennary
