/*
 * Two components move a ScrollView's content through its anchored position, frame by frame. The
 * first measures target and content in the viewport's space, works out for either axis how far the
 * target sticks out, shifts the content by that and then has the view set its scroll position
 * again. The second adds a steady speed without looking at any target. Both do nothing for the
 * frame when there is no view or no content.
 */
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/widgets/ScrollView.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// Scrolls so that the selected widget can always be seen.
class ScrollRectKeepChildContentInView : public Component
{
public:
    enum class TargetSource
    {
        CurrentSelected = 0,
        Specify = 1
    };
    TargetSource targetSource = TargetSource::CurrentSelected;
    Ref<RectTransform> keepInViewTarget;
    Vec2 bleeding; ///< How far from the edges it should stay.

    RectTransform* KeepInViewTarget() const { return keepInViewTarget; }
    void KeepInViewTarget(RectTransform* value) { keepInViewTarget = value; }
    // Takes a component of any kind, and null clears the target. It matters once targetSource is
    // Specify, as GetCurrentTarget otherwise ignores it.
    void SetKeepInViewTarget(Component* value)
    {
        keepInViewTarget = value ? value->transform->As<RectTransform>() : nullptr;
    }
    RectTransform* GetCurrentTarget() const
    {
        if (targetSource == TargetSource::Specify)
            return keepInViewTarget;
        const EventSystem* events = EventSystem::Current();
        const SceneObject* selected = events ? events->Selected() : nullptr;
        return selected ? selected->transform->As<RectTransform>() : nullptr;
    }

    void OnFrame() override
    {
        const Ref<ScrollView> view = Get<ScrollView>();
        const RectTransform* target = GetCurrentTarget();
        // A selected widget elsewhere, such as a button beside the list, must not move this
        // content.
        if (!view || !view->Content() || !target || !target->object->IsBelow(view->Content()->object))
            return;
        const Rect room = view->Viewport()->Rect();
        const Bounds box = target->BoundsIn(*view->Viewport());
        // Content that fits, or isn't laid out yet, would never be brought back.
        const Vec3 whole = view->Content()->BoundsIn(*view->Viewport()).Size();
        // With a room from 0 to 100 and a bleeding of 10, the target has to lie between 10 and 90.
        const Vec2 shift{view->Horizontal() && whole.x > room.width
                ? ShiftInto(room.x + bleeding.x, room.x + room.width - bleeding.x, box.Min().x, box.Max().x)
                : 0,
            view->Vertical() && whole.y > room.height
                ? ShiftInto(room.y + bleeding.y, room.y + room.height - bleeding.y, box.Min().y, box.Max().y)
                : 0};
        if (shift == Vec2())
            return;
        view->Content()->AnchoredPosition(view->Content()->AnchoredPosition() + shift);
        // Not beyond the ends; where it doesn't scroll, it may lie anywhere.
        if (shift.x != 0)
            view->HorizontalPosition(view->HorizontalPosition());
        if (shift.y != 0)
            view->VerticalPosition(view->VerticalPosition());
    }

private:
    /// What is longer than the room is centred in it.
    static float ShiftInto(float low, float high, float from, float to)
    {
        if (from < low && to > high)
            return (low + high) / 2 - (from + to) / 2;
        // Between 10 and 90, a target from 80 to 105 is shifted by 90 - 105 = -15, one from 0 to
        // 25 by 10, and one that lies inside by 0.
        return from < low ? low - from : to > high ? high - to : 0;
    }

    // The signature before KeepInViewTarget singles out the setter, as the getter has the same
    // name.
    DESCRIBE(ScrollRectKeepChildContentInView, Component, (targetSource, keepInViewTarget, bleeding),
        ((void(RectTransform*))KeepInViewTarget, SetKeepInViewTarget))
};
DESCRIBE_ENUM(ScrollRectKeepChildContentInView::TargetSource, CurrentSelected, Specify)

/// Toolbox: Scrolls at a steady speed, as credits do, and lets scenes change how a view scrolls.
class ScrollRectAgent : public AgentBehaviour<ScrollView>
{
public:
    bool logInfo = false;
    Vec2 speed; ///< Units per second, also while the game is paused.

    Vec2 Speed() const { return speed; }
    void Speed(Vec2 value) { speed = value; }
    float SpeedHorizontal() const { return speed.x; }
    void SpeedHorizontal(float value) { speed.x = value; }
    float SpeedVertical() const { return speed.y; }
    void SpeedVertical(float value) { speed.y = value; }
    void SetScrollSensitivity(float value)
    {
        if (const Ref<ScrollView> view = Actor())
            view->Sensitivity(value);
    }

    void OnFrame() override
    {
        const Ref<ScrollView> view = Actor();
        RectTransform* content = view ? view->Content() : nullptr;
        if (!content)
            return;
        // At a speed of 30 and a frame of 0.02 seconds the content moves by 0.6 units.
        if (!(speed == Vec2()))
            content->AnchoredPosition(content->AnchoredPosition() + speed * Time::UnscaledDelta());
        if (logInfo)
            Log::Info(this, "contentSize = {0:f1}, normalizedPos = {1:f2}, velocity ={2:f2}", content->Size(),
                view->NormalizedPosition(), view->Velocity());
    }

    void OnAuthored() override
    {
        // An actor that is already assigned is kept. Otherwise a view found below is preferred to
        // one above.
        if (!actor && !(actor = GetBelow<ScrollView>(true)))
            actor = GetAbove<ScrollView>();
    }

protected:
    Held<ScrollView> DefaultActor() const override { return Get<ScrollView>(); }

private:
    DESCRIBE(ScrollRectAgent, AgentBehaviour<ScrollView>, (logInfo, speed),
        ((void(Vec2))Speed, (void(float))SpeedHorizontal, (void(float))SpeedVertical, SetScrollSensitivity))
};

}
