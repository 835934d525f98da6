/*
 * Variators that change a pose: to a fixed local one, by a given turn, by a random angle, or to a
 * moment of an animation clip. The first two reach their Transform through Target(), which may
 * belong to another object, while the random turn acts on the variator's own and the clip on
 * sampleTarget. A pose that is set stays the same when applied again; turns that are added pile
 * up.
 */
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "framework/motion/variators/Variator.h"
#include "framework/values/Ranges.h"

namespace framework {

/// Toolbox: Base of those that may change the pose of something else.
template<class Kind>
class TransformVariatorOf : public VariatorOf<Kind>
{
public:
    Ref<Transform> target; ///< None: its own.

    // The base depends on Kind, so its transform is found only by way of this.
    Transform* Target() const { return target ? target.Get() : this->transform; }
    void Target(Transform* value) { target = value; }

    DESCRIBE(TransformVariatorOf, VariatorOf<Kind>, (target), ((void(Transform*))Target))
};

/// Toolbox.
struct LocalTransformVariation : Variator::Variation
{
    Vec3 localPosition;
    Vec3 localEulerAngles;

    DESCRIBE(LocalTransformVariation, Variator::Variation, (localPosition, localEulerAngles))
};

/// Toolbox: Puts something into one of several poses beside its parent.
class LocalTransformVariator : public TransformVariatorOf<LocalTransformVariation>
{
protected:
    void Apply(const LocalTransformVariation& variation) override
    {
        Target()->LocalPositionAndRotation(variation.localPosition, Quat::Euler(variation.localEulerAngles));
    }

    DESCRIBE(LocalTransformVariator, TransformVariatorOf<LocalTransformVariation>, ())
};

/// Toolbox.
struct RotateVariation : Variator::Variation
{
    Vec3 rotation{0, 90, 0};

    std::string GetEmptyNameFallback() const override { return ToText(rotation); }

    DESCRIBE(RotateVariation, Variator::Variation, (rotation))
};

/// Toolbox: Turns something further, each time anew.
class RotateVariator : public TransformVariatorOf<RotateVariation>
{
public:
    void OnAuthored() override
    {
        // In a new list the first entry keeps its default of 90 degrees, which makes a quarter
        // turn each way and a half turn.
        variations.resize(3);
        variations[1].rotation = {0, -90, 0};
        variations[2].rotation = {0, 180, 0};
    }

protected:
    // Adds to the present rotation: 90 degrees applied twice make 180.
    void Apply(const RotateVariation& variation) override { Target()->Rotate(variation.rotation); }

    DESCRIBE(RotateVariator, TransformVariatorOf<RotateVariation>, ())
};

/// Toolbox.
struct RotateRandomVariation : Variator::Variation
{
    enum class RotateMethod
    {
        Rotate,
        SetLocalRotation
    };

    Vec3 axis = Vec3::Up;
    RandomRangeFloat randomAngle{{-180, 180}};
    float angleStep = 15;
    RotateMethod rotateMethod = RotateMethod::Rotate;

    DESCRIBE(RotateRandomVariation, Variator::Variation, (axis, randomAngle, angleStep, rotateMethod))
};
DESCRIBE_ENUM(RotateRandomVariation::RotateMethod, Rotate, SetLocalRotation)

/// Toolbox: Turns its object about an axis by a random angle.
class RotateRandomVariator : public VariatorOf<RotateRandomVariation>
{
public:
    // One entry from the start, so that there is something to choose.
    RotateRandomVariator() { variations.resize(1); }

protected:
    void Apply(const RotateRandomVariation& variation) override
    {
        // Rounds the random angle to a whole multiple of the step: with a step of 15, an angle of
        // 52 gives 15 * 3 = 45.
        const float angle =
            variation.angleStep * Round(variation.randomAngle.RandomValue() / variation.angleStep);
        // The first way adds to the present rotation, the second replaces the local one. There the
        // axis is multiplied into three Euler angles, so (0, 1, 0) and 45 give (0, 45, 0).
        if (variation.rotateMethod == RotateRandomVariation::RotateMethod::Rotate)
            transform->Rotate(variation.axis, angle);
        else
            transform->LocalEulers(variation.axis * angle);
    }

    DESCRIBE(RotateRandomVariator, VariatorOf<RotateRandomVariation>, ())
};

/// Toolbox.
struct AnimationSampleVariation : Variator::Variation
{
    Ref<AnimationClip> clip;
    float normalizedTime = 0;

    std::string GetEmptyNameFallback() const override { return NameOf(clip); }

    DESCRIBE(AnimationSampleVariation, Variator::Variation, (clip, normalizedTime))
};

/// Toolbox: Freezes something as it is at some moment of an animation.
class AnimationSampleVariator : public VariatorOf<AnimationSampleVariation>
{
public:
    Ref<SceneObject> sampleTarget;

    void OnAuthored() override
    {
        // Without an Animator below, sampleTarget stays as it was; while it is unset, Apply does
        // nothing.
        if (const Ref<Animator> animator = GetBelow<Animator>(true))
            sampleTarget = animator->object;
    }

protected:
    void Apply(const AnimationSampleVariation& variation) override
    {
        if (variation.clip && sampleTarget)
            variation.clip->Pose(sampleTarget, variation.normalizedTime);
    }

    DESCRIBE(AnimationSampleVariator, VariatorOf<AnimationSampleVariation>, (sampleTarget))
};

}
