/*
 * Streams vertices through one buffer of three parts, used in turn. begin() maps the next part for
 * writing; finish() unmaps it and returns its byte offset, which is 0, 100 or 200 for parts of 100
 * bytes.
 */
#include "platform/vertex_buffer.h"

#include <GLES3/gl3.h>

namespace quennary {

VertexBuffer::VertexBuffer(size_t bytesPerPart) : size_(bytesPerPart) {
  glGenBuffers(1, &handle_);
  glBindBuffer(GL_ARRAY_BUFFER, handle_);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size_ * 3), nullptr, GL_STREAM_DRAW);
}

VertexBuffer::~VertexBuffer() { glDeleteBuffers(1, &handle_); }

void* VertexBuffer::begin() {
  part_ = (part_ + 1) % 3;
  glBindBuffer(GL_ARRAY_BUFFER, handle_);
  // Unsynchronized mapping does not wait for the GPU, so a part must be out of use by its next
  // turn, three calls later.
  return glMapBufferRange(GL_ARRAY_BUFFER, GLintptr(part_ * size_), GLsizeiptr(size_),
                          GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_RANGE_BIT | GL_MAP_UNSYNCHRONIZED_BIT);
}

size_t VertexBuffer::finish(size_t) {
  glBindBuffer(GL_ARRAY_BUFFER, handle_);
  glUnmapBuffer(GL_ARRAY_BUFFER);
  return part_ * size_;
}

}  // namespace quennary
