#include <fmt/format.h>

#include "app/gallery/content.h"
#include "controls/list.h"
#include "controls/theme.h"
#include "controls/toggle_switch.h"

namespace quennary {
namespace {

constexpr float kSoundsMargin = 24, kSoundsTop = 150;

class SoundRow final : public ItemRow<std::string> {
 public:
  SoundRow() : ItemRow(row(0, {12, 9, 8, 9}, Vertical::middle)) {
    theme::dress(*this);
    TextStyle style = theme::text(16);
    style.wrap = false, style.shrink = true;
    label_ = add(theme::label("", style, 190));
  }

 private:
  void show(const std::string& name) override { label_->setText(name); }
  std::shared_ptr<TextField> label_;
};

void buildSounds(PageContext context, GalleryContent& content) {
  Assets& assets = content.assets();
  const float wide = context.width - 2 * kSoundsMargin;
  const auto about = context.area.add(theme::label("", theme::text(17, theme::kQuiet), wide));
  about->moveTo(kSoundsMargin, 14);

  // The music by what goes on.
  const auto states = context.area.add(make<LayoutGroup>(row(6, {}, Vertical::middle)));
  states->moveTo(kSoundsMargin, 46);
  const struct {
    const char* name;
    MusicStream::State state;
  } situations[] = {{"Loading", MusicStream::LOADING},
                    {"Station", MusicStream::STATION},
                    {"Neutral", MusicStream::NEUTRAL},
                    {"Instance", MusicStream::NEUTRAL_INSTANCE},
                    {"PvP", MusicStream::PVP},
                    {"Fight", MusicStream::FIGHT},
                    {"Raid", MusicStream::FIGHT_INSTANCE},
                    {"Boss", MusicStream::FIGHT_BOSS_INSTANCE}};
  for (const auto& [name, state] : situations) {
    const auto button = states->add(theme::button(name));
    button->name = name;
    TextStyle style = button->labelStyle();
    style.size = 13;
    button->setLabelStyle(style);
    button->setPadding({4, 0, 4, 0});
    button->setSize((wide - 6 * 8 - 100) / 8, 48);
    button->onTriggered(context.scope, [&assets, state = state] { assets.music.fade(state); });
  }
  const auto on = states->add(theme::toggleSwitch());
  on->setOn(assets.music.active());
  on->onChanged(context.scope, [&assets, on = on.get()] { assets.music.setMusicActive(on->on()); });

  const auto effects = std::make_shared<Collection<std::string>>();
  std::vector<std::string> names;
  constexpr std::string_view kFolder = "sounds/sfx/";
  for (const std::string& file : content.files())
    if (file.starts_with(kFolder))
      names.push_back(file.substr(kFolder.size(), file.size() - kFolder.size() - 4));
  effects->set(std::move(names));
  const auto list = context.area.add(
      make<List<std::string>>(ListLines{.lanes = 0, .laneSize = 210, .gap = 6, .laneGap = 6}));
  list->name = "effects";
  list->moveTo(kSoundsMargin, kSoundsTop - 40);
  list->setSize(wide, context.height - kSoundsTop + 40);
  list->addRows("sound", [] { return make<SoundRow>(); });
  list->setShade();
  list->setItems(effects);
  list->tapped.connect(context.scope,
                       [&assets, effects](size_t index) { assets.sounds.play((*effects)[index], 0.8); });

  context.area.onFrame(context.scope, [&assets, about, effects](double) {
    const std::string track(assets.music.track());
    const std::string text =
        fmt::format("{} effects. Music: {}", effects->size(), track.empty() ? "none" : track);
    if (text != about->text()) about->setText(text);
  });
}

}  // namespace

void showSounds(PageContext& context) { context.content->open(context, buildSounds); }

}  // namespace quennary
