#pragma once

#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// The small countdown of a wave beside the minimap. It is seen while a wave runs in the player's sector and
/// neither the announcer nor the big display tells of it. A tap opens the big display.
class UIWaveTimer {
 public:
  explicit UIWaveTimer(std::shared_ptr<ClipSprite> art);

 private:
  void refresh();

  const std::shared_ptr<ClipSprite> art_;
  Scope scope_;
};

/// Fills what the announcer and the big display share: "wavecount", "timecount" and the material in "as1".
/// The countdown runs as long as the scope.
void showWaveFacts(Scope& scope, const std::shared_ptr<ClipSprite>& panel);

}  // namespace quennary
