#include <fmt/format.h>

#include "base/log.h"
#include "content/tool/job.h"
#include "content/tool/sound/effect.h"
#include "content/tool/sound/music.h"

namespace quennary {

namespace {

/// The sounds of one recipe file, with the families that all files share.
std::vector<Statement> readSounds(const Plan& plan, const std::string& recipe) {
  Templates templates;
  for (const std::string& file : {std::string("sounds/parts.txt"), recipe}) {
    std::vector<Statement> statements = readStatements(plan.read(file), file);
    templates.learn(statements);
    if (file == recipe) return templates.expand(statements);
  }
  return {};
}

}  // namespace

void planSounds(Plan& plan) {
  for (const std::string& recipe : plan.list("sounds", ".txt")) {
    if (recipe == "sounds/parts.txt") continue;
    const std::vector<Statement> sounds = readSounds(plan, recipe);
    for (const Statement& sound : sounds) {
      const bool song = sound.kind() == "song";
      if (!song && sound.kind() != "sound")
        sound.fail("\"sound NAME SECONDS\" or \"song NAME\" is expected here");
      Job job;
      job.name = "sounds/" + sound.word(1);
      // Its own text decides what it sounds like, not the rest of its file.
      job.settings = describe(sound);
      job.edition = song ? 6 : 5;
      job.megabytes = song ? 300 : 10;
      job.make = [sound, song](Results& results) {
        const std::string name = sound.word(1);
        if (song) return results.file("sounds/" + name + ".mp3", writeMp3(makeSong(sound), 128));
        results.file("sounds/sfx/" + name + ".mp3", writeMp3(makeEffect(sound), 96));
        // The game looks for these beside the first one.
        for (int version = 2; version <= int(sound.number(3, 1)); ++version)
          results.file(fmt::format("sounds/sfx/{}.{}.mp3", name, version),
                       writeMp3(makeEffect(sound, version), 96));
      };
      plan.add(std::move(job));
    }
  }
}

}  // namespace quennary
