/*
 * Keeps the client's picture of alliances in step with the server. Membership begins as a bare
 * name and status in set(), which asks for the details; onInformation then fills current_, and
 * only from there on do messages about the player's own alliance take effect. Server messages pass
 * through on(), which sorts out refusals, then change the Alliance and end in an AllianceEvent for
 * the rest of the game. Each alliance that arrives is also cached by name, whether or not the
 * player belongs to it.
 */
#include "game/social/alliances/alliance_controller.h"

#include <fmt/format.h>

#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"
#include "game/space/world/sector.h"

namespace quennary {
namespace {

void playAllianceSound(const char* sound) {
  if (Global::sounds) Global::sounds->play(sound, 0.5);
}

}  // namespace

AllianceController::AllianceController(BasePlayer& player) : player_(player), inventory_(player) {
  // The old membership is cleared first, so information without an alliance name leaves the player
  // in none.
  player.informed.connect(scope_, [this](const Value& information) {
    clear();
    if (!information["alliance_name"].view().empty())
      set(information["alliance_name"].text(), information["alliance_status"].number());
  });
  // clear() leaves the cache of alliances alone, so it is emptied separately here.
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    clear();
    alliances_.clear();
  });
  listen();
  listenToOwn();
  announceDecoding();
}

AllianceController& AllianceController::get() { return Global::basePlayer->part<AllianceController>(); }

// Until the details arrive, the status is the one given to set(). After that the member list
// decides, and a player who is not in it has status 0.
int AllianceController::getStatus() const {
  if (!current_) return toldStatus_;
  const AllianceMember* const own = current_->getMember(player_.getServerUID());
  return own ? own->getStatus() : 0;
}

AlliancePtr AllianceController::getAlliance(const std::string& name) const {
  const auto found = alliances_.find(name);
  return found == alliances_.end() ? nullptr : found->second;
}

// The listener is connected before the request goes out, so the answer cannot slip past it.
// informed_ fires for every alliance that arrives, hence the comparison of names.
void AllianceController::requestAlliance(Scope& scope, const std::string& name,
                                         std::function<void(const AlliancePtr&)> arrived) {
  informed_.connect(scope, [name, arrived = std::move(arrived)](const AlliancePtr& alliance) {
    if (alliance->getName() == name) arrived(alliance);
  });
  Global::requests->requestAllianceInformation(name);
}

void AllianceController::requestAllianceList(Scope& scope, std::function<void(const Value&)> arrived) {
  listed_.connect(scope, std::move(arrived));
  Global::requests->requestAlliances();
}

// A loaded board is not fetched again, since onMessageSend adds to it. Fresh information brings a
// new Alliance without a board, so onInformation calls this each time for the player's own.
void AllianceController::requestMessages(const std::string& name) {
  if (current_ && !current_->getMessages()) Global::requests->getAllianceMessages(name);
}

// Only asks. Nothing changes here until the server answers with onAllianceDissolved.
void AllianceController::dissolve() {
  if (!name_.empty()) Global::requests->dissolveAlliance(name_);
}

// current_ is left as it is; onInformation sets it when the answer comes.
void AllianceController::set(const std::string& name, int status) {
  name_ = name;
  toldStatus_ = status;
  Global::requests->requestAllianceInformation(name);
}

void AllianceController::clear() {
  name_.clear();
  toldStatus_ = 0;
  current_ = nullptr;
  justCreated_ = false;
  inventory_.clear();
}

// A refused message never reaches `apply`. With `tellsRefusal` the player sees a notification and
// refused() follows; otherwise the refusal is dropped silently.
void AllianceController::on(ServerMessage message, std::function<void(const Value&)> apply,
                            bool tellsRefusal) {
  Global::server->addExtensionListener(scope_, message, [this, apply, tellsRefusal](const Value& news) {
    if (!refuses(news)) return apply(news);
    if (!tellsRefusal) return;
    player_.part<NotificationController>().show(Global::_ln("alliance.refused.text"));
    refused();
  });
}

