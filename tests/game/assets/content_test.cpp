/*
 * Runs the game's asset loading against a small local server and checks what a player would see
 * after content changes, breaks, comes late or is missing. A test fills the store and sometimes
 * the file cache, starts a load, then steps the engine with until() until a callback or a visible
 * state shows the result. Loads finish only while the engine steps, so checks follow such a wait.
 * Textures are plain red or blue, so one pixel tells old art from new.
 */
#include <filesystem>

#include "base/log.h"
#include "base/md5.h"
#include "tests/game/assets/assets_test.h"

namespace quennary {
namespace {

TEST_F(AssetsTest, ChangedContentShowsInTheRunningGame) {
  addAtlas("moons", {"moon"}, "");
  addAtlas("suns", {"sun"}, "");
  store.put("version", "1");
  store.put("locale/en.l", R"({"hello":"Hello"})");
  store.put("ui/textures/modelData", R"({"textures":[],"models":{}})");
  store.put("library/library.json", R"({"textures":[],"models":{}})");
  store.put("web/textures.xml", "<Textures/>");
  readTable();
  const FramesPtr moon = picture("moon"), sun = picture("sun");
  const std::string blue = texture(40, 30, 1, true), larger = texture(80, 60, 1, true);
  EXPECT_GT(seen(moon->front())[0], 200);

  store.put("locale/en.l", R"({"hello":"Good day"})");
  // addAtlas() appends to the table, so it starts empty again; otherwise both atlases would be
  // listed twice.
  table_ = Value::list();
  addAtlas("moons", {"moon"}, "");
  // The sun goes from 40 by 30 at the left edge to 60 by 60 at x = 20, so its width tells which
  // description it was cut by.
  table_.push(Value::object({{"name", "suns"},
                             {"width", 80},
                             {"height", 60},
                             {"frames", Value::list({Value::list({"sun", 20, 0, 60, 60})})}}));
  // This has to follow addAtlas(), which has just stored a red texture under the same path.
  store.put("textures/moons.atf", blue);
  store.put("textures/suns.atf", larger);
  store.put("textures/atlases.json", writeJson(Value::object({{"atlases", table_}})));
  store.put("files.txt",
            fmt::format("{} textures/moons.atf\n{} textures/suns.atf\n", md5(blue), md5(larger)));
  bool refreshed = false;
  assets->refreshed.connect(scope, [&] { refreshed = true; });
  engine.stage->handle(KeyInput{Key(116)});  // F5
  ASSERT_TRUE(until([&] { return refreshed; }));
  EXPECT_EQ(Global::_ln("hello"), "Good day");
  // The moon's description is unchanged, so the frames fetched before the refresh must turn blue
  // themselves. seen() draws them anew at each try, as the texture may arrive after the signal.
  EXPECT_TRUE(until([&] { return seen(moon->front())[2] > 200; })) << "where it is seen";
  EXPECT_EQ(picture("sun")->front()->width(), 60) << "it has moved";
  EXPECT_GT(seen(sun->front())[0], 200) << "who shows the old one keeps it";
}

/// An update of the art while the game runs, which moves the pictures in their atlas.
TEST_F(AssetsTest, NewArtIsTakenOverWithItsDescription) {
  addAtlas("moons", {"moon"}, "");
  addAtlas("suns", {"sun"}, "");
  store.put("version", "1");
  store.put("locale/en.l", R"({"hello":"Hello"})");
  store.put("library/library.json", R"({"textures":[],"models":{}})");
  // The doubled braces are fmt's escapes for single ones; only the x of the panel's region varies,
  // first 0 and later 20.
  const auto describePanel = [&](int left) {
    store.put("ui/textures/modelData",
              fmt::format(R"({{"textures":["panels"],"models":{{"PANEL":{{"t":"dc","n":"PANEL","c":[
                              {{"t":"i","n":"image","ht":true,"tn":"panels",
                                "r":{{"x":{},"y":0,"w":20,"h":10}}}}]}}}}}})",
                          left));
  };
  describePanel(0);
  store.put("web/textures.xml", "<Textures/>");
  std::string list;
  for (const char* name : {"moons", "suns"})
    store.change(fmt::format("textures/{}.atf", name),
                 [&](auto& file) { list += fmt::format("{} textures/{}.atf\n", md5(file.body), name); });
  store.put("files.txt", list);
  bool known = false;
  assets->content.askVersion(scope, [&](const std::string&) { known = true; });
  ASSERT_TRUE(until([&] { return known; }));
  addAtlas("stars", {"star"}, "");
  // The 503 keeps the star's frames empty while the game already holds them. Its atlas was added
  // after the list was built, so it has no digest there.
  store.change("textures/stars.atf", [](auto& file) { file.status = 503; });
  readTable();
  const FramesPtr moon = picture("moon"), star = picture("star");
  EXPECT_FALSE(real(star)) << "it is late";
  bool described = false;
  assets->models.init(scope, [&](bool) { described = true; });
  ASSERT_TRUE(until([&] { return described; }));
  const auto panel = assets->models.getClip("PANEL")->image("image");

  const std::string larger = texture(80, 60, 1, true);
  const auto moved = [](const char* atlas, const char* name) {
    return Value::object({{"name", atlas},
                          {"width", 80},
                          {"height", 60},
                          {"frames", Value::list({Value::list({name, 20, 0, 60, 60})})}});
  };
  describePanel(20);
  // put() replaces the whole entry, so this also sets the status back from 503 to 200.
  store.put("textures/stars.atf", larger);
  store.put("textures/suns.atf", larger);
  store.put("textures/atlases.json",
            writeJson(Value::object(
                {{"atlases", Value::list({table_.at(0), moved("suns", "sun"), moved("stars", "star")})}})));
  // Keeps the first line of the old list, the moons, and gives the suns their new digest; the
  // stars stay unlisted.
  store.put("files.txt", list.substr(0, list.find('\n') + 1) + md5(larger) + " textures/suns.atf\n");
  store.put("version", "2");
  const FramesPtr sun = picture("sun");  // the first file of the new version that the game meets
  EXPECT_TRUE(until([&] { return real(sun); }));
  EXPECT_EQ(sun->front()->width(), 60) << "cut as the new description says";
  // This compares pointers: the very same frames must come back, not equal ones made again.
  EXPECT_EQ(picture("moon"), moon) << "what is the same stays";
  EXPECT_TRUE(until([&] { return real(star); })) << "who shows it needn't know that it has moved";
  EXPECT_EQ(star->front()->width(), 60);
  // Until now the server answered 404 for this file, so the open panel had no picture. It must now
  // fill with the region at x = 20, though the clip was made when that was 0.
  store.put("ui/textures/panels.atf", larger);
  EXPECT_TRUE(until([&] { return panel->texture()->filled(); })) << "nor does an open window";
  EXPECT_EQ(panel->texture()->region().x, 20);
}

