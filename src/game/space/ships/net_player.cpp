/*
 * Runs the ship of another pilot: its marker and name plate, its afterburner dash and its jump
 * with a group. Server messages and game events arrive through the listeners set up in listen(),
 * and label() redraws the plate and marker when the alliance changes. A dash blocks movement_ and
 * tweens the position itself, and a group jump is such a dash to the gate followed by hiding.
 * dash_ and groupJump_ hold what is still pending, so a reset cancels it.
 */
#include "game/space/ships/net_player.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/social/alliances/alliance.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/flight/timed_server2_movement.h"
#include "game/space/hud/radar/minimap_marker.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

using Plate = ShipInfoDisplay;

constexpr double kDashSeconds = 1.5;
constexpr int kGateTries = 20;
constexpr Duration kJumpPatience = 12s;

}  // namespace

NetPlayer::NetPlayer(Engine& engine, Value data) : SpaceShip(engine, std::move(data), EntityKind::netPlayer) {
  movement_ = std::make_unique<TimedServer2Movement>(engine, *this);
  display().setDisplay(getDisplayName());
  setMarker(
      std::make_unique<MinimapMarker>("fightgroup", position, MinimapMarker::Options{.nickName = getName()}));
  // Comes after setMarker(), because it changes the icon and label colour of that marker.
  label();
  initModulators();
  listen();
}

void NetPlayer::listen() {
  // The end of a dash would set a destroyed ship moving again.
  ended.connect(scope_, [this] { dash_.reset(); });
  Global::server->addExtensionListener(scope_, "onAfterburnerUsed", [this](const Value& news) {
    // The message reaches the listener of every such ship, so each one picks out its own by id.
    if (news["ship_server_id"].number() == getId())
      startAfterBurnerMove(news["x"].number(), news["y"].number());
  });
  mods.changed.connect(scope_, [this](const ModifierEvent& event) {
    if (event.added && event.name == ModifierName::unicornJammer)
      alerter().notification(Global::_ln("unicorn.target.jammed"));
  });
  for (const auto notice :
       {AllianceEvent::MEMBER_ADDED, AllianceEvent::MEMBER_KICKED, AllianceEvent::MEMBER_REMOVED})
    Global::dispatcher->addEventListener(scope_, notice, [this, notice](const AllianceEvent& event) {
      if (event.playerId != getServerUID()) return;
      const bool joined = notice.name == AllianceEvent::MEMBER_ADDED.name;
      // The member is read only when the pilot has joined. After a kick or a departure the name is
      // emptied, and label() then brings the plate up to date.
      data_.set("alliance_name", joined ? event.member->getAllianceName() : "");
      label();
    });
}

void NetPlayer::startAfterBurnerMove(int x, int y) {
  const Vector2D target{double(x), double(y)};
  movement_->steerTo(FrameAngle::radToFrame((target - position).toRotation()));
  // Keeps the ship's usual movement from steering while the tween below writes the position. The
  // end of the dash lifts the block again.
  movement_->block(true);
  display().afterburn(true);
  display().startMovement();
  // Drops a dash still running, whose end would unblock the movement in the middle of this one.
  dash_.reset();
  engine_.motion.tween(dash_, kDashSeconds)
      .to(position.x, target.x)
      .to(position.y, target.y)
      .ease(Ease::quadIn)
      .then([this] {
        movement_->block(false);
        display().stopMovement();
        display().afterburn(false);
      });
}

// Looks for the gate again every half second while there is none. Started with 0, it gives up
// after 20 further tries, about 10 seconds. The reset also drops the hiding and reappearing still
// pending from an earlier jump.
void NetPlayer::startGroupJump(int tries) {
  groupJump_.reset();
  const Entity* const gate = Global::world->entities.getJumpgate();
  if (!gate) {
    if (tries < kGateTries)
      engine_.clock.after(groupJump_, 500ms, [this, tries] { startGroupJump(tries + 1); });
    return;
  }
  startAfterBurnerMove(int(gate->position.x), int(gate->position.y));
  // Hides the ship when the dash has brought it to the gate. The wait for its return runs from the
  // same moment, so it stays hidden for about 10.5 seconds.
  engine_.clock.after(groupJump_, seconds(kDashSeconds), [this] { hide(); });
  // Its pilot may not have jumped after all.
  engine_.clock.after(groupJump_, kJumpPatience, [this] { unHide(); });
}

void NetPlayer::activateContext() {
  if (isReady() && !inMistZone() && !isCloaked()) SpaceShip::activateContext();
}

PresenceCauses NetPlayer::presenceCauses() const {
  PresenceCauses causes = SpaceShip::presenceCauses();
  // A hiding spot does what a jammer does: the ship is seen, but not on the radar.
  if (cover() == Cover::hidingSpot) causes.jamsRadar = true;
  return causes;
}

void NetPlayer::label() {
  const Player* const own = Global::world->player.get();
  // hasGroup() comes first, so that two pilots without a group don't pass as friends because their
  // group names are equal. While there is no own player, the faction decides.
  const bool friends = hasGroup() && own && own->getGroupName() == getGroupName();
  const bool red = getFaction() == 1;
  // Group goes before faction, here as in the colour and the plate's style, so a friend is shown
  // as one whatever the faction.
  setMarker(friends ? "fightgroup" : red ? "red_netplayer" : "green_netplayer");
  marker()->setLabelColor(friends ? theme::kAccent : red ? theme::kFaction1 : theme::kFaction2);
  display().getInfoHud().setName({.name = getName(),
                                  .alliance = getAllianceName(),
                                  .group = getGroupName(),
                                  .style = friends             ? Plate::PLAYER_GROUP
                                           : getFaction() == 1 ? Plate::PLAYER_RED
                                                               : Plate::PLAYER_GREEN,
                                  .level = data_["dp_level"].number(),
                                  .admin = data_["admin"].number() > 0,
                                  .picture = pilotPicture()});
}

}  // namespace quennary
