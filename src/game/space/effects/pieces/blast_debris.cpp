/*
 * Surrounds an explosion with debris, drawn as one group of images. A Fire, chosen by the name of
 * the fireball's picture, sets the colours and whether anything burns. start() creates all images
 * at once with random ways, lifetimes and sizes; from then on step() works out how each one looks
 * from the age alone. Rocks get a smaller flash and ring and fewer sparks, but no shards or
 * bursts.
 */
#include "game/space/effects/pieces/blast_debris.h"

#include "display/ease.h"
#include "game/core/global.h"
#include "game/core/performance_settings.h"
#include "game/space/effects/pieces/effect_gpu.h"

namespace quennary {
namespace {

// kDebrisSeconds ends the whole group, so no fragment should be given a longer life than that.
constexpr double kDebrisSeconds = 1.2, kFlashSeconds = 0.45, kRingSeconds = 0.75;
constexpr double kSparks = 36, kShards = 9, kBursts = 5;  // for a ship, on a strong device
constexpr float kGroundFlattening = 0.62f;

struct Fire {
  std::string_view picture;
  Rgb light, ring;
  bool burns = true;  ///< rocks only crumble, and bring their own chunks
};
constexpr Fire kFires[] = {{"fx_explosion05", 0xFFC070, 0x9CD2FF},
                           {"fx_alien_explosion05", 0xFF86D8, 0xC890FF},
                           {"cocoon_explosion", 0xC8F868, 0x70F0B0},
                           {"Asteroid_Explode_", 0xFFD0A0, 0x8C7C6C, false},
                           {"Alien_Asteroid_Explode", 0xFF8AD8, 0x7A5A98, false}};

// A picture without a fire of its own gets the first one. The result is kept by reference, which
// is fine for a static table.
const Fire& fireOf(std::string_view picture) {
  const auto found = std::ranges::find(kFires, picture, &Fire::picture);
  return found == std::end(kFires) ? kFires[0] : *found;
}

class BlastDebris : public GroupEffect {
 public:
  BlastDebris(ActionEffect& owner, const Fire& fire, Vector2D place, float size)
      : GroupEffect(owner), fire_(fire) {
    hasImpact = false;
    moveTo(place);
    display->setScale(size);
    // Scales the number of fragments by the device's setting and by size, which counts up to 1.5.
    // With a tailLength of 1, size 2 gives 54 sparks, 13 shards and 7 bursts. The distances need
    // no factor, as the scale of the group stretches them.
    plenty_ = Global::performanceSettings->current->tailLength * std::min(size, 1.5f);
  }

 private:
  /// Something that is thrown out and slows down.
  struct Fragment {
    enum class Kind { spark, shard, burst } kind;
    Image* image;
    Vector2D way;
    double begins, seconds;
    float size, spin;
    FramesPtr frames;  // of a burst
  };

  Image* addImage(const FramesPtr& frames, Rgb tint) {
    const TexturePtr& frame = frames->at(size_t(effectChance().whole(0, int(frames->size()) - 1)));
    Image* const image = group.add(make<Image>(frame)).get();
    image->centrePivot();
    image->tint = tint;
    return image;
  }

  void start() override {
    // While the art is still on its way, the fireball has to do alone.
    TextureLibrary& textures = *Global::textures;
    const FramesPtr spark = textures.getCollection("fx_blast_spark");
    const FramesPtr fireball = textures.getCollection(fire_.picture);
    if (!spark || !fireball) return impact();
    Random& chance = effectChance();
    const auto real = [&](double least, double most) { return float(chance.real(least, most)); };
    const auto addSpark = [&](Vector2D way, double seconds, float size, Rgb tint) {
      Image* const image = addImage(spark, tint);
      // Moves the pivot from the middle to nine tenths of the length, so that the streak trails
      // behind the point that flies.
      image->pivotX *= 1.8f;  // its head
      image->rotation = float(way.toRotation());
      fragments_.push_back({Fragment::Kind::spark, image, way, 0, seconds, size, 0, {}});
    };

    // The bursts go off one after another: the fifth begins at 0.24 s and is over by 0.94 s at the
    // latest, before the group ends.
    for (int i = 0; fire_.burns && i < int(kBursts * plenty_); ++i)
      fragments_.push_back({Fragment::Kind::burst, addImage(fireball, kWhite), randomDirection(real(85, 140)),
                            0.04 + 0.05 * i, real(0.5, 0.7), real(0.45, 0.8), real(-3, 3), fireball});
    ring_ = addImage(textures.getCollection("fx_blast_ring"), fire_.ring);
    ring_->rotation = real(-0.35, 0.35);
    for (int i = 0; fire_.burns && i < int(kShards * plenty_); ++i) {
      const Vector2D way = randomDirection(real(150, 290));
      const double seconds = chance.real(0.9, kDebrisSeconds);
      // Shares way and lifetime with the shard below. Both slow down by the same curve, so the
      // streak stays with its shard.
      addSpark(way, seconds, 2.2f, fire_.light);
      fragments_.push_back({Fragment::Kind::shard,
                            addImage(textures.getCollection("fx_blast_shard"), kWhite),
                            way,
                            0,
                            seconds,
                            real(0.5, 1.1),
                            real(-12, 12),
                            {}});
    }
    // Rocks get 0.4 of the sparks, 14 instead of 36 at a `plenty_` of 1. Every fourth is white,
    // beginning with the first.
    for (int i = 0; i < int(kSparks * plenty_ * (fire_.burns ? 1 : 0.4)); ++i)
      addSpark(randomDirection(real(120, 380)), real(0.45, 1.1), real(0.5, 1.2),
               i % 4 ? fire_.light : kWhite);
    flash_ = addImage(textures.getCollection("fx_blast_flash"), fire_.light);
  }

