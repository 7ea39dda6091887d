#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quennary {

/// Notes that the game asked for something that the content doesn't have: a file, a model, a part of one, a
/// picture, a sound, a text. The first time it goes to the log.
void reportMissing(std::string_view kind, std::string_view name, std::string_view why = {});

/// All that was missing in this run, "model UI_LOGIN", in order; the gallery shows them.
std::vector<std::string> missingNames();

}  // namespace quennary
