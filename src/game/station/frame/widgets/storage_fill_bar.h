#pragma once

#include <memory>
#include <string_view>

#include "controls/control.h"

namespace quennary {

class ProgressBar;
class TextField;
struct StorageChange;

/// How full a storage is: a bar, a title and "amount/capacity". The floating form is a single line that
/// waits above the top edge, slides in when it is shown, moves from the old fill to the new one and slides
/// out. The static form stands in a layout and shows the old fill, with the rest up to the new one as
/// planned.
class StorageFillBar : public Control {
 public:
  static constexpr Point kSize{380, 72};

  explicit StorageFillBar(bool floating = true);

  /// The floating form also takes its title from the type.
  void show(const StorageChange& fill);
  void setTitle(std::string_view text);
  /// The floating form leaves after two seconds.
  void hide();

 private:
  void setFill(double part);
  void moveSlider();

  const bool floating_;
  float trackLeft_ = 0, trackLength_ = 0;
  bool shown_ = false, arrived_ = false;
  double from_ = 0, to_ = 0;  // parts of the capacity
  std::shared_ptr<ProgressBar> bar_;
  DisplayObjectPtr slider_;
  std::shared_ptr<TextField> title_, amount_;
  Scope sliding_, moving_;
};

}  // namespace quennary
