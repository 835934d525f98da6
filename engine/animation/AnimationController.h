#pragma once
#include "engine/animation/AnimationClip.h"

namespace engine {

class Animator;

enum class ParameterKind
{
    Float,
    Int,
    Bool,
    Trigger
};
DESCRIBE_ENUM(ParameterKind, Float, Int, Bool, Trigger)

enum class ConditionTest
{
    True,
    False,
    Above,
    Below,
    Equal,
    NotEqual,
    Set ///< A trigger that nobody used yet.
};
DESCRIBE_ENUM(ConditionTest, True, False, Above, Below, Equal, NotEqual, Set)

/// A value that code gives the animator, by which it chooses states and blends clips.
struct AnimationParameter
{
    std::string name;
    ParameterKind kind = ParameterKind::Float;
    float value = 0; ///< At the start; flags are 0 or 1.

    DESCRIBE(AnimationParameter, void, (name, kind, value))
};

struct ClipBlend;

/// What a blend shows when its parameter has the value: a clip, or another blend.
struct ClipBlendEntry
{
    float at = 0;
    Ref<AnimationClip> clip;
    std::shared_ptr<ClipBlend> blend;

    DESCRIBE(ClipBlendEntry, void, (at, clip, blend))
};

/// Clips mixed along a float parameter, each in step with the others.
struct ClipBlend
{
    std::string parameter;
    std::vector<ClipBlendEntry> entries;

    DESCRIBE(ClipBlend, void, (parameter, entries))
};

/// Something that acts while a state plays. Every animator has copies of its own.
class StateBehaviour
{
public:
    virtual ~StateBehaviour() = default;
    virtual void OnStateEnter(Animator&, int /*layer*/) {}
    virtual void OnStateUpdate(Animator&, int /*layer*/) {}
    virtual void OnStateExit(Animator&, int /*layer*/) {}

    DESCRIBE(StateBehaviour, void, ())
};

/// A clip or a blend that plays until a transition leads elsewhere. Without either it lasts a second and
/// loops.
struct AnimationState
{
    std::string name;
    Ref<AnimationClip> clip;
    std::shared_ptr<ClipBlend> blend;
    float speed = 1;
    std::vector<std::shared_ptr<StateBehaviour>> behaviours;

    DESCRIBE(AnimationState, void, (name, clip, blend, speed, behaviours))
};

struct TransitionCondition
{
    std::string parameter;
    ConditionTest test = ConditionTest::True;
    float value = 0;

    DESCRIBE(TransitionCondition, void, (parameter, test, value))
};

/// Leads from one state to another when all its conditions hold.
struct AnimationTransition
{
    std::string from; ///< Empty: from any state.
    std::string to;
    std::string userName; ///< By which code recognises it while it runs.
    float seconds = 0;
    float exitTime = -1; ///< How much of the state must have played, in runs of its clip; -1: doesn't matter.
    std::vector<TransitionCondition> conditions;

    DESCRIBE(AnimationTransition, void, (from, to, userName, seconds, exitTime, conditions))
};

/// States of which one plays at a time. Later layers write over earlier ones, or add to them.
struct AnimationLayer
{
    std::string name = "Base";
    float weight = 1;
    std::string weightParameter;                  ///< A float that is the weight, in place of the number.
    bool additive = false;                        ///< Adds how far a clip has moved from its own start.
    std::vector<AnimationState> states;           ///< It starts with the first.
    std::vector<AnimationTransition> transitions; ///< Tried in order.

    DESCRIBE(AnimationLayer, void, (name, weight, weightParameter, additive, states, transitions))
};

/// What an animator plays, and when. It isn't changed any more once something plays it.
class AnimationController : public Asset
{
public:
    std::vector<AnimationParameter> parameters;
    std::vector<AnimationLayer> layers;

    /// For the animators: the same, ready to be played.
    const std::shared_ptr<const struct AnimationPlan>& Plan() const;

private:
    mutable std::shared_ptr<const AnimationPlan> plan;

    DESCRIBE(AnimationController, Asset, (parameters, layers))
};

}
