#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/random.h"
#include "display/image.h"

namespace quennary {

class Camera;
class Engine;

/// One plane behind the ships, or before them: it goes along with the camera as far as its depth says. 1 is
/// the depth of the ships, planes with more lie behind and move less. It follows the camera's zoom likewise.
class BackgroundLayerGpu {
 public:
  BackgroundLayerGpu(const Camera& camera, float depth, Blend blend = Blend::normal);
  virtual ~BackgroundLayerGpu() { container->removeFromParent(); }

  const std::shared_ptr<Container> container = make<Container>();
  /// After the camera, each frame.
  virtual void update() = 0;

 protected:
  /// The size at which this plane is seen now.
  float scale() const;
  /// The size of the field that things are strewn over, `wider` than the most that is seen of this plane in
  /// flight. It follows the screen's size, so places in it are kept as parts of it, from 0 to 1.
  Point field(float wider) const;
  /// How far from the middle of the screen a place of the field lies, which repeats without end.
  Point fromMiddle(Point part, Point field, Point drifted = {}) const;

  const Camera& camera_;
  const float depth_;
};

/// The picture that fills the screen. It reaches over the whole sector at its pace, and covers the screen at
/// the sector's edges too.
class MainPlane : public BackgroundLayerGpu {
 public:
  MainPlane(const Camera& camera, float depth, const std::vector<TexturePtr>& pieces);
  void update() override;

 private:
  std::shared_ptr<Container> plane_;
};

/// A planet or a cloud at its place.
class BackgroundStaticItem : public BackgroundLayerGpu {
 public:
  BackgroundStaticItem(const Camera& camera, float depth, const TexturePtr& texture, Point place,
                       float scale);
  void update() override;
};

/// Things strewn over a field without end: rocks, wrecks, fog.
class BackgroundRepeatScrollingLayer : public BackgroundLayerGpu {
 public:
  struct Style {
    float scale = 1;
    int count = 0;
    bool apart = false;   ///< they don't cover one another
    bool turned = false;  ///< each its own way
    Blend blend = Blend::normal;
    float wider = 2;  ///< than the screen is the field
  };
  BackgroundRepeatScrollingLayer(const Camera& camera, Random& random, float depth,
                                 const std::vector<TexturePtr>& textures, const Style& style);
  void update() override;

 protected:
  struct Item {
    std::shared_ptr<Image> image;
    Point place;
  };
  std::vector<Item> items_;

 private:
  const float itemScale_, wider_;
};

/// Stars that fade and light up again.
class BlinkStarsLayer : public BackgroundRepeatScrollingLayer {
 public:
  BlinkStarsLayer(const Camera& camera, Random& random, float depth, const TexturePtr& texture, int count,
                  Blend blend);
  void update() override;
};

/// The clouds of a storm, which drift by with lightning in them. Their field is hardly larger than the
/// screen, so each cloud is drawn in the eight fields around it too: it comes in at one edge while it leaves
/// at the other.
class BackgroundRepeatAnimatedLayer : public BackgroundLayerGpu {
 public:
  BackgroundRepeatAnimatedLayer(Engine& engine, const Camera& camera, Random& random, float depth,
                                const std::vector<TexturePtr>& clouds, const std::vector<TexturePtr>& flashes,
                                float scale, int count);
  void update() override;
  /// Blows them away. They are gone after kSecondsOut.
  void tweenOut();
  static constexpr double kSecondsOut = 1.8;

 private:
  void flash();

  Engine& engine_;
  Random& random_;
  struct Cloud {
    std::shared_ptr<Image> image, lightning;
    Point place, tile;
  };
  std::vector<Cloud> clouds_;
  Point drift_, drifted_, wind_;
  float blown_ = 0;
  Scope fading_, scope_;
};

/// Dust close to the ships: it makes the flight felt, as dots that become streaks.
class StardustGpu : public BackgroundLayerGpu {
 public:
  /// `streaks` from rest to the greatest speed.
  StardustGpu(const Camera& camera, Random& random, float depth, std::vector<TexturePtr> streaks, int count);
  void update() override;

 private:
  void show(Image& star, size_t speed) const;

  const std::vector<TexturePtr> streaks_;
  struct Star {
    std::shared_ptr<Image> image;
    Point place;
  };
  std::vector<Star> stars_;
  Point drift_, drifted_;
  size_t speed_ = 0;
};

}  // namespace quennary
