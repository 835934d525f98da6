/*
 * Pairs two mergers on contact and has one of them make the product. The first to find a match
 * leads: it marks the other as caught, waits, and then spawns once for both. The two flags keep
 * either from being paired again.
 */
#include "engine/physics/Collider.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "game/Game.h"

namespace game {

/// Makes something new with the first free merger of the wanted kind that it touches. The scene clears both
/// away.
class StuffMerger : public Component
{
public:
    std::string myTypeCode, myTargetTypeCode;
    float mergeProcessNeedTime = 0.6f;
    BoundEvent<> OnBecomeMergeLeader, OnBeCatched, OnMergeProcessDone;
    Ref<TemplateSpawner> mergedStuffBuilder;
    Vec3 scaleForProduct{1.5f, 1.5f, 1.5f};
    Vec3 rotationForProduct{1, 1, 1}; ///< The way that it faces: between those of both.

    bool IsLeader() const { return isLeader; }
    void IsLeader(bool value) { isLeader = value; }
    bool IsInMerging() const { return isLeader || isCatched; }
    void BeCatched()
    {
        isCatched = true;
        OnBeCatched.Raise();
    }

    void OnEnable() override
    {
        // Switching off in mid-merge leaves the debt standing, so the wait starts anew from its
        // beginning.
        if (owesProduct)
            RestartRoutine("Merge", Merge());
    }
    void OnTriggerEnter(Collider* collider) override
    {
        if (IsInMerging())
            return;
        StuffMerger* other = collider->GetBelow<StuffMerger>();
        // Only this one's wish is compared with the other's kind; the other need not want this
        // one.
        if (!other || other == this || other->IsInMerging() || myTargetTypeCode != other->myTypeCode)
            return;
        // Once caught, the other returns early when its own callback comes for the same touch, so
        // there is one leader.
        other->BeCatched();
        isLeader = owesProduct = true;
        // Facing (1, 0, 0) and (0, 0, 1) gives (1, 0, 1), halfway between.
        rotationForProduct = transform->Forward() + other->transform->Forward();
        OnBecomeMergeLeader.Raise();
        RestartRoutine("Merge", Merge());
    }

private:
    Routine Merge()
    {
        co_await Seconds(mergeProcessNeedTime);
        owesProduct = false;
        if (const SceneObject* product = mergedStuffBuilder ? mergedStuffBuilder->Spawn() : nullptr) {
            product->transform->LocalScale(scaleForProduct);
            // Two that face opposite ways add up to zero, which is no direction, so the product
            // keeps the rotation it was spawned with.
            if (rotationForProduct != Vec3::Zero)
                product->transform->Forward(rotationForProduct);
        }
        OnMergeProcessDone.Raise();
    }

    bool isLeader = false, isCatched = false;
    bool owesProduct = false; ///< Also across a time in which the room is off.

    DESCRIBE(StuffMerger, Component,
        (myTypeCode, myTargetTypeCode, mergeProcessNeedTime, OnBecomeMergeLeader, OnBeCatched,
            OnMergeProcessDone, mergedStuffBuilder, scaleForProduct, rotationForProduct),
        ((void(bool))IsLeader, IsInMerging, BeCatched))
};

}
