#include "display/text.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <sstream>

#include "base/log.h"
#include "base/utf8.h"
#include "display/fonts_built_in.h"
#include "display/stage.h"

namespace quennary {
namespace {

/// The lines of a text as it is shown, split by bars.
std::string linesOf(const TextField& field) {
  std::string lines;
  std::string_view rest = field.text();
  float y = 0;
  for (size_t i = 0; !rest.empty(); ++i) {
    const float top = field.characterBounds(i).y;
    const char32_t c = nextCharacter(rest);
    if (top > y) lines += '|';
    y = top;
    if (c != '\n') appendUtf8(lines, c);
  }
  return lines;
}

TEST(Text, BreaksLinesWhereReadersExpectIt) {
  const float letter = measureText("n", {.size = 20}).x;
  const struct {
    const char* text;
    float letters;  // width of the box
    const char* lines;
  } cases[] = {
      {"nnn nnn nnn", 7.7f, "nnn nnn |nnn"},
      {"nnn  nnn", 3.5f, "nnn  |nnn"},  // blanks hang over the edge
      {"nnnnnn nn", 4.5f, "nnnn|nn nn"},
      {"nnn-nnn", 5, "nnn-|nnn"},
      {"nnnn -44", 7, "nnnn |-44"},
      {"nnn nnn : nn", 6.8f, "nnn |nnn : nn"},  // as French has it
      {"nnn « nnn »", 6.5f, "nnn |« nnn »"},
      {"n\nn\r\nn\n\nn", 9, "n|n\r|n||n"},
      {"中中中中", 3.9f, "中中中|中"},
      {"中中中。中", 3.9f, "中中|中。中"},  // never begins a line
      {"中中「中」", 3.9f, "中中|「中」"},  // never ends one
      {"中中nn nn", 3.9f, "中中|nn |nn"},
      {"写真を表示", 4.9f, "写真を|表示"},  // behind a phrase
      {"採掘ボット", 3.9f, "採掘|ボット"},  // between words
      {"艦を受け取る", 5.9f, "艦を|受け取る"},
      {"艦の受取済確認一覧表", 9.9f, "艦の受取済確認一覧|表"},  // as long as it leaves no large gap
      {"素材を3個、受け取る", 7.9f, "素材を3個、|受け取る"},
  };
  // The built-in face has the same box for all of these, as wide as it likes.
  const float box = measureText("中", {.size = 20}).x;
  for (const auto& each : cases) {
    const float unit = each.text[0] == 'n' ? letter : box;
    EXPECT_EQ(linesOf(TextField(each.letters * unit, 0, each.text, {.fillsEnd = false})), each.lines);
  }
}

TEST(Text, LeavesNoShortWordAloneInTheLastLine) {
  const float letter = measureText("n", {.size = 20}).x;
  const struct {
    const char* text;
    float letters;
    const char* lines;
  } cases[] = {
      {"nnn nnn nnn n", 10.7f, "nnn nnn |nnn n"},
      {"nnn nnn nnn nnnn", 10.7f, "nnn nnn nnn |nnnn"},  // long enough
      {"nnnnnnnnnnn n", 11.5f, "nnnnnnnnnnn |n"},        // nothing could join it
      {"nnn nnn nnn\nn", 10.7f, "nnn nnn nnn|n"},        // meant to stand there
  };
  for (const auto& each : cases)
    EXPECT_EQ(linesOf(TextField(each.letters * letter, 0, each.text)), each.lines);
}

TEST(Text, SpellsTheSharpSOutInCapitals) {
  const TextStyle capitals{.size = 20, .capitals = true};
  EXPECT_FLOAT_EQ(measureText("Maß", capitals).x, measureText("Mass", capitals).x);
}

TEST(Text, StandsInItsBoxAsTold) {
  const TextStyle style{.size = 20, .leading = 4, .wrap = false, .shadow = 0};
  TextField field(0, 0, "AVAVA\nA", style);
  const float width = field.textWidth(), height = field.textHeight();
  EXPECT_EQ(field.localBounds(), (Rect{0, 0, width, height})) << "without a size it is as large as its text";
  EXPECT_FLOAT_EQ(height, 24 + 4 + 24);
  EXPECT_LT(width, 3 * measureText("A", style).x + 2 * measureText("V", style).x) << "kerning is missing";

  const struct {
    Align align;
    Vertical vertical;
    Point corner;  // of the second line
  } cases[] = {{Align::left, Vertical::top, {0, 28}},
               {Align::centre, Vertical::middle, {(200 - 11) / 2.f, 24 + 28}},
               {Align::right, Vertical::bottom, {200 - 11, 48 + 28}}};
  field.setSize(200, 100);
  for (const auto& each : cases) {
    TextStyle aligned = style;
    aligned.align = each.align, aligned.vertical = each.vertical;
    field.setStyle(aligned);
    const Rect second = field.characterBounds(6);
    EXPECT_NEAR(second.x, each.corner.x, 1);
    EXPECT_NEAR(second.y, each.corner.y, 0.1);
    // Carets get back to where characters stand.
    for (size_t i = 0; i <= 7; ++i) {
      const Rect at = field.characterBounds(i);
      EXPECT_EQ(field.characterAt({at.x + 1, at.y + 1}), i);
    }
  }
}

TEST(Text, ShrinksUntilItFitsButStaysLegible) {
  TextStyle style{.size = 20, .shrink = true};
  EXPECT_FLOAT_EQ(TextField(200, 20, "Fits", style).textHeight(), 24)
      << "one line may be higher than its box";
  const TextField lines(100, 50, "More words than the box has room for at first", style);
  EXPECT_LE(lines.textHeight(), 50);
  EXPECT_GE(lines.textHeight(), 35) << "it shrank more than it had to";
  const TextField word(60, 0, "Incomprehensible", style);
  EXPECT_EQ(word.lineCount(), 2) << "half the size is the least; then it must break";
  EXPECT_FLOAT_EQ(word.textHeight(), 24);
}

TEST(Text, ReadsTheMarkupItKnowsAndShowsTheRest) {
  const std::pair<const char*, const char*> cases[] = {
      {"a <b>b</b> <I>c</I><br>d<BR/>e", "a b c\nd\ne"},
      {"1 < 2 > 0 <x>y</x> <", "1 < 2 > 0 <x>y</x> <"},
      {"&lt;b&gt; &amp;amp; &#1044;&#x416; &nothing; &", "<b> &amp; ДЖ &nothing; &"},
      {"<font size='40' color=#ff0000 face=\"heading\">big</font></font></b>", "big"},
  };
  TextField field(0, 0);
  for (const auto& [markup, shown] : cases) {
    field.setMarkup(markup);
    EXPECT_EQ(field.text(), shown);
  }
  EXPECT_FLOAT_EQ(field.textHeight(), 48) << "the size given in the markup holds";
  field.setMarkup("<b>n</b><font size='+20'>n</font>n");
  EXPECT_NEAR(field.characterBounds(1).width, 2 * field.characterBounds(2).width, 0.1);
  field.setText("<b>plain</b>");
  EXPECT_EQ(field.text(), "<b>plain</b>");
}

TEST(Fonts, TakeFacesInOrderAndSurviveBrokenOnes) {
  Fonts& fonts = Fonts::shared();
  const TextField field(0, 0, "Width", {.font = "test"});
  const float before = field.textWidth(), bold = measureText("Width", {.bold = true}).x;
  std::string damaged = builtInFace(true);
  damaged.resize(damaged.size() / 3);
  EXPECT_FALSE(fonts.add("test", damaged));
  EXPECT_FALSE(fonts.add("test", "no font at all"));
  EXPECT_TRUE(logged(Level::warning, "a face for \"test\" cannot be used: it is no font file"));
  EXPECT_FALSE(fonts.has("test"));
  EXPECT_EQ(field.textWidth(), before);

  EXPECT_TRUE(fonts.add("test", builtInFace(true)));
  EXPECT_EQ(field.textWidth(), bold) << "texts that are there must take the new face";
  fonts.clear("test");
  EXPECT_EQ(field.textWidth(), before);
}

TEST(Fonts, DrawCapitalsOfOneHeight) {
  std::ostringstream bytes;
  bytes << std::ifstream("content/fonts/Exo2-Bold.ttf", std::ios::binary).rdbuf();
  Face face(std::make_shared<const std::string>(bytes.str()), 0);
  // The highest row that is more than a shade.
  const auto top = [&face](char32_t letter, int pixels) {
    GlyphPicture picture;
    EXPECT_TRUE(face.draw(face.glyph(letter), {.quarters = uint16_t(pixels * 4)}, 0, picture));
    const auto row = std::ranges::find_if(picture.coverage, [](uint8_t part) { return part > 127; });
    return picture.top - int(row - picture.coverage.begin()) / std::max(picture.width, 1);
  };
  for (const int pixels : {18, 23, 24, 29, 30}) EXPECT_EQ(top('B', pixels), top('H', pixels)) << pixels;
}

class DrawnText : public testing::Test {
 protected:
  static constexpr int kWidth = 200, kHeight = 60;

