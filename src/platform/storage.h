#pragma once

#include <string>

namespace quennary {

/// Where this system keeps a program's files.
struct Places {
  std::string saved, cached, shipped;
};
Places filePlaces();

/// Called before a file under a durable folder is read, and after it was written or removed. The browser's
/// file system is only memory, so there the file is copied from the page's storage, where other tabs write
/// too, and to it; false when that is full or shut.
void fileNeeded(const std::string& path);
bool fileChanged(const std::string& path);

}  // namespace quennary
