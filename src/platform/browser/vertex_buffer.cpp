#include "platform/vertex_buffer.h"

#include <GLES3/gl3.h>

namespace quennary {

VertexBuffer::VertexBuffer(size_t bytesPerPart) : size_(bytesPerPart), copy_(bytesPerPart) {
  glGenBuffers(1, &handle_);
  glBindBuffer(GL_ARRAY_BUFFER, handle_);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size_ * 3), nullptr, GL_STREAM_DRAW);
}

VertexBuffer::~VertexBuffer() { glDeleteBuffers(1, &handle_); }

void* VertexBuffer::begin() {
  part_ = (part_ + 1) % 3;
  return copy_.data();
}

size_t VertexBuffer::finish(size_t bytes) {
  glBindBuffer(GL_ARRAY_BUFFER, handle_);
  glBufferSubData(GL_ARRAY_BUFFER, GLintptr(part_ * size_), GLsizeiptr(bytes), copy_.data());
  return part_ * size_;
}

}  // namespace quennary
