/*
 * Brings the art of the tutorial to life by the names of its children. animateTutorialArt() walks
 * a clip and starts what each name asks for, and makeTutorialPicture() loads a clip, hands it to
 * that walk and then sets up its timeline. The two call each other, since a clip may hold a
 * picture that is itself such a clip. The scope passed down is the one the tweens are bound to.
 */
#include "game/tutorial/screens/tutorial_picture.h"

#include "display/engine.h"
#include "display/text.h"
#include "display/timeline.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/tutorial/screens/film_player.h"
#include "game/tutorial/talks/talk_table.h"

namespace quennary {
namespace {

constexpr std::string_view kFilmPrefix = "film_", kPicturePrefix = "picture_", kCaptionPrefix = "cap_";
constexpr double kPictureFrameRate = 30, kTileSeconds = 0.9;
// 5 s at 30 frames a second make 150 frames, so a picture lasts as long as a film.
constexpr size_t kPictureFrames = size_t(kFilmSeconds * kPictureFrameRate);

/// A picture that shows one part first, and from a frame on another.
struct PictureChange {
  std::string_view picture;
  const char *first, *second;
  size_t frame;
};
// Frame 84 comes after 2.8 s.
constexpr PictureChange kPictureChanges[] = {{"TUTORIAL_ANIMATION_NUCLEAR_BROWSER", "text_0", "text_1", 84},
                                             {"TUTORIAL_ANIMATION_NUCLEAR_MOBILE", "text_0", "text_1", 84},
                                             {"crafting_animation", "refining", "producing", 94}};

/// A picture whose child runs between two frames.
struct BeaconRun {
  std::string_view picture;
  const char* child;
  size_t starts, stops;
};
// The right beacon is stopped in frame 0 and runs from frame 59 on, after the left one has stopped
// at 49.
constexpr BeaconRun kBeaconRuns[] = {{"left_beacon_animation", "beacon_left", 0, 49},
                                     {"right_beacon_animation", "beacon_right", 59, 0}};

// With three icons, each swells for 0.9 s and then rests for 1.8 s, so one is lit at a time. The
// swell is 0 at both ends and 1 halfway, where the icon has 1.14 times its size. An empty list
// never reaches the subtraction from size().
void lightInTurn(Scope& scope, const std::vector<DisplayObjectPtr>& icons) {
  for (size_t turn = 0; turn < icons.size(); ++turn)
    Global::engine->motion.tween(scope, icons[turn], kTileSeconds)
        .change(0, 1,
                [icon = icons[turn].get()](double progress) {
                  const auto swell = float(4 * progress * (1 - progress));
                  icon->setScale(1 + 0.14f * swell);
                  icon->brightness = 1 + 0.35f * swell;
                })
        .ease(Ease::linear)
        .delay(double(turn) * kTileSeconds)
        .repeat(0, double(icons.size() - 1) * kTileSeconds);
}

}  // namespace

// Additions go into the child group and not into the clip, whose children are being walked.
void animateTutorialArt(Scope& scope, ClipSprite& clip) {
  std::vector<DisplayObjectPtr> icons;
  for (const DisplayObjectPtr& child : clip.children()) {
    auto* const group = dynamic_cast<ClipSprite*>(child.get());
    const std::string_view name = child->name.text();
    if (name.starts_with(kCaptionPrefix))
      clip.text(name)->setText(std::string(name.substr(kCaptionPrefix.size())));
    // Captions are dealt with before this, as they need not be groups.
    if (!group) continue;
    // Placed beneath the recipe's own parts. A film's group also goes on to the last branch below,
    // so captions and tiles inside it work too.
    if (name.starts_with(kFilmPrefix))
      group->insert(make<FilmPlayer>(*group, actorsOfFilm(name.substr(kFilmPrefix.size()))), 0);
    if (name.starts_with(kPicturePrefix))
      group->add(makeTutorialPicture(scope, name.substr(kPicturePrefix.size())));
    else if (name.ends_with("_tile"))
      icons.push_back(group->part("icon"));
    else if (name == "faction" || name == "pirate")
      group->add(make<LoaderImage>("people", std::string(characterOf(name).figure) + "_head", true))
          ->setScale(0.5f);
    else
      animateTutorialArt(scope, *group);
  }
  // Comes after the loop because the rest between two turns depends on the number of icons.
  lightInTurn(scope, icons);
}

std::shared_ptr<ClipSprite> makeTutorialPicture(Scope& scope, std::string_view name) {
  if (!Global::classloader->has(name)) return nullptr;
  const auto picture = Global::classloader->getClip(name);
  picture->touchable = false;
  animateTutorialArt(scope, *picture);
  Timeline& timeline = Timeline::of(*picture);
  for (const PictureChange& change : kPictureChanges) {
    if (change.picture != name) continue;
    // Both parts are set in frame 0 as well, so the picture starts right whatever the clip shows
    // at first.
    timeline.showChild(0, change.first).showChild(0, change.second, false);
    timeline.showChild(change.frame, change.first, false).showChild(change.frame, change.second);
  }
  for (const BeaconRun& run : kBeaconRuns)
    if (run.picture == name) timeline.playChild(run.starts, run.child).stopChild(run.stops, run.child);
  timeline.play(kPictureFrames, kPictureFrameRate);
  return picture;
}

}  // namespace quennary
