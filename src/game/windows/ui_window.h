#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/windows/layout/keyboard_room.h"
#include "game/windows/layout/placement.h"
#include "game/windows/ui_element.h"

namespace quennary {

class Control;
class UIWindowFrame;
class WindowHost;

/// The base of every window. It gives a window its layer, scale, frame and blackout, loads and releases its
/// art, fades it in and out, lets it be used by keyboard (tab, enter, escape), locks the ship's keys, makes
/// room for the soft keyboard, and closes it when the login ends.
///
/// A window names what it needs in its Options, has a `show(...)` that keeps its arguments and calls open(),
/// and fills its art in build(). The art is made anew at each opening, and whatever build() has added goes
/// with it. Any callback may close its own window.
class UIWindow : public UIElementGpu {
 public:
  enum class Frame { none, standard, hivespawn };
  struct Options {
    std::string name;                ///< for scripts; unset: the name of the class in lower case
    std::string art;                 ///< a model or a library clip, which build() finds as `ui`
    std::string atlas;               ///< the "_dynamic" atlas of that model, loaded first
    std::vector<std::string> files;  ///< of Global::assets, loaded first and released at the end
    Frame frame = Frame::none;       ///< for art that has none of its own
    std::string title;               ///< in that frame; a language key or a text
    bool closable = true;            ///< by escape, the frame's button, and the art's "closebtn" or "closer"
    UILayer layer = UILayer::windows;
    bool modal = true;          ///< false: no blackout, and touches and keys go on to the game
    float blackout = 0.5f;      ///< how dark it gets behind a modal window
    bool closesBeside = false;  ///< by a touch on the blackout
    Point align = ALIGN_CENTER, offset;
    ScaleGroup group = SCALEGROUP_WINDOW;
    bool fullScreen = false;  ///< its origin is the screen's corner, and its content as large as the screen
    bool animated = true;
    bool unasked = false;  ///< it opens by itself, so it takes no press before it can have been seen
    bool offer = false;    ///< the same, and it gives way to the account's windows
  };

  explicit UIWindow(Options wanted);
  ~UIWindow() override;

  Options options;  ///< may be changed before open()

  /// Shows it as soon as its art is there. One that is open already is built anew.
  void open();
  /// Closes it for the program: dismissed() is not called.
  void hide();
  /// Closes it for the player, as the close button and escape do.
  virtual void close();
  /// Takes it off the screen at once and calls nothing, for when the game itself ends.
  void discard();
  /// Has it hidden when the scope of its opener ends, so that no callback outlives what it uses.
  void hideWith(Scope& scope);
  bool isOpen() const { return host_ != nullptr; }
  /// From the first one opened to the last.
  static std::vector<std::shared_ptr<UIWindow>> openWindows();
  /// As written in the code, without its namespace.
  std::string className() const;
  /// For the tutorial's arrows; nullptr without a frame.
  DisplayObjectPtr getCloseBtn() const;

  bool pressed(const KeyInput& key) override;
  /// All of it takes touches, also between its parts.
  DisplayObject* hit(Point local) override;
  std::string_view kind() const override { return "window"; }

 protected:
  /// Fills the art and says what its buttons do.
  virtual void build() {}
  /// It is built and placed. The base gives the keyboard to its first input field, if it has one.
  virtual void opened();
  /// It has been closed, by whomever.
  virtual void closed() {}
  /// After closed(), if the player has closed it without choosing anything.
  virtual void dismissed() {}
  /// What the frame goes round and what is centred: the content, the art's "ground", or all that was built.
  virtual Rect contentArea();
  virtual float wantedScale() const;
  /// Before each frame is drawn.
  virtual void place();

  /// For windows made of controls instead of art. Frame and place follow its size.
  template <class Kind>
  std::shared_ptr<Kind> setContent(std::shared_ptr<Kind> control) {
    content_ = control;
    return add(std::move(control));
  }
  void setTitle(std::string_view keyOrText);
  using UIElementGpu::button;
  void button(const DisplayObjectPtr& part, std::function<void()> press) override;
  /// The one that enter presses while no other has the focus.
  DisplayObjectPtr mainButton(std::string_view path, std::function<void()> press);
  void mainButton(const DisplayObjectPtr& part, std::function<void()> press);
  /// The size of the screen in the window's own units.
  Point screenSize() const;
  WindowHost& host() const { return *host_; }

  Scope whileOpen_;  ///< for what build() listens to and starts

 private:
  void load(size_t step);
  void assemble();
  void addClosers();
  void addCloser(const DisplayObjectPtr& closer);
  void takeApart();

  WindowHost* host_ = nullptr;
  std::unique_ptr<Scope::Link> opener_;
  std::shared_ptr<UIWindowFrame> frame_;
  std::shared_ptr<Control> content_;
  std::vector<DisplayObjectPtr> ownChildren_;  // added by the constructor: they stay
  std::weak_ptr<DisplayObject> mainButton_;
  std::function<void()> mainPress_;
  KeyboardRoom keyboard_;
  Rect built_, area_, placed_;
  bool everBuilt_ = false;
  bool titleInArt_ = false;  // above its ground, where the frame draws the title bar
};

}  // namespace quennary
