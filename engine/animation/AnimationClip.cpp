#include "engine/animation/AnimationClip.h"
#include "engine/animation/MovedThings.h"

namespace engine {

void AnimationClip::Pose(SceneObject* object, float normalizedTime)
{
    if (!object)
        return;
    const AnimationPlan plan(*this);
    MovedThings things;
    things.Find(*object, plan);
    engine::Pose pose = things.First();
    std::vector<const Argument*> steps;
    for (const Argument& step : things.FirstSteps())
        steps.push_back(&step);
    plan.clips[0].Sample(normalizedTime, pose);
    plan.clips[0].Choose(normalizedTime, steps);
    things.Write(plan, pose, steps);
}

}
