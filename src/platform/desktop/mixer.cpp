/*
 * mix() hands out finished blocks and calls limitNext() whenever one is used up. That fills the
 * following block through fill(), which adds up the voices with add(), and then scales the block
 * about to be heard, knowing how loud its successor is. Changes of volume set a target in a Gain,
 * which approaches it frame by frame. Nothing here locks, so the caller must keep calls from
 * several threads apart.
 */
#include "platform/desktop/mixer.h"

#include <algorithm>
#include <cmath>

namespace quennary {
namespace {

constexpr float kFadeSeconds = 0.008f, kRecoverySeconds = 0.3f;

}  // namespace

void Mixer::Gain::moveTo(float volume, int rate) {
  target = volume;
  // The way takes equally long for any distance: at 44100 Hz about 353 frames, so from 0 to 1 it
  // moves by 0.0028 a frame.
  step = std::abs(target - now) / (kFadeSeconds * float(rate));
}

float Mixer::Gain::next() {
  // Stops exactly at the target; add() and fill() rely on that when they compare with 0.
  now = now < target ? std::min(now + step, target) : std::max(now - step, target);
  return now;
}

void Mixer::start(int number, const SoundPtr& sound, const SoundOutput::Start& how) {
  std::erase_if(voices_, [&](const Voice& voice) { return voice.number == number; });
  const size_t frames = sound->samples.size() / size_t(sound->channels);
  if (frames == 0) return;
  const double from = std::clamp(how.from * sound->rate, 0.0, double(frames));
  const float volume = float(how.volume);
  // A sound of 22050 Hz in a mixer of 44100 Hz moves on by half a frame at pitch 1.
  voices_.push_back({number, sound, from, how.pitch * sound->rate / rate_, how.times, {volume, volume}});
  if (from == 0) return;
  // A sound that starts in its middle fades in, or it would click.
  voices_.back().gain = {0, 0};
  voices_.back().gain.moveTo(volume, rate_);
}

void Mixer::setVolume(int number, double volume) {
  // A stopping voice is left alone, or its fade to silence would be undone.
  for (Voice& voice : voices_)
    if (voice.number == number && !voice.stopping) voice.gain.moveTo(float(volume), rate_);
}

void Mixer::stop(int number) {
  for (Voice& voice : voices_)
    if (voice.number == number) {
      voice.gain.moveTo(0, rate_);
      voice.stopping = true;
    }
}

void Mixer::setVolume(double volume) {
  volume_ = float(volume);
  // In a pause the volume is only noted; pause(false) moves to it.
  if (!paused_) all_.moveTo(volume_, rate_);
}

void Mixer::pause(bool paused) {
  paused_ = paused;
  all_.moveTo(paused ? 0 : volume_, rate_);
}

/// False when the voice has ended.
bool Mixer::add(Voice& voice, Block& block) const {
  const Sound& sound = *voice.sound;
  const size_t length = sound.samples.size() / size_t(sound.channels);
  const int16_t* const data = sound.samples.data();
  const size_t right = sound.channels > 1 ? 1 : 0, stride = size_t(sound.channels);
  for (size_t i = 0; i < kBlock; ++i) {
    if (voice.position >= double(length)) {
      if (voice.timesLeft == 1) return false;
      if (voice.timesLeft > 1) --voice.timesLeft;
      // Keeps the fraction beyond the end, so that repeated sounds stay in time.
      voice.position = std::fmod(voice.position, double(length));
    }
    if (voice.stopping && voice.gain.now == 0) return false;
    const size_t here = size_t(voice.position);
    // The last frame blends into the first if another round follows, otherwise into itself.
    const size_t next = here + 1 < length ? here + 1 : (voice.timesLeft == 1 ? here : 0);
    const float part = float(voice.position - double(here)), scale = voice.gain.next() / 32768;
    const int16_t *const a = data + here * stride, *const b = data + next * stride;
    block[2 * i] += (float(a[0]) + part * float(b[0] - a[0])) * scale;
    block[2 * i + 1] += (float(a[right]) + part * float(b[right] - a[right])) * scale;
    voice.position += voice.step;
  }
  return true;
}

void Mixer::fill(Block& block) {
  block.fill(0);
  // Once the fade is over, voices stand still, and they go on from there after the pause.
  if (paused_ && all_.now == 0) return;
  std::erase_if(voices_, [&](Voice& voice) { return !add(voice, block); });
  for (size_t i = 0; i < kBlock; ++i) {
    const float gain = all_.next();
    block[2 * i] *= gain;
    block[2 * i + 1] *= gain;
  }
}

/// Moves on by a block. It is turned down before a loud moment comes, and up again within about a third of a
/// second, always in a straight line from one block's end to the next, which can't be heard.
void Mixer::limitNext() {
  ready_ = next_;
  // What the block now in ready_ allows, saved before the value for the new block replaces it.
  const float allowed = nextAllows_;
  fill(next_);
  float peak = 0;
  for (const float sample : next_) peak = std::max(peak, std::abs(sample));
  nextAllows_ = peak > kCeiling ? kCeiling / peak : 1;
  const float slow = headroom_ + float(kBlock) / (kRecoverySeconds * float(rate_));
  // The lowest limit wins, so the line suits all of the ready block and its end already fits the
  // next one. If that peaks at 1.682, it allows 0.5. Upwards the gain rises by less than 0.01 a
  // block at 44100 Hz.
  const float end = std::min({allowed, nextAllows_, slow});
  for (size_t i = 0; i < kBlock; ++i) {
    const float gain = headroom_ + (end - headroom_) * float(i + 1) / float(kBlock);
    ready_[2 * i] *= gain;
    ready_[2 * i + 1] *= gain;
  }
  headroom_ = end;
  taken_ = 0;
}

void Mixer::mix(float* samples, size_t frames) {
  while (frames > 0) {
    // The first call comes through here too and hands out the still empty next_: a block of
    // silence.
    if (taken_ == kBlock) limitNext();
    const size_t count = std::min(frames, kBlock - taken_);
    samples = std::copy_n(ready_.data() + 2 * taken_, 2 * count, samples);
    taken_ += count;
    frames -= count;
  }
}

}  // namespace quennary
