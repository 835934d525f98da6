#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"
#include "engine/physics/Collider.h"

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

void StickyWalkerScreenDirTurner::OnStart()
{
    if (Walker() && Walker()->Crawler())
        Walker()->Crawler()->Teleported.Add(this, &StickyWalkerScreenDirTurner::OnTeleported);
}

void StickyWalkerScreenDirTurner::OnPhysicsStep()
{
    const Camera* const camera = Camera::Main();
    LookAtGround(camera);
    if (course)
        course->GoOnTo(*Walker()->Crawler());
    Vec3 shown = Walker()->Crawler()->DirForward();
    if (HasTurnInput())
        shown = Steer(camera);
    else {
        Walker()->TurnStrength(0);
        walkerDirAngleToScreenDir = 0;
        push.reset();
    }
    if (screenDirWaypoint && camera)
        screenDirWaypoint->Rotation(Quat::Look(shown, -camera->transform->Forward()));

    dirLock.UpdateBy(this);
    BoolBehaviour::Set(onBack, currentGroundFacing == GroundFacing::Back);
}

void StickyWalkerScreenDirTurner::OnTeleported(Crawler*, Vec3, Quat)
{
    course = push = {};
    dirLock.Release();
}

bool StickyWalkerScreenDirTurner::Course::IsRoom(const Crawler& ground)
{
    return ground.GroundCollider() && !ground.GroundCollider()->Body();
}

void StickyWalkerScreenDirTurner::Course::GoOnTo(const Crawler& ground)
{
    constexpr float even = 0.1f; // Round the foot of a thing the ground would bend it little by little.
    constexpr float over = 120;
    const Vec3 normal = ground.GroundNormal();
    const float bend = Angle(std::exchange(lastNormal, normal), normal);
    if (bend > over) { // It has dropped off what it hung from, and means the same way through the room.
        forward = ProjectOnPlane(heading, normal).Normalized();
        up = normal;
    } else if (bend <= even && IsRoom(ground)) {
        forward = Quat::FromTo(up, normal) * forward;
        up = normal;
    }
    heading = On(ground);
}

float StickyWalkerScreenDirTurner::Course::LikenessTo(Vec2 other) const
{
    constexpr float alike = 0.87f;
    const float likeness = Dot(input.Normalized(), other.Normalized());
    return std::abs(likeness) > alike ? Sign(likeness) : 0;
}

// What stands in the way turns it only for as long as that takes: over furniture it goes straight, and along
// the sides of it on at its angle.
Vec3 StickyWalkerScreenDirTurner::Course::On(const Crawler& ground) const
{
    const Vec3 straight = StraightOver(ground);
    return straight != Vec3::Zero ? straight : Quat::FromTo(up, ground.GroundNormal()) * forward;
}

Vec3 StickyWalkerScreenDirTurner::Course::StraightOver(const Crawler& ground) const
{
    constexpr float steep = 0.65f;
    const Vec3 straight = Cross(ground.GroundNormal(), Cross(forward, up));
    return straight.Length() > steep && !IsRoom(ground) ? straight.Normalized() : Vec3::Zero;
}

// What led along the side of a table would go round and round the corner of its top.
bool StickyWalkerScreenDirTurner::Course::IsLostOn(const Crawler& ground) const
{
    constexpr float level = 0.7f;
    return ground.GroundNormal().y > level && !IsRoom(ground) && StraightOver(ground) == Vec3::Zero;
}

static bool IsOnThing(const Crawler& ground)
{
    return ground.GroundCollider() && ground.GroundCollider()->Body();
}

Vec3 StickyWalkerScreenDirTurner::WantedForward(Quat view)
{
    const Crawler& ground = *Walker()->Crawler();
    const float likeness = course ? course->LikenessTo(screenDirInput) : 0;
    // On a wall a push could mean many ways, so what led the walker up it leads it down again.
    constexpr float steep = 0.7f;
    const bool staysOnCourse = likeness != 0 && std::abs(ground.GroundNormal().y) < steep;
    if (IsDirLocked()) {
        if (!course || !course->isHeld)
            course = CourseFromHere(view, likeness, staysOnCourse);
        if (course->IsLostOn(ground)) {
            ReadPush(view);
            course = push;
        }
        return course->On(ground);
    }
    LoosenCourse(view, likeness);
    if (course && staysOnCourse)
        return course->On(ground) * likeness;
    ReadPush(view);
    return push->On(ground);
}

