#include "content/tool/sound/wave.h"

#include <lame/lame.h>

#include <algorithm>
#include <array>
#include <memory>
#include <numeric>
#include <stdexcept>

namespace quennary {

void Wave::add(const Wave& other, size_t from, float level) {
  const size_t count = from < size() ? std::min(other.size(), size() - from) : 0;
  for (size_t i = 0; i < count; ++i) {
    left[from + i] += other.left[i] * level;
    right[from + i] += other.right[i] * level;
  }
}

void Wave::fold(double seconds) {
  const size_t length = size_t(seconds * kRate);
  for (size_t i = length; i < size(); ++i) {
    left[i % length] += left[i];
    right[i % length] += right[i];
  }
  left.resize(length), right.resize(length);
}

void Wave::blend(double seconds) {
  const size_t length = size_t(seconds * kRate), over = std::min(length, size() - length);
  for (size_t i = 0; i < over; ++i) {
    const float in = std::sin(kTurn / 4 * float(i) / float(over)),
                out = std::cos(kTurn / 4 * float(i) / float(over));
    left[i] = left[i] * in + left[length + i] * out;
    right[i] = right[i] * in + right[length + i] * out;
  }
  left.resize(length), right.resize(length);
}

void addRoom(Wave& wave, const Room& room) {
  constexpr std::array<int, 8> kLengths = {1423, 1697, 1949, 2293, 2609, 2939, 3271, 3671};
  constexpr int kBefore = 441;
  std::array<std::vector<float>, 8> lines;
  std::array<size_t, 8> at{};
  std::array<float, 8> dull{}, gain{};
  for (size_t k = 0; k < 8; ++k) {
    lines[k].assign(size_t(float(kLengths[k]) * room.size), 0);
    gain[k] = std::pow(10.f, -3 * float(lines[k].size()) / kRate / room.decay);
  }
  const std::vector<float> left = wave.left, right = wave.right;
  for (size_t i = 0; i < wave.size(); ++i) {
    std::array<float, 8> out;
    for (size_t k = 0; k < 8; ++k) {
      dull[k] += (lines[k][at[k]] - dull[k]) * room.bright;
      out[k] = dull[k] * gain[k];
    }
    std::array<float, 8> mixed = out;
    for (size_t step = 1; step < 8; step *= 2)
      for (size_t k = 0; k < 8; k += step * 2)
        for (size_t j = k; j < k + step; ++j) {
          const float a = mixed[j], b = mixed[j + step];
          mixed[j] = a + b, mixed[j + step] = a - b;
        }
    const size_t before = i - kBefore;
    const float in[2] = {i >= kBefore ? left[before] : 0, i >= kBefore ? right[before] : 0};
    for (size_t k = 0; k < 8; ++k) {
      lines[k][at[k]] = mixed[k] * 0.35355f + in[k & 1];
      if (++at[k] >= lines[k].size()) at[k] = 0;
    }
    const float dry = 1 - room.mix * 0.4f, wet = room.mix * 0.5f;
    wave.left[i] = left[i] * dry + (out[0] + out[2] + out[4] + out[6]) * wet;
    wave.right[i] = right[i] * dry + (out[1] + out[3] + out[5] + out[7]) * wet;
  }
}

void keepAudible(Wave& wave, float share) {
  constexpr float kLimit = 300, kSoft = 0.7f;
  const auto shareAbove = [&] {
    double all = 0, above = 0;
    for (const std::vector<float>* channel : {&wave.left, &wave.right}) {
      Filter first, second;
      first.tune(kLimit, kSoft), second.tune(kLimit, kSoft);
      for (const float value : *channel) {
        first.next(value);
        second.next(first.high);
        all += value * value, above += second.high * second.high;
      }
    }
    return above / std::max(all, 1e-12);
  };
  for (int attempt = 0; attempt < 12 && shareAbove() < share; ++attempt)
    for (std::vector<float>* channel : {&wave.left, &wave.right}) {
      Filter filter;
      filter.tune(kLimit, kSoft);
      for (float& value : *channel) {
        filter.next(value);
        value = 0.7f * filter.low + 0.84f * filter.band / kSoft + filter.high;
      }
    }
}

namespace {

float decibels(double value) { return 20 * std::log10(float(std::max(value, 1e-6))); }

/// The mean power of what is heard, weighted like ears do (less for low tones, more for high ones), in steps
/// of a fifth of a second: that long it takes them to judge. Parts far below the loudest do not count.
double heardPower(const Wave& wave) {
  constexpr size_t kBlock = size_t(kRate / 20), kWindow = 4;
  std::vector<double> blocks(wave.size() / kBlock + kWindow);
  for (const std::vector<float>* channel : {&wave.left, &wave.right}) {
    Filter rumble, shelf;
    rumble.tune(38, 0.5f), shelf.tune(1500, 0.7f);
    for (size_t i = 0; i < channel->size(); ++i) {
      rumble.next((*channel)[i]);
      shelf.next(rumble.high);
      const float heard = rumble.high + 0.585f * shelf.high;
      blocks[i / kBlock] += 0.5 * double(heard) * heard / double(kBlock * kWindow);
    }
  }
  std::vector<double> windows;
  for (size_t i = 0; i + kWindow <= blocks.size(); ++i)
    windows.push_back(std::accumulate(&blocks[i], &blocks[i] + kWindow, 0.0));
  const double loudest = *std::max_element(windows.begin(), windows.end());
  double sum = 0, count = 0;
  for (const double window : windows)
    if (window > loudest * 0.2) sum += window, ++count;
  return loudest > 0 ? sum / count : 0;
}

float peakOf(const Wave& wave) {
  float peak = 0;
  for (size_t i = 0; i < wave.size(); ++i)
    peak = std::max({peak, std::fabs(wave.left[i]), std::fabs(wave.right[i])});
  return peak;
}

}  // namespace

void level(Wave& wave, float wanted, float ceiling) {
  const double now = std::sqrt(heardPower(wave));
  if (now <= 0) throw std::runtime_error("a sound without a sound");
  const float gain = std::pow(10.f, wanted / 20) / float(now);
  for (std::vector<float>* channel : {&wave.left, &wave.right})
    for (float& value : *channel) value = ceiling * std::tanh(value * gain / ceiling);
}

Measure measure(const Wave& wave) {
  Measure result;
  result.peak = decibels(peakOf(wave)), result.loudness = decibels(std::sqrt(heardPower(wave)));
  // Bands of half an octave are enough to tell how a sound is balanced.
  double all = 0, above = 0, weighted = 0;
  for (float hertz = 45; hertz < 16000; hertz *= 1.41421f) {
    Filter filter;
    filter.tune(hertz, 2.8f);
    double energy = 0;
    for (size_t i = 0; i < wave.size(); ++i) {
      filter.next(0.5f * (wave.left[i] + wave.right[i]));
      energy += double(filter.band) * filter.band;
    }
    all += energy, weighted += energy * hertz;
    if (hertz >= 300) above += energy;
  }
  if (all > 0) result.above300 = float(above / all), result.centre = float(weighted / all);
  return result;
}

std::string writeMp3(const Wave& wave, int kilobits) {
  const std::unique_ptr<lame_global_flags, int (*)(lame_t)> lame(lame_init(), lame_close);
  lame_set_in_samplerate(lame.get(), int(kRate));
  lame_set_out_samplerate(lame.get(), int(kRate));
  lame_set_num_channels(lame.get(), 2);
  lame_set_brate(lame.get(), kilobits);
  lame_set_mode(lame.get(), JOINT_STEREO);
  lame_set_quality(lame.get(), 3);
  lame_set_bWriteVbrTag(lame.get(), 1);
  if (lame_init_params(lame.get()) < 0) throw std::runtime_error("the mp3 encoder refuses to work");

  std::string file(size_t(1.25 * double(wave.size())) + 16384, '\0');
  auto* bytes = reinterpret_cast<uint8_t*>(file.data());
  int length = lame_encode_buffer_ieee_float(lame.get(), wave.left.data(), wave.right.data(),
                                             int(wave.size()), bytes, int(file.size()));
  if (length >= 0) length += lame_encode_flush(lame.get(), bytes + length, int(file.size()) - length);
  if (length < 0) throw std::runtime_error("the mp3 encoder failed");
  // The first frame tells how many samples to leave out at both ends.
  uint8_t tag[2880];
  const size_t size = lame_get_lametag_frame(lame.get(), tag, sizeof tag);
  if (size <= sizeof tag) std::copy(tag, tag + size, bytes);
  file.resize(size_t(length));
  return file;
}

}  // namespace quennary
