#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/clock.h"
#include "base/scope.h"

namespace quennary {

/// A two-way line of bytes to the game server: TCP on the desktop, binary WebSocket messages in the browser,
/// which the reader must take as one stream too. Everything is reported from poll(), never from inside a
/// call.
class ByteStream {
 public:
  struct Address {
    std::string host;
    int port = 0;
    int webPort = 0;  ///< where the same server takes WebSockets
    bool secure = false;
  };
  struct Handlers {
    std::function<void()> opened;
    std::function<void(std::string_view bytes)> received;
    /// Once, for a refused connection as for a lost one; not after close(). The text is for the log.
    std::function<void(const std::string& reason)> closed;
  };

  static std::unique_ptr<ByteStream> connect(const Address& address, Handlers handlers);
  virtual ~ByteStream() = default;

  /// Queued; false when the line is closed or the other side has stopped reading for too long.
  virtual bool send(std::string_view bytes) = 0;
  virtual void close() = 0;
  /// Called in the frame's network phase.
  virtual void poll() = 0;
};

}  // namespace quennary
