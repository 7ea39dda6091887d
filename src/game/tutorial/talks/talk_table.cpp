#include "game/tutorial/talks/talk_table.h"

#include <fmt/format.h>

#include "game/assets/models/clip_sprite.h"
#include "game/core/global.h"
#include "game/player/base_player.h"

namespace quennary {
namespace {

constexpr auto kLeft = TalkLine::left, kRight = TalkLine::right;

constexpr struct {
  std::string_view talk;
  TalkLine::Side position;
  const char *speaker, *text;
} kTalkLines[] = {
    {"tutorial_first_fight_intro", kLeft, "girl", "tutorial.game_intro.leader.1.text"},
    {"tutorial_first_fight_outtro", kLeft, "girl", "tutorial.game_intro.leader.1.text"},
    {"tutorial_first_fight_wave", kLeft, "girl", "tutorial.game_wave.leader.1.text"},
    {"tutorial_fight_destroy_pirates_3_intro", kLeft, "girl", "tutorial.kill_pirates.intro.leader.1.text"},
    {"tutorial_fight_destroy_pirates_3_intro", kRight, "pirate", "tutorial.kill_pirates.intro.pirate.1.text"},
    {"tutorial_mine_moonstone_30_intro", kLeft, "girl", "tutorial.mine_moonstone.intro.girl.1.text"},
    {"tutorial_fightgroup_tutorial_intro", kLeft, "faction",
     "tutorial.create_fightgroup.intro.leader.1.text"},
    {"tutorial_fly_to_moonstone_sector_info", kLeft, "girl", "tutorial.production.intro.girl.1.text"},
    {"tutorial_jump_home_intro", kRight, "pirate", "tutorial.tutorial_jump_home.pirate.text"},
    {"tutorial_jump_home_intro", kLeft, "girl", "tutorial.tutorial_jump_home.girl.text"},
    {"tutorial_show_fightgroups_info", kRight, "faction", "tutorial.tutorial_show_fightgroups.leader.1.text"},
    {"first_blood_intro", kLeft, "faction", "tutorial.first_blood.intro.leader.1.text"},
    {"first_blood_intro", kRight, "pirate", "tutorial.first_blood.intro.pirate.1.text"},
    {"first_blood_intro", kLeft, "faction", "tutorial.first_blood.intro.leader.2.text"},
    {"first_blood", kRight, "pirate", "tutorial.first_blood.outro.pirate.1.text"},
    {"first_blood", kLeft, "faction", "tutorial.first_blood.outro.leader.1.text"},
    {"first_fightgroup_intro", kLeft, "faction", "tutorial.first_fightgroup.intro.leader.1.text"},
    {"mission_help", kRight, "faction", "tutorial.mission_help.text"},
    {"first_fightgroup", kLeft, "faction", "tutorial.first_fightgroup.outro.leader.1.text"},
    {"join_fightgroup_1_intro", kLeft, "faction", "tutorial.join_fightgroup_1.intro.leader.1.text"},
    {"first_vs_intro", kLeft, "faction", "tutorial.first_pvp.intro.leader.1.text"},
    {"first_vs_intro", kRight, "faction_enemy", "tutorial.first_pvp.intro.enemy.1.text"},
    {"first_vs_intro", kLeft, "faction", "tutorial.first_pvp.intro.leader.2.text"},
    {"first_vs_intro", kLeft, "faction", "tutorial.first_pvp.intro.leader.3.text"},
    {"first_pvp", kLeft, "faction", "tutorial.first_pvp.outro.leader.1.text"},
    {"fly_to_pirates_intro", kRight, "pirate", "tutorial.fly_to_pirates.intro.pirate.1.text"},
    {"fly_to_pirates_intro", kLeft, "faction", "tutorial.fly_to_pirates.intro.leader.1.text"},
    {"fly_to_pirates_intro", kRight, "pirate", "tutorial.fly_to_pirates.intro.pirate.2.text"},
    {"first_weapon_intro", kLeft, "girl", "tutorial.first_weapon.intro.girl.1.text"},
    {"first_weapon_intro", kRight, "faction", "tutorial.first_weapon.intro.leader.1.text"},
    {"first_weapon_intro", kLeft, "girl", "tutorial.first_weapon.intro.girl.2.text"},
    {"first_nuke_intro", kLeft, "girl", "tutorial.first_nuke.intro.girl.1.text"},
    {"first_nuke_intro", kRight, "faction", "tutorial.first_nuke.intro.leader.1.text"},
    {"first_nuke_intro", kLeft, "girl", "tutorial.first_nuke.intro.girl.2.text"},
    {"first_dp_reward_intro", kLeft, "faction", "tutorial.first_dp_reward.intro.leader.1.text"},
    {"first_dp_reward_intro", kRight, "faction_enemy", "tutorial.first_dp_reward.intro.enemy.1.text"},
    {"first_dp_reward_intro", kLeft, "faction", "tutorial.first_dp_reward.intro.leader.2.text"},
    {"build_new_ship_intro", kLeft, "girl", "tutorial.build_new_ship.intro.girl.1.text"},
    {"build_new_ship_intro", kRight, "faction", "tutorial.build_new_ship.intro.leader.1.text"},
    {"build_new_ship_intro", kLeft, "girl", "tutorial.build_new_ship.intro.girl.2.text"},
    {"second_dp_reward_intro", kLeft, "faction", "tutorial.second_dp_reward.intro.leader.1.text"},
    {"second_dp_reward_intro", kRight, "faction_enemy", "tutorial.second_dp_reward.intro.enemy.1.text"},
    {"second_dp_reward_intro", kLeft, "faction", "tutorial.second_dp_reward.intro.leader.2.text"},
    {"tutorial_hivespawn_info_intro", kLeft, "faction", "tutorial.hivespawn.dialog.intro.part1.text"},
    {"tutorial_hivespawn_info_intro", kLeft, "faction", "tutorial.hivespawn.dialog.intro.part2.text"},
    {"tutorial_hivespawn_info_intro", kLeft, "faction", "tutorial.hivespawn.dialog.intro.part3.text"},
    {"tutorial_hivespawn_info_intro", kLeft, "faction", "tutorial.hivespawn.dialog.intro.part4.text"},
};

constexpr Rgb kRedRole = 0xFF4B2E, kGreenRole = 0x34E5B8;
constexpr TalkCharacter kLeaders[] = {
    {"char_r", "station_r", "tower_r", "ship_r", "nametag_r", "redleader", kRedRole},
    {"char_g", "station_g", "tower_g", "ship_g", "nametag_g", "greenleader", kGreenRole}};
constexpr TalkCharacter kGuides[] = {
    {"girl_r", "girl_station_r", "girl_tower_r", "girl_ship_r", "nametagd_r", "redgirl", kRedRole},
    {"girl_g", "girl_station_g", "girl_tower_g", "girl_ship_g", "nametagd_g", "greengirl", kGreenRole}};
constexpr TalkCharacter kPirate{"char_p",    "station_p", "tower_l_p", "ship_p",
                                "nametag_p", "pirate",    0xA0C9FC};

}  // namespace

std::vector<TalkLine> linesOfTalk(std::string_view id) {
  std::vector<TalkLine> lines;
  for (const auto& row : kTalkLines)
    if (row.talk == id)
      lines.push_back({row.position, row.speaker, row.text, id != "tutorial_hivespawn_info_intro"});
  return lines;
}

const TalkCharacter& characterOf(std::string_view speaker) {
  const int faction = Global::basePlayer->getFactionId();
  if (speaker == "pirate") return kPirate;
  if (speaker == "girl") return kGuides[faction != 1];
  if (speaker == "faction_enemy") return kLeaders[faction != 2];
  return kLeaders[speaker == "faction" ? faction != 1 : speaker != "faction_1"];
}

void fillNameTag(ClipSprite& tag, const TalkCharacter& character) {
  tag.text("charname")->setText(Global::_ln(fmt::format("{}_name.text", character.keys)));
  tag.text("title")->setText(Global::_ln(fmt::format("{}_role.text", character.keys)));
  tag.text("title")->setColor(character.roleColour);
}

}  // namespace quennary
