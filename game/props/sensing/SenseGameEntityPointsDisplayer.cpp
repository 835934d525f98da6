/*
 * Keeps spawned markers on what a sensor reports, with marker i at nearby info i. After each frame
 * the list is shrunk or grown to the number wanted and the markers are moved, so they are reused
 * between frames. The single own point follows the nearest info and is hidden when there is none.
 * Disabling destroys the spawned markers but only hides the own one, which was given from outside.
 */
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/TransitionManager.h"
#include "game/props/sensing/SenseGameEntity.h"

namespace game {

/// Marks the nearest point of each prop that a sensor senses, and one point on the sensor's side.
class SenseGameEntityPointsDisplayer : public Component
{
public:
    Ref<SenseGameEntity> senseGameEntity;
    Ref<TemplateSpawner> targetPointSpawner;
    Ref<Transform> selfWaypoint; ///< In place of the sensor's nearest point.
    int maxTargetPointsCount = 999;
    Ref<SceneObject> myPoint;
    bool pointTransitionIsStateIn = false;

    bool PointTransitionIsStateIn() const { return pointTransitionIsStateIn; }
    // Takes effect the next time a marker is shown, as Show hands the value on.
    void PointTransitionIsStateIn(bool value) { pointTransitionIsStateIn = value; }

    void OnAfterFrame() override
    {
        if (targetPointSpawner)
            MarkTargets();
        if (!myPoint)
            return;
        if (const SenseGameEntity::DistanceInfo* nearest =
                senseGameEntity ? senseGameEntity->NearestDistanceInfo() : nullptr)
            Show(*myPoint, selfWaypoint ? selfWaypoint->Position() : nearest->closestPointOnSelf);
        else
            myPoint->Active(false);
    }
    void OnDisable() override
    {
        KeepAtMost(0);
        if (myPoint)
            myPoint->Active(false);
    }

private:
    void KeepAtMost(size_t count)
    {
        // From the back, so that the remaining markers keep their infos.
        for (; targetPoints.size() > count; targetPoints.pop_back())
            Destroy(targetPoints.back());
    }
    void MarkTargets()
    {
        const size_t sensed = senseGameEntity && senseGameEntity->NearestDistanceInfo()
            ? senseGameEntity->NearbyDistanceInfos().size()
            : 0;
        // With 5 sensed and a limit of 3 there are 3 markers; a negative limit counts as 0 instead
        // of wrapping to a huge size.
        const size_t count = std::min<size_t>(sensed, std::max(maxTargetPointsCount, 0));
        KeepAtMost(count);
        while (targetPoints.size() < count)
            targetPoints.push_back(targetPointSpawner->Spawn());
        // An empty ref is passed over, and the others keep their index.
        for (size_t i = 0; i < count && i < senseGameEntity->NearbyDistanceInfos().size(); ++i)
            if (targetPoints[i])
                Show(*targetPoints[i], senseGameEntity->NearbyDistanceInfos()[i].closestPointOnTarget);
    }
    void Show(SceneObject& marker, Vec3 position) const
    {
        marker.Active(true);
        marker.transform->Position(position);
        if (TransitionManager* transition = marker.Get<TransitionManager>())
            transition->IsStateIn(pointTransitionIsStateIn);
    }

    std::vector<Ref<SceneObject>> targetPoints;

    DESCRIBE(SenseGameEntityPointsDisplayer, Component,
        (senseGameEntity, targetPointSpawner, selfWaypoint, maxTargetPointsCount, myPoint,
            pointTransitionIsStateIn),
        ((void(bool))PointTransitionIsStateIn))
};

}
