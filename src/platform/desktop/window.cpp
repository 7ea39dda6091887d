/*
 * Opens the desktop window with an OpenGL ES 3 context through SDL and turns SDL's events into the
 * program's own inputs. poll() drains the event queue, the take functions append to coming_, and
 * the batch is swapped into given_, which the caller may read until the next poll(). show()
 * presents the picture and holds the pace, by the clock on screen and by fences off screen. A
 * headless window has no user: SDL's events are dropped, and its inputs come from inject() and
 * resize(). When the focus or the window goes away, held pointers are cancelled before the change
 * is reported.
 */
#include "platform/window.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <utility>

#include "base/log.h"
#include "platform/desktop/icon.h"
#include "platform/desktop/keys.h"
#include "platform/desktop/memory.h"
#include "platform/slow_frames.h"

namespace quennary {
namespace {

constexpr int kHiddenFrameMilliseconds = 50;
constexpr int kLeastWidth = 640, kLeastHeight = 360;

/// A late frame is shown at once, where the driver can do that.
void showEveryFrame() {
  // -1 asks for adaptive sync; a driver without it refuses, which leaves plain sync.
  if (SDL_GL_SetSwapInterval(-1) != 0) SDL_GL_SetSwapInterval(1);
}

struct DestroyWindow {
  void operator()(SDL_Window* window) const noexcept { SDL_DestroyWindow(window); }
};
using SdlWindowPtr = std::unique_ptr<SDL_Window, DestroyWindow>;

/// Starts SDL's video part. It stays for as long as the program: graphics drivers do not come and go well.
void startVideo(bool headless) {
  SDL_SetMainReady();
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  // Neither device imitates the other, or one touch would arrive both as a finger and as the
  // mouse.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  if (headless) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  if (!SDL_WasInit(SDL_INIT_VIDEO) && SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
    throw std::runtime_error(fmt::format("There is no screen to play on: {}", SDL_GetError()));
  // Without a display, SDL falls back to an off-screen driver instead of failing.
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  // An off-screen driver is accepted if a hint or the environment asked for it.
  if (!headless && !SDL_GetHint(SDL_HINT_VIDEODRIVER) && (driver == "offscreen" || driver == "dummy"))
    throw std::runtime_error("There is no screen to play on.");
  // These must be set before makeWindow(), since SDL chooses the window's pixel format by them.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  static const int loaded = SDL_GL_LoadLibrary(nullptr);
  if (loaded != 0) throw std::runtime_error(fmt::format("There is no graphics driver: {}", SDL_GetError()));
  // On desktops SDL turns text input on together with video; it stays off until startTextInput().
  SDL_StopTextInput();
}

/// The window of the desktop program. A headless one is made anew when its size changes, since SDL's surfaces
/// off screen keep theirs; the context goes on.
class DesktopWindow final : public Window {
 public:
  explicit DesktopWindow(const WindowOptions& options) : options_(options) {
    startVideo(options.headless);
    SDL_Rect room;
    // The wished size is cut to the usable part of the first display: 1920 by 1080 becomes 1366 by
    // 728 where no more is free.
    if (!options_.headless && SDL_GetDisplayUsableBounds(0, &room) == 0 && room.w > 0) {
      options_.width = std::min(options_.width, room.w);
      options_.height = std::min(options_.height, room.h);
    }
    window_ = makeWindow();
    if (!options_.headless) {
      // On a tiny display the least size must not exceed the window's own.
      SDL_SetWindowMinimumSize(window_.get(), std::min(kLeastWidth, options_.width),
                               std::min(kLeastHeight, options_.height));
      setWindowIcon(*window_);
    }
    context_ = SDL_GL_CreateContext(window_.get());
    if (!context_)
      throw std::runtime_error(fmt::format("The graphics driver offers no OpenGL ES 3: {}", SDL_GetError()));
    if (options_.headless)
      SDL_GL_SetSwapInterval(0);
    else
      showEveryFrame();
    SDL_DisplayMode mode;
    // An unknown rate is reported as 0 and leaves the assumed 60.
    if (SDL_GetWindowDisplayMode(window_.get(), &mode) == 0 && mode.refresh_rate > 0)
      refreshRate_ = mode.refresh_rate;
  }

  ~DesktopWindow() override {
    // The context goes first; window_ is destroyed after this body, with the members.
    if (context_) SDL_GL_DeleteContext(context_);
    for (SDL_Cursor* cursor : {arrow_, hand_})
      if (cursor) SDL_FreeCursor(cursor);
  }

