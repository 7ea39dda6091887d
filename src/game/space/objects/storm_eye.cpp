#include "game/space/objects/storm_eye.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/space/effects/pieces/effect_gpu.h"
#include "game/space/effects/pieces/world_text.h"
#include "game/space/hud/radar/minimap.h"
#include "game/space/objects/asteroid.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr double kEyeRadius = 120, kSwirlRate = 30;
constexpr float kSwirlScale = 1.6f, kBurstScale = 2, kPercentAbove = 87, kSignSize = 30;

}  // namespace

StormEye::StormEye(const Value& record)
    : id(record["id"].number()),
      centre_{record["x"].real(), record["y"].real()},
      spawnTime_(record["spawn_time"].real()),
      duration_(spawnTime_ - Global::server->getServerTime()),
      minimapMarker_("storm", centre_) {
  sprite_->name = "storm_eye";
  sprite_->touchable = false;
  sprite_->moveTo(float(centre_.x), float(centre_.y));
  Global::world->scene.addGameSprite(sprite_, "floating");
  minimapMarker_.updatePosition();
  Global::gpuUI->get<UIMiniMap>().addMarker(&minimapMarker_);
  Global::engine->clock.every(growing_, 1s, [this] {
    const Player* const own = Global::getPlayer();
    if (own && own->position.distanceTo(centre_) < kEyeRadius) Global::requests->inflictStormEyeDamage(id);
  });
  build(record["item_type_id"].number());
}

StormEye::~StormEye() { sprite_->removeFromParent(); }

int StormEye::percent() const {
  if (duration_ <= 0) return 100;
  const double left = (spawnTime_ - Global::server->getServerTime()) / duration_;
  return std::clamp(100 - int(std::lround(left * 100)), 0, 100);
}

std::shared_ptr<FrameClip> StormEye::addClip(const FrameClip::Frames& frames, bool loops, float scale) {
  const auto clip = sprite_->add(make<FrameClip>(frames, kSwirlRate, loops));
  clip->centrePivot();
  clip->setScale(scale);
  clip->play();
  Global::engine->motion.add(clip);
  return clip;
}

void StormEye::build(int itemType) {
  // The art of the whirl lies in one atlas, so it arrives in this order.
  TextureLibrary& textures = *Global::textures;
  for (const char* art : {"swirl_base", "swirl_loop"})
    textures.createAtlas(scope_, art,
                         [this](const FramesPtr& frames) { addClip(*frames, true, kSwirlScale); });
  textures.createAtlas(scope_, "swirl_emission", [this](const FramesPtr& frames) { burst_ = frames; });
  textures.createAtlas(scope_, "swirl_lightning", [this, itemType](const FramesPtr& frames) {
    addLightning(frames->front());
    addPercent();
    const auto lump = sprite_->add(make<Container>());
    lump->setScale(0);
    lump->alpha = 0.2f;
    Global::engine->motion.tween(growing_, lump, std::max(0.1, duration_ / 1000))
        .to("scale", 1.2)
        .to("alpha", 0.7);
    Global::textures->createAtlas(
        scope_, Asteroid::getAsteroidTextureName(Global::basePlayer->getItemType(itemType).name),
        [lump](const FramesPtr& rock) { lump->add(make<Image>(rock->front()))->centrePivot(); });
  });
}

/// The storm's sign from the radar tells what the number belongs to.
void StormEye::addPercent() {
  const auto row = sprite_->add(make<Container>());
  const auto sign = row->add(Global::models->getDisplay("bigmarker_storm"));
  sign->centrePivot();
  sign->moveTo(0, 0);
  sign->setScale(kSignSize / sign->localBounds().width);
  const auto text = appendText(*row, "", 24, theme::kWarning);
  const auto show = [this, row, text] {
    text->setText(percentText(percent()));
    const Rect bounds = row->localBounds();
    row->moveTo(-bounds.x - bounds.width / 2, -kPercentAbove);
  };
  show();
  Global::engine->clock.every(growing_, 200ms, show);
}

void StormEye::addLightning(const TexturePtr& picture) {
  constexpr struct {
    int degrees, leastPause, mostPause;
  } kBolts[] = {{150, 2500, 3700}, {270, 2400, 3700}, {30, 2300, 3700}};
  for (const auto [degrees, leastPause, mostPause] : kBolts) {
    const auto bolt = sprite_->add(make<Image>(picture));
    bolt->pivotY = bolt->localBounds().height / 2;
    bolt->rotation = float(degrees * MathUtils::DEG_TO_RAD);
    bolt->alpha = 0;
    Global::engine->clock.every(
        scope_, std::chrono::milliseconds(effectChance().whole(leastPause, mostPause)), [this, bolt] {
          bolt->alpha = 1;
          Global::engine->motion.tween(scope_, bolt, 0.1).to("alpha", 0);
        });
  }
}

void StormEye::finish() {
  if (std::exchange(finished_, true)) return;
  growing_.reset();
  minimapMarker_.clear();
  if (burst_) addClip(*burst_, false, kBurstScale);
  Global::engine->motion.tween(scope_, sprite_, 0.5)
      .to("alpha", 0)
      .delay(burst_ ? double(burst_->size()) / kSwirlRate : 0)
      .then([this] { gone_ = true; });
}

StormEyes::StormEyes(GameWorld& world) {
  world.entities.stormBegan.connect(scope_, [this](const Value& record) {
    StormEye& eye = *eyes_.emplace_back(std::make_unique<StormEye>(record));
    if (record["spawn_time"].real() < Global::server->getServerTime()) eye.finish();
  });
  world.entities.stormEnded.connect(scope_, [this](int id) {
    for (const auto& eye : eyes_)
      if (eye->id == id) eye->finish();
  });
  world.stepped.connect(scope_, [this](bool slow) {
    if (slow) std::erase_if(eyes_, [](const auto& eye) { return eye->isGone(); });
  });
  world.cleared.connect(scope_, [this] { eyes_.clear(); });
}

Value StormEyes::describe() const {
  Value values = Value::object({{"eyes", 0}});
  for (const auto& eye : eyes_) {
    if (eye->isFinished()) continue;
    values.set("eyes", values["eyes"].number() + 1);
    values.set("percent", eye->percent());
  }
  return values;
}

}  // namespace quennary
