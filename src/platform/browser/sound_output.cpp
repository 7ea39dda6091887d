#include "platform/sound_output.h"

#include <map>

// In sound.js.
extern "C" {
bool web_sound_open();
bool web_sound_running();
void web_sound_add(int number, const int16_t* samples, int channels, int frames, int rate);
void web_sound_add_file(int number, const char* file, size_t size);
void web_sound_remove(int number);
void web_sound_start(int voice, int sound, double from, int times, double pitch, double volume);
void web_sound_volume(int voice, double volume);
void web_sound_stop(int voice);
void web_sound_total_volume(double volume);
void web_sound_pause(bool paused);
}

namespace quennary {
namespace {

class PageOutput final : public SoundOutput {
 public:
  bool running() const override { return web_sound_running(); }
  void start(int voice, const SoundPtr& sound, const Start& how) override {
    web_sound_start(voice, numberOf(sound), how.from, how.times, how.pitch, how.volume);
  }
  void setVolume(int voice, double volume) override { web_sound_volume(voice, volume); }
  void stop(int voice) override { web_sound_stop(voice); }
  void setVolume(double volume) override { web_sound_total_volume(volume); }
  void pause(bool paused) override { web_sound_pause(paused); }

 private:
  struct Copy {
    std::weak_ptr<const Sound> sound;
    int number;
  };

  /// The page keeps its own copy of each sound, as long as somebody here has it.
  int numberOf(const SoundPtr& sound) {
    std::erase_if(copies_, [](const auto& entry) {
      if (!entry.second.sound.expired()) return false;
      web_sound_remove(entry.second.number);
      return true;
    });
    if (const auto found = copies_.find(sound.get()); found != copies_.end()) return found->second.number;
    copies_[sound.get()] = {sound, ++lastNumber_};
    if (!sound->file.empty())
      web_sound_add_file(lastNumber_, sound->file.data(), sound->file.size());
    else
      web_sound_add(lastNumber_, sound->samples.data(), sound->channels,
                    int(sound->samples.size() / size_t(sound->channels)), sound->rate);
    return lastNumber_;
  }

  std::map<const Sound*, Copy> copies_;
  int lastNumber_ = 0;
};

}  // namespace

// It does so beside the frame: a minute of music would hold that up for a second.
const bool SoundOutput::takesFiles = true;

std::unique_ptr<SoundOutput> SoundOutput::open() {
  return web_sound_open() ? std::make_unique<PageOutput>() : nullptr;
}
std::unique_ptr<SoundOutput> SoundOutput::record(const std::string&) { return nullptr; }

}  // namespace quennary