  int width() const override { return size().first; }
  int height() const override { return size().second; }
  double pixelRatio() const override {
    if (options_.headless) return options_.pixelRatio;
    int pixels = 0;
    SDL_GL_GetDrawableSize(window_.get(), &pixels, nullptr);
    // A window 1280 units wide on 2560 pixels gives 2. The max() avoids a division by zero.
    return double(pixels) / std::max(width(), 1);
  }
  bool fullscreen() const override { return options_.fullscreen; }

  void setFullscreen(bool fullscreen) override {
    if (fullscreen == options_.fullscreen) return;
    // The flag changes after SDL has agreed, so a failure leaves fullscreen() as it was. Off
    // screen the flag is all there is.
    if (!options_.headless &&
        SDL_SetWindowFullscreen(window_.get(), fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) != 0) {
      logWarning("window", "cannot change to or from the full screen: {}", SDL_GetError());
      return;
    }
    options_.fullscreen = fullscreen;
  }

  void resize(int width, int height) override {
    width = std::clamp(width, 1, 16384), height = std::clamp(height, 1, 16384);
    // On screen SDL reports the new size as an event, which take() passes on; options_ is left
    // alone, since size() asks SDL.
    if (!options_.headless) return SDL_SetWindowSize(window_.get(), width, height);
    if (width == options_.width && height == options_.height) return;
    options_.width = width, options_.height = height;
    SdlWindowPtr next = makeWindow();
    // The context moves to the new window while the old one still exists, so it is not left
    // current on a destroyed one.
    SDL_GL_MakeCurrent(next.get(), context_);
    window_ = std::move(next);
    // poll() drops SDL's events off screen, so the change is reported here.
    coming_.push_back(WindowChange{WindowChange::What::resized});
  }

  void setHandCursor(bool hand) override {
    if (hand == handShown_ || options_.headless) return;
    handShown_ = hand;
    // A reference to the member, so that a cursor made below is kept for the next time and freed
    // by the destructor.
    SDL_Cursor*& cursor = hand ? hand_ : arrow_;
    if (!cursor) cursor = SDL_CreateSystemCursor(hand ? SDL_SYSTEM_CURSOR_HAND : SDL_SYSTEM_CURSOR_ARROW);
    SDL_SetCursor(cursor);
  }

  const std::vector<Input>& poll() override {
    SDL_Event event;
    while (SDL_PollEvent(&event))
      if (!options_.headless) take(event);  // without a user, SDL only reports its own actions
    if (!options_.headless) watchMemory();
    // What came since the last call, injected inputs included, moves to given_. Swapping lets both
    // lists keep their memory.
    std::swap(coming_, given_);
    coming_.clear();
    return given_;
  }

  void inject(Input input) override { coming_.push_back(std::move(input)); }

  void show() override {
    SDL_GL_SwapWindow(window_.get());
    if (options_.headless) return keepPace();
    // Some drivers do not wait for the screen; the loop must not spin for that.
    const double least = 0.9 / refreshRate_;
    const double passed = runningSeconds() - shown_;
    // At 60 Hz the least time is 15 ms, so a swap that is over after 4 ms is followed by a delay
    // of 11. Nine tenths of a refresh leave a driver that does wait undisturbed.
    if (passed < least) SDL_Delay(Uint32((least - passed) * 1000));
    shown_ = runningSeconds();
  }

  // With no place given to store it, the event that ends the wait stays in the queue for poll().
  void idle() override { SDL_WaitEventTimeout(nullptr, kHiddenFrameMilliseconds); }

  /// Off screen nothing slows it down, so pictures would queue up for seconds, and the first to need one
  /// would wait. Each look at how far drawing has come costs a sixth of a small picture, so few are taken.
  void keepPace() {
    constexpr size_t kPicturesBetween = 4;
    if (++picture_ % kPicturesBetween != 0) return;
    // The fence set at picture 4 is waited for at picture 8, and so on, which bounds how far
    // drawing can fall behind. The wait ends after one second at the latest.
    if (drawn_) {
      glClientWaitSync(drawn_, GL_SYNC_FLUSH_COMMANDS_BIT, 1000000000);
      glDeleteSync(drawn_);
    }
    drawn_ = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  }

  void startTextInput(float x, float y, float width, float height, TextKind) override {
    const SDL_Rect place{int(x), int(y), int(std::ceil(width)), int(std::ceil(height))};
    SDL_SetTextInputRect(&place);
    // While typing goes on, a further call just moves the rectangle.
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
  }
  void stopTextInput() override { SDL_StopTextInput(); }
  /// Desktops have no soft keyboard. QUENNARY_SOFT_KEYBOARD imitates one of that height while text is typed.
  float keyboardHeight() const override {
    static const char* const imitated = std::getenv("QUENNARY_SOFT_KEYBOARD");
    return imitated && SDL_IsTextInputActive() ? std::strtof(imitated, nullptr) : 0;
  }

 private:
  using Phase = PointerInput::Phase;
  using What = WindowChange::What;

