#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace quennary {

/// One OpenGL buffer in three parts that are written by turns, so that the program never waits for the
/// graphics system to finish with the last frame. On the desktop the parts are mapped and written in place;
/// WebGL has no mapping, there a copy is handed over.
class VertexBuffer {
 public:
  explicit VertexBuffer(size_t bytesPerPart);
  ~VertexBuffer();
  VertexBuffer(const VertexBuffer&) = delete;
  VertexBuffer& operator=(const VertexBuffer&) = delete;

  void* begin();                ///< the next part, to be written once from front to back
  size_t finish(size_t bytes);  ///< it can be drawn now; returns where the part begins in the buffer
  size_t partSize() const { return size_; }
  uint32_t handle() const { return handle_; }

 private:
  size_t size_;
  size_t part_ = 0;
  uint32_t handle_ = 0;
  std::vector<std::byte> copy_;
};

}  // namespace quennary
