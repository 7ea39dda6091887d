#include <mpg123.h>

#include <cmath>
#include <cstring>

#include "base/log.h"
#include "platform/sound.h"

namespace quennary {
namespace {

constexpr double kLongestSeconds = 600;
constexpr int kLowestRate = 8000, kHighestRate = 96000;

size_t mostSamples(const Sound& sound) {
  return size_t(kLongestSeconds * sound.rate) * size_t(sound.channels);
}

uint32_t littleEndian(std::string_view bytes, size_t offset, size_t count) {
  uint32_t value = 0;
  for (size_t i = 0; i < count && offset + i < bytes.size(); ++i)
    value |= uint32_t(uint8_t(bytes[offset + i])) << (8 * i);
  return value;
}

/// Uncompressed samples: whole numbers of 8 to 32 bits, or floating point.
const char* readWav(std::string_view bytes, Sound& sound) {
  constexpr uint32_t kWhole = 1, kFloating = 3, kExtended = 0xFFFE;
  uint32_t kind = 0, bits = 0;
  for (size_t at = 12; at + 8 <= bytes.size();) {
    const std::string_view name = bytes.substr(at, 4);
    const std::string_view chunk = bytes.substr(at + 8, littleEndian(bytes, at + 4, 4));
    at += 8 + chunk.size() + chunk.size() % 2;
    if (name == "fmt ") {
      kind = littleEndian(chunk, 0, 2);
      sound.channels = int(littleEndian(chunk, 2, 2));
      sound.rate = int(std::min<uint32_t>(littleEndian(chunk, 4, 4), kHighestRate + 1));
      bits = littleEndian(chunk, 14, 2);
      if (kind == kExtended) kind = littleEndian(chunk, 24, 2);
    }
    if (name != "data") continue;
    const size_t width = bits / 8;
    if (sound.channels < 1 || sound.channels > 2 || sound.rate < kLowestRate || sound.rate > kHighestRate ||
        bits % 8 || width < 1 || width > 4 || !(kind == kWhole || (kind == kFloating && width == 4)))
      return "this kind of wav file is not supported";
    const size_t frame = width * size_t(sound.channels);
    const size_t count = chunk.size() / frame * size_t(sound.channels);
    if (count > mostSamples(sound)) return "longer than ten minutes";
    sound.samples.resize(count);
    for (size_t i = 0; i < count; ++i) {
      const uint32_t raw = littleEndian(chunk, i * width, width);
      if (kind == kFloating) {
        float value;
        std::memcpy(&value, &raw, 4);
        sound.samples[i] = std::isfinite(value) ? int16_t(std::clamp(value, -1.f, 1.f) * 32767) : int16_t(0);
      } else {
        // The highest sixteen bits; samples of one byte have no sign.
        sound.samples[i] = width == 1 ? int16_t((int(raw) - 128) * 256) : int16_t(raw >> (8 * (width - 2)));
      }
    }
    return count ? nullptr : "no sound in it";
  }
  return "broken wav file";
}

struct DeleteDecoder {
  void operator()(mpg123_handle* decoder) const noexcept { mpg123_delete(decoder); }
};

/// How long it will play without what encoders add at both ends.
double measureMp3(mpg123_handle* handle) {
  double frames = 0;
  int state = MPG123_OK;
  while ((state = mpg123_framebyframe_next(handle)) == MPG123_OK || state == MPG123_NEW_FORMAT) ++frames;
  long rate = 0, before = 0, behind = 0;
  int channels = 0, encoding = 0;
  if (frames == 0 || mpg123_getformat(handle, &rate, &channels, &encoding) != MPG123_OK || rate <= 0)
    return 0;
  mpg123_getstate(handle, MPG123_ENC_DELAY, &before, nullptr);
  mpg123_getstate(handle, MPG123_ENC_PADDING, &behind, nullptr);
  const double added = double(std::max(before, 0L) + std::max(behind, 0L));
  return std::max(frames * mpg123_spf(handle) - added, 1.0) / double(rate);
}

const char* readMp3(std::string_view bytes, Sound& sound, bool asFile) {
  static const int ready = mpg123_init();
  const std::unique_ptr<mpg123_handle, DeleteDecoder> decoder(
      ready == MPG123_OK ? mpg123_new(nullptr, nullptr) : nullptr);
  if (!decoder) return "no decoder";
  mpg123_handle* const handle = decoder.get();
  mpg123_param(handle, MPG123_ADD_FLAGS, MPG123_QUIET, 0);
  mpg123_format_none(handle);
  const long* rates = nullptr;
  size_t rateCount = 0;
  mpg123_rates(&rates, &rateCount);
  for (size_t i = 0; i < rateCount; ++i)
    mpg123_format(handle, rates[i], MPG123_MONO | MPG123_STEREO, MPG123_ENC_SIGNED_16);
  if (mpg123_open_feed(handle) != MPG123_OK ||
      mpg123_feed(handle, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size()) != MPG123_OK)
    return mpg123_strerror(handle);
  if (asFile) {
    sound.length = measureMp3(handle);
    sound.file = bytes;
    return sound.length <= 0                ? "no sound in it"
           : sound.length > kLongestSeconds ? "longer than ten minutes"
                                            : nullptr;
  }

  sound.samples.clear();
  mpg123_set_filesize(handle, off_t(bytes.size()));
  bool known = false;
  for (;;) {
    unsigned char* block = nullptr;
    size_t size = 0;
    const int state = mpg123_decode_frame(handle, nullptr, &block, &size);
    if (state == MPG123_NEW_FORMAT) {
      long rate = 0;
      int channels = 0, encoding = 0;
      mpg123_getformat(handle, &rate, &channels, &encoding);
      if (known && (rate != sound.rate || channels != sound.channels)) return "it changes its format";
      known = true;
      sound.rate = int(rate), sound.channels = channels;
      // Music is long: growing step by step would copy it again and again.
      const size_t expected = size_t(std::max<off_t>(mpg123_length(handle), 0)) * size_t(channels);
      sound.samples.reserve(std::min(expected, mostSamples(sound)));
    } else if (state != MPG123_OK) {
      // Files cut off at their end still play; what has no single frame does not.
      return known && !sound.samples.empty() ? nullptr : "no sound in it";
    }
    const size_t before = sound.samples.size(), count = size / sizeof(int16_t);
    if (before + count > mostSamples(sound)) return "longer than ten minutes";
    sound.samples.resize(before + count);
    if (count) std::memcpy(&sound.samples[before], block, count * sizeof(int16_t));
  }
}

}  // namespace

SoundPtr decodeSound(std::string_view bytes, std::string_view name, bool asFile) {
  auto sound = std::make_shared<Sound>();
  sound->name = name;
  const bool wav =
      bytes.starts_with("RIFF") && bytes.substr(std::min<size_t>(8, bytes.size())).starts_with("WAVE");
  const char* problem = wav ? readWav(bytes, *sound) : readMp3(bytes, *sound, asFile);
  if (problem) {
    logWarning("sound", "cannot read {}: {}", name, problem);
    return nullptr;
  }
  sound->samples.shrink_to_fit();
  return sound;
}

}  // namespace quennary
