#include "content/tool/cache.h"

#include <fmt/format.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <stdexcept>

#include "base/json.h"
#include "base/md5.h"

namespace quennary {
namespace fs = std::filesystem;

namespace {

/// Raise it when everything comes out differently, as after a change of the compiler's arithmetic.
constexpr int kEditionOfAll = 4;

}  // namespace

std::string readFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  if (!file) throw std::runtime_error(fmt::format("cannot read {}", path.string()));
  std::string bytes(size_t(file.tellg()), 0);
  file.seekg(0).read(bytes.data(), std::streamsize(bytes.size()));
  return bytes;
}

void writeFile(const fs::path& path, std::string_view bytes) {
  fs::create_directories(path.parent_path());
  const fs::path fresh = path.string() + fmt::format(".{}.new", ::getpid());
  std::ofstream file(fresh, std::ios::binary);
  file.write(bytes.data(), std::streamsize(bytes.size()));
  file.close();
  if (!file) {
    fs::remove(fresh);
    throw std::runtime_error(fmt::format("cannot write {}", path.string()));
  }
  fs::rename(fresh, path);
}

std::string Cache::key(const Plan& plan, const Job& job) {
  std::string all = fmt::format("{}\n{}\n{}\n{}\n", kEditionOfAll, job.name, job.edition, job.settings);
  for (const std::string& recipe : job.recipes) all += md5(plan.read(recipe));
  return md5(all);
}

bool Cache::has(const std::string& key) const { return fs::exists(entry(key) / "results.json"); }

void Cache::store(const std::string& key, const Results& results) const {
  const fs::path place = entry(key), fresh = place.string() + fmt::format(".{}", ::getpid());
  Value files = Value::list(), parts = Value::list();
  for (size_t i = 0; i < results.files.size(); ++i) {
    const Results::File& file = results.files[i];
    writeFile(fresh / std::to_string(i), file.bytes);
    Value also = Value::list();
    for (const std::string& path : file.also) also.push(path);
    files.push(Value::object({{"path", file.path}, {"size", file.bytes.size()}, {"also", std::move(also)}}));
  }
  for (const auto& [table, text] : results.parts) parts.push(Value::list({table, text}));
  writeFile(fresh / "results.json", writeJson(Value::object({{"files", files}, {"parts", parts}})));
  fs::remove_all(place);
  std::error_code raced;
  fs::rename(fresh, place, raced);
  if (raced) fs::remove_all(fresh);
}

std::optional<Results> Cache::load(const std::string& key) const try {
  const fs::path place = entry(key);
  if (!has(key)) return std::nullopt;
  const std::optional<Value> record = parseJson(readFile(place / "results.json"));
  if (!record) return std::nullopt;
  Results results;
  for (size_t i = 0; i < (*record)["files"].size(); ++i) {
    const Value& file = (*record)["files"].at(i);
    Results::File& loaded = results.files.emplace_back();
    loaded.path = file["path"].text();
    for (const Value& path : file["also"].items()) loaded.also.push_back(path.text());
    loaded.bytes = readFile(place / std::to_string(i));
    if (int64_t(loaded.bytes.size()) != file["size"].integer(-1)) return std::nullopt;
  }
  for (const Value& part : (*record)["parts"].items()) results.part(part.at(0).text(), part.at(1).text());
  fs::last_write_time(place, fs::file_time_type::clock::now());
  return results;
} catch (const std::exception&) {
  return std::nullopt;
}

void Cache::prune() const {
  const auto oldest = fs::file_time_type::clock::now() - std::chrono::hours(24 * 30);
  std::error_code ignored;
  for (const auto& group : fs::directory_iterator(folder_, ignored))
    for (const auto& one : fs::directory_iterator(group.path(), ignored))
      if (one.last_write_time(ignored) < oldest) fs::remove_all(one.path(), ignored);
}

}  // namespace quennary
