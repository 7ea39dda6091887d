#include <cmath>
#include <utility>

#include "platform/sound.h"
#include "platform/sound_output.h"
#include "platform/window.h"

namespace quennary {
namespace {

/// One playback: its position, and the listener for its end.
class Track final : public Playing, public Scope::Link {
 public:
  Track(Scope& scope, int voice, SoundPtr sound, Speaker::Play how, std::shared_ptr<SoundOutput> output)
      : Link(scope),
        voice_(voice),
        sound_(std::move(sound)),
        length_(sound_ ? sound_->seconds() : 0),
        position_(std::clamp(how.from, 0.0, length_)),
        timesLeft_(std::max(how.times, 0)),
        endless_(how.times <= 0),
        pitch_(std::clamp(how.pitch, 0.01, 100.0)),
        volume_(std::max(how.volume, 0.0)),
        output_(std::move(output)) {
    if (how.ended) ended_ = std::make_shared<Callback<>>(scope, std::move(how.ended));
  }

  void stop() override {
    if (!playing_) return;
    if (output_) output_->stop(voice_);
    finish();
    ended_ = nullptr;
  }
  void setVolume(double volume) override {
    volume_ = std::max(volume, 0.0);
    if (output_ && playing_) output_->setVolume(voice_, volume_);
  }
  double volume() const override { return volume_; }
  double position() const override { return position_; }
  bool playing() const override { return playing_; }

  void join() {
    if (playing_ && length_ > 0)
      output_->start(voice_, sound_, {position_, endless_ ? 0 : timesLeft_, pitch_, volume_});
  }

  /// False once it has nothing more to play.
  bool advance(double seconds) {
    if (!playing_) return false;
    position_ += seconds * pitch_;
    if (position_ < length_) return true;
    const double rounds = length_ > 0 ? std::floor(position_ / length_) : 0;
    if (length_ <= 0 || (!endless_ && rounds >= timesLeft_)) {
      position_ = length_;
      finish();
      return false;
    }
    position_ -= rounds * length_;
    if (!endless_) timesLeft_ -= int(rounds);
    return true;
  }

  /// Taken out before it is called, for the listener may do anything to this track.
  CallbackPtr<> takeEnded() { return std::exchange(ended_, nullptr); }

 private:
  void cancelled() noexcept override { stop(); }
  void finish() {
    playing_ = false;
    sound_ = nullptr;
    leave();
  }

  const int voice_;
  SoundPtr sound_;
  const double length_;
  double position_;
  int timesLeft_;
  const bool endless_;
  const double pitch_;
  double volume_;
  bool playing_ = true;
  std::shared_ptr<SoundOutput> output_;
  CallbackPtr<> ended_;
};

}  // namespace

class Speaker::Player {
 public:
  explicit Player(bool silent) : output_(silent ? nullptr : SoundOutput::open()) {}

  std::shared_ptr<Playing> play(Scope& scope, SoundPtr sound, Play how) {
    auto track = std::make_shared<Track>(scope, ++lastVoice_, std::move(sound), std::move(how), output_);
    if (heard_) track->join();
    tracks_.push_back(track);
    return track;
  }

  void setVolume(double volume) {
    if (output_) output_->setVolume(std::max(volume, 0.0));
  }

  void poll(double passed) {
    if (output_) {
      const double now = runningSeconds();
      passed = now - std::exchange(last_, now);
    }
    if (paused_) return;
    std::vector<CallbackPtr<>> ended;
    std::erase_if(tracks_, [&](const std::shared_ptr<Track>& track) {
      if (track->advance(passed)) return false;
      if (auto callback = track->takeEnded()) ended.push_back(std::move(callback));
      return true;
    });
    if (const bool running = output_ && output_->running();
        running != std::exchange(heard_, running) && running)
      for (const auto& track : tracks_) track->join();
    for (const auto& callback : ended) callback->last();
  }

  void pause(bool paused) {
    if (paused == paused_) return;
    poll(0);
    paused_ = paused;
    if (output_) output_->pause(paused);
  }

  void stopAll() {
    const auto tracks = std::move(tracks_);
    for (const auto& track : tracks) track->stop();
  }

 private:
  std::shared_ptr<SoundOutput> output_;
  bool heard_ = output_ && output_->running();
  bool paused_ = false;
  double last_ = runningSeconds();
  int lastVoice_ = 0;
  std::vector<std::shared_ptr<Track>> tracks_;
};

Speaker::Speaker(bool silent) : player_(std::make_shared<Player>(silent)) {}
Speaker::~Speaker() { player_->stopAll(); }

std::shared_ptr<Playing> Speaker::play(Scope& scope, SoundPtr sound, Play how) {
  return player_->play(scope, std::move(sound), std::move(how));
}
void Speaker::setVolume(double volume) { player_->setVolume(volume); }
void Speaker::poll(double passedSeconds) {
  const auto player = player_;  // a listener may destroy this speaker
  player->poll(passedSeconds);
}
void Speaker::pause(bool paused) {
  const auto player = player_;
  player->pause(paused);
}

}  // namespace quennary
