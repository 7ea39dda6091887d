#pragma once

#include <string>
#include <string_view>

#include "display/display_object.h"
#include "game/services/billing/billing_service.h"

// How the shop and the offers show a pack.
namespace quennary {

class ClipSprite;

inline constexpr Rgb kOfferRays = 0xDBA800;

/// The pack that a cheaper or charitable version stands for: "solar_pack_3" for "solar_pack_3_4".
std::string regularPack(std::string_view pack);
std::string packName(std::string_view pack);
/// Puts the pack's picture into a holder. Bundles are shown as a gift.
DisplayObjectPtr showPackPicture(Container& holder, std::string_view pack, float size);

/// The price in the pack's record, in the currency of the account or the coins of its portal.
PackInfo listPrice(const std::string& pack);
/// The price that the store names, or else the one in the record.
PackInfo storePrice(const std::string& pack);
/// Fills a part that has the text "price" and the coins of the portals.
void showPrice(const ClipSprite& tag, const PackInfo& price);

}  // namespace quennary
