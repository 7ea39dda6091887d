#include <filesystem>
#include <utility>
#include <vector>

#include "base/json.h"
#include "server/site/site.h"

namespace quennary::server {
namespace {

/// No way out of the folder, no hidden files, nothing that only confuses.
bool safe(std::string_view path) {
  for (const char letter : path)
    if (uint8_t(letter) < 32 || letter == '\\') return false;
  return path.find("/.") == path.npos;
}

const char* typeOf(const std::string& path) {
  static constexpr std::pair<const char*, const char*> kTypes[] = {{".html", "text/html; charset=utf-8"},
                                                                   {".js", "text/javascript"},
                                                                   {".wasm", "application/wasm"},
                                                                   {".css", "text/css"},
                                                                   {".json", "application/json"},
                                                                   {".l", "application/json"},
                                                                   {".png", "image/png"},
                                                                   {".jpg", "image/jpeg"},
                                                                   {".mp3", "audio/mpeg"},
                                                                   {".xml", "text/xml"},
                                                                   {".ico", "image/x-icon"}};
  for (const auto& [ending, type] : kTypes)
    if (path.size() > std::string_view(ending).size() && path.ends_with(ending)) return type;
  return "application/octet-stream";
}

/// One picture is asked for by several names: browsers say web_NAME where phones say NAME, and each kind of
/// device has its own folder of interface art. The store keeps one of them.
std::vector<std::string> namesOf(const std::string& path) {
  std::vector<std::string> names{path};
  const size_t file = path.rfind('/') + 1;
  names.push_back(path.compare(file, 4, "web_") == 0 ? path.substr(0, file) + path.substr(file + 4)
                                                     : path.substr(0, file) + "web_" + path.substr(file));
  for (const char* device : {"/web/", "/android/1x/", "/ios/1x/"})
    if (path.rfind(device, 0) == 0) {
      const std::string rest = path.substr(std::string_view(device).size());
      for (const char* other : {"/web/", "/android/1x/", "/ios/1x/", "/"}) names.push_back(other + rest);
    }
  return names;
}

Web::Service filesOf(std::string folder, std::string address) {
  return [folder = std::move(folder), address = std::move(address)](const WebRequest& request,
                                                                    const Web::Answer& answer) {
    const std::string path = request.path.substr(address.size() - 1);
    if (request.method != "GET" && request.method != "HEAD") return answer({405, "text/plain", "", ""});
    std::error_code error;
    if (safe(path))
      for (const std::string& name : namesOf(path.back() == '/' ? path + "index.html" : path))
        if (std::filesystem::is_regular_file(folder + name, error))
          return answer({200, typeOf(name), "", folder + name});
    answer({404, "text/plain", "There is nothing here.\n", ""});
  };
}

}  // namespace

void openFiles(Web& web, const Folders& folders, const Settings& settings) {
  if (!folders.content.empty()) {
    web.serve("/storage/", filesOf(folders.content, "/storage/"));
    web.serve("/language/", filesOf(folders.content + "/language", "/language/"));
  }
  if (folders.client.empty()) return;
  web.serve("/", filesOf(folders.client, "/"));
  // The page's client has no folder to read this from.
  web.serve("/settings.json", [&settings](const WebRequest&, const Web::Answer& answer) {
    answer({.body = writeJson(settings.shared())});
  });
}

}  // namespace quennary::server
