#include "platform/storage.h"

#include <cstdio>
#include <filesystem>

#include "base/json.h"
#include "platform/browser/script.h"
#include "platform/files.h"

// In page.js.
extern "C" {
char* web_storage_names();
int web_storage_size(const char* name);
void web_storage_read(const char* name, char* to);
bool web_storage_write(const char* name, const char* bytes, size_t size);
bool web_storage_remove(const char* name);
}

namespace quennary {
namespace {

namespace fs = std::filesystem;
const std::string kSaved = "/saved/";  // in memory, as all files here
const std::string kStored = "quennary/";

}  // namespace

Places filePlaces() {
  const Value names = parseJson(takeText(web_storage_names())).value_or(Value());
  for (const Value& name : names.items()) fileNeeded(kSaved + name.text().substr(kStored.size()));
  return {kSaved, "/cached", "/shipped"};
}

void fileNeeded(const std::string& path) {
  if (!path.starts_with(kSaved)) return;
  const std::string stored = kStored + path.substr(kSaved.size());
  const int size = web_storage_size(stored.c_str());
  if (size < 0) {
    std::remove(path.c_str());
    return;
  }
  std::string bytes(size_t(size), '\0');
  web_storage_read(stored.c_str(), bytes.data());
  fs::create_directories(fs::path(path).parent_path());
  if (FILE* const file = std::fopen(path.c_str(), "wb")) {
    std::fwrite(bytes.data(), 1, bytes.size(), file);
    std::fclose(file);
  }
}

bool fileChanged(const std::string& path) {
  if (!path.starts_with(kSaved)) return true;
  const std::string stored = kStored + path.substr(kSaved.size());
  if (!fs::exists(path)) return web_storage_remove(stored.c_str());
  // As a replaceable file, or it would be read from the page's storage first.
  const auto bytes = Folder(kSaved, Folder::Durability::replaceable).read(path.substr(kSaved.size()));
  return bytes && web_storage_write(stored.c_str(), bytes->data(), bytes->size());
}

}  // namespace quennary
