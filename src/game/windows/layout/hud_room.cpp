#include "game/windows/layout/hud_room.h"

#include <algorithm>
#include <cmath>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/ui_window.h"

namespace quennary {
namespace {

constexpr float kShadow = 4;  // art is larger than what is seen of it
constexpr float kReturnMargin = 24;
constexpr Duration kReturnAfter = 1s;  // beside something that moves it would go to and fro
constexpr float kGap = 4;              // between neighbours in the column, in units of the HUD
constexpr Duration kKnown = 100ms;     // looking at every part of the HUD takes time
constexpr double kFadeSeconds = 0.18;

bool isFree(const Rect& area, const std::vector<Rect>& obstacles) {
  return std::ranges::none_of(obstacles, [&](const Rect& other) { return HudRoom::overlap(area, other); });
}

bool isShown(const DisplayObject& object) {
  if (!object.onStage()) return false;
  for (const DisplayObject* part = &object; part; part = part->parent())
    if (!part->visible || part->alpha == 0) return false;
  return true;
}

/// `skip` names objects that count for themselves.
template <class Skip>
void collectPieces(const DisplayObject& object, const Skip& skip, std::vector<Rect>& pieces) {
  if (!object.visible || object.alpha == 0) return;
  if (const auto* const container = dynamic_cast<const Container*>(&object)) {
    for (const DisplayObjectPtr& child : container->children())
      if (!skip(*child)) collectPieces(*child, skip, pieces);
  } else if (object.kind() == "image" && object.rotation == 0) {
    pieces.push_back(object.boundsIn(nullptr));
  }
}

Rect boundsOf(const std::vector<Rect>& pieces) {
  Rect all;
  for (const Rect& piece : pieces) all = all.joined(piece);
  return all;
}

/// The places along one side at which something of this length begins or ends at an obstacle, or where it was
/// wanted: the nearest first. Free room that is nearer to the wanted place than all of these doesn't exist.
std::vector<float> candidates(float wanted, float length, float end, const std::vector<Rect>& obstacles,
                              float Rect::*begin, float Rect::*size) {
  std::vector<float> all{wanted};
  for (const Rect& other : obstacles) {
    all.push_back(other.*begin - length);
    all.push_back(other.*begin + other.*size);
  }
  std::erase_if(all, [&](float place) { return place < 0 || place + length > end; });
  std::ranges::sort(all, {}, [wanted](float place) { return std::abs(place - wanted); });
  return all;
}

/// The last answer to whom room was found for.
struct Answer {
  Point wanted{-1, -1}, place;
};

/// By whole pixels, or letters and lines would blur.
void shift(DisplayObject& art, Point way) {
  const Container& around = *art.parent();
  const Point now = around.toStage({art.x, art.y});
  const Point place = around.fromStage({std::round(now.x + way.x), std::round(now.y + way.y)});
  art.moveTo(place.x, place.y);
}

/// A better place for an object that has given way, and since when it is free.
struct BetterPlace {
  Point place;
  Duration since{0};
};

struct Fading {
  bool away = false;
  Scope scope;
};

}  // namespace

std::optional<Point> nearestFree(const Rect& wanted, Point screen, const std::vector<Rect>& obstacles) {
  std::optional<Point> best;
  float distance = std::numeric_limits<float>::max();
  for (const float x : candidates(wanted.x, wanted.width, screen.x, obstacles, &Rect::x, &Rect::width)) {
    if (std::abs(x - wanted.x) >= distance) break;
    std::vector<Rect> column;
    std::ranges::copy_if(obstacles, std::back_inserter(column), [&](const Rect& other) {
      return HudRoom::overlap({x, other.y, wanted.width, other.height}, other);
    });
    for (const float y : candidates(wanted.y, wanted.height, screen.y, column, &Rect::y, &Rect::height)) {
      const float way = (Point{x, y} - Point{wanted.x, wanted.y}).length();
      if (way >= distance) break;
      if (!isFree({x, y, wanted.width, wanted.height}, column)) continue;
      best = {x, y};
      distance = way;
      break;
    }
  }
  return best;
}

HudRoom::HudRoom(Engine& engine, const Container& hud) : engine_(engine), hud_(hud) {
  engine.layout.connect(scope_, [this] {
    layOutColumn();
    fade();
  });
  engine.stage->resized.connect(scope_, [this] { knownUntil_ = {}; });
}

void HudRoom::add(const DisplayObjectPtr& object, Kind kind) {
  std::erase_if(takers_, [&](const Taker& other) {
    const DisplayObjectPtr alive = other.object.lock();
    return !alive || alive == object;
  });
  takers_.push_back({object, kind});
  own_.clear();
  for (const Taker& taker : takers_) own_.insert(taker.object.lock().get());
  knownUntil_ = {};
}

void HudRoom::keepFree(Scope& scope, const DisplayObjectPtr& object, Kind kind) {
  add(object, kind);
  takers_.back().givesWay = true;
  const Point rest{object->x, object->y};
  engine_.layout.connect(scope, [this, &object = *object, rest] { stayFree(object, rest); });
}

void HudRoom::stayFree(DisplayObject& object, Point rest) {
  const Rect area = isShown(object) ? boundsOf(piecesOf(object)) : Rect();
  if (area.empty()) return;
  const Container& around = *object.parent();
  const std::vector<Rect> obstacles = obstaclesOf(&object);
  const Point back = around.toStage(rest) - around.toStage({object.x, object.y});
  const Rect home{area.x + back.x, area.y + back.y, area.width, area.height};
  const bool isAway = back.length() > 1, stands = isFree(area, obstacles);
  if (stands && !isAway) return;
  const std::optional<Point> best = nearestFree(home, screen(), obstacles);
  if (!best || (*best - Point{area.x, area.y}).length() < 1) return;
  BetterPlace& better = object.companion<BetterPlace>();
  const Duration now = engine_.clock.now();
  if ((better.place - *best).length() > 1) better = {*best, now};
  if (stands && now - better.since < kReturnAfter) return;
  const Point place = *best - Point{home.x, home.y} + around.toStage(rest);
  const Point local = around.fromStage(place);
  object.moveTo(local.x, local.y);
  knownUntil_ = {};
}

void HudRoom::stack(const DisplayObjectPtr& art, HudLine line) { column_.at(size_t(line)) = art; }

void HudRoom::standBeside(const DisplayObjectPtr& art, const DisplayObjectPtr& neighbour,
                          const DisplayObjectPtr& ground) {
  std::erase_if(pairs_, [](const Pair& pair) { return pair.art.expired(); });
  pairs_.push_back({art, neighbour, ground ? ground : art});
}

void HudRoom::layOutColumn() {
  if (!isShown(hud_)) return;
  const float gap = kGap * Global::resizer->scaleOf(SCALEGROUP_HUD);
  float top = gap;
  DisplayObjectPtr above;
  for (const auto& line : column_) {
    const DisplayObjectPtr art = line.lock();
    if (!art || !isShown(*art)) continue;
    const Rect seen = above ? boundsOf(ownPieces(*above)) : Rect();
    if (!seen.empty()) top = seen.bottom() + gap;
    shift(*art, {0, top - art->toStage({}).y});
    above = art;
  }
  for (const Pair& pair : pairs_) {
    const DisplayObjectPtr art = pair.art.lock(), neighbour = pair.neighbour.lock(),
                           ground = pair.ground.lock();
    if (!art || !neighbour || !ground || !isShown(*art)) continue;
    const Rect seen = boundsOf(ownPieces(*neighbour)), own = boundsOf(ownPieces(*ground));
    if (!seen.empty()) shift(*art, {seen.right() + gap - own.x, seen.centre().y - own.centre().y});
  }
}

Point HudRoom::screen() const { return {engine_.stage->stageWidth(), engine_.stage->stageHeight()}; }

bool HudRoom::overlap(const Rect& one, const Rect& other) {
  const Rect both = one.common(other);
  return both.width > kShadow && both.height > kShadow;
}

std::vector<Rect> HudRoom::piecesOf(const DisplayObject& object) {
  std::vector<Rect> pieces;
  collectPieces(
      object, [](const DisplayObject&) { return false; }, pieces);
  return pieces;
}

std::vector<Rect> HudRoom::ownPieces(const DisplayObject& object) const {
  std::vector<Rect> pieces;
  collectPieces(
      object, [this](const DisplayObject& part) { return own_.contains(&part); }, pieces);
  return pieces;
}

const std::vector<HudRoom::Taken>& HudRoom::taken() {
  const Duration now = engine_.clock.now();
  if (now < knownUntil_) return taken_;
  knownUntil_ = now + kKnown;
  taken_.clear();
  for (const Taker& taker : takers_) {
    const DisplayObjectPtr object = taker.object.lock();
    if (!object || !isShown(*object)) continue;
    const bool whole = taker.kind == Kind::pressable || taker.kind == Kind::solid;
    std::vector<Rect> pieces = whole ? std::vector{object->boundsIn(nullptr)} : ownPieces(*object);
    const Kind kind = taker.kind == Kind::solid ? Kind::fixed : taker.kind;
    const Point slide = Global::resizer->tweenOffset(*object);
    for (Rect& piece : pieces) piece = {piece.x - slide.x, piece.y - slide.y, piece.width, piece.height};
    for (size_t i = 0; i < pieces.size(); ++i) {
      const auto holds = [&](const Rect& other) {
        return &other != &pieces[i] && other.joined(pieces[i]) == other &&
               (other != pieces[i] || &other < &pieces[i]);
      };
      if (std::ranges::none_of(pieces, holds))
        taken_.push_back({object.get(), kind, taker.givesWay, pieces[i]});
    }
  }
  return taken_;
}

std::vector<Rect> HudRoom::obstaclesOf(const DisplayObject* own) {
  const auto self =
      std::ranges::find(takers_, own, [](const Taker& taker) { return taker.object.lock().get(); });
  const bool isMenu = self != takers_.end() && self->kind == Kind::menu;
  const bool ownGivesWay = self != takers_.end() && self->givesWay;
  const bool isBanner = own && own == banner_.lock().get();
  std::vector<Rect> obstacles;
  bool before = true;  // own
  for (const auto& [taker, kind, givesWay, area] : taken()) {
    if (taker == own) before = false;
    if (taker == own || (kind == Kind::menu && !(isMenu && before)) || (kind != Kind::fixed && isBanner))
      continue;
    if (givesWay && ownGivesWay && !before) continue;
    obstacles.push_back(area);
  }
  if (isBanner) return obstacles;
  // Beside those that leave the game usable.
  for (const auto& window : UIWindow::openWindows())
    if (!window->options.modal && window->touchable && !(own && own->isInside(*window)))
      obstacles.push_back(boundsOf(piecesOf(*window)));
  return obstacles;
}

Point HudRoom::find(const Rect& wanted, DisplayObject& own, const std::vector<Rect>& avoid) {
  const Point all = screen();
  const Rect near{std::clamp(wanted.x, 0.f, std::max(0.f, all.x - wanted.width)),
                  std::clamp(wanted.y, 0.f, std::max(0.f, all.y - wanted.height)), wanted.width,
                  wanted.height};
  std::vector<Rect> obstacles = obstaclesOf(&own);
  obstacles.insert(obstacles.end(), avoid.begin(), avoid.end());
  Answer& last = own.companion<Answer>();
  const bool isSame = (last.wanted - Point{near.x, near.y}).length() < kReturnMargin / 4;
  if (isSame && isFree({last.place.x, last.place.y, near.width, near.height}, obstacles) &&
      !isFree(near.grown(kReturnMargin), obstacles))
    return last.place;
  std::optional<Point> place = nearestFree(near, all, obstacles);
  for (size_t left = avoid.size(); !place && left > 0; --left) {
    obstacles.pop_back();
    place = nearestFree(near, all, obstacles);
  }
  last = {{near.x, near.y}, place.value_or(Point{near.x, near.y})};
  return last.place;
}

Rect HudRoom::freeInRow(float top, float bottom, const DisplayObject* own) {
  const float middle = screen().x / 2;
  float left = 0, right = screen().x;
  for (const auto& [taker, kind, givesWay, area] : taken()) {
    if (taker == own || kind != Kind::fixed || area.y >= bottom || area.bottom() <= top) continue;
    if (area.centre().x < middle)
      left = std::max(left, area.right());
    else
      right = std::min(right, area.x);
  }
  return {left, top, right - left, bottom - top};
}

float HudRoom::freeBelow(float left, float right, float top, const DisplayObject* own) {
  float free = screen().y;
  for (const auto& [taker, kind, givesWay, area] : taken())
    if (taker != own && kind == Kind::fixed && !givesWay && area.x < right && area.right() > left &&
        area.y >= top)
      free = std::min(free, area.y);
  return free;
}

float HudRoom::freeAbove(float left, float right, float bottom) {
  float free = 0;
  for (const auto& [taker, kind, givesWay, area] : taken())
    if (kind != Kind::menu && kind != Kind::pressable && area.x < right && area.right() > left &&
        area.bottom() <= bottom)
      free = std::max(free, area.bottom());
  return free;
}

std::vector<Rect> HudRoom::elements() {
  std::vector<Rect> areas;
  for (const Taken& one : taken())
    if (one.kind == Kind::fixed) areas.push_back(one.area);
  return areas;
}

std::vector<Rect> HudRoom::menus() {
  std::vector<Rect> areas;
  for (const Taken& one : taken())
    if (one.kind == Kind::menu) areas.push_back(one.area);
  return areas;
}

bool HudRoom::isFreeForNotice(const Rect& area, const DisplayObject& notice) const {
  const auto covers = [&](const DisplayObject& object) {
    return &object != &notice && isShown(object) && overlap(object.boundsIn(nullptr), area);
  };
  const DisplayObjectPtr banner = banner_.lock();
  if (banner && covers(*banner)) return false;
  for (const Taker& taker : takers_) {
    // The menu lies among the windows while it is open.
    const DisplayObjectPtr element = taker.kind == Kind::fixed ? taker.object.lock() : nullptr;
    if (element && !element->isInside(hud_) && covers(*element)) return false;
  }
  return std::ranges::none_of(UIWindow::openWindows(), [&](const auto& window) { return covers(*window); });
}

bool HudRoom::coversPressable(const DisplayObject& object) {
  const std::vector<Rect> pieces = piecesOf(object);
  return std::ranges::any_of(taken(), [&](const Taken& other) {
    return other.kind == Kind::pressable && !isFree(other.area, pieces);
  });
}

/// What gives way will soon have left.
bool HudRoom::isCovered(const DisplayObject& attached) {
  if (!attached.visible || !attached.onStage()) return false;
  const Rect area = attached.boundsIn(nullptr);
  return std::ranges::any_of(taken(), [&](const Taken& other) {
    return other.kind == Kind::fixed && !other.givesWay && !attached.isInside(*other.taker) &&
           overlap(other.area, area);
  });
}

void HudRoom::fade() {
  const DisplayObjectPtr banner = banner_.lock();
  const std::vector<Rect> above = banner ? piecesOf(*banner) : std::vector<Rect>();
  for (const Taker& taker : takers_) {
    const bool attached = taker.kind == Kind::attached;
    const DisplayObjectPtr object = attached || taker.kind == Kind::fading ? taker.object.lock() : nullptr;
    if (!object) continue;
    Fading& fading = object->companion<Fading>();
    const bool away = (!above.empty() && (fading.away || !isFree(boundsOf(piecesOf(*object)), above))) ||
                      (attached && isCovered(*object));
    if (std::exchange(fading.away, away) == away) continue;
    object->touchable = !away;
    fading.scope.reset();
    engine_.motion.tween(fading.scope, object, kFadeSeconds).to("alpha", away ? 0 : 1);
  }
}

}  // namespace quennary
