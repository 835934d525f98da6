/*
 * Builds a human figure out of capsules, rigidbodies and character joints for tests to throw
 * about. The table holds every limb in world space for a figure standing at the origin with its
 * arms along X; the constructor turns each row into an object and converts the joint data into
 * that object's own space. LargestGap and Speed then tell whether the figure holds together and
 * whether it has come to rest. The scene objects are made in the current scene, and the struct
 * keeps only plain pointers to their parts.
 */
#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"

namespace engine {

/// One of the sixteen limbs: a capsule between two points, hanging on another limb.
struct Limb
{
    const char* name;
    // Index into limbs, or -1 for the one without a joint. A parent must stand before its children
    // in the table, as the constructor looks up its body while building.
    int parent;
    // Centres of the two round ends, not the outermost points. They must differ, since their
    // difference gives the direction of the rod.
    Vec3 a, b;
    float radius, mass;
    // The point where the limb hangs on its parent and the axis it twists about, both in world
    // space.
    Vec3 joint, axis;
    // Limits of the joint. A shin has a twist from -70 to 0 and no swing, so a knee bends one way
    // only.
    float lowTwist, highTwist, swing1, swing2;
};

// Tests address limbs by position, such as 3 for the head, so a new row belongs at the end.
inline const Limb limbs[] = {
    {"pelvis", -1, {-.08f, 1, 0}, {.08f, 1, 0}, .12f, 3, {}, Vec3::Up, 0, 0, 0, 0},
    {"belly", 0, {-.05f, 1.18f, 0}, {.05f, 1.18f, 0}, .13f, 3, {0, 1.09f, 0}, Vec3::Up, -20, 20, 20, 20},
    {"chest", 1, {-.09f, 1.4f, 0}, {.09f, 1.4f, 0}, .13f, 3, {0, 1.29f, 0}, Vec3::Up, -20, 20, 20, 20},
    {"head", 2, {0, 1.7f, 0}, {0, 1.76f, 0}, .13f, 2.5f, {0, 1.56f, 0}, Vec3::Up, -40, 40, 30, 30},
    {"left upper arm", 2, {-.22f, 1.45f, 0}, {-.4f, 1.45f, 0}, .055f, 1.5f, {-.18f, 1.45f, 0}, Vec3::Right,
        -60, 60, 70, 70},
    {"left forearm", 4, {-.48f, 1.45f, 0}, {-.66f, 1.45f, 0}, .05f, 1.2f, {-.44f, 1.45f, 0}, Vec3::Right, -5,
        5, 0, 70},
    {"left hand", 5, {-.76f, 1.45f, 0}, {-.8f, 1.45f, 0}, .06f, .8f, {-.71f, 1.45f, 0}, Vec3::Right, -20, 20,
        40, 40},
    {"right upper arm", 2, {.22f, 1.45f, 0}, {.4f, 1.45f, 0}, .055f, 1.5f, {.18f, 1.45f, 0}, Vec3::Right, -60,
        60, 70, 70},
    {"right forearm", 7, {.48f, 1.45f, 0}, {.66f, 1.45f, 0}, .05f, 1.2f, {.44f, 1.45f, 0}, Vec3::Right, -5, 5,
        0, 70},
    {"right hand", 8, {.76f, 1.45f, 0}, {.8f, 1.45f, 0}, .06f, .8f, {.71f, 1.45f, 0}, Vec3::Right, -20, 20,
        40, 40},
    {"left thigh", 0, {-.1f, .84f, 0}, {-.1f, .6f, 0}, .075f, 2.5f, {-.1f, .9f, 0}, Vec3::Right, -20, 70, 30,
        20},
    {"left shin", 10, {-.1f, .48f, 0}, {-.1f, .24f, 0}, .06f, 1.8f, {-.1f, .53f, 0}, Vec3::Right, -70, 0, 0,
        0},
    {"left foot", 11, {-.1f, .09f, -.02f}, {-.1f, .09f, .1f}, .05f, 1, {-.1f, .14f, 0}, Vec3::Right, -30, 30,
        10, 10},
    {"right thigh", 0, {.1f, .84f, 0}, {.1f, .6f, 0}, .075f, 2.5f, {.1f, .9f, 0}, Vec3::Right, -20, 70, 30,
        20},
    {"right shin", 13, {.1f, .48f, 0}, {.1f, .24f, 0}, .06f, 1.8f, {.1f, .53f, 0}, Vec3::Right, -70, 0, 0, 0},
    {"right foot", 14, {.1f, .09f, -.02f}, {.1f, .09f, .1f}, .05f, 1, {.1f, .14f, 0}, Vec3::Right, -30, 30,
        10, 10},
};

/// A man of rods and joints, standing with his arms spread.
struct Ragdoll
{
    std::vector<Rigidbody*> bodies;
    std::vector<Joint*> joints;

    Ragdoll()
    {
        for (const Limb& limb : limbs) {
            SceneObject* object = SceneObject::Make(limb.name);
            // A capsule lies along its object's Y axis, so that axis is turned to point from a to
            // b. The object must be in place before the joint is set up below, which converts
            // through this transform.
            object->transform->PositionAndRotation(
                (limb.a + limb.b) / 2, Quat::FromTo(Vec3::Up, Normalize(limb.b - limb.a)));
            auto* body = object->Add<Rigidbody>();
            body->Mass(limb.mass);
            auto* rod = object->Add<CapsuleCollider>();
            rod->Radius(limb.radius);
            // The height includes both round ends: for the pelvis 0.16 + 2 * 0.12 = 0.4 m.
            rod->Height(Distance(limb.a, limb.b) + 2 * limb.radius);
            // Comes before the check for a parent, so that bodies has one entry per limb and the
            // indices of the table hold for it too.
            bodies.push_back(body);
            if (limb.parent < 0)
                continue;
            auto* joint = object->Add<CharacterJoint>();
            joint->ConnectedBody(bodies[limb.parent]);
            joint->Anchor(object->transform->PointToLocal(limb.joint));
            joint->Axis(object->transform->DirectionToLocal(limb.axis));
            // The swing axis must not run along the twist axis, so limbs that twist about Up take
            // Forward instead.
            joint->SwingAxis(
                object->transform->DirectionToLocal(limb.axis == Vec3::Up ? Vec3::Forward : Vec3::Up));
            joint->LowTwist({limb.lowTwist});
            joint->HighTwist({limb.highTwist});
            joint->Swing1({limb.swing1});
            joint->Swing2({limb.swing2});
            joints.push_back(joint);
        }
    }

    // The distance between the two ends of a joint's anchor, which is 0 in a perfect joint, taken
    // from the worst joint.
    float LargestGap() const
    {
        float largest = 0;
        for (const Joint* joint : joints)
            largest = std::max(largest, Distance(joint->AnchorWorld(), joint->ConnectedAnchorWorld()));
        return largest;
    }
    // The fastest limb counts. Spin is not looked at.
    float Speed() const
    {
        float fastest = 0;
        for (const Rigidbody* body : bodies)
            fastest = std::max(fastest, body->Velocity().Length());
        return fastest;
    }
};

}
