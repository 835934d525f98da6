/*
 * Matches the effects around a prop with its effect hashtags in both directions. When the hashtags
 * change, OnFunctionInfoChanged spawns what is lacking and ends what is left over; when an effect
 * is gone, the loop takes its hashtag off. Both work on fxInfos, where an entry without an effect
 * stands for one that has ended.
 */
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/looks/FxHashtag.h"
#include "game/props/EmFx.h"

namespace game {

/// Keeps an effect around a prop for each effect hashtag, and takes the hashtag off when its effect has
/// ended.
class FxHashtagFunc : public HashtagFuncForType<FxHashtag>
{
public:
    float fxValidCheckInterval = 1;

    void OnEnable() override
    {
        HashtagFunction::OnEnable();
        RestartRoutine("LoopFxValidCheck", LoopFxValidCheck());
    }

private:
    struct FxInfo
    {
        Ref<FxHashtag> fxHashtag;
        Ref<EmFx> fx;

        void DestroyFx() const
        {
            if (fx && fx->object->ActiveInHierarchy())
                fx->StopAndDestroy();
            else if (fx)
                Destroy(fx->object);
        }
    };

    void OnFunctionInfoChanged() override
    {
        std::vector<FxInfo> unclaimed = std::exchange(fxInfos, {});
        // Where there are too many, those that have ended are the ones to go.
        std::ranges::stable_partition(unclaimed, [](const FxInfo& info) { return bool(info.fx); });
        // An entry can be claimed just once, so the same hashtag listed twice needs two entries.
        // An ended one may be claimed too: it isn't spawned again but waits for the loop to remove
        // its hashtag.
        for (FxHashtag* hashtag : GetApplicableHashtags()) {
            const auto claimed = std::ranges::find_if(
                unclaimed, [&](const FxInfo& info) { return info.fxHashtag == hashtag; });
            if (claimed == unclaimed.end()) {
                Spawn(*hashtag);
                continue;
            }
            fxInfos.push_back(*claimed);
            unclaimed.erase(claimed);
        }
        for (const FxInfo& info : unclaimed)
            info.DestroyFx();
    }

    void Spawn(FxHashtag& hashtag)
    {
        EmFx* fx = hashtag.fxDesign.Spawn();
        // No entry is made for a failed spawn, so the next change of hashtags tries again.
        if (!fx)
            return;
        fx->object->SetParent(object);
        fx->SetEntityBoundsSource(MyEntity());
        fxInfos.push_back({&hashtag, fx});
    }

    Routine LoopFxValidCheck()
    {
        while (true) {
            co_await Seconds(fxValidCheckInterval);
            HashtagList ended;
            for (const FxInfo& info : fxInfos)
                if (!info.fx)
                    ended.push_back(info.fxHashtag);
            // Without a prop the ended entries stay in the list for the next round.
            if (ended.empty() || !MyEntity())
                continue;
            // The entries go before the hashtags, so that an update caused by the removal finds
            // just the effects that still run.
            std::erase_if(fxInfos, [](const FxInfo& info) { return !info.fx; });
            MyEntity()->DynamicHashtagsSaveData().RemoveRange(ended);
            MyEntity()->HashtagContainer()->RemoveHashtags(ended);
        }
    }

    std::vector<FxInfo> fxInfos;

    DESCRIBE(FxHashtagFunc, HashtagFuncForType<FxHashtag>, (fxValidCheckInterval))
};

}
