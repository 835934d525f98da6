/*
 * Copies the progress of the nearest suitable button to the prop in every frame, mirrored if
 * inverted. A suitable button sits on an active prop that has no controllable hashtags of its own.
 * The search is repeated after each findInterval and whenever the hashtags have changed, while
 * Sync runs in between on the button found last.
 */
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/buttons/RemoteControlHashtag.h"

namespace game {

/// Switches a prop along with the nearest button that has nothing of its own to switch.
class RemoteControlHashtagFunc : public HashtagFuncForType<RemoteControlHashtag>
{
public:
    Ref<ButtonHashtagSettings> buttonHashtagSettings;
    float findInterval = 1;

    void FindRemoteButtonHashtagFunc()
    {
        remoteButtonHashtagFunc = nullptr;
        lastFindTime = Time::Now();
        // The button found before is already forgotten here, so a prop with its own button gets no
        // remote one and Sync leaves its progress alone.
        if (!buttonHashtagSettings || buttonHashtagSettings->HasButtonIn(MyEntity()))
            return;
        const Vec3 origin = MyEntity() ? MyEntity()->GetCachedBoundsSafely().center : transform->Position();
        float nearest = Unlimited;
        for (GameEntity* other : GameEntityStorage::ActiveAll()) {
            ButtonHashtagFunc* button = buttonHashtagSettings->FindButtonHashtagFuncIn(other);
            if (!button || buttonHashtagSettings->HasControllableHashtagsIn(other))
                continue;
            // Squared distances are enough to compare, and of two equally near buttons the first
            // one listed stays.
            const float sqrDistance = (other->GetCachedBoundsSafely().center - origin).LengthSquared();
            if (sqrDistance < nearest) {
                nearest = sqrDistance;
                remoteButtonHashtagFunc = button;
            }
        }
    }

    void Sync()
    {
        if (!MyEntity() || !remoteButtonHashtagFunc)
            return;
        const float progress = remoteButtonHashtagFunc->Progress();
        // With inverted set, a switch at 0.25 gives 0.75 here.
        MyEntity()->HashtagStates().ButtonProgress(inverted ? 1 - progress : progress);
    }

    void OnFrame() override
    {
        if (Time::Now() - lastFindTime >= findInterval)
            FindRemoteButtonHashtagFunc();
        Sync();
    }

    void OnDestroy() override
    {
        // Nothing drives the progress any more, so it is set to full instead of staying wherever
        // the switch left it.
        if (MyEntity() && !MyEntity()->HashtagStates().HasButton() && !IsReplaced())
            MyEntity()->HashtagStates().ButtonProgress(1);
    }

private:
    void OnFunctionInfoChanged() override
    {
        inverted = false;
        // Inverted hashtags cancel out in pairs: two leave the prop in step with the switch, three
        // turn it round again.
        for (const RemoteControlHashtag* remote : GetApplicableHashtags())
            inverted ^= remote->inverted;
    }
    void HandleHashtagChangedCompleted(bool) override { FindRemoteButtonHashtagFunc(); }

    // Makes the search due in the very first frame.
    float lastFindTime = -Unlimited;
    Ref<ButtonHashtagFunc> remoteButtonHashtagFunc;
    bool inverted = false;

    DESCRIBE(RemoteControlHashtagFunc, HashtagFuncForType<RemoteControlHashtag>,
        (buttonHashtagSettings, findInterval), (FindRemoteButtonHashtagFunc, Sync))
};

}
