/*
 * Makes sounds from recipes and measures the resulting waves. One test runs the sound recipes of
 * the content folder, with their shared templates, through makeEffect and checks peak, loudness
 * and the share that small speakers can play. The other builds a looping effect and a short song
 * from text and compares the two ends of each wave.
 */
#include <gtest/gtest.h>

#include "content/tool/job.h"
#include "content/tool/sound/effect.h"
#include "content/tool/sound/music.h"

namespace quennary {
namespace {

Statement soundFrom(const std::string& text) { return readStatements(text, "here").front(); }

TEST(Sound, EveryEffectIsHeardOnAPhone) {
  const Plan plan("content");
  for (const std::string& recipe : plan.list("sounds", ".txt")) {
    // These two are not lists of effects; the first is learned below as templates for the others.
    if (recipe == "sounds/parts.txt" || recipe == "sounds/music.txt") continue;
    Templates templates;
    std::vector<Statement> parts = readStatements(plan.read("sounds/parts.txt"), "parts");
    std::vector<Statement> sounds = readStatements(plan.read(recipe), recipe);
    templates.learn(parts);
    templates.learn(sounds);
    for (const Statement& sound : templates.expand(sounds)) {
      const Measure heard = measure(makeEffect(sound));
      EXPECT_GT(heard.above300, 0.25f) << sound.word(1) << " is too low for small speakers";
      EXPECT_LT(heard.peak, -1) << sound.word(1);
      EXPECT_GT(heard.loudness, -34) << sound.word(1);
      EXPECT_LT(heard.loudness, -12) << sound.word(1);
    }
  }
}

TEST(Sound, LoopsCloseWithoutASeam) {
  const struct {
    const char* name;
    Wave wave;
  } loops[] = {
      {"engine",
       makeEffect(soundFrom("sound x 1.5\n  saw 100 attack 0.001 hold 2 decay 1 low 900\n  loop 1\n"))},
      {"song", makeSong(soundFrom("song x\n  tempo 120 2\n  chords Dm9\n  each 1\n  pad 0.5\n"
                                  "    sine 1 attack 0.2 long decay 1\n  loudness -20 0.75\n"))}};
  for (const auto& [name, wave] : loops) {
    // The largest step between neighbours shows how fast this wave moves anyway. With a step of
    // 0.02, the jump from the last sample back to the first may be at most 0.02 * 1.5 + 0.0001 =
    // 0.0301.
    double step = 0;
    for (size_t i = 1; i < wave.size(); ++i)
      step = std::max(step, double(std::fabs(wave.left[i] - wave.left[i - 1])));
    EXPECT_LE(std::fabs(wave.left.front() - wave.left.back()), step * 1.5 + 1e-4) << name;
  }
  // The sound is declared 1.5 long, but its loop line sets the length to 1.
  EXPECT_NEAR(loops[0].wave.seconds(), 1, 1e-4);
  EXPECT_NEAR(loops[1].wave.seconds(), 4, 1e-4);
}

}  // namespace
}  // namespace quennary
