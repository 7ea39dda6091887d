#pragma once

#include <array>
#include <vector>

#include "platform/sound_output.h"

namespace quennary {

/// Adds up what is playing into stereo samples. Volumes change over some milliseconds, so that nothing
/// clicks; what would be too loud altogether is turned down for as long as it lasts. It looks ahead for that,
/// so everything is heard three milliseconds late.
class Mixer {
 public:
  static constexpr float kCeiling = 0.841f;  ///< -1.5 decibels: nothing is ever louder

  explicit Mixer(int rate) : rate_(rate) {}

  void start(int voice, const SoundPtr& sound, const SoundOutput::Start& how);
  void setVolume(int voice, double volume);
  void stop(int voice);
  void setVolume(double volume);
  void pause(bool paused);
  size_t voices() const { return voices_.size(); }
  /// What everything is multiplied with because it would be too loud; 1 if it isn't.
  float headroom() const { return headroom_; }

  /// Two samples for each frame.
  void mix(float* samples, size_t frames);

 private:
  static constexpr size_t kBlock = 128;  // frames for which the limiter decides at once
  using Block = std::array<float, 2 * kBlock>;

  /// A volume on its way to another.
  struct Gain {
    float now, target, step = 0;
    void moveTo(float volume, int rate);
    float next();
  };
  struct Voice {
    int number;
    SoundPtr sound;
    double position, step;  // in frames of the sound
    int timesLeft;          // 0: for ever
    Gain gain;
    bool stopping = false;
  };
  bool add(Voice& voice, Block& block) const;
  void fill(Block& block);
  void limitNext();

  int rate_;
  std::vector<Voice> voices_;
  float volume_ = 1;
  bool paused_ = false;
  Gain all_{1, 1};  // the volume, or silence in a pause

  Block ready_{}, next_{};               // what mix() hands out, and what comes after it
  size_t taken_ = kBlock;                // frames of the former
  float headroom_ = 1, nextAllows_ = 1;  // and what the next block allows
};

}  // namespace quennary
