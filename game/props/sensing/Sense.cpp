/*
 * Every frame gathers candidates from a subclass, drops sensed objects that are no longer
 * candidates, then lets the rest enter or leave by distance. Enter and Exit change the list first
 * and raise their own event after, followed by SenseUpdated and the stored count. The tag sensor
 * supplies candidates from the census, and the switch condition is evaluated again on
 * SenseUpdated.
 */
#include "game/props/sensing/Sense.h"
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/switches/SwitchCondition.h"

namespace game {

void Sense::OnEnable()
{
    // Dropped without Exited; listeners learn of it only through SenseUpdated.
    sensedSceneObjects.clear();
    OnSenseUpdated();
}

void Sense::OnDrawGuides(bool)
{
    DebugLines::Sphere(transform->Position(), radius, myGizmoColor);
    if (exitBonusRadius > 0)
        DebugLines::Sphere(
            transform->Position(), ExitRadius(), myGizmoColor.WithAlpha(myGizmoColor.a * 0.3f));
}

void Sense::OnFrame()
{
    candidates.clear();
    FindSceneObjectsToSense(candidates);
    // Listeners may change the list, and aimers sort it.
    lost.clear();
    // Something that stops being a candidate, such as a tagged object switched off, exits whatever
    // its distance.
    for (const Ref<SceneObject>& sensed : sensedSceneObjects)
        if (std::ranges::none_of(candidates, [&](const auto& candidate) { return Same(candidate, sensed); }))
            lost.push_back(sensed);
    for (const Ref<SceneObject>& other : lost)
        Exit(other);

    for (const Ref<SceneObject>& other : candidates) {
        if (!other)
            continue;
        const Rigidbody* body = other->Get<Rigidbody>();
        const float distance =
            Distance(transform->Position(), body ? body->WorldCentreOfMass() : other->transform->Position());
        // With radius 5 and bonus 2, an object enters at 5, stays as it was at 6 and leaves only
        // beyond 7, so it doesn't flicker at the edge.
        if (distance <= radius)
            Enter(other);
        else if (distance > ExitRadius())
            Exit(other);
    }
}

bool Sense::IsSensed(const Ref<SceneObject>& other) const
{
    return std::ranges::any_of(sensedSceneObjects, [&](const auto& sensed) { return Same(sensed, other); });
}

void Sense::Enter(const Ref<SceneObject>& other)
{
    // OnFrame calls this every frame for whatever is within the radius, so only newcomers may
    // pass.
    if (IsSensed(other))
        return;
    sensedSceneObjects.push_back(other);
    Entered.Raise(this, other);
    OnSenseUpdated();
}

void Sense::Exit(const Ref<SceneObject>& other)
{
    // Nothing erased means it wasn't sensed, so far-off candidates raise no events.
    if (!std::erase_if(sensedSceneObjects, [&](const auto& sensed) { return Same(sensed, other); }))
        return;
    Exited.Raise(this, other);
    OnSenseUpdated();
}

void Sense::OnSenseUpdated()
{
    SenseUpdated.Raise(this);
    IntBehaviour::Set(syncSensedCount, static_cast<int>(sensedSceneObjects.size()));
}

/// Toolbox: Senses whatever has a tag.
class SenseTag : public Sense
{
public:
    std::string tagToSense = "Enemy";

protected:
    void FindSceneObjectsToSense(Objects& found) const override
    {
        // A tag that isn't found gives a negative index, and nothing is sensed.
        if (const int tag = Tags::Find(tagToSense); tag >= 0)
            for (SceneObject* tagged : Census::WithTag(tag))
                if (tagged->ActiveInHierarchy())
                    found.push_back(tagged);
    }

private:
    DESCRIBE(SenseTag, Sense, (tagToSense))
};

/// Holds while a sensor senses something.
class SwitchConditionSense : public SwitchCondition
{
public:
    Ref<Sense> sense;
    bool negateResult = false;
    bool switchOnSenseUpdate = true;

    bool HasMetCondition() const override
    {
        // A missing sensor counts as sensing nothing, so with negateResult the condition then
        // holds.
        return (sense && !sense->SensedSceneObjects().empty()) != negateResult;
    }
    std::string ConditionDescription() const override { return Strings::Format("{0}感知到物体", sense); }

    void OnAuthored() override { sense = GetAbove<Sense>(); }
    void OnEnable() override
    {
        // Catches up with what was sensed before it listens.
        OnConditionChanged();
        if (sense)
            sense->SenseUpdated.Add(this, &SwitchConditionSense::OnSenseUpdated);
    }
    void OnDisable() override
    {
        if (sense)
            sense->SenseUpdated.Remove(this, &SwitchConditionSense::OnSenseUpdated);
    }

private:
    void OnSenseUpdated(Sense*)
    {
        if (switchOnSenseUpdate)
            OnConditionChanged();
    }

    DESCRIBE(SwitchConditionSense, SwitchCondition, (sense, negateResult, switchOnSenseUpdate))
};

}
