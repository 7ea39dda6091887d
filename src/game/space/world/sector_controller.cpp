/*
 * Keeps the list of sectors in step with the server's news and follows the player from room to
 * room. The constructor connects to the client's signals and calls listen(), whose handlers look a
 * sector up and change it in place, so that those who hold it see the news. Descriptions go
 * through update(), which reuses a known record before it makes a new one. entered() sets room_
 * and current_ first, as the music, the sounds and the listeners it then calls depend on them.
 * Leaving a room or losing the connection clears room_ but not current_.
 */
#include "game/space/world/sector_controller.h"

#include <algorithm>

#include "base/log.h"
#include "game/assets/sound/music_stream.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/space/outposts/outpost_model.h"
#include "game/windows/popups/alert.h"
#include "rules/factions.h"

namespace quennary {
namespace {

constexpr double kSoundDelay = 3;

int playerFaction() { return Global::basePlayer ? Global::basePlayer->getFactionId() : 0; }

/// What a player hears who comes from another sector; empty for an ordinary one.
std::string_view soundOf(const Sector& sector) {
  const int claimed = sector.getClaimFaction();
  if (sector.hasPirateOutpost()) return "Sektor-Typen_01";
  // For a player of faction 1, a sector claimed by 2 gives this sound and one claimed by 1 goes on
  // to the test for home. Pirates were tested before, so they win over a claim.
  if ((claimed == 1 || claimed == 2) && claimed != playerFaction()) return "Sektor-Typen_02";
  const bool docked = Global::gamestate && Global::gamestate->isPreviousState(GAMESTATE_STATION);
  return sector.isHome() && !docked ? "Sektor-Typen_03" : "";
}

/// The alert for a player who enters the sector of a royal fleet; empty for any other.
std::string_view royalAlertOf(const Sector& sector) {
  if (sector.getRoyalFaction() <= 0 || !sector.hasOutpost()) return {};
  // The outpost's owner decides who holds it. For a player of faction 1, a royal sector of 1 held
  // by 2 gives "entering_claimed_own_royalfleet_sector", and one of 2 held by 1 gives
  // "entering_claimed_enemy_royalfleet_sector".
  const bool held = sector.getOutpost()->getOwnerFaction() == playerFaction();
  if (sector.getRoyalFaction() == playerFaction())
    return held ? "entering_own_royalfleet_sector" : "entering_claimed_own_royalfleet_sector";
  return held ? "entering_claimed_enemy_royalfleet_sector" : "entering_enemy_royalfleet_sector";
}

}  // namespace

SectorController::SectorController(SmartfoxManager& server, Dispatcher& dispatcher)
    : dispatcher_(dispatcher) {
  GameClient& client = server.getSFS();
  client.roomJoin.connect(scope_, [this](const RoomPtr& room) {
    if (room->game) entered(room);
  });
  // Rooms belong to their connection.
  client.connection.connect(scope_, [this](bool, const std::string&) { room_ = nullptr; });
  client.connectionLost.connect(scope_, [this](const std::string&) { room_ = nullptr; });
  client.userExitRoom.connect(scope_, [this, &client](const RoomPtr& room, const User& user) {
    // Other users leave rooms too. Comparing the room also keeps a new room in place when the exit
    // from the old one is reported after the join.
    if (room == room_ && user.id == client.userId()) room_ = nullptr;
  });
  listen(server);
}

void SectorController::listen(SmartfoxManager& server) {
  server.addExtensionListener(scope_, "onSectorList", [this](const Value& news) {
    // The old list has to live until the loop ends, as records are taken over from it. Sectors
    // that the news leave out drop off the list, though other holders keep theirs alive.
    const std::vector<SectorPtr> before = std::exchange(sectors_, {});
    connections_.clear();  // they follow
    // Those that go on keep their record, which others may hold.
    for (const auto& [key, data] : news.entries()) {
      if (!key.view().starts_with("sector_")) continue;
      const auto known = std::find_if(before.begin(), before.end(), [&data = data](const SectorPtr& one) {
        return one->getName() == data["name"].view();
      });
      // It must be in the list before update() runs, which then finds it by name and parses into
      // it instead of making a second record.
      if (known != before.end()) sectors_.push_back(*known);
      update(data);
    }
  });
  server.addExtensionListener(scope_, "onChangeInfoSector", [this](const Value& news) {
    for (const auto& [key, data] : news.entries())
      if (key.view().starts_with("sector_")) update(data);
  });
  server.addExtensionListener(scope_, "pve_instance_data", [this](const Value& news) {
    addPvEInstanceSectorData(news["instance_sector"]);
  });
  server.addExtensionListener(scope_, "onJumpgateConnectionsList", [this](const Value& news) {
    news.each([this](const Value& one) {
      if (!one.isObject()) return;
      const JumpgateConnection road{one["start"].text(), one["end"].text(), one["size_config"].text(),
                                    one["faction"].number()};
      // Each login sends them all again.
      std::erase_if(connections_, [&](const auto& known) {
        // The label isn't compared, so a road that comes again with another label replaces the old
        // one. The same road with start and end swapped counts as a different one.
        return known.start == road.start && known.end == road.end && known.faction == road.faction;
      });
      connections_.push_back(road);
    });
  });
  server.addExtensionListener(scope_, "onEnterStation", [this](const Value& news) {
    // While the faction or its home sector is unknown, or when the server refuses, the current
    // sector stays what it was.
    if (const SectorPtr home = getHomeSector(); home && !refuses(news)) current_ = home;
  });
  server.addExtensionListener(scope_, "onSlotsReset", [this](const Value& news) { showSlotsReset(news); });

  const auto onSector = [this, &server](ServerMessage message, const char* idKey,
                                        std::function<void(Sector&, const Value&)> change) {
    // The listener outlives this helper, so it copies change and the pointer idKey; the latter has
    // to point to a string that lasts, such as a literal. Without an id in the news, -1 is looked
    // up.
    server.addExtensionListener(scope_, message, [this, idKey, change](const Value& news) {
      if (const SectorPtr sector = getSectorByID(news[idKey].number(-1)))
        change(*sector, news);
      else
        logWarning("world", "there is no sector {} for which news came", news[idKey].text());
    });
  };
  onSector("onNewStorm", "sector", [](Sector& sector, const Value& news) {
    sector.hasStorm = true;
    sector.setStormMaterial(news["storm_material"].text());
  });
  // The material's name stays, and stormMaterial() goes on returning it until the next storm sets
  // another.
  onSector("onStormVanished", "sector", [](Sector& sector, const Value&) { sector.hasStorm = false; });
  onSector("onSendJumpgateClosed", "sector_id", [this](Sector& sector, const Value&) {
    // An empty lock replaces the old one, so alliance, type and times of an earlier decoding are
    // gone before the listeners look.
    sector.setLock();
    dispatcher_.dispatch(SectorEvent::JUMPGATE_LOCKED, {&sector});
  });
  onSector("onSendJumpgateDecodingStarted", "sector_id", [this](Sector& sector, const Value& news) {
    // A failed start must leave the lock as it is.
    if (!succeeded(news)) return;
    sector.startDecode(news["opening_alliance"].number(), news["decoding_time"].integer(),
                       news["decode_start"].integer(), news["type"].number());
    dispatcher_.dispatch(SectorEvent::JUMPGATE_DECODING_START, {&sector});
  });
  onSector("onSendJumpgateOpened", "sector_id", [this](Sector& sector, const Value& news) {
    sector.openGate(news["opening_alliance"].number(), news["closing_time"].integer(),
                    news["decode_start"].integer(), news["type"].number());
    dispatcher_.dispatch(SectorEvent::JUMPGATE_OPEN, {&sector});
  });
}

void SectorController::update(const Value& data) {
  const std::string_view name = data["name"].view();
  if (const SectorPtr known = getSector(name)) return known->parse(data);
  // The player may have been put into its room before it was described.
  const bool here = current_->getName() == name;
  if (here) current_->parse(data);
  // Putting current_ itself into the list keeps a single record for the sector, shared by the list
  // and those who already hold the current one.
  sectors_.push_back(here ? current_ : std::make_shared<Sector>(data));
}

void SectorController::showSlotsReset(const Value& news) {
  // With solars at 50 the alert shows a cost of 50 and the text for it; at 0 it shows neither.
  const int64_t solar = news["solars"].integer();
  showAlert(scope_, {.title = " ",
                     .description = solar > 0 ? "UIMoveItemsToInventorySolarAlert.description"
                                              : "UIMoveItemsToInventoryAlert.description",
                     .cost = solar > 0 ? std::optional(Price::solar(solar)) : std::nullopt,
                     .okText = "pvpmatch.search.contlabel"});
}

void SectorController::addPvEInstanceSectorData(const Value& data) {
  // A sector that is already known isn't parsed again from this data.
  if (data.isObject() && !getSector(data["name"].view())) update(data);
}

void SectorController::entered(const RoomPtr& room) {
  // Has to be read before room_ is replaced. It is false on the first join and after the old room
  // was left or the connection lost.
  const bool fromAnother = room_ != nullptr;
  room_ = room;
  current_ = getSector(room->name);
  if (!current_) current_ = std::make_shared<Sector>(Value::object({{"name", room->name}}));
  playMusic();
  if (const std::string_view sound = soundOf(*current_); fromAnother && !sound.empty() && Global::sounds)
    Global::sounds->play(sound, SoundManager::MID_VOLUME, kSoundDelay);
  const std::string_view training = current_->isTraining() ? "traininggrounds" : "";
  dispatcher_.dispatch(ChangeLevelEvent::onLevelChange);
  // Coming straight from another game room can give the training alert, other entries the one for
  // royal fleets; the two never come together.
  if (const std::string_view alert = fromAnother ? training : royalAlertOf(*current_); !alert.empty())
    alerted(alert);
  if (Global::tracker) Global::tracker->sendScreenview("SECTOR_" + current_->getDisplayName());
}

void SectorController::playMusic() const {
  if (!Global::music) return;
  // The owner is tested first, so an instance sector that belongs to nobody gets the PVP music
  // too.
  Global::music->fade(current_->getOwnerFaction() == 0 ? MusicStream::PVP
                      : current_->isInstanceSector()   ? MusicStream::NEUTRAL_INSTANCE
                                                       : MusicStream::NEUTRAL);
}

template <class Wanted>
std::vector<SectorPtr> SectorController::all(Wanted wanted) const {
  std::vector<SectorPtr> found;
  std::copy_if(sectors_.begin(), sectors_.end(), std::back_inserter(found),
               [&](const SectorPtr& sector) { return wanted(*sector); });
  return found;
}

SectorPtr SectorController::getSector(std::string_view name) const {
  // The projection compares views into the records, which spares the copy that getName() would
  // make for each sector.
  const auto found =
      std::ranges::find(sectors_, name, [](const SectorPtr& one) { return one->getData()["name"].view(); });
  return found == sectors_.end() ? nullptr : *found;
}

SectorPtr SectorController::getSectorByID(int id) const {
  const auto found = std::ranges::find(sectors_, id, &Sector::getId);
  return found == sectors_.end() ? nullptr : *found;
}

SectorPtr SectorController::getHomeSector() const {
  return playerFaction() > 0 ? getSector(getHomeSectorName()) : nullptr;
}

std::string SectorController::getHomeSectorName() const { return faction::homeSector(playerFaction()); }

int SectorController::getRoomIdFromSector(std::string_view name) const {
  const SectorPtr sector = getSector(name);
  return sector ? sector->getId() : -1;
}

int SectorController::getNumBattlestarsByAlliance(int alliance) const {
  return int(std::ranges::count_if(sectors_, [alliance](const SectorPtr& sector) {
    // The type test has to come first: a sector without an outpost has type 0 and must not reach
    // getOutpost()->. This relies on BATTLESTAR not being 0.
    return sector->isBattleStarSector() && sector->getOutpost()->getAllianceId() == alliance;
  }));
}

std::vector<SectorPtr> SectorController::getStormSectors() const {
  return all([](const Sector& sector) { return sector.hasStorm; });
}

std::vector<SectorPtr> SectorController::getPVPSectors() const {
  return all([](const Sector& sector) { return sector.hasOutpost() && sector.isPVPAllowed(); });
}

std::vector<SectorPtr> SectorController::getPirateSectors(int dangerLevel, bool withoutMaterial) const {
  return all([&](const Sector& sector) {
    // The owner counts here, not who claimed the sector, and the danger level has to match
    // exactly: asking for 3 leaves out 4.
    return sector.getOwnerFaction() == playerFaction() && sector.hasPirateOutpost() &&
           sector.getDangerLevel() == dangerLevel &&
           (!withoutMaterial || sector.getPrimaryMaterial().empty());
  });
}

}  // namespace quennary
