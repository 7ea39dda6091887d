#include "server/web/compressed_files.h"

#include <zlib.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace quennary::server {
namespace {

/// Pictures and sounds are compressed already. The model data has no ending.
constexpr std::string_view kEndings[] = {"", ".json", ".l", ".xml", ".txt", ".html", ".js", ".css", ".ttf"};
constexpr size_t kSmallest = 500;
constexpr int kLevel = 4;  // it runs on the game's thread; higher levels take twice as long for a few percent

/// Empty when that fails.
std::string gzip(std::string bytes) {
  constexpr int kWithGzipHeader = 16, kMemoryLevel = 8;
  z_stream stream{};
  if (deflateInit2(&stream, kLevel, Z_DEFLATED, MAX_WBITS + kWithGzipHeader, kMemoryLevel,
                   Z_DEFAULT_STRATEGY) != Z_OK)
    return {};
  std::string packed(deflateBound(&stream, uLong(bytes.size())), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(bytes.data());
  stream.avail_in = uInt(bytes.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = uInt(packed.size());
  const bool whole = deflate(&stream, Z_FINISH) == Z_STREAM_END;
  packed.resize(whole ? stream.total_out : 0);
  deflateEnd(&stream);
  return packed;
}

}  // namespace

const std::string* CompressedFiles::find(const std::string& file, const std::string& state) {
  // Without doubled slashes, or a client could have one file kept under any number of names.
  const std::filesystem::path path = std::filesystem::path(file).lexically_normal();
  if (std::ranges::count(kEndings, path.extension().string()) == 0) return nullptr;
  Entry& entry = entries_[path.string()];
  if (entry.state != state) {
    std::ostringstream bytes;
    bytes << std::ifstream(path, std::ios::binary).rdbuf();
    entry = {state, bytes.view().size() < kSmallest ? "" : gzip(bytes.str())};
  }
  return entry.bytes.empty() ? nullptr : &entry.bytes;
}

}  // namespace quennary::server
