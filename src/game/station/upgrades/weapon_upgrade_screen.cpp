#include <fmt/format.h>

#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/effects/effect_table.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/upgrades/item_upgrade_screen.h"
#include "game/station/upgrades/upgrade_cells.h"

namespace quennary {
namespace {

/// The last letter in the name of a shot's picture. The first three displays have one picture only.
char getLevelDisplay(const EffectRow& effect, int level) {
  const bool single = effect.displayId == "01" || effect.displayId == "02" || effect.displayId == "03";
  return single ? 'c' : char('a' + std::clamp(level, 0, 3));
}

}  // namespace

UpgradeWeaponScreenUI::UpgradeWeaponScreenUI() : UpgradeItemScreenUI(Unbuilt()) {
  buildForItem("view.weaponupgrade.name");
}

DisplayObjectPtr UpgradeWeaponScreenUI::createRegularLayout(const UpgradeStatus& status) {
  const WeaponType weapon = stationData.getWeaponByType(currentItemId);
  const int level = status.currentLevel;
  const auto info = make<LayoutGroup>(column(6, 10, Align::centre));
  info->setBackground(stationGround());
  const auto compare = [&](Name id, const char* labelKey, const std::function<std::string(int)>& valueAt) {
    const auto next = level < status.maxLevel ? std::optional(valueAt(level + 1)) : std::nullopt;
    info->add(comparedValues(id == Name("damage"), labelKey, valueAt(level), next))->name = id;
  };
  compare("damage", "stats_damage.text", [&](int at) { return Utils::numberFormat(weapon.getPower(at)); });
  compare("critical", "criticalhit.text", [](int at) {
    return Global::_ln(fmt::format("crit{}.name", WeaponType::getCriticalHitGrade(at)));
  });
  info->add(theme::label(Global::_ln("station.critical_info.text"),
                         theme::text(20, theme::kQuiet, Align::centre), kPaneWidth - 10));
  info->add(createEffectBox(level));
  return info;
}

DisplayObjectPtr UpgradeWeaponScreenUI::createEffectBox(int level) const {
  const EffectRow* const effect =
      getEffectData(std::to_string(stationData.getWeaponByType(currentItemId).getAmmoType().effectId()));
  const auto box = make<LayoutGroup>();
  box->setSize(kPaneWidth, 168);
  box->setBackground(stretchableImage("ship_card_info_slots"));
  box->add(theme::label(Global::_ln("station.weaponupgrade_effect.text"), theme::heading(20)),
           {.top = 8, .across = 0});
  box->add(stationImage("station_upgrade_effects_arrow"), {.across = 0, .down = 14});
  if (!effect || effect->displayId.empty()) return box;  // a beam
  for (const int step : {0, 1}) {
    const std::string file = fmt::format("fx_weapon_{}{}{}", effect->kind, effect->displayId,
                                         getLevelDisplay(*effect, level + step));
    const auto shot =
        box->add(make<LoaderImage>("station/weaponeffects", file), {.across = step ? 140 : -140, .down = 14});
    shot->setFit(ImageLoader::Fit::inside);
    shot->setSize(220, 136);
  }
  return box;
}

}  // namespace quennary
