/*
 * Hands out consecutive pieces of a GPU buffer, which Write fills without synchronising with the
 * card. This relies on TurnOver, which enters the other half only once its fence no longer holds
 * it back, and otherwise takes fresh storage.
 */
#include "engine/rendering/draw/RingBuffer.h"
#include <bit>

namespace engine {

size_t RingBuffer::Write(const void* data, size_t size, size_t alignment)
{
    if (!id) {
        gl::GenBuffers(1, &id);
        half = end = next = 0;
    }
    gl::BindBuffer(kind, id);
    next = (next + alignment - 1) / alignment * alignment;
    if (next + size + tail > end)
        TurnOver(size + tail);
    void* place = gl::MapBufferRange(kind, static_cast<GLintptr>(next), static_cast<GLsizeiptr>(size),
        GL_MAP_WRITE_BIT | GL_MAP_UNSYNCHRONIZED_BIT | GL_MAP_INVALIDATE_RANGE_BIT);
    if (place) {
        std::memcpy(place, data, size);
        gl::UnmapBuffer(kind);
    }
    return std::exchange(next, next + size);
}

void RingBuffer::TurnOver(size_t size)
{
    constexpr size_t smallest = 1 << 20;
    // The fence was set when that half was last left, so it covers the commands issued until then;
    // a timeout of 0 asks without waiting.
    const bool isFree = size <= half && (!drawn || gl::ClientWaitSync(drawn, 0, 0) != GL_TIMEOUT_EXPIRED);
    if (drawn)
        gl::DeleteSync(std::exchange(drawn, nullptr));
    if (isFree) {
        drawn = gl::FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        next = end == half ? half : 0;
    } else {
        // 300000 bytes ask for 1200000, so a half becomes 2097152. Draws still pending keep the
        // old storage.
        half = std::max({half, smallest, std::bit_ceil(size * 4)});
        gl::BufferData(kind, static_cast<GLsizeiptr>(half * 2), nullptr, GL_STREAM_DRAW);
        next = 0;
    }
    end = next + half;
}

void RingBuffer::Release()
{
    id = 0;
    drawn = nullptr;
}

}
