/*
 * Shows the ways an Image can present a texture, on nine cards. panelTexture() draws a small panel
 * once and takes a snapshot of it, and several cards share the result, so that they differ only in
 * how they stretch or repeat it. The other textures are samples or a snapshot of a badge. The
 * moving cards run on tweens that are tied to the page's scope.
 */
#include "display/image.h"

#include <numbers>

#include "app/gallery/cards.h"
#include "app/gallery/samples.h"
#include "controls/theme.h"
#include "display/snapshot.h"

namespace quennary {
namespace {

/// A panel with corners, an edge and a pattern that shows how it is stretched.
TexturePtr panelTexture(Renderer& renderer) {
  const auto drawn = make<Shape>();
  drawn->fillDown({theme::kRaised}, {theme::kPanel})
      .outline(2, theme::kAccent)
      .rect({0, 0, 64, 48}, Corners::cut(14, 0, 14, 0));
  // The outline would otherwise go on from the panel, as the gold does for the second mark. That
  // mark is the first one turned by half around the centre (32, 24): (18, 6) becomes (46, 42).
  drawn->noOutline().fill(theme::kGold).polygon({{18, 6}, {30, 6}, {26, 10}, {14, 10}});
  drawn->polygon({{46, 42}, {34, 42}, {38, 38}, {50, 38}});
  return snapshot(renderer, *drawn, 2);
}

}  // namespace

void showImages(PageContext& context) {
  FrameClock& motion = context.engine.motion;
  Renderer& renderer = context.engine.renderer;
  Cards cards(context, "Images", "One texture, shown as it is, stretched where it may be, repeated or cut.",
              3, 3);
  const float wide = cards.width, high = cards.height;
  const TexturePtr panel = panelTexture(renderer), sky = samples::stars(256);
  const auto put = [&](std::string_view title, std::string_view call, const TexturePtr& texture) {
    return cards.next(title, call).add(make<Image>(texture));
  };

  put("As it is", "make<Image>(texture)", panel)->moveTo((wide - 64) / 2, (high - 48) / 2);
  put("Stretched", "setSize(width, height)", panel)->setSize(wide, high - 8);
  const auto nine = put("Nine parts", "setGrid({16, 16, 32, 16})", panel);
  // Leaves a border of 16 on each side of the 64 x 48 panel, enough for its corners cut by 14.
  // Only the middle takes up the change: 38 wide at a width of 70, 268 at 300.
  nine->setGrid({16, 16, 32, 16});
  nine->setSize(70, 50);
  motion.tween(context.scope, nine, 1.5)
      .to("width", wide)
      .to("height", high - 8)
      .ease(Ease::quadInOut)
      .yoyo();

  const auto three = put("Three parts", "setGrid({32, 0, 0, 0})", panel);
  // No width at x = 32: the two halves keep their shape, and the line between them fills the rest,
  // 6 at a width of 70.
  three->setGrid({32, 0, 0, 0});
  three->y = (high - 48) / 2;
  three->setSize(70, 48);
  motion.tween(context.scope, three, 1.5).to("width", wide).ease(Ease::quadInOut).yoyo();
  const auto tiles = put("Repeated", "setTiles()", panel);
  tiles->setTiles();
  tiles->setSize(wide, high - 8);
  const auto drift = put("Drifting", "setTileOffset(x, y)", sky);
  drift->setTiles();
  drift->setSize(wide, high - 8);
  // Ends one texture size further in both directions, where the pattern looks as it did at the
  // start, so the repeat shows no jump. An even speed hides the seam as well.
  motion.tween(context.scope, drift, 8)
      .change(0, 1, [=](double part) { drift->setTileOffset(float(part) * 256, float(part) * 256); })
      .ease(Ease::linear)
      .repeat(0);

  const auto cut = put("Cut", "tween: clipWidth", samples::ship(renderer, theme::kFaction1));
  cut->setScale(2);
  cut->moveTo((wide - cut->width()) / 2, (high - cut->height()) / 2);
  motion.tween(context.scope, cut, 1.8).from("clipWidth", 0).to("clipWidth", 84).ease(Ease::quadInOut).yoyo();

  Container& turned = cards.next("Turned and mirrored", "rotation, scaleX = -1");
  const TexturePtr ship = samples::ship(renderer, theme::kFaction2);
  for (int i = 0; i < 3; ++i) {
    const auto each = turned.add(make<Image>(ship));
    // Turning and mirroring then happen around the middle; otherwise the mirrored ship would flip
    // over to the left of its place.
    each->centrePivot();
    each->setScale(0.8f);
    each->moveTo(wide * (0.2f + 0.3f * float(i)), high / 2);
    if (i == 1)
      motion.tween(context.scope, each, 5).to("rotation", 2 * std::numbers::pi).ease(Ease::linear).repeat(0);
    if (i == 2) each->scaleX = -0.8f;
  }

  // Many parts become one picture, which then costs as much as any.
  Container& kept = cards.next("Snapshot", "snapshot(renderer, object)");
  // Never added to the page: it is only drawn into the texture that the five images below share.
  const auto badge = make<Container>();
  badge->add(make<Shape>())
      ->fillDown({theme::kFaction1}, {0x801808})
      .outline(2, theme::kText)
      .rect({0, 0, 90, 34}, Corners::round(17));
  badge->add(make<TextField>(90.f, 34.f, "ACE", theme::heading(20, theme::kText, Align::centre)))->y = 4;
  const TexturePtr picture = snapshot(renderer, *badge, 2);
  for (int i = 0; i < 5; ++i) {
    const auto copy = kept.add(make<Image>(picture));
    copy->centrePivot();
    copy->moveTo(wide * (0.12f + 0.18f * float(i)), high * (i % 2 ? 0.7f : 0.3f));
    copy->rotation = 0.2f * float(i - 2);
    copy->setScale(0.5f + 0.08f * float(i));
  }
}

}  // namespace quennary
