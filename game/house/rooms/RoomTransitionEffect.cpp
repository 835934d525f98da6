/*
 * Covers the view when a room is left and uncovers it when the next one is entered. It hears of
 * both through the messages of RoomStorage, which in turn asks for the exit and entry times in
 * order to wait just as long. Each effect type has its own transition in a dictionary, and
 * everything here goes through the one that belongs to the current type.
 */
#include "game/house/rooms/RoomTransitionEffect.h"

#include "engine/system/Reset.h"
#include "framework/motion/transitions/ValueTransitionManager.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/Singletons.h"
#include "game/house/rooms/RoomStorage.h"

namespace game {

static ObjectInstanceFinder<RoomTransitionEffect> effectFinder{"Room Transition Effect"};
static const ResetAtStart forget{[] { effectFinder.Refresh(); }};

RoomTransitionEffect* RoomTransitionEffect::Instance() { return effectFinder.Instance(); }

void RoomTransitionEffect::SetEffectType(RoomTransitionEffectType effectType)
{
    if (RoomTransitionEffect* effect = Instance())
        effect->EffectType(effectType);
}

// Changes the effect even halfway through a room change: the old transition is sent out, and the
// new one takes over whether the view is covered.
void RoomTransitionEffect::EffectType(RoomTransitionEffectType value)
{
    if (value == effectType)
        return;
    // Has to be looked up before the type changes. Two types can lead to the same transition
    // through the fallback, and then there is nothing to hand over.
    ValueTransitionManager* before = ActiveTranstion();
    effectType = value;
    ValueTransitionManager* now = ActiveTranstion();
    if (now == before)
        return;
    const bool wasCovering = before && before->IsInOrTransitionIn();
    if (before)
        before->TransitionOut();
    if (now)
        now->Transit(wasCovering);
}

// A type without a transition is logged and gets the first usable one in the dictionary, so null
// means that there is none at all.
ValueTransitionManager* RoomTransitionEffect::ActiveTranstion() const
{
    if (ValueTransitionManager* transition = transitionByEffectTypeDict.Get(effectType))
        return transition;
    Log::Warning(this, "Failed to find a valid transition for effect type: {0}", effectType);
    for (const auto& [type, transition] : transitionByEffectTypeDict)
        if (transition)
            return transition;
    return nullptr;
}

// A delay of 0.2 and a duration of 0.5 make RoomStorage wait 0.7 seconds before it switches the
// room off. Without a transition it doesn't wait for a cover.
float RoomTransitionEffect::ExitRoomTime() const
{
    const ValueTransitionManager* transition = ActiveTranstion();
    return transition ? transition->DelayIn() + transition->DurationIn() : 0;
}

// The same sum for the way out, after which RoomStorage accepts the next change.
float RoomTransitionEffect::EnterRoomTime() const
{
    const ValueTransitionManager* transition = ActiveTranstion();
    return transition ? transition->DelayOut() + transition->DurationOut() : 0;
}

// The messages are heard just while this is enabled, though RoomStorage may still ask for the
// times.
void RoomTransitionEffect::OnEnable()
{
    Messenger::AddListener(RoomStorage::MessageRoomOut, {this, &RoomTransitionEffect::Cover});
    Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &RoomTransitionEffect::Uncover});
}

void RoomTransitionEffect::OnDisable()
{
    Messenger::RemoveListener(RoomStorage::MessageRoomOut, {this, &RoomTransitionEffect::Cover});
    Messenger::RemoveListener(RoomStorage::MessageRoomIn, {this, &RoomTransitionEffect::Uncover});
}

void RoomTransitionEffect::Cover()
{
    if (ValueTransitionManager* transition = ActiveTranstion())
        transition->TransitionIn();
}

// Looks the transition up again, so an effect chosen since Cover is the one that opens the view.
void RoomTransitionEffect::Uncover()
{
    if (ValueTransitionManager* transition = ActiveTranstion())
        transition->TransitionOut();
}

}
