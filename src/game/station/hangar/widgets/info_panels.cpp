#include "game/station/hangar/widgets/info_panels.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr double kLevelStep = PowerLine::fullWidth / 7.5, kShortestLine = 15;
constexpr float kTileLabelHeight = 44;

DisplayObjectPtr barPart(Rgb tint) {
  const auto part = stretchableImage("ship_overflow_progress_part", 3);
  part->tint = tint;
  return part;
}

}  // namespace

PowerLine::PowerLine(float width) : bar_(add(make<ProgressBar>())) {
  bar_->setBackground(stretchableImage("station_info_background_progress", 6));
  bar_->setPlannedFill(barPart(theme::kSuccess));
  bar_->setFill(barPart(theme::kAccent));
  bar_->setInset(2);
  bar_->setSize(width, 16);
  bar_->setRange(0, kSeenWidth);
}

void PowerLine::setValue(double value, double maximum) {
  setCurrentLine((value + 1) * kLevelStep);
  setMaxLine(maximum * kLevelStep);
}

void PowerLine::setCurrentLine(double length) { bar_->setValue(std::min(length, kSeenWidth)); }

void PowerLine::setMaxLine(double length) { bar_->setPlanned(std::min(length, kSeenWidth)); }

void WeaponPowerLine::setValue(double value, double maximum) {
  maxValue_ = maximum;
  setCurrentLine(std::max(lengthOf(value), kShortestLine));
}

UpgradeShipProgressBarFieldUI::UpgradeShipProgressBarFieldUI(float width) {
  constexpr float kValueWidth = 90;
  setSize(width, 44);
  label_ = add(fittedLabel("", width - kValueWidth, theme::text(20, theme::kQuiet)), {.left = 0, .top = 0});
  value_ = add(fittedLabel("", kValueWidth, theme::heading(20, theme::kText, Align::right)),
               {.top = 0, .right = 0});
  line_ = add(make<WeaponPowerLine>(width), {.left = 0, .bottom = 0});
}

void UpgradeShipProgressBarFieldUI::setLabel(std::string_view text) { label_->setText(text); }

void UpgradeShipProgressBarFieldUI::setValueLabel(double value) {
  value_->setText(Utils::numberFormat(value));
}

void UpgradeShipProgressBarFieldUI::show(double value, double maximum, double atHighestLevel) {
  setValueLabel(value);
  setValue(value, maximum);
  setMaxValue(atHighestLevel);
}

UpgradeWeaponValueFieldUI::UpgradeWeaponValueFieldUI(float width, float boxWidth) {
  setSize(width, 36);
  label_ = add(fittedLabel("", width - boxWidth - 8, theme::text(20, theme::kQuiet)), {.left = 0, .down = 0});
  const auto box = add(make<LayoutGroup>(), {.top = 0, .right = 0});
  box->setBackground(stretchableImage("weapon_value"));
  box->setSize(boxWidth, 36);
  value_ = box->add(fittedLabel("", boxWidth - 10, theme::text(20, theme::kText, Align::centre)),
                    {.across = 0, .down = 1});
}

void UpgradeWeaponValueFieldUI::setLabel(std::string_view text) { label_->setText(text); }

void UpgradeWeaponValueFieldUI::setValue(std::string_view text) { value_->setText(text); }

UpgradeShipWearponItemUI::UpgradeShipWearponItemUI(Point size) {
  setSize(size.x, size.y);
  const auto button = add(make<Button>(), {.left = 0, .top = 0, .right = 0, .bottom = 0});
  const auto lit = stretchableImage("ship_overflow_wearpoonItemBg");
  lit->brightness = 1.5f;
  button->setSkin(Press::up, stretchableImage("ship_overflow_wearpoonItemBg"));
  button->setSkin(Press::hover, lit);
  button->onTriggered(scope_, [this] { triggered(itemTypeId_); });

  icon_ = add(make<ItemPicture>(ItemPicture::SMALL), {.top = 4, .across = 0});
  icon_->setSize(size.x - 12, size.y - kTileLabelHeight - 4);
  TextStyle style = theme::text(18, theme::kText, Align::centre);
  style.vertical = Vertical::middle;
  style.leading = -2;
  style.shrink = true;
  label_ = add(theme::label("", style), {.bottom = 2, .across = 0});
  label_->setSize(size.x - 8, kTileLabelHeight);
}

void UpgradeShipWearponItemUI::setItem(int itemTypeId) {
  const int before = std::exchange(itemTypeId_, itemTypeId);
  if (before == itemTypeId) return;
  label_->setText(Global::_ln(Global::basePlayer->getItemType(itemTypeId).name + ".name"));
  if (before == 0) return icon_->setItem(itemTypeId);
  fading_.reset();
  FrameClock& motion = Global::engine->motion;
  motion.tween(fading_, icon_, 0.2).to("alpha", 0);
  motion.after(fading_, 0.3, [this, &motion] {
    icon_->setItem(itemTypeId_);
    motion.tween(fading_, icon_, 0.3).to("alpha", 1);
  });
}

}  // namespace quennary
