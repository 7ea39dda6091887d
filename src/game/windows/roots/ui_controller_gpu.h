#pragma once

#include <array>
#include <memory>
#include <typeindex>
#include <vector>

#include "display/display_object.h"
#include "game/windows/layout/placement.h"

namespace quennary {

class Engine;
class Quad;
struct InterfaceRow;

/// The root of the game's interface, above the world and the station. It owns the layers from the HUD to the
/// pop-ups (UILayer), makes the elements and dialogs that the features have listed (interface_rows.h), slides
/// the HUD in, and holds the blackout and the tutorial's highlight. Everybody reaches it as Global::gpuUI.
class UIControllerGpu final : public Container {
 public:
  explicit UIControllerGpu(Engine& engine);
  ~UIControllerGpu() override;

  /// The one element or dialog of this class; it is made now if it doesn't exist yet.
  template <class Kind>
  Kind& get() {
    if (!lookUp(typeid(Kind), true))
      if constexpr (std::is_default_constructible_v<Kind>) made_.push_back({typeid(Kind), make<Kind>()});
    return static_cast<Kind&>(require(typeid(Kind)));
  }
  /// The same if it has been made, else nullptr. Of several rows of one class, `index` says which.
  template <class Kind>
  Kind* existing(size_t index = 0) {
    return static_cast<Kind*>(lookUp(typeid(Kind), false, index));
  }
  /// Any layer but the classic and the system one.
  Container& layer(UILayer which) const { return *layers_.at(size_t(which)); }

  // Plain displays on the HUD. They stay until they are removed.
  void addInteractiveElement(const DisplayObjectPtr& display, const Placement& placement = {});
  void removeInteractiveElement(DisplayObject& display);

  // The highlight layer. While it holds anything, it dims what lies below and takes the touches meant for it.
  void addHighlightDisplay(const DisplayObjectPtr& display);
  void addHighlightInteractiveElement(const DisplayObjectPtr& display, const Placement& placement = {});
  void removeHighlightDisplay(DisplayObject& display);  ///< for both
  void clearHighlightInteractiveElement();
  /// Lifts a display above the dimming, where it is seen. One at a time: the last one goes back first.
  void highlightDisplay(const DisplayObjectPtr& display);
  void revertHighlightDisplay();

  /// Darkens the screen below the windows, or with `onTop` above them, until the scope ends. Of several
  /// requests the newest counts. A UIWindow brings its own.
  void enableBlackout(Scope& scope, float opacity = 1, double fadeTime = 0, double delay = 0,
                      bool onTop = false);

  /// For what covers the whole screen: the HUD and the windows are not seen meanwhile.
  void hideNormalUI();
  void showNormalUI();
  bool isNormalUIShown() const { return normal_; }

  // The classic root calls these.
  void init();         ///< makes the dialogs
  void initSpaceUI();  ///< makes the HUD
  void showSpaceUI();
  void hideSpaceUI();
  void display(bool all);  ///< slides the HUD in; without `all` only its top
  void reset();            ///< back to where display() begins

  // No caller in the game.
  Quad& getBlackout() const { return *blackout_; }

 private:
  class BlackoutRequest;
  struct Made {
    std::type_index type;
    DisplayObjectPtr object;
    const InterfaceRow* row = nullptr;
    Point introStart;
  };
  struct Lifted {
    std::weak_ptr<DisplayObject> display, parent;
    Matrix matrix;
    size_t index = 0;
  };
  DisplayObject* lookUp(std::type_index type, bool makes, size_t index = 0);
  DisplayObject& require(std::type_index type);
  void makeRow(const InterfaceRow& row);
  void makeRows(bool hud);
  void showLayers();
  void showDimming();
  void showBlackout();

  Engine& engine_;
  std::array<std::shared_ptr<Container>, size_t(UILayer::classic)> layers_;
  const std::shared_ptr<Quad> blackout_, highlightQuad_;
  std::vector<std::unique_ptr<BlackoutRequest>> blackoutRequests_;
  std::vector<Made> made_;
  Lifted lifted_;
  bool inSpace_ = false, normal_ = true;
  Scope blackoutFade_, intro_, scope_;
};

}  // namespace quennary
