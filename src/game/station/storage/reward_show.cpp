/*
 * Composes a show around the origin: light behind, the picture landing in front, then the amount
 * and the name fading in as they rise. The constructor does the whole work, and the tweens hang on
 * the object's own scope_.
 */
#include "game/station/storage/reward_show.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/progress/levels/reward_tiles.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/banners/honours.h"

namespace quennary {

RewardShow::RewardShow(int itemTypeId, int amount) {
  constexpr float kTextWidth = 380, kItemMiddle = -50;
  name = "reward";
  touchable = false;
  FrameClock& motion = Global::engine->motion;
  // Added before the picture, so that it is drawn behind it.
  const auto light = add(make<Container>());
  light->y = kItemMiddle;
  const auto picture = add(make<ItemPicture>(ItemPicture::PEDESTAL, itemTypeId));
  picture->centrePivot();
  picture->y = -22;
  const RewardItem reward = RewardItem::ofType(itemTypeId, amount);
  landEmblem(scope_, picture, *light, reward.light(), 1.3f);

  const auto line = [&](const std::string& text, float size, Rgb color, float top) {
    const auto label = add(fittedLabel(text, kTextWidth, amountStyle(size, color, Align::centre)));
    // Half of 380 to the left centres the text on the origin; the amount, for instance, rises from
    // 116 to 96.
    label->moveTo(-kTextWidth / 2, top);
    motion.tween(scope_, label, 0.35).delay(0.3).from("alpha", 0).from("y", top + 20);
  };
  line(groupedCount(amount), 46, theme::kGold, 96);
  line(reward.name(), 28, theme::kText, 148);
  Global::sounds->play("SFX_JINGLE1", SoundManager::FULL_VOLUME);
}

}  // namespace quennary
