#pragma once
#include "engine/data/Asset.h"
#include "engine/types/AnyValue.h"

namespace engine {

/// A number that changes along a curve. The field is one of the component's, or a part of it such as
/// "color.r". Without a component it is of the object: "position.x", "rotation.y" in degrees, "scale.z",
/// "active". Properties of the renderer's own material are those of "Material".
struct CurveTrack
{
    std::string path; ///< From the animator's object down, "Body/Arm"; empty for the object itself.
    std::string component, field;
    engine::Curve curve;

    DESCRIBE(CurveTrack, void, (path, component, field, curve))
};

/// What can't be blended: a flag, a choice, a text, a reference. Each value holds until the next one.
struct StepTrack
{
    struct Key
    {
        float time = 0;
        AnyValue value;
        AnyRef reference; ///< In place of the value, for fields that refer to something.

        DESCRIBE(Key, void, (time, value, reference))
    };
    std::string path, component, field;
    std::vector<Key> keys;

    DESCRIBE(StepTrack, void, (path, component, field, keys))
};

/// The pose of an object in evenly spaced frames, as models bring it for their bones. A list of one value
/// holds for the whole clip, an empty one says nothing.
struct BoneTrack
{
    std::string path;
    std::vector<Vec3> positions;
    std::vector<Quat> rotations;
    std::vector<Vec3> scales;

    DESCRIBE(BoneTrack, void, (path, positions, rotations, scales))
};

/// Calls an operation of every component beside the animator that has it, with the value, if there is one.
struct ClipEvent
{
    float time = 0;
    std::string call;
    AnyValue value;
    AnyRef reference; ///< In place of the value, for operations that take an object.

    DESCRIBE(ClipEvent, void, (time, call, value, reference))
};

/// How things move, change and act over a while.
class AnimationClip : public Asset
{
public:
    float length = 1; ///< In seconds.
    bool loop = false;
    std::vector<CurveTrack> curves;
    std::vector<StepTrack> steps;
    std::vector<BoneTrack> bones;
    int boneFrames = 0; ///< The lists of bones have so many frames after their first one.
    std::vector<ClipEvent> events;

    /// Puts the object and what lies below it as they are at that time, once and without an animator.
    void Pose(class SceneObject* object, float normalizedTime);
    void Check(const YamlNode& file, FileErrors& errors) const override;

    DESCRIBE(AnimationClip, Asset, (length, loop, curves, steps, bones, boneFrames, events))
};

}
