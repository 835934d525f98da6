/*
 * Makes objects follow the weighted mean of their sources. Enabled constraints stand in the shared
 * list `working`, which `ApplyAll` goes through at `Moment::Constraints`. `Apply` asks the class's
 * `Target` for a world pose, blends it with the rest pose and writes the result if it differs.
 * `HoldOffsets` is the inverse of `Target`: it picks the offsets with which the present pose comes
 * out.
 */
#include "engine/core/Constraint.h"
#include "engine/frame/Frame.h"

namespace engine {

namespace {

std::vector<Constraint*> working;
const FrameWork apply{Moment::Constraints, Constraint::ApplyAll};

}

void Constraint::OnEnable()
{
    working.push_back(this);
    KeepRestPose();
}

void Constraint::OnDisable() { std::erase(working, this); }

void Constraint::KeepRestPose()
{
    restPosition = transform->LocalPosition();
    restRotation = transform->LocalRotation();
}

void Constraint::Active(bool value)
{
    if (value && !active)
        KeepRestPose();
    active = value;
}

void Constraint::SwitchOnInPlace()
{
    HoldOffsets();
    Active(true);
}

int Constraint::Depth() const
{
    int depth = 0;
    for (const SceneObject* above = object->Parent(); above; above = above->Parent())
        ++depth;
    return depth;
}

void Constraint::ApplyAll()
{
    auto isHigher = [](const Constraint* a, const Constraint* b) { return a->Depth() < b->Depth(); };
    // A new parent can change depths at any time, so the order is checked at each run. If a child
    // went first, its parent's own constraint would then carry it away from the place it was just
    // given.
    if (!std::is_sorted(working.begin(), working.end(), isHigher))
        std::stable_sort(working.begin(), working.end(), isHigher);
    for (Constraint* constraint : working)
        if (constraint->active)
            constraint->Apply();
}

void Constraint::Apply()
{
    Vec3 position = transform->Position();
    Quat rotation = transform->Rotation();
    if (!Target(position, rotation))
        return;
    if (weight < 1) {
        const Transform* parent = transform->Parent();
        // The rest pose is stored relative to the parent, so it moves along with it. At weight
        // 0.25, a rest x of 0 and a target x of 8 give 2.
        const Vec3 rest = parent ? parent->PointToWorld(restPosition) : restPosition;
        const Quat restTurn = parent ? parent->Rotation() * restRotation : restRotation;
        position = Lerp(rest, position, weight);
        rotation = Slerp(restTurn, rotation, weight);
    }
    // Writing a pose marks all below it as moved, so a thing at rest is left alone.
    if (position != transform->Position() || rotation != transform->Rotation())
        transform->PositionAndRotation(position, rotation);
}

// Passes each live source its share of the sum so far, so that blending them in one by one gives
// the weighted mean. Weights 1, 1 and 2 get the shares 1, 1/2 and 1/2: positions 0, 4 and 10 lead
// to 0, 2 and 6. The first share is 1, which replaces whatever value the caller began with.
template<class Give>
float Constraint::Mean(const Give& give) const
{
    float sum = 0;
    for (const ConstraintSource& source : sources)
        if (source.transform && source.weight > 0)
            give(source, source.weight / (sum += source.weight));
    return sum;
}

bool ParentConstraint::Target(Vec3& position, Quat& rotation) const
{
    return Mean([&](const ConstraintSource& source, float share) {
        const Quat turn = source.transform->Rotation();
        position = Lerp(position, source.transform->Position() + turn * source.translationOffset, share);
        rotation = Slerp(rotation, turn * Quat::Euler(source.rotationOffset), share);
    }) > 0;
}

void ParentConstraint::HoldOffsets()
{
    for (ConstraintSource& source : sources) {
        if (!source.transform)
            continue;
        // Each source gets offsets that give the present pose by itself, so the mean is that pose
        // too, whatever the weights.
        const Quat back = source.transform->Rotation().Inverse();
        source.translationOffset = back * (transform->Position() - source.transform->Position());
        source.rotationOffset = (back * transform->Rotation()).Eulers();
    }
}

bool PositionConstraint::Target(Vec3& position, Quat&) const
{
    Vec3 mean;
    const bool hasSource = Mean([&](const ConstraintSource& source, float share) {
        mean = Lerp(mean, source.transform->Position(), share);
    }) > 0;
    if (hasSource)
        position = mean + translationOffset;
    return hasSource;
}

void PositionConstraint::HoldOffsets()
{
    // Cleared first, as `Target` adds it: with the object at 5, the mean at 3 and an old offset of
    // 1, the new one would come out as 5 - 4 = 1 instead of 2.
    translationOffset = {};
    Vec3 target;
    Quat unused;
    if (Target(target, unused))
        translationOffset = transform->Position() - target;
}

bool RotationConstraint::Target(Vec3&, Quat& rotation) const
{
    Quat mean;
    const bool hasSource = Mean([&](const ConstraintSource& source, float share) {
        mean = Slerp(mean, source.transform->Rotation(), share);
    }) > 0;
    if (hasSource)
        rotation = mean * Quat::Euler(rotationOffset);
    return hasSource;
}

void RotationConstraint::HoldOffsets()
{
    rotationOffset = {};
    Vec3 unused;
    Quat target;
    if (Target(unused, target))
        rotationOffset = (target.Inverse() * transform->Rotation()).Eulers();
}

}
