#include "server/web/compressed_files.h"

#include <brotli/encode.h>
#include <zlib.h>

#include <algorithm>
#include <filesystem>

#include "server/settings/settings.h"

namespace quennary::server {
namespace {

/// Pictures and sounds are compressed already. The model data has no ending.
constexpr std::string_view kEndings[] = {"", ".json", ".l", ".xml", ".txt", ".html", ".js", ".css", ".ttf"};
constexpr size_t kSmallest = 500;
// It runs on the game's thread; higher levels take twice as long for a few percent.
constexpr int kGzipLevel = 4, kBrotliLevel = 5;

/// Empty when that fails.
std::string gzip(const std::string& bytes) {
  constexpr int kWithGzipHeader = 16, kMemoryLevel = 8;
  z_stream stream{};
  if (deflateInit2(&stream, kGzipLevel, Z_DEFLATED, MAX_WBITS + kWithGzipHeader, kMemoryLevel,
                   Z_DEFAULT_STRATEGY) != Z_OK)
    return {};
  std::string packed(deflateBound(&stream, uLong(bytes.size())), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = uInt(bytes.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = uInt(packed.size());
  const bool whole = deflate(&stream, Z_FINISH) == Z_STREAM_END;
  packed.resize(whole ? stream.total_out : 0);
  deflateEnd(&stream);
  return packed;
}

std::string brotli(const std::string& bytes) {
  size_t size = BrotliEncoderMaxCompressedSize(bytes.size());
  std::string packed(size, '\0');
  const bool whole = BrotliEncoderCompress(kBrotliLevel, BROTLI_DEFAULT_WINDOW, BROTLI_MODE_TEXT,
                                           bytes.size(), reinterpret_cast<const uint8_t*>(bytes.data()),
                                           &size, reinterpret_cast<uint8_t*>(packed.data())) == BROTLI_TRUE;
  packed.resize(whole ? size : 0);
  return packed;
}

struct Coding {
  const char* name;
  const char* ending;
  std::string (*compress)(const std::string& bytes);
};
constexpr Coding kCodings[] = {{"br", ".br", brotli}, {"gzip", ".gz", gzip}};  // the smallest first

/// Whether it was made of the file as it is now.
bool isFresh(const std::filesystem::path& packed, const std::filesystem::path& file) {
  std::error_code missing;
  const auto made = std::filesystem::last_write_time(packed, missing);
  return !missing && made >= std::filesystem::last_write_time(file, missing) && !missing;
}

}  // namespace

std::optional<CompressedFiles::Form> CompressedFiles::find(
    const std::string& file, const std::string& state, const std::function<bool(const char* coding)>& takes) {
  // Without doubled slashes, or a client could have one file kept under any number of names.
  const std::filesystem::path path = std::filesystem::path(file).lexically_normal();
  const bool gains = std::ranges::count(kEndings, path.extension().string()) > 0;
  for (const Coding& coding : kCodings) {
    const std::filesystem::path packed = path.string() + coding.ending;
    const bool isPacked = isFresh(packed, path);
    if (!takes(coding.name) || !(isPacked || gains)) continue;
    Entry& entry = entries_[packed.string()];
    if (entry.state != state) {
      entry = {state, readFile(isPacked ? packed : path)};
      if (!isPacked) entry.bytes = entry.bytes.size() < kSmallest ? "" : coding.compress(entry.bytes);
    }
    if (!entry.bytes.empty()) return Form{coding.name, &entry.bytes};
  }
  return std::nullopt;
}

}  // namespace quennary::server