  SdlWindowPtr makeWindow() const {
    // Off screen the window itself is made in pixels: 400 by 300 at a ratio of 2 opens 800 by 600,
    // while size() still says 400 by 300.
    const double ratio = options_.headless ? options_.pixelRatio : 1;
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE;
    if (options_.fullscreen && !options_.headless) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    SdlWindowPtr window(SDL_CreateWindow(options_.title.c_str(), SDL_WINDOWPOS_CENTERED,
                                         SDL_WINDOWPOS_CENTERED, int(std::lround(options_.width * ratio)),
                                         int(std::lround(options_.height * ratio)), flags));
    if (!window) throw std::runtime_error(fmt::format("The window could not be opened: {}", SDL_GetError()));
    return window;
  }

  std::pair<int, int> size() const {
    std::pair<int, int> size{options_.width, options_.height};
    if (!options_.headless) SDL_GetWindowSize(window_.get(), &size.first, &size.second);
    return size;
  }

  void change(What what) { coming_.push_back(WindowChange{what}); }

  void take(const SDL_Event& event) {
    switch (event.type) {
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        return takeKey(event.key);
      case SDL_TEXTINPUT:
        coming_.push_back(TextInput{event.text.text, false});
        return;
      case SDL_TEXTEDITING:
        coming_.push_back(TextInput{event.edit.text, true});
        return;
      case SDL_TEXTEDITING_EXT:
        coming_.push_back(TextInput{event.editExt.text ? event.editExt.text : "", true});
        // SDL leaves this text to the receiver to free, unlike the text of the two events above.
        SDL_free(event.editExt.text);
        return;
      case SDL_MOUSEMOTION:
        // Kept for the wheel and for leaving or cancelling, whose inputs are placed where the
        // mouse was last seen.
        mouseX_ = float(event.motion.x), mouseY_ = float(event.motion.y);
        return point(0, mouseHeld_ ? Phase::moved : Phase::hover, mouseX_, mouseY_);
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        // A release after cancelPointers() finds mouseHeld_ already false and is ignored, as is a
        // second press.
        if (event.button.button != SDL_BUTTON_LEFT || mouseHeld_ == (event.button.state == SDL_PRESSED))
          return;
        mouseHeld_ = !mouseHeld_;
        mouseX_ = float(event.button.x), mouseY_ = float(event.button.y);
        return point(0, mouseHeld_ ? Phase::began : Phase::ended, mouseX_, mouseY_);
      case SDL_MOUSEWHEEL:
        // SDL counts turning away from the user as positive; here the sign is turned round.
        coming_.push_back(WheelInput{mouseX_, mouseY_, event.wheel.preciseX, -event.wheel.preciseY});
        return;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP:
        return takeFinger(event.tfinger);
      case SDL_WINDOWEVENT:
        return takeWindowEvent(event.window.event);
      case SDL_APP_WILLENTERBACKGROUND:
        return suspend(true);
      case SDL_APP_DIDENTERFOREGROUND:
        return suspend(false);
      case SDL_APP_LOWMEMORY:
        return change(What::lowMemory);
      case SDL_RENDER_DEVICE_RESET:
        // SDL tells of the reset once the device is back, so loss and return are reported
        // together, in that order.
        change(What::contextLost);
        return change(What::contextRestored);
      case SDL_QUIT:
        return change(What::closing);
      default:
        return;
    }
  }

  void takeKey(const SDL_KeyboardEvent& event) {
    const Key key = keyNumber(event.keysym);
    if (key == Key::none) return;
    // On a Mac the Command key takes the place of Ctrl.
    static const bool apple = std::strcmp(SDL_GetPlatform(), "Mac OS X") == 0;
    const Uint16 held = event.keysym.mod;
    coming_.push_back(KeyInput{key, event.state == SDL_PRESSED, event.repeat != 0, (held & KMOD_SHIFT) != 0,
                               (held & (apple ? KMOD_GUI : KMOD_CTRL)) != 0, (held & KMOD_ALT) != 0});
  }

  void point(int pointer, Phase phase, float x, float y) {
    coming_.push_back(PointerInput{pointer, phase, x, y});
  }

