#pragma once

#include "controls/layout_group.h"

namespace quennary {

/// A small number on a button or a tab. It starts transparent: its owner fades it in.
class ButtonBadge : public LayoutGroup {
 public:
  enum Kind { GREEN_BADGE, ORANGE_BADGE, STAR_BADGE };

  ButtonBadge(std::string_view value, Kind kind);
  void setValue(std::string_view value) { label_->setText(value); }

 private:
  std::shared_ptr<TextField> label_;
};

}  // namespace quennary
