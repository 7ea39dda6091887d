/*
 * Turns the command line into options, prepares the process and runs the server until it stops.
 * The order in main() matters: the file mask and the limit on descriptors are set before the
 * server exists, since both affect what it opens, and the line of JSON is printed between its
 * construction and run(). The exit code is 0 after the help or a normal end, 2 for a command line
 * that can't be used and 1 when an exception ends the server.
 */
#include <fmt/format.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <algorithm>
#include <cstdio>
#include <string>
#include <string_view>

#include "base/json.h"
#include "base/log.h"
#include "server/server.h"

using namespace quennary;
using namespace quennary::server;

namespace {

constexpr const char* kHelp =
    R"(quennary-server: accounts, game, web services and content for players of this machine

  --data FOLDER      accounts, players and the settings shared with clients (needed)
  --content FOLDER   the built content to hand out
  --client FOLDER    the browser build of the game to hand out
  --rules FOLDER     the game's data, if not the one beside the program
  --port N           of the game; 0, the default, takes that of the last run or any free one
  --web-port N       of everything over HTTP, and of the game for browsers
  --listen ADDRESS   127.0.0.1, the default, is right behind a web server too
  --public ADDRESS   friends come in at this https address: a web server there passes them on (see server/README.md)
  --public-port N    the port at which that web server takes the connections of desktop games
  --public-content ADDRESS  where they find the content, if on another host
  --moderator NICK   this player may mute, ban and rename others; said once, until --no-moderator NICK
  --test-store       sell packs for nothing on a public server too
  --rich             new players start with a bit of everything
  --no-tutorial      new players start at home, with the tutorial behind them
  --pilots           scripted pilots offer fight groups and fill those of players, not only raids
  --alerts           faction alerts follow one another by their timetable
  --scripted-social  accept logins of the scripted social network, which anybody can forge
  --control PORT     take commands for tests on this port of this machine; "help" lists them
  --quiet            log only what is wrong

When it is ready it prints its ports and the path of the shared settings as one line of JSON.
)";

// Goes through the words once, trying switches first, then options that take the next word as
// their value. Returns false for an unknown word or an unusable combination, and main() then
// prints the help; options may be partly filled by then. An option given twice keeps its last
// value, while moderators add up in their order.
bool read(int count, char** words, ServerOptions& options) {
  for (int i = 1; i < count; ++i) {
    const std::string name = words[i];
    const std::pair<const char*, bool*> switches[] = {
        {"--rich", &options.richPlayers},     {"--no-tutorial", &options.noTutorial},
        {"--pilots", &options.groupPilots},   {"--alerts", &options.alerts},
        {"--test-store", &options.testStore}, {"--scripted-social", &options.scriptedSocial}};
    // The name is a std::string, so this compares the text and not the pointers.
    if (const auto found = std::ranges::find(switches, name, &std::pair<const char*, bool*>::first);
        found != std::end(switches)) {
      *found->second = true;
      continue;
    }
    if (name == "--quiet") {
      showLogFrom(Level::warning);
      continue;
    }
    const std::pair<const char*, std::string*> texts[] = {{"--data", &options.data},
                                                          {"--content", &options.content},
                                                          {"--client", &options.client},
                                                          {"--rules", &options.rules},
                                                          {"--listen", &options.listen},
                                                          {"--public", &options.publicAddress},
                                                          {"--public-content", &options.publicContent}};
    const std::pair<const char*, int*> numbers[] = {{"--port", &options.port},
                                                    {"--web-port", &options.webPort},
                                                    {"--public-port", &options.publicPort},
                                                    {"--control", &options.controlPort}};
    // Null behind the last word. An option that needs a value then matches nothing below and is
    // reported as not understood.
    const char* value = i + 1 < count ? words[i + 1] : nullptr;
    if (value && (name == "--moderator" || name == "--no-moderator")) {
      // True appoints the player and false dismisses them; both go into one list, so their order
      // on the command line is kept.
      options.moderators.emplace_back(value, name == "--moderator");
      ++i;
      continue;
    }
    bool known = false;
    for (const auto& [option, text] : texts)
      if (name == option && value) {
        *text = value;
        known = true;
      }
    for (const auto& [option, number] : numbers)
      if (name == option && value) {
        *number = Value(value).number(-2);
        // A port outside 0 to 65535 counts as not understood, even though the option's name is
        // right: 65535 passes, 65536 ends the program with the help.
        known = *number >= 0 && *number <= 65535;
      }
    if (!known) {
      fmt::print(stderr, "{} isn't understood.\n\n", name);
      return false;
    }
    // Steps over the value, which would otherwise be read as the next option.
    ++i;
  }
  // The data folder is a must. The public address and the public port go together: both or
  // neither, so --public without --public-port is turned down, and so is the reverse.
  return !options.data.empty() && options.publicAddress.empty() == (options.publicPort == 0);
}

}  // namespace

int main(int count, char** words) {
  if (count == 2 && std::string_view(words[1]) == "--help") {
    std::fputs(kHelp, stdout);
    return 0;
  }
  ServerOptions options;
  if (!read(count, words, options)) {
    std::fputs(kHelp, stderr);
    return 2;
  }
  // Files and folders created from here on are open to their owner alone, whatever mode they are
  // created with.
  umask(077);
  // Each client takes two or three file descriptors, and the usual limit is low.
  rlimit files{};
  if (getrlimit(RLIMIT_NOFILE, &files) == 0) {
    // A process may raise its own limit up to the hard one without special rights. If that fails,
    // the server goes on with the limit it has.
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
  }
  try {
    Server server(options);
    // Comes before the line below, because whoever waits for that line may send a signal as soon
    // as it appears.
    server.stopOnSignals();
    fmt::print("{}\n", writeJson(server.whereabouts()));
    // Output into a pipe is buffered, and run() doesn't return while the server works, so a
    // program waiting for this line would otherwise not get it.
    std::fflush(stdout);
    server.run();
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