TEST_F(AssetsTest, ADamagedCopyIsReplaced) {
  addAtlas("moons", {"moon"}, "");
  cachedFiles().write("textures/moons.atf", "QTEX half a download");
  readTable();
  EXPECT_TRUE(real(picture("moon")));
  // The damaged text has 20 bytes, so more than 50 means that a real texture has taken its place;
  // a missing file counts as 0.
  EXPECT_GT(cachedFiles().read("textures/moons.atf").value_or("").size(), 50u);
}

TEST_F(AssetsTest, OnlyFilesWithTheListedDigestAreKept) {
  store.put("version", "1");
  store.put("files.txt", md5("the whole sound") + " beep.mp3\n");
  assets->content.askVersion(scope, [](const std::string&) {});
  ASSERT_TRUE(until([&] { return store.asked("files.txt") == 1; }));
  engine.setFrameTime(0.05);
  // The file is declared before the scope and so outlives it, since both callbacks write to it. A
  // failed load gives "none", which differs from both bodies.
  const auto load = [&] {
    std::optional<std::string> file;
    Scope loading;
    assets->content.load<const std::string>(
        loading, "beep.mp3", ContentStore::Keep::cached, ContentStore::whole(),
        [&](const ContentStore::Bytes& bytes) { file = *bytes; }, [&] { file = "none"; });
    EXPECT_TRUE(until([&] { return file.has_value(); }));
    return file.value_or("");
  };
  store.put("beep.mp3", "the whole");
  EXPECT_EQ(load(), "none");
  EXPECT_FALSE(cachedFiles().has("beep.mp3"));
  EXPECT_TRUE(logged(Level::error, "URLLoader (beep.mp3)"));
  store.put("beep.mp3", "the whole sound");
  // The server has the right file now, but the cache holds a wrong one: a kept copy must pass the
  // digest as well.
  cachedFiles().write("beep.mp3", "an altered copy");
  EXPECT_EQ(load(), "the whole sound");
}

TEST_F(AssetsTest, AFileThatTricklesInIsGivenUp) {
  std::atomic<bool> ended = false;
  TinyServer slow([&](TinyConnection& connection) {
    connection.readTo("\r\n\r\n");
    connection.write("HTTP/1.1 200 Here\r\nContent-Length: 1000000\r\n\r\n");
    // At one byte every 10 ms, the promised million would take nearly three hours, though the
    // connection never falls silent. The flag ends the loop if the client stays connected.
    for (; connection.good() && !ended; std::this_thread::sleep_for(10ms)) connection.write("x");
  });
  assets->content.setAddresses({slow.address("/storage"), ""});
  engine.setFrameTime(0.25);
  std::string heard;
  const Duration begun = engine.clock.now();
  assets->content.load<const std::string>(
      scope, "slow.xml", ContentStore::Keep::fresh, ContentStore::whole(),
      [&](const ContentStore::Bytes&) { heard += "came "; }, [&] { heard += "late "; });
  EXPECT_TRUE(until([&] { return !heard.empty(); }));
  EXPECT_LE(engine.clock.now() - begun, 20s) << "nobody waits longer for a single file";
  store.put("slow.xml", "quick");
  assets->content.setAddresses({store.address(), ""});
  // Giving up reports the failure once but doesn't end the request: the file still arrives when a
  // better address is set. The exact text also rules out a second "late".
  EXPECT_TRUE(until([&] { return heard == "late came "; })) << heard;
  ended = true;
}

