/*
 * Passes global settings and rules for pairs on to the parts of physics that keep them, and hooks
 * the simulation into the frame. Data goes from transforms to bodies, through the step and back to
 * the transforms.
 */
#include "engine/physics/Physics.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Collider.h"
#include "engine/physics/collision/Contacts.h"
#include "engine/physics/collision/Pairs.h"
#include "engine/physics/collision/Triggers.h"
#include "engine/physics/dynamics/Body.h"
#include "engine/physics/dynamics/Poses.h"
#include "engine/physics/dynamics/World.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"

namespace engine {

Vec3 Physics::Gravity() { return World::gravity; }

void Physics::Gravity(Vec3 value)
{
    if (!IsFinite(value)) {
        Log::Warning("a gravity that is not finite was refused");
        return;
    }
    const Vec3 old = std::exchange(World::gravity, value);
    // Sleeping bodies have to feel the new pull, but setting the same gravity again lets them
    // rest.
    if (value.x != old.x || value.y != old.y || value.z != old.z)
        for (Body* body : World::Bodies())
            body->Wake();
}

bool Physics::Touch(int a, int b) { return Pairs::LayersTouch(a, b); }

void Physics::IgnorePair(Collider* a, Collider* b, bool ignore)
{
    if (a && b)
        Pairs::Ignore(*a, *b, ignore);
}

bool Physics::IsIgnored(const Collider* a, const Collider* b) { return a && b && Pairs::IsIgnored(*a, *b); }

void Physics::SyncTransforms() { Poses::Synchronise(); }

static const FrameWork simulate{Moment::Simulate, [] {
                                    // Has to come first, or the step would start from places that
                                    // transforms have since left.
                                    Poses::Synchronise();
                                    Poses::BeginStep();
                                    World::Step(Time::Delta());
                                    Poses::WriteTransforms();
                                    // Contacts and triggers follow once the transforms hold the
                                    // new poses.
                                    Contacts::Step();
                                    Triggers::Step();
                                }};

}
