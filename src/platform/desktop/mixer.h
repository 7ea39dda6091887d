#pragma once

#include <vector>

#include "platform/sound_output.h"

namespace quennary {

/// Adds up what is playing into stereo samples. Volumes change over some milliseconds, so that nothing
/// clicks; what would be too loud altogether is turned down for as long as it lasts.
class Mixer {
 public:
  explicit Mixer(int rate) : rate_(rate) {}

  void start(int voice, const SoundPtr& sound, const SoundOutput::Start& how);
  void setVolume(int voice, double volume);
  void stop(int voice);
  void setVolume(double volume) { volume_ = float(volume); }
  void pause(bool paused) { paused_ = paused; }

  /// Two samples for each frame, within -1 and 1.
  void mix(float* samples, size_t frames);

 private:
  struct Voice {
    int number;
    SoundPtr sound;
    double position, step;  // in frames of the sound
    int timesLeft;          // 0: for ever
    float gain, target;
    bool stopping = false;
  };
  bool add(Voice& voice, float* samples, size_t frames) const;
  void limit(float* samples, size_t frames);
  float towards(float gain, float target) const;

  int rate_;
  std::vector<Voice> voices_;
  float volume_ = 1, gain_ = 1;
  float headroom_ = 1;  // what the limiter multiplies with
  bool paused_ = false;
};

}  // namespace quennary
