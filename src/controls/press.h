#pragma once

#include <functional>

namespace quennary {

class DisplayObject;
class Scope;

/// The one way to take a press, for any object: a control, a button of a model, an image, a whole clip.
///
///     onPress(scope_, *art->button("ok_btn"), [this] { confirm(); });
///
/// A press is a touch that begins and ends on the object and that neither a scrolling list nor a button
/// inside the object took; or enter or space on a focused button. It clicks once, and the mouse shows a hand.
/// The function may close the window that it belongs to.
void onPress(Scope& scope, DisplayObject& object, std::function<void()> function);

/// The click sound, for controls that read touches themselves. One input clicks once, however often this is
/// called for it.
void playClick(const DisplayObject& object);

}  // namespace quennary
