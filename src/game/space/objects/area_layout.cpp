#include "game/space/objects/area_layout.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace quennary {
namespace {

constexpr int kRimStep = 100, kLargestRock = 100, kSmallestRock = 11, kPatternCell = 100;
constexpr double kFitTolerance = 1.3;
// Against nonsense in a sector's record.
constexpr double kLargestArea = 10'000;
constexpr int kMostPieces = 2000;

/// An even pattern in a cell of 100 by 100: each point's nearest neighbour is 8 to 12 away, also across the
/// edges of cells that lie side by side.
constexpr std::pair<int, int> ASTEROIDS_MAP[] = {
    {0, 49},  {0, 16},  {1, 27},  {2, 59},  {2, 37},  {2, 92},  {1, 71},  {2, 80},  {5, 3},   {7, 44},
    {9, 19},  {9, 67},  {12, 28}, {12, 84}, {13, 10}, {13, 38}, {14, 49}, {16, 2},  {16, 58}, {17, 77},
    {18, 20}, {19, 91}, {22, 8},  {22, 41}, {22, 52}, {23, 65}, {25, 0},  {25, 74}, {26, 29}, {28, 92},
    {29, 16}, {31, 54}, {32, 5},  {32, 65}, {32, 81}, {34, 41}, {35, 22}, {36, 73}, {37, 31}, {38, 90},
    {40, 0},  {42, 63}, {43, 17}, {43, 42}, {43, 54}, {44, 84}, {45, 7},  {46, 29}, {47, 73}, {47, 92},
    {49, 48}, {51, 0},  {52, 13}, {53, 85}, {54, 62}, {55, 39}, {56, 27}, {57, 71}, {60, 10}, {60, 19},
    {63, 51}, {64, 86}, {66, 0},  {66, 31}, {66, 40}, {68, 71}, {69, 9},  {69, 61}, {70, 21}, {72, 82},
    {74, 36}, {75, 52}, {77, 28}, {77, 90}, {78, 8},  {81, 16}, {82, 46}, {82, 64}, {84, 74}, {85, 84},
    {87, 7},  {87, 24}, {87, 38}, {92, 31}, {92, 79}, {92, 92}, {92, 66}, {89, 51}, {23, 83}, {82, 0},
    {92, 14}};

/// The other coordinate of an ellipse's point; not a number beyond its end.
double onEllipse(double along, int length, int thickness) {
  const double half = length / 2;
  return std::sqrt(1 - along * along / (half * half)) * thickness / 2;
}

int wholeOrZero(double number) { return std::isfinite(number) ? int(number) : 0; }

}  // namespace

std::vector<AsteroidInfo> generateOuterCirclePositions(int width, int height, int size, Random& chance) {
  // Walks the quarter of positive x and y, each step along the axis in which the rim runs there.
  int x = size / 2, y = wholeOrZero(onEllipse(x, width, height));
  std::map<std::pair<int, int>, AsteroidInfo> quarter{{{x, y}, {double(x), double(y)}}};
  while (x < width / 2.0 && x > 0 && y > 0) {
    const double nextX = onEllipse(y - size, height, width), nextY = onEllipse(x + size, width, height);
    const bool alongX = nextX - x > y - nextY;
    x = alongX ? x + kRimStep : wholeOrZero(nextX);
    y = alongX ? wholeOrZero(nextY) : y - kRimStep;
    if (x > width / 2.0 || x < 0 || y < 0) break;
    const double offset = chance.real() * size;
    quarter[{x, y}] = {x + (alongX ? 0 : offset), y + (alongX ? offset : 0)};
  }

  // Places close to an axis aren't mirrored, or two rocks would overlap there.
  std::vector<AsteroidInfo> rim;
  for (const auto& [key, place] : quarter) {
    rim.push_back(place);
    if (int(place.x) + place.x > size) rim.push_back({-std::trunc(place.x), place.y});
  }
  for (const AsteroidInfo& place : std::vector(rim))
    if (int(place.y) + place.y > kRimStep) rim.push_back({place.x, -std::trunc(place.y)});
  return rim;
}

bool isRectangleInEllipse(const AsteroidInfo& centre, int side, int width, int height) {
  const double angle = centre.rotation * std::numbers::pi / 180, half = side / 2.0;
  for (const double across : {-half, half})
    for (const double down : {-half, half}) {
      const double x = (centre.x + across * std::cos(angle) - down * std::sin(angle)) / (width / 2.0);
      const double y = (centre.y + across * std::sin(angle) + down * std::cos(angle)) / (height / 2.0);
      if (!(x * x + y * y <= kFitTolerance)) return false;
    }
  return true;
}

AsteroidsInfoGenerator::AsteroidsInfoGenerator(int width, int height, int size, Random& chance)
    : chance_(chance), rim_(generateOuterCirclePositions(width - size, height - size, size, chance)) {
  const double columns = width / 1000.0 + 1, rows = height / 1000.0 + 1, scale = size / 10.0;
  for (const auto& [x, y] : ASTEROIDS_MAP)
    for (int i = 0; i < columns; ++i)
      for (int j = 0; j < rows; ++j)
        fill_.push_back(
            {(kPatternCell * (i - columns / 2) + x) * scale, (kPatternCell * (j - rows / 2) + y) * scale});
}

std::optional<AsteroidInfo> AsteroidsInfoGenerator::getPosition() {
  std::vector<AsteroidInfo>& places = rim_.empty() ? fill_ : rim_;
  if (places.empty()) return std::nullopt;
  std::swap(places[size_t(chance_.whole(0, int(places.size()) - 1))], places.back());
  const AsteroidInfo taken = places.back();
  places.pop_back();
  return taken;
}

int maxTextureSize(double width, double height) {
  return int(std::clamp<double>(std::min(width, height) / 5, 0, kLargestRock));
}

std::vector<AsteroidInfo> layOutBelt(double width, double height, int density, Random& chance) {
  std::vector<AsteroidInfo> rocks;
  if (!(width <= kLargestArea && height <= kLargestArea)) return rocks;
  const int size = maxTextureSize(width, height);
  if (size < kSmallestRock) return rocks;
  AsteroidsInfoGenerator places(int(width), int(height), size, chance);
  while (int(rocks.size()) < std::min(density, kMostPieces) && places.length() > 0) {
    AsteroidInfo place = *places.getPosition();
    place.rotation = chance.whole(0, 360);
    // Rocks inside keep clear of those on the rim.
    const double margin = places.circleLength() > 0 ? size : -1.6 * size;
    if (isRectangleInEllipse(place, size, int(width + margin), int(height + margin))) rocks.push_back(place);
  }
  return rocks;
}

std::vector<CloudDisc> layOutClouds(float width, float height, int density) {
  const float length = std::max(width, height), thickness = std::min(width, height) / 2;
  const int count = std::min(density, kMostPieces);
  std::vector<CloudDisc> discs;
  for (int i = 1; i <= count; ++i) {
    const float along = (float(i) / float(count + 1) - 0.5f) * length, part = along / (length / 2);
    const float radius = std::min(thickness * std::sqrt(1 - part * part), length / 2 - std::abs(along));
    if (radius >= 1) discs.push_back({height >= width ? Point{0, along} : Point{along, 0}, radius});
  }
  return discs;
}

}  // namespace quennary
