/*
 * Runs a particle effect step by step. start() sets how long to emit; each advance() ages the
 * living, removes those whose time is up, bears new ones and, once emission is over and none are
 * left, raises "complete". bear() picks random start and end values and turns them into changes
 * per second, which age() then adds up. New particles go through age() as well, for the part of
 * the step they have already lived.
 */
#include "display/particles.h"

namespace quennary {

using Color = ParticleStyle::Color;

struct Particles::Particle {
  Point place, speed, origin;
  float outward, sideways;  // acceleration
  float angle, circling, distance, distanceChange;
  float size, sizeChange, turn, turnChange;  // changes are for each second
  Color color, colorChange;
  float left;
};

Particles::Particles(TexturePtr texture, const ParticleStyle& style) : style(style) {
  touchable = false;
  if (style.adds) blend = Blend::add;
  setTexture(std::move(texture));
  // No two flicker alike, yet each run of the program does the same.
  static uint64_t made = 0;
  random_ = Random(++made);
}

// Defined here, where Particle is complete, because the vector needs that to destroy its elements.
Particles::~Particles() = default;

void Particles::setTexture(TexturePtr texture) {
  // Null is replaced because draw() dereferences the texture without a check.
  texture_ = texture ? std::move(texture) : placeholderTexture();
}

size_t Particles::count() const { return alive_.size(); }

void Particles::start(double seconds) {
  left_ = seconds > 0 ? seconds : style.duration > 0 ? double(style.duration) : kForEver;
  // Without this the first births would be strewn along the way from where the emitter stood
  // before.
  before_ = emitter;
  births_.reset();
  told_ = false;
}

void Particles::stop(bool clear) {
  left_ = 0;
  if (clear) alive_.clear();
}

void Particles::bear(Point from, float age) {
  // The spread can take a lifespan to 0 or below, and the rates are divided by it: size 32 to 8 in
  // 2 seconds changes by -12 each second.
  const float life = std::max(0.01f, pick(style.lifespan));
  const auto change = [&](float first, float last) { return (last - first) / life; };
  const auto channel = [&](float value, float spread) {
    return std::clamp(value + spread * chance(), 0.f, 1.f);
  };
  const auto color = [&](const Color& value, const Color& spread) {
    Color picked;
    picked.red = channel(value.red, spread.red);
    picked.green = channel(value.green, spread.green);
    picked.blue = channel(value.blue, spread.blue);
    picked.alpha = channel(value.alpha, spread.alpha);
    return picked;
  };

  Particle p{};
  p.left = life;
  p.place = p.origin = from + Point{style.placeSpread.x * chance(), style.placeSpread.y * chance()};
  p.angle = pick(style.angle);
  const float speed = pick(style.speed);
  p.speed = {std::cos(p.angle) * speed, std::sin(p.angle) * speed};
  p.outward = pick(style.outward);
  p.sideways = pick(style.sideways);
  p.circling = pick(style.circling);
  p.distance = pick(style.startDistance);
  p.distanceChange = change(p.distance, pick(style.endDistance));
  p.size = std::max(0.f, pick(style.startSize));
  p.sizeChange = change(p.size, std::max(0.f, pick(style.endSize)));
  p.turn = pick(style.startTurn);
  p.turnChange = change(p.turn, pick(style.endTurn));
  p.color = color(style.startColor, style.startColorSpread);
  const Color last = color(style.endColor, style.endColorSpread);
  p.colorChange.red = change(p.color.red, last.red);
  p.colorChange.green = change(p.color.green, last.green);
  p.colorChange.blue = change(p.color.blue, last.blue);
  p.colorChange.alpha = change(p.color.alpha, last.alpha);
  if (this->age(p, age)) alive_.push_back(p);
}

bool Particles::age(Particle& p, float seconds) const {
  p.left -= seconds;
  if (p.left <= 0) return false;
  if (style.circles) {
    p.angle += p.circling * seconds;
    p.distance += p.distanceChange * seconds;
    p.place = emitter + Point{std::cos(p.angle), std::sin(p.angle)} * p.distance;
  } else {
    Point pull = style.gravity;
    if (p.outward != 0 || p.sideways != 0) {
      const Point way = p.place - p.origin;
      const float far = way.length();
      // The way is scaled to length 1: with (3, 4) and 10 for both, outward adds (6, 8) and
      // sideways (-8, 6). Too close to the origin there is no direction to take.
      if (far > 0.01f) pull = pull + way * (p.outward / far) + Point{-way.y, way.x} * (p.sideways / far);
    }
    p.speed = p.speed + pull * seconds;
    p.place = p.place + p.speed * seconds;
  }
  p.size += p.sizeChange * seconds;
  p.turn += p.turnChange * seconds;
  p.color.red += p.colorChange.red * seconds;
  p.color.green += p.colorChange.green * seconds;
  p.color.blue += p.colorChange.blue * seconds;
  p.color.alpha += p.colorChange.alpha * seconds;
  return true;
}

void Particles::advance(double seconds) {
  const size_t most = size_t(std::clamp(style.most, 0, 100000));
  if (alive_.capacity() < most) alive_.reserve(most);
  // Ageing comes before the births, or the new ones would age twice.
  std::erase_if(alive_, [&](Particle& particle) { return !age(particle, float(seconds)); });
  if (left_ > 0) {
    const double emitted = std::min(seconds, left_);
    const Point way = emitter - before_;
    births_.pass(emitted, double(most) / std::max(0.01, double(style.lifespan.value)), [&](double ago) {
      // A birth halfway through the step lies halfway along the emitter's way. Those that find no
      // room are dropped, not saved up for later.
      if (alive_.size() < most) bear(emitter - way * float(ago / seconds), float(ago));
    });
    left_ -= emitted;
  }
  before_ = emitter;
  if (left_ > 0 || !alive_.empty() || told_) return;
  // Set before the event, so that a listener can call start() without its reset being overwritten.
  told_ = true;
  static const Name complete("complete");
  if (listens(complete)) raise(complete);
}

void Particles::draw(Renderer& renderer, const Look& parent) {
  drawSpecks(renderer, lookIn(parent), *texture_, alive_.size(), [&](size_t i) {
    const Particle& p = alive_[i];
    // Size 32 on a texture 64 wide gives a scale of 0.5.
    return Speck{p.place,       std::max(0.f, p.size) / texture_->width(),
                 p.turn,        p.color.red,
                 p.color.green, p.color.blue,
                 p.color.alpha};
  });
}

}  // namespace quennary