void AllianceController::listen() {
  using Event = AllianceEvent;
  on("onAllAlliancesList", [this](const Value& news) { listed_(news["alliances"]); });
  // Both forms go through the same handler, so either one replaces the cached alliance of that
  // name.
  for (const ServerMessage message :
       {ServerMessage("onCompleteAllianceInformation"), ServerMessage("onSmallAllianceInformation")})
    on(
        message, [this](const Value& news) { onInformation(news); }, false);
  on(
      "onAllianceCreated",
      [this](const Value& news) { beginMembership(news["alliance"]["name"].text(), true); }, false);
  on("onAllianceDissolved", [this](const Value& news) {
    if (!isMember(news["alliance_name"].view()))
      return Debug::callErrorLog("member __onDissolveAlliance  from other alliance or not mine");
    // Must come before endMembership, whose clear() empties name_.
    alliances_.erase(name_);
    endMembership(Event::DISSOLVE);
  });
  on("onMemberAdded", [this](const Value& news) { onMemberAdded(news); });
  // The first notice is for the player's own departure, the second for somebody else's.
  on("onMemberRemoved",
     [this](const Value& news) { onMemberGone(news, Event::LEAVED, Event::MEMBER_REMOVED); });
  on("onMemberKicked",
     [this](const Value& news) { onMemberGone(news, Event::KICKED, Event::MEMBER_KICKED); });

  // The request is stored with any cached alliance, but only one to the player's own alliance is
  // announced.
  on("onAllianceInvitationRequested", [this](const Value& news) {
    if (const AlliancePtr alliance = getAlliance(news["alliance_name"].text()))
      alliance->addRequest(news["player"]);
    if (isMember(news["alliance_name"].view()))
      Global::dispatcher->dispatch(Event::NEW_REQUEST, {.name = news["player"]["nick"].text()});
  });
  // Accepting and declining both just drop the request; adding the new member is left to
  // onMemberAdded. The event goes out even if the alliance is not cached.
  const auto removeRequest = [this](const Value& news) {
    if (const AlliancePtr alliance = getAlliance(news["alliance_name"].text()))
      alliance->removeRequest(news["player"]["id"].number());
    Global::dispatcher->dispatch(Event::REQUEST_REMOVED, {.name = news["player"]["nick"].text()});
  };
  on("onAllianceInvitationAccepted", removeRequest);
  // Raises two events: in REQUEST_REMOVED the name is the player's, in REQUEST_DECLINED it is the
  // alliance's.
  on("onAllianceInvitationDeclined", [removeRequest](const Value& news) {
    removeRequest(news);
    Global::dispatcher->dispatch(Event::REQUEST_DECLINED, {.playerId = news["player"]["id"].number(),
                                                           .name = news["alliance_name"].text()});
  });
}

