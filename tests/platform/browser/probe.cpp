// Offers the parts of the platform to a page by name, for platform.test.js.
#include <GLES3/gl3.h>

#include <stdexcept>

#include "platform/device.h"
#include "platform/files.h"
#include "platform/http.h"
#include "platform/page.h"
#include "platform/sound.h"
#include "platform/stream.h"
#include "platform/window.h"
#include "platform/workers.h"

using namespace quennary;

namespace {

// Turns an input into a list that the page can read. std::visit picks the operator by the type of
// the input, so each type the variant can hold needs one here, or the code does not compile.
struct Describe {
  Value operator()(const KeyInput& key) const {
    // A repeat is looked at first, so a key held down reads "again" whatever its down flag says.
    const char* how = key.repeated ? "again" : key.down ? "down" : "up";
    return Value::list({"key", int(key.key), how, key.shift, key.control});
  }
  Value operator()(const PointerInput& input) const {
    // Indexed by the value of the phase, so the names must keep the order of the enum, and a new
    // phase needs a name here.
    constexpr const char* phases[] = {"hover", "began", "moved", "ended", "cancelled", "left"};
    return Value::list({input.pointer, phases[int(input.phase)], input.x, input.y});
  }
  Value operator()(const WheelInput& wheel) const { return Value::list({"wheel", wheel.across, wheel.down}); }
  Value operator()(const TextInput& text) const {
    return Value::list({text.composing ? "composing" : "text", text.text});
  }
  Value operator()(const WindowChange& change) const {
    // The same rule as for the phases: one name for each value, in the order of the enum.
    constexpr const char* names[] = {"resized", "focused",     "unfocused",       "suspended",
                                     "resumed", "contextLost", "contextRestored", "closing"};
    return Value::list({names[int(change.what)]});
  }
};

// Answers calls from the page and collects what happens later as events. Requests, streams, jobs
// and sounds only start in a call; their results are pushed to events_, which the page fetches
// with "events". step() must run each frame for this to move on. The callbacks hold this, so a
// probe has to stay at one address.
class Probe {
 public:
  Probe() {
    // Hands out the events and leaves an empty list, so the page gets each of them once.
    offer("events", [this](const Value&) { return std::exchange(events_, Value::list()); });
    offer("window", [this](const Value&) {
      return Value::list({window_->width(), window_->height(), window_->pixelRatio(), window_->fullscreen()});
    });
    offer("startText", [this](const Value& kind) {
      window_->startTextInput(100, 50, 200, 30, TextKind(kind.number()));
      return Value();
    });
    offer("stopText", [this](const Value&) {
      window_->stopTextInput();
      return Value();
    });
    offer("fullscreen", [this](const Value& on) {
      window_->setFullscreen(on.flag());
      return Value();
    });
    offer("save", [](const Value& value) { return Value(saveStore("probe", value)); });
    offer("load", [](const Value&) { return loadStore("probe"); });
    offer("id", [](const Value&) { return Value(Device::current().id); });
    offer("parameter", [](const Value& name) { return Value(Page::parameter(name.text())); });
    // Sends a number and a letter outside ASCII, so the page can tell whether both arrive
    // unchanged.
    offer("ask", [](const Value& name) { return Page::call(name.text(), Value::list({1, "ü"})); });
    offer("http", [this](const Value& request) {
      http_.send(scope_,
                 {.address = request["address"].text(),
                  .body = request["body"].text(),
                  .headers = {{"X-Token", "abc"}},
                  .timeout = 1500ms,
                  .mostBytes = 200000,
                  .progress = {}},
                 [this](const HttpReply& reply) {
                   // The second entry is the body, or the error text if there is one, so the page
                   // has to look at the status to tell them apart.
                   events_.push(Value::list({reply.status, reply.error.empty() ? reply.body : reply.error}));
                 });
      return Value();
    });
    offer("connect", [this](const Value& port) {
      // Uses stream_, which is set only after the constructor below has returned, so this must not
      // be called during construction.
      const auto opened = [this] { events_.push(stream_->send("hello") ? "opened" : "cannot send"); };
      const auto received = [this](std::string_view bytes) { events_.push(bytes); };
      const auto closed = [this](const std::string&) { events_.push("closed"); };
      stream_ = std::make_unique<ByteStream>(ByteStream::Address{"127.0.0.1", 0, port.number(), false},
                                             ByteStream::Handlers{opened, received, closed});
      return Value();
    });
    offer("work", [this](const Value&) {
      // The outer function is the job; the one it returns follows later and is the part that
      // touches events_. The second job throws and has no event to push.
      workers_.run(scope_, [this] { return [this] { events_.push("worked"); }; });
      workers_.run(scope_, []() -> Workers::Follow { throw std::runtime_error("a job that fails"); });
      return Value();
    });
    offer("play", [this](const Value&) {
      const auto sound = std::make_shared<Sound>();
      // Each of the 8820 steps adds its value twice, 17640 samples in all. The values climb from 0
      // to 9900 in steps of 100 and drop back, which stays within 16 bits.
      for (int i = 0; i < 8820; ++i) sound->samples.insert(sound->samples.end(), 2, int16_t(i % 100 * 100));
      speaker_.play(scope_, sound, {.times = 2, .ended = [this] { events_.push("ended"); }});
      return Value();
    });
    offer("playFile", [this](const Value& address) {
      http_.send(scope_, {.address = address.text()}, [this](const HttpReply& reply) {
        // Runs when the reply has come, so the call itself returns before there is any sound. The
        // speaker tells the decoder whether it takes files as they are.
        speaker_.play(scope_, decodeSound(reply.body, "a file", speaker_.takesFiles()),
                      {.ended = [this] { events_.push("ended"); }});
      });
      return Value();
    });
  }

  // One frame: first the input, then the results of requests, stream, jobs and sounds, and at last
  // the picture. The events of one frame are therefore in that order in the list.
  bool step() {
    for (const Input& input : window_->poll()) {
      events_.push(std::visit(Describe(), input));
      // Null for input that is no key, which the condition below checks first.
      const auto* key = std::get_if<KeyInput>(&input);
      if (key && key->down && key->control && key->key == Key('C')) setClipboardText("copied");
    }
    http_.poll();
    // There is no stream until the page has called "connect".
    if (stream_) stream_->poll();
    workers_.deliver();
    speaker_.poll(0);
    glClearColor(0, 0.5f, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    window_->show();
    return true;
  }

 private:
  // Ties each offered function to scope_, so the page can no longer reach the probe once it is
  // gone.
  void offer(const char* name, Page::Function function) { Page::offer(scope_, name, std::move(function)); }

  std::unique_ptr<Window> window_ = Window::open({});
  Http http_;
  Speaker speaker_;
  Workers workers_;
  std::unique_ptr<ByteStream> stream_;
  Value events_ = Value::list();
  // Declared last and so destroyed first: what is tied to it ends while the window, the workers
  // and the event list still exist.
  Scope scope_;
};

}  // namespace

int main(int, char**) {
  const auto probe = std::make_shared<Probe>();
  // The function holds its own share of the probe, which keeps it alive for the frames even if
  // main has already returned.
  runFrames([probe] { return probe->step(); });
  return 0;
}
