/*
 * Each frame three things ease towards their targets: the object itself to the follow position,
 * the yaw and pitch axes to their angles, and the camera's place along its local Z to the scaled
 * distance. Turning, resetting and setting a distance mostly change only those targets, and
 * OnFrame does the moving. The instant variants write the smoothed values themselves, so that
 * nothing is left to ease.
 */
#include "game/camera/GameCameraMovement.h"
#include "framework/wiring/maths/MathAddons.h"
#include "framework/wiring/time/Tweener.h"
#include "game/camera/GameCamera.h"

namespace game {

float GameCameraMovement::RotationAxisSetting::TargetAngleUnclamped() const
{
    // The sum is wrapped before TargetAngle clamps it: 190 degrees becomes -170, which a range of
    // -45 to 45 turns into -45 and not 45.
    return MathAddons::FormatAngleInDegree(defaultAngle + angleOffseter.Value());
}

float GameCameraMovement::RotationAxisSetting::TargetAngle() const
{
    const float angle = TargetAngleUnclamped();
    return hasAngleRange ? angleRange.Clamp(angle) : angle;
}

void GameCameraMovement::RotationAxisSetting::Turns(int value)
{
    turns = turnsRange.Clamp(value);
    // The number is added once and kept, so later turns overwrite it instead of piling up. With
    // the default range and curve one turn gives 45 degrees, and a second one the same way stays
    // at 1 and 45.
    if (!angleOffsetByTurns)
        angleOffsetByTurns = angleOffseter.AddNumber("turns", 0);
    angleOffsetByTurns->value = deltaAngleByTurns.Evaluate(static_cast<float>(turns));
}

void GameCameraMovement::RotationAxisSetting::Reset()
{
    // The count of turns lives outside the offsetter, so resetting the numbers alone would leave
    // Turns() at its old step.
    Turns(0);
    angleOffseter.ResetNumbersToDefault();
}

void GameCameraMovement::RotationAxisSetting::Update(float deltaTime)
{
    smoothAngle.FollowToTargetValue(TargetAngle(), deltaTime);
    axisTransform->LocalEulers(eulerAngleAxis * smoothAngle.Value());
}

GameCameraMovement* GameCameraMovement::Instance()
{
    static ObjectInstanceFinder<GameCameraMovement> finder;
    return finder.Instance();
}

bool GameCameraMovement::InMotion() const
{
    return std::abs(smoothDistance.Value() - ScaledTargetDistance()) > 0.1f || yawAxisSetting.InMotion() ||
        pitchAxisSetting.InMotion();
}

float GameCameraMovement::Yaw() const
{
    return MathAddons::GetYawAngleFromRotation(distanceTransform->Rotation());
}
float GameCameraMovement::Pitch() const
{
    return MathAddons::GetPitchAngleFromRotation(distanceTransform->Rotation());
}
float GameCameraMovement::Distance() const
{
    return engine::Distance(distanceTransform->Position(), transform->Position());
}

void GameCameraMovement::OnCreate()
{
    if (!followTarget)
        Log::Warning(this, "{0}.followTarget is null!", *this);
    smoothFollowPosition.Value(transform->Position());
    yawAxisSetting.InstantFollow();
    pitchAxisSetting.InstantFollow();
}

void GameCameraMovement::OnFrame()
{
    const float seconds = ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta();
    // From near by, he would be out of the picture before a leisurely view caught up with him.
    const float lag = engine::Distance(transform->Position(), FollowPosition());
    const float away = smoothDistance.Value();
    // At a distance of 15 the hurry begins at a lag of 0.75 and is fourfold at 3; a lag of 1.875
    // gives 2.5. It stretches the time step of the position only, not that of the axes or the
    // distance.
    const float hurry = Lerp(1, 4, InverseLerp(0.05f * away, 0.2f * away, lag));
    smoothFollowPosition.FollowToTargetValue(FollowPosition(), seconds * hurry);
    transform->Position(smoothFollowPosition.Value());
    yawAxisSetting.Update(seconds);
    pitchAxisSetting.Update(seconds);
    smoothDistance.FollowToTargetValue(ScaledTargetDistance(), seconds);
    Vec3 place = distanceTransform->LocalPosition();
    place.z = -smoothDistance.Value();
    distanceTransform->LocalPosition(place);
}

void GameCameraMovement::ResetRotation()
{
    yawAxisSetting.Reset();
    pitchAxisSetting.Reset();
}

void GameCameraMovement::ResetRotationInstantly()
{
    ResetRotation();
    yawAxisSetting.InstantFollow();
    pitchAxisSetting.InstantFollow();
}

void GameCameraMovement::SetDistanceInstantly(float distance)
{
    TargetDistance(distance);
    smoothDistance.Value(targetDistance);
}

void GameCameraMovement::ResetDistanceWithSpeed(float speed)
{
    RestartRoutine("DoResetDistanceWithSpeed", DoResetDistanceWithSpeed(speed));
}

Routine GameCameraMovement::DoResetDistanceWithSpeed(float speed)
{
    if (speed <= 0)
        co_return;
    const float target = DefaultDistance();
    // The duration comes from the way to go: from 20 to 15 at a speed of 10 takes half a second.
    // The default distance is read once, so a later change of it doesn't bend a running tween.
    Tweener way(targetDistance, target, std::abs(targetDistance - target) / speed, EaseType::linear);
    while (!way.IsCompleted()) {
        co_await NextFrame();
        way.TimeElapsed(way.TimeElapsed() + Time::Delta());
        TargetDistance(way.Value());
    }
}

void GameCameraMovement::InstantFollow() { StartRoutine("DoInstantFollow", DoInstantFollow()); }

Routine GameCameraMovement::DoInstantFollow()
{
    co_await NextFrame();
    co_await NextFrame();
    yawAxisSetting.InstantFollow();
    pitchAxisSetting.InstantFollow();
    smoothDistance.Value(ScaledTargetDistance());
    if (followTargetBoundsController)
        followTargetBoundsController->InstantUpdateBounds();
    // Axes and distance have to be final by now, as the focus depends on where the camera is. The
    // smoothed position is taken over last, or the next frame would pull the view back to its old
    // place.
    SettleFocus();
    smoothFollowPosition.Value(transform->Position());
}

void GameCameraMovement::SettleFocus()
{
    for (int i = 0; i < 3; ++i) { // The bounds depend on where the camera is.
        if (followTargetBoundsController)
            followTargetBoundsController->UpdateFocus();
        transform->Position(FollowPosition());
    }
}

}
