#pragma once

#include <functional>
#include <memory>

#include "controls/button.h"
#include "controls/range.h"
#include "controls/text_box.h"

namespace quennary {

/// A number with a button for less and one for more. They go on while they are held, faster with time. The
/// number may be written, too. Both the buttons and the field may be left out.
class Stepper : public RangeControl {
 public:
  Stepper();

  void setButtons(const std::shared_ptr<Button>& less, const std::shared_ptr<Button>& more);
  void setField(const std::shared_ptr<TextBox>& field, bool writable = false);
  void setGap(float gap) { measureBy(gap_, gap); }
  /// How the number is written; plain digits unless set.
  void setFormat(std::function<std::string(double)> format);
  void setEnabled(bool enabled) override;

  bool pressed(const KeyInput& key) override;
  std::string_view kind() const override { return "stepper"; }

 protected:
  Point measure() override;
  void arrange() override;
  void valueChanged() override;

 private:
  void hold(const std::shared_ptr<Button>& button, int way, size_t place);
  void go(int way);
  void passTime(double seconds);
  void write();

  std::shared_ptr<Button> less_, more_;
  std::shared_ptr<TextBox> field_;
  std::function<std::string(double)> format_;
  float gap_ = 6;
  int way_ = 0;  // of the button that is held
  double held_ = 0, next_ = 0;
  Scope scope_, fieldScope_;
};

}  // namespace quennary
