#include "game/space/travel/gate_lock.h"

#include "controls/theme.h"
#include "game/assets/textures/texture_library.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/world/sector_controller.h"

namespace quennary {
namespace {

constexpr int kAttack = 1, kRaid = 2;
constexpr Rgb kHolds = 0x00FF00, kBroken = 0xFF0000;
constexpr float kBoxY = -150, kDecoderY = -232, kLineHeight = 30;

/// The first row that fits counts.
constexpr struct LockState {
  int decoder;
  bool waiting;
  std::string_view box, label, art;
} kLockStates[] = {
    {kRaid, true, "gate_lock.hacked", "gate_lock.raid_in", "jumpgate_lock_decoder1"},
    {kAttack, true, "gate_lock.hacked", "gate_lock.attack_in", "jumpgate_lock_decoder2"},
    {kAttack, false, "gate_lock.unlocked", "gate_lock.attack", "jumpgate_lock_decoder2"},
    {kRaid, false, "gate_lock.unlocked", "gate_lock.raid", "jumpgate_lock_decoder1"},
};

const LockState* lockStateOf(const Sector& sector) {
  for (const LockState& state : kLockStates)
    if (state.waiting ? sector.isWaitingForUnlock(state.decoder) : sector.isUnlocked(state.decoder))
      return &state;
  return nullptr;
}

void writeCentred(TextField& field, const std::string& text) {
  field.setText(text);
  field.centrePivot();
}

}  // namespace

void GateLock::showSign(Sign& sign, std::string_view art, float y, bool counts) {
  if (std::exchange(sign.art, art) == art) return;
  sign.loading.reset();
  if (sign.root) sign.root->removeFromParent();
  if (art.empty()) return;
  sign.root = layer_.add(make<Container>());
  sign.root->y = y;
  sign.label = sign.root->add(theme::label("", theme::text(24, kHolds, Align::centre)));
  if (counts) {
    sign.counter = sign.root->add(theme::label("", theme::text(24, kWhite, Align::centre)));
    sign.label->y = -kLineHeight / 2;
    sign.counter->y = kLineHeight / 2;
  }
  Global::textures->createAtlas(sign.loading, art, [&sign](const FramesPtr& frames) {
    const auto image = make<Image>(frames->front());
    image->centrePivot();
    sign.root->insert(image, 0);
  });
}

void GateLock::update() {
  const Sector& sector = *Global::getSector()->getCurrent();
  const bool locked = sector.isBattleStarSector() && sector.isLocked();
  const LockState* const state = locked ? lockStateOf(sector) : nullptr;
  showSign(box_, locked ? "jumpgate_lock_box" : "", kBoxY, false);
  showSign(decoder_, state ? state->art : "", kDecoderY, true);
  if (!locked) return;  // it is gone with the alliance's battlestar
  box_.label->setColor(state ? kBroken : kHolds);
  writeCentred(*box_.label, Global::_ln(state ? state->box : "gate_lock.locked"));
  if (!state) return;
  const int64_t end = state->waiting ? sector.getStartTime() : sector.getCloseTime();
  writeCentred(*decoder_.label, Global::_ln(state->label));
  writeCentred(*decoder_.counter, Utils::timeToCountDown(double(end) - Global::server->getServerTime()));
}

}  // namespace quennary
