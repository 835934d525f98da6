// Lets scenes set and read single values of rectangles.
#include "engine/core/RectTransform.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/TransformOf.h"

namespace framework {

// The setters come in pairs from a macro and reach their rectangle through ActorFor. With no
// rectangle they log a warning and change nothing.
class RectTransformAgent : public AgentBehaviour<RectTransform>
{
public:
// A property is written as a whole pair, so each setter reads the other axis back and passes it
// along unchanged. For Pivot this makes SetPivotX and SetPivotY, and SetPivotX(0.5) turns a pivot
// of (0, 1) into (0.5, 1). Name also forms the text of the warning.
#define RECTANGLE_SETTERS(Name, Property)                                                                    \
    void Set##Name##X(float value)                                                                           \
    {                                                                                                        \
        if (RectTransform* rect = ActorFor("Set" #Name "X"))                                                 \
            rect->Property({value, rect->Property().y});                                                     \
    }                                                                                                        \
    void Set##Name##Y(float value)                                                                           \
    {                                                                                                        \
        if (RectTransform* rect = ActorFor("Set" #Name "Y"))                                                 \
            rect->Property({rect->Property().x, value});                                                     \
    }
    // A pair added here must also be entered in the DESCRIBE list below by its full method names.
    RECTANGLE_SETTERS(AnchoredPosition, AnchoredPosition)
    RECTANGLE_SETTERS(AnchorMin, AnchorMin)
    RECTANGLE_SETTERS(AnchorMax, AnchorMax)
    RECTANGLE_SETTERS(Pivot, Pivot)
    RECTANGLE_SETTERS(SizeDelta, SizeDelta)
#undef RECTANGLE_SETTERS
    void SetAnchorsMinMaxX(float value)
    {
        // Puts both anchors on one vertical line. Each call looks for the rectangle itself, so
        // without one there are two warnings.
        SetAnchorMinX(value);
        SetAnchorMaxX(value);
    }
    void SetAnchorsMinMaxY(float value)
    {
        SetAnchorMinY(value);
        SetAnchorMaxY(value);
    }

protected:
    Held<RectTransform> DefaultActor() const override { return transform->As<RectTransform>(); }

private:
    // Returns null after the warning, which the setters take as the sign to stop. The operation
    // tells which of them was called.
    RectTransform* ActorFor(std::string_view operation) const
    {
        const Ref<RectTransform> rect = Actor();
        if (!rect)
            Log::Warning(this, "Actor is null, cannot {0}.", operation);
        return rect;
    }

    DESCRIBE(RectTransformAgent, AgentBehaviour<RectTransform>, (),
        (SetAnchoredPositionX, SetAnchoredPositionY, SetAnchorMinX, SetAnchorMinY, SetAnchorMaxX,
            SetAnchorMaxY, SetPivotX, SetPivotY, SetSizeDeltaX, SetSizeDeltaY, SetAnchorsMinMaxX,
            SetAnchorsMinMaxY))
};

/// Toolbox: One value of a rectangle; its own, if none is given.
class RectTransformNumberSync : public AgentNumberSyncBase<RectTransform>
{
public:
    // The order counts: MinValueAsFloat compares with AreaOfSizeDelta, so a new value that may be
    // negative needs a number below 12.
    enum class ValueTypes
    {
        AnchoredPositionX = 0,
        AnchoredPositionY = 1,
        SizeDeltaX = 10,
        SizeDeltaY = 11,
        AreaOfSizeDelta = 12,
        UnitSizeDelta = 13, ///< The side of a square of that area.
        RectWidth = 20,
        RectHeight = 21
    };
    ValueTypes valueType = ValueTypes::AnchoredPositionX;

    /// A rectangle, its object or a component beside it; anything else is none.
    void SetActor(EngineObject* thing)
    {
        Transform* found = TransformOf(thing);
        Actor(found ? found->As<RectTransform>() : nullptr);
    }

    using NumberBehaviour::MaxValueAsFloat, NumberBehaviour::MinValueAsFloat;
    float MaxValueAsFloat() const override { return Unlimited; }
    float MinValueAsFloat() const override
    {
        // Positions and size deltas may be negative, so they have no lower limit. The kinds from
        // AreaOfSizeDelta on start at 0.
        return valueType < ValueTypes::AreaOfSizeDelta ? -Unlimited : 0;
    }

protected:
    Held<RectTransform> DefaultActor() const override { return transform->As<RectTransform>(); }
    float SyncValue() const override
    {
        const Ref<RectTransform> rect = Actor();
        // Reads as 0 while there is no rectangle.
        return rect ? ValueOf(*rect) : 0;
    }

private:
    float ValueOf(const RectTransform& rect) const
    {
        const Vec2 place = rect.AnchoredPosition(), delta = rect.SizeDelta();
        switch (valueType) {
        case ValueTypes::AnchoredPositionX:
            return place.x;
        case ValueTypes::AnchoredPositionY:
            return place.y;
        case ValueTypes::SizeDeltaX:
            return delta.x;
        case ValueTypes::SizeDeltaY:
            return delta.y;
        case ValueTypes::AreaOfSizeDelta:
            return delta.x * delta.y;
        case ValueTypes::UnitSizeDelta:
            // Deltas of 40 and 90 give an area of 3600 and so a side of 60. Deltas of -20 and 50
            // give -1000, which is raised to 0 because a negative number has no real root.
            return std::sqrt(std::max(delta.x * delta.y, 0.0f));
        case ValueTypes::RectWidth:
            // Comes from the size of the rectangle itself. The size delta differs from it when the
            // anchors lie apart, as it then counts from the distance between them.
            return rect.Size().x;
        case ValueTypes::RectHeight:
            return rect.Size().y;
        }
        // Reached if valueType holds a number that is none of the listed values.
        return 0;
    }

    DESCRIBE(RectTransformNumberSync, AgentNumberSyncBase<RectTransform>, (valueType), (SetActor))
};
// A new value type must be named here as well as in the enum.
DESCRIBE_ENUM(RectTransformNumberSync::ValueTypes, AnchoredPositionX, AnchoredPositionY, SizeDeltaX,
    SizeDeltaY, AreaOfSizeDelta, UnitSizeDelta, RectWidth, RectHeight)

}
