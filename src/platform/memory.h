#pragma once

namespace quennary {

/// To be called before other threads start: they all use one heap, so that the frame can use again what a
/// worker has freed. Otherwise pictures that were decoded once would count as used for good.
void shareFreedMemory();

/// Gives memory that the program has freed back to the system. Pictures of many sizes that come and go leave
/// holes in the heap, which would otherwise count as used for good. It can take as long as a frame.
void releaseFreedMemory();

}  // namespace quennary
