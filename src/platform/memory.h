#pragma once

namespace quennary {

/// Gives memory that the program has freed back to the system. Pictures of many sizes that come and go leave
/// holes in the heap, which would otherwise count as used for good. It can take as long as a frame.
void releaseFreedMemory();

}  // namespace quennary
