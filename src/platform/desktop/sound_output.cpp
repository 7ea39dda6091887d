/*
 * Plays sound through SDL's audio device. SDL asks for samples on its own thread and the callback
 * draws them from a Mixer, while the public calls alter that same mixer from outside. Those calls
 * go through change(), which holds the device lock so that the callback cannot run meanwhile.
 * open() hands out an output once its device has opened and otherwise returns null, so the calls
 * use mixer_ without a test.
 */
#include "platform/sound_output.h"

#include <SDL.h>

#include "base/log.h"
#include "platform/desktop/mixer.h"

namespace quennary {
namespace {

/// The system's sound device, which calls for samples from a thread of its own.
class DeviceOutput final : public SoundOutput {
 public:
  DeviceOutput() {
    SDL_SetHint(SDL_HINT_AUDIO_DEVICE_APP_NAME, "Quennary");
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
    SDL_AudioSpec wanted{}, given{};
    wanted.freq = 44100;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* bytes, int size) {
      auto& mixer = *static_cast<DeviceOutput*>(self)->mixer_;
      // The size is in bytes and a stereo frame takes two floats, so 8192 bytes ask for 1024
      // frames.
      mixer.mix(reinterpret_cast<float*>(bytes), size_t(size) / (2 * sizeof(float)));
    };
    // The frequency alone may differ from what was wanted; SDL converts the rest, so the mixer
    // just follows given.freq.
    device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE);
    if (device_ == 0) return;
    // The device opens paused, and the mixer must exist before the next line lets the callback
    // run.
    mixer_ = std::make_unique<Mixer>(given.freq);
    SDL_PauseAudioDevice(device_, 0);
  }
  ~DeviceOutput() override {
    // Closing ends the callbacks before mixer_ is destroyed with the members.
    if (device_) SDL_CloseAudioDevice(device_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  bool running() const override { return device_ != 0; }
  void start(int voice, const SoundPtr& sound, const Start& how) override {
    change([&] { mixer_->start(voice, sound, how); });
  }
  void setVolume(int voice, double volume) override {
    change([&] { mixer_->setVolume(voice, volume); });
  }
  void stop(int voice) override {
    change([&] { mixer_->stop(voice); });
  }
  void setVolume(double volume) override {
    change([&] { mixer_->setVolume(volume); });
  }
  void pause(bool paused) override {
    change([&] { mixer_->pause(paused); });
  }

 private:
  template <class Change>
  void change(Change&& change) {
    SDL_LockAudioDevice(device_);
    change();
    SDL_UnlockAudioDevice(device_);
  }

  SDL_AudioDeviceID device_ = 0;
  std::unique_ptr<Mixer> mixer_;
};

}  // namespace

const bool SoundOutput::takesFiles = false;

std::unique_ptr<SoundOutput> SoundOutput::open() {
  auto output = std::make_unique<DeviceOutput>();
  if (output->running()) return output;
  logInfo("sound", "there is no sound device: {}", SDL_GetError());
  return nullptr;
}

}  // namespace quennary
