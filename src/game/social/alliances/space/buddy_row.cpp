#include "game/social/alliances/space/buddy_row.h"

#include "controls/press.h"
#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/player_requests.h"
#include "game/social/alliances/pilot_picture.h"
#include "game/space/map/map_rules.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/ships/player.h"
#include "game/space/travel/entry.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/pay/server_request.h"

namespace quennary {
namespace {

constexpr float kBuddyPicture = 56;

bool mayVisit(const Sector* sector) {
  return Global::getPlayer() && hitLockLeft() == 0s && sector && !sector->isHome() && mayEnter(*sector);
}

}  // namespace

BuddyRow::BuddyRow(std::function<void(const AllianceMember&)> visit)
    : art_(add(
          std::static_pointer_cast<ClipSprite>(Global::models->getDisplay("UI_ALLIANCE_BUDDYLIST_ROW")))) {
  for (const char* label : {"informlabel", "helplabel"}) art_->part(label)->touchable = false;
  onPress(scope_, *art_->part("informbtn"), [this, visit = std::move(visit)] {
    if (member_.isOnline()) return visit(AllianceMember(member_));
    call("nudgesend", "onNudgeSended", nudgePending_,
         [id = member_.getId()] { Global::requests->sendNudge(id); });
  });
  onPress(scope_, *art_->part("helpbtn"), [this] {
    call("helprequestsend", "onHelpRequestSended", helpPending_,
         [id = member_.getId()] { Global::requests->sendHelpRequest(id); });
  });
}

void BuddyRow::show(const AllianceMember& member) {
  if (member.getId() != member_.getId()) {
    calling_.reset();
    helpPending_ = nudgePending_ = false;
  }
  member_ = member;
  name = member.getName().c_str();
  const bool online = member.isOnline();
  const SectorPtr sector = online ? Global::getSector()->getSectorByID(member.getRoom()) : nullptr;
  art_->text("username")->setText(member.getName());
  art_->text("username")->setColor(online ? theme::kText : theme::kQuiet);
  art_->text("userrank")->setText(Global::_ln("global_rank.text") + " " + groupedRank(member.getRank()));
  art_->part("bg")->alpha = online ? 1 : 0.5f;
  art_->part("online")->visible = online;
  art_->part("offline")->visible = !online;
  art_->text("online/sector")->setText(sector ? sector->getDisplayName() : "");
  const int owner = !sector                ? 0
                    : sector->hasOutpost() ? sector->getOutpost()->getOwnerFaction()
                                           : sector->getOwnerFaction();
  art_->part("online/faction1")->visible = owner == 1;
  art_->part("online/faction2")->visible = owner == 2;
  const DisplayObjectPtr mark = art_->part("online/faction1");
  art_->part("online/sector")->x = mark->x + (owner == 1 || owner == 2 ? mark->width() + 4 : 0);
  const double away = std::max(Global::server->getServerTime() - double(member.getLastTimeSeen()), 0.0);
  art_->text("offline/last_seen")
      ->setText(Global::_ln2("alliance.last_seen_ago.text",
                             Value::object({{"TIME", Utils::timeToCountDown(away)}})));
  showPictures(sector.get());
  showActions(sector.get());
}

void BuddyRow::showPictures(const Sector* sector) {
  const std::string wanted =
      fmt::format("{} {} {}", member_.getId(), member_.getRoom(), member_.getShipType());
  if (std::exchange(pictured_, wanted) == wanted) return;
  picturing_.reset();
  for (const char* holder : {"image", "online/ship", "online/icon"}) art_->clip(holder)->clear();
  PictureSource::of(member_.getData()).find(picturing_, false, [this](const std::string& address) {
    art_->clip("image")->add(make<URLImageLoader>(address, Point{kBuddyPicture, kBuddyPicture}));
  });
  if (member_.isOnline() && !member_.getShipType().empty())
    art_->clip("online/ship")
        ->add(make<LoaderImage>("station/xsmall",
                                member_.getShipType() + (member_.getFaction() == 1 ? "_R" : "_G"), true));
  art_->text("online/sectorlevel")->setText("");
  if (sector) showSectorKind(*sector);
}

void BuddyRow::showSectorKind(const Sector& sector) {
  const auto [icon, text] = signOf(sector);
  art_->text("online/sectorlevel")->setText(text);
  if (Global::models->has(icon))
    art_->clip("online/icon")->add(Global::models->getDisplay(icon))->centrePivot();
  else if (!icon.empty())
    Debug::callErrorLog("UIAllianceBuddyList no PrimaryMaterial icon found ", icon);
}

void BuddyRow::showActions(const Sector* sector) {
  const auto& calls = Global::basePlayer->part<PlayerRequestController>();
  const int id = member_.getId();
  const bool other = id != Global::basePlayer->getServerUID(), online = member_.isOnline();
  const bool callable = other && (online || calls.canRequestTo(member_.getLastTimeSeen()));
  const bool mayAsk = !helpPending_ && calls.canRequestLiveHelpFrom(id);
  const bool mayNudge = !nudgePending_ && calls.canSendNudgeTo(id, member_.getLastTimeSeen());
  art_->part("labelofflinehour")->visible = other && !callable;
  setButton("help", callable && mayAsk);
  art_->part("helprequestsend")->visible = callable && !mayAsk;
  art_->text("informlabel")
      ->setText(Global::_ln(online ? "alliance.visitbtn.text" : "alliance.nudgebtn.text"));
  setButton("inform", callable && (online ? mayVisit(sector) : mayNudge));
  art_->part("nudgesend")->visible = callable && !online && !mayNudge;
}

void BuddyRow::setButton(const std::string& stem, bool shows) {
  for (const char* part : {"btn", "label"}) art_->part(stem + part)->visible = shows;
}

void BuddyRow::call(const char* badge, ServerMessage answer, bool& pending, std::function<void()> send) {
  pending = true;
  const auto end = [this, &pending] {
    pending = false;
    show(AllianceMember(member_));
  };
  sendRequest(calling_, {.send = std::move(send),
                         .answer = answer,
                         .about = member_.getId(),
                         .done = [end](const Value&) { end(); },
                         .failed = end});
  show(AllianceMember(member_));
  Global::engine->motion.tween(scope_, art_->part(badge), 0.5).from("scale", 1.3).to("scale", 1);
}

}  // namespace quennary
