#pragma once
#include "engine/types/EngineObject.h"

namespace engine {

/// Ends a ring of things that set each other off, before it has used up the whole stack. Whatever sets others
/// off, by a wire that content lays, opens one around that.
class RingGuard
{
public:
    explicit RingGuard(const EngineObject* owner)
    {
        if (++depth > deepest && !std::exchange(isCut, true))
            Tell(owner);
    }
    RingGuard(const RingGuard&) = delete;
    ~RingGuard()
    {
        if (--depth == 0)
            isCut = false;
    }
    /// Also those that branch off do nothing more, until the outermost is over.
    bool IsCut() const { return isCut; }
    static void Tell(const EngineObject* owner);

private:
    static constexpr int deepest = 100;
    static inline int depth = 0;
    static inline bool isCut = false;
};

}
