#pragma once

#include <string>

namespace quennary {

/// Where this system keeps a program's files.
struct Places {
  std::string saved, cached, shipped;
};
Places filePlaces();

/// Called after a file under a durable folder was written or removed. The browser's file system is only
/// memory, so there it is copied to the page's storage; false when that is full or shut.
bool fileChanged(const std::string& path);

}  // namespace quennary
