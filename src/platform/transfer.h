#pragma once

#include <memory>

#include "platform/http.h"

namespace quennary {

/// One request on its way through the system's HTTP. Destroying it cancels the request.
class Transfer {
 public:
  virtual ~Transfer() = default;
  /// Takes in what has arrived, where the system keeps that for each transfer.
  virtual void poll() {}
  bool done = false;
  HttpReply reply;
  size_t received = 0, total = 0;  // bytes of the body; the total is 0 while unknown
};

/// The system's HTTP. The addresses it is given have been checked; it checks those of redirects itself.
class Transfers {
 public:
  static std::unique_ptr<Transfers> open();
  virtual ~Transfers() = default;
  virtual std::unique_ptr<Transfer> start(const HttpRequest& request) = 0;
  /// Advances all transfers without blocking.
  virtual void poll() = 0;
};

}  // namespace quennary
