#pragma once

#include <string>

#include "game/windows/ui_element.h"

namespace quennary {

/// A splash by which the game tells something while it goes on: a new level, an achievement, a victory. It
/// shows for a moment above the ship and takes no touches. Several come one after the other.
///
/// Its art may have parts that move in the same way in all banners: "band" opens from its middle, and what is
/// inside "words" slides in.
class Banner : public UIElementGpu {
 public:
  static constexpr Point kAboveShip{0, -172};  ///< from the middle of the screen

  struct Options {
    std::string name;     ///< for scripts
    std::string art;      ///< a model
    std::string atlas{};  ///< the "_dynamic" atlas of that model, loaded first
    double stays = 3;     ///< seconds until it leaves
    bool every = false;   ///< false: of those that wait under one name, only the newest is shown
  };

  /// Shows it when its turn comes.
  void announce();
  /// Takes it away at once, or out of the queue.
  void end();
  const Options& options() const { return options_; }

  DisplayObject* hit(Point) override { return nullptr; }

 protected:
  explicit Banner(Options options);
  /// Fills the art.
  virtual void build() = 0;
  /// Its time is over: it has to go, and calls end() when it has.
  virtual void leave();

  Scope shown_;  ///< while it is on the screen

 private:
  friend class Announcements;
  void begin();
  void appear();

  const Options options_;
};

}  // namespace quennary
