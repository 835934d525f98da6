#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"

namespace game {

Ref<StickyWalker> StickyWalkerScreenDirTurner::Walker() const
{
    if (!walker)
        walker = Get<StickyWalker>();
    return walker;
}

void StickyWalkerScreenDirTurner::ScreenDirInput(Vec2 value)
{
    activeInputMethod = InputMethod::ScreenDir;
    if (fixedDirectionsCount >= 1 && value != Vec2::Zero) {
        const float step = 360.0f / static_cast<float>(fixedDirectionsCount);
        const float angle = std::nearbyint(std::atan2(value.x, value.y) * Degrees / step) * step * Radians;
        value = Vec2{std::sin(angle), std::cos(angle)} * value.Length();
    }
    screenDirInput = value;
}

void StickyWalkerScreenDirTurner::TargetForwardInput(Vec3 value)
{
    activeInputMethod = InputMethod::TargetForward;
    targetForwardInput = value;
}

bool StickyWalkerScreenDirTurner::HasTurnInput() const
{
    return activeInputMethod == InputMethod::ScreenDir ? screenDirInput != Vec2::Zero
                                                       : targetForwardInput != Vec3::Zero;
}

void StickyWalkerScreenDirTurner::OnPhysicsStep()
{
    const Camera* const camera = Camera::Main();
    LookAtGround(camera);
    Vec3 shown = Walker()->Crawler()->DirForward();
    if (!HasTurnInput() || !IsDirLocked())
        keepsCourse = false;
    if (HasTurnInput() && IsDirLocked())
        KeepCourse(camera);
    else if (HasTurnInput())
        shown = Steer(camera);
    else {
        Walker()->TurnStrength(0);
        walkerDirAngleToScreenDir = 0;
    }
    if (screenDirWaypoint && camera)
        screenDirWaypoint->Rotation(Quat::Look(shown, -camera->transform->Forward()));

    dirLock.UpdateBy(this);
    BoolBehaviour::Set(onBack, currentGroundFacing == GroundFacing::Back);
}

/// The screen is laid onto the ground as if the camera looked straight at it.
Vec3 StickyWalkerScreenDirTurner::Mapped(const Camera* camera) const
{
    const Vec3 normal = Walker()->Crawler()->GroundNormal();
    const Quat view = camera ? camera->transform->Rotation() : Quat();
    const Vec3 shown = view * Vec3{screenDirInput.x, screenDirInput.y, 0};
    return Quat::FromTo(view * Vec3::Back, groundIsFront ? normal : -normal) * shown;
}

// It goes round the room in one plane, up a wall and back over the ceiling. What knocks it off its way or
// leads it along the side of a box doesn't do so for long.
void StickyWalkerScreenDirTurner::KeepCourse(const Camera* camera)
{
    const Vec3 up = Walker()->Crawler()->GroundNormal(), forward = Walker()->Crawler()->DirForward();
    if (!std::exchange(keepsCourse, true))
        courseAxis = Cross(forward, up);
    // Along the sides of the plane it goes on as it is.
    const Vec3 round = Cross(up, courseAxis), course = round.Length() > 0.3f ? round.Normalized() : forward;
    walkerDirAngleToScreenDir = 0;
    Walker()->TurnToTargetForward(course == Vec3::Zero ? Mapped(camera) : course,
        inputToTurnStrength.Evaluate(screenDirInput.Length()));
}

void StickyWalkerScreenDirTurner::LookAtGround(const Camera* camera)
{
    const Vec3 toCamera =
        camera ? (camera->transform->Position() - Walker()->transform->Position()).Normalized() : Vec3::Back;
    const float angle = Angle(Walker()->Crawler()->GroundNormal(), toCamera);
    groundIsFront = angle <= Clamp(frontFaceMaxAngleToCameraPlane, 0, 180);
    currentGroundFacing = !groundIsFront && IsBehindWall() ? GroundFacing::Back : GroundFacing::Front;
    if (logInfo)
        Log::Info(object, "{0} = {1:f1}, isFront = {2}, facing = {3}", "groundAngleToCamPlane", angle,
            groundIsFront, currentGroundFacing);
}

Vec3 StickyWalkerScreenDirTurner::Steer(const Camera* camera)
{
    const Vec3 normal = Walker()->Crawler()->GroundNormal(), forward = Walker()->Crawler()->DirForward();
    const Quat view = camera ? camera->transform->Rotation() : Quat();
    Vec3 target, shown;
    float strength;
    if (activeInputMethod == InputMethod::TargetForward) {
        target = ProjectOnPlane(targetForwardInput, normal);
        shown = ProjectOnPlane(target, view * Vec3::Forward);
        strength = targetForwardInput.Length();
    } else {
        shown = view * Vec3{screenDirInput.x, screenDirInput.y, 0};
        target = Mapped(camera);
        strength = screenDirInput.Length();
    }
    walkerDirAngleToScreenDir = Angle(target, forward);
    if (logInfo)
        Log::Info(object, "{0} = {1:f2}, targetFwd = {2:f2}, dirFwd = {3:f2}", "WalkerDirAngleToScreenDir",
            walkerDirAngleToScreenDir, target, forward);
    Walker()->TurnToTargetForward(target, inputToTurnStrength.Evaluate(strength));
    return shown;
}

void StickyWalkerScreenDirTurner::OnDisable()
{
    Walker()->TurnStrength(0);
    walkerDirAngleToScreenDir = 0;
}

}