  Picture drawn() {
    renderer.begin(kWidth, kHeight);
    stage->draw(renderer);
    renderer.end();
    return renderer.read();
  }
  Picture settled() {
    for (int i = 0; i < 4; ++i) drawn();
    return drawn();
  }
  std::shared_ptr<TextField> add(std::string_view text, TextStyle style = {}) {
    return stage->scene()->add(make<TextField>(0.f, 0.f, text, style));
  }
  /// Where a glyph lies in its page may change the last bits.
  static int difference(const Picture& a, const Picture& b) {
    int most = 0;
    for (size_t i = 0; i < a.pixels.size(); ++i) most = std::max(most, std::abs(a.pixels[i] - b.pixels[i]));
    return most;
  }
  static int lit(const Picture& picture) {
    int sum = 0;
    for (size_t i = 0; i < picture.pixels.size(); i += 4) sum += picture.pixels[i] > 60;
    return sum;
  }

  std::unique_ptr<Window> window = Window::open({.width = kWidth, .height = kHeight, .headless = true});
  Renderer renderer;
  std::shared_ptr<Stage> stage = make<Stage>(float(kWidth), float(kHeight));
};

TEST_F(DrawnText, IsAsSharpAsItCanBe) {
  const auto field = add("Sharp", {.size = 16});
  field->moveTo(10, 10);
  const Picture whole = settled();
  EXPECT_GT(lit(whole), 100);
  field->moveTo(10.4f, 9.7f);
  EXPECT_LE(difference(drawn(), whole), 3) << "upright text stands on whole pixels";

  // Scaled by its parents or as large by itself: the same, once it rests.
  field->setStyle({.size = 8});
  stage->scene()->setScale(2);
  field->moveTo(5, 5);
  EXPECT_LE(difference(settled(), whole), 3);
}

TEST_F(DrawnText, FillsNoPagesWhileItIsScaled) {
  const auto field = add("The quick brown fox jumps over the lazy dog 0123456789");
  settled();
  const size_t before = TexturePage::bytesInUse();
  for (float scale = 0.02f; scale < 8; scale *= 1.01f) {
    field->setScale(scale);
    drawn();
  }
  EXPECT_EQ(TexturePage::bytesInUse(), before);
}

TEST_F(DrawnText, ComesBackAsItWas) {
  const auto field = add("Хранить вечно — keep 123");
  const Picture before = settled();
  field->rotation = 0.05f;
  const Picture turned = settled();
  field->rotation = 0;
  const size_t bytes = TexturePage::bytesInUse();

  // Hundreds of other sizes come and go through the same pages.
  field->visible = false;
  const auto others = add("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz");
  for (int size = 10; size < 130; ++size) {
    others->setStyle({.size = float(size)});
    drawn();
    for (int picture = 0; picture < 20; ++picture) {
      renderer.begin(kWidth, kHeight);
      renderer.end();
    }
  }
  EXPECT_LE(TexturePage::bytesInUse(), bytes + 3 * (4 << 20))
      << "sizes out of use must give their place back";
  others->removeFromParent();
  field->visible = true;
  EXPECT_LE(difference(settled(), before), 3);
  field->rotation = 0.05f;
  EXPECT_LE(difference(settled(), turned), 40) << "turned letters show what lies beside them in the page";
  field->rotation = 0;
  settled();

  TexturePage::contextLost();
  renderer.contextLost();
  TexturePage::contextRestored();
  renderer.contextRestored();
  EXPECT_LE(difference(drawn(), before), 3) << "the graphics context may be lost at any time";
}

TEST_F(DrawnText, KeepsNoPageForAFewLetters) {
  double& limit = Fonts::shared().secondsPerFrame;
  const double usual = std::exchange(limit, 1000);  // however slow the machine, all letters come at once
  add("first");
  settled();
  const size_t bytes = TexturePage::bytesInUse();
  const auto window = stage->scene()->add(make<Container>());
  for (int size = 40; size < 150; size += 2)
    window->add(make<TextField>(0.f, 0.f, "ABCDEFGHIJKLMNOPQRSTUVWXYZ", TextStyle{.size = float(size)}));
  settled();
  EXPECT_GT(TexturePage::bytesInUse(), bytes + (4 << 20));

  // It comes last and is large, so it lies on the last page.
  add("Kept", {.size = 149})->moveTo(0, -80);
  settled();
  window->visible = false;
  const Picture before = settled();
  window->removeFromParent();
  window->clear();
  for (int picture = 0; picture < 3600 && TexturePage::bytesInUse() > bytes; ++picture) drawn();
  EXPECT_EQ(TexturePage::bytesInUse(), bytes);
  EXPECT_LE(difference(drawn(), before), 3);
  limit = usual;
}

TEST_F(DrawnText, SpreadsManyNewLettersOverPictures) {
  add("The quick brown fox");
  const Picture all = settled();
  Renderer other;
  std::swap(renderer.glyphs, other.glyphs);  // none are there yet
  double& limit = Fonts::shared().secondsPerFrame;
  const double usual = std::exchange(limit, 1e-9);
  const int first = lit(drawn());
  EXPECT_GT(first, 0);
  EXPECT_LT(first, lit(all) / 2);
  for (int i = 0; i < 20; ++i) drawn();
  EXPECT_LE(difference(drawn(), all), 3);
  limit = usual;
}

}  // namespace
}  // namespace quennary
