/*
 * Takes one command a line from each connection, has it carried out and writes one line of JSON
 * back. Reading and answering start each other in turn, so a connection has one command in work at
 * a time and its replies come in the order of its lines. The pending read or write holds the
 * shared pointer that keeps a connection alive; when a handler returns without starting the next
 * step, the connection is destroyed and its socket closes.
 */
#include "server/control/control.h"

#include <boost/asio/read_until.hpp>
#include <boost/asio/streambuf.hpp>
#include <boost/asio/write.hpp>
#include <istream>

#include "base/failure.h"
#include "base/json.h"

namespace quennary::server {

using boost::asio::ip::tcp;
using boost::system::error_code;

namespace {

// The read buffer can't grow beyond this, so a longer line makes the read fail, which ends the
// connection.
constexpr size_t kLongestLine = 1 << 20;

/// Splits at blanks. A word that begins like JSON runs to the end of that JSON, so it may contain blanks.
std::vector<Value> readWords(const std::string& line) {
  if (!line.empty() && line[0] == '[')
    if (const auto list = parseJson(line); list && list->isList()) return list->items();
  std::vector<Value> words;
  size_t at = 0;
  while ((at = line.find_first_not_of(" \t\r", at)) != line.npos) {
    const bool json = line[at] == '{' || line[at] == '[' || line[at] == '"';
    size_t end = at;
    std::optional<Value> value;
    // Lengthens the word to the next blank until it parses: in "set [1, 2]" the try [1, fails and
    // [1, 2] succeeds. Plain text succeeds at once. JSON that stays broken becomes one text with
    // the rest of the line.
    do {
      end = std::min(line.find_first_of(" \t\r", end + 1), line.size());
      value = json ? parseJson(line.substr(at, end - at)) : Value(line.substr(at, end - at));
    } while (!value && end < line.size());
    words.push_back(value.value_or(Value(line.substr(at, end - at))));
    at = end;
  }
  return words;
}

}  // namespace

class Control::Client : public std::enable_shared_from_this<Client> {
 public:
  Client(Control& control, tcp::socket socket) : control_(control), socket_(std::move(socket)) {}

  void read() {
    boost::asio::async_read_until(socket_, buffer_, '\n',
                                  [self = shared_from_this()](error_code error, size_t) {
                                    if (error) return;
                                    // Takes one line out of the buffer; what came after it stays
                                    // there for the next read.
                                    std::istream stream(&self->buffer_);
                                    std::string line;
                                    std::getline(stream, line);
                                    self->answer(line);
                                  });
  }

 private:
  void answer(const std::string& line) {
    Value reply = Value::object({{"ok", true}});
    const auto words = readWords(line);
    // Drops HTTP requests, which a web page could send here: their first word is never a command.
    if (!known_ && !words.empty() &&
        words[0].text().find_first_not_of("abcdefghijklmnopqrstuvwxyz-") != std::string::npos)
      return;
    known_ = true;
    try {
      const Value result = control_.perform(words);
      if (!result.isNone()) reply.set("result", result);
    } catch (const std::exception& error) {
      reply = Value::object({{"ok", false}, {"error", error.what()}});
    }
    // The write doesn't copy the text, so its handler shares ownership until it has ended.
    auto text = std::make_shared<std::string>(writeJson(reply) + "\n");
    boost::asio::async_write(socket_, boost::asio::buffer(*text),
                             [self = shared_from_this(), text](error_code error, size_t) {
                               if (!error) self->read();
                             });
  }

  Control& control_;
  tcp::socket socket_;
  boost::asio::streambuf buffer_{kLongestLine};
  bool known_ = false;
};

Control::Control(Game& game, int port, int gamePort, int webPort)
    : game(game),
      gameRelay(game.io, "127.0.0.1", gamePort, game.settings.shared()["game_port"].number()),
      webRelay(game.io, "127.0.0.1", webPort, game.settings.shared()["web_port"].number()),
      acceptor_(game.io, "127.0.0.1", port,
                [this](tcp::socket socket) { std::make_shared<Client>(*this, std::move(socket))->read(); }) {
  game.part<Control*>() = this;
}

}  // namespace quennary::server
