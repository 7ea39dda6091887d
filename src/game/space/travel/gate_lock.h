#pragma once

#include <memory>
#include <string_view>

#include "display/display_object.h"

namespace quennary {

class TextField;

/// The signs on a gate that an alliance has locked: a box that says whether the lock holds, and while it is
/// being broken or stands open, the decoder with its countdown. It reads all of that from the current sector.
class GateLock {
 public:
  explicit GateLock(Container& layer) : layer_(layer) {}
  void update();

 private:
  /// A picture with one or two lines on it.
  struct Sign {
    std::shared_ptr<Container> root;
    std::shared_ptr<TextField> label, counter;
    std::string_view art;
    Scope loading;
  };
  void showSign(Sign& sign, std::string_view art, float y, bool counts);

  Container& layer_;
  Sign box_, decoder_;
};

}  // namespace quennary
