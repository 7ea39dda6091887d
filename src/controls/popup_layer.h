#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "display/display_object.h"

namespace quennary {

/// How a pop-up opens.
struct PopupOptions {
  bool modal = true;    ///< nothing below it can be touched
  bool centred = true;  ///< in the middle of the stage, also when that or the pop-up changes its size
  /// Made anew for each modal pop-up, laid under it and kept as large as the stage. Unset: a dark veil.
  std::function<DisplayObjectPtr()> overlay;
  bool escapes = true;     ///< escape and the back key close it
  bool dismissed = false;  ///< a touch beside it closes it
  bool animated = true;
};

/// All that opens above the rest: dialogs, drop-down lists. They are a stack; the newest one is on top and
/// has the keyboard, which goes back to where it was when it closes. There is one layer for each stage,
/// between its scene and its overlay.
///
/// A pop-up hears "closing" when the player wants it closed, and may stop that; it hears "closed" when it is.
class PopupLayer : public Container {
 public:
  static PopupLayer& of(Stage& stage);

  void open(const DisplayObjectPtr& popup, PopupOptions options = {});
  void close(const DisplayObject& popup);
  void closeAll();
  /// As if the player had pressed escape.
  bool dismissTop();

  bool isOpen(const DisplayObject& popup) const { return find(popup) != nullptr; }
  size_t count() const { return open_.size(); }
  DisplayObjectPtr top() const { return open_.empty() ? nullptr : open_.back()->popup; }
  /// The first one opened of this class, or of one derived from it.
  template <class Kind>
  std::shared_ptr<Kind> find() const {
    for (const auto& entry : open_)
      if (auto found = std::dynamic_pointer_cast<Kind>(entry->popup)) return found;
    return nullptr;
  }

  /// Its visible box in the middle of the stage, on whole units.
  void centre(DisplayObject& popup);
  void centreAll();
  void stretchOverlays();

  std::string_view kind() const override { return "popups"; }

 protected:
  PopupLayer() = default;
  void stageChanged(Stage* stage) override;

 private:
  class Frame;
  struct Entry {
    DisplayObjectPtr popup, overlay;
    std::shared_ptr<Frame> frame;
    std::weak_ptr<DisplayObject> focusBefore;
    PopupOptions options;
    Scope scope;
  };
  Entry* find(const DisplayObject& popup) const;
  void appear(Entry& entry);

  std::vector<std::unique_ptr<Entry>> open_;
  Scope scope_, motion_;
};

}  // namespace quennary
