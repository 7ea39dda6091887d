#include "game/offers/shop/shop_tiles.h"

#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/offers/pack_display.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/services/surroundings.h"
#include "platform/device.h"

namespace quennary {
namespace {

struct RentTerm {
  std::string_view pack;
  int count;
  const char* unit;
  Rgb titleColor;
};
constexpr RentTerm kSpecialTerm{"", 2, "weeks.text", 0xFFFFFF};
constexpr RentTerm kVipTerms[] = {{"vip_pack_1", 7, "days.text", 0xC2C2BA},
                                  {"vip_pack_2", 1, "month.text", 0xA0869F},
                                  {"vip_pack_3", 6, "month.text", 0xF5BA6A}};
constexpr int kFeatureLines = 5;

const RentTerm& termOf(std::string_view pack) {
  for (const RentTerm& term : kVipTerms)
    if (term.pack == pack) return term;
  return kSpecialTerm;
}

}  // namespace

ShopTile::ShopTile(std::string_view art, std::string_view id) : UIElementGpu(art) {
  name = Name(id);
  ui->part("content")->touchable = false;
}

ShopCategory::ShopCategory(std::string_view id, const std::string& stem, std::string_view pictureOfPack)
    : ShopTile("UI_SHOP_CATEGORY", id) {
  setText("content/title", Global::_ln(stem + "_title.text"));
  setText("content/info", Global::_ln(stem + "_info.text"));
  showPackPicture(*ui->clip("content/picture"), pictureOfPack, 170);
}

ShopSolarCreditsItem::ShopSolarCreditsItem(const std::string& pack, const PackInfo& price)
    : ShopTile("UI_SHOP_MONEY_PACK", pack) {
  showPackPicture(*ui->clip("content/picture"), pack, 120);
  setText("content/amount", Global::_ln("shop." + pack + ".amount"));
  showPrice(*ui->clip("content/tag"), price);
  setVisible("content/stc_dispay", pack.ends_with("_charity"));
  const bool sale =
      pack.starts_with("solar") && !Device::current().touch && Surroundings::optionOn("solar_offer");
  setVisible("content/sale", sale);
  if (!sale) return;
  setText("content/sale/ofer_percent",
          Surroundings::optionText("solar_offer_percent") + Global::_ln("shop.sale_percent.text"));
}

ShopSpecialVipItem::ShopSpecialVipItem(const std::string& pack, const PackInfo& price)
    : ShopTile("UI_SHOP_RENTED_PACK", pack) {
  const RentTerm& term = termOf(pack);
  setText("content/header", packName(pack));
  ui->text("content/header")->setColor(term.titleColor);
  setText("content/header_desc", term.pack.empty() ? "" : Global::_ln("shop." + pack + ".desc"));
  setText("content/runtime", fmt::format("{} {}", term.count, Global::_ln(term.unit)));
  showPackPicture(*ui->clip("content/picture"), pack, 126);
  showPrice(*ui->clip("content/tag"), price);
  showFeatures(Global::_ln("shop." + pack + "_features.name"));

  const auto update = [this, id = Global::basePlayer->getItemTypeByName(pack).id] { showRent(id); };
  Global::dispatcher->addEventListener(scope_, RentEvent::UPDATE, update);
  Global::basePlayer->clock.every(scope_, 1s, update);
  update();
}

/// They are divided by semicolons. One that begins with "?" is a remark and gets no bullet.
void ShopSpecialVipItem::showFeatures(const std::string& features) {
  size_t from = 0;
  for (int line = 1; line <= kFeatureLines; ++line) {
    const auto row = ui->clip(fmt::format("content/bulletpoint{}", line));
    from = features.find_first_not_of("; ", from);
    row->visible = from != features.npos;
    if (!row->visible) continue;
    const bool remark = features[from] == '?';
    const size_t start = remark ? from + 1 : from;
    from = features.find(';', start);
    row->part("bullet")->visible = !remark;
    row->text("label")->setText(features.substr(start, from - start));
  }
}

void ShopSpecialVipItem::showRent(int itemTypeId) {
  const RentController& rents = Global::basePlayer->part<RentController>();
  const bool active = rents.isActive(itemTypeId);
  setVisible("content/active", active);
  setVisible("content/runtime", !active);
  setVisible("content/expired", !active && rents.hadPackage(itemTypeId));
  if (active) setText("content/active/time", Utils::timeToCountDown(rents.getRemainingTime(itemTypeId)));
}

}  // namespace quennary
