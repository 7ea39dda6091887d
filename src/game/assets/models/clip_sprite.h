#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/value.h"
#include "controls/press.h"
#include "controls/pressable.h"
#include "display/frame_clip.h"
#include "display/text.h"
#include "display/text_input.h"

namespace quennary {

class SimpleButtonGpu;

/// A window or a part of one, built from the content. Code reaches what is in it by name, or by a path of
/// names: `window->text("solar/amount")->setText("+10")`. A part that the content doesn't have is reported
/// once, and a stand-in that nobody sees takes what is done to it, so that one missing name breaks no window.
/// It lives as long as the part would.
class ClipSprite : public Container {
 public:
  std::shared_ptr<TextField> text(std::string_view path) const { return get<TextField>(path); }
  std::shared_ptr<SimpleButtonGpu> button(std::string_view path) const { return get<SimpleButtonGpu>(path); }
  std::shared_ptr<ClipSprite> clip(std::string_view path) const { return get<ClipSprite>(path); }
  std::shared_ptr<InputField> input(std::string_view path) const { return get<InputField>(path); }
  /// Anything, to be shown, hidden or moved.
  DisplayObjectPtr part(std::string_view path) const;
  /// The picture of that name, or the one in the part of that name.
  std::shared_ptr<Image> image(std::string_view path) const;
  template <class Kind>
  std::shared_ptr<Kind> get(std::string_view path) const {
    if (auto found = std::dynamic_pointer_cast<Kind>(find(path))) return found;
    if constexpr (std::is_constructible_v<Kind, float, float>)
      return standIn<Kind>(path, 0.f, 0.f);
    else
      return standIn<Kind>(path);
  }

  /// How much of the picture "image" in it is seen, from the left: how bars are filled. Tweens reach it as
  /// "clipWidth".
  void setClipWidth(float width);
  Property property(std::string_view named) override;

  Value data;  ///< for whoever shows it: the id of a slot, a record
  std::string_view kind() const override { return "clip sprite"; }

 private:
  template <class Kind, class... Arguments>
  std::shared_ptr<Kind> standIn(std::string_view path, Arguments... arguments) const {
    DisplayObjectPtr& kept = standIns_[std::string(path)];
    if (auto known = std::dynamic_pointer_cast<Kind>(kept)) return known;
    reportLost(path);
    const auto made = make<Kind>(arguments...);
    kept = made;
    return made;
  }
  void reportLost(std::string_view path) const;

  mutable std::map<std::string, DisplayObjectPtr> standIns_;
};

/// One picture for each state, shown by its name: `box->show("error")`. It stands still unless a FrameClock
/// runs it.
class StateClip : public FrameClip {
 public:
  StateClip() : FrameClip({}) { stop(); }
  StateClip(Frames frames, std::shared_ptr<const std::vector<Name>> labels)
      : FrameClip(std::move(frames), 50), labels_(std::move(labels)) {
    stop();
  }
  /// False when it has no such state; then it stays as it is.
  bool show(Name label);
  Name label() const { return labels_ && frame() < labels_->size() ? (*labels_)[frame()] : Name(); }

 private:
  std::shared_ptr<const std::vector<Name>> labels_;
};

/// A button whose three looks are art of their own. What it does is added with onPress(), as for any other
/// part. Inside a window the tab key reaches it, enter and space press it, and on touch devices it takes
/// touches as far around it as a finger needs.
class SimpleButtonGpu : public ClipSprite {
 public:
  SimpleButtonGpu() : SimpleButtonGpu(make<Container>(), make<Container>(), make<Container>()) {}
  SimpleButtonGpu(DisplayObjectPtr up, DisplayObjectPtr over, DisplayObjectPtr down);

  const DisplayObjectPtr& upState() const { return up_; }
  const DisplayObjectPtr& downState() const { return down_; }
  /// A disabled one is dimmed and lets touches through.
  void setEnabled(bool enabled);
  /// See Pressable.
  void clickAtOnce() { press_.clickAtOnce(); }
  void setTabIndex(int index) { tabIndex_ = index; }

  Point touchMargin() const override;
  bool covers(Point local) const override;
  DisplayObject* hit(Point local) override;
  bool takesFocus() const override;
  int tabIndex() const override { return tabIndex_; }
  void focusChanged(bool focused) override { focused_ = focused; }
  bool pressed(const KeyInput& key) override;
  void draw(Renderer& renderer, const Look& parent) override;
  std::string_view kind() const override { return "button"; }

  // No caller in the game.
  const DisplayObjectPtr& overState() const { return over_; }

 private:
  void show(Press state);
  bool inWindow() const;

  DisplayObjectPtr up_, over_, down_;
  Pressable press_;
  int tabIndex_ = 0;
  bool focused_ = false;
};

}  // namespace quennary
