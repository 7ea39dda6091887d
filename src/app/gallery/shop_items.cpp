/*
 * Holds the shop's stock and the card that shows one piece of it. shopItems() turns the fixed
 * table of models into separate, changeable items for one kind, in four makes each. ShopCard
 * builds its children once and show() rewrites them for whichever item it is given, using amount()
 * for the price, rarityColor() for the pips and shopPicture() for the drawing.
 */
#include "app/gallery/shop_items.h"

#include <fmt/format.h>

#include "controls/theme.h"

namespace quennary {
namespace {

using Kind = ShopItem::Kind;

// Values follow the field order of ShopItem, from the name to the range; owned is left at 0. The
// names matter beyond their text: shopPicture() picks hulls, barrels and emblems by how a name
// begins, so a renamed model may fall back to another drawing.
const ShopItem kItems[] = {
    {"Warden", "Heavy escort", "Slow to turn and hard to stop. Convoys feel better with one in front.",
     Kind::ship, 2, 84000, false, 72, 81, 36, 55},
    {"Kestrel", "Interceptor", "All engine. Catches what others can only wave after.", Kind::ship, 1, 46000,
     false, 48, 30, 92, 40},
    {"Old Mule", "Freighter", "Carries 900 tons and never complains.", Kind::ship, 0, 21000, false, 12, 58,
     28, 60},
    {"Lantern", "Scout", "Sees far, is seen late.", Kind::ship, 1, 38000, false, 25, 28, 78, 95},
    {"Vesper", "Gunship", "Six mounts and a captain's chair with a view.", Kind::ship, 3, 1250, true, 90, 66,
     58, 62},
    {"Halcyon", "Flagship", "There are four of them. Three, since last week.", Kind::ship, 4, 4900, true, 97,
     94, 44, 80},
    {"Needle", "Pulse laser", "Quick and exact, gentle on the battery.", Kind::weapon, 0, 3200, false, 34, 0,
     88, 52},
    {"Twin Rail", "Railgun", "Two barrels, one opinion.", Kind::weapon, 2, 18500, false, 78, 0, 40, 85},
    {"Hornet", "Rocket pod", "Twelve small rockets that find their own way.", Kind::weapon, 1, 9800, false,
     62, 0, 55, 66},
    {"Sunlance", "Beam", "Needs a moment to think. Then nobody argues.", Kind::weapon, 4, 2100, true, 99, 0,
     18, 74},
    {"Bulwark", "Shield core", "Adds a third to any shield.", Kind::device, 1, 14000, false, 0, 85, 0, 20},
    {"Patch Kit", "Repair drones", "Four drones and a roll of tape.", Kind::device, 0, 5200, false, 0, 45, 0,
     10},
    {"Long Ear", "Radar", "Hears pirates breathe.", Kind::device, 2, 22000, false, 0, 0, 0, 98},
    {"Ghost", "Cloak", "Thirty seconds of nobody home.", Kind::device, 3, 900, true, 0, 35, 60, 30},
    {"Starter Crate", "For new pilots", "A weapon, a drone, and a letter from home.", Kind::pack, 1, 250,
     true, 40, 40, 40, 40},
    {"War Chest", "For old ones", "Ammunition for a month, or one good evening.", Kind::pack, 3, 1800, true,
     88, 60, 50, 70},
};

}  // namespace

// The makes form the outer loop, so all plain models come first, then all of make II and so on.
// Warden III has make 2: rarity min(4, 2 + 2) = 4, price 84,000 x 3 = 252,000, power 72 x 1.24 =
// 89.28, and shield 100.44 cut to 100. The suffix goes at the end, which keeps the start of the
// name usable for finding the picture.
std::vector<std::shared_ptr<ShopItem>> shopItems(Kind kind) {
  std::vector<std::shared_ptr<ShopItem>> all;
  // Every model comes in better makes, too.
  const char* const makes[] = {"", " II", " III", " X"};
  for (int make = 0; make < 4; ++make)
    for (const ShopItem& item : kItems) {
      if (item.kind != kind) continue;
      auto made = std::make_shared<ShopItem>(item);
      made->name += makes[make];
      made->rarity = std::min(4, item.rarity + make);
      made->price = item.price * (make + 1);
      // A stat of 0 stays 0 in every make, so its row stays hidden in the shop.
      for (double* value : {&made->power, &made->shield, &made->speed, &made->range})
        *value = std::min(100.0, *value * (1 + 0.12 * make));
      all.push_back(std::move(made));
    }
  return all;
}

Rgb rarityColor(int rarity) {
  constexpr Rgb colors[] = {0xA9B7C6, 0x3A86FF, 0xE0A2FF, 0xFF8A2B, 0xFFEE9A};
  return colors[std::clamp(rarity, 0, 4)];
}

std::string amount(int number) {
  // Works from the right, so a comma put in does not shift the places still to come: 1234567
  // becomes 1234,567 and then 1,234,567. Three digits or fewer get none.
  std::string text = std::to_string(number);
  for (int i = int(text.size()) - 3; i > 0; i -= 3) text.insert(size_t(i), ",");
  return text;
}

ShopCard::ShopCard(Renderer& renderer) : ItemRow(column(4, {14, 12, 14, 12})), renderer_(renderer) {
  theme::dress(*this, theme::kFaction2);
  TextStyle style = theme::heading(20);
  style.shrink = true, style.wrap = false;
  name_ = add(theme::label("", style), {.widthPart = 1});
  line_ = add(theme::label("", theme::text(18, theme::kQuiet)));
  picture_ = add(make<LayoutGroup>(), {.widthPart = 1, .heightPart = 1});
  pips_ = add(make<Shape>());
  const auto foot = add(make<LayoutGroup>(row(6, {}, Vertical::middle)), {.widthPart = 1});
  // Both coins are made here, and show() makes one of them visible: the first for ordinary prices,
  // the second for premium ones.
  coins_[0] = icon(Icon::coin, 20, theme::kQuiet);
  coins_[1] = icon(Icon::coin, 20, theme::kGold);
  for (const auto& coin : coins_) foot->add(coin);
  TextStyle price = theme::text(20);
  price.bold = true;
  price_ = foot->add(theme::label("", price), {.widthPart = 1});
  owned_ = foot->add(theme::label("", theme::text(18, theme::kSuccess)));
}

// Sets every part afresh, including the empty owned text, because the card may have shown another
// item before.
void ShopCard::show(const std::shared_ptr<ShopItem>& item) {
  name_->setText(item->name);
  line_->setText(item->line);
  price_->setText(amount(item->price));
  price_->setColor(item->premium ? theme::kGold : theme::kText);
  coins_[0]->visible = !item->premium;
  coins_[1]->visible = item->premium;
  owned_->setText(item->owned ? fmt::format("{} owned", item->owned) : "");
  pips_->clear().noOutline();
  // Rarity 0 lights one pip and rarity 4 all five; each is 11 wide with a gap of 4.
  for (int i = 0; i < 5; ++i)
    pips_->fill(i <= item->rarity ? rarityColor(item->rarity) : theme::kRaised)
        .rect({float(i) * 15, 0, 11, 5});
  picture_->Container::clear();
  picture_->add(shopPicture(renderer_, *item, {170, 130}), {.across = 0, .down = 0});
}

}  // namespace quennary
