/*
 * Drives an icon that catches an infection, breeds by shooting red points, and can be forced to
 * rest. A foreign red point takes it from idle to infected, time takes it on to breeding, valid
 * attacks send it to rest, and rest ends in idle again; losing its life finishes it from any
 * state. `OnFrame` makes the timed changes, the trigger and the attack check make the others.
 * While it is infected or breeding its number grows, at a pace of its own for each.
 */
#include "game/props/phone/PhoneAppIconBreeder.h"
#include "engine/physics/Collider.h"
#include "framework/motion/spawning/TemplateSpawner.h"

namespace game {

/// A breeder's shot, which glides over the screen. What becomes of it is up to the scene.
class PhoneAppRedPoint : public Component
{
public:
    enum class MoveDir
    {
        up = 0,
        down = 1,
        left = 2,
        right = 3
    };

    MoveDir myMoveDirection = MoveDir::up; ///< The screen lies in its parent's X and Z.
    float moveSpeed = 1;
    BoundEvent<> onTouchBoarder, onTouchOtherIcon;

    /// Any other text changes nothing.
    void SetMoveDirection(const std::string& text)
    {
        // In the order of `MoveDir`, since the index becomes the value: "left" is found at 2.
        constexpr std::array<std::string_view, 4> names{"up", "down", "left", "right"};
        if (const auto name = std::ranges::find(names, text); name != names.end())
            myMoveDirection = static_cast<MoveDir>(name - names.begin());
    }
    void TouchBoarders() { onTouchBoarder.Raise(); }
    void TouchOtherIcon() { onTouchOtherIcon.Raise(); }

    void OnFrame() override
    {
        // Also in the order of `MoveDir`; `at` throws for a value outside the four.
        constexpr std::array ways{Vec3::Forward, Vec3::Back, Vec3::Left, Vec3::Right};
        const Vec3 way = ways.at(static_cast<size_t>(myMoveDirection));
        transform->LocalPosition(transform->LocalPosition() + way * (moveSpeed * Time::Delta()));
    }

    DESCRIBE(PhoneAppRedPoint, Component, (myMoveDirection, moveSpeed, onTouchBoarder, onTouchOtherIcon),
        (SetMoveDirection, TouchBoarders, TouchOtherIcon))
};
DESCRIBE_ENUM(PhoneAppRedPoint::MoveDir, up, down, left, right)

/// The edge of the screen, which tells the red points that they have reached it.
class PhoneAppRedPointDestroyer : public Component
{
public:
    void OnTriggerEnter(Collider* other) override
    {
        if (PhoneAppRedPoint* point = other->Get<PhoneAppRedPoint>())
            point->TouchBoarders();
    }

    DESCRIBE(PhoneAppRedPointDestroyer, Component, ())
};

void PhoneAppIconBreeder::CurrentState(StateTypes value)
{
    // Entering the same state again must not set its clock back.
    if (currentState == value)
        return;
    lastState = "last:" + ToText(currentState);
    currentState = value;
    currentStateTimeElapsed = 0;
}

void PhoneAppIconBreeder::GotInfect()
{
    // Only an idle icon can be infected; in any other state the call changes nothing.
    if (currentState != StateTypes::Idle)
        return;
    // The state comes first, because the growth is chosen by it.
    CurrentState(StateTypes::Infect);
    GrowAsItsStateSays();
    OnGotInfect.Raise();
}

void PhoneAppIconBreeder::gotValidAttackCheck()
{
    if (!IsInDanger())
        return;
    // Read before the event, whose listeners may change the state.
    const bool isBreeding = currentState == StateTypes::Breed;
    OnGotValidAttack.Raise();
    if (isBreeding) {
        // With 3 needed, two attacks only count and the third cancels the breeding. In any other
        // state that counts as danger the first one is enough.
        if (++gotValidAttackNum < needValidAttackNum)
            return;
        gotValidAttackNum = 0;
        OnCancelBreed.Raise();
    }
    GoToRest();
}

void PhoneAppIconBreeder::GoToRest()
{
    // Ends the growth loops, which would otherwise go on adding to the number while it rests.
    StopRoutines();
    CurrentState(StateTypes::Rest);
    OnRestStart.Raise();
    ResetMyNum();
}

void PhoneAppIconBreeder::GoToFinish()
{
    CurrentState(StateTypes::Finish);
    OnFinalFinsh.Raise();
}

void PhoneAppIconBreeder::BreedShoot()
{
    OnShoot.Raise();
    lastShootTimePoint = Time::Now();
    // Drops the shots that are gone by now, so that the list doesn't grow for ever.
    std::erase_if(myBullets, [](const SceneObject* bullet) { return !bullet; });
    for (TemplateSpawner* spawner : myShootSpawners)
        if (spawner)
            myBullets.push_back(spawner->Spawn());
}

void PhoneAppIconBreeder::OnStart()
{
    DrawNumber();
    if (myShooterContainer)
        myShooterContainer->EachBelow<TemplateSpawner>(
            [this](TemplateSpawner& spawner) { myShootSpawners.push_back(&spawner); });
}

void PhoneAppIconBreeder::OnFrame()
{
    currentStateTimeElapsed += Time::Delta();
    // Comes first, so that an icon without a working life neither breeds nor rests. `Grow`
    // switches the life off when its number is 0, which leads here too.
    if (currentState != StateTypes::Finish && !(life && life->Enabled()))
        GoToFinish();
    else if (currentState == StateTypes::Infect &&
        currentStateTimeElapsed > infectToBreedNeedTimeRange.RandomValue())
        StartBreed();
    else if (currentState == StateTypes::Breed && Time::Now() > lastShootTimePoint + shootTimeInterval)
        BreedShoot();
    else if (currentState == StateTypes::Rest && currentStateTimeElapsed > restNeedTimeRange.RandomValue())
        FinishRest();
}

void PhoneAppIconBreeder::OnTriggerEnter(Collider* other)
{
    PhoneAppRedPoint* point = other->Get<PhoneAppRedPoint>();
    // Its own shots don't infect it, and they aren't told of the touch either.
    if (!point || std::ranges::count(myBullets, point->object, &Ref<SceneObject>::Get) > 0)
        return;
    GotInfect();
    // A foreign point is told even if the icon was not idle and caught nothing.
    point->TouchOtherIcon();
}

void PhoneAppIconBreeder::GrowAsItsStateSays()
{
    // An inactive object keeps its state but gets no loop.
    if (!object->ActiveInHierarchy())
        return;
    if (currentState == StateTypes::Infect)
        RestartRoutine("InfectNumAddLoop", Grow(numAddintervalRangeWhenInfect));
    else if (currentState == StateTypes::Breed)
        RestartRoutine("BreedNumAddLoop", Grow(numAddintervalRangeWhenBreed));
}

void PhoneAppIconBreeder::StartBreed()
{
    // The two loops have different names, so starting one doesn't end the other, and both would
    // add to the number at once.
    StopRoutine("InfectNumAddLoop");
    CurrentState(StateTypes::Breed);
    GrowAsItsStateSays();
    OnStartBreed.Raise();
}

void PhoneAppIconBreeder::FinishRest()
{
    // Growth ended when the rest began and idle starts none, so the number stays until the next
    // infection.
    CurrentState(StateTypes::Idle);
    OnRestFinish.Raise();
}

}
