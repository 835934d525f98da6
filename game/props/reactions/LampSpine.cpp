/*
 * Links the child segments into a chain and steers their rotations. Each frame finds out whether
 * the player stands on the lamp and, if not, chooses the direction and strength of the bend. The
 * physics step then turns the segments gradually toward that pose. The order of the children
 * matters, as each segment is joined to the one before it.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "framework/motion/bodies/RigidbodyMover.h"
#include "framework/motion/shapes/TubePart.h"
#include "framework/values/Ranges.h"
#include "game/locomotion/crawlers/Crawler.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// A lamp's stem that curls away from the player's head, and holds still while he is on it. Its children are
/// the base, and then the segments from below.
class LampSpine : public Component
{
public:
    int fixedDirectionsCount = 8;           ///< 0: it bends any way.
    float maxBendAngle = 15;                ///< Of each segment.
    float maxAngleSpeed = 90;               ///< Degrees per second.
    ClampRangeFloat senseRadius{{0.8f, 2}}; ///< Nearer than that, it stays as it is.

    Vec3 LocalBendDir() const { return localBendDir; }
    /// Takes the nearest level direction that is allowed.
    void LocalBendDir(Vec3 value)
    {
        // A direction straight up or down has no level part, so the old one is kept.
        const Vec3 level = Vec3{value.x, 0, value.z}.Normalized();
        if (level == Vec3::Zero)
            return;
        if (fixedDirectionsCount < 1) {
            localBendDir = level;
            return;
        }
        // With 8 directions a step is 45 degrees: a heading of 100 is 2.2 steps, rounded to 2, and
        // so becomes 90, which is (1, 0, 0). Headings count from local z toward x.
        const float step = 360 / static_cast<float>(fixedDirectionsCount);
        const float heading = Round(std::atan2(level.x, level.z) * Degrees / step) * step * Radians;
        localBendDir = {std::sin(heading), 0, std::cos(heading)};
    }
    Transform* SpineParent() const { return transform; }
    bool IsPlayerOnLamp() const { return isPlayerOnLamp; }
    void IsPlayerOnLamp(bool value)
    {
        if (std::exchange(isPlayerOnLamp, value) == value)
            return;
        // Begins at 1, since child 0 is the base and is left alone.
        for (int i = 1; i < object->ChildCount(); ++i)
            if (Rigidbody* segment = object->Child(i)->Get<Rigidbody>())
                segment->Kinematic(value);
    }

    void OnCreate() override
    {
        const std::vector<Collider*> colliders = GetAllBelow<Collider>();
        childColliders.assign(colliders.begin(), colliders.end());
        for (int i = 1; i < object->ChildCount(); ++i)
            if (CharacterJoint* joint = object->Child(i)->Get<CharacterJoint>()) {
                const SceneObject* below = object->Child(i - 1);
                joint->ConnectedBody(below->Get<Rigidbody>());
                // The joint is fixed at the end of the tube below, so that the segments meet
                // there.
                if (const TubePart* tube = below->Get<TubePart>())
                    joint->ConnectedAnchor(tube->endPosition);
            }
    }
    void OnFrame() override
    {
        const Player* player = Player::Instance();
        if (!player || !player->Walker() || !player->Walker()->Crawler() || !player->Body())
            return;
        const Collider* ground = player->Walker()->Crawler()->GroundCollider();
        // Without ground, as in a jump, he doesn't count as being on it, and the last bend stays.
        IsPlayerOnLamp(ground && std::ranges::count(childColliders, ground, &Ref<Collider>::Get) > 0);
        if (ground && !isPlayerOnLamp)
            ShyAwayFrom(player->Body()->headRigidbody->WorldCentreOfMass());
    }
    void OnPhysicsStep() override
    {
        // The segments are kinematic now, and turning them would move the floor under him.
        if (isPlayerOnLamp)
            return;
        const Quat facing = transform->Rotation() * Quat::Look(localBendDir);
        for (int i = 1; i < object->ChildCount(); ++i)
            if (const Rigidbody* segment = object->Child(i)->Get<Rigidbody>()) {
                // The angle grows along the stem: at 15 degrees the segments aim for 15, 30, 45
                // and so on, measured from the lamp and not from each other.
                const Quat target = facing * Quat::Euler(currentBendAngle * static_cast<float>(i), 0, 0);
                // Limits the turn of each step: 90 degrees per second over 0.02 seconds is 1.8
                // degrees.
                segment->object->GetOrAdd<RigidbodyMover>()->MoveRotation(
                    RotateToward(segment->Rotation(), target, maxAngleSpeed * Time::Delta()));
            }
    }

    void OnDrawGuides(bool isPicked) override
    {
        for (const float radius : {senseRadius.min, senseRadius.max})
            if (isPicked)
                DebugLines::Sphere(transform->Position(), radius, Color::Gray);
    }

private:
    void ShyAwayFrom(Vec3 head)
    {
        const Vec3 offset = head - transform->Position();
        // By the defaults it bends away at 1.5 and straightens at 2.5; at 0.5 neither branch runs,
        // so the pose holds.
        if (senseRadius.Contains(offset.Length())) {
            // The negated offset points from the head to the lamp. It is made local because the
            // bend is stored relative to the lamp.
            LocalBendDir(transform->DirectionToLocal(-offset));
            currentBendAngle = maxBendAngle;
        } else if (offset.Length() > senseRadius.max) {
            currentBendAngle = 0;
        }
    }

    Vec3 localBendDir = Vec3::Right;
    float currentBendAngle = 0;
    std::vector<Ref<Collider>> childColliders;
    bool isPlayerOnLamp = false;

    DESCRIBE(LampSpine, Component,
        (fixedDirectionsCount, maxBendAngle, maxAngleSpeed, senseRadius, localBendDir),
        ((void(Vec3))LocalBendDir, (void(bool))IsPlayerOnLamp, SpineParent))
};

}
