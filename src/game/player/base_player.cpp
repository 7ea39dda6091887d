#include "game/player/base_player.h"

#include <cmath>

#include "game/assets/storage/local_cache.h"
#include "game/connection/requests.h"
#include "game/core/debug.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/mastery.h"
#include "game/player/rented_packs.h"

namespace quennary {

namespace {

constexpr char kUnreadNews[] = "news";
constexpr char kSessions[] = "session_count";  // on this device

}  // namespace

MasteryLevelingStatus* Global::getMasteryLevelingStatus() {
  return basePlayer ? &basePlayer->part<MasteryLevelingStatus>() : nullptr;
}

BasePlayer::BasePlayer(Clock& clock, ConnectionHost& host) : clock(clock), host_(host) {
  Global::basePlayer = this;
  makeParts();
  listen();
}

BasePlayer::~BasePlayer() { Global::basePlayer = nullptr; }

void BasePlayer::init(const Value& information) {
  solarDifference_ = creditsDifference_ = 0;
  // The room to enter is known before the rest, from the answer to the login.
  const Value entryRoom = data_["entryRoomId"];
  data_ = Value::object({{"entryRoomId", entryRoom}});
  for (const auto& [key, value] : information.entries()) data_.set(key, value);
  if (LocalCache* const cache = Global::cache) {
    cache->account = getCoreUID();
    cache->storeAccountValue(kSessions, cache->getAccountValue(kSessions).integer() + 1);
    addUnreadNews(*cache);
  }

  items_.load(data_["items"]);
  packs_ = Value::object();
  data_["packs"].each([this](const Value& pack) {
    if (Value& first = packs_.entry(pack["pack_name"].text()); first.isNone()) first = pack;
  });
  shortRange = {data_["short_range_max_1"].real(0), data_["short_range_max_2"].real(1)};
  longRange = {data_["long_range_max_1"].real(0), data_["long_range_max_2"].real(1)};
  beginTutorial();
  informed(data_);
  Global::dispatcher->dispatch(BasePlayerEvent::REINIT, {std::exchange(comesBack_, true)});
}

void BasePlayer::addUnreadNews(LocalCache& cache) {
  const Value unread = cache.getAccountValue(kUnreadNews);
  if (unread.isObject()) {
    Value all = unread.clone();
    for (const auto& [number, message] : news_["msg"].entries()) all.entry("msg").set(number, message);
    news_ = all;
  }
  if (news_.isObject()) cache.storeAccountValue(kUnreadNews, news_);
}

void BasePlayer::clearNews() {
  news_ = {};
  if (Global::cache) Global::cache->storeAccountValue(kUnreadNews, {});
}

bool BasePlayer::isInTutorial() const {
  const std::string_view where = data_["in_tutorial"].view();
  return isTutorialActive() || where == "basic" || where == "fightgroup";
}

void BasePlayer::beginTutorial() {
  if (data_["current_achievement_1"].view() == "tutorial_change_mission") setValue("in_tutorial", "basic");
  const std::string where = data_["in_tutorial"].text();
  if (where == "basic") setValue("tutorial_active", 1);
  if (isInTutorial()) {
    data_.erase("finished_processes");
    return;
  }
  if (where == "production") Global::requests->startProductionTutorial();
  if (where == "t_money_1") Global::requests->startMoneySectorTutorial();
}

int BasePlayer::rentedSlots() const {
  return part<RentController>().isActive(Rentables::PRODUCTION_HERO) ? 1 : 0;
}

void BasePlayer::take(const Value& news, std::initializer_list<const char*> keys) {
  for (const char* key : keys) setValue(key, news[key]);
}

std::string BasePlayer::factionKey(const std::string& key) const {
  const std::string own = fmt::format("{}.faction{}", key, getFactionId());
  return Global::_lnCheck(own) ? own : key;
}

const ItemType& BasePlayer::getItemType(int id) const {
  if (const ItemType* type = items_.find(id)) return *type;
  if (missingItems_.insert(id).second) Debug::callErrorLog("there is no item type " + std::to_string(id));
  return ItemType::unknown;
}

const ItemType& BasePlayer::getItemTypeByName(std::string_view name) const {
  const ItemType* type = items_.findByName(name);
  return type ? *type : ItemType::unknown;
}

const ItemCatalogue::List& BasePlayer::getItemTypesByCategory(std::string_view main, std::string_view sub1,
                                                              std::string_view sub2) const {
  std::string path(main);
  for (const std::string_view part : {sub1, sub2})
    if (!part.empty()) path.append("::").append(part);
  return items_.ofCategory(path);
}

bool BasePlayer::isAfterFullTutorial() const {
  return (";" + data_["mission_collected"].text() + ";").find(";build_repairkit;") != std::string::npos;
}

int BasePlayer::getDPGroupBonus() const { return int(std::ceil(groupBonus_ * 100 - 1e-9)); }

}  // namespace quennary
