#pragma once

#include <optional>
#include <vector>

#include "base/random.h"
#include "display/geometry.h"

// Where the rocks of a belt and the clouds of an effect area lie. All places are counted from the middle of
// the area's ellipse, along its own axes.
namespace quennary {

/// A place for one rock.
struct AsteroidInfo {
  double x = 0, y = 0;
  int rotation = 0;  ///< degrees
};

/// Places along the rim of an ellipse, about 100 units apart, for rocks of that size.
std::vector<AsteroidInfo> generateOuterCirclePositions(int width, int height, int size, Random& chance);

/// Whether a square, turned about its centre, lies in the ellipse. The test is generous by about a seventh.
bool isRectangleInEllipse(const AsteroidInfo& centre, int side, int width, int height);

/// Hands out the places of a belt in random order: first all of the rim, then those of an even pattern that
/// covers the whole ellipse and more.
class AsteroidsInfoGenerator {
 public:
  AsteroidsInfoGenerator(int width, int height, int size, Random& chance);

  std::optional<AsteroidInfo> getPosition();
  size_t length() const { return rim_.size() + fill_.size(); }
  size_t circleLength() const { return rim_.size(); }

 private:
  Random& chance_;
  std::vector<AsteroidInfo> rim_, fill_;
};

/// The size of a belt's rocks in world units. Each belt has its own, so a small one spoils no other.
int maxTextureSize(double width, double height);
/// Up to `density` rocks that fit into the belt.
std::vector<AsteroidInfo> layOutBelt(double width, double height, int density, Random& chance);

struct CloudDisc {
  Point centre;
  float radius;
};
/// A chain of discs along the longer axis, each as thick as the ellipse is there.
std::vector<CloudDisc> layOutClouds(float width, float height, int density);

}  // namespace quennary
