#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "server/game/injected_faults.h"
#include "server/net/connection.h"
#include "server/web/compressed_files.h"

namespace quennary::server {

struct WebRequest {
  std::string method;
  std::string path;  ///< decoded, without the query
  std::string body;
  std::string place;  ///< where it comes from, as Connection::address() tells
  std::string host;   ///< the name and port under which this client knows the server
  std::string query;  ///< what follows "?" in the address, not decoded
};

struct WebReply {
  int status = 200;
  std::string type = "application/json";
  std::string body;
  std::string file;      ///< sent in place of the body
  std::string location;  ///< where a redirect leads
};

/// The HTTP side of the server: services answer by path, everything else is a file. Game connections from
/// browsers come in here too, as WebSockets. Sizes and times of a request are bounded, so slow or endless
/// ones cost nobody else anything.
class Web {
 public:
  /// May be kept and called later, once. If it is destroyed without a call, because the service has failed,
  /// the client is told so.
  using Answer = std::function<void(WebReply reply)>;
  using Service = std::function<void(const WebRequest& request, Answer answer)>;

  explicit Web(InjectedFaults& faults) : faults_(faults) {}
  ~Web();

  /// The host, as in "play.example.org:8443", of a web server on this machine that takes https and passes the
  /// requests on; empty: none.
  std::string publicHost;

  void accept(boost::asio::ip::tcp::socket socket);

  /// Answers this path, and all below it when it ends in a slash. The longest path that fits wins.
  /// Injected faults select a reply by its path, or by what `name` returns.
  void serve(std::string path, Service service,
             std::function<std::string(const WebRequest& request)> name = nullptr);
  /// Takes WebSockets at any path.
  std::function<void(WebSocket socket, std::string place)> connected;

 private:
  class HttpConnection;
  struct Route {
    Service service;
    std::function<std::string(const WebRequest& request)> name;
  };
  bool trusts(std::string_view host, std::string_view origin) const;
  const Route* find(const std::string& path) const;

  InjectedFaults& faults_;
  std::map<std::string, Route> routes_;
  std::vector<std::weak_ptr<HttpConnection>> connections_;  // the oldest in front
  CompressedFiles compressed_;
};

/// The fields of a form as browsers send it; the last one wins where a name comes twice.
std::map<std::string, std::string> readForm(std::string_view body);
/// Undoes %xx; a plus stays one. Broken escapes are kept as they are.
std::string percentDecoded(std::string_view text);

}  // namespace quennary::server