StickyWalkerScreenDirTurner::Course StickyWalkerScreenDirTurner::CourseFromHere(
    Quat view, float likeness, bool staysOnCourse) const
{
    const Crawler& ground = *Walker()->Crawler();
    // Not always the present input: who turns the stick little by little means another way in the end.
    const Vec2 input = likeness != 0 ? course->input * likeness : screenDirInput;
    if (staysOnCourse)
        return {input, view * Vec3::Forward, course->forward * likeness, course->up};
    if (push && IsOnThing(ground)) // What he climbs may just have knocked him off his way.
        return *push;
    return {input, view * Vec3::Forward, ground.DirForward(), ground.GroundNormal()};
}

void StickyWalkerScreenDirTurner::LoosenCourse(Quat view, float likeness)
{
    constexpr float mostOtherwiseTime = 0.15f, mostTurnOfView = 25;
    if (!course)
        return;
    course->isHeld = false;
    course->otherwiseTime = likeness == 0 ? course->otherwiseTime + Time::Delta() : 0;
    if (course->otherwiseTime > mostOtherwiseTime ||
        Angle(view * Vec3::Forward, course->view) > mostTurnOfView)
        course.reset();
}

// The screen is laid onto the ground as if the camera looked straight at it. Where a thing slopes or has a
// back to lean on, the floor counts instead: away from the back leads off the chair. Down the sides of the
// thing the push goes on meaning the same.
void StickyWalkerScreenDirTurner::ReadPush(Quat view)
{
    constexpr float level = 0.1f, same = 5;
    const Crawler& ground = *Walker()->Crawler();
    const Vec3 normal = ground.GroundNormal();
    const bool isOnThing = IsOnThing(ground), slopes = isOnThing && normal.y > level;
    if (isOnThing && !slopes && push && Angle(push->input, screenDirInput) <= same)
        return;
    const Vec3 up = slopes ? Vec3::Up : normal, facing = slopes || groundIsFront ? up : -up;
    push = Course{screenDirInput, view * Vec3::Forward,
        Quat::FromTo(view * Vec3::Back, facing) * view * Vec3{screenDirInput.x, screenDirInput.y, 0}, up};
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
        course.reset();
        target = ProjectOnPlane(targetForwardInput, normal);
        shown = ProjectOnPlane(target, view * Vec3::Forward);
        strength = targetForwardInput.Length();
    } else {
        shown = view * Vec3{screenDirInput.x, screenDirInput.y, 0};
        target = WantedForward(view);
        strength = screenDirInput.Length();
    }
    walkerDirAngleToScreenDir = IsDirLocked() ? 0 : Angle(target, forward);
    if (logInfo)
        Log::Info(object, "{0} = {1:f2}, targetFwd = {2:f2}, dirFwd = {3:f2}", "WalkerDirAngleToScreenDir",
            walkerDirAngleToScreenDir, target, forward);
    if (activeInputMethod == InputMethod::ScreenDir)
        Pointed.Raise(target);
    Turn(target, inputToTurnStrength.Evaluate(strength));
    return shown;
}

void StickyWalkerScreenDirTurner::Turn(Vec3 target, float strength)
{
    StickyWalker& turned = *Walker();
    turned.TurnToTargetForward(target, strength);
    const float left = Angle(target, turned.Crawler()->DirForward()),
                most = turned.TurnStrength() * turned.TurnSpeed() * turned.turnSpeedScaler.Value() *
        Time::Delta();
    turned.Move({turnRadius * Clamp(most, -left, left) * Radians, 0, 0});
}

void StickyWalkerScreenDirTurner::OnDisable()
{
    Walker()->TurnStrength(0);
    walkerDirAngleToScreenDir = 0;
}

}
