#pragma once

#include <memory>
#include <string_view>

#include "base/random.h"
#include "base/scope.h"
#include "platform/sound.h"

namespace quennary {

class ContentStore;
class Engine;

/// The music, which follows what goes on: whoever changes the situation names it, and a track drawn for it
/// takes over softly. The situation named last always wins, however long its track takes to come; meanwhile
/// the old one plays on.
class MusicStream {
 public:
  enum State { LOADING, STATION, NEUTRAL, NEUTRAL_INSTANCE, PVP, FIGHT, FIGHT_INSTANCE, FIGHT_BOSS_INSTANCE };

  MusicStream(Engine& engine, ContentStore& content);
  ~MusicStream();

  void fade(State state);
  /// Whether the player wants music. While he doesn't, only the situation is remembered.
  void setMusicActive(bool active);
  bool active() const { return active_; }
  /// The track that plays; empty in silence.
  std::string_view track() const;

 private:
  struct Track;
  void begin();
  void start(const SoundPtr& sound);
  void fadeOut();

  Engine& engine_;
  ContentStore& content_;
  State state_ = LOADING;
  const char* drawn_ = nullptr;  // the situation's track; none before the first
  bool active_ = true;
  std::shared_ptr<Track> playing_;
  Random random_;
  Scope request_, scope_;
};

}  // namespace quennary
