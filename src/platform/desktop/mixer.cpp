#include "platform/desktop/mixer.h"

#include <algorithm>
#include <cmath>

namespace quennary {
namespace {

constexpr float kFadeSeconds = 0.008f;
constexpr size_t kBlock = 128;  // frames for which the limiter decides at once
constexpr float kLoudest = 0.95f;

/// Soft clipping: keeps what the limiter let through below 1.
float soft(float sample) {
  const float size = std::abs(sample);
  if (size <= kLoudest) return sample;
  return std::copysign(kLoudest + (1 - kLoudest) * std::tanh((size - kLoudest) / (1 - kLoudest)), sample);
}

}  // namespace

void Mixer::start(int number, const SoundPtr& sound, const SoundOutput::Start& how) {
  std::erase_if(voices_, [&](const Voice& voice) { return voice.number == number; });
  const size_t frames = sound->samples.size() / size_t(sound->channels);
  if (frames == 0) return;
  const double from = std::clamp(how.from * sound->rate, 0.0, double(frames));
  // A sound that starts in its middle fades in, or it would click.
  const float gain = from > 0 ? 0 : float(how.volume);
  voices_.push_back(
      {number, sound, from, how.pitch * sound->rate / rate_, how.times, gain, float(how.volume)});
}

void Mixer::setVolume(int number, double volume) {
  for (Voice& voice : voices_)
    if (voice.number == number && !voice.stopping) voice.target = float(volume);
}

void Mixer::stop(int number) {
  for (Voice& voice : voices_)
    if (voice.number == number) {
      voice.target = 0;
      voice.stopping = true;
    }
}

float Mixer::towards(float gain, float target) const {
  const float step = 1 / (kFadeSeconds * float(rate_));
  return gain < target ? std::min(gain + step, target) : std::max(gain - step, target);
}

/// False when the voice has ended.
bool Mixer::add(Voice& voice, float* samples, size_t frames) const {
  const Sound& sound = *voice.sound;
  const size_t length = sound.samples.size() / size_t(sound.channels);
  const int16_t* const data = sound.samples.data();
  const size_t right = sound.channels > 1 ? 1 : 0, stride = size_t(sound.channels);
  for (size_t i = 0; i < frames; ++i) {
    if (voice.position >= double(length)) {
      if (voice.timesLeft == 1) return false;
      if (voice.timesLeft > 1) --voice.timesLeft;
      voice.position = std::fmod(voice.position, double(length));
    }
    if (voice.stopping && voice.gain == 0) return false;
    voice.gain = towards(voice.gain, voice.target);
    const size_t here = size_t(voice.position);
    const size_t next = here + 1 < length ? here + 1 : (voice.timesLeft == 1 ? here : 0);
    const float part = float(voice.position - double(here)), scale = voice.gain / 32768;
    const int16_t *const a = data + here * stride, *const b = data + next * stride;
    samples[2 * i] += (float(a[0]) + part * float(b[0] - a[0])) * scale;
    samples[2 * i + 1] += (float(a[right]) + part * float(b[right] - a[right])) * scale;
    voice.position += voice.step;
  }
  return true;
}

/// Turns down at once when it gets too loud, and up again within about a third of a second.
void Mixer::limit(float* samples, size_t frames) {
  float peak = 0;
  for (size_t i = 0; i < 2 * frames; ++i) peak = std::max(peak, std::abs(samples[i]));
  const float allowed = peak > kLoudest ? kLoudest / peak : 1;
  const float slow = headroom_ + float(frames) / (0.3f * float(rate_));
  const float next = std::min(allowed, slow);
  for (size_t i = 0; i < frames; ++i) {
    const float gain = headroom_ + (next - headroom_) * float(i + 1) / float(frames);
    samples[2 * i] = soft(samples[2 * i] * gain);
    samples[2 * i + 1] = soft(samples[2 * i + 1] * gain);
  }
  headroom_ = next;
}

void Mixer::mix(float* samples, size_t frames) {
  std::fill_n(samples, 2 * frames, 0.f);
  if (paused_ && gain_ == 0) return;
  std::erase_if(voices_, [&](Voice& voice) { return !add(voice, samples, frames); });
  const float target = paused_ ? 0 : volume_;
  for (size_t i = 0; i < frames; ++i) {
    gain_ = towards(gain_, target);
    samples[2 * i] *= gain_;
    samples[2 * i + 1] *= gain_;
  }
  for (size_t done = 0; done < frames; done += kBlock)
    limit(samples + 2 * done, std::min(kBlock, frames - done));
}

}  // namespace quennary
