#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/clock.h"
#include "base/signal.h"
#include "base/value.h"
#include "display/display_object.h"
#include "game/core/loading_screen.h"

namespace quennary {

class Button;
class Engine;
class Image;
class ProgressBar;
class Quad;
class Shape;
class TextField;
class UIDirectLogin;
class UIErrorDialog;

/// The loading screen: the first thing a player sees, and what covers the game while it starts, reconnects or
/// takes the player somewhere else. It shows a picture, a line that tells what is going on, the game's name
/// over a bar with a tip of the day and, where a mouse is used, a switch for the sound. It is there for the
/// whole run; windows that explain what went wrong stand on it.
class Transition : public Container, public LoadingScreen {
 public:
  explicit Transition(Engine& engine);
  ~Transition() override;

  void setStatus(const std::string& text, bool error = false) override;
  void setDownloadStatus(const std::string& name, size_t loaded, size_t total);
  void updateDownloadStatus(size_t loaded, size_t total);

  // The bar goes on by steps, or by parts of the step that comes next, and never back.
  void setBarSteps(double steps);
  void nextBarProgress(double steps = 1);
  void setBarPart(double part);
  /// With the tip of the day, or with another text.
  void displayBar(const std::string& tip = {});
  void hideBar() override;

  /// Once the picture can be seen, or there is none.
  void whenPictured(Scope& scope, std::function<void()> done);
  void display() override;
  /// Uncovers the game after this time.
  void dispose(Duration delay = 500ms);
  bool shown() const override;
  /// Its line tells what went wrong, and stays until the game goes on.
  bool showsTrouble() const { return statusIsError_; }

  /// A message, in the place of any other one.
  void displayError(const std::shared_ptr<UIErrorDialog>& error);
  void displayError(const std::string& title, const std::string& text, const std::string& button,
                    std::function<void()> pressed) override;
  void hideError() override;

  /// Somebody has called this player for help. It stays, whatever the loading screen does, until the player
  /// has pressed its button.
  void showDirectLogin(const Value& request);
  void hideDirectLogin();
  Signal<const Value&> helpPromised;  ///< the player wants to fly to that pilot

  /// The player has switched the sound.
  Signal<bool> soundSwitched;
  void showSound(bool on);

 private:
  void build();
  void loadPicture();
  void freePicture();
  void place();
  void drift();
  void showLine();
  void showTip(const std::string& tip);
  void fadeIn(const DisplayObjectPtr& part);
  void showProgress();

  Engine& engine_;
  std::shared_ptr<Container> layer_, foot_, bar_, sound_;
  std::shared_ptr<Image> picture_;
  std::shared_ptr<Shape> shade_;
  std::shared_ptr<TextField> status_, title_, tip_;
  std::shared_ptr<ProgressBar> progress_;
  std::shared_ptr<UIErrorDialog> error_;
  std::shared_ptr<UIDirectLogin> directLogin_;

  std::string text_, file_;
  int dots_ = 0;
  bool statusIsError_ = false, tipChosen_ = false, pictured_ = false;
  Signal<> pictureDone_;
  double step_ = 0, part_ = 0, steps_ = 1;
  Scope ticking_, leaving_, motion_, loadingPicture_, scope_;
};

}  // namespace quennary
