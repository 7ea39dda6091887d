#pragma once

#include <filesystem>
#include <string>

#include "content/tool/job.h"

namespace quennary {

struct BuildOptions {
  std::filesystem::path store;  ///< where the finished content goes
  std::filesystem::path cache;  ///< results of earlier runs, shared by all checkouts
  std::string only;             ///< make only jobs whose name contains this
  bool again = false;           ///< also what the cache has
  int megabytes = 5000;         ///< what all running jobs together may need
};

struct BuildResult {
  int made = 0, reused = 0, failed = 0;
};

/// Brings the content store up to date with the plan. Results come from the cache where nothing changed that
/// decides them; a failed job is reported and leaves its earlier files in place. Files of the store that no
/// job makes any more are removed.
BuildResult build(const Plan& plan, const BuildOptions& options);

}  // namespace quennary
