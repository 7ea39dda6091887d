#pragma once

#include <memory>

#include "controls/layout_group.h"
#include "controls/pressable.h"
#include "display/text_input.h"

namespace quennary {

/// A text input with its frame: a skin for each state, with the text inside its padding. Raises "changed"
/// when the player has written, "entered" at the enter key, "focusIn" and "focusOut".
class TextBox : public Control {
 public:
  enum class Look { plain, focused, disabled, wrong };

  explicit TextBox(InputOptions options = {});

  std::string text() const { return field_->text(); }
  void setText(std::string_view text);
  void setStyle(const TextStyle& style);
  /// The caret, the selection and all else that concerns the writing.
  InputField& field() { return *field_; }

  void setSkin(Look look, const DisplayObjectPtr& skin);
  void setPadding(const Edges& padding) { measureBy(padding_, padding); }
  /// Marks what was written as not acceptable, until it is changed.
  void setWrong(bool wrong);
  /// Only shows the text; nothing can be written or selected.
  void setReadOnly(bool readOnly);
  void setEnabled(bool enabled) override;

  Point touchMargin() const override { return fingerMargin({ownWidth(), ownHeight()}); }
  DisplayObject* hit(Point local) override;
  std::string_view kind() const override { return "textbox"; }

 protected:
  Point measure() override;
  void arrange() override;

 private:
  void show();

  std::shared_ptr<InputField> field_;
  DisplayObjectPtr skins_[4], skin_;
  TextStyle style_;
  Edges padding_;
  bool lines_, writing_ = false, wrong_ = false, readOnly_ = false;
  Scope scope_;
};

}  // namespace quennary
