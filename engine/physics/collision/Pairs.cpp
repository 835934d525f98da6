/*
 * Decides which colliders may touch. The layer table is read from the project settings at the
 * first question and kept until the reset; ignored pairs lie in a set under a key that is the same
 * for either order. MayTouch joins these two answers with whether a body can move and whether a
 * joint keeps the two from colliding.
 */
#include "engine/physics/collision/Pairs.h"
#include "engine/data/ProjectSettings.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/collision/ColliderTree.h"
#include "engine/physics/dynamics/Body.h"
#include "engine/physics/dynamics/World.h"
#include "engine/system/Reset.h"
#include <unordered_set>

namespace engine {

namespace {

std::unordered_set<uint64_t> ignored;
std::array<uint32_t, 32> layers;
bool areLayersKnown = false;
ResetAtStart reset{[] {
    ignored.clear();
    areLayersKnown = false;
}};

uint64_t KeyOf(const Collider& a, const Collider& b)
{
    // The smaller id fills the upper half, so 9 and 4 make the same key as 4 and 9.
    return uint64_t(std::min(a.Id(), b.Id())) << 32 | std::max(a.Id(), b.Id());
}

bool AreJoined(const Body& a, const Body& b)
{
    return std::any_of(a.joints.begin(), a.joints.end(),
        [&](const Joint* joint) { return !joint->CollideConnected() && joint->Holds(b); });
}

}

bool Pairs::LayersTouch(int a, int b)
{
    if (!areLayersKnown) {
        for (int i = 0; i < 32; ++i) {
            layers[i] = 0;
            // Bit j of row i says whether the two layers touch.
            for (int j = 0; j < 32; ++j)
                layers[i] |= uint32_t(ProjectSettings::Current().Touch(i, j)) << j;
        }
        areLayersKnown = true;
    }
    return layers[a] >> b & 1;
}

void Pairs::Ignore(Collider& a, Collider& b, bool ignore)
{
    const bool isNew = ignore ? ignored.insert(KeyOf(a, b)).second : ignored.erase(KeyOf(a, b)) > 0;
    if (!isNew || &a == &b)
        return;
    // Ending the ignoring leaves the flags set, as other pairs may still need them; the set has
    // the last word.
    a.known.isInIgnoredPair |= ignore;
    b.known.isInIgnoredPair |= ignore;
    if (a.known.solid && b.known.solid)
        World::Disturb(*a.known.solid);
    ColliderTree::Update(a);
}

bool Pairs::IsIgnored(const Collider& a, const Collider& b)
{
    return a.known.isInIgnoredPair && b.known.isInIgnoredPair && ignored.contains(KeyOf(a, b));
}

void Pairs::EraseIgnored(const Collider& collider)
{
    if (collider.known.isInIgnoredPair)
        std::erase_if(ignored,
            [id = collider.Id()](uint64_t key) { return uint32_t(key) == id || uint32_t(key >> 32) == id; });
}

bool Pairs::MayTouch(const Solid& a, const Solid& b)
{
    // Two solids without bodies also stop here, as both pointers are null.
    if (a.body == b.body || !a.collider || !b.collider)
        return false;
    const bool canMove = (a.body && !a.body->owner.Kinematic()) || (b.body && !b.body->owner.Kinematic());
    return canMove && LayersTouch(a.layer, b.layer) && !IsIgnored(*a.collider, *b.collider) &&
        !(a.body && b.body && AreJoined(*a.body, *b.body));
}

}
