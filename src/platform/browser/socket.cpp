#include "platform/socket.h"

#include <fmt/format.h>

#include "platform/browser/script.h"

// In socket.js.
extern "C" {
int web_line_open(const char* address);
int web_line_state(int number);
size_t web_line_read(int number, char* to, size_t room);
bool web_line_send(int number, const char* bytes, size_t size, size_t most);
char* web_line_reason(int number);
void web_line_close(int number);
}

namespace quennary {
namespace {

class WebSocket final : public Socket {
 public:
  explicit WebSocket(const ByteStream::Address& address)
      : number_(web_line_open(
            fmt::format("{}://{}:{}/", address.secure ? "wss" : "ws",
                        address.host.find(':') == std::string::npos ? address.host : '[' + address.host + ']',
                        address.webPort)
                .c_str())) {}
  ~WebSocket() override { web_line_close(number_); }

  State poll() override {
    const auto state = State(web_line_state(number_));
    if (state == State::closed && reason_.empty()) reason_ = takeText(web_line_reason(number_));
    return state;
  }
  size_t read(char* buffer, size_t room) override { return web_line_read(number_, buffer, room); }
  bool send(std::string_view bytes) override {
    return web_line_send(number_, bytes.data(), bytes.size(), kMostWaiting);
  }

 private:
  int number_;
};

}  // namespace

std::unique_ptr<Socket> Socket::connect(const ByteStream::Address& address) {
  return std::make_unique<WebSocket>(address);
}

}  // namespace quennary
