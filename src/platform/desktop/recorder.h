#pragma once

#include <fstream>
#include <string>

#include "platform/desktop/mixer.h"

namespace quennary {

/// Writes what sounds into a wav file, as fast as the game's time passes.
class Recorder final : public SoundOutput {
 public:
  explicit Recorder(const std::string& file);
  ~Recorder() override;

  bool running() const override { return bool(wav_); }
  void start(int voice, const SoundPtr& sound, const Start& how) override;
  void setVolume(int voice, double volume) override { mixer_.setVolume(voice, volume); }
  void stop(int voice) override { mixer_.stop(voice); }
  void setVolume(double volume) override { mixer_.setVolume(volume); }
  void pause(bool paused) override { mixer_.pause(paused); }
  void advance(double seconds) override;

 private:
  void writeHeader();

  const std::string file_;
  std::ofstream wav_, labels_;
  Mixer mixer_;
  double due_ = 0;  // frames that are still to be written, less than one of them after advance()
  uint32_t frames_ = 0;
  float lowest_ = 1;  // headroom
  size_t mostVoices_ = 0;
};

}  // namespace quennary
