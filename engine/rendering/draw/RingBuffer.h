#pragma once
#include "engine/rendering/draw/Gl.h"
#include <cstddef>

namespace engine {

/// Memory of the graphics card for what is written anew in each picture. Its halves are used in turn, so that
/// nobody waits, and nothing is allocated unless the card lies behind by a whole half.
class RingBuffer
{
public:
    /// A tail of that size always follows what was written.
    RingBuffer(GLenum kind, size_t tail = 0) : kind(kind), tail(tail) {}
    /// Gives where the data lies, at a multiple of the alignment.
    size_t Write(const void* data, size_t size, size_t alignment);
    GLuint Id() const { return id; }
    void Release();

private:
    void TurnOver(size_t size);

    GLenum kind;
    size_t tail;
    GLuint id = 0;
    size_t half = 0, end = 0, next = 0; ///< The end is that of the half which is being written.
    GLsync drawn = nullptr;             ///< Once the other half is.
};

}
