#include "game/social/groups/dialogs/offer_window.h"

#include <algorithm>

#include "game/account/site_calls.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/social/groups/dialogs/group_widgets.h"
#include "game/space/ships/player.h"
#include "game/space/world/sector_controller.h"

namespace quennary {
namespace {

constexpr const char* kDifficultyNames[] = {"easy", "medium", "hard"};

struct MemberRows {
  const char *holder, *art;
  size_t slots;
  int picture;
};
constexpr MemberRows kBigRows{"biglist", "UI_INVITE_USER_ROW_BIG", 5, 100};
constexpr MemberRows kSmallRows{"smalllist", "UI_INVITE_USER_ROW_SMALL", 10, 40};

void showFitted(Container& holder, std::string_view folder, const std::string& name, int size) {
  holder.clear();
  const auto picture = holder.add(make<LoaderImage>(folder, name));
  picture->setFit(ImageLoader::Fit::inside);
  picture->setSize(float(size), float(size));
}

}  // namespace

void showPilotShip(Container& holder, const PlayerShipObject& pilot, int size) {
  showFitted(holder, "station/default", pilot.getShipType() + "_" + pilot.getFactionColor(), size);
}

void showPilotPicture(Container& holder, const PlayerShipObject& pilot, int size, PilotStandIn standIn) {
  if (pilot.isFacebookImageAllowed() && !pilot.getFBId().empty() &&
      Global::basePlayer->isProfileImageAllowed()) {
    const std::string query = fmt::format("height={0}&width={0}", size);
    holder.add(make<URLImageLoader>(SiteCalls::getFBPictureURL(pilot.getFBId(), query),
                                    Point{float(size), float(size)}));
    return;
  }
  if (standIn == PilotStandIn::ship) return showPilotShip(holder, pilot, size);
  showFitted(holder, "people", pilot.getFaction() == 1 ? "char_r_head" : "char_g_head", size);
}

GroupOfferWindow::GroupOfferWindow(const char* scriptName, GroupSectorPreview::Options preview)
    : UIWindow({.name = scriptName, .atlas = kGroupAtlas}), preview_(preview) {}

void GroupOfferWindow::openFor(GroupPtr group, const char* art, const char* raidArt) {
  group_ = std::move(group);
  options.art = group_->isPvEInstance() ? raidArt : art;
  options.frame = group_->isPvEInstance() ? Frame::hivespawn : Frame::standard;
  open();
}

void GroupOfferWindow::build() {
  closeOnJoining(whileOpen_, *this);
  Global::dispatcher->addEventListener(whileOpen_, FightGroupEvent::REMOVE_GROUP,
                                       [this](const FightGroupEvent& event) {
                                         if (event.name == group_->getName()) hide();
                                       });
  setText("objective", group_->getDisplayGroupName());
  setText("membercount", fmt::format("{}/{}", group_->getMemberCount(), group_->getMaxMemberCount()));
  const Player* const ship = Global::getPlayer();
  setText("bonusamount",
          "+" + percentText(group_->getGroupBonusFloat() + (ship ? ship->getGroupBonus() : 0)));
  showSector();
  showMembers();
  if (group_->isPvEInstance()) showRaid();
}

void GroupOfferWindow::showSector() {
  const SectorPtr sector =
      group_->isPvEInstance() ? nullptr : Global::getSector()->getSector(group_->getLocation());
  for (const char* part : {"sectortitle", "sectorname"}) setVisible(part, sector != nullptr);
  if (!sector) return;
  setText("sectorname", sector->getDisplayName());
  ui->get<Container>("sectorcontainer")->add(make<GroupSectorPreview>(*sector, preview_));
}

void GroupOfferWindow::showMembers() {
  const std::vector<GroupMemberPtr>& members = group_->getMembers();
  const MemberRows& rows = members.size() <= kBigRows.slots ? kBigRows : kSmallRows;
  const auto list = ui->get<Container>(rows.holder)->add(Global::models->getClip(rows.art));
  for (size_t place = 0; place < rows.slots; ++place) {
    const auto slot = list->clip(fmt::format("u{}", place + 1));
    if (place >= members.size()) {
      slot->removeFromParent();
      continue;
    }
    const PlayerShipObject pilot(members[place]->getShipData());
    slot->text("username")->setText(pilot.getName());
    if (members[place]->isAdmin()) slot->text("username")->setColor(GroupColor::good);
    showPilotPicture(*slot->get<Container>("image"), pilot, rows.picture, PilotStandIn::ship);
  }
  list->centrePivot();
}

void GroupOfferWindow::showRaid() {
  const int difficulty = std::clamp(group_->getInstanceDifficulty(), 0, 2);
  ui->get<StateClip>("shipclass")->goTo(size_t(std::clamp(group_->getLeaderShipSize(), 1, 3) - 1));
  ui->get<StateClip>("difficulty")->goTo(size_t(difficulty));
  setText("difficulty_title",
          Global::_ln(fmt::format("raidgroup_difficulty_{}.name", kDifficultyNames[difficulty])));
  setText("shipclasstitle", Global::_ln("window_join_raidgroup_ship_class.title"));
  showRaidTickets(whileOpen_, ui);
}

}  // namespace quennary
