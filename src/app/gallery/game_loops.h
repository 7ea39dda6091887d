#pragma once

#include <memory>

#include "app/gallery/gallery.h"
#include "game/core/global.h"
#include "game/core/loop.h"

namespace quennary {

/// The loops that the game's own controls move with, where no game runs.
class GameLoops {
 public:
  explicit GameLoops(Engine& engine) : loop_(60) {
    if (Global::loop) return;
    Global::engine = &engine;
    Global::loop = Global::constloop = &loop_;
    engine.frame.connect(scope_, [this](double seconds) { loop_.advance(seconds); });
  }
  ~GameLoops() {
    if (Global::loop == &loop_) Global::loop = Global::constloop = nullptr;
  }
  GameLoops(const GameLoops&) = delete;
  GameLoops& operator=(const GameLoops&) = delete;

  /// For as long as the page is there.
  static void run(const PageContext& context) {
    context.area.on(context.scope, "removed",
                    [loops = std::make_shared<GameLoops>(context.engine)](Event&) {});
  }

 private:
  Loop loop_;
  Scope scope_;
};

}  // namespace quennary
