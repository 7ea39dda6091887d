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

/// Decoded sound, shared by all its plays.
struct Sound {
  int rate = 44100;
  int channels = 2;
  std::vector<int16_t> samples;  ///< interleaved
  double seconds() const { return double(samples.size()) / (double(rate) * channels); }
};
using SoundPtr = std::shared_ptr<const Sound>;

/// Reads an mp3 (or wav) file. Nothing, with a log line naming it, when it is broken or longer than ten
/// minutes.
SoundPtr decodeSound(std::string_view bytes, std::string_view name);

/// One sound that is being heard. Letting go of it does not stop it.
class Playing {
 public:
  virtual ~Playing() = default;
  virtual void stop() = 0;  ///< fades over some milliseconds, without a click; no end notice
  virtual void setVolume(double volume) = 0;
  virtual double volume() const = 0;
  virtual double position() const = 0;  ///< seconds
  virtual bool playing() const = 0;
};

/// Mixes any number of sounds into the system's output. Without an output (no device, headless) everything
/// goes on as if it were heard: positions advance and ends are reported.
class Speaker {
 public:
  struct Play {
    double volume = 1;
    double from = 0;  ///< seconds into the sound
    int times = 1;    ///< 0: for ever
    double pitch = 1;
    std::function<void()> ended;  ///< when it has been heard to its end, not when stopped
  };

  explicit Speaker(bool silent = false);
  ~Speaker();
  std::shared_ptr<Playing> play(Scope& scope, SoundPtr sound, Play how);
  void setVolume(double volume);  ///< of everything
  /// Reports ends; in the frame. Silent speakers advance by this time.
  void poll(double passedSeconds);
  void pause(bool paused);

 private:
  struct Mixer;
  std::unique_ptr<Mixer> mixer_;
};

}  // namespace quennary
