// How a card that was won pays out, and leaves.
#include "engine/ui/canvas/Canvas.h"
#include "framework/wiring/TransitionManager.h"
#include "game/decoration/PointsFlyToDecoCommandBase.h"
#include "game/stories/cards/MissionElement.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "game/stories/play/StoryMissionPointsGiver.h"

namespace game {

/// Takes one kind of points off its card and carries them away.
class MissionCardPointsFlyer : public Component
{
public:
    Ref<RectTransform> targetPointsRoot; ///< Its children are what is carried.
    Ref<RectTransform> myPointsRoot;
    // Seconds between picking up the points and setting off.
    float startDelay = 0;
    // Clock and easing of the flight. FlyTo moves its elapsed time on and never rewinds it, and
    // the object is destroyed on arrival, so a flyer flies once.
    Tweener progressTweener;
    BoundEvent<> onFlyStarted, onFlyEnded;

    /// It is gone when it has arrived.
    Routine FlyTo(Ref<Transform> waypoint)
    {
        // In this case no event is raised and the flyer stays on its card. The caller simply goes
        // on.
        if (targetPointsRoot && !targetPointsRoot->object->Active())
            co_return; // The card shows none.
        // The points are collected while the flyer still belongs to the card. It then moves up to
        // the canvas, so that it no longer shares the card's movement or fate.
        PickUpPoints();
        if (const Canvas* canvas = Canvas::Above(*object))
            object->SetParent(canvas->object);
        onFlyStarted.Raise();
        co_await Seconds(startDelay);

        // Read after the delay, so the flight starts from wherever the flyer is by then.
        const Vec3 from = transform->Position(), fromScale = transform->LocalScale();
        // The waypoint is read again every frame, so a moving counter is still met. If it
        // disappears, the loop ends early, and the end is still announced and the flyer destroyed,
        // so the waiting command can go on.
        while (waypoint && !progressTweener.IsCompleted()) {
            progressTweener.TimeElapsed(progressTweener.TimeElapsed() + Time::Delta());
            transform->Position(Lerp(from, waypoint->Position(), progressTweener.Value()));
            transform->LocalScale(Lerp(fromScale, Vec3::One, progressTweener.Value()));
            co_await NextFrame();
        }
        // Raised before the object is destroyed, so listeners still find it.
        onFlyEnded.Raise();
        Destroy(object);
    }

private:
    void PickUpPoints()
    {
        if (!targetPointsRoot)
            return;
        // Moves onto the points before taking them as children, so that flyer and points set off
        // from the same place.
        transform->Position(targetPointsRoot->Position());
        object->Active(true);
        // Without a root of its own the points hang directly on the flyer.
        for (SceneObject* child : targetPointsRoot->object->Children())
            child->SetParent(myPointsRoot ? myPointsRoot->object : object);
    }

    DESCRIBE(MissionCardPointsFlyer, Component,
        (targetPointsRoot, myPointsRoot, startDelay, progressTweener, onFlyStarted, onFlyEnded))
};

/// The four flyers of a card.
class MissionCardPointsFlyers : public Component
{
public:
    Ref<MissionCardPointsFlyer> timeFlyer, goalFlyer, energyFlyer, propFlyer;
    BoundEvent<> onLockPoints; ///< From now on the card's numbers stay as they are.
    BoundEvent<> onFlyStarted; ///< For each flyer.

    /// Those of a card with a design somewhere below that, or none.
    static MissionCardPointsFlyers* Below(const Transform* parent)
    {
        MissionCardPointsFlyers* flyers =
            parent ? parent->GetBelow<MissionCardPointsFlyers>().Get() : nullptr;
        // The commands below use the card and its design without testing them again, so they rely
        // on this check.
        return flyers && flyers->MyCard() && flyers->MyCard()->StoryMissionDesign() ? flyers : nullptr;
    }

    MissionElement* MyCard() const { return Get<MissionElement>(); }
    void LockPoints() const { onLockPoints.Raise(); }

    void OnStart() override
    {
        // Empty slots are left out, as a card need not have all four.
        for (MissionCardPointsFlyer* flyer :
            {timeFlyer.Get(), goalFlyer.Get(), energyFlyer.Get(), propFlyer.Get()})
            if (flyer)
                flyer->onFlyStarted.Add(this, &MissionCardPointsFlyers::TellOfFlight);
    }

private:
    void TellOfFlight() { onFlyStarted.Raise(); }