// Paths that climb out, start at the root or hold a backslash or line break must end in the
// failure callback. "textures/../../x" goes down one folder and up two, so it would land beside
// the store's folder.
TEST_F(AssetsTest, NothingLeavesTheFolder) {
  for (const char* path : {"../secret", "/etc/passwd", "textures/../../x", "a\\b", "a\nb", ""}) {
    std::optional<bool> found;
    assets->content.load<const std::string>(
        scope, path, ContentStore::Keep::cached, ContentStore::whole(),
        [&](const ContentStore::Bytes&) { found = true; }, [&] { found = false; });
    EXPECT_TRUE(until([&] { return found.has_value(); }));
    EXPECT_FALSE(*found) << path;
  }
}

TEST_F(AssetsTest, AFaceIsFetchedWhenItsFirstLetterAppears) {
  store.put("fonts/mssong.clip", "<html>Not here</html>");
  // Needs the built content under the working directory; value() throws if the font isn't there.
  store.put("fonts/unbom.clip", Folder("build/content").read("fonts/unbom.clip").value());
  const auto drawn = [](char32_t letter) {
    return Fonts::shared().typeface("text", false).glyph(letter).index != 0;
  };
  // Asking for the letter is what starts the fetch, so the first try finds glyph 0, the missing
  // one.
  EXPECT_FALSE(drawn(U'한'));
  EXPECT_TRUE(until([&] { return drawn(U'한'); }));
  EXPECT_EQ(store.asked("fonts/mssong.clip"), 0);
  EXPECT_FALSE(drawn(U'中'));
  // The page comes with status 200, so only its content can give it away. More than one request
  // shows that it is tried again.
  EXPECT_TRUE(until([&] { return store.asked("fonts/mssong.clip") > 1; })) << "an error page is no font";
  EXPECT_FALSE(cachedFiles().has("fonts/mssong.clip"));
}

TEST_F(AssetsTest, SpeaksTheLanguageOfThePlayer) {
  // The last row limits the languages to English and German, so French falls back to "en". It
  // stands last because the limit would still hold for rows after it.
  const struct {
    const char *chosen, *all, *language;
  } cases[] = {{"pt-BR", "", "pt"}, {"ja", "", "jp"}, {"de", "", "de"}, {"fr", "en de", "en"}};
  for (const auto& [chosen, all, language] : cases) {
    if (*all) assets->localization.setLanguages(all);
    cache->storeValue("game_language", chosen);
    EXPECT_EQ(assets->localization.getCurrentLanguage(), language) << chosen;
  }
  EXPECT_EQ(Global::_ln("Any.Key"), "") << "there are no words yet";
  store.put("locale/en.l", R"({"hello":"Hello"})");
  std::optional<bool> spoken;
  assets->localization.load(scope, "pl", [&](bool loaded) { spoken = loaded; });
  ASSERT_TRUE(until([&] { return spoken.has_value(); }) && *spoken);
  EXPECT_EQ(Global::_ln("hello"), "Hello") << "nobody has translated it";
  store.put("locale/de.l", R"({"Hangar.Wave":"Welle <WAVE> von <ALL>"})");
  std::optional<bool> good;
  assets->localization.load(scope, "de", [&](bool loaded) { good = loaded; });
  ASSERT_TRUE(until([&] { return good.has_value(); }) && *good);
  // The key is found whatever its case, and the names in angle brackets are replaced by the values
  // given.
  EXPECT_EQ(Global::_ln2("HANGAR.wave", Value::object({{"WAVE", 3}, {"ALL", 9}})), "Welle 3 von 9");
  // Once words are loaded, an unknown key comes back in lower case rather than empty as before.
  EXPECT_EQ(Global::_ln("Not.There"), "not.there");
  // A language that can't be had leaves the words that there are.
  assets->localization.load(scope, "tr", [&](bool loaded) { good = loaded; });
  // The flag is still true from the German load, so the wait is for it to turn false.
  ASSERT_TRUE(until([&] { return !*good; }));
  EXPECT_TRUE(Global::_lnCheck("hangar.wave"));
}

}  // namespace
}  // namespace quennary
