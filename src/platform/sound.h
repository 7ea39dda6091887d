#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/scope.h"

namespace quennary {

/// A sound that can be played, shared by all its plays.
struct Sound {
  int rate = 44100;
  int channels = 2;
  std::vector<int16_t> samples;  ///< interleaved
  std::string file;              ///< mp3, in place of samples; see Speaker::takesFiles()
  std::string name;              ///< for people who look into a recording
  double length = 0;             ///< of the file, in seconds
  double seconds() const {
    return file.empty() ? double(samples.size()) / (double(rate) * channels) : length;
  }
};
using SoundPtr = std::shared_ptr<const Sound>;

/// Reads an mp3 (or wav) file. Nothing, with a log line naming it, when it is broken or longer than ten
/// minutes. With `asFile` an mp3 file is only measured.
SoundPtr decodeSound(std::string_view bytes, std::string_view name, bool asFile = false);

/// A handle to a playing sound. Destroying the handle does not stop the sound.
class Playing {
 public:
  virtual ~Playing() = default;
  virtual void stop() = 0;  ///< fades over some milliseconds, without a click; no end notice
  virtual void setVolume(double volume) = 0;
  virtual double volume() const = 0;
  virtual double position() const = 0;  ///< seconds into the sound
  virtual bool playing() const = 0;
};

/// Plays any number of sounds at once. Time passes here, in poll(), and an output is only told what to play:
/// so without one (no device, headless, a page before its first click) everything goes on as if it were
/// heard, and an output that appears later joins in where the sounds are by then.
class Speaker {
 public:
  struct Play {
    double volume = 1;
    double from = 0;  ///< seconds into the sound
    int times = 1;    ///< 0: for ever
    double pitch = 1;
    std::function<void()> ended;  ///< called when it has played to its end, not when it is stopped
  };

  explicit Speaker(bool silent = false);
  ~Speaker();
  Speaker(const Speaker&) = delete;
  Speaker& operator=(const Speaker&) = delete;

  /// Whether mp3 files needn't be decoded, as the browser does that itself, or as nobody hears them.
  bool takesFiles() const;
  /// Cancelling a scope stops the sounds played with it. A null sound (an unreadable file) ends immediately.
  std::shared_ptr<Playing> play(Scope& scope, SoundPtr sound, Play how);
  void setVolume(double volume);  ///< the master volume
  /// Called each frame to report finished sounds. Without an output, time advances by these seconds.
  void poll(double passedSeconds);
  void pause(bool paused);

  /// Writes everything that sounds from now on into a wav file, in the game's time and also without a sound
  /// device, and beside it when each sound began (a .txt file of labels, as audio editors read them). An
  /// empty name ends the recording. False where it can't be done.
  bool record(const std::string& file);

 private:
  class Player;
  std::shared_ptr<Player> player_;
};

}  // namespace quennary
