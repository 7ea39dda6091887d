#include "game/offers/shop/shop_tiles.h"

#include <cmath>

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
};
constexpr RentTerm kSpecialTerm{"", 2, "weeks.text"};
constexpr RentTerm kVipTerms[] = {
    {"vip_pack_1", 7, "days.text"}, {"vip_pack_2", 1, "month.text"}, {"vip_pack_3", 6, "month.text"}};
constexpr int kFeatureLines = 5;
constexpr float kPressedTileScale = 0.98f;

const RentTerm& termOf(std::string_view pack) {
  for (const RentTerm& term : kVipTerms)
    if (term.pack == pack) return term;
  return kSpecialTerm;
}

/// Moves the rows down to make room for those that wrap. Where the tile is too short for that, each keeps to
/// one line and shrinks.
void wrapFeatures(const std::vector<std::shared_ptr<ClipSprite>>& rows, float step) {
  const auto linesOf = [step](const ClipSprite& row) {
    return std::max(1, int(std::lround(row.text("label")->textHeight() / step)));
  };
  int lines = 0;
  for (const auto& row : rows) lines += linesOf(*row);
  const bool fits = lines <= kFeatureLines;
  float lower = 0;
  for (const auto& row : rows) {
    if (!fits) row->text("label")->setHeight(step);
    row->y += lower;
    lower += step * float(linesOf(*row) - 1);
  }
}

}  // namespace

ShopTile::ShopTile(std::string_view art, std::string_view id) : UIElementGpu(art) {
  name = Name(id);
  ui->part("content")->touchable = false;
}

void ShopTile::draw(Renderer& renderer, const Look& parent) {
  const bool down = ui->button("btn")->downState()->visible;
  UIElementGpu::draw(renderer, shrunk(*this, down ? kPressedTileScale : 1, parent));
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

ShopSpecialVipItem::ShopSpecialVipItem(const std::string& pack, const PackInfo& price, Rgb titleColor)
    : ShopTile("UI_SHOP_RENTED_PACK", pack) {
  const RentTerm& term = termOf(pack);
  setText("content/header", packName(pack));
  ui->text("content/header")->setColor(titleColor);
  setText("content/header_desc", term.pack.empty() ? "" : Global::_ln("shop." + pack + ".desc"));
  setText("content/runtime", fmt::format("{} {}", term.count, Global::_ln(term.unit)));
  showPackPicture(*ui->clip("content/picture"), pack, 156);
  showPrice(*ui->clip("content/tag"), price);
  showFeatures(Global::_ln("shop." + pack + "_features.name"));

  const auto update = [this, id = Global::basePlayer->getItemTypeByName(pack).id] { showRent(id); };
  Global::dispatcher->addEventListener(scope_, RentEvent::UPDATE, update);
  Global::basePlayer->clock.every(scope_, 1s, update);
  update();
}

/// They are divided by semicolons. One that begins with "?" is a remark and gets no bullet.
void ShopSpecialVipItem::showFeatures(const std::string& features) {
  std::vector<std::shared_ptr<ClipSprite>> rows;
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
    rows.push_back(row);
  }
  wrapFeatures(rows, ui->part("content/bulletpoint2")->y - ui->part("content/bulletpoint1")->y);
}

void ShopSpecialVipItem::showRent(int itemTypeId) {
  const RentController& rents = Global::basePlayer->part<RentController>();
  const bool active = rents.isActive(itemTypeId), expired = !active && rents.hadPackage(itemTypeId);
  setVisible("content/active", active);
  setVisible("content/runtime", !active);
  setVisible("content/expired", expired);
  setVisible("content/header_desc", !expired);
  if (active) setText("content/active/time", Utils::timeToCountDown(rents.getRemainingTime(itemTypeId)));
}

}  // namespace quennary
