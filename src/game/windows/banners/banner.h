#pragma once

#include <functional>
#include <string>

#include "base/clock.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// Something that the game tells by itself while it goes on: a new level, a victory, the next wave. It shows
/// for a moment above the ship and takes no touches. Announcements decide when.
///
/// Its art may have parts that move in the same way in all banners: "band" opens from its middle, and what is
/// inside "words" slides in.
class Banner : public UIElementGpu {
 public:
  struct Options {
    std::string name;     ///< for scripts
    std::string art;      ///< a model
    std::string atlas{};  ///< the "_dynamic" atlas of that model, loaded first
    double stays = 3;     ///< seconds until it leaves
    int rank = 0;         ///< higher ones come first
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
  /// Its time is over, or a window has come: it has to go, and calls end() when it has.
  virtual void leave();

  Scope shown_;  ///< while it is on the screen

 private:
  friend class Announcements;
  void begin();
  void appear();
  void dismiss();

  const Options options_;
  bool leaving_ = false;
};

/// A banner that needs no class of its own.
class PlainBanner final : public Banner {
 public:
  using Fill = std::function<void(Scope& shown, const std::shared_ptr<ClipSprite>& art)>;

  /// `done` runs when it goes, unless the login has ended.
  PlainBanner(Options options, Fill fill, std::function<void()> done = {})
      : Banner(std::move(options)), fill_(std::move(fill)), done_(std::move(done)) {}

 private:
  void build() override { fill_(shown_, ui); }
  void leave() override {
    Banner::leave();
    if (done_) done_();
  }

  const Fill fill_;
  const std::function<void()> done_;
};

}  // namespace quennary
