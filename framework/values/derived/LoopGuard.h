#pragma once
#include "framework/Framework.h"

namespace framework {

/// Cuts short the recursion of something that is, directly or through others, its own source or a part of
/// itself. A listener that writes a source back recurses too, so some depth is allowed.
class LoopGuard
{
public:
    /// What `work` gives, or nothing much if it was cut short.
    template<class Work>
    auto Run(const EngineObject& owner, const Work& work) const
    {
        isCut = depth > 0 && (isCut || depth >= deepest);
        if (isCut) {
            if (!std::exchange(hasTold, true))
                Log::Error(&owner, "This depends on itself.");
            return decltype(work())();
        }
        const Level level(depth);
        return work();
    }

private:
    struct Level
    {
        explicit Level(int& depth) : depth(++depth) {}
        ~Level() { --depth; }
        int& depth;
    };
    static constexpr int deepest = 16;

    mutable int depth = 0;
    mutable bool isCut = false; ///< Until the outermost call is over, or branches would multiply.
    mutable bool hasTold = false;
};

}
