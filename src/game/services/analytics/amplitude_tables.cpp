#include <fmt/format.h>

#include <algorithm>
#include <span>

#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/analytics_events.h"

namespace quennary {
namespace {

// The service knows sectors and parts by their place in these lists, so new ones go to the end.
constexpr std::string_view kSectorsA[] = {
    "Narobi", "Sicons", "Dione",  "Century", "Ceres", "Nosmo", "Omega", "Hayok", "Forest", "Sano",
    "Nobo",   "Mondi",  "Amesch", "Zanilos", "Marak", "Verox", "Gosh",  "Petau", "Ronda"};
constexpr std::string_view kSectorsB[] = {
    "Mandis", "Quanta", "Techma", "Skoll",   "Titan",   "Uriel",  "Miranda", "Lotron", "Orbita", "Hudea",
    "Vario",  "Turek",  "Ronin",  "Pandora", "Calisto", "Oberon", "Caldera", "Pomo",   "Byon"};
constexpr std::string_view kAreas[] = {"Hona",  "Rhea",  "Zork",     "Veno",   "Rujo", "Zuma",  "Aegir",
                                       "Pulsa", "Olymp", "Darkwood", "Sacred", "Dawn", "Glade", "Worgen"};
constexpr std::string_view kParts[] = {"part_shovel",
                                       "part_lore",
                                       "part_container",
                                       "part_overloader",
                                       "part_tube",
                                       "part_coolinggel",
                                       "part_aliencell",
                                       "part_aliencoolinggel",
                                       "part_alientube",
                                       "part_powersystem",
                                       "part_turbine",
                                       "part_rotor",
                                       "part_steelplate",
                                       "part_schanier",
                                       "part_door",
                                       "part_rack",
                                       "part_security_lock",
                                       "part_bolt",
                                       "part_resistor",
                                       "part_laserlens",
                                       "part_drill",
                                       "part_warhead",
                                       "part_targetsystem",
                                       "part_igniter",
                                       "part_alienwarhead",
                                       "part_alienigniter",
                                       "part_alientargetsystem",
                                       "part_wrench",
                                       "part_hammer",
                                       "part_toolbox",
                                       "part_gear",
                                       "part_ballbearing",
                                       "part_controller",
                                       "part_alienchip",
                                       "part_alienballbearing",
                                       "part_aliengear",
                                       "part_enginepart",
                                       "part_armor_plate",
                                       "part_jet",
                                       "part_cpu",
                                       "part_coil",
                                       "part_barrel"};

constexpr std::pair<int, const char*> kTutorialSteps[] = {
    {1, "faction_selected"},      {2, "ship_moved"},
    {3, "pirates_killed"},        {4, "nuke_used"},
    {5, "name_entered"},          {6, "facebook_connected"},
    {7, "account_created"},       {8, "server_selected"},
    {9, "mission_accepted_01"},   {10, "mining_laser"},
    {11, "asteroid_mined"},       {12, "material_transfered"},
    {13, "health_pack"},          {14, "mission_accepted_02"},
    {16, "reward_collected_01"},  {17, "mission_accepted_03"},
    {18, "reward_collected_02"},  {19, "instructions_clicked"},
    {20, "weapon_fire_clicked"},  {22, "enemy_wave_killed_01"},
    {23, "nuke_message_clicked"}, {25, "pirate_king_message_triggered"},
    {26, "map_introdcution"},     {27, "home_station_clicked"}};

struct PackFamily {
  std::string_view prefix, property;
  int count;
};
constexpr PackFamily kPackFamilies[] = {{"credits_pack_", "soft_currency_purchased_", 6},
                                        {"solar_pack_", "hard_currency_purchased_", 6},
                                        {"vip_pack_", "vip_package_purchased_", 3},
                                        {"special_pack_", "package_purchased_", 3}};

/// Counted from 1; 0 when it isn't there.
int numberOf(std::span<const std::string_view> names, std::string_view name) {
  const auto found = std::ranges::find(names, name);
  return found == names.end() ? 0 : int(found - names.begin()) + 1;
}

}  // namespace

std::string AmplitudeTracker::sectorProperty(std::string_view displayName) {
  const std::pair<std::span<const std::string_view>, const char*> lists[] = {
      {kSectorsA, KEY_USER_FACTION_A_SECTOR_VISITED},
      {kSectorsB, KEY_USER_FACTION_B_SECTOR_VISITED},
      {kAreas, KEY_USER_AREA_SECTOR_VISITED}};
  for (const auto& [names, property] : lists)
    if (const int number = numberOf(names, displayName)) return fmt::format("{}{:02}", property, number);
  return {};
}

std::string AmplitudeTracker::partProperty(std::string_view itemTypeName) {
  return fmt::format("item_part_received_{:02}", numberOf(kParts, itemTypeName));
}

std::string AmplitudeTracker::packProperty(std::string_view pack) {
  for (const PackFamily& family : kPackFamilies)
    for (int number = 1; number <= family.count; ++number)
      if (pack.starts_with(fmt::format("{}{}", family.prefix, number)))
        return fmt::format("{}{:02}", family.property, number);
  return {};
}

void AmplitudeTracker::sendTutorialStep(int step) {
  const std::string property = fmt::format("step_completed_{:02}", step);
  for (const auto& [number, type] : kTutorialSteps) {
    if (number != step) continue;
    send(type, property);
    TutorialStepCompletedAnalyticsEvent::instance().track(
        Value::object({{"isTutorial", true}, {"missionTaskName", property}}));
  }
}

}  // namespace quennary
