#include "game/space/travel/jumpgate.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/space/travel/gate_lock.h"
#include "game/space/travel/menus/jumpgate_menu.h"

namespace quennary {
namespace {

constexpr Duration kGateNearing = 250ms;
constexpr double kIdleFrameRate = 20;

}  // namespace

std::shared_ptr<FrameClip> Jumpgate::makeIdleClip(const FrameClip::Frames& frames) {
  const auto clip = make<FrameClip>(frames, kIdleFrameRate);
  clip->centrePivot();
  clip->setScale(2);
  return clip;
}

Jumpgate::Jumpgate(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::jumpgate),
      model{data_},
      isPvPJumpgate(data_.has("fromSectorName") && data_.has("fromSectorId")),
      menu_(std::make_shared<UIJumpGateMenu>(*this)),
      lock_(std::make_unique<GateLock>(display().getLayer(EntityDisplayGpu::TOP_LAYER))) {
  display().setDisplay(std::string(kArt));
  display().setUI(menu_);
  setMarker("jumpgate", "big_jumpgate");
  Global::textures->createAtlas(scope_, kIdleArt, [this](const FramesPtr& frames) {
    const auto light = makeIdleClip(*frames);
    display().getLayer(EntityDisplayGpu::TOP_LAYER).insert(light, 0);
    engine_.motion.add(light);
  });
  enableMenu();
}

Jumpgate::~Jumpgate() { display().clearUI(); }

void Jumpgate::hideMenu() {
  nearing_.reset();
  menu_->hide();
}

void Jumpgate::enableMenu() {
  nearing_.reset();
  engine_.clock.every(nearing_, kGateNearing, [this] { checkJumpgateNearing(); });
}

void Jumpgate::update(bool slow) {
  Entity::update(slow);
  menu_->keepOnScreen();
}

void Jumpgate::checkJumpgateNearing() {
  lock_->update();
  if (menu_->isShipNear())
    menu_->show();
  else if (!menu_->isLocked())
    menu_->hide();
}

}  // namespace quennary
