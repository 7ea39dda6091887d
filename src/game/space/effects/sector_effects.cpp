#include "game/space/effects/sector_effects.h"

#include <cmath>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/textures/texture_library.h"
#include "game/core/global.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kFramesPerSecond = 60;
constexpr double kLongest = 4000;  // units that a shot flies after somebody
constexpr float kQuarter = 1.5707963f;
constexpr float kRise = 160;

/// Where somebody is now; false when he is gone.
bool find(int id, Vector2D& place) {
  const Entity* const entity = Global::world->entities.getEntity(id);
  if (entity) place = entity->position;
  return entity;
}

}  // namespace

SectorEffects::SectorEffects(Engine& engine, std::shared_ptr<Container> layer)
    : engine_(engine), layer_(std::move(layer)) {
  layer_->touchable = false;
}

std::shared_ptr<Image> SectorEffects::picture(const std::string& name) {
  const auto image = layer_->add(make<Image>(nullptr));
  image->visible = false;
  Global::textures->createAtlas(scope_, name, [still = std::weak_ptr(image)](const FramesPtr& frames) {
    const auto image = still.lock();
    if (!image) return;
    image->setTexture(frames->front());
    image->centrePivot();
    image->visible = true;
  });
  return image;
}

void SectorEffects::place(const Flight& flight) const {
  flight.image->moveTo(float(flight.place.x), float(flight.place.y));
  // Shots are drawn pointing up.
  flight.image->rotation = float((flight.goal - flight.place).toRotation()) + kQuarter;
}

void SectorEffects::shoot(const Shot& shot, Vector2D from, int target, Hit hit) {
  Flight flight{picture(shot.picture), from, from, shot.speed / kFramesPerSecond, kLongest, target,
                std::move(hit)};
  flight.image->setScale(shot.size);
  find(target, flight.goal);
  place(flight);
  flights_.push_back(std::move(flight));
}

void SectorEffects::shootAhead(const Shot& shot, Vector2D from, double heading, double range) {
  Flight flight{picture(shot.picture),
                from,
                from + Vector2D::rotToHeading(heading) * range,
                shot.speed / kFramesPerSecond,
                range,
                -1,
                {}};
  flight.image->setScale(shot.size);
  place(flight);
  flights_.push_back(std::move(flight));
}

void SectorEffects::beam(const std::string& name, int from, int to, double seconds) {
  // Whoever fires again only keeps it standing.
  for (Beam& standing : beams_)
    if (standing.from == from && standing.to == to) {
      standing.frames = int(seconds * kFramesPerSecond);
      return;
    }
  beams_.push_back({picture(name), from, to, int(seconds * kFramesPerSecond)});
}

void SectorEffects::bomb(const std::string& name, Vector2D from, Vector2D to, double seconds,
                         std::function<void()> there) {
  const auto image = picture(name);
  image->rotation = float((to - from).toRotation()) + kQuarter;
  image->moveTo(float(from.x), float(from.y));
  engine_.motion.tween(scope_, image, seconds)
      .to("x", to.x)
      .to("y", to.y)
      .ease(Ease::linear)
      .then([image = image.get(), there = std::move(there)] {
        image->removeFromParent();
        there();
      });
}

void SectorEffects::shockwave(Vector2D place, float radius) {
  const auto ring = layer_->add(make<Container>());
  ring->blend = Blend::add;
  ring->moveTo(float(place.x), float(place.y));
  Global::textures->createAtlas(scope_, "shockwavepart",
                                [ring = std::weak_ptr(ring), radius](const FramesPtr& frames) {
                                  const auto all = ring.lock();
                                  for (int i = 0; all && i < 4; ++i) {
                                    const auto part = all->add(make<Image>(frames->front()));
                                    // A quarter of the ring, around the picture's corner.
                                    part->rotation = kQuarter * float(i);
                                    part->setScale(radius / part->localBounds().width);
                                  }
                                });
  engine_.motion.tween(scope_, ring, 0.9).from("scale", 0.05).to("scale", 1).ease(Ease::cubicOut);
  engine_.motion.tween(scope_, ring, 0.9).from("alpha", 0.8).to("alpha", 0).then([ring = ring.get()] {
    ring->removeFromParent();
  });
}

void SectorEffects::burst(const std::string& name, Vector2D place, float size, double perSecond,
                          float rotation, Blend blend) {
  Global::textures->createAtlas(scope_, name, [=, this](const FramesPtr& frames) {
    const auto clip = layer_->add(make<FrameClip>(*frames, perSecond, false));
    clip->centrePivot();
    clip->setScale(size);
    clip->rotation = rotation;
    clip->blend = blend;
    clip->moveTo(float(place.x), float(place.y));
    engine_.motion.add(clip);
    clip->on(scope_, "complete", [clip = clip.get()](Event&) { clip->removeFromParent(); });
  });
}

void SectorEffects::text(const std::string& words, Vector2D place, Rgb color, float size, double delay) {
  TextStyle style = theme::heading(size, color);
  style.wrap = false;
  const auto text = layer_->add(make<TextField>(0.f, 0.f, words, style));
  text->centrePivot();
  text->moveTo(float(place.x) + float(chance_.real(-20, 20)), float(place.y));
  text->alpha = 0;
  const float to = text->y - kRise;
  engine_.motion.tween(scope_, text, 0.15).from("scale", 0.5).to("scale", 1).delay(delay).ease(Ease::backOut);
  engine_.motion.tween(scope_, text, 0.1).to("alpha", 1).delay(delay);
  engine_.motion.tween(scope_, text, 1.1).to("y", to).delay(delay);
  engine_.motion.tween(scope_, text, 0.35).to("alpha", 0).delay(delay + 0.75).then([text = text.get()] {
    text->removeFromParent();
  });
}

void SectorEffects::update() {
  for (size_t i = 0; i < flights_.size();) {
    Flight& flight = flights_[i];
    if (flight.target >= 0) find(flight.target, flight.goal);
    const Vector2D way = flight.goal - flight.place;
    const bool there = way.length() <= flight.speed || flight.left <= 0;
    if (!there) {
      flight.place += way.getNormalized() * flight.speed;
      flight.left -= flight.speed;
      place(flight);
      ++i;
      continue;
    }
    const Flight ended = std::move(flight);
    flights_.erase(flights_.begin() + long(i));
    ended.image->removeFromParent();
    if (ended.hit) ended.hit(ended.place);
  }
  std::erase_if(beams_, [](Beam& beam) {
    Vector2D from, to;
    const bool stands = --beam.frames > 0 && find(beam.from, from) && find(beam.to, to);
    if (!stands) {
      beam.image->removeFromParent();
      return true;
    }
    const Vector2D way = to - from;
    beam.image->pivotX = 0;
    beam.image->moveTo(float(from.x), float(from.y));
    beam.image->rotation = float(way.toRotation());
    beam.image->scaleX = float(way.length()) / std::max(1.f, beam.image->localBounds().width);
    return false;
  });
}

void SectorEffects::clear() {
  scope_.reset();
  flights_.clear();
  beams_.clear();
  layer_->clear();
}

}  // namespace quennary
