#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// The colour of the player's faction, for controls of the theme; neutral before the login.
Rgb accentColor();
/// The text of a language key. What is no key, like a text that is translated already, stays as it is.
std::string textOf(std::string_view keyOrText);

/// The base of the HUD's elements and of all windows: a container with the art of a model, and short ways to
/// fill that and to make it react. Where an element of the HUD stands is said by its row (interface_rows.h).
class UIElementGpu : public Container {
 public:
  /// With the art of a model or of a library clip; without a name it is empty.
  explicit UIElementGpu(std::string_view model = {});
  const std::shared_ptr<ClipSprite>& getUI() const { return ui; }

 protected:
  /// Builds the art and puts it on top, in place of the last one.
  void setArt(std::string_view model);
  void setText(std::string_view path, std::string_view text) const { ui->text(path)->setText(text); }
  void setVisible(std::string_view path, bool shown) const { ui->part(path)->visible = shown; }
  /// What a press on a part does, with the click sound. Labels and icons that lie on it let touches through.
  DisplayObjectPtr button(std::string_view path, std::function<void()> press);
  virtual void button(const DisplayObjectPtr& part, std::function<void()> press);
  /// Puts the origin of the art into its middle.
  void centerUI() { ui->centrePivot(); }

  std::shared_ptr<ClipSprite> ui;
  Scope scope_;  ///< as long as the object lives
};

}  // namespace quennary
