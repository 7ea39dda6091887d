#pragma once

#include <string>

namespace quennary {

/// The font file inside the program: texts must show before any content is there, and when it is broken.
std::string builtInFace(bool bold);

}  // namespace quennary
