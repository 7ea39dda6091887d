#pragma once

#include <string>
#include <vector>

#include "content/tool/job.h"

namespace quennary {

/// Compares the English texts with the keys that windows, the game's code and its server name, for --report.
struct TextUse {
  std::vector<std::string> missing;  ///< asked for by their whole key
  /// Many keys are put together while the game runs, so a text counts as used when there are its parts:
  /// "tip.{}.text" in the code, or "ore." and ".name" there and what stands between them anywhere.
  std::vector<std::string> unused;
  /// The same in short: one line for all texts that begin with the same word.
  std::vector<std::string> unusedGroups() const;
};

TextUse findTextUse(const Plan& plan);

}  // namespace quennary
