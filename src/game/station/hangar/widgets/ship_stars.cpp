/*
 * Draws the stars of an upgrade status, either as a bare row or on a strip. In ShipStars, setData
 * binds an item type, player and model, update computes a fresh status from them, and
 * setUpgradeStatus replaces the row. For a ship the model's events lead back to update, so each
 * redraw drops the old listeners before adding new ones.
 */
#include "game/station/hangar/widgets/ship_stars.h"

#include <numbers>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr double kSpinSeconds = 3;
constexpr float kStripEdge = 6;

/// In a box of its own, so that a turning star doesn't move its neighbours.
DisplayObjectPtr makeStar(UpgradeStatus::Star grade, bool big) {
  const auto box = make<Control>();
  const auto star = box->add(stationImage(UpgradeStatus::getStarTexture(grade, big)));
  box->setSize(star->width(), star->height());
  // Rotation turns about the pivot, so it goes to the centre; moving the star by the same amount
  // keeps it exactly inside its box.
  star->centrePivot();
  star->moveTo(star->pivotX, star->pivotY);
  if (grade == UpgradeStatus::STAR_BLUE)
    Global::engine->motion.tween(box->companion<Scope>(), star, kSpinSeconds)
        .to(&DisplayObject::rotation, 2 * std::numbers::pi)
        .ease(Ease::linear)
        .repeat(0);
  return box;
}

}  // namespace

std::shared_ptr<HorizontalContainer> starRow(const UpgradeStatus& status, bool big, float gap) {
  const auto stars = make<HorizontalContainer>(gap);
  stars->touchable = false;
  for (const UpgradeStatus::Star grade : status.row()) stars->add(makeStar(grade, big));
  return stars;
}

ShipStars::ShipStars(bool isShip) : isShip_(isShip) {
  name = "stars";
  touchable = false;
  const auto strip = stationImage(isShip ? "hangar_upgrade_star_line" : "station_fitting_stars_back");
  setSize(strip->width(), strip->height());
  setBackground(strip);
}

// Only the addresses of player and model are kept, so both must outlive the binding.
void ShipStars::setData(int itemTypeId, const BasePlayer& player, StationData& model) {
  itemTypeId_ = itemTypeId;
  player_ = &player;
  model_ = &model;
  update();
}

void ShipStars::update() {
  if (model_) setUpgradeStatus(UpgradeStatus(itemTypeId_, *player_, *model_));
}

void ShipStars::setUpgradeStatus(const UpgradeStatus& status) {
  clear();
  // Takes over the type of the status passed in, so that a later update() redraws this item and
  // not the one bound before.
  itemTypeId_ = status.itemTypeId;
  stars_ = add(starRow(status, true, 6), {.across = 0, .down = 0});
  // Shrinks a row that is too wide but never enlarges one: a strip of 330 leaves 318 between its
  // edges, so a row of 400 is scaled to 0.795.
  stars_->setScale(std::min(1.f, (knownWidth() - 2 * kStripEdge) / stars_->width()));
  // The row is new, so a choice made earlier with toggleStars has to be applied again.
  stars_->visible = shown_;
  if (!isShip_ || !model_) return;
  model_->addEventListener(following_, StationDataEvents::SHIP_LEVELING_STATUS_UPDATE, [this] { update(); });
  // The end of a class's upgrade brings the new levels without that notice.
  model_->addEventListener(following_, StationDataEvents::ON_UPGRADE_FINISHED, [this] { update(); });
}

// The item type and the model stay bound, so update() can bring the stars back.
void ShipStars::clear() {
  following_.reset();
  replacePart(stars_, nullptr);
}

void ShipStars::toggleStars(bool shown) {
  shown_ = shown;
  if (stars_) stars_->visible = shown;
}

}  // namespace quennary
