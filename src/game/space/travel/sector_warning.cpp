#include "game/space/travel/sector_warning.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/space/ships/player.h"
#include "game/space/travel/arrows.h"
#include "game/space/travel/menus/world_menu.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kFieldMargin = 2, kWarningFade = 2;
constexpr float kAboveShip = 80;

bool isInField(Vector2D place) {
  return place.x >= kFieldMargin && place.x <= Sector::SECTOR_WIDTH - kFieldMargin &&
         place.y >= kFieldMargin && place.y <= Sector::SECTOR_HEIGHT - kFieldMargin;
}

}  // namespace

UISectorWarning::UISectorWarning(Player& ship) : ship_(ship), ui_(makeArt()) {
  ui_->touchable = false;
  ui_->alpha = 0;
  Global::world->stepped.connect(ship.lifetime(), [this](bool) { follow(); });
}

std::shared_ptr<ClipSprite> UISectorWarning::makeArt() {
  auto art = Global::models->getClip("OUTOFSECTOR_WARNING");
  art->text("title")->setText(Global::_ln("sectorwarning.title"));
  art->text("label")->setText(Global::_ln("sectorwarning.text"));
  const DisplayObjectPtr icon = art->part("icon");
  icon->moveTo(icon->x + icon->width() / 2, icon->y + icon->height() / 2);
  icon->centrePivot();
  return art;
}

UISectorWarning::~UISectorWarning() { ui_->removeFromParent(); }

void UISectorWarning::follow() {
  if (isInField(ship_.position))
    hide();
  else
    show();
  if (!ui_->parent()) return;
  ui_->moveTo(float(ship_.position.x), float(ship_.position.y) - kAboveShip);
  WorldMenu::scaleLikeHud(*ui_);
}

void UISectorWarning::show() {
  if (std::exchange(showed_, true)) return;
  Global::world->scene.addGameSprite(ui_, "gameui");
  motion_.reset();
  FrameClock& motion = ship_.engine().motion;
  motion.tween(motion_, ui_, kWarningFade).to("alpha", 1);
  motion.tween(motion_, ui_->part("icon"))
      .from("scale", 1)
      .from("alpha", 1)
      .to("scale", 0.7)
      .to("alpha", 0.6)
      .ease(Ease::linear)
      .yoyo();
  ship_.part<ArrowsGpuManager>().addVector({Sector::SECTOR_WIDTH / 2, Sector::SECTOR_HEIGHT / 2});
}

void UISectorWarning::hide() {
  if (!std::exchange(showed_, false)) return;
  motion_.reset();
  ship_.engine().motion.tween(motion_, ui_, kWarningFade).to("alpha", 0).then([this] {
    ui_->removeFromParent();
  });
  ship_.part<ArrowsGpuManager>().removeVector();
}

}  // namespace quennary
