#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace quennary {

/// What a job hands over: files of the content store, and parts of tables that several jobs fill together.
class Results {
 public:
  struct File {
    std::string path;  ///< below the store, "textures/A_Tank_G.atf"
    std::string bytes;
    std::vector<std::string> also;  ///< further paths under which the same bytes are served
  };

  void file(std::string path, std::string bytes, std::vector<std::string> also = {}) {
    files.push_back({std::move(path), std::move(bytes), std::move(also)});
  }
  /// Text for a table that is written once all jobs are done, see Plan::table().
  void part(std::string table, std::string text) { parts.emplace_back(std::move(table), std::move(text)); }

  std::vector<File> files;
  std::vector<std::pair<std::string, std::string>> parts;
};

/// One thing the tool makes on its own: an atlas, a sound, a language file. It is made again only when
/// something changes that decides the result: its recipes, its settings or its edition.
struct Job {
  std::string name;                  ///< unique, what --only and --list know it by: "textures/A_Tank_G"
  std::vector<std::string> recipes;  ///< files below the recipe folder
  int edition = 1;       ///< raise it when changed code gives another result from the same recipes
  std::string settings;  ///< whatever else decides the result
  int megabytes = 100;   ///< memory it needs at most while it runs
  std::function<void(Results&)> make;
};

/// All there is to make. Each kind of recipe has one function that looks at the recipe folder and adds its
/// jobs here; kinds.cpp lists them. These functions run at every start of the tool: they only read text.
class Plan {
 public:
  explicit Plan(std::filesystem::path recipes) : folder_(std::move(recipes)) {}

  void add(Job job) { jobs.push_back(std::move(job)); }
  /// A file joined from the parts of all jobs, which come in the order in which the jobs were added.
  void table(std::string name, std::string path,
             std::function<std::string(const std::vector<std::string>&)> join) {
    tables.push_back({std::move(name), std::move(path), std::move(join)});
  }
  /// A name the game asks for that no recipe makes yet; --report lists them.
  void missing(std::string name) { wanted.push_back(std::move(name)); }

  /// The same for a gap that is known and fails nothing, such as a language that is only begun.
  void note(std::string text) { notes.push_back(std::move(text)); }

  /// The text of a recipe; throws when there is none.
  std::string read(std::string_view recipe) const;
  /// Paths of all recipes below a folder with this ending, sorted: list("world/ships", ".txt").
  std::vector<std::string> list(std::string_view folder, std::string_view ending) const;
  const std::filesystem::path& folder() const { return folder_; }

  struct Table {
    std::string name, path;
    std::function<std::string(const std::vector<std::string>&)> join;
  };
  std::vector<Job> jobs;
  std::vector<Table> tables;
  std::vector<std::string> wanted, notes;

 private:
  std::filesystem::path folder_;
};

/// Adds the jobs of every kind of recipe.
void planEverything(Plan& plan);

}  // namespace quennary
