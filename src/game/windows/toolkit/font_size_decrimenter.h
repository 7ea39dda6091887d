#pragma once

#include "display/text.h"

namespace quennary {

/// Makes texts smaller until they fit their fields. The text style's shrinking does the work, each time from
/// the field's own size and for every text that the field is given later.
struct FontSizeDecrimenter {
  static void checkNativeTextField(TextField& field) {
    TextStyle style = field.style();
    style.shrink = true;
    field.setStyle(style);
  }
};

}  // namespace quennary