  void takeFinger(const SDL_TouchFingerEvent& event) {
    // Trackpads report fingers too, which do not point at anything on the screen.
    if (SDL_GetTouchDeviceType(event.touchId) != SDL_TOUCH_DEVICE_DIRECT) return;
    // SDL gives finger places as fractions of the window: 0.5 in a window 800 wide becomes 400.
    const auto [width, height] = size();
    const float x = event.x * float(width), y = event.y * float(height);
    // Lifted fingers keep their old id in the list, so the search looks at those still down.
    auto finger = std::find_if(fingers_.begin(), fingers_.end(),
                               [&](const Finger& one) { return one.down && one.id == event.fingerId; });
    if (event.type == SDL_FINGERDOWN && finger == fingers_.end()) {
      // The first free slot is used again: with fingers 1 and 2 down and 1 lifted, the next is 1
      // once more. Numbers start at 1 because the mouse is pointer 0.
      finger = std::find_if(fingers_.begin(), fingers_.end(), [](const Finger& one) { return !one.down; });
      if (finger == fingers_.end()) finger = fingers_.insert(fingers_.end(), Finger{});
      *finger = {event.fingerId, true, x, y};
      return point(int(finger - fingers_.begin()) + 1, Phase::began, x, y);
    }
    // A cancelled finger may still move or lift; it is unknown by then and ignored.
    if (finger == fingers_.end()) return;
    finger->x = x, finger->y = y;
    finger->down = event.type != SDL_FINGERUP;
    point(int(finger - fingers_.begin()) + 1, finger->down ? Phase::moved : Phase::ended, x, y);
  }

  void takeWindowEvent(Uint8 kind) {
    switch (kind) {
      case SDL_WINDOWEVENT_SIZE_CHANGED:
        return change(What::resized);
      case SDL_WINDOWEVENT_LEAVE:
        // A press goes on outside the window until it is released or cancelled.
        if (!mouseHeld_) point(0, Phase::left, mouseX_, mouseY_);
        return;
      case SDL_WINDOWEVENT_FOCUS_GAINED:
        return change(What::focused);
      case SDL_WINDOWEVENT_FOCUS_LOST:
        cancelPointers();
        return change(What::unfocused);
      case SDL_WINDOWEVENT_MINIMIZED:
      case SDL_WINDOWEVENT_HIDDEN:
        return suspend(true);
      case SDL_WINDOWEVENT_RESTORED:
      case SDL_WINDOWEVENT_MAXIMIZED:
      case SDL_WINDOWEVENT_SHOWN:
        return suspend(false);
      default:
        return;
    }
  }

  void watchMemory() {
    constexpr double kEvery = 5;
    if (runningSeconds() < memoryAsked_ + kEvery) return;
    memoryAsked_ = runningSeconds();
    // Only the step from enough to short is reported, so a lasting shortage gives one message and
    // not one at each look.
    const bool before = std::exchange(memoryShort_, memoryIsShort());
    if (memoryShort_ && !before) change(What::lowMemory);
  }

  void suspend(bool suspended) {
    // Several events can mean the same, such as minimized and hidden, so a repeated state stops
    // here.
    if (suspended == suspended_) return;
    suspended_ = suspended;
    if (suspended) cancelPointers();
    change(suspended ? What::suspended : What::resumed);
  }

  /// Whoever takes the focus away gets the releases too, so nothing may wait for one.
  void cancelPointers() {
    if (std::exchange(mouseHeld_, false)) point(0, Phase::cancelled, mouseX_, mouseY_);
    // Cancelled entries stay in the list, since their index gives the pointer number.
    for (size_t i = 0; i < fingers_.size(); ++i)
      if (std::exchange(fingers_[i].down, false))
        point(int(i) + 1, Phase::cancelled, fingers_[i].x, fingers_[i].y);
  }

  struct Finger {
    SDL_FingerID id = 0;
    bool down = false;
    float x = 0, y = 0;
  };

  WindowOptions options_;
  SdlWindowPtr window_;
  SDL_GLContext context_ = nullptr;
  SDL_Cursor* arrow_ = nullptr;
  SDL_Cursor* hand_ = nullptr;
  bool handShown_ = false;
  bool suspended_ = false;
  bool memoryShort_ = false;
  double memoryAsked_ = 0;
  double refreshRate_ = 60;
  double shown_ = 0;
  GLsync drawn_ = nullptr;
  size_t picture_ = 0;
  float mouseX_ = 0, mouseY_ = 0;
  bool mouseHeld_ = false;
  std::vector<Finger> fingers_;  // by pointer number, from 1
  std::vector<Input> coming_, given_;
};

}  // namespace

std::unique_ptr<Window> Window::open(const WindowOptions& options) {
  return std::make_unique<DesktopWindow>(options);
}

SlowFrames::SlowFrames() {
  // An interval of 2 shows a picture at every second refresh, 30 a second at 60 Hz. An interval of
  // 0, as in headless windows, is left alone.
  if (SDL_GL_GetSwapInterval() != 0) SDL_GL_SetSwapInterval(2);
}

SlowFrames::~SlowFrames() {
  if (SDL_GL_GetSwapInterval() != 0) showEveryFrame();
}

void runFrames(std::function<bool()> frame) {
  while (frame()) {
  }
}

}  // namespace quennary
