#include "game/hud/player_status.h"

#include "controls/theme.h"
#include "display/shape.h"
#include "game/account/account_authentication.h"
#include "game/events/events.h"
#include "game/formats/utils.h"
#include "game/global.h"
#include "game/shell/game.h"

namespace quennary {
namespace {

/// The sign of a side, so that its colour isn't needed: a fork or a ring.
void drawMark(Shape& shape, int faction) {
  shape.clear();
  if (faction == 1)
    shape.fill(theme::kFaction1).polygon({{2, 2}, {9, 2}, {13, 12}, {17, 2}, {24, 2}, {13, 25}});
  else
    shape.noFill().outline(5, theme::kFaction2).circle({13, 13}, 12);
}

}  // namespace

UIPlayerStatus::UIPlayerStatus() : LayoutGroup(row(14, {18, 12, 22, 12}, Vertical::middle)) {
  setBackground(theme::panel());
  name = "playerstatus";
  mark_ = add(make<Shape>());
  name_ = add(theme::label({}, theme::heading(22)));
  level_ = add(theme::label({}, theme::text(20, theme::kQuiet)));
  credits_ = add(theme::label({}, theme::text(20, theme::kText)));
  add(icon(Icon::coin, 18, theme::kGold));
  solar_ = add(theme::label({}, theme::text(20, theme::kGold)));
  name_->name = "name";
  for (const auto& field : {name_, level_, credits_, solar_}) {
    TextStyle style = field->style();
    style.wrap = false;
    field->setStyle(style);
  }
  setHandCursor(true);
  onTouch(scope_, [](TouchEvent& event) {
    if (event.tapped()) Global::game->account->displayAccountMenu();
  });

  for (const auto notice : {PlayerUpdateEvent::BASIC_UPDATE, PlayerUpdateEvent::CREDITS_UPDATE,
                            PlayerUpdateEvent::SOLAR_UPDATE, PlayerUpdateEvent::EXP_UPDATE})
    Global::dispatcher->addEventListener(scope_, notice, [this] { update(); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::REINIT, [this] { update(); });
  update();
}

void UIPlayerStatus::update() {
  const auto player = Global::dispatcher->request<PlayerUpdateEvent>();
  drawMark(*mark_, player.faction);
  name_->setText(player.name);
  level_->setText(Global::_ln("level.text") + " " + std::to_string(player.xpLevel));
  credits_->setText(Utils::numberFormat(double(player.credits)));
  solar_->setText(Utils::numberFormat(double(player.solar)));
}

}  // namespace quennary
