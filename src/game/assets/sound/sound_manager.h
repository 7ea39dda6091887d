#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/random.h"
#include "base/signal.h"
#include "game/assets/storage/content_files.h"
#include "game/core/text_map.h"
#include "platform/sound.h"

namespace quennary {

class Engine;

/// The game's short sounds, by name. A sound is loaded when it is first asked for, and whoever asked is heard
/// as soon as it is there. Those that are heard all the time have further versions, which follow. Of the same
/// sound again and again in a short time the four loudest are heard, and a whole volley hardly louder than
/// one shot, so that a battle doesn't turn into noise. Those that were not heard for long are decoded anew
/// when they are next asked for.
class SoundManager {
 public:
  static constexpr double LOW_VOLUME = 0.3, MID_VOLUME = 0.5, FULL_VOLUME = 0.8, MAX_VOLUME = 1;

  SoundManager(Engine& engine, ContentStore& content);

  /// `delay` in seconds.
  void play(std::string_view name, double volume = 1, double delay = 0);
  Signal<std::string_view, double> requested;  ///< by play(), whether or not it can be heard
  /// So many times one after another.
  void loop(std::string_view name, double volume = 1, int count = 2);
  void stop(std::string_view name);  ///< the one that was begun last
  void stopAll();
  /// Loads these anew when they are next asked for.
  void refresh(const ContentPaths& files);

  /// Of everything that sounds, music included, in percent. At 0 nothing new begins either.
  void setVolume(int percent = 100);
  /// Whether the player wants effects.
  void setEffects(bool on);
  /// For sounds in space: quieter with the distance to the middle of the screen.
  double spaceVolume(double distance) const;

  // No caller in the game.
  void fadeTo(std::string_view name, double volume);  ///< the one that was begun last, within a second

 private:
  struct Waiting {
    double volume;
    int times;
  };
  struct Begun {
    double time;  // running seconds
    double volume;
    std::shared_ptr<Playing> sound;
  };
  struct Effect {
    std::vector<SoundPtr> versions;  // those that have come
    size_t last = 0;                 // which was played
    uint64_t used = 0;               // a counter, for finding the least recently used sound
    std::vector<Waiting> waiting;
    bool onItsWay = false;
    std::shared_ptr<Playing> latest;
    std::vector<Begun> begun;  // in the last moments
  };

  Effect* find(std::string_view name, const Waiting* request);
  void load(const std::string& name, size_t number = 1);
  void start(Effect& effect, const Waiting& how);
  bool makeRoom(Effect& effect, Speaker::Play& play);
  void forgetOldest();
  bool silent() const { return !effects_ || muted_; }

  Engine& engine_;
  ContentStore& content_;
  TextMap<Effect> all_;
  uint64_t uses_ = 0;
  bool effects_ = true, muted_ = false;
  Random random_;
  Scope scope_;
};

}  // namespace quennary
