#include <fmt/format.h>

#include <cstdlib>
#include <cstring>
#include <fstream>

#include "base/log.h"
#include "content/tool/build.h"
#include "content/tool/interface/interface.h"
#include "content/tool/text_use.h"
#include "content/tool/thread_pool.h"

namespace quennary {
namespace {

constexpr char kUsage[] =
    "content-tool --out FOLDER   brings the content store there up to date\n"
    "  --recipes FOLDER where the recipes are (content)\n"
    "  --only NAME      only what has NAME in its name\n"
    "  --again          even if nothing changed\n"
    "  --jobs N         threads (all)\n"
    "  --memory MB      what running jobs may need together (5000)\n"
    "  --list           names what can be made, and makes nothing\n"
    "  --report         names what no recipe makes yet, texts that are missing or too long, and unused "
    "ones;\n"
    "                   with --only each of these. Fails when something is missing\n"
    "  --preview NAMES  draws windows (NAME, NAME* or a folder, joined by commas) into the file --out\n"
    "  --language CODE  the words of a preview (en)\n"
    "  --scale N        its pixels for each unit (1)\n";

std::filesystem::path cacheFolder() {
  const auto setting = [](const char* name) {
    const char* value = std::getenv(name);
    return std::filesystem::path(value ? value : "");
  };
  if (const auto own = setting("QUENNARY_CACHE"); !own.empty()) return own / "content";
  if (const auto caches = setting("XDG_CACHE_HOME"); !caches.empty()) return caches / "quennary" / "content";
  return setting("HOME") / ".cache" / "quennary" / "content";
}

int run(const std::vector<std::string>& words) {
  BuildOptions options;
  options.cache = cacheFolder();
  std::string recipes = "content";
  std::string preview, language = "en";
  float scale = 1;
  bool list = false, report = false;
  for (size_t i = 0; i < words.size(); ++i) {
    const auto value = [&] { return i + 1 < words.size() ? words[++i] : std::string(); };
    if (words[i] == "--recipes")
      recipes = value();
    else if (words[i] == "--out")
      options.store = value();
    else if (words[i] == "--only")
      options.only = value();
    else if (words[i] == "--jobs")
      ThreadPool::setThreads(std::atoi(value().c_str()));
    else if (words[i] == "--memory")
      options.megabytes = std::atoi(value().c_str());
    else if (words[i] == "--preview")
      preview = value();
    else if (words[i] == "--language")
      language = value();
    else if (words[i] == "--scale")
      scale = std::strtof(value().c_str(), nullptr);
    else if (words[i] == "--again")
      options.again = true;
    else if (words[i] == "--list")
      list = true;
    else if (words[i] == "--report")
      report = true;
    else {
      const bool asked = words[i] == "--help";
      fmt::print(asked ? stdout : stderr, "{}", kUsage);
      return asked ? 0 : 2;
    }
  }
  Plan plan(recipes);
  planEverything(plan);
  if (list)
    for (const Job& job : plan.jobs) fmt::print("{}\n", job.name);
  if (report) {
    for (const std::string& note : plan.notes) fmt::print("note: {}\n", note);
    const TextUse texts = findTextUse(plan);
    for (const std::string& line : options.only.empty() ? texts.unusedGroups() : texts.unused)
      if (line.find(options.only) != std::string::npos) fmt::print("unused: {}\n", line);
    // Last, where whoever reads why it failed looks first.
    for (const std::string& name : plan.wanted) fmt::print("missing: {}\n", name);
    for (const std::string& key : texts.missing) fmt::print("missing: text {}\n", key);
    return plan.wanted.empty() && texts.missing.empty() ? 0 : 1;
  }
  if (list) return 0;
  if (options.store.empty()) {
    fmt::print(stderr, "{}", kUsage);
    return 2;
  }
  if (!preview.empty()) {
    std::ofstream(options.store, std::ios::binary)
        << writePng(previewInterface(plan, preview, language, scale));
    return 0;
  }
  const BuildResult result = build(plan, options);
  fmt::print("content: {} made, {} unchanged, {} failed\n", result.made, result.reused, result.failed);
  return result.failed ? 1 : 0;
}

}  // namespace
}  // namespace quennary

int main(int count, char** words) {
  try {
    return quennary::run({words + 1, words + count});
  } catch (const std::exception& failure) {
    fmt::print(stderr, "content-tool: {}\n", failure.what());
    return 1;
  }
}
