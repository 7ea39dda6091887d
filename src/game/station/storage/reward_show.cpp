#include "game/station/storage/reward_show.h"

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
#include "game/windows/toolkit/rotators.h"
#include "game/windows/toolkit/star_bursts.h"

namespace quennary {

RewardShow::RewardShow(int itemTypeId, int amount) {
  constexpr float kTextWidth = 380, kItemMiddle = -50;
  name = "reward";
  touchable = false;
  FrameClock& motion = Global::engine->motion;
  const auto sun = add(make<SunRotator>(theme::kGold));
  sun->y = kItemMiddle;
  motion.tween(scope_, sun, 0.5).from("scale", 0.2).to("scale", 1.4).from("alpha", 0).to("alpha", 0.55);
  const auto flash = add(stationImage("lock_blur"));
  flash->centrePivot();
  flash->y = kItemMiddle;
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
