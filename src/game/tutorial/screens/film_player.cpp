/*
 * Plays a film by working out each actor's visibility, place and picture from time_. The
 * constructor lays the sky, one layer for each loaded picture and the border on top of each other,
 * then shows the first moment and asks for a call on each frame. cast() ties an actor to a part of
 * the recipe or to a loaded picture, and pose() places the actors that showMoment() finds due.
 */
#include "game/tutorial/screens/film_player.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>

#include "display/shape.h"
#include "game/assets/models/clip_sprite.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/player/base_player.h"

namespace quennary {
namespace {

constexpr float kFullTurn = 2 * std::numbers::pi_v<float>;
constexpr float kShotSeconds = 0.4f, kFilmFrameRate = 18, kSway = 3;
constexpr Rgb kFilmBorder = 0x4A6A8C;

// Rounds down, so negative turns wrap as well: -0.02 becomes 0.98.
float partOfTurn(float turns) { return turns - std::floor(turns); }

}  // namespace

FilmPlayer::FilmPlayer(ClipSprite& group, std::span<const FilmActor> actors) {
  const DisplayObjectPtr ground = group.part("ground");
  size_ = {ground->width(), ground->height()};
  setMask(localBounds());
  add(make<LoaderImage>("tutorials", "sky"));
  // The list is complete before any picture is requested, and the callbacks find their entry by
  // index.
  for (const FilmActor& actor : actors) cast_.push_back({&actor, nullptr, nullptr});
  for (size_t index = 0; index < cast_.size(); ++index) cast(index, group);
  add(make<Shape>())->noFill().outline(1, kFilmBorder).rect(localBounds());
  showMoment();
  onFrame(scope_, [this](double seconds) {
    time_ = std::fmod(time_ + float(seconds), kFilmSeconds);
    showMoment();
  });
}

void FilmPlayer::cast(size_t index, ClipSprite& group) {
  const FilmActor& actor = *cast_[index].actor;
  cast_[index].object = group.find(actor.art);
  // These actors are parts of the recipe and need no picture. The stick is named because its kind,
  // circling, is otherwise used for ships.
  if (actor.kind >= FilmActor::part || actor.art == "stick") return;
  const bool green = Global::basePlayer && Global::basePlayer->getFactionId() == 2;
  const std::string picture = fmt::format(fmt::runtime(actor.art), fmt::arg("side", green ? "G" : "R"),
                                          fmt::arg("colour", green ? "green" : "red"));
  // The layer is added now, so the depth follows the order of the actors and not the order in
  // which pictures arrive.
  Container& layer = *add(make<Container>());
  Global::textures->createAtlas(scope_, picture, [this, index, &layer](const FramesPtr& frames) {
    const auto image = layer.add(make<Image>(frames->front()));
    // A beam turns and stretches from its left end, anything else from its middle.
    image->alignPivot(cast_[index].actor->kind == FilmActor::beam ? 0 : 0.5f, 0.5f);
    image->setScale(cast_[index].actor->scale);
    image->visible = false;
    cast_[index].object = image;
    cast_[index].frames = frames;
  });
}

void FilmPlayer::showMoment() {
  // Several actors may take turns with one part, so all are hidden before any is shown.
  for (const Cast& cast : cast_)
    if (cast.object) cast.object->visible = false;
  for (const Cast& cast : cast_)
    if (cast.object && time_ >= cast.actor->appears && time_ < cast.actor->leaves) pose(cast);
}

void FilmPlayer::pose(const Cast& cast) const {
  const FilmActor& actor = *cast.actor;
  DisplayObject& object = *cast.object;
  object.visible = true;
  const float age = time_ - actor.appears;
  // An actor must arrive later than it appears, or this divides by zero.
  const float progress = std::min(1.f, age / (actor.arrives - actor.appears));
  // Starts and stops gently: a progress of 0.25 gives 0.16, and 0.5 gives 0.5.
  const float eased = progress * progress * (3 - 2 * progress);
  const Point from = placeOf(actor.from), to = placeOf(actor.to), way = to - from;
  const float frames = cast.frames ? float(cast.frames->size()) : 1;
  Point place = from + way * eased;
  // As a share of all frames. Long animations are slowed to whole runs, so that the film loops smoothly.
  float frame = std::max(1.f, std::round(kFilmSeconds * kFilmFrameRate / frames)) * time_ / kFilmSeconds;
  switch (actor.kind) {
    case FilmActor::ship:
      place.y += kSway * std::sin(kFullTurn * (2 * time_ / kFilmSeconds + actor.to.x));
      // Half a frame is added to round to the nearest heading. With 36 frames, -7 degrees gives
      // -0.2 + 0.5 - 0.5, or -0.2 of a frame, which wraps to frame 35.
      frame = actor.heading / 360 + 0.5f / frames;
      break;
    case FilmActor::circling: {
      // A stick points where the ship is going, which is a quarter turn ahead of where the ship is.
      const float angle = kFullTurn * (progress - (cast.frames ? 0.375f : 0.125f));
      place = from + Point{to.x * std::cos(angle), to.y * std::sin(angle)};
      frame = std::atan2(to.y * std::cos(angle), -to.x * std::sin(angle)) / kFullTurn + 0.5f / frames;
      break;
    }
    case FilmActor::once:
      // Needs arrives to be no earlier than leaves, since a progress of 1 would wrap to the first
      // frame.
      frame = progress;
      break;
    case FilmActor::shots:
      place = from + way * partOfTurn(age / kShotSeconds);
      object.rotation = std::atan2(way.y, way.x) + kFullTurn / 4;  // they are drawn flying upwards
      break;
    case FilmActor::beam:
      place = from;
      object.rotation = std::atan2(way.y, way.x);
      object.scaleX = std::hypot(way.x, way.y) / object.localBounds().width;
      break;
    case FilmActor::bar:
      object.scaleX = std::lerp(actor.from.x, actor.to.x, progress);
      // Bars and lamps return before moveTo(), which would take them from their place in the
      // recipe.
      return;
    case FilmActor::lamp:
      return;
    case FilmActor::looping:
    case FilmActor::part:
      break;
  }
  object.moveTo(place.x, place.y);
  if (cast.frames)
    static_cast<Image&>(object).setTexture(
        (*cast.frames)[size_t(partOfTurn(frame) * frames) % cast.frames->size()]);
}

}  // namespace quennary
