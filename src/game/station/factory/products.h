#pragma once

#include "base/clock.h"
#include "controls/layout_group.h"
#include "game/player/blueprints.h"
#include "game/windows/pay/price.h"
#include "rules/factory.h"

// What the factory's screens ask about a product, and the pieces with which they show it.
namespace quennary {

class BasicStationScreen;
class TutorialUIArrowGpu;

/// Between a screen's arrival and the tutorial's arrow.
constexpr Duration kTutorialPause = 1500ms;
/// Points down at the upper half of a button or card, from the side on which the screen has more room.
void pointTo(TutorialUIArrowGpu& arrow, std::string_view key, Container& screen,
             const DisplayObjectPtr& target);

MaterialState materialStateOf(const ProductionBlueprint& product, bool efficient = false);
/// The solar for the bought part of one material, or of all. None when the price list lacks one of them.
std::optional<Price> materialPrice(const InventoryItem& need, ProductionType type);
std::optional<Price> productionPrice(const ProductionBlueprint& product, ProductionType type);
/// "status_" and the like are followed by this.
std::string colorName(MaterialState state);
/// White, or the premium colour while a rented pack halves the factory's times.
Rgb factoryTimeColor();

/// The level that the player has yet to reach for an item; 0 when it is unlocked.
int missingLevel(int itemTypeId);
/// Runs once the player reaches that level; never for an item that is unlocked already.
void whenUnlocked(Scope& scope, int itemTypeId, std::function<void()> unlocked);
DisplayObjectPtr levelLockBadge(int level);
/// Puts the icons of a ship's, weapon's or repair kit's size and role into the left corners of a picture.
void addClassIcons(LayoutGroup& picture, const ItemType& type);

bool hasInfoPage(const ItemType& type);
void showInfoPage(BasicStationScreen& from, const ItemType& type);
/// Whether one more ship has a place beside those that are owned and being built. If not, an alert offers the
/// hangar's upgrade.
bool checkHangarRoom(Scope& scope, BasicStationScreen& screen);

}  // namespace quennary
