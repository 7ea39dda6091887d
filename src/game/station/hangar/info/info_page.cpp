#include "game/station/hangar/info/info_page.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/station/frame/screen_ids.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/info_panels.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/station/hangar/widgets/ship_stars.h"

namespace quennary {
namespace {

constexpr float kCardWidth = 330, kSectionsLeft = 340, kTileGap = 6;
constexpr int kTileColumns = 4;

}  // namespace

InfoSection::InfoSection(std::string_view heading, Point size, LayoutPtr layout)
    : bodyWidth(size.x - 2 * kPadding), body(make<LayoutGroup>(std::move(layout))) {
  setSize(size.x, size.y);
  setBackground(stationGround());
  heading_ =
      add(fittedLabel(heading, bodyWidth, theme::heading(20, theme::kAccent)), {.left = kPadding, .top = 7});
  add(body, {.left = kPadding, .top = kHeadingHeight, .right = kPadding, .bottom = 8});
}

void InfoSection::setHeading(std::string_view text) { heading_->setText(text); }

void InfoSection::setLevelHeading(int level) {
  setHeading(fmt::format("{} ({} {})", Global::_ln("item_info.text"), Global::_ln("level.text"), level));
}

InfoTiles::InfoTiles(std::string_view heading, Point size, int rows)
    : InfoSection(heading, size, tiles(kTileColumns, {kTileGap, kTileGap})) {
  const Point tileSize{(bodyWidth + kTileGap) / kTileColumns - kTileGap,
                       (size.y - kHeadingHeight - 8 + kTileGap) / float(rows) - kTileGap};
  for (int number = 1; number <= rows * kTileColumns; ++number) {
    const auto tile = tiles_.emplace_back(body->add(make<UpgradeShipWearponItemUI>(tileSize)));
    tile->name = fmt::format("tile{}", number).c_str();
    tile->alpha = 0;
    tile->triggered.connect(scope_, [this](int itemTypeId) { triggered(itemTypeId); });
  }
  const auto arrow = [this](Name named, Icon icon, int direction, float right) {
    const auto button = add(theme::button(icon, theme::Role::plain, 32), {.top = 4, .right = right});
    button->name = named;
    button->setSize(72, 40);
    button->setTouchMargin(28);  // upwards, where nothing else is
    button->visible = false;
    button->onTriggered(scope_, [this, direction] { paged(direction); });
    return button;
  };
  earlier_ = arrow("earlier", Icon::left, -1, kPadding + 80);
  later_ = arrow("later", Icon::right, 1, kPadding);
}

void InfoTiles::show(const std::vector<int>& itemTypeIds, size_t first) {
  fading_.reset();
  for (size_t i = 0; i < tiles_.size(); ++i) {
    const bool filled = first + i < itemTypeIds.size();
    if (filled) tiles_[i]->setItem(itemTypeIds[first + i]);
    tiles_[i]->touchable = filled;
    Global::engine->motion.tween(fading_, tiles_[i], filled ? 0.2 : 0.3).to("alpha", filled ? 1 : 0);
  }
}

void InfoTiles::showArrows(bool earlier, bool later) {
  earlier_->visible = earlier;
  later_->visible = later;
}

InfoPage::InfoPage(float width, bool isShip, bool upgradable) : sectionWidth(width - kSectionsLeft) {
  name = "info";
  setSize(width, kHeight);
  const float starsLeft = upgradable ? kUpgradeButton.x + 4 : 0;
  stars = add(make<ShipStars>(isShip), {.left = starsLeft, .top = 0});
  stars->setSize(kCardWidth - starsLeft, kUpgradeButton.y);
  if (upgradable) {
    const auto upgrade = add(makeUpgradeButton(), {.left = 0, .top = 0});
    upgrade->onTriggered(scope_, [this] { upgradeTriggered(); });
  }
  card = add(make<ShipCard>(ShipCard::TYPE_OVERVIEW), {.left = 0, .top = 72});

  const auto about = add(make<LayoutGroup>(), {.left = 0, .bottom = 0});
  about->setBackground(stationGround());
  about->setSize(kCardWidth, 158);
  TextStyle reading = theme::text(20);
  reading.shrink = true;
  reading.align = Align::centre;
  reading.vertical = Vertical::middle;
  description_ = about->add(theme::label("", reading), {.across = 0, .down = 0});
  description_->setSize(kCardWidth - 24, 140);

  const auto plate = add(make<LayoutGroup>(column(0, {18, 5, 18, 0})), {.left = kSectionsLeft, .top = 0});
  plate->name = "title";
  plate->setBackground(stretchableImage("ship_card_header"));
  plate->setSize(sectionWidth, 68);
  title_ = plate->add(fittedLabel("", sectionWidth - 36, theme::heading(27)));
  kind_ = plate->add(fittedLabel("", sectionWidth - 36, theme::text(19, theme::kQuiet)));
  sections =
      add(make<LayoutGroup>(column(kSectionGap)), {.left = kSectionsLeft, .top = kHeight - kSectionsHeight});
}

void InfoPage::setItem(const ItemType& type, std::string_view kind) {
  title_->setText(Global::_ln(type.name + ".name"));
  kind_->setText(kind);
  description_->setText(optionalText(type.name + ".desc"));
  card->setImageSource(type.id);
}

std::string optionalText(const std::string& key) { return Global::_lnCheck(key) ? Global::_ln(key) : ""; }

DisplayObjectPtr highestLevelLegend() {
  const auto legend = make<LayoutGroup>(row(8, {}, Vertical::middle));
  legend->add(make<Quad>(14.f, 14.f, theme::kSuccess));
  legend->add(
      theme::label(Global::_ln("station.info_if_highest_level.text"), theme::text(18, theme::kQuiet)));
  return legend;
}

bool cameFromUpgrade(const StationData& model) {
  return std::ranges::any_of(model.screensHistory, [](Name screen) {
    return screen == ScreenId::WEAPON_UPGRADE || screen == ScreenId::ITEM_UPGRADE;
  });
}

}  // namespace quennary
