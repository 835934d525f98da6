#pragma once
#include "engine/rendering/draw/Gl.h"
#include <cstddef>

namespace engine {

/// Memory of the graphics card for what is written anew in each picture. It is used round and round, so that
/// nobody waits and nothing is allocated.
class RingBuffer
{
public:
    /// A tail of that size always follows what was written.
    RingBuffer(GLenum kind, size_t tail = 0) : kind(kind), tail(tail) {}
    /// Gives where the data lies, at a multiple of the alignment.
    size_t Write(const void* data, size_t size, size_t alignment);
    GLuint Id() const { return id; }
    void Release() { id = 0; }

private:
    GLenum kind;
    size_t tail;
    GLuint id = 0;
    size_t capacity = 0, next = 0;
};

}
