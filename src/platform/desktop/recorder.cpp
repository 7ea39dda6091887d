/*
 * Mixes sounds into a wav file as advance() is called, and notes in a second text file when each
 * one started. The header holds the size of the samples, which is known only at the end. So the
 * constructor writes one for zero frames, which takes up its 44 bytes, and the destructor goes
 * back and writes it again.
 */
#include "platform/desktop/recorder.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "base/log.h"

namespace quennary {
namespace {

constexpr int kRecordedRate = 44100;
constexpr uint32_t kFrameBytes = 4;  // two samples of 16 bits

}  // namespace

Recorder::Recorder(const std::string& file)
    : file_(file), wav_(file, std::ios::binary), labels_(file + ".txt"), mixer_(kRecordedRate) {
  writeHeader();
}

Recorder::~Recorder() {
  wav_.seekp(0);
  writeHeader();
  wav_.close();
  // Closing writes what was still buffered, so only now does the stream tell whether all went
  // well.
  if (wav_)
    logInfo("sound", "{} has {:.1f} s with up to {} sounds at once, turned down by up to {:.1f} dB", file_,
            double(frames_) / kRecordedRate, mostVoices_, -20 * std::log10(lowest_));
  else
    logError("sound", "{} can't be written", file_);
}

void Recorder::start(int voice, const SoundPtr& sound, const Start& how) {
  // The mixer needs samples, so a sound that names a file is decoded first.
  const SoundPtr decoded = sound->file.empty() ? sound : decodeSound(sound->file, sound->name);
  if (!decoded) return;
  mixer_.start(voice, decoded, how);
  const double now = double(frames_) / kRecordedRate;
  labels_ << fmt::format("{:.3f}\t{:.3f}\t{} {:.2f}\n", now, now, sound->name, how.volume);
}

void Recorder::advance(double seconds) {
  due_ += seconds * kRecordedRate;
  // Only whole frames are written: 1/144 s is 306.25 of them, so 306 go out, and about every
  // fourth call gets 307.
  const size_t frames = size_t(due_);
  due_ -= double(frames);
  // Counted before mixing, which removes voices that end.
  mostVoices_ = std::max(mostVoices_, mixer_.voices());
  std::vector<float> samples(2 * frames);
  mixer_.mix(samples.data(), frames);
  std::string bytes;
  lowest_ = std::min(lowest_, mixer_.headroom());
  for (const float sample : samples) {
    // The mixer's ceiling of 0.841 keeps this within 16 bits, at 27557 or less.
    const int value = int(std::lround(sample * 32767));
    bytes += char(value & 0xFF);
    bytes += char((value >> 8) & 0xFF);
  }
  wav_ << bytes;
  frames_ += uint32_t(frames);
}

void Recorder::writeHeader() {
  const auto number = [&](uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) wav_.put(char((value >> (8 * i)) & 0xFF));
  };
  const uint32_t size = frames_ * kFrameBytes;
  wav_ << "RIFF";
  number(36 + size, 4);
  wav_ << "WAVEfmt ";
  number(16, 4);
  number(1, 2);  // whole numbers
  number(2, 2);
  number(kRecordedRate, 4);
  number(kRecordedRate * kFrameBytes, 4);
  number(kFrameBytes, 2);
  number(16, 2);
  wav_ << "data";
  number(size, 4);
}

std::unique_ptr<SoundOutput> SoundOutput::record(const std::string& file) {
  auto recorder = std::make_unique<Recorder>(file);
  // If the file couldn't be opened, the recorder is destroyed here, and its destructor logs the
  // error.
  return recorder->running() ? std::move(recorder) : nullptr;
}

}  // namespace quennary
