/*
 * Counts how often the ring buffer asks for new memory, by putting its own functions in place of
 * two GL entry points. Data written is read back from the place returned, so reuse can't pass by
 * spoiling it.
 */
#include "engine/rendering/draw/RingBuffer.h"
#include "tests/engine/rendering/PictureGame.h"

namespace engine {
namespace {

decltype(gl::BufferData) allocate = nullptr;
int allocations = 0;
// While true, waiting on a fence times out, as if the card were still drawing from the old memory.
bool isCardBehind = false;

// Memory that is new costs milliseconds in the frame that touches it first.
TEST(RingBuffer, TakesNewMemoryOnlyForMoreOrWhileTheOldIsBeingDrawn)
{
    const PictureGame game;
    allocate = std::exchange(gl::BufferData, [](GLenum kind, GLsizeiptr size, const void* data, GLenum use) {
        ++allocations;
        allocate(kind, size, data, use);
    });
    const auto wait = std::exchange(gl::ClientWaitSync, [](GLsync, GLbitfield, GLuint64) -> GLenum {
        return isCardBehind ? GL_TIMEOUT_EXPIRED : GL_ALREADY_SIGNALED;
    });
    constexpr size_t tail = 1000;
    RingBuffer buffer(GL_ARRAY_BUFFER, tail);
    auto allocationsOf = [&](int writes, size_t size) {
        allocations = 0;
        for (int i = 0; i < writes; ++i) {
            const std::string data(size, char(i));
            const size_t place = buffer.Write(data.data(), size, 256);
            EXPECT_EQ(place % 256, 0u);
            // Mapping the tail as well fails unless the buffer keeps that much room behind the
            // data.
            const void* written = gl::MapBufferRange(
                GL_ARRAY_BUFFER, GLintptr(place), GLsizeiptr(size + tail), GL_MAP_READ_BIT);
            EXPECT_TRUE(written && std::memcmp(written, data.data(), size) == 0) << i;
            gl::UnmapBuffer(GL_ARRAY_BUFFER);
        }
        return allocations;
    };
    // These writes make 30 MB in all, so one allocation means that places are used again.
    EXPECT_EQ(allocationsOf(300, 100'000), 1);
    EXPECT_EQ(allocationsOf(30, 3'000'000), 1);
    EXPECT_EQ(allocationsOf(300, 100'000), 0);
    isCardBehind = true;
    EXPECT_GT(allocationsOf(30, 3'000'000), 1);
    gl::BufferData = allocate;
    gl::ClientWaitSync = wait;
}

}
}
