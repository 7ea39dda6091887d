#include "game/social/alliances/station/pieces.h"

#include "base/utf8.h"
#include "display/image.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance.h"
#include "game/social/alliances/pilot_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

TextStyle onHexagon(float size, Rgb color) {
  TextStyle style = theme::heading(size, color, Align::centre);
  style.shadow = 0;
  style.capitals = true;
  return style;
}

}  // namespace

AllianceSubUI::AllianceSubUI() : LayoutGroup(column(8, {}, Align::centre)) { setSize(kAllianceWidth, 0); }

void AllianceSubUI::addTitles(std::string_view stem) {
  const auto line = add(make<LayoutGroup>(row(16, kGroundPadding, Vertical::middle)), {.widthPart = 1});
  line->setBackground(stationGround());
  line->add(theme::label(Global::_ln(fmt::format("alliance.{}.title", stem)), theme::heading(27)));
  TextStyle style = theme::text(20, theme::kQuiet, Align::right);
  line->add(fittedLabel(Global::_ln(fmt::format("alliance.{}_subtitle.text", stem)), 500, style),
            {.widthPart = 1});
  add(stretchableImage("station_alliance_header_line", 0), {.widthPart = 1});
}

void AllianceSubUI::placeList(const std::shared_ptr<ListView>& list, Name id) {
  list->name = id;
  list->setChoice(ListView::Choice::none);
  UIUtils::verticalScrollbar(*list);
  const auto place = add(make<LayoutGroup>(), {.widthPart = 1, .heightPart = 1});
  place->setSize(kAllianceWidth, 100);
  place->add(list, {.left = 0, .top = 0, .right = 0, .bottom = 0});
  emptyNote_ = place->add(fittedLabel("", 700, theme::heading(24, theme::kQuiet, Align::centre)),
                          {.across = 0, .down = -30});
}

void AllianceSubUI::showEmptyNote(std::string_view key) {
  emptyNote_->setText(key.empty() ? "" : Global::_ln(key));
}

AvatarImage::AvatarImage(float size) : size_(size) {
  setSize(size, size);
  touchable = false;
}

void AvatarImage::setData(const AllianceMember* member) {
  waiting_.reset();
  clear();
  const LayoutWish filling{.left = 1, .top = 1, .right = 1, .bottom = 1};
  const PictureSource source = member ? PictureSource::of(member->getData()) : PictureSource();
  const bool withheld = !source.socialId.empty() && !Global::basePlayer->isProfileImageAllowed();
  add(stationImage(withheld ? "station_alliance_avatar_no_fb" : "station_alliance_avatar_fb"), filling);
  source.find(waiting_, false, [this, filling](const std::string& address) {
    add(make<URLImageLoader>(address, Point{size_, size_}), filling);
  });
}

AllianceFigure::AllianceFigure(std::string_view captionKey, float width, Rgb color) : LayoutGroup(column(0)) {
  add(fittedLabel(Global::_ln(captionKey), width, theme::text(18, theme::kQuiet, Align::centre)));
  value_ = add(fittedLabel("", width, theme::heading(22, color, Align::centre)));
}

void AllianceFigure::setNumber(double value) { set(Utils::numberFormat(value)); }

LevelHexagon::LevelHexagon(Kind kind) {
  setSize(50, 50);
  setBackground(
      stationImage(kind == domination ? "station_alliance_dp_icon" : "station_alliance_level_back"));
  value_ = add(fittedLabel("", 40, onHexagon(20, theme::kGround)), {.across = 0, .down = 0});
}

AllianceEmblem::AllianceEmblem(float size) : size_(size) { setSize(size, size); }

void AllianceEmblem::set(std::string_view alliance) {
  constexpr Rgb kColors[] = {0x5CC8FF, 0xFF8A2B, 0xE0A2FF, 0x7CE38B, 0xFFC94D, 0xFF7A9A, 0x58F0E0};
  size_t sum = 0;
  for (const unsigned char byte : alliance) sum = sum * 31 + byte;
  clear();
  add(stationImage("station_alliance_emblem"), {.left = 0, .top = 0, .right = 0, .bottom = 0})->tint =
      kColors[sum % std::size(kColors)];
  add(fittedLabel(alliance.empty() ? "?" : alliance.substr(0, characterOffset(alliance, 1)), size_,
                  onHexagon(size_ * 0.46f, theme::kText)),
      {.across = 0, .down = size_ * 0.01f});
}

}  // namespace quennary