    DESCRIBE(MissionCardPointsFlyers, Component,
        (timeFlyer, goalFlyer, energyFlyer, propFlyer, onLockPoints, onFlyStarted), (LockPoints))
};

/// Flies a card's time, goal and energy to their counters, and has the mission give each as it lands.
class MissionCardPointsFlyToStatsCommand : public RoutineCommandBehavior
{
    using Giver = StoryMissionPointsGiver::PointsGiver StoryMissionPointsGiver::*;

public:
    Ref<Transform> cardParent;
    Ref<Transform> timeFlyWaypoint, goalFlyWaypoint, energyFlyWaypoint;
    BoundEvent<> onSinglePointsFlyEnded;

private:
    Routine RoutineCommand() override
    {
        const MissionCardPointsFlyers* flyers = MissionCardPointsFlyers::Below(cardParent);
        if (!flyers)
            co_return;
        // Comes before the first payment, because the points given below could otherwise change
        // the numbers on the card while they are being carried off.
        flyers->LockPoints();
        // Held as references because the payments spread over many frames, in which each flyer
        // destroys itself after landing.
        const Ref<MissionCardPointsFlyer> time = flyers->timeFlyer, goal = flyers->goalFlyer,
                                          energy = flyers->energyFlyer;
        const StoryMissionDesign* design = flyers->MyCard()->StoryMissionDesign();
        // The three kinds follow one another: the next flyer starts only when the last payment has
        // been given and its duration has passed.
        co_await Pay(design->difficulty, time, timeFlyWaypoint, &StoryMissionPointsGiver::timePointsGiver);
        co_await Pay(
            design->baseGoalPoints, goal, goalFlyWaypoint, &StoryMissionPointsGiver::goalPointsGiver);
        co_await Pay(
            design->energyPoints, energy, energyFlyWaypoint, &StoryMissionPointsGiver::energyPointsGiver);
    }

    // Flies one kind of points, then has the mission's giver pay it. The amount only decides
    // whether there is a flight; what is given is up to the giver, which is picked through a
    // pointer to member.
    Routine Pay(int points, Ref<MissionCardPointsFlyer> flyer, Ref<Transform> waypoint, Giver giver)
    {
        // With 0 points there is no flight and no event, yet the giver still runs. For a card with
        // difficulty 2, goal 0 and energy 1, two flyers fly and all three givers are called.
        if (flyer && points != 0) {
            co_await flyer->FlyTo(waypoint);
            onSinglePointsFlyEnded.Raise();
        }
        // Looked up after the flight, as the scene's mission may have changed by then. Without a
        // mission or givers nothing is paid and there is no wait.
        const StoryMission* mission = GameMissionController::MissionInScene();
        if (const StoryMissionPointsGiver* givers =
                mission ? mission->Get<StoryMissionPointsGiver>().Get() : nullptr) {
            (givers->*giver).GivePoints();
            co_await Seconds((givers->*giver).GivePointsDuration());
        }
    }

    DESCRIBE(MissionCardPointsFlyToStatsCommand, RoutineCommandBehavior,
        (cardParent, timeFlyWaypoint, goalFlyWaypoint, energyFlyWaypoint, onSinglePointsFlyEnded))
};

/// Flies a card's prop points to the counter of the shop.
class MissionCardPointsFlyToDecoCommand : public PointsFlyToDecoCommandBase
{
public:
    Ref<Transform> cardParent;
    Ref<Transform> propFlyWaypoint;

private:
    Routine RoutineCommand() override
    {
        const MissionCardPointsFlyers* flyers = MissionCardPointsFlyers::Below(cardParent);
        if (!flyers)
            co_return;
        const Ref<MissionCardPointsFlyer> flyer = flyers->propFlyer;
        // The count is prepared before the flight but runs only at the end, after the points have
        // landed. Without a flyer the count still runs.
        SetupTweenPropCount(flyers->MyCard()->StoryMissionDesign()->PropPoints());
        co_await WaitPropUiTransitionIn();
        if (flyer)
            co_await flyer->FlyTo(propFlyWaypoint);
        co_await TweenPropCount();
    }

    DESCRIBE(MissionCardPointsFlyToDecoCommand, PointsFlyToDecoCommandBase, (cardParent, propFlyWaypoint))
};

/// Takes the played card away, and leaves its slot ready for the next.
class MissionCardRemoveFromSlotCommand : public RoutineCommandBehavior
{
public:
    Ref<TransitionManager> cardSlotTransition;
    bool instant = false;

private:
    Routine RoutineCommand() override
    {
        // The card is looked up below the slot itself. An empty slot returns at once and plays no
        // transition.
        const Ref<MissionElement> card =
            cardSlotTransition ? cardSlotTransition->GetBelow<MissionElement>() : Ref<MissionElement>();
        if (!card)
            co_return;
        co_await cardSlotTransition->TransitionOutRoutine(instant);
        // The card may have gone during the transition, so the reference is tested again. It is
        // discarded while the slot is out, so the slot comes back in without it.
        if (card)
            Discard(card->object);
        co_await cardSlotTransition->TransitionInRoutine(instant);
    }

    DESCRIBE(MissionCardRemoveFromSlotCommand, RoutineCommandBehavior, (cardSlotTransition, instant))
};

}
