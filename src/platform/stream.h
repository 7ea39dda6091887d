#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace quennary {

/// A two-way stream of bytes to the game server: TCP on the desktop, binary WebSocket messages in the
/// browser, which the reader must take as one stream too. Everything is reported from poll(), never from
/// inside another call. Handlers may close or destroy the stream.
class ByteStream {
 public:
  struct Address {
    std::string host;
    int port = 0;
    int webPort = 0;      ///< where the same server takes WebSockets
    bool secure = false;  ///< encrypted; other machines are never spoken to otherwise
  };
  struct Handlers {
    std::function<void()> opened;
    std::function<void(std::string_view bytes)> received;
    /// Called once, for a refused or a lost connection, but not after close(). The text is for the log.
    std::function<void(const std::string& reason)> closed;
  };

  ByteStream(const Address& address, Handlers handlers);
  ~ByteStream();
  ByteStream(const ByteStream&) = delete;
  ByteStream& operator=(const ByteStream&) = delete;

  /// Sent at once as far as the system takes it. False before it is open, after it was closed, and when the
  /// other side has stopped reading for so long that a megabyte waits.
  bool send(std::string_view bytes);
  void close();
  /// Called in the frame's network phase.
  void poll();

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace quennary