  void step() override {
    if (age() >= kDebrisSeconds) return impact();
    const float flash = float(partOf(0, kFlashSeconds)), ring = float(partOf(0, kRingSeconds));
    // Grows by 40 percent, from 5.2 to 7.28 for a fire, while it fades quickly: half way through,
    // a quarter of its opacity is left.
    flash_->setScale((fire_.burns ? 5.2f : 2.8f) * (1 + 0.4f * flash));
    flash_->alpha = (1 - flash) * (1 - flash);
    // Spreads fast and then slows. Half way through, a fire's ring has 0.875 of its 2.8, and an
    // opacity of 0.5 * 0.75 = 0.375.
    ring_->scaleX = (fire_.burns ? 2.8f : 1.6f) * float(Ease::cubicOut(ring));
    ring_->scaleY = ring_->scaleX * kGroundFlattening;
    ring_->alpha = (1 - ring) * (1 - ring * ring);
    for (const Fragment& fragment : fragments_) move(fragment);
  }

  void move(const Fragment& fragment) const {
    Image& image = *fragment.image;
    const float part = float(partOf(fragment.begins, fragment.seconds)), left = 1 - part;
    // Hides bursts that aren't due yet and whatever has run out. Below, `part` is therefore less
    // than 1, which the choice of a burst's frame relies on.
    image.visible = age() >= fragment.begins && part < 1;
    if (!image.visible) return;
    const bool burst = fragment.kind == Fragment::Kind::burst;
    // Bursts appear at 70 percent of their way and drift on evenly; the others shoot out from the
    // centre and slow down.
    const Vector2D at = fragment.way * (burst ? 0.7 + 0.3 * part : Ease::cubicOut(part));
    image.moveTo(float(at.x), float(at.y));
    // Sets the size afresh at each step, because the spark's factors below are multiplied in and
    // would otherwise pile up.
    image.setScale(fragment.size);
    if (burst) {
      image.setTexture(fragment.frames->at(size_t(part * float(fragment.frames->size()))));
      image.rotation = fragment.spin;
      return;
    }
    // Full until the last third of the lifetime, then down to 0.
    image.alpha = std::min(1.f, 3 * left);
    if (fragment.kind == Fragment::Kind::shard) {
      // For a shard `spin` is a speed in radians per second; for a burst, above, it is a fixed
      // angle.
      image.rotation = fragment.spin * float(age());
    } else {  // the faster, the longer
      // The first term lets a spark grow out of the centre, the second shortens it as it slows:
      // its factor is 0.6 at a tenth of its life and 0.425 at half.
      image.scaleX *= std::min(6 * part, 0.1f + 1.3f * left * left);
      image.scaleY *= 0.35f + 0.65f * left;
    }
  }

  const Fire& fire_;
  double plenty_ = 1;
  Image *flash_ = nullptr, *ring_ = nullptr;
  std::vector<Fragment> fragments_;
};

}  // namespace

// The debris stays at `place`, even if what exploded was moving.
EffectGpu& addBlastDebris(ActionEffect& effect, std::string_view picture, Vector2D place, float size) {
  return effect.add<BlastDebris>(fireOf(picture), place, size);
}

}  // namespace quennary
