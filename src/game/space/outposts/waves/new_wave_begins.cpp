#include "game/space/outposts/waves/new_wave_begins.h"

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/waves/pirate_waves.h"
#include "game/space/outposts/waves/wave_timer.h"
#include "game/space/travel/training_sector_alert.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/outposts.h"

namespace quennary {
namespace {

constexpr char kArt[] = "UI_NEXT_WAVEDISPLAY";
constexpr Duration kAnnouncement = 3s, kPirateHint = 8s;

UITrainingSectorAlert& sectorAlert() { return Global::gpuUI->get<UITrainingSectorAlert>(); }
bool sectorIsBarren() { return Global::getSector()->getCurrent()->getPrimaryMaterial().empty(); }

void announceClearedWave(int wave) {
  if (wave < outpost_rules::kLastWave)
    sectorAlert().show(sectorIsBarren() ? "wavecleared_nomaterials_hurryup" : "wavecleared_materials_hurryup",
                       wave);
}

void announceRuins(const OutpostEvent& event) {
  if (event.outpost->getSector() == Global::getSector()->getCurrent()->getName() &&
      event.outpost->getOwnerFaction() == OutpostModel::kPirates)
    sectorAlert().show("ready_to_build_pirateop");
}

}  // namespace

UINewWaveBegins::UINewWaveBegins() : UIElementGpu(kArt) {
  name = "wave-begins";
  touchable = false;
  ui->visible = false;
  PirateWaves& waves = Global::basePlayer->part<PirateWaves>();
  waves.begun.connect(scope_, [this] { onWaveBegins(); });
  waves.cleared.connect(scope_, [this](int wave) {
    hide();
    announceClearedWave(wave);
  });
  Global::dispatcher->addEventListener(scope_, OutpostEvent::DESTROYED, announceRuins);
  Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { hide(); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { hide(); });
}

void UINewWaveBegins::onWaveBegins() {
  const int wave = Global::basePlayer->part<PirateWaves>().waveId();
  const int royal = Global::getSector()->getCurrent()->getRoyalFaction();
  const bool own = royal == Global::basePlayer->getFactionId();
  if (wave > 1) show();
  if (royal > 0 && wave > 1)
    sectorAlert().show((own ? "ownroyalwave_" : "enemyroyalwave_") + std::to_string(wave));
  else if (royal > 0)
    sectorAlert().show(own ? "ownfirstroyalwave" : "enemyroyalfirstwave");
  else if (wave == 1)
    sectorAlert().show(sectorIsBarren() ? "firstwave_nomaterials" : "firstwave");
}

void UINewWaveBegins::show() {
  shown_.reset();
  setArt(kArt);  // with the words of the language as it is now
  Global::dispatcher->dispatch(InterfaceEvent::ELEMENT_ADDED);
  showWaveFacts(shown_, ui->clip("newwave"));
  Global::sounds->play("Outpost_15", SoundManager::MID_VOLUME);
  Global::engine->motion.tween(shown_, ui).from("scale", 0).to("scale", 1).ease(Ease::elasticOut);
  Global::engine->clock.after(shown_, kAnnouncement, [this] {
    hide();
    showPirateHint();
  });
}

void UINewWaveBegins::hide() {
  shown_.reset();
  ui->visible = false;
}

void UINewWaveBegins::showPirateHint() {
  const Sector& sector = *Global::getSector()->getCurrent();
  const OutpostModel* const outpost = sector.hasPirateOutpost() ? sector.getOutpost().get() : nullptr;
  if (outpost && outpost->getShield() > 0 && outpost->getOwnerFaction() == OutpostModel::kPirates)
    sectorAlert().show("ready_to_destroy_pirateop.text", -1, kPirateHint);
}

}  // namespace quennary
