/*
 * Turns picks, kicks and collisions into steps of a prop's button, and writes the smoothed
 * progress to its HashtagStates every frame. The step is a stored number between 0 and a maximum;
 * its setter clamps it, notes the time and saves it with the entity's data, from where OnStart
 * restores it. IsTurningOn holds the direction, which decides both the next step and the kind of
 * smoothing. The settings tell whether a prop has a button and whether it carries anything that a
 * button can control.
 */
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "engine/physics/Contact.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/sensing/GameEntityCollisionDetector.h"
#include "game/hashtags/HashtagStates.h"

namespace game {

static std::shared_ptr<SavableInt> SavedStep(GameEntity& entity)
{
    // What a prop without a saved step reads. The setter clamps it, so with a maximum of 3 such a
    // prop starts at 3, fully on.
    constexpr int aboveAllSteps = 999;
    return entity.DataSaver().Root().GetChildInt("hashtag_button_step", aboveAllSteps);
}

bool ButtonHashtagSettings::HasButtonIn(GameEntity* gameEntity) const
{
    return gameEntity && gameEntity->HashtagContainer()->GetTagAmount(buttonHashtag) > 0;
}

bool ButtonHashtagSettings::HasControllableHashtagsIn(GameEntity* gameEntity) const
{
    const auto isControllable = [this](const Hashtag* carried) {
        if (!carried)
            return false;
        // A hashtag with this interface can decline, as a sound that plays on a trigger does. One
        // without it is judged by its category alone.
        const auto* choosy = carried->As<ICanBeControlledByButtonHashtag>();
        return (!choosy || choosy->IsControlledByButtonHashtag()) &&
            std::ranges::any_of(controllableHashtags,
                [&](const Hashtag* kind) { return carried->IsSameAs(kind, HashtagCompareMethod::Category); });
    };
    return gameEntity && std::ranges::any_of(gameEntity->HashtagContainer()->Hashtags(), isControllable);
}

ButtonHashtagFunc* ButtonHashtagSettings::FindButtonHashtagFuncIn(GameEntity* gameEntity) const
{
    // The hashtag is asked for first, so a function that outlives its button hashtag for a while
    // isn't returned.
    return HasButtonIn(gameEntity) ? gameEntity->TryGetHashtagFunction<ButtonHashtagFunc>() : nullptr;
}

ButtonHashtagSettings* ButtonHashtagFunc::Settings()
{
    // Created on demand when none is assigned, so callers in this class use the result without a
    // check.
    if (!settings)
        settings = Create<ButtonHashtagSettings>();
    return settings;
}

void ButtonHashtagFunc::CurrentButtonStep(int value)
{
    value = Clamp(value, 0, MaxButtonStepValue());
    // An unchanged step neither renews the switch time nor saves anything.
    if (!currentButtonStep || value == currentButtonStep->Value())
        return;
    currentButtonStep->Value(value);
    lastSwitchTime = Time::Now();
    if (GameEntity* entity = MyEntity())
        SavedStep(*entity)->Value(CurrentButtonStep());
}

void ButtonHashtagFunc::SwitchButtonState()
{
    PositionCollisionWaypointAtEntityCenter();
    const int step = CurrentButtonStep();
    // Goes up to the maximum, then down to 0, and turns round at either end. With a maximum of 2,
    // starting at 0 and turning on, the steps are 1, 2, 1, 0, 1; with a maximum of 1 it simply
    // toggles.
    const bool goesUp = IsTurningOn() ? step < MaxButtonStepValue() : step <= 0;
    IsTurningOn(goesUp);
    CurrentButtonStep(step + (goesUp ? 1 : -1));
}

// Goes straight to the target without passing the steps between, and doesn't ask whether the
// button is cooling down.
void ButtonHashtagFunc::ChangeButtonStepTo(int targetStepValue)
{
    const int target = Clamp(targetStepValue, 0, MaxButtonStepValue());
    if (target == CurrentButtonStep())
        return;
    PositionCollisionWaypointAtEntityCenter();
    // Has to come before the step is set, as the direction is found by comparing with the old one.
    IsTurningOn(CurrentButtonStep() < target);
    CurrentButtonStep(target);
}

void ButtonHashtagFunc::PositionCollisionWaypointAtEntityCenter()
{
    // Where collisions can switch the button, HandleCollisionDetected has put the waypoint at the
    // point of contact just before, and this must not move it away.
    if (!CollisionSwitchEnabled() && collisionWaypoint && MyEntity())
        collisionWaypoint->Position(MyEntity()->GetCachedBoundsSafely().center);
}

void ButtonHashtagFunc::OnEnable()
{
    HashtagFuncForSingle::OnEnable();
    if (GameEntity* entity = MyEntity())
        entity->PlayerInteractions().Picked.Add(this, &ButtonHashtagFunc::HandlePicked);
}

void ButtonHashtagFunc::OnStart()
{
    HashtagFuncForSingle::OnStart();
    GameEntity* entity = MyEntity();
    if (entity) {
        // Passes through the setter, so a saved step above the present maximum is cut down to it.
        CurrentButtonStep(SavedStep(*entity)->Value());
        entity->HashtagStates().HasButton(true);
    }
    // Jumps to the restored state, so a prop that starts switched on doesn't fade in.
    UpdateProgress(true);
    HandleHashtagChangedCompleted(false);
    if (entityCollisionDetector) {
        entityCollisionDetector->Actor(entity);
        entityCollisionDetector->CollisionDetected.Add(this, &ButtonHashtagFunc::HandleCollisionDetected);
    }
}

void ButtonHashtagFunc::OnFrame()
{
    UpdateProgress(false);
    // The kick is polled and may last for several frames; the cooldown keeps it from switching the
    // button in each of them.
    if (MyEntity() && !IsCoolingDown() && MyEntity()->PlayerInteractions().IsBeingKicked())
        SwitchButtonState();
}

void ButtonHashtagFunc::OnDisable()
{
    HashtagFuncForSingle::OnDisable();
    if (GameEntity* entity = MyEntity())
        entity->PlayerInteractions().Picked.Remove(this, &ButtonHashtagFunc::HandlePicked);
}

void ButtonHashtagFunc::OnDestroy()
{
    // A function that is replaced leaves the states alone, or the prop would be marked as having
    // no button.
    if (!MyEntity() || IsReplaced())
        return;
    MyEntity()->HashtagStates().HasButton(false);
    // Nothing could switch it on again.
    MyEntity()->HashtagStates().ButtonProgress(1);
}

void ButtonHashtagFunc::OnFunctionInfoChanged()
{
    if (!currentButtonStep)
        return;
    // Before the bounds move, so that a step that is cut down is saved. One that stays is saved too: what was
    // never switched would come back fully on.
    if (HasStarted()) {
        // Skipped before the start, when the saved step hasn't been read yet and would be
        // overwritten here.
        CurrentButtonStep(CurrentButtonStep());
        // Saved directly, because the setter returns early when the step stays the same.
        if (GameEntity* entity = MyEntity())
            SavedStep(*entity)->Value(CurrentButtonStep());
    }
    currentButtonStep->MinValue(0);
    currentButtonStep->MaxValue(MaxButtonStepValue());
}

void ButtonHashtagFunc::HandleHashtagChangedCompleted(bool)
{
    if (hasControllableHashtags)
        hasControllableHashtags->Value(Settings()->HasControllableHashtagsIn(MyEntity()));
}

void ButtonHashtagFunc::HandleCollisionDetected(const Contact& collision)
{
    if (!CollisionSwitchEnabled() || IsCoolingDown())
        return;
    // A contact may come without points, and then the waypoint stays where it was.
    if (collisionWaypoint && !collision.points.empty())
        collisionWaypoint->Position(collision.points[0].point);
    SwitchButtonState();
}

void ButtonHashtagFunc::HandlePicked(GameEntity*, PlayerObjectPicker*)
{
    if (!IsCoolingDown())
        SwitchButtonState();
}

void ButtonHashtagFunc::UpdateProgress(bool instant)
{
    if (instant)
        smoothProgress.Value(RawProgress());
    else if (IsTurningOn())
        smoothProgress.FollowToTargetValue(RawProgress());
    else
        smoothProgress.InertiaToValue(RawProgress());
    // Written after the smoothing, so readers get the progress of this frame.
    if (GameEntity* entity = MyEntity())
        entity->HashtagStates().ButtonProgress(Progress());
}

}