void AllianceController::listenToOwn() {
  using Event = AllianceEvent;
  // Handlers registered through this may use current_ without a check. The test runs when a
  // message arrives, not at registration, so messages are ignored whenever the details are not
  // there.
  const auto own = [this](ServerMessage message, std::function<void(const Value&)> apply, bool tells = true) {
    const auto guarded = [this, apply](const Value& news) {
      if (current_) apply(news);
    };
    on(message, guarded, tells);
  };
  own("onLeaderAssigned", [this](const Value& news) {
    changeStatus(news["leader"]["id"].number(), AllianceMember::LEADER, Event::MADE_LEADER);
  });
  own("onLeaderDeposed", [this](const Value& news) {
    changeStatus(news["leader"]["id"].number(), AllianceMember::MEMBER, Event::MADE_MEMBER);
  });
  // The old founder is looked up before the id is overwritten. If 7 hands over to 9, member 7
  // becomes a leader, the founder id becomes 9 and member 9 gets the founder's status; only the
  // last step raises an event.
  own("onFounderChanged", [this](const Value& news) {
    if (AllianceMember* old = current_->getMember(current_->getFounderId()))
      old->setStatus(AllianceMember::LEADER);
    current_->setFounderId(news["founder"].number());
    changeStatus(news["founder"].number(), AllianceMember::FOUNDER, Event::MADE_FOUNDER);
  });
  own("onMessageSend", [this](const Value& news) {
    // The event points to this local copy, so a listener may use it only during the dispatch.
    AllianceMessage message = current_->addMessage(news["message"]);
    Global::dispatcher->dispatch(Event::NEW_MESSAGE, {.message = &message});
  });
  const auto takeBoard = [this](const Value& news) {
    current_->setMessages(news["messages"]);
    Global::dispatcher->dispatch(Event::MESSAGE_LIST);
  };
  own("onAllianceMessages", takeBoard, false);
  own("onDescriptionChanged", [this](const Value& news) {
    current_->setDescription(news["description"].text());
    settingsChanged();
  });
  own("onMinDPChanged", [this](const Value& news) {
    current_->setMinDp(news["min_dp"].number());
    settingsChanged();
  });
  own("onInvitationTypeChanged", [this](const Value& news) {
    current_->setInvitationType(news["invitation_type"].number());
    settingsChanged();
  });
  // Somebody who is not in the list is ignored. The flag is set before the event, so that
  // listeners see the new state.
  own("onMemberIsOnline", [this](const Value& news) {
    AllianceMember* const member = current_->getMember(news["member"]["id"].number());
    if (!member) return;
    member->setOnline();
    raise(Event::ONLINE, *member);
    player_.part<NotificationController>().tellIfAsked(news, "settings.checkbox.member_online",
                                                       member->getName());
  });
  own("onMemberIsOffline", [this](const Value& news) {
    AllianceMember* const member = current_->getMember(news["member"]["id"].number());
    if (!member) return;
    member->setOffline();
    raise(Event::OFFLINE, *member);
  });
  own("onUpdateAllianceSolar", [this](const Value& news) {
    current_->setSolar(news["new_value"].number());
    Global::dispatcher->dispatch(Event::SOLAR_UPDATE);
  });
  const auto takeStock = [this](const Value& news) {
    inventory_.init(news["alliance_inventory"]);
    Global::dispatcher->dispatch(Event::STORAGE_LIST);
  };
  own("onAllianceInventoryRequested", takeStock, false);
}

void AllianceController::announceDecoding() {
  // Sector events concern any gate, so only those whose lock names the player's alliance are told.
  // `words` is a plain function pointer and takes only lambdas without captures.
  const auto tell = [this](Notice<SectorEvent> notice, std::string (*words)(const Sector&)) {
    Global::dispatcher->addEventListener(scope_, notice, [this, words](const SectorEvent& event) {
      if (current_ && event.sector->getData()["lock"]["opening_alliance"].number() == current_->getId())
        player_.part<NotificationController>().show(words(*event.sector));
    });
  };
  tell(SectorEvent::JUMPGATE_DECODING_START, [](const Sector& sector) {
    // The whole length of the decoding: from 1,000,000 to 1,600,000 it is 600,000.
    const double takes = double(sector.getStartTime() - sector.getDecodingStartTime());
    return Global::_ln2("alliance.decoding_started.text",
                        Value::object({{"TIME", Utils::timeToCountDown(takes)}}));
  });
  tell(SectorEvent::JUMPGATE_OPEN, [](const Sector& sector) {
    return Global::_ln("alliance.gate_opened.text") + " " + sector.getDisplayName();
  });
}

// Used for both founding and joining. justCreated_ has to be set before set() asks for the
// details, because onInformation reads it to leave out the joining sound after the founding one.
// The notice is the prefix, a text key, "?" and the player's name, and the prefix is what isNotice
// looks for.
void AllianceController::beginMembership(const std::string& name, bool founded) {
  if (founded) playAllianceSound("Alliance_01");
  justCreated_ = founded;
  const char* const notice = founded ? "notify.alliance_created_by.text" : "notify.new_alliance_member.text";
  Global::requests->sendAllianceMessage(
      fmt::format("{}{}?{}", alliance_rules::kNoticePrefix, notice, player_.getName()), name);
  set(name, founded ? AllianceMember::FOUNDER : AllianceMember::MEMBER);
}

