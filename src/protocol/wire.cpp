#include "protocol/wire.h"

#include <zlib.h>

#include <new>

#include "protocol/big_endian.h"

namespace quennary {
namespace {

// The frame: one byte of flags, the length in two or four bytes, the payload. Big-endian throughout.
constexpr uint8_t kBinary = 0x80;
constexpr uint8_t kEncrypted = 0x40;
constexpr uint8_t kCompressed = 0x20;
constexpr uint8_t kLongLength = 0x08;

/// Compresses and unpacks with the same working memory each time, which is larger than most messages.
class Packer {
 public:
  static Packer& ofThisThread() {
    thread_local Packer packer;
    return packer;
  }

  /// False when packing gains nothing.
  bool pack(std::string_view bytes, std::string& packed) {
    deflateReset(&in_);
    packed.resize(bytes.size());
    in_.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    in_.avail_in = uInt(bytes.size());
    in_.next_out = reinterpret_cast<Bytef*>(packed.data());
    in_.avail_out = uInt(packed.size());
    if (deflate(&in_, Z_FINISH) != Z_STREAM_END) return false;
    packed.resize(in_.total_out);
    return true;
  }

  bool unpack(std::string_view packed, std::string& bytes, size_t most) {
    inflateReset(&out_);
    out_.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    out_.avail_in = uInt(packed.size());
    bytes.clear();
    // What a stranger sends takes memory only as far as it really unpacks.
    for (size_t room = std::min(most, packed.size() * 4 + 256);; room = std::min(most, bytes.size() * 2)) {
      const size_t before = bytes.size();
      bytes.resize(room);
      out_.next_out = reinterpret_cast<Bytef*>(bytes.data() + before);
      out_.avail_out = uInt(room - before);
      const int result = inflate(&out_, Z_NO_FLUSH);
      if (result == Z_STREAM_END) {
        bytes.resize(out_.total_out);
        return true;
      }
      if (result != Z_OK || out_.avail_out || room == most) return false;
    }
  }

 private:
  Packer() {
    if (deflateInit(&in_, 4) != Z_OK || inflateInit(&out_) != Z_OK) throw std::bad_alloc();
  }
  ~Packer() {
    deflateEnd(&in_);
    inflateEnd(&out_);
  }
  z_stream in_{};
  z_stream out_{};
};

}  // namespace

void appendMessage(std::string& out, const Message& message, size_t compressFrom) {
  thread_local std::string content, packed;
  // An object of three entries: who it is for, what it wants, and the rest.
  content.assign("\x12\0\3\0\1c\2", 7);
  content.push_back(char(message.controller));
  content.append("\0\1a\3", 4);
  content.push_back(char(message.action >> 8));
  content.push_back(char(message.action));
  content.append("\0\1p", 3);
  appendObject(content, message.parameters);
  std::string_view body = content;
  uint8_t head = kBinary;
  if (body.size() >= compressFrom && Packer::ofThisThread().pack(body, packed)) {
    body = packed;
    head |= kCompressed;
  }
  if (body.size() > 65535) head |= kLongLength;
  out.push_back(char(head));
  for (int byte = head & kLongLength ? 3 : 1; byte >= 0; --byte)
    out.push_back(char(body.size() >> (byte * 8)));
  out.append(body);
}

std::string encodeMessage(const Message& message, size_t compressFrom) {
  std::string out;
  appendMessage(out, message, compressFrom);
  return out;
}

void MessageReader::feed(std::string_view bytes) {
  if (!broken_.empty()) return;
  if (taken_ == waiting_.size()) {
    waiting_.clear();
    taken_ = 0;
  }
  waiting_.append(bytes);
}

std::optional<Message> MessageReader::next() {
  const auto fail = [this](std::string why) -> std::optional<Message> {
    broken_ = std::move(why);
    waiting_ = {};
    taken_ = 0;
    return {};
  };
  const std::string_view rest = std::string_view(waiting_).substr(taken_);
  if (rest.empty()) return {};
  const uint8_t head = uint8_t(rest[0]);
  if (!(head & kBinary) || (head & kEncrypted)) return fail("not a frame of this protocol");
  const size_t start = head & kLongLength ? 5 : 3;
  if (rest.size() < start) return {};
  const size_t length = head & kLongLength ? loadBig<uint32_t>(&rest[1]) : loadBig<uint16_t>(&rest[1]);
  if (length > limits_.mostBytes) return fail("a message of " + std::to_string(length) + " bytes");
  if (rest.size() - start < length) {
    // What was read already makes room for what still comes.
    waiting_.erase(0, taken_);
    taken_ = 0;
    return {};
  }
  std::string_view body = rest.substr(start, length);
  thread_local std::string unpacked;
  if (head & kCompressed) {
    if (!Packer::ofThisThread().unpack(body, unpacked, limits_.mostBytes))
      return fail("a message that can't be unpacked");
    body = unpacked;
  }
  std::string error;
  const std::optional<Value> content = decodeObject(body, limits_, &error);
  if (!content) return fail("a message that can't be read: " + error);
  taken_ += start + length;
  if (!(*content)["c"].isNumber() || !(*content)["a"].isNumber()) return fail("a message without a sender");
  return Message{(*content)["c"].number(), (*content)["a"].number(), (*content)["p"]};
}

}  // namespace quennary
