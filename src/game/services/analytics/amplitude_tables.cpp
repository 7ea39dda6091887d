/*
 * Translates the game's names and numbers into the property names and event types of the event
 * API. Each lookup goes through a constant table, and the position or number found there becomes a
 * two-digit ending. The results are meant for AmplitudeTracker::send() and its sibling, which take
 * an empty property as none. sendTutorialStep() is the one function here that sends something
 * itself.
 */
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
// Both faction lists have 19 names. Inserting or sorting would shift the numbers of all names
// behind that place, and "Skoll" would no longer be 04.
constexpr std::string_view kSectorsB[] = {
    "Mandis", "Quanta", "Techma", "Skoll",   "Titan",   "Uriel",  "Miranda", "Lotron", "Orbita", "Hudea",
    "Vario",  "Turek",  "Ronin",  "Pandora", "Calisto", "Oberon", "Caldera", "Pomo",   "Byon"};
// 14 names, numbered on their own from 01; the property's beginning keeps them apart from the
// factions.
constexpr std::string_view kAreas[] = {"Hona",  "Rhea",  "Zork",     "Veno",   "Rujo", "Zuma",  "Aegir",
                                       "Pulsa", "Olymp", "Darkwood", "Sacred", "Dawn", "Glade", "Worgen"};
// 42 entries, from "part_shovel" as 01 to "part_barrel" as 42. They are compared in full, so
// "part_gear" (31) and "part_aliengear" (36) don't clash.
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

using Names = AmplitudeNames;
// Pairs a step's number with its event type. The numbers have gaps at 15, 21 and 24, which is why
// they are written out and not taken from the position. Each number may occur once only, as
// sendTutorialStep() sends for every row that matches.
constexpr std::pair<int, const char*> kTutorialSteps[] = {
    {1, Names::EVENT_TUTORIAL_FACTION_SELECTED},
    {2, Names::EVENT_TUTORIAL_SHIP_MOVED},
    {3, Names::EVENT_TUTORIAL_PIRATES_KILLED},
    {4, Names::EVENT_TUTORIAL_NUKE_USED},
    {5, Names::EVENT_TUTORIAL_NAME_ENTERED},
    {6, Names::EVENT_TUTORIAL_FACEBOOK_CONNECTED},
    {7, Names::EVENT_TUTORIAL_ACCOUNT_CREATED},
    {8, Names::EVENT_TUTORIAL_SERVER_SELECTED},
    {9, Names::EVENT_TUTORIAL_FIRST_MISSION_ACCEPTED},
    {10, Names::EVENT_TUTORIAL_MINING_LASER},
    {11, Names::EVENT_TUTORIAL_ASTEROID_MINED},
    {12, Names::EVENT_TUTORIAL_MATERIAL_TRANSFERED},
    {13, Names::EVENT_TUTORIAL_HEALTH_PACK},
    {14, Names::EVENT_TUTORIAL_SECOND_MISSION_ACCEPTED},
    {16, Names::EVENT_TUTORIAL_REWARD_COLLECTED_FIRST_MISSION},
    {17, Names::EVENT_TUTORIAL_THIRD_MISSION_ACCEPTED},
    {18, Names::EVENT_TUTORIAL_REWARD_COLLECTED_SECOND_MISSION},
    {19, Names::EVENT_TUTORIAL_INSTRUCTIONS_CLICKED},
    {20, Names::EVENT_TUTORIAL_WEAPON_FIRE_CLICKED},
    {22, Names::EVENT_TUTORIAL_ENEMY_WAVE_KILLED_01},
    {23, Names::EVENT_TUTORIAL_NUKE_MESSAGE_CLICKED},
    {25, Names::EVENT_TUTORIAL_PIRATE_KING_MESSAGE_TRIGGERED},
    {26, Names::EVENT_TUTORIAL_MAP_INTRODCUTION},
    {27, Names::EVENT_TUTORIAL_HOME_STATION_CLICKED}};

// One kind of pack: how its names begin, how its property begins, and the highest number it has.
// Numbers start at 1.
struct PackFamily {
  std::string_view prefix, property;
  int count;
};
// Each `count` has to stay below 10 for the comparison in packProperty(): a name with 10 also
// begins with the text for 1.
constexpr PackFamily kPackFamilies[] = {{"credits_pack_", "soft_currency_purchased_", 6},
                                        {"solar_pack_", "hard_currency_purchased_", 6},
                                        {"vip_pack_", "vip_package_purchased_", 3},
                                        {"special_pack_", "package_purchased_", 3}};

/// Counted from 1; 0 when it isn't there.
int numberOf(std::span<const std::string_view> names, std::string_view name) {
  const auto found = std::ranges::find(names, name);
  // The place from 0 plus one: the first name gives 1, which leaves 0 free to mean "not found".
  return found == names.end() ? 0 : int(found - names.begin()) + 1;
}

}  // namespace

// Searches the three lists in turn and stops at the first that has the name. "Skoll" is missing
// from the first and fourth in the second, so it gives "faction_B_sector_visited_04". Names must
// match exactly, including capitals.
std::string AmplitudeTracker::sectorProperty(std::string_view displayName) {
  const std::pair<std::span<const std::string_view>, const char*> lists[] = {
      {kSectorsA, KEY_USER_FACTION_A_SECTOR_VISITED},
      {kSectorsB, KEY_USER_FACTION_B_SECTOR_VISITED},
      {kAreas, KEY_USER_AREA_SECTOR_VISITED}};
  // numberOf() returns 0 for a name that is not in the list, which makes the condition false and
  // moves on to the next list.
  for (const auto& [names, property] : lists)
    if (const int number = numberOf(names, displayName)) return fmt::format("{}{:02}", property, number);
  // An unlisted sector gives an empty property, which send() leaves out of the record.
  return {};
}

std::string AmplitudeTracker::partProperty(std::string_view itemTypeName) {
  // Unlike a sector, an unlisted part still gets a property, "item_part_received_00", because the
  // 0 is formatted like any other number.
  return fmt::format("item_part_received_{:02}", numberOf(kParts, itemTypeName));
}

// Only the beginning of `pack` is compared, so anything after the digit is ignored:
// "vip_pack_2_sale" gives "vip_package_purchased_02". A number above the family's count, such as
// "vip_pack_4", finds nothing and gives an empty text.
std::string AmplitudeTracker::packProperty(std::string_view pack) {
  for (const PackFamily& family : kPackFamilies)
    for (int number = 1; number <= family.count; ++number)
      if (pack.starts_with(fmt::format("{}{}", family.prefix, number)))
        return fmt::format("{}{:02}", family.property, number);
  return {};
}

// Reports a step in two ways: as an event of the API with a user property, and as a
// TutorialStepCompletedAnalyticsEvent. Step 6 sends "facebook_connected" with "step_completed_06",
// and the second report carries the same property as its task name. A number without a row, such
// as 15, sends nothing at all.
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
