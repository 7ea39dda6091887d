#pragma once

#include "base/random.h"
#include "display/motion.h"
#include "display/particle_quads.h"

namespace quennary {

/// The trail behind something that flies: fading copies of one texture, left where it was. It stands in the
/// layer it is drawn in, at its origin, and is told each frame where the flying thing is; however fast that
/// is, the copies lie evenly on its way. Raises "complete" once after it was stopped, when the last one is
/// gone.
class TailEmitter : public DisplayObject, public Animated {
 public:
  /// Each particle gets a value between the two, whichever is the larger.
  struct Range {
    float from = 0, to = 0;
  };

  explicit TailEmitter(TexturePtr texture, float perSecond = 100, size_t most = 100);
  ~TailEmitter() override;

  Point point;        ///< where it is now, in this object's coordinates
  float heading = 0;  ///< how the particles are turned that are born now
  float perSecond;    ///< born while it emits
  Rgb startColor = kWhite;
  Range startAlpha{0.5f, 0.7f}, startScale{1, 1};
  // By how much they change each second; alpha is lost.
  Range fading{2, 3}, growing, turning;

  void start();
  /// Those that are there fade on, unless they are cleared.
  void stop(bool clear = false);
  bool emitting() const { return emitting_; }
  size_t count() const;
  void setTexture(TexturePtr texture);

  void advance(double seconds) override;
  Rect localBounds() const override { return {point.x, point.y, 0, 0}; }
  std::string_view kind() const override { return "tail"; }
  void draw(Renderer& renderer, const Look& parent) override;

 private:
  struct Particle;
  float pick(Range range) { return range.from + (range.to - range.from) * float(random_.real()); }

  TexturePtr texture_;
  std::vector<Particle> alive_;
  size_t most_;
  Births births_;
  Random random_;
  Point before_;
  bool emitting_ = false, fresh_ = false, told_ = true;
};

}  // namespace quennary
