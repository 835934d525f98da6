// A controller as animators play it: names looked up, and every number that any of its clips moves given a
// place in one row, its lane. Inside of engine/animation only.
#pragma once
#include "engine/animation/AnimationController.h"
#include "engine/animation/AnimationName.h"
#include "engine/types/BoundEvent.h"

namespace engine {

/// All numbers that a controller moves, of one moment. Rotations come first, four numbers each.
using Pose = std::vector<float>;

inline Quat RotationAt(const Pose& pose, int lane)
{
    return {pose[lane], pose[lane + 1], pose[lane + 2], pose[lane + 3]};
}
inline void RotationAt(Pose& pose, int lane, Quat value)
{
    pose[lane] = value.x;
    pose[lane + 1] = value.y;
    pose[lane + 2] = value.z;
    pose[lane + 3] = value.w;
}

struct AnimationPlan
{
    explicit AnimationPlan(const AnimationController& controller);
    /// Of one clip alone.
    explicit AnimationPlan(AnimationClip& clip);

    struct Parameter
    {
        AnimationName name;
        ParameterKind kind;
        float value;
    };
    struct Motion
    {
        struct Entry;
        int clip = -1;
        int parameter = -1;
        std::vector<Entry> entries;
    };
    struct State
    {
        AnimationName name, fullName;
        Motion motion;
        float speed;
        std::vector<std::shared_ptr<StateBehaviour>> behaviours;
    };
    struct Condition
    {
        int parameter;
        ConditionTest test;
        float value;

        bool Holds(const std::vector<float>& parameters) const;
    };
    struct Transition
    {
        int from, to; ///< From -1: any state.
        std::string userName;
        float seconds, exitTime;
        std::vector<Condition> conditions;
    };
    struct Layer
    {
        std::string name;
        float weight;
        int weightParameter;
        bool additive;
        std::vector<State> states;
        std::vector<Transition> transitions;
    };

    // What the clips move. Until all of them have been seen, a lane is only wanted.
    static constexpr int notMoved = -1, wanted = -2;
    struct Mover
    {
        std::string path;
        int position = notMoved, rotation = notMoved, scale = notMoved;
        std::array<bool, 6> axes{}; ///< Of position and scale: the others are left alone.
    };
    /// A number, vector or colour of a component or material.
    struct Value
    {
        std::string path;
        const TypeInfo* component; ///< None for a material.
        std::string name;
        const ValueType* type;
        const Field* field;       ///< Either the place in memory,
        const Property* property; ///< or the way to read it.
        const Operation* write;
        int lane, width;
        std::array<bool, 4> parts{};
    };
    struct Step
    {
        std::string path;
        const TypeInfo* component; ///< None for the object's active flag.
        std::string name;
        const ValueType* type;
        const Field* field;
        const Operation* write;
    };

    struct Clip
    {
        Ref<AnimationClip> clip;
        struct Number
        {
            const Curve* curve;
            int lane;
        };
        struct Turn ///< A rotation made of degrees about three axes; those that are missing stay as they are.
        {
            std::array<const Curve*, 3> axes{};
            int lane;
        };
        struct Bone
        {
            const BoneTrack* track;
            int position, rotation, scale;
        };
        struct Switch
        {
            int step;
            std::vector<float> times;
            std::vector<Argument> values;
        };
        std::vector<Number> numbers;
        std::vector<Turn> turns;
        std::vector<Bone> bones;
        std::vector<Switch> switches;
        std::vector<const ClipEvent*> events; ///< In the order of time.

        float Length() const { return clip && clip->length > 0 ? clip->length : 1; }
        /// Where in its own seconds the clip is at a normalised time.
        float Seconds(double time) const;
        /// Writes what it moves over the pose.
        void Sample(double time, Pose& pose) const;
        /// The same for its steps.
        void Choose(double time, std::vector<const Argument*>& steps) const;
    };

    std::vector<Parameter> parameters;
    std::vector<Layer> layers;
    std::vector<Mover> movers;
    std::vector<Value> values;
    std::vector<Step> steps;
    std::vector<Clip> clips;
    int rotations = 0;
    int lanes = 0;

    int ParameterIndex(AnimationName name) const;

private:
    void Finish();
    int Add(AnimationClip* clip);
    Motion MotionOf(AnimationClip* clip, const ClipBlend* blend, int depth = 0);
    void Add(const AnimationLayer& layer, const AnimationController& controller);
    Mover& MoverOf(const std::string& path);
    void Collect(const AnimationClip& clip);
    void Collect(const AnimationClip& clip, const CurveTrack& track);
    void Collect(const AnimationClip& clip, const StepTrack& track);
    void GiveLanes();
    void Connect(Clip& clip);
    void Connect(Clip& clip, const CurveTrack& track);
    void Connect(Clip& clip, const StepTrack& track);
};

struct AnimationPlan::Motion::Entry
{
    float at;
    Motion motion;
};

/// Moves a pose towards another: 0 leaves it, 1 makes it the other.
void Mix(Pose& pose, const Pose& other, float share, int rotations);
/// Adds to a pose how far another one has moved from its start.
void AddMove(Pose& pose, const Pose& start, const Pose& now, float share, int rotations);

}
