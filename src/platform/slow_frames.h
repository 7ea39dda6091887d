#pragma once

namespace quennary {

/// While it lives, only every second frame is computed and shown. That spares the batteries of phones where
/// somebody reads and little moves.
class SlowFrames {
 public:
  SlowFrames();
  ~SlowFrames();
  SlowFrames(const SlowFrames&) = delete;
  SlowFrames& operator=(const SlowFrames&) = delete;
};

}  // namespace quennary
