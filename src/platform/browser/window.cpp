#include "platform/window.h"

#include <emscripten/html5.h>

#include <stdexcept>
#include <utility>

#include "base/failure.h"
#include "platform/browser/script.h"
#include "platform/slow_frames.h"

// In window.js and frames.js.
extern "C" {
void web_window_open();
void web_window_fit(double* numbers);
int web_window_next(double* numbers);
char* web_window_next_text();
void web_window_hand(bool hand);
bool web_window_fullscreen();
void web_window_set_fullscreen(bool fullscreen);
double web_window_keyboard();
void web_window_start_text(int kind, double x, double y, double width, double height);
void web_window_stop_text();
void web_run_frames(bool (*frame)());
void web_slow_frames(bool on);
}

namespace quennary {
namespace {

/// The page's canvas. It has the size that the page gives it.
class Canvas final : public Window {
 public:
  Canvas() {
    web_window_open();
    web_window_fit(size_);
    EmscriptenWebGLContextAttributes wanted;
    emscripten_webgl_init_context_attributes(&wanted);
    wanted.majorVersion = 2;
    wanted.alpha = wanted.depth = wanted.antialias = false;
    const auto context = emscripten_webgl_create_context("#canvas", &wanted);
    if (context <= 0 || emscripten_webgl_make_context_current(context) != EMSCRIPTEN_RESULT_SUCCESS)
      throw std::runtime_error("This browser offers no WebGL 2.");
  }

  int width() const override { return int(size_[0]); }
  int height() const override { return int(size_[1]); }
  double pixelRatio() const override { return size_[2]; }
  bool fullscreen() const override { return web_window_fullscreen(); }
  void setFullscreen(bool fullscreen) override { web_window_set_fullscreen(fullscreen); }
  void resize(int, int) override {}
  void setHandCursor(bool hand) override {
    if (hand != std::exchange(hand_, hand)) web_window_hand(hand);
  }

  const std::vector<Input>& poll() override {
    web_window_fit(size_);
    double numbers[6];
    while (const int kind = web_window_next(numbers)) take(kind, numbers);
    std::swap(coming_, given_);
    coming_.clear();
    return given_;
  }
  void inject(Input input) override { coming_.push_back(std::move(input)); }
  void show() override {}  // the browser does, when the frame function returns

  void startTextInput(float x, float y, float width, float height, TextKind kind) override {
    web_window_start_text(int(kind), x, y, width, height);
  }
  void stopTextInput() override { web_window_stop_text(); }
  float keyboardHeight() const override { return float(web_window_keyboard()); }

 private:
  void take(int kind, const double* n) {
    const auto place = [&](int i) { return float(n[i]); };
    switch (kind) {
      case 1:
        return coming_.push_back(
            KeyInput{Key(int(n[0])), n[1] != 0, n[2] != 0, n[3] != 0, n[4] != 0, n[5] != 0});
      case 2:
        return coming_.push_back(PointerInput{int(n[0]), PointerInput::Phase(int(n[1])), place(2), place(3)});
      case 3:
        return coming_.push_back(WheelInput{place(0), place(1), place(2), place(3)});
      case 4:
        return coming_.push_back(TextInput{takeText(web_window_next_text()), n[0] != 0});
      case 5:
        return coming_.push_back(WindowChange{WindowChange::What(int(n[0]))});
    }
  }

  double size_[3] = {1, 1, 1};  // width, height, pixels for each unit
  bool hand_ = false;
  std::vector<Input> coming_, given_;
};

std::function<bool()>& frameFunction() {
  static std::function<bool()> function;
  return function;
}

}  // namespace

std::unique_ptr<Window> Window::open(const WindowOptions&) { return std::make_unique<Canvas>(); }

SlowFrames::SlowFrames() { web_slow_frames(true); }
SlowFrames::~SlowFrames() { web_slow_frames(false); }

void runFrames(std::function<bool()> frame) {
  frameFunction() = std::move(frame);
  web_run_frames([] {
    bool more = true;
    guarded("frame", [&] { more = frameFunction()(); });
    if (!more) frameFunction() = nullptr;
    return more;
  });
}

}  // namespace quennary
