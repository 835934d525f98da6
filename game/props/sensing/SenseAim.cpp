/*
 * Keeps one target out of a sensor's list and tells listeners its transform whenever it changes.
 * Aim runs on enabling and at each SenseUpdated, asks the subclass's GetAimTarget for a choice and
 * passes it to the AimTarget setter. Subclasses receive the sensor's own list, not a copy.
 */
#include "game/props/sensing/SenseAim.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/Lists.h"

namespace game {

void SenseAim::AimTarget(SceneObject* value)
{
    // Aim often picks the same target again; listeners should hear only of real changes.
    if (Same(aimTarget, Ref<SceneObject>(value)))
        return;
    aimTarget = value;
    onTargetTransformChange.Raise(value ? value->transform : nullptr);
}

void SenseAim::Aim()
{
    if (sense)
        AimTarget(GetAimTarget(sense->SensedSceneObjects()));
}

void SenseAim::OnEnable()
{
    if (sense)
        sense->SenseUpdated.Add(this, &SenseAim::OnSenseUpdated);
    // The sensor may already hold objects whose SenseUpdated was missed.
    Aim();
}

void SenseAim::OnFrame()
{
    if (logInfo && aimTarget)
        DebugLines::Line(transform->Position(), aimTarget->transform->Position(), Color::Red);
}

void SenseAim::OnDisable()
{
    if (sense)
        sense->SenseUpdated.Remove(this, &SenseAim::OnSenseUpdated);
    AimTarget(nullptr);
}

/// Toolbox: Chooses by chance, and keeps to its choice for as long as that is sensed.
class SenseAimLockUntilExit : public SenseAim
{
protected:
    SceneObject* GetAimTarget(Sense::Objects& sensed) override
    {
        const bool keeps =
            AimTarget() && std::find(sensed.begin(), sensed.end(), AimTarget()) != sensed.end();
        return keeps ? AimTarget() : GetRandomElement(sensed).Get();
    }

private:
    DESCRIBE(SenseAimLockUntilExit, SenseAim, ())
};

/// Chooses the nearest, but changes its mind only for one that is clearly nearer.
class SenseAimNearest : public SenseAim
{
public:
    float updateInterval = 0.2f;
    float changeTargetDeltaDistanceThreshold = 0.2f;

    void OnEnable() override
    {
        SenseAim::OnEnable();
        // SenseUpdated isn't raised when sensed things merely move, so distances must be compared
        // again in between.
        CallEvery("Aim", updateInterval);
    }
    void OnDisable() override
    {
        CancelCalls("Aim");
        SenseAim::OnDisable();
    }

protected:
    SceneObject* GetAimTarget(Sense::Objects& sensed) override
    {
        if (sensed.empty())
            return nullptr;
        const auto distance = [this](const SceneObject* other) {
            return other ? Distance(other->transform->Position(), sense->transform->Position()) : Unlimited;
        };
        // Reorders the sensor's own list, nearest first, with empty entries last.
        std::ranges::sort(sensed, {}, distance);
        SceneObject* current = AimTarget();
        // With the current target at 3 and a threshold of 0.2, one at 2.9 doesn't replace it, but
        // one at 2.7 does.
        const bool keeps = current && std::find(sensed.begin(), sensed.end(), current) != sensed.end() &&
            distance(sensed[0]) > distance(current) - changeTargetDeltaDistanceThreshold;
        return keeps ? current : sensed[0].Get();
    }

private:
    DESCRIBE(SenseAimNearest, SenseAim, (updateInterval, changeTargetDeltaDistanceThreshold))
};

}
