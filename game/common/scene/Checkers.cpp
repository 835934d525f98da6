// Small components that watch one thing and tell scenes of it.
#include "engine/physics/Physics.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/Vector3Axis.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/Game.h"

namespace game {

/// The degrees between an axis of one object and an axis of another.
class AngleBetweenVectors : public NumberBehaviour
{
public:
    Ref<Transform> fromAxisSource;
    Vector3Axis fromAxis{Vector3Axis::AxisTypes::Z};
    Ref<Transform> toAxisSource;
    Vector3Axis toAxis{Vector3Axis::AxisTypes::Y};

    Transform* FromAxisSource() const { return fromAxisSource; }
    void FromAxisSource(Transform* value) { fromAxisSource = value; }
    Transform* ToAxisSource() const { return toAxisSource; }
    void ToAxisSource(Transform* value) { toAxisSource = value; }

    float MaxValueAsFloat() const override { return Unlimited; }
    // Limits and value follow from the geometry, so the setters of this number do nothing.
    void MaxValueAsFloat(float) override {}
    float MinValueAsFloat() const override { return 0; }
    void MinValueAsFloat(float) override {}
    float ValueAsFloat() const override { return angle; }
    void ValueAsFloat(float) override {}

    void OnFrame() override
    {
        // While a source is missing, the last angle stays and nothing is told.
        if (!fromAxisSource || !toAxisSource)
            return;
        const float now =
            Angle(fromAxis.GetAxisVectorFrom(fromAxisSource), toAxis.GetAxisVectorFrom(toAxisSource));
        // The new angle is stored before the call, so whoever reads the value during it gets the
        // new one. The argument is the change: from 90 to 60 degrees, -30 is passed on.
        if (now != angle)
            OnValueAsFloatChanged(now - std::exchange(angle, now));
    }

private:
    // The first measured angle is told as a change from this 0.
    float angle = 0;

    DESCRIBE(AngleBetweenVectors, NumberBehaviour, (fromAxisSource, fromAxis, toAxisSource, toAxis),
        ((void(Transform*))FromAxisSource, (void(Transform*))ToAxisSource))
};

/// Moves a waypoint to where a ray or a ball from its object lands.
class CastWaypointChecker : public Component
{
public:
    enum class CastTypes
    {
        ray = 0,
        sphere = 1
    };
    Vector3Event onCastHit;
    Vec3 direction = Vec3::Down; ///< In the world.
    CastTypes currentCastType = CastTypes::ray;
    float maxDistance = 5;
    float sphereRadius = 0;
    Ref<Transform> currentWaypoint;

    // Casts once per call. On a miss the waypoint stays and onCastHit is silent.
    void TryToCast()
    {
        if (!currentWaypoint) {
            Log::Warning("no waypoint to cast,Please set the currentWaypoint fot this script", this);
            return;
        }
        // The radius counts only for the sphere; both kinds share origin, direction and range.
        const Hit hit = currentCastType == CastTypes::ray
            ? Physics::Raycast(transform->Position(), direction, maxDistance)
            : Physics::SphereCast(transform->Position(), sphereRadius, direction, maxDistance);
        if (!hit)
            return;
        // The waypoint moves first, so that listeners of onCastHit find it in place.
        currentWaypoint->Position(hit.point);
        onCastHit.Raise(hit.point);
    }

    DESCRIBE(CastWaypointChecker, Component,
        (onCastHit, direction, currentCastType, maxDistance, sphereRadius, currentWaypoint), (TryToCast))
};
DESCRIBE_ENUM(CastWaypointChecker::CastTypes, ray, sphere)

/// Tells when a target goes far away and when it comes near again.
class DistanceToTransformChecker : public Component
{
public:
    BoundEvent<> onDistanceNearStart, onDistanceFarStart;
    Ref<Transform> target;
    float checkDistance = 0;
    // While it starts as near, an object that begins near raises nothing, and one that begins far
    // raises onDistanceFarStart in its first frame.
    bool isFar = false;

    bool IsFar() const { return isFar; }
    // Raises an event only when the side changes, and stores the side first so that listeners see
    // the new one. With a target set, a value given from outside holds until the next OnFrame
    // measures again.
    void IsFar(bool value)
    {
        if (std::exchange(isFar, value) != value)
            (value ? onDistanceFarStart : onDistanceNearStart).Raise();
    }

