#include "server/settings/settings.h"

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string_view>

#include "base/json.h"
#include "base/random.h"

namespace quennary::server {
namespace {

constexpr std::string_view kLetters = "abcdefghijklmnopqrstuvwxyz";
constexpr std::string_view kWord = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";

std::string randomWord(size_t length, std::string_view from) {
  std::string word;
  while (word.size() < length)
    // Leaving out the highest bytes keeps all letters equally likely.
    for (const char byte : secretBytes(length - word.size()))
      if (uint8_t(byte) < 256 / from.size() * from.size()) word += from[uint8_t(byte) % from.size()];
  return word;
}

constexpr std::string_view kHostLetters =
    "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789.-:[]";

/// `web` is the server's address without a slash at its end.
Value addressesAt(const std::string& web) {
  const std::string login = web + "/dev/master/core/service_live/public";
  return Value::object({{"account", login + "/account.php"},
                        {"options", login + "/client.cfg"},
                        {"site", web + "/game"},
                        {"news", web + "/whatsup/"},
                        {"exchange", web + "/exchange2usd/"},
                        {"test_store", web + "/store"},
                        {"collector", web + "/collect/api"},
                        {"event_api", web + "/httpapi"},
                        {"web_analytics", web + "/collect"},
                        {"website", web},
                        {"storage", web + "/storage"},
                        {"language", web + "/storage/locale"}});
}

/// Reads a setting, and adds the default to the file when it is missing.
std::string given(Value& file, const char* key, const std::string& otherwise) {
  if (file[key].view().empty()) file.set(key, otherwise);
  return file[key].text();
}

}  // namespace

Settings::Settings(const std::string& folder) : path_(folder + "/settings.json"), shared_(Value::object()) {
  if (std::filesystem::exists(path_)) {
    std::string error;
    const auto read = parseJson(readFile(path_), &error);
    if (!read || !read->isObject())
      throw std::runtime_error(path_ + " is broken: " + error +
                               ". Mend it, or delete it and lose all guests.");
    shared_ = *read;
  }
  given(shared_, "id", secretHex(8));
  zone = given(shared_, "zone", "HollowReaches");
  signing.before = given(shared_, "signing_prefix", randomWord(11, kWord));
  signing.after = given(shared_, "signing_suffix", randomWord(18, kWord));
  deviceWord = given(shared_, "device_word", randomWord(6, kLetters) + "_" + randomWord(6, kLetters));
  socialWord = given(shared_, "social_word", randomWord(8, kLetters) + "_" + randomWord(6, kLetters));
  betaCode = given(shared_, "beta_code", randomWord(3, kLetters));
  // Keys for this server's own sinks. Its owner may empty them, or add other services' keys and addresses.
  if (!shared_.has("services"))
    shared_.set("services",
                Value::object({{"collector_key", randomWord(32, "0123456789")},
                               {"event_api_key", secretHex(16)},
                               {"web_analytics_id", "UA-" + randomWord(8, "0123456789") + "-1"}}));
  writeFile(path_, writeJson(shared_, true));
}

void Settings::publish(const std::string& host, int gamePort, int webPort) {
  shared_.set("game_host", host);
  shared_.set("game_port", gamePort);
  shared_.set("web_port", webPort);
  shared_.set("addresses", addressesAt("http://" + host + ":" + std::to_string(webPort)));
  writeFile(path_, writeJson(shared_, true));
}

void Settings::publishBehind(const WebServer& webServer, int gamePort, const std::string& content,
                             bool testStore) {
  isPublic_ = true;
  shared_.set("game_host", webServer.name);
  shared_.set("game_port", gamePort);
  shared_.set("web_port", webServer.port);
  Value addresses = addressesAt("https://" + webServer.host);
  if (!testStore) addresses.erase("test_store");
  if (!content.empty()) {
    addresses.set("storage", content);
    addresses.set("language", content + "/locale");
  }
  shared_.set("addresses", addresses);
  writeFile(path_, writeJson(shared_, true));
}

WebServer WebServer::read(const std::string& address) {
  constexpr std::string_view kProtocol = "https://";
  WebServer found{.host = address.substr(std::min(address.size(), kProtocol.size()))};
  const size_t colon = found.host.find(':');
  found.name = found.host.substr(0, colon);
  if (colon != address.npos) found.port = Value(found.host.substr(colon + 1)).number();
  if (!address.starts_with(kProtocol) || found.name.empty() || found.port <= 0 ||
      found.host.find_first_not_of(kHostLetters) != address.npos)
    throw std::runtime_error("--public takes an address like https://play.example.org, not " + address);
  return found;
}

Value Settings::sharedWith(const std::string& host) const {
  const size_t colon = host.rfind(':');
  if (isPublic_) return shared_;
  if (colon == host.npos || host.find_first_not_of(kHostLetters) != host.npos) return shared_;
  Value shared = shared_.clone();
  shared.set("game_host", host.substr(0, colon));
  shared.set("addresses", addressesAt("http://" + host));
  return shared;
}

std::string readFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  std::string bytes(file ? size_t(file.tellg()) : 0, '\0');
  file.seekg(0);
  file.read(bytes.data(), std::streamsize(bytes.size()));
  if (!file) throw std::runtime_error("can't read " + path);
  return bytes;
}

void writeFile(const std::string& path, const std::string& bytes) {
  const std::string beside = path + ".new";
  const int file = open(beside.c_str(), O_CREAT | O_TRUNC | O_WRONLY | O_CLOEXEC, 0600);
  // Not every file system writes the bytes before the name, and a power cut in between would leave it empty.
  const bool written =
      file >= 0 && write(file, bytes.data(), bytes.size()) == ssize_t(bytes.size()) && fsync(file) == 0;
  if (file >= 0) close(file);
  if (!written) throw std::runtime_error("can't write " + beside);
  std::filesystem::rename(beside, path);
}

}  // namespace quennary::server
