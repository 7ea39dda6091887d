#include "game/hud/ui_controller.h"

#include "controls/layout_group.h"
#include "controls/theme.h"
#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/events/events.h"
#include "game/formats/utils.h"
#include "game/global.h"
#include "game/layout/resizer.h"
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

/// All of it can be pressed, not only what stands on it.
class Plate final : public LayoutGroup {
 public:
  using LayoutGroup::LayoutGroup;
  DisplayObject* hit(Point local) override { return visible && covers(local) ? this : nullptr; }
  bool covers(Point local) const override { return localBounds().contains(local); }
};

}  // namespace

UIController::UIController(Engine& engine) : engine_(engine) {
  const auto plate = make<Plate>(row(14, {18, 12, 22, 12}, Vertical::middle));
  plate->setBackground(theme::panel());
  plate->name = "playerstatus";
  plate->visible = false;
  plate_ = plate;
  mark_ = plate->add(make<Shape>());
  name_ = plate->add(theme::label({}, theme::heading(22)));
  level_ = plate->add(theme::label({}, theme::text(20, theme::kQuiet)));
  credits_ = plate->add(theme::label({}, theme::text(20, theme::kText)));
  plate->add(icon(Icon::coin, 18, theme::kGold));
  solar_ = plate->add(theme::label({}, theme::text(20, theme::kGold)));
  name_->name = "name";
  for (const auto& field : {name_, level_, credits_, solar_}) {
    TextStyle style = field->style();
    style.wrap = false;
    field->setStyle(style);
  }
  plate->setHandCursor(true);
  plate->onTouch(scope_, [](TouchEvent& event) {
    if (event.tapped()) Global::game->account->displayAccountMenu();
  });
  engine.stage->scene()->add(plate_);
  Global::resizer->registerElement(plate_, Resizer::ALIGN_TOP_CENTER, {0, 16});

  for (const auto notice : {PlayerUpdateEvent::BASIC_UPDATE, PlayerUpdateEvent::CREDITS_UPDATE,
                            PlayerUpdateEvent::SOLAR_UPDATE, PlayerUpdateEvent::EXP_UPDATE})
    Global::dispatcher->addEventListener(scope_, notice, [this] { update(); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::REINIT, [this] { update(); });
}

void UIController::update() {
  const auto player = Global::dispatcher->request<PlayerUpdateEvent>();
  drawMark(*mark_, player.faction);
  name_->setText(player.name);
  level_->setText(Global::_ln("level.text") + " " + std::to_string(player.xpLevel));
  credits_->setText(Utils::numberFormat(double(player.credits)));
  solar_->setText(Utils::numberFormat(double(player.solar)));
}

void UIController::showSpaceUI() { plate_->visible = true; }
void UIController::hideSpaceUI() { plate_->visible = false; }

void UIController::display() {
  motion_.reset();
  engine_.motion.tween(motion_, plate_, 0.5).from("alpha", 0);
}

}  // namespace quennary
