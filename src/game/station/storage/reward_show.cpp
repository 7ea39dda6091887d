#include "game/station/storage/reward_show.h"

#include <numbers>

#include "controls/theme.h"
#include "display/engine.h"
#include "display/image.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/shop/shop_item_ui.h"
#include "game/windows/toolkit/star_bursts.h"

namespace quennary {

LightRays::LightRays(float radius) {
  constexpr int kBeams = 7;
  constexpr float kHalfTurn = std::numbers::pi_v<float>;
  touchable = false;
  blend = Blend::add;
  // Two wheels that turn against each other make the light shimmer.
  for (const float direction : {1.f, -0.6f}) {
    const auto wheel = add(make<Container>());
    wheel->alpha = std::abs(direction) * 0.8f;
    for (int i = 0; i < kBeams; ++i) {
      const auto beam = wheel->add(stationImage("lock_blur"));
      const float length = 2 * radius * std::abs(direction) / beam->width();
      beam->centrePivot();
      beam->scaleX *= length;
      beam->scaleY *= length / 12;
      beam->rotation = kHalfTurn * float(i) / kBeams;
    }
    Global::engine->motion.tween(scope_, wheel, 16)
        .to("rotation", std::copysign(kHalfTurn, direction))
        .ease(Ease::linear)
        .repeat(0);
  }
}

RewardShow::RewardShow(int itemTypeId, int amount) {
  constexpr float kTextWidth = 380;
  name = "reward";
  touchable = false;
  FrameClock& motion = Global::engine->motion;
  motion.tween(scope_, add(make<LightRays>(330.f)), 0.5).from("scale", 0.2).from("alpha", 0);
  const auto flash = add(stationImage("lock_blur"));
  flash->centrePivot();
  motion.tween(scope_, flash, 0.8).from("scale", 5).to("scale", 1.6);

  const auto picture = add(make<ItemPicture>(ItemPicture::PEDESTAL, itemTypeId));
  picture->centrePivot();
  picture->y = -22;
  motion.tween(scope_, picture, 0.55).from("scale", 0.1).ease(Ease::backOut);

  const auto line = [&](const std::string& text, float size, Rgb color, float top) {
    const auto label = add(fittedLabel(text, kTextWidth, amountStyle(size, color, Align::centre)));
    label->moveTo(-kTextWidth / 2, top);
    motion.tween(scope_, label, 0.35).delay(0.3).from("alpha", 0).from("y", top + 20);
  };
  line("x" + Utils::numberFormat(amount), 46, theme::kGold, 96);
  line(Global::_ln(Global::basePlayer->getItemType(itemTypeId).name + ".name"), 28, theme::kText, 148);

  const auto stars = add(make<StarBurst2Gpu>());
  stars->explosion(0, 0, 50, 0, 9);
  stars->explosion(-130, -70, 20, 0, 5, 350);
  stars->explosion(130, -40, 20, 0, 5, 600);
  Global::sounds->play("SFX_JINGLE1", SoundManager::FULL_VOLUME);
}

}  // namespace quennary
