#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/stream.h"

namespace quennary {

/// The system's side of a ByteStream: a socket. No call blocks.
class Socket {
 public:
  enum class State { opening, open, closed };
  static constexpr size_t kMostWaiting = 1 << 20;  ///< bytes that may wait to be sent

  static std::unique_ptr<Socket> connect(const ByteStream::Address& address);
  virtual ~Socket() = default;

  /// Advances connecting and sending. A closed socket may still have bytes to read.
  virtual State poll() = 0;
  /// Bytes that have arrived; 0 when there are none for now.
  virtual size_t read(char* buffer, size_t room) = 0;
  virtual bool send(std::string_view bytes) = 0;
  /// Why it was closed.
  const std::string& reason() const { return reason_; }

 protected:
  std::string reason_;
};

}  // namespace quennary
