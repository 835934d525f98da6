#include "engine/rendering/draw/RingBuffer.h"

namespace engine {

size_t RingBuffer::Write(const void* data, size_t size, size_t alignment)
{
    constexpr size_t smallest = 1 << 21;
    if (!id) {
        gl::GenBuffers(1, &id);
        capacity = 0;
    }
    gl::BindBuffer(kind, id);
    next = (next + alignment - 1) / alignment * alignment;
    if (next + size + tail > capacity) {
        capacity = std::max({capacity, smallest, (size + tail) * 8});
        gl::BufferData(kind, static_cast<GLsizeiptr>(capacity), nullptr, GL_STREAM_DRAW);
        next = 0;
    }
    void* place = gl::MapBufferRange(kind, static_cast<GLintptr>(next), static_cast<GLsizeiptr>(size),
        GL_MAP_WRITE_BIT | GL_MAP_UNSYNCHRONIZED_BIT | GL_MAP_INVALIDATE_RANGE_BIT);
    if (place) {
        std::memcpy(place, data, size);
        gl::UnmapBuffer(kind);
    }
    return std::exchange(next, next + size);
}

}
