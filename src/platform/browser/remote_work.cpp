#include "platform/remote_work.h"

#include <emscripten/emscripten.h>

// In workers.js.
extern "C" {
int web_work_start(quennary::Workers::Convert work, const char* argument, size_t size);
double web_work_state(int number);
void web_work_result(int number, uint8_t* to);
void web_work_stop(int number);
}

namespace quennary {
namespace {

// What web_work_state() gives in place of a size.
constexpr double kLost = -1, kRunning = -2;

class PageWork final : public RemoteWork {
 public:
  explicit PageWork(int number) : number_(number) {}
  ~PageWork() override { web_work_stop(number_); }

  bool ended() const override { return web_work_state(number_) != kRunning; }
  std::optional<Workers::Bytes> take() override {
    const double size = web_work_state(number_);
    if (size == kLost) return std::nullopt;
    Workers::Bytes result(size_t(size), 0);
    web_work_result(number_, result.data());
    return result;
  }

 private:
  const int number_;
};

}  // namespace

std::shared_ptr<RemoteWork> RemoteWork::start(Workers::Convert work, const std::string& argument) {
  const int number = web_work_start(work, argument.data(), argument.size());
  return number ? std::make_shared<PageWork>(number) : nullptr;
}

}  // namespace quennary

/// Called in the workers, where functions have the same addresses. Gives the place and the size of the
/// result, which is kept until the next call.
extern "C" EMSCRIPTEN_KEEPALIVE const size_t* quennary_work(quennary::Workers::Convert work,
                                                            const char* argument, size_t size) {
  static quennary::Workers::Bytes result;
  static size_t place[2];
  result = {};
  result = quennary::converted(work, {argument, size});
  place[0] = size_t(result.data());
  place[1] = result.size();
  return place;
}
