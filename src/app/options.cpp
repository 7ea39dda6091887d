/*
 * Turns what the program was started with into one Options value. A single table holds the name,
 * help text and setter of each option, and both the reader and the help walk through it. In a
 * browser the page's address is read first, for the few options allowed there; the command line
 * comes after it and so wins. The first word that can't be used ends the reading with nothing.
 */
#include "app/options.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "platform/page.h"

namespace quennary {
namespace {

/// What a page takes from its address too. Anybody can make such a link, so it changes only what is seen:
/// never where the game finds its server and its files.
constexpr std::string_view kInPages[] = {"gallery", "as", "screen"};

struct Option {
  const char* name;
  /// What stands for its value in the help; "" when it takes none, [..] when it may be left out.
  const char* value;
  const char* help;
  // False refuses the value; on the command line read() then gives up. A lambda fits into this
  // plain pointer only as long as it captures nothing.
  bool (*set)(Options& options, const std::string& value);
};

// Wants two numbers with an x between them, the shorter side at least 200 and the longer at most
// 8192: 1280x720 passes, 1280x100 and 9000x500 don't.
bool readSize(const std::string& value, int& width, int& height) {
  return std::sscanf(value.c_str(), "%dx%d", &width, &height) == 2 && std::min(width, height) >= 200 &&
         std::max(width, height) <= 8192;
}

const Option kOptions[] = {
    {"gallery", "[PAGE]", "show what the engine can do",
     [](Options& o, const std::string& v) {
       // An empty value still fills the optional, so the gallery counts as asked for even when no
       // page is named.
       o.gallery = v;
       return true;
     }},
    {"headless", "", "run without a window; draws only screenshots and a frame now and then",
     [](Options& o, const std::string&) {
       o.window.headless = true;
       return true;
     }},
    {"draw-all", "", "draw every frame even without a window, for measurements",
     [](Options& o, const std::string&) {
       o.drawAll = true;
       return true;
     }},
    {"console", "", "take commands from standard input; try help",
     [](Options& o, const std::string&) {
       o.console = true;
       return true;
     }},
    {"size", "WIDTHxHEIGHT", "of the window",
     [](Options& o, const std::string& v) { return readSize(v, o.window.width, o.window.height); }},
    {"fullscreen", "", "fill the screen",
     [](Options& o, const std::string&) {
       o.window.fullscreen = true;
       return true;
     }},
    {"as", "KIND", "play as on a web, android, iphone or ipad device",
     [](Options& o, const std::string& v) {
       o.playAs = v;
       return v == "web" || v == "android" || v == "iphone" || v == "ipad";
     }},
    {"screen", "WIDTHxHEIGHT", "play as if the display had so many pixels; small ones get lighter art",
     [](Options& o, const std::string& v) { return readSize(v, o.screenWidth, o.screenHeight); }},
    {"server", "SETTINGS", "play there, as on https://play.example.org/settings.json",
     [](Options& o, const std::string& v) {
       o.server = v;
       return !v.empty();
     }},
    {"files", "FOLDER", "keep settings and downloads there",
     [](Options& o, const std::string& v) {
       o.files = v;
       return !v.empty();
     }},
};

void printHelp(std::FILE* to) {
  std::fprintf(to, "quennary [options]\n");
  for (const Option& option : kOptions)
    std::fprintf(to, "  --%-10s %-14s %s\n", option.name, option.value, option.help);
}

}  // namespace

std::optional<Options> Options::read(int count, char** words) {
  Options options;
  for (const Option& option : kOptions) {
    if (!Page::present() || std::ranges::count(kInPages, option.name) == 0) continue;
    // A missing or empty parameter leaves the default alone. The value 1 stands for none:
    // gallery=1 asks for the gallery without naming a page.
    if (const std::string value = Page::parameter(option.name); !value.empty())
      option.set(options, value == "1" ? "" : value);
  }

  for (int i = 1; i < count; ++i) {
    const std::string_view word = words[i];
    if (word == "--help") {
      printHelp(stdout);
      std::exit(0);
    }
    const Option* found = nullptr;
    for (const Option& option : kOptions)
      if (word.starts_with("--") && word.substr(2) == option.name) found = &option;
    // The next word is taken only if the option has a value and the word doesn't begin with two
    // dashes. In "--gallery --console" the gallery gets an empty value and the console is still
    // switched on; "--size --console" fails, because readSize() can't use an empty text.
    std::string value;
    if (found && *found->value && i + 1 < count && std::string_view(words[i + 1]).substr(0, 2) != "--")
      value = words[++i];
    if (!found || !found->set(options, value)) {
      std::fprintf(stderr, "Not understood: %s %s\n", words[i], value.c_str());
      printHelp(stderr);
      return std::nullopt;
    }
  }
  return options;
}

}  // namespace quennary
