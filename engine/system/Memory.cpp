#include "engine/system/Memory.h"
#include <cstdlib>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

namespace engine {

void Memory::TakeInLargePages()
{
    // Set aside in one piece, of which costs nothing what isn't used. More of it would save little and fill
    // up with gaps.
    constexpr size_t page = size_t(2) << 20, most = size_t(128) << 20;
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    mallopt(M_TOP_PAD, int(most));
    void* volatile first = std::malloc(page); // Else the compiler leaves both out.
    std::free(first);
    const auto end = reinterpret_cast<size_t>(sbrk(0)) / page * page;
    madvise(reinterpret_cast<void*>(end - most), most, MADV_HUGEPAGE);
    mallopt(M_TOP_PAD, 64 << 20); // What comes later grows in smaller steps.
}

}
