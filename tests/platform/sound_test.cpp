#include "platform/sound.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <numbers>

#include "platform/desktop/mixer.h"

namespace quennary {
namespace {

constexpr int kRate = 44100;

SoundPtr tone(double seconds, int channels = 1, double size = 0.5) {
  auto sound = std::make_shared<Sound>();
  sound->channels = channels;
  for (int i = 0; i < int(seconds * kRate); ++i)
    for (int channel = 0; channel < channels; ++channel)
      sound->samples.push_back(int16_t(32767 * size * std::sin(2 * std::numbers::pi * 420 * i / kRate)));
  return sound;
}

std::string contentOf(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

std::vector<float> mixed(Mixer& mixer, double seconds) {
  std::vector<float> samples(size_t(seconds * kRate) * 2);
  for (size_t done = 0; done < samples.size(); done += 2048)
    mixer.mix(&samples[done], std::min<size_t>(2048, samples.size() - done) / 2);
  return samples;
}

/// The loudest sample of a stretch of time, and the greatest step between neighbours (a click is a big one).
float peak(const std::vector<float>& samples, double from, double to) {
  float most = 0;
  for (size_t i = size_t(from * kRate) * 2; i < std::min(samples.size(), size_t(to * kRate) * 2); ++i)
    most = std::max(most, std::abs(samples[i]));
  return most;
}
float steepest(const std::vector<float>& samples) {
  float most = 0;
  for (size_t i = 2; i < samples.size(); ++i) most = std::max(most, std::abs(samples[i] - samples[i - 2]));
  return most;
}

TEST(Mixer, PlaysLoopsAndEndsInTime) {
  Mixer mixer(kRate);
  mixer.start(1, tone(0.1), {.times = 2});
  mixer.start(2, tone(0.1), {.times = 2, .pitch = 2, .volume = 0});
  const auto heard = mixed(mixer, 0.3);
  EXPECT_NEAR(peak(heard, 0, 0.19), 0.5, 0.01);
  EXPECT_NEAR(peak(heard, 0.19, 0.2), 0.5, 0.01);
  EXPECT_EQ(peak(heard, 0.2031, 0.3), 0);
  EXPECT_LT(steepest(heard), 0.04) << "420 Hz at half size steps by 0.03 at most";
}

TEST(Mixer, ChangesVolumeWithoutClicks) {
  Mixer mixer(kRate);
  mixer.start(1, tone(1, 2), {.from = 0.01, .times = 0});
  auto heard = mixed(mixer, 0.1);
  EXPECT_NEAR(peak(heard, 0.05, 0.1), 0.5, 0.01);
  const auto then = [&](auto change) {
    change();
    const auto more = mixed(mixer, 0.1);
    heard.insert(heard.end(), more.begin(), more.end());
    return peak(more, 0.05, 0.1);
  };
  EXPECT_NEAR(then([&] { mixer.setVolume(1, 0.5); }), 0.25, 0.01);
  EXPECT_EQ(then([&] { mixer.pause(true); }), 0);
  EXPECT_NEAR(then([&] { mixer.pause(false); }), 0.25, 0.01);
  EXPECT_NEAR(then([&] { mixer.setVolume(0.5); }), 0.125, 0.01);
  EXPECT_EQ(then([&] { mixer.stop(1); }), 0);
  EXPECT_LT(steepest(heard), 0.04);
}

TEST(Mixer, HoldsManySoundsBelowTheLimit) {
  Mixer mixer(kRate);
  for (int i = 0; i < 20; ++i) mixer.start(i, tone(0.2), {});
  mixer.start(30, tone(1, 1, 0.1), {});
  const auto heard = mixed(mixer, 1);
  EXPECT_LE(peak(heard, 0, 1), Mixer::kCeiling);
  EXPECT_GT(peak(heard, 0.1, 0.2), 0.9 * Mixer::kCeiling);
  EXPECT_NEAR(peak(heard, 0.8, 1), 0.1, 0.01) << "quiet again, it must have turned up again";
}

TEST(Speaker, SilentOnesReportEndsByTime) {
  auto speaker = std::make_unique<Speaker>(true);
  Scope scope, gone;
  std::string ends;
  const auto once =
      speaker->play(scope, tone(1), {.from = 0.25, .pitch = 0.5, .ended = [&] { ends += "a"; }});
  speaker->play(scope, tone(1), {.times = 2, .ended = [&] { ends += "b"; }});
  const auto endless = speaker->play(scope, tone(1), {.times = 0, .ended = [&] { ends += "never"; }});
  const auto stopped = speaker->play(scope, tone(1), {.ended = [&] { ends += "never"; }});
  const auto cancelled = speaker->play(gone, tone(1), {.ended = [&] { ends += "never"; }});
  speaker->play(scope, nullptr, {.ended = [&] { ends += "0"; }});
  stopped->stop();
  gone.reset();
  EXPECT_FALSE(cancelled->playing());
  for (int i = 0; i < 14; ++i) speaker->poll(0.1);
  EXPECT_EQ(ends, "0");
  EXPECT_NEAR(once->position(), 0.95, 0.001);
  EXPECT_NEAR(endless->position(), 0.4, 0.001);
  speaker->pause(true);
  speaker->poll(5);
  speaker->pause(false);
  EXPECT_EQ(ends, "0");
  for (int i = 0; i < 7; ++i) speaker->poll(0.1);
  EXPECT_EQ(ends, "0ab");
  EXPECT_FALSE(once->playing());

  speaker->play(scope, tone(0.01), {.ended = [&] { speaker.reset(); }});
  speaker->poll(0.1);
  EXPECT_EQ(speaker, nullptr);
  EXPECT_FALSE(endless->playing());
  endless->setVolume(0.5);
}

std::string wav(int kind, int channels, int bits, std::string_view data, uint32_t claimed = 0) {
  std::string file = "RIFF....WAVEfmt ";
  const auto add = [&](uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file += char(value >> (8 * i));
  };
  add(16, 4), add(uint32_t(kind), 2), add(uint32_t(channels), 2), add(kRate, 4);
  add(0, 4), add(0, 2), add(uint32_t(bits), 2);
  file += "data";
  add(claimed ? claimed : uint32_t(data.size()), 4);
  return file.append(data);
}

TEST(SoundFiles, ReadsWavOfEveryWidth) {
  using Samples = std::vector<int16_t>;
  const auto samples = [](const std::string& file) {
    const SoundPtr sound = decodeSound(file, "test");
    return sound ? sound->samples : Samples();
  };
  using std::string_literals::operator""s;
  EXPECT_EQ(samples(wav(1, 1, 8, "\x80\xff\x00"s)), (Samples{0, 32512, -32768}));
  EXPECT_EQ(samples(wav(1, 2, 16, "\x01\x00\xff\xff"s)), (Samples{1, -1}));
  EXPECT_EQ(samples(wav(1, 1, 24, "\x99\x01\x80"s)), (Samples{-32767}));
  EXPECT_EQ(samples(wav(3, 1, 32, "\x00\x00\x80\xbf"s)), (Samples{-32767}));
  EXPECT_EQ(samples(wav(1, 2, 16, "\x01\x00\xff\xff\x05"s, 0xFFFFFFFF)), (Samples{1, -1})) << "cut off";
  for (const auto& broken : {wav(1, 0, 16, "abcd"), wav(1, 3, 16, "abcdef"), wav(2, 1, 4, "abcd"), "RIFF"s,
                             wav(1, 1, 16, ""), "RIFF....WAVE"s, "neither"s, ""s})
    EXPECT_EQ(decodeSound(broken, "broken"), nullptr);
}

/// A fifth of a second of 420 Hz: the silence that mp3 adds on both sides must be cut off again, or loops
/// stumble.
TEST(SoundFiles, ReadsMp3ToItsExactLength) {
  std::string bytes = contentOf("tests/platform/tone.mp3");
  const SoundPtr sound = decodeSound(bytes, "tone");
  ASSERT_NE(sound, nullptr);
  EXPECT_EQ(sound->rate, 22050);
  EXPECT_EQ(sound->channels, 1);
  EXPECT_EQ(sound->samples.size(), 4410u);
  EXPECT_GT(*std::max_element(sound->samples.begin(), sound->samples.begin() + 60), 14000);
  bytes.resize(bytes.size() * 2 / 3);
  const SoundPtr part = decodeSound(bytes, "part of it");
  ASSERT_NE(part, nullptr);
  EXPECT_LT(part->samples.size(), 4410u);
}

/// Without a sound device files are only measured. A recording decodes them, and leaves out what it can't.
TEST(Speaker, RecordsWhatNobodyHears) {
  Speaker speaker(true);
  ASSERT_TRUE(speaker.takesFiles());
  const SoundPtr measured = decodeSound(contentOf("tests/platform/tone.mp3"), "tone", true);
  ASSERT_NE(measured, nullptr);
  const auto broken = std::make_shared<Sound>();
  broken->file = "neither";
  broken->length = 1;

  const std::string file = ::testing::TempDir() + "quennary_recording.wav";
  Scope scope;
  ASSERT_TRUE(speaker.record(file));
  speaker.play(scope, broken, {});
  speaker.play(scope, measured, {});
  speaker.poll(0.3);
  speaker.record("");
  const SoundPtr recorded = decodeSound(contentOf(file), "recording");
  for (const char* part : {"", ".txt"}) std::remove((file + part).c_str());
  ASSERT_NE(recorded, nullptr);
  EXPECT_NEAR(recorded->seconds(), 0.3, 0.001);
  EXPECT_GT(*std::ranges::max_element(recorded->samples), 14000);
}

}  // namespace
}  // namespace quennary
