#pragma once

#include <memory>
#include <optional>

#include "platform/workers.h"

namespace quennary {

/// Gives nothing when it fails: a broken file may ask for more memory than there is.
Workers::Bytes converted(Workers::Convert convert, std::string_view argument);

/// Work that a worker of the browser does. Each of these has a copy of the program, but none of its memory.
class RemoteWork {
 public:
  /// None where there are no such workers.
  static std::shared_ptr<RemoteWork> start(Workers::Convert work, const std::string& argument);
  virtual ~RemoteWork() = default;  ///< stops it

  virtual bool ended() const = 0;
  /// Its result, once it has ended. None when the worker was lost.
  virtual std::optional<Workers::Bytes> take() = 0;
};

}  // namespace quennary
