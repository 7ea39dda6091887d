#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

namespace quennary {

/// Key numbers as the game's tables write them. Letters and digits are their capital character codes; what
/// has no name here comes by its number all the same (numeric pad 96 to 111, punctuation 186 to 222).
enum class Key : int {
  none = 0,
  backspace = 8,
  tab = 9,
  enter = 13,
  shift = 16,
  control = 17,
  alt = 18,
  escape = 27,
  space = 32,
  pageUp = 33,
  pageDown = 34,
  end = 35,
  home = 36,
  left = 37,
  up = 38,
  right = 39,
  down = 40,
  insert = 45,
  remove = 46,
  f1 = 112,
  f11 = 122,
  f12 = 123,
  back = 16777238
};

struct KeyInput {
  Key key;
  bool down = true;
  bool repeated = false;
  bool shift = false, control = false, alt = false;  ///< control is the command key where that is usual
};

/// The mouse is pointer 0, fingers have other numbers. Places are in window units, as the size of the window
/// is.
struct PointerInput {
  enum class Phase { hover, began, moved, ended, cancelled, left };
  int pointer = 0;
  Phase phase = Phase::hover;
  float x = 0, y = 0;
};

struct WheelInput {
  float x = 0, y = 0;          ///< the pointer's place
  float across = 0, down = 0;  ///< in steps of a common wheel; trackpads send parts of one
};

/// Text as typed, or what an input method is still composing (which replaces its last composition, and is
/// gone when empty). In the browser a paste comes this way too, and the paste keys do not come as keys.
struct TextInput {
  std::string text;
  bool composing = false;
};

/// What a text is for: soft keyboards, input methods and saved logins differ by it.
enum class TextKind { plain, name, password, email, number };

struct WindowChange {
  enum class What {
    resized,
    focused,
    unfocused,
    suspended,
    resumed,
    contextLost,
    contextRestored,
    closing,
    lowMemory,  ///< sent once, when memory begins to run out; browsers don't report it
  };
  What what;
};

using Input = std::variant<KeyInput, PointerInput, WheelInput, TextInput, WindowChange>;

struct WindowOptions {
  std::string title = "Quennary";
  int width = 1024, height = 700;
  bool fullscreen = false;
  bool headless = false;  ///< the same renderer, drawing off screen
  double pixelRatio = 1;  ///< of a headless window; others have that of their screen
};

/// The one window (or the page's canvas) with its OpenGL ES 3 context.
class Window {
 public:
  /// Throws std::runtime_error with a message for people when no window or context can be had.
  static std::unique_ptr<Window> open(const WindowOptions& options);
  virtual ~Window() = default;

  virtual int width() const = 0;  ///< in window units
  virtual int height() const = 0;
  virtual double pixelRatio() const = 0;  ///< pixels for each unit; above 1 on high-density screens
  virtual bool fullscreen() const = 0;
  virtual void setFullscreen(bool fullscreen) = 0;
  virtual void resize(int width, int height) = 0;
  virtual void setHandCursor(bool hand) = 0;

  /// What happened since the last call, in order. The list is the window's and lives until the next call.
  virtual const std::vector<Input>& poll() = 0;
  /// Adds an input as if it had come from the system: how the console and tests drive the game.
  virtual void inject(Input input) = 0;
  /// Shows the finished frame; waits for the screen unless headless.
  virtual void show() = 0;
  /// Takes the place of show() while the window is hidden, so that the loop does not spin.
  virtual void idle() {}

  /// Starts and ends text entry; the soft keyboard and the input method's window keep clear of this
  /// rectangle.
  virtual void startTextInput(float x, float y, float width, float height,
                              TextKind kind = TextKind::plain) = 0;
  virtual void stopTextInput() = 0;
  /// Height covered by the soft keyboard, in window units.
  virtual float keyboardHeight() const = 0;
};

/// Runs the frame function until it returns false. The desktop program is then done; in the browser this
/// returns at once, and the page calls the function for each frame. So the function must own whatever it
/// uses: `runFrames([game] { return game->step(); })`.
void runFrames(std::function<bool()> frame);

/// Seconds since the program started, from a clock that never goes back.
double runningSeconds();
/// Milliseconds since 1970.
int64_t wallMilliseconds();

}  // namespace quennary
