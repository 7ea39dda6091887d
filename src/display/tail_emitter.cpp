#include "display/tail_emitter.h"

namespace quennary {

struct TailEmitter::Particle {
  Speck look;
  float fading, growing, turning;

  bool age(float seconds) {
    look.alpha -= fading * seconds;
    look.scale += growing * seconds;
    look.turn += turning * seconds;
    return look.alpha > 0 && look.scale > 0;
  }
};

TailEmitter::TailEmitter(TexturePtr texture, float perSecond, size_t most)
    : perSecond(perSecond), most_(most) {
  touchable = false;
  alive_.reserve(most);
  setTexture(std::move(texture));
}

TailEmitter::~TailEmitter() = default;

void TailEmitter::setTexture(TexturePtr texture) {
  texture_ = texture ? std::move(texture) : placeholderTexture();
}

size_t TailEmitter::count() const { return alive_.size(); }

void TailEmitter::start() {
  emitting_ = fresh_ = true;
  told_ = false;
  births_.reset();
}

void TailEmitter::stop(bool clear) {
  emitting_ = false;
  if (clear) alive_.clear();
}

void TailEmitter::advance(double seconds) {
  std::erase_if(alive_, [&](Particle& particle) { return !particle.age(float(seconds)); });
  // Nothing lies between where it ended last time and where it starts now.
  if (std::exchange(fresh_, false)) before_ = point;
  if (emitting_) {
    const Point way = point - before_;
    births_.pass(seconds, perSecond, [&](double ago) {
      if (alive_.size() >= most_) return;
      const float red = float(startColor >> 16 & 255) / 255, green = float(startColor >> 8 & 255) / 255,
                  blue = float(startColor & 255) / 255;
      // One that would never fade would keep the tail from ending.
      Particle particle{{point - way * float(ago / seconds), pick(startScale), heading, red, green, blue,
                         std::min(1.f, pick(startAlpha))},
                        std::max(0.05f, pick(fading)),
                        pick(growing),
                        pick(turning)};
      if (particle.age(float(ago))) alive_.push_back(particle);
    });
  }
  before_ = point;
  if (emitting_ || !alive_.empty() || told_) return;
  told_ = true;
  static const Name complete("complete");
  if (listens(complete)) raise(complete);
}

void TailEmitter::draw(Renderer& renderer, const Look& parent) {
  drawSpecks(renderer, lookIn(parent), *texture_, alive_.size(), [&](size_t i) { return alive_[i].look; });
}

}  // namespace quennary
