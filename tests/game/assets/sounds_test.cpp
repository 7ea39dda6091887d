#include <fstream>
#include <set>

#include "base/md5.h"
#include "tests/game/assets/assets_test.h"

namespace quennary {
namespace {

TEST_F(AssetsTest, TheLastSituationHasTheMusic) {
  const std::string tone = Folder("tests/platform").read("tone.mp3").value();
  for (const char* track : {"neutral_2", "boss_instance_1"})
    store.put(fmt::format("sounds/{}.mp3", track), tone);
  assets->music.fade(MusicStream::PVP);
  ASSERT_TRUE(until([&] { return assets->music.track() == "neutral_2"; }));
  // The boss is gone before his music has come.
  assets->music.fade(MusicStream::FIGHT_BOSS_INSTANCE);
  assets->music.fade(MusicStream::PVP);
  wait(3s);
  EXPECT_EQ(assets->music.track(), "neutral_2");
  // Off and on again within the time of a fade.
  assets->music.setMusicActive(false);
  EXPECT_EQ(assets->music.track(), "");
  assets->music.setMusicActive(true);
  EXPECT_TRUE(until([&] { return assets->music.track() == "neutral_2"; }));
  // One that is lost comes late.
  const std::string station[] = {"sounds/station_1.mp3", "sounds/ambient_station_1.mp3"};
  assets->music.fade(MusicStream::STATION);
  ASSERT_TRUE(until([&] { return store.asked(station[0]) + store.asked(station[1]) > 0; }));
  for (const std::string& track : station) store.put(track, tone);
  EXPECT_TRUE(until([&] { return assets->music.track().ends_with("station_1"); }));
  // After a silence the situation still has its track.
  const std::string_view drawn = assets->music.track();
  for (int i = 0; i < 10; ++i) {
    assets->music.setMusicActive(false);
    assets->music.setMusicActive(true);
    ASSERT_TRUE(until([&] { return !assets->music.track().empty(); }));
    EXPECT_EQ(assets->music.track(), drawn);
  }
}

TEST_F(AssetsTest, ModelsClickWhenPressedAndClassicButtonsWhenLetGo) {
  store.put("ui/textures/modelData", R"({"textures":[],"models":{"UI_OK":{"t":"dc","c":[{"t":"b","n":"ok",
            "u":{"t":"i","w":50,"h":50},"o":{"t":"i","w":50,"h":50},"d":{"t":"i","w":50,"h":50}}]}}})");
  int clicks = 0;
  engine.stage->clicked.connect(scope, [&] { ++clicks; });
  const auto clicksOf = [&](ModelLibrary& library, const char* window, const char* name) {
    library.init(scope, [](bool) {});
    EXPECT_TRUE(until([&] { return library.has(window); }));
    const auto button = engine.stage->scene()->add(library.getClip(window)->button(name));
    button->moveTo(0, 0);
    using Phase = PointerInput::Phase;
    std::string heard;
    const auto touch = [&](Phase phase, float place) {
      engine.stage->handle(PointerInput{1, phase, place, place});
      heard += std::to_string(std::exchange(clicks, 0));
    };
    touch(Phase::began, 10);
    touch(Phase::ended, 10);
    touch(Phase::began, 10);
    touch(Phase::moved, 190);
    touch(Phase::ended, 190);
    button->removeFromParent();
    return heard;
  };
  EXPECT_EQ(clicksOf(assets->models, "UI_OK", "ok"), "10100");
  EXPECT_EQ(clicksOf(assets->classloader, "UI_CONFIRM_DIALOG", "port_btn"), "01000");
}

TEST_F(AssetsTest, ALostSoundIsNotAskedForAtEveryShot) {
  store.put("sounds/sfx/shot.mp3", "");
  engine.setFrameTime(0.05);
  for (const Duration end = engine.clock.now() + 10s; engine.clock.now() < end;) {
    assets->sounds.play("shot");
    engine.step();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_GT(store.asked("sounds/sfx/shot.mp3"), 1);
  EXPECT_LE(store.asked("sounds/sfx/shot.mp3"), 5);
}

TEST_F(AssetsTest, AVolleyDoesNotPileUp) {
  store.put("sounds/sfx/shot.mp3", Folder("tests/platform").read("tone.mp3").value());
  SoundManager& sounds = assets->sounds;
  sounds.play("shot", 0);  // only loads it
  ASSERT_TRUE(until([&] { return store.asked("sounds/sfx/shot.mp3") && assets->content.loading() == 0; }));
  const std::string wav = folder_ + "/volley.wav";
  ASSERT_TRUE(engine.speaker.record(wav));
  sounds.play("shot", 0.1);
  for (int i = 0; i < 6; ++i) sounds.play("shot", 0.8);
  for (const double distance : {1000, 2000}) sounds.play("shot", sounds.spaceVolume(distance));
  wait(1s);
  sounds.play("shot", 0.8);
  sounds.setEffects(false);
  sounds.play("shot", 0.8);
  engine.speaker.record("");
  std::ifstream labels(wav + ".txt");
  std::string heard, line;
  while (std::getline(labels, line)) heard += line.substr(line.rfind(' '));
  EXPECT_EQ(heard, " 0.10 0.80 0.24 0.24 0.24 0.80") << "the far one makes room for a near one";
}

TEST_F(AssetsTest, NoVersionOfASoundComesTwiceInARow) {
  const std::string tone = Folder("tests/platform").read("tone.mp3").value();
  std::string list;
  for (const char* version : {"shot", "shot.2", "shot.3"}) {
    const std::string path = fmt::format("sounds/sfx/{}.mp3", version);
    store.put(path, tone);
    list += md5(tone) + " " + path + "\n";
  }
  store.put("version", "1");
  store.put("files.txt", list);
  assets->content.askVersion(scope, [](const std::string&) {});
  ASSERT_TRUE(until([&] { return store.asked("files.txt") == 1; }));
  assets->sounds.play("shot", 0);  // only loads it
  ASSERT_TRUE(until([&] { return store.asked("sounds/sfx/shot.3.mp3") && assets->content.loading() == 0; }));
  const std::string wav = folder_ + "/versions.wav";
  ASSERT_TRUE(engine.speaker.record(wav));
  for (int i = 0; i < 12; ++i) {
    assets->sounds.play("shot", 0.8);
    wait(1s);
  }
  engine.speaker.record("");
  std::ifstream labels(wav + ".txt");
  std::set<std::string> heard;
  std::string line, before;
  while (std::getline(labels, line)) {
    const std::string version = line.substr(line.rfind('\t') + 1);
    EXPECT_NE(version, std::exchange(before, version));
    heard.insert(version);
  }
  EXPECT_EQ(heard, (std::set<std::string>{"shot 0.80", "shot.2 0.80", "shot.3 0.80"}));
}

}  // namespace
}  // namespace quennary