// The event comes last, so listeners already find the player without an alliance.
void AllianceController::endMembership(Notice<AllianceEvent> notice) {
  clear();
  player_.setValue("alliance_name", "");
  player_.setAllianceId(0);
  Global::dispatcher->dispatch(notice);
}

// Every answer builds a new Alliance, so member pointers taken from an earlier one must not be
// kept.
void AllianceController::onInformation(const Value& news) {
  const auto alliance = std::make_shared<Alliance>(news["alliance"]);
  const std::string name = alliance->getName();
  alliances_[name] = alliance;
  if (isMember(name)) {
    // True only for the first details since clear(). A later refresh replaces current_ but does
    // not ask for the inventory again.
    const bool wasPending = !std::exchange(current_, alliance);
    // Compared before the next line stores the name, or it would never be true. A player record
    // that already carries the name gives no joining sound and no JOINED event.
    const bool joined = player_.getAllianceName() != name;
    player_.setValue("alliance_name", name);
    player_.setAllianceId(alliance->getId());
    if (joined && !justCreated_) playAllianceSound("Alliance_02");
    justCreated_ = false;
    requestMessages(name);
    if (joined)
      Global::dispatcher->dispatch(AllianceEvent::JOINED, {.alliance = alliance.get(), .name = name});
    if (wasPending) inventory_.requestInventory(true);
  }
  // Told last, so that whoever asked finds current_ and the player's fields up to date.
  informed_(alliance);
}

void AllianceController::onMemberAdded(const Value& news) {
  const AllianceMember member(news["player"], news["alliance_name"].text());
  // News of the player's own entry while no details are loaded. Without a name this is how joining
  // begins; with one, the details have already been asked for and will bring the member list.
  if (!current_ && member.getId() == player_.getServerUID()) {
    if (name_.empty()) beginMembership(member.getAllianceName(), false);
    return;
  }
  if (current_ && isMember(member.getAllianceName())) {
    // A repeated message adds no second entry and raises no event.
    if (current_->getMember(member.getId())) return;
    playAllianceSound("Alliance_03");
    current_->addMember(member);
    // The weekly figures come with the message and are not worked out from the members.
    current_->setWeeklyDPPoints(news["dp_week"].number());
    current_->setWeeklyRank(news["rank"].number());
    current_->removeRequest(member.getId());
  }
  raise(AllianceEvent::MEMBER_ADDED, member);
}

void AllianceController::onMemberGone(const Value& news, Notice<AllianceEvent> own,
                                      Notice<AllianceEvent> others) {
  // Built from the message, not taken from the list, so it stays valid after removeMember.
  const AllianceMember member(news["player"], news["alliance_name"].text());
  if (current_ && isMember(member.getAllianceName())) {
    current_->removeMember(member.getId());
    current_->setWeeklyDPPoints(news["dp_week"].number());
    current_->setWeeklyRank(news["rank"].number());
  }
  // Does not depend on current_, so a player who is removed before the details arrive still leaves
  // properly.
  if (isMember(member.getAllianceName()) && member.getId() == player_.getServerUID())
    endMembership(own);
  else
    raise(others, member);
}

// Needs current_ to be set, which the guard in listenToOwn ensures. An unknown id changes nothing
// and raises nothing.
void AllianceController::changeStatus(int id, int status, Notice<AllianceEvent> notice) {
  AllianceMember* const member = current_->getMember(id);
  if (!member) return;
  member->setStatus(status);
  raise(notice, *member);
}

// The member is taken by value and the alliance held by a shared pointer, so both outlive the
// dispatch even if a listener changes the list or ends the membership. The event's alliance is
// null for another alliance, or while the player's own is not loaded.
void AllianceController::raise(Notice<AllianceEvent> notice, AllianceMember member) {
  const AlliancePtr own = isMember(member.getAllianceName()) ? current_ : nullptr;
  Global::dispatcher->dispatch(
      notice,
      {.alliance = own.get(), .member = &member, .playerId = member.getId(), .name = member.getName()});
}

}  // namespace quennary
