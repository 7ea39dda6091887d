#pragma once

#include <array>
#include <memory>
#include <optional>
#include <unordered_set>
#include <vector>

#include "base/signal.h"
#include "display/display_object.h"

namespace quennary {

class Container;
class Engine;

/// The corner nearest to the wanted one at which something of this size lies on the screen and on none of the
/// others.
std::optional<Point> nearestFree(const Rect& wanted, Point screen, const std::vector<Rect>& obstacles);

/// The column at the left edge of the HUD, from the top down. Whoever adds something names its line here;
/// what stands below makes room.
enum class HudLine : uint8_t { status, experience, domination, raid, missions, count };

/// Owns the room on the screen: it knows what stands where, so that nothing of the interface has to know the
/// size of anything else. Elements of the HUD take room from the moment when their row makes them. Whatever
/// else appears asks here for free room near its place. Windows need not register.
///
/// All places are those of the screen. What is hidden takes no room, and neither does art that is turned.
/// What slides in takes the room in which it will stand.
class HudRoom {
 public:
  /// How an object takes the room in which it is drawn.
  enum class Kind {
    fixed,      ///< everything else keeps clear of it
    solid,      ///< the same, with all of its area, since its art turns
    fading,     ///< the same, but it fades out and takes no touches while a banner needs its place
    attached,   ///< points at its neighbour, so it never moves: it also fades for what is fixed there
    menu,       ///< in the world, beside what it belongs to: only later menus keep clear of it
    pressable,  ///< something in the world that waits for a press
  };

  /// `hud` is the layer of the elements.
  HudRoom(Engine& engine, const Container& hud);

  /// A part of an element may be added too, and no longer counts as a part of that element.
  void add(const DisplayObjectPtr& object, Kind kind = Kind::fixed);
  /// As long as the scope lives, the object stands free, as near to its place as possible. It leaves what is
  /// covered at once, and returns when room has been free for a moment. Of two such objects the later one
  /// gives way.
  void keepFree(Scope& scope, const DisplayObjectPtr& object, Kind kind = Kind::fixed);
  /// Keeps an element's art in its line of the column, below all that is seen of the lines above. How far it
  /// stands from the edge is its own affair.
  void stack(const DisplayObjectPtr& art, HudLine line);
  /// Keeps an element's art right of a neighbour, their middles level. `ground` is the part of it that counts
  /// if there is more around it.
  void standBeside(const DisplayObjectPtr& art, const DisplayObjectPtr& neighbour,
                   const DisplayObjectPtr& ground = {});
  /// A banner shows, or has gone (nullptr).
  void showBanner(const DisplayObjectPtr& banner) { banner_ = banner; }

  /// Where something of this size stands free, as near to its place as possible and always on the screen.
  /// `avoid` is left free too as far as there is room for that, what it names first the longest. What belongs
  /// to `own`, for which the room is, doesn't count. As long as it wants the same place it keeps the one it
  /// got, so that it doesn't follow its neighbours about while somebody presses it.
  Point find(const Rect& wanted, DisplayObject& own, const std::vector<Rect>& avoid = {});
  /// What is free from the middle of the screen to both sides, between these heights.
  Rect freeInRow(float top, float bottom, const DisplayObject* own = nullptr);
  /// The upper edge of the first thing below this line that won't give way, or that of the screen's end.
  float freeBelow(float left, float right, float top, const DisplayObject* own = nullptr);
  /// The lower edge of the last thing above this line, or 0.
  float freeAbove(float left, float right, float bottom);
  /// Where elements of the HUD are seen, as pieces.
  std::vector<Rect> elements();
  /// The open menus in the world.
  std::vector<Rect> menus();
  /// Whether a notice that lies over the HUD may stand there: no window, no banner and no open menu does.
  bool isFreeForNotice(const Rect& area, const DisplayObject& notice) const;
  /// Whether this object covers something that waits for a press.
  bool coversPressable(const DisplayObject& object);

  /// Whether one covers the other. Art is larger than what is seen of it, so a few units don't count.
  static bool overlap(const Rect& one, const Rect& other);
  /// The images of which an object is drawn, as they are seen now.
  static std::vector<Rect> piecesOf(const DisplayObject& object);

 private:
  struct Taker {
    std::weak_ptr<DisplayObject> object;
    Kind kind;
    bool givesWay = false;
  };
  struct Taken {
    const DisplayObject* taker;
    Kind kind;
    bool givesWay;
    Rect area;
  };

  struct Pair {
    std::weak_ptr<DisplayObject> art, neighbour, ground;
  };

  std::vector<Rect> ownPieces(const DisplayObject& object) const;
  void layOutColumn();
  const std::vector<Taken>& taken();
  std::vector<Rect> obstaclesOf(const DisplayObject* own);
  void stayFree(DisplayObject& object, Point rest);
  Point screen() const;
  bool isCovered(const DisplayObject& attached);
  void fade();

  Engine& engine_;
  const Container& hud_;
  std::array<std::weak_ptr<DisplayObject>, size_t(HudLine::count)> column_;
  std::vector<Pair> pairs_;
  std::vector<Taker> takers_;
  std::unordered_set<const DisplayObject*> own_;  // their objects, whose memory they keep from being reused
  std::vector<Taken> taken_;                      // as seen a moment ago
  Duration knownUntil_{0};
  std::weak_ptr<DisplayObject> banner_;
  Scope scope_;
};

}  // namespace quennary
