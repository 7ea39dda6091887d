#include "platform/transfer.h"

#include "base/json.h"
#include "platform/browser/script.h"

// In http.js.
extern "C" {
int web_http_start(const char* address, const char* headers, const char* body, size_t size, double most);
bool web_http_state(int number, double* numbers);
void web_http_body(int number, char* to);
char* web_http_error(int number);
void web_http_stop(int number);
}

namespace quennary {
namespace {

class PageTransfer final : public Transfer {
 public:
  explicit PageTransfer(const HttpRequest& request) {
    Value headers = Value::object();
    for (const auto& [name, value] : request.headers) headers.set(name, value);
    if (!request.body.empty())
      headers.set("Content-Type",
                  request.contentType.empty() ? "application/x-www-form-urlencoded" : request.contentType);
    number_ = web_http_start(request.address.c_str(), writeJson(headers).c_str(), request.body.data(),
                             request.body.size(), double(request.mostBytes));
  }
  ~PageTransfer() override { web_http_stop(number_); }

  void poll() override {
    if (done) return;
    double state[3];
    done = web_http_state(number_, state);
    received = size_t(state[0]), total = size_t(state[1]);
    if (!done) return;
    reply.status = int(state[2]);
    reply.error = takeText(web_http_error(number_));
    if (!reply.error.empty()) return;
    reply.body.resize(received);
    web_http_body(number_, reply.body.data());
  }

 private:
  int number_;
};

class PageTransfers final : public Transfers {
 public:
  std::unique_ptr<Transfer> start(const HttpRequest& request) override {
    return std::make_unique<PageTransfer>(request);
  }
  void poll() override {}
};

}  // namespace

std::unique_ptr<Transfers> Transfers::open() { return std::make_unique<PageTransfers>(); }

}  // namespace quennary
