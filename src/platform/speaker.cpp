/*
 * Keeps the course of each playback by reckoning, since the outputs report nothing back. A Speaker
 * hands its calls to a shared Player, which gives every new Track a voice number, starts it on the
 * outputs and moves it on in poll(). So playbacks also run out, and tell their listeners, where
 * nothing can be heard. The player and its tracks share one Outputs.
 */
#include <cmath>
#include <utility>

#include "platform/sound.h"
#include "platform/sound_output.h"
#include "platform/window.h"

namespace quennary {
namespace {

/// Shots play at three tenths of the full volume and still have to be the loudest. The content tool reckons
/// with it when it makes the files (content/tool/sound/layer.cpp).
constexpr double kLift = 2.82;  // 9 decibels

/// The sound device or the page, if there is one, and a recording, if one is being made. Both hear the same.
struct Outputs {
  std::unique_ptr<SoundOutput> device, recording;

  template <class Act>
  void each(Act&& act) const {
    if (device) act(*device);
    if (recording) act(*recording);
  }
};

/// One playback: its position, and the listener for its end.
class Track final : public Playing, public Scope::Link {
 public:
  // Fields are set in the order of their declaration: length_ comes from sound_, and position_ is
  // held within length_. Without a sound the length is 0, so the first advance() ends the track.
  Track(Scope& scope, int voice, SoundPtr sound, Speaker::Play how, std::shared_ptr<const Outputs> outputs)
      : Link(scope),
        voice_(voice),
        sound_(std::move(sound)),
        length_(sound_ ? sound_->seconds() : 0),
        position_(std::clamp(how.from, 0.0, length_)),
        timesLeft_(std::max(how.times, 0)),
        endless_(how.times <= 0),
        pitch_(std::clamp(how.pitch, 0.01, 100.0)),
        volume_(std::max(how.volume, 0.0)),
        outputs_(std::move(outputs)) {
    if (how.ended) ended_ = std::make_shared<Callback<>>(scope, std::move(how.ended));
  }

  // A stopped track drops its listener untold. A later advance() returns false, which takes it off
  // the player's list.
  void stop() override {
    if (!playing_) return;
    outputs_->each([&](SoundOutput& output) { output.stop(voice_); });
    finish();
    ended_ = nullptr;
  }
  void setVolume(double volume) override {
    volume_ = std::max(volume, 0.0);
    if (playing_) outputs_->each([&](SoundOutput& output) { output.setVolume(voice_, volume_); });
  }
  double volume() const override { return volume_; }
  double position() const override { return position_; }
  bool playing() const override { return playing_; }

  // Starts from the present position, so an output that comes in late falls in with the rest:
  // after 2 of 3 rounds it is told to play once.
  void join(SoundOutput& output) const {
    if (playing_ && length_ > 0)
      output.start(voice_, sound_, {position_, endless_ ? 0 : timesLeft_, pitch_, volume_});
  }

  /// False once it has nothing more to play.
  bool advance(double seconds) {
    if (!playing_) return false;
    position_ += seconds * pitch_;
    if (position_ < length_) return true;
    // A slow frame can pass several rounds at once. With a length of 2, a position of 5 and 3
    // rounds left, 2 rounds are done: the position becomes 1 and 1 round is left.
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
  std::shared_ptr<const Outputs> outputs_;
  CallbackPtr<> ended_;
};

}  // namespace

class Speaker::Player {
 public:
  explicit Player(bool silent) {
    if (!silent) outputs_->device = SoundOutput::open();
    heard_ = isHeard();
    setVolume(1);
  }

  bool takesFiles() const { return !outputs_->device || SoundOutput::takesFiles; }

  std::shared_ptr<Playing> play(Scope& scope, SoundPtr sound, Play how) {
    auto track = std::make_shared<Track>(scope, ++lastVoice_, std::move(sound), std::move(how), outputs_);
    if (heard_) track->join(*outputs_->device);
    if (outputs_->recording) track->join(*outputs_->recording);
    tracks_.push_back(track);
    return track;
  }

  void setVolume(double volume) {
    volume_ = std::max(volume, 0.0);
    // A volume of 0.3 reaches the outputs as 0.846; the volumes of single tracks are passed on
    // without the lift.
    outputs_->each([&](SoundOutput& output) { output.setVolume(volume_ * kLift); });
  }

  void poll(double passed) {
    if (outputs_->device) {
      // With a device the clock counts, not the caller's figure. last_ moves on even while paused,
      // so the pause is not made up for afterwards.
      const double now = runningSeconds();
      passed = now - std::exchange(last_, now);
    }
    // Comes before the check for a pause, so a recording is given the time of pauses too.
    if (outputs_->recording) outputs_->recording->advance(passed);
    if (paused_) return;
    // Listeners are called only after the list is done with, for one that plays a new sound adds
    // to tracks_.
    std::vector<CallbackPtr<>> ended;
    std::erase_if(tracks_, [&](const std::shared_ptr<Track>& track) {
      if (track->advance(passed)) return false;
      if (auto callback = track->takeEnded()) ended.push_back(std::move(callback));
      return true;
    });
    // Once the device begins to be heard, tracks that have been running unheard join it where they
    // are by now.
    if (const bool heard = isHeard(); heard != std::exchange(heard_, heard) && heard)
      for (const auto& track : tracks_) track->join(*outputs_->device);
    for (const auto& callback : ended) callback->last();
  }

  void pause(bool paused) {
    if (paused == paused_) return;
    // Settles the time up to now under the old state, before that changes.
    poll(0);
    paused_ = paused;
    outputs_->each([&](SoundOutput& output) { output.pause(paused); });
  }

  bool record(const std::string& file) {
    // An empty name ends the recording and counts as success. A new recording takes in the tracks
    // already running.
    outputs_->recording = file.empty() ? nullptr : SoundOutput::record(file);
    if (!outputs_->recording) return file.empty();
    outputs_->recording->setVolume(volume_ * kLift);
    outputs_->recording->pause(paused_);
    for (const auto& track : tracks_) track->join(*outputs_->recording);
    return true;
  }

  void stopAll() {
    const auto tracks = std::move(tracks_);
    for (const auto& track : tracks) track->stop();
  }

 private:
  bool isHeard() const { return outputs_->device && outputs_->device->running(); }

  const std::shared_ptr<Outputs> outputs_ = std::make_shared<Outputs>();
  double volume_ = 1;
  bool heard_ = false;
  bool paused_ = false;
  double last_ = runningSeconds();
  int lastVoice_ = 0;
  std::vector<std::shared_ptr<Track>> tracks_;
};

Speaker::Speaker(bool silent) : player_(std::make_shared<Player>(silent)) {}
Speaker::~Speaker() {
  player_->stopAll();
  // Done by hand, because tracks that callers still hold keep the outputs alive.
  player_->record("");
}

bool Speaker::takesFiles() const { return player_->takesFiles(); }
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
bool Speaker::record(const std::string& file) { return player_->record(file); }

}  // namespace quennary
