/*
 * Draws the shop's pictures from plain shapes, without image files for the goods. shopPicture()
 * picks a drawing function by kind and passes it the rarity colour; ships also look up their
 * outline in a table of hulls. The finished shape is turned into an image by snapshot(), scaled to
 * the box asked for and laid over a soft glow. Within a drawing the order of calls matters, since
 * later shapes cover earlier ones and fill and outline stay set until changed.
 */
#include "app/gallery/samples.h"
#include "app/gallery/shop_items.h"
#include "controls/theme.h"
#include "display/snapshot.h"

namespace quennary {
namespace {

using Kind = ShopItem::Kind;

/// One side of a ship that flies to the right, seen from above; the other one mirrors it.
struct Hull {
  const char* name;
  // Points lie on the side where y is negative. Stripes are painted over the wings in the item's
  // colour.
  std::vector<std::vector<Point>> wings, stripes;
  // Runs from tail to nose, beginning and ending on the middle line at y = 0, so that drawShip()
  // can close it with its mirror image.
  std::vector<Point> body;
  std::vector<float> engines;  // how far from the middle
  // Both are places along the ship: where the engines sit and where the middle of the canopy is.
  float tail, canopy;
};

// Each name must be the beginning of a ship's name in the shop's table.
const Hull kHulls[] = {
    {"Warden",
     {{{-38, -14}, {-32, -29}, {12, -29}, {26, -14}}},
     {{{-32, -29}, {12, -29}, {16, -24}, {-34, -24}}},
     {{-46, 0}, {-46, -13}, {-20, -18}, {22, -16}, {44, -8}, {50, 0}},
     {4, 10},
     -46,
     22},
    {"Kestrel",
     {{{-46, -27}, {-34, -27}, {14, -5}, {-32, -5}}},
     {{{-46, -27}, {-34, -27}, {-21, -21}, {-43, -21}}},
     {{-42, 0}, {-42, -6}, {0, -8}, {52, -1.5f}, {52, 0}},
     {3},
     -42,
     8},
    {"Old Mule",
     {{{-40, -27}, {-14, -27}, {-14, -8}, {-40, -8}}, {{-10, -27}, {16, -27}, {16, -8}, {-10, -8}}},
     {{{-40, -22}, {-14, -22}, {-14, -17}, {-40, -17}}, {{-10, -22}, {16, -22}, {16, -17}, {-10, -17}}},
     {{-50, 0}, {-50, -9}, {30, -9}, {44, -12}, {50, -5}, {50, 0}},
     {4},
     -50,
     36},
    {"Lantern",
     {{{4, -10}, {10, -26}, {22, -30}, {20, -10}}, {{-36, -6}, {-44, -18}, {-32, -18}, {-20, -6}}},
     {{{10, -26}, {22, -30}, {21.5f, -24}, {8, -21}}},
     {{-40, 0}, {-38, -6}, {0, -7}, {14, -13}, {34, -12}, {46, 0}},
     {3},
     -39,
     26},
    {"Vesper",
     {{{-36, -8}, {-26, -26}, {38, -32}, {42, -28}, {0, -20}, {8, -8}}},
     {{{-26, -26}, {10, -29.4f}, {4, -24.5f}, {-28, -21}}},
     {{-44, 0}, {-44, -10}, {-10, -14}, {30, -9}, {46, 0}},
     {3, 8},
     -44,
     12},
    {"Halcyon",
     {{{-48, -10}, {-40, -32}, {-20, -32}, {-4, -10}}, {{6, -8}, {12, -22}, {26, -22}, {34, -8}}},
     {{{-40, -32}, {-20, -32}, {-16, -27}, {-42, -27}}, {{12, -22}, {26, -22}, {28, -18}, {10, -18}}},
     {{-54, 0}, {-54, -8}, {-40, -13}, {10, -11}, {40, -7}, {60, -1}, {60, 0}},
     {2.5f, 8},
     -54,
     18}};

/// All makes of a model share its hull.
const Hull& hullOf(std::string_view name) {
  // Compares beginnings, so "Kestrel III" finds Kestrel. A name that fits none gets the first
  // hull.
  for (const Hull& hull : kHulls)
    if (name.starts_with(hull.name)) return hull;
  return kHulls[0];
}

// Paints from the bottom up: wings, stripes, engines, body, canopy. The body comes late to cover
// the inner ends of the wings and the front of the engines.
void drawShip(Shape& shape, const Hull& hull, Rgb color) {
  const auto both = [&](const std::vector<Point>& side) {
    std::vector<Point> other = side;
    for (Point& point : other) point.y = -point.y;
    shape.polygon(side).polygon(other);
  };
  shape.outline(1, 0x0A0D12);
  shape.fillDown({0x8F99A4}, {0x414A56});
  for (const auto& wing : hull.wings) both(wing);
  shape.noOutline().fillDown({theme::mixed(color, kWhite, 0.25f)}, {theme::mixed(color, 0, 0.25f)});
  for (const auto& stripe : hull.stripes) both(stripe);
  shape.fill(0xFFD9A0);
  // Each distance gives a pair: 4 and 10 make four engines, at y = -4, 4, -10 and 10.
  for (const float engine : hull.engines)
    for (const float side : {-engine, engine}) shape.rect({hull.tail - 5, side - 1.8f, 6, 3.6f});
  std::vector<Point> whole = hull.body;
  // Walks back from nose to tail with y negated, so the outline closes as one polygon. Points on
  // the middle line are skipped, as they would come twice: Warden's 6 points become 10.
  for (size_t i = hull.body.size(); i-- > 0;)
    if (hull.body[i].y != 0) whole.push_back({hull.body[i].x, -hull.body[i].y});
  shape.outline(1, 0x0A0D12).fillDown({0xE4E0D6}, {0x6E6A66}).polygon(whole);
  shape.noOutline().fillDown({0x8CDCFF}, {0x13304A}).ellipse({hull.canopy, 0}, {8, 3.4f});
}

void drawWeapon(Shape& shape, std::string_view name, Rgb color) {
  const Tone light{theme::mixed(color, kWhite, 0.45f)}, dark{theme::mixed(color, 0x101820, 0.55f)};
  shape.outline(1.5f, 0x05080E).fillDown(light, dark);
  // The name decides the barrels, and one that fits no case gets two equal ones. Hornet's six
  // tubes stand in three columns at x = 58, 73 and 88 and two rows at y = 16 and 34.
  if (name.starts_with("Needle"))
    shape.rect({40, 17, 62, 5}).rect({40, 25, 44, 8});
  else if (name.starts_with("Hornet"))
    for (int i = 0; i < 6; ++i) shape.circle({58 + float(i / 2) * 15, 16 + float(i % 2) * 18}, 7.5f);
  else if (name.starts_with("Sunlance"))
    shape.polygon({{40, 20}, {84, 8}, {84, 42}, {40, 30}}).ellipse({86, 25}, {7, 18});
  else
    shape.rect({34, 14, 62, 9}).rect({34, 27, 62, 9});
  // Drawn after the barrels, so that the housing hides their back ends.
  shape.fillDown({0xB4C2C6}, {0x4A5864}).rect({8, 8, 44, 34}, Corners::cut(8, 0, 0, 8));
  shape.noOutline().fill(color).rect({16, 21, 26, 8}, Corners::cut(0, 0, 4, 0));
}

void drawDevice(Shape& shape, std::string_view name, Rgb color) {
  const auto hexagon = [](Point middle, float radius) {
    std::vector<Point> corners;
    // 1.0472 is a sixth of a full turn in radians; the first corner lies straight to the right.
    for (int i = 0; i < 6; ++i)
      corners.push_back(middle + Point{std::cos(float(i) * 1.0472f), std::sin(float(i) * 1.0472f)} * radius);
    return corners;
  };
  const Point middle{50, 32};
  const Rgb bright = theme::mixed(color, kWhite, 0.5f);
  shape.outline(2, 0x05080E).fillDown({0xB4C2C6}, {0x4A5864}).polygon(hexagon(middle, 30));
  shape.fillDown({theme::mixed(color, 0, 0.7f)}, {theme::mixed(color, 0, 0.4f)}).polygon(hexagon(middle, 21));
  // The emblem goes on last: a cross, three nested arcs open to the left, a broken ring or, for
  // other names, a shield. The ring has six dashes of 0.6 radians at steps of 1.047, which leaves
  // gaps of about 0.45.
  if (name.starts_with("Patch"))
    shape.noOutline().fill(bright).rect({46, 21, 8, 22}).rect({39, 28, 22, 8});
  else if (name.starts_with("Long"))
    for (const float radius : {5.f, 10.f, 15.f}) shape.outline(2.5f, bright).arc(middle, radius, -0.9f, 0.9f);
  else if (name.starts_with("Ghost"))
    for (int i = 0; i < 6; ++i)
      shape.outline(3, bright).arc(middle, 11, float(i) * 1.047f, float(i) * 1.047f + 0.6f);
  else
    shape.noOutline().fill(bright).polygon({{41, 23}, {50, 20}, {59, 23}, {57, 37}, {50, 44}, {43, 37}});
}

// All packs look alike but for the colour of the strap, which is centred on the box at x = 50.
void drawPack(Shape& shape, Rgb color) {
  shape.outline(1.5f, 0x05080E)
      .fillDown({0x7E9098}, {0x3A4650})
      .rect({14, 12, 72, 42}, Corners::cut(8, 0, 8, 0));
  shape.fillDown({theme::mixed(color, kWhite, 0.3f)}, {theme::mixed(color, 0, 0.3f)}).rect({42, 12, 16, 42});
  shape.noOutline().fill(0x05080E, 0.4f).rect({14, 26, 72, 2});
}

}  // namespace

DisplayObjectPtr shopPicture(Renderer& renderer, const ShopItem& item, Point size) {
  const auto all = make<Container>();
  const Rgb color = rarityColor(item.rarity);
  const auto light = all->add(make<Image>(samples::glow(128, color)));
  // The glow is centred but a little taller than the box, reaching past it by 5% at the top and
  // bottom.
  light->setSize(size.x * 0.9f, size.y * 1.1f);
  light->moveTo(size.x * 0.05f, -size.y * 0.05f);
  light->alpha = 0.35f;
  // Serves only as the source for the snapshot and is not added to the result.
  const auto drawn = make<Shape>();
  if (item.kind == Kind::ship)
    drawShip(*drawn, hullOf(item.name), color);
  else if (item.kind == Kind::weapon)
    drawWeapon(*drawn, item.name, color);
  else if (item.kind == Kind::device)
    drawDevice(*drawn, item.name, color);
  else
    drawPack(*drawn, color);
  const auto picture = all->add(make<Image>(snapshot(renderer, *drawn, 3)));
  // The tighter side decides. A picture of 100 x 60 in a box of 170 x 130 gets min(1.36, 1.82) =
  // 1.36. Small drawings are enlarged too.
  const float scale = std::min(size.x * 0.8f / picture->width(), size.y * 0.84f / picture->height());
  picture->setScale(scale);
  // Comes after setScale(), since the centring needs the scaled width and height.
  picture->moveTo((size.x - picture->width()) / 2, (size.y - picture->height()) / 2);
  all->touchable = false;
  return all;
}

}  // namespace quennary
