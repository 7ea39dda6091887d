#pragma once

#include <memory>
#include <string_view>

namespace quennary {

class DisplayObject;
class TutorialUIArrowGpu;

/// Points at a control of the HUD from the side of the screen's middle. An arrow that is shown already only
/// moves there, so a call on each tick follows the control. Without a control the arrow is hidden.
void pointAtControl(TutorialUIArrowGpu& arrow, std::string_view key,
                    const std::shared_ptr<DisplayObject>& control);

}  // namespace quennary
