#include "game/space/objects/sector_objects.h"

#include <fmt/format.h>

#include <cmath>

#include "base/random.h"
#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/space/hud/radar/minimap_marker.h"
#include "game/space/world/sector_controller.h"

namespace quennary {
namespace {

constexpr Rgb kBarren = 0x9FA9BF;  // rocks that nobody mines are paler
using Layer = EntityDisplayGpu::Layer;

constexpr float kTurn = 6.2831853f;
Random chance;

/// An area as its record describes it, in the coordinates of its own middle.
struct Oval {
  explicit Oval(const Value& values)
      : width(float(values.at(2).real())),
        height(float(values.at(3).real())),
        angle(float(values.at(4).real()) * kTurn / 360),
        density(values.at(5).number()) {}
  float width, height, angle;
  int density;
};

/// The container that an area draws itself into, turned as it lies.
std::shared_ptr<Container> ground(const EntityDisplayGpu& display, const Oval& oval) {
  const auto container = display.getLayer(Layer::SHIP_LAYER).add(make<Container>());
  container->rotation = oval.angle;
  return container;
}

/// For the view: its longest side in every direction, as it may lie in any.
Rect around(const Oval& oval) {
  const float half = std::max(oval.width, oval.height) / 2;
  return {-half, -half, 2 * half, 2 * half};
}

std::string outpostMarker(int kind, int faction) {
  if (kind == 3 || kind == 7) return "pirate_outpost";
  if (faction != 1 && faction != 2) return kind == 5 ? "blue_battlestar" : "outpost_blue";
  return fmt::format("{}_{}", faction == 1 ? "red" : "green", kind == 5 ? "battlestar" : "outpost");
}

std::string lower(std::string_view text) {
  std::string small(text);
  for (char& letter : small) letter = char(std::tolower(uint8_t(letter)));
  return small;
}

}  // namespace

Station::Station(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::station), menu_(engine, position) {
  display().setDisplay("main_station");
  setMarker("station", "big_station");
  const int owner = Global::getSector()->getCurrent()->getOwnerFaction();
  if (owner == 1 || owner == 2)
    display().addShipColor(owner == 1 ? "main_station_red" : "main_station_green");
}

void Station::update(bool slow) {
  Entity::update(slow);
  menu_.update();
}

void Jumpgate::update(bool slow) {
  Entity::update(slow);
  menu_.update();
}

Jumpgate::Jumpgate(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::jumpgate), menu_(engine, position) {
  display().setDisplay("jumgate_still");
  setMarker("jumpgate", "big_jumpgate");
  Global::textures->createAtlas(scope_, "jumpgate_animation_", [this](const FramesPtr& frames) {
    const auto light = make<FrameClip>(*frames, 20);
    light->centrePivot();
    light->setScale(2);
    display().getLayer(Layer::TOP_LAYER).insert(light, 0);
    engine_.motion.add(light);
  });
}

std::string Asteroid::getAsteroidTextureName(std::string_view material) {
  constexpr std::string_view kMaterials[] = {
      "redrock",     "moonstone", "goldolite", "wormheart", "poisonium",  "bluetonium",   "bloodstone",
      "wormcrystal", "wormtear",  "dragolite", "toxium",    "marblelite", "alienasteroid"};
  const auto found = std::find(std::begin(kMaterials), std::end(kMaterials), lower(material));
  return fmt::format("asteroid{:02}", found == std::end(kMaterials) ? 1 : found - kMaterials + 1);
}

Asteroid::Asteroid(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::asteroid) {
  display().setFramerate(24);
  const std::string type = getType();
  const std::string material = lower(type.substr(type.find('_') + 1));
  display().setDisplay(getAsteroidTextureName(material));
  const MinimapMarker::Options look{.fullModel = "big_" + material, .randomRotation = true};
  setMarker(std::make_unique<MinimapMarker>("asteroid", position, look));
  display().ready.connect(scope_, [this] { display().getCanvas()->rotation = float(chance.real()) * kTurn; });
}

OutPost::OutPost(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::outpost) {
  setState();
}

std::string OutPost::picture() const {
  const int kind = data_["outpost_type"].number(), level = std::max(1, data_["level"].number());
  const bool red = getFaction() == 1, broken = getCurrentShield() <= 0;
  const bool building =
      data_.has("under_construction")
          ? data_["under_construction"].number() == 1
          : data_["construction_finished"].real() > (Global::server ? Global::server->getServerTime() : 0);
  const char* const colour = red ? "red" : "green";
  switch (kind) {
    case 3:
      return broken                                        ? "pirateoutpost_broken"
             : getCurrentShield() * 2 < getMaximumShield() ? "pirateoutpost_burning"
                                                           : "pirateoutpost_ok";
    case 7:
      return broken ? "refinery_broken" : "refinery_clean";
    case 1:
    case 2:
      if (building) return fmt::format("outpost_construction_{}", colour);
      if (broken) return fmt::format("outpost_broken_{}", colour);
      return fmt::format("simple_outpost-{}_{}", std::min(level, 2), colour);
    case 5: {
      const SectorController* const sectors = Global::getSector();
      const bool small = sectors && sectors->getCurrent() && sectors->getCurrent()->getMaxSize() == 2;
      const char size = small ? 'B' : 'A', side = red ? 'R' : 'G';
      if (broken) return fmt::format("{}_StarDestroyed_{}", size, side);
      if (building) return fmt::format("{}_StarConstruct_{}", size, side);
      return fmt::format("{}_Star0{}_{}", size, std::min(level, 4), side);
    }
    default:
      if (broken) return fmt::format("factionoutpost_broken_{}", colour);
      return fmt::format("factionoutpost_level{}_{}", building ? 0 : std::min(level, 3), colour);
  }
}

void OutPost::setState() {
  using Plate = ShipInfoDisplay;
  display().setDisplay(picture());
  const int kind = data_["outpost_type"].number(), faction = getFaction();
  setMarker(outpostMarker(kind, faction));
  const std::string builder = data_["builder_name"].text();
  Plate::Words words{.alliance = getAllianceName()};
  words.style = kind == 3      ? Plate::PIRATE_OUTPOST
                : kind == 7    ? Plate::HIVESPAWN_REFINERY
                : faction == 1 ? Plate::FACTION_OUTPOST_RED
                : faction == 2 ? Plate::FACTION_OUTPOST_GREEN
                               : Plate::FACTION_OUTPOST_OWN;
  words.name = kind == 3                 ? "Pirate Outpost"
               : kind == 7               ? "Hivespawn Refinery"
               : getCurrentShield() <= 0 ? Global::_ln("destroyedoutpost.name")
               : kind == 1 || builder.empty()
                   ? builder
                   : fmt::format("{}'s Outpost Level {}", builder, data_["level"].number());
  display().getInfoHud().setName(words);
}

void OutPost::setShield(int shield) {
  Entity::setShield(shield);
  setState();
  Global::dispatcher->dispatch(OutpostEvent::SHIELD_UPDATE, {});
}

EffectArea::EffectArea(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::effectArea) {
  const Oval oval(data_["ellipse"]);
  const auto clouds = ground(display(), oval);
  display().setRect(around(oval));
  const char* const belt = data_["typ"] == Value("slow_spot") ? "belt_magnetic" : "belt_mist";
  setMarker(std::make_unique<AreasMinimapMarkers>(belt, position, data_));
  // A chain of clouds along its longer axis, each as thick as the oval is there.
  const bool upright = oval.height >= oval.width;
  const float length = std::max(oval.width, oval.height), thick = std::min(oval.width, oval.height) / 2;
  for (int i = 1; i <= oval.density; ++i) {
    const float along = (float(i) / float(oval.density + 1) - 0.5f) * length, part = along / (length / 2);
    const float radius = std::min(thick * std::sqrt(1 - part * part), length / 2 - std::abs(along));
    if (radius < 1) continue;
    const auto place = clouds->add(make<Container>());
    place->moveTo(upright ? 0 : along, upright ? along : 0);
    const bool slow = data_["typ"] == Value("slow_spot");
    Global::textures->createAtlas(
        scope_, fmt::format("{}{}", slow ? "MagneticShroud" : "SpaceMist", chance.whole(1, 5)),
        [place = place.get(), radius](const FramesPtr& frames) {
          const auto cloud = place->add(make<Image>(frames->front()));
          cloud->centrePivot();
          cloud->setScale(2 * radius / cloud->localBounds().width);
        });
  }
}

AsteroidsArea::AsteroidsArea(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::asteroidsArea) {
  constexpr float kLargest = 100;
  const Oval oval(data_["ellipse"]);
  const auto belt = ground(display(), oval);
  belt->tint = kBarren;
  setMarker(std::make_unique<AreasMinimapMarkers>("belt_asteroid", position, data_));
  display().setRect(around(oval));
  const float size = std::min(kLargest, std::min(oval.width, oval.height) / 5);
  std::vector<Point> taken;
  for (int i = 0; i < oval.density; ++i) {
    // The first third lines the rim; the others lie where there is most room.
    Point best;
    float room = -1;
    for (int tries = 0; tries < 8; ++tries) {
      const float angle = float(chance.real()) * kTurn;
      const float out = i < oval.density / 3 ? 1 : std::sqrt(float(chance.real()));
      const Point place{std::cos(angle) * out * (oval.width - size) / 2,
                        std::sin(angle) * out * (oval.height - size) / 2};
      float nearest = oval.width + oval.height;
      for (const Point& other : taken) nearest = std::min(nearest, (other - place).length());
      if (nearest > room) room = nearest, best = place;
    }
    if (room < size / 2) break;  // it is full
    taken.push_back(best);
    Global::textures->createAtlas(
        scope_, fmt::format("Meteor{}", chance.whole(1, 5)),
        [this, belt = belt.get(), best, size](const FramesPtr& frames) {
          const auto rock = belt->add(make<FrameClip>(*frames, chance.whole(12, 17)));
          rock->centrePivot();
          rock->setScale(size * float(chance.real(0.8, 1.2)) / rock->localBounds().width);
          rock->moveTo(best.x, best.y);
          rock->rotation = float(chance.real()) * kTurn;
          rock->goTo(size_t(chance.whole(0, int(frames->size()) - 1)));
          engine_.motion.add(rock);
        });
  }
}

}  // namespace quennary
