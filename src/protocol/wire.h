#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/value.h"

namespace quennary {

/// One message between client and game server, in either direction.
struct Message {
  int controller = 0;  ///< 0 the system, 1 the game's extension
  int action = 0;
  Value parameters;
};

/// The bytes of a message, framed and, from a length on, compressed.
std::string encodeMessage(const Message& message, size_t compressFrom = 1024);
/// As encodeMessage(), added to what is already waiting to be sent.
void appendMessage(std::string& out, const Message& message, size_t compressFrom = 1024);

/// What one message may cost the receiver.
struct WireLimits {
  size_t mostBytes = 4 << 20;  ///< of one message, before and after unpacking
  int deepest = 32;
  size_t mostValues = 200000;
};

/// Cuts a stream of bytes, in whatever pieces it arrives, into messages.
class MessageReader {
 public:
  explicit MessageReader(WireLimits limits = {}) : limits_(limits) {}

  void feed(std::string_view bytes);
  /// The next whole message; nothing when more bytes are needed or the stream is broken.
  std::optional<Message> next();
  /// Why the stream can't be read any further; empty while it can. The connection should be closed then.
  const std::string& broken() const { return broken_; }

 private:
  WireLimits limits_;
  std::string waiting_;
  size_t taken_ = 0;
  std::string broken_;
};

/// The payload alone. Every kind of number arrives as a whole or a real one, and every array, that of bytes
/// too, as a list. Whole numbers leave as four bytes, or eight where it takes them. Writing throws
/// std::length_error for what no message can hold: lists and objects of more than 32767 entries, or nested
/// too deeply.
std::optional<Value> decodeObject(std::string_view bytes, const WireLimits& limits = {},
                                  std::string* error = nullptr);
void appendObject(std::string& out, const Value& object);

}  // namespace quennary
