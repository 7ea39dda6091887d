#pragma once

#include <functional>

#include "game/assets/models/clip_sprite.h"
#include "game/progress/missions/mission.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/ui_window.h"

// The two pages of a mission, which the pop-up and the two windows share.
namespace quennary {

/// A running mission: its giver, text, tasks and reward.
struct MissionBriefing {
  static void chooseArt(UIWindow::Options& options, const Mission& mission);
  /// Guided missions have a start button, and those that begin with an explanation.
  static bool hasStartButton(const Mission& mission);
  /// The rows follow their tasks until the scope ends.
  static void fill(Scope& scope, ClipSprite& ui, const MissionPtr& mission, ServerRequest::Dialog skipDialog);
  /// Opens the explanation that belongs to a mission, if there is one.
  static void explain(const Mission& mission);
};

/// A complete mission: its giver congratulates, and the rewards pop up.
struct MissionCelebration {
  static void chooseArt(UIWindow::Options& options);
  /// Runs `show` after the closing talk of the mission's story, if it has one.
  static void afterTalk(const Mission& mission, std::function<void()> show);
  static void fill(Scope& scope, ClipSprite& ui, const Mission& mission);
  /// Asks the server for the reward. In space it leaves the art and flies to the HUD.
  static void collect(ClipSprite& ui, const Mission& mission);
};

}  // namespace quennary
