#pragma once

#include "game/tutorial/screens/tutorial_screen.h"

// The screens that stop the player to explain one thing, each with a single button:
// `Global::gpuUI->get<UIRobotsExplain>().show()`. Showing one that is open changes nothing.
namespace quennary {

/// How to steer, with the mouse and keys or with the thumb.
class UIFlyExplain final : public UITutorialScreen {
 public:
  UIFlyExplain() { options.name = "flyexplain"; }
  void show(std::function<void()> ok = {});
};

/// How to throw a bomb.
class UINukeExplain final : public UITutorialScreen {
 public:
  UINukeExplain() { options.name = "nukeexplain"; }
  void show(std::function<void()> ok = {});
};

/// A title, a row of pictures and a text.
class ExplainScreen : public ExplainingWindow {
 protected:
  ExplainScreen()
      : ExplainingWindow(
            {.name = "explain", .closable = false, .layer = UILayer::classic, .blackout = 0.8f}) {}
  /// `keys` is the stem of ".title" and ".text".
  void explain(std::string art, std::string keys, std::function<void()> ok = {});

 private:
  void build() override;

  std::string keys_;
  std::function<void()> ok_;
};

/// Its button starts the goals about mining and production.
class UIProductionTutorialStart final : public ExplainScreen {
 public:
  void show(bool startInStation = false);
  /// For a full storage: shows it to a player who has not had that lesson and is in no other.
  static void offer();
  /// For the way into the factory: shows it until those goals have begun to be reached.
  static void offerAtFactory();
};

class UIRobotsExplain final : public ExplainScreen {
 public:
  void show() { explain("UI_ROBOTS_EXPLAIN", "robots_explain"); }
};

class UIDominationExplain final : public ExplainScreen {
 public:
  void show() { explain("UI_DOMINATION_EXPLAIN", "domination_explain"); }
};

class UIUpgradeShipExplain final : public ExplainScreen {
 public:
  void show() { explain("UI_SHIP_UPGRADE_EXPLAIN", "upgrade_ship_explain"); }
  /// For docking: shows it while the mission to upgrade the first ship is open.
  static void offer();
};

}  // namespace quennary