    void OnFrame() override
    {
        // A distance equal to checkDistance is near. With checkDistance at 4, the distances 3, 4,
        // 4.5 and 3.9 raise far at 4.5 and near at 3.9.
        if (target)
            IsFar(Distance(transform->Position(), target->Position()) > checkDistance);
    }

    DESCRIBE(DistanceToTransformChecker, Component,
        (onDistanceNearStart, onDistanceFarStart, target, checkDistance, isFar), ((void(bool))IsFar))
};

/// Tells how fast the game's time runs, and on which side of a threshold.
class TimeScaleEventTrigger : public Component
{
public:
    float targetTimeScale = 0.3f; ///< Counts as below.
    BoundEvent<> onAbove, onBelow;
    FloatEvent onChange;

    // Tells the scale and the side at each enabling, so that listeners start from the present
    // state even if nothing changed.
    void OnEnable() override { Tell(true); }
    void OnFrame() override
    {
        // The side is told only when the threshold is crossed. At 0.3, going from 1 to 0.5 raises
        // onChange alone, and going on from 0.5 to 0.3 raises onBelow too.
        if (Time::Scale() != lastFrameTimeScale)
            Tell((Time::Scale() > targetTimeScale) != (lastFrameTimeScale > targetTimeScale));
    }

private:
    void Tell(bool sideToo)
    {
        // Kept in a local so that both events speak of the same scale. If a listener changes the
        // time scale, lastFrameTimeScale still holds the old one and the next OnFrame tells the
        // change.
        const float scale = lastFrameTimeScale = Time::Scale();
        onChange.Raise(scale);
        if (sideToo)
            (scale > targetTimeScale ? onAbove : onBelow).Raise();
    }

    float lastFrameTimeScale = 1;

    DESCRIBE(TimeScaleEventTrigger, Component, (targetTimeScale, onAbove, onBelow, onChange))
};

/// Met while the text that scenes gave it is one of its list.
class SwitchConditionString : public SwitchConditionValueInList<std::string>
{
public:
    bool convertNullToEmptyString = false; ///< Else the name of nothing is in no list.
    std::string targetName;                ///< For its description.
    std::optional<std::string> currentString = "";

    // Nothing and an empty text look alike here; only currentString tells them apart.
    std::string CurrentString() const { return currentString.value_or(""); }
    void CurrentString(const std::string& value) { Change(value); }
    void SetCurrentStringByObjectName(EngineObject* thing)
    {
        Change(thing ? std::optional(thing->Name()) : std::nullopt);
    }
    void SetCurrentStringByToString(EngineObject* thing)
    {
        Change(thing ? std::optional(thing->ToString()) : std::nullopt);
    }

protected:
    std::string CurrentValue() const override { return CurrentString(); }
    std::string ValueTypeName() const override { return targetName.empty() ? "String" : targetName; }
    bool HasMetConditionForValueList(const std::vector<std::string>& valueList) const override
    {
        // The test of currentString is needed because CurrentValue gives an empty text for
        // nothing, and a list may contain that.
        return currentString && SwitchConditionValueInList::HasMetConditionForValueList(valueList);
    }

private:
    void Change(std::optional<std::string> value)
    {
        // Done before the comparison, so that null after an empty text is no change.
        if (!value && convertNullToEmptyString)
            value = "";
        // Only a real change is told. Going from nothing to an empty text counts as one, though
        // CurrentString returns the same for both.
        if (std::exchange(currentString, value) != value)
            OnConditionChanged();
    }

    DESCRIBE(SwitchConditionString, SwitchConditionValueInList<std::string>,
        (convertNullToEmptyString, targetName, currentString),
        ((void(const std::string&))CurrentString, SetCurrentStringByObjectName, SetCurrentStringByToString))
};

/// Never met: the game is built without a microphone.
class SwitchConditionHasMicrophone : public SwitchCondition
{
public:
    float updateInterval = 1;

    // A constant, so there is never a change to tell through OnConditionChanged.
    bool HasMetCondition() const override { return false; }
    std::string ConditionDescription() const override
    {
        return "有可用的麦克风（需添加USE_MICROPHONE预编译符以启用麦克风功能）";
    }

    DESCRIBE(SwitchConditionHasMicrophone, SwitchCondition, (updateInterval))
};

}
