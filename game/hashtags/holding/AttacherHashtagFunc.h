#pragma once
#include "game/hashtags/HashtagFunction.h"

namespace game {

class RigidbodyAttacher;

/// Glues a prop to its nearest neighbours, to one for each hashtag.
class AttacherHashtagFunc : public HashtagFuncForSingle
{
public:
    using Attachers = std::vector<std::pair<Ref<GameEntity>, Ref<RigidbodyAttacher>>>;

    Event<AttacherHashtagFunc*> AttachersChanged;
    float anchorDistanceToAttachPos = 0;
    float maxDistanceToAttach = 2;
    HashtagList notAttachableHashtags; ///< Neighbours with one of these are left alone.
    HashtagList unfunctionalHashtags;  ///< With one of these the prop itself doesn't stick.
    float attachCountCheckInterval = 0.5f;

    /// The neighbours, each with what holds it.
    const Attachers& AttacherByEntityDict() const { return attacherByEntityDict; }
    bool HasAttached(const GameEntity* gameEntity) const;
    void AttachToNearest();
    /// Glues anew where a joint is missing or no longer allowed.
    void CheckAttachCount();
    /// Until the next check.
    void DetachAll();

    void OnPhysicsStep() override;
    void OnDisable() override;

private:
    struct NearbyEntityInfo;

    void OnFunctionInfoChanged() override { AttachToNearest(); }
    void OnEnableCompleted(bool infoHasChanged) override;
    bool IsUnfunctional() const;
    bool IsAttachable(GameEntity& gameEntity) const;
    void KeepAttachers(int wanted);
    void FindNearbyEntities(std::vector<NearbyEntityInfo>& nearby) const;
    void Attach(RigidbodyAttacher& attacher, const NearbyEntityInfo& target);

    std::vector<Ref<RigidbodyAttacher>> attachers;
    Attachers attacherByEntityDict;

    DESCRIBE(AttacherHashtagFunc, HashtagFuncForSingle,
        (anchorDistanceToAttachPos, maxDistanceToAttach, notAttachableHashtags, unfunctionalHashtags,
            attachCountCheckInterval),
        (AttachToNearest, CheckAttachCount, DetachAll))
};

}
