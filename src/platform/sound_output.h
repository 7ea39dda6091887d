#pragma once

#include <memory>

#include "platform/sound.h"

namespace quennary {

/// What makes sounds audible: the system's sound device, or the page's. It plays what it is told until the
/// sound's end or stop(), and reports nothing back.
class SoundOutput {
 public:
  struct Start {
    double from = 0;  ///< seconds
    int times = 1;    ///< 0: for ever
    double pitch = 1;
    double volume = 1;
  };

  /// Whether it plays mp3 files as they are.
  static const bool takesFiles;
  /// None when there is no device.
  static std::unique_ptr<SoundOutput> open();
  /// One that writes a wav file. None when that can't be done.
  static std::unique_ptr<SoundOutput> record(const std::string& file);
  virtual ~SoundOutput() = default;

  /// Whether anything can be heard now: pages must wait for the player's first click or key.
  virtual bool running() const = 0;
  /// `voice` is the caller's number for it; starting one anew replaces it, stopping an unknown one does
  /// nothing.
  virtual void start(int voice, const SoundPtr& sound, const Start& how) = 0;
  virtual void setVolume(int voice, double volume) = 0;
  virtual void stop(int voice) = 0;
  virtual void setVolume(double volume) = 0;
  virtual void pause(bool paused) = 0;
  /// For outputs that have no clock of their own.
  virtual void advance(double /*seconds*/) {}
};

}  // namespace quennary
