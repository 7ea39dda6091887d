/*
 * Fills a gallery page with cards for the pictures of the static texture table, sorted into four
 * tabs. Picking a tab runs fill() in buildShips, which asks pictures() for the names of that sort
 * and puts them into a collection shared with the list. The list shows them through PictureCard
 * rows, and a row requests the frames for its name when it is given one.
 */
#include <fmt/format.h>

#include "app/gallery/content.h"
#include "controls/list.h"
#include "controls/tab_bar.h"
#include "controls/theme.h"
#include "display/image.h"

namespace quennary {
namespace {

constexpr float kCell = 190, kShipsMargin = 24, kShipsTop = 96;

// The order matches the tab labels in buildShips, since fill() casts the tab index straight to
// this type.
enum class Show { ships, turning, moving, still };

/// A picture of the world on a piece of sky, turning or moving if it can.
class PictureCard final : public ItemRow<std::string> {
 public:
  PictureCard(Engine& engine, TextureLibrary& textures)
      : textures_(textures), clip_(make<FrameClip>(FrameClip::Frames{})) {
    theme::dress(*this);
    setSize(kCell, kCell + 26);
    const auto middle = add(make<LayoutGroup>(), {.top = 0, .across = 0});
    middle->setSize(kCell, kCell);
    middle->add(clip_, {.free = true});
    engine.motion.add(clip_);
    TextStyle style = theme::text(15, theme::kQuiet, Align::centre);
    style.wrap = false, style.shrink = true;
    label_ = add(theme::label("", style, kCell - 12), {.bottom = 4, .across = 0});
  }

 private:
  // Hides the clip until the frames arrive, so that a card given a new name does not show the old
  // picture above it.
  void show(const std::string& name) override {
    label_->setText(name);
    clip_->visible = false;
    textures_.createAtlas(shown, name, [this](const FramesPtr& frames) {
      clip_->setFrames(*frames);
      // 48 frames at 12 per second take 4 seconds to go round; other sets run at 24.
      clip_->perSecond = frames->size() == 48 ? 12 : 24;
      clip_->visible = true;
      const float width = frames->front()->width(), height = frames->front()->height();
      // Shrinks but does not enlarge: frames of 364 x 200 get 182 / 364 = 0.5 and land at (4, 45)
      // in the cell of 190.
      clip_->setScale(std::min(1.f, (kCell - 8) / std::max(width, height)));
      clip_->moveTo((kCell - width * clip_->scaleX) / 2, (kCell - height * clip_->scaleX) / 2);
    });
  }
  void leave() override { clip_->setFrames({}); }

  TextureLibrary& textures_;
  std::shared_ptr<FrameClip> clip_;
  std::shared_ptr<TextField> label_;
};

std::vector<std::string> pictures(const StaticTextureAtlas& table, Show which) {
  std::vector<std::string> names;
  for (const StaticTextureAtlas::Atlas& atlas : table.atlases())
    for (const auto& [name, records] : atlas.pictures) {
      const size_t count = records.size();
      const Show kind = count == 48 ? (atlas.demand ? Show::ships : Show::turning)
                        : count > 1 ? Show::moving
                                    : Show::still;
      // A name may occur in more than one atlas. It counts only in the one that find() leads to,
      // so it is not listed twice.
      if (kind == which && table.atlases()[table.find(name)->atlas].name == atlas.name) names.push_back(name);
    }
  return names;
}

void buildShips(PageContext context, GalleryContent& content) {
  TextureLibrary& textures = content.assets().textures;
  const float wide = context.width - 2 * kShipsMargin;
  const auto tabs = context.area.add(theme::tabs({"Ships", "Others that turn", "Moving", "Still"}));
  tabs->moveTo(kShipsMargin, 16);
  const auto about = context.area.add(theme::label("", theme::text(17, theme::kQuiet), wide));
  about->moveTo(kShipsMargin, 68);

  const auto names = std::make_shared<Collection<std::string>>();
  const auto list = context.area.add(
      make<List<std::string>>(ListLines{.lanes = 0, .laneSize = kCell, .gap = 10, .laneGap = 10}));
  list->name = "cards";
  list->moveTo(kShipsMargin, kShipsTop);
  list->setSize(wide, context.height - kShipsTop);
  list->addRows("picture",
                [&engine = context.engine, &textures] { return make<PictureCard>(engine, textures); });
  list->setShade();
  list->setItems(names);

  const auto fill = [names, about, &textures, list](size_t tab) {
    list->scrollTo({});
    names->set(pictures(textures.table(), Show(tab)));
    about->setText(fmt::format("textures.createAtlas(scope, \"NAME\", ...): {} of them", names->size()));
  };
  // A raw pointer, because a shared one would let the tabs own themselves through their own
  // handler.
  tabs->onChanged(context.scope, [fill, tabs = tabs.get()] { fill(tabs->selected()); });
  fill(0);
}

}  // namespace

void showShips(PageContext& context) { context.content->open(context, buildShips); }

}  // namespace quennary
