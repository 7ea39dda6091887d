#include "game/space/hud/radar/outpost_panel.h"

#include <algorithm>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr const char* kFlags[] = {"red", "orange", "blue"};
constexpr float kShieldWidth = 74;
constexpr double kFlagPop = 0.5, kFlagStays = 5;

const char* outpostIcon(int type) {
  if (type == OutpostModel::PIRATE) return "minimap_outpost_pirate";
  return type == OutpostModel::BATTLESTAR ? "minimap_outpost_fortress" : "minimap_outpost_tower";
}

int currentOutpostType() { return Global::world->sector.getCurrent()->getOutpostType(); }
Entity* sectorOutpost() { return Global::world->entities.getNewest(EntityKind::outpost); }

}  // namespace

void OutpostPanel::showSector(const Sector& sector) {
  const bool shown = sector.hasOutpost() && sector.getOutpost()->getBuilderName() != "Transfer Outpost";
  art_->part("legend/minimapinfo")->visible = !shown;
  art_->part("legend/outpostinfo")->visible = shown;
  shown_.reset();
  hideFlags();
  if (!shown) return;
  showIcon(outpostIcon(sector.getOutpostType()));
  art_->part("legend/outpostinfo/shieldbar/flash")->alpha = 0;
  art_->clip("legend/outpostinfo/shieldbar")->setClipWidth(0);
  listen();
  showShield();
}

void OutpostPanel::listen() {
  Dispatcher& dispatcher = *Global::dispatcher;
  Global::world->entities.added.connect(shown_, [this](Entity& entity) {
    if (entity.is(EntityKind::outpost)) showShield();
  });
  dispatcher.addEventListener(shown_, OutpostEvent::SHIELD_UPDATE, [this] { showShield(); });
  dispatcher.addEventListener(shown_, OutpostEvent::SHIELD_CRITICAL, [this] {
    showFlag("red", "space.outpost_shield.text", "space.outpost_critical.text");
  });
  dispatcher.addEventListener(shown_, OutpostEvent::SHIELD_DANGER, [this] {
    showFlag("orange", "space.outpost_attack.text", "space.outpost_danger.text");
  });
  dispatcher.addEventListener(shown_, OutpostEvent::SHIELD_UNDER_ATTACK, [this] {
    showFlag("blue", "space.outpost_attack.text", "space.outpost_defend.text");
  });
  dispatcher.addEventListener(shown_, OutpostEvent::CHANGED_TYPE,
                              [this] { showIcon(outpostIcon(currentOutpostType())); });
}

void OutpostPanel::showIcon(std::string_view model) {
  const auto holder = art_->get<Container>("legend/outpostinfo/icon");
  holder->clear();
  holder->add(Global::models->getDisplay(model))->centrePivot();
}

void OutpostPanel::showShield() {
  const Entity* const outpost = sectorOutpost();
  if (!outpost) return;
  const auto bar = art_->clip("legend/outpostinfo/shieldbar");
  const float part = float(outpost->getCurrentShield()) / float(std::max(1, outpost->getMaximumShield()));
  bar->setClipWidth(kShieldWidth * std::clamp(part, 0.f, 1.f));
  blink_.reset();
  bar->part("flash")->alpha = 0;
  if (currentOutpostType() != OutpostModel::PIRATE &&
      outpost->getFaction() == Global::basePlayer->getFactionId())
    Global::engine->motion.tween(blink_, bar->part("flash"), 0.3).from("alpha", 0.6).to("alpha", 0);
}

void OutpostPanel::showFlag(std::string_view shown, std::string_view title, std::string_view subtitle) {
  hideFlags();
  const auto flag = art_->clip(shown);
  flag->visible = true;
  flag->text("title")->setText(Global::_ln(title));
  flag->text("title2")->setText(Global::_ln(subtitle));
  FrameClock& motion = Global::engine->motion;
  motion.tween(flag_, flag, kFlagPop)
      .from("scale", 0)
      .from("alpha", 0)
      .to("scale", 1)
      .to("alpha", 1)
      .ease(Ease::elasticOut);
  motion.after(flag_, kFlagStays, [this, flag] {
    Global::engine->motion.tween(flag_, flag, kFlagPop).to("scale", 0).to("alpha", 0);
  });
}

void OutpostPanel::hideFlags() {
  flag_.reset();
  for (const char* flag : kFlags) {
    art_->part(flag)->visible = false;
    art_->part(flag)->touchable = false;
  }
}

}  // namespace quennary
