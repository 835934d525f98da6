#pragma once
#include "engine/animation/AnimationPlan.h"

namespace engine {

/// The clips that a state shows at the moment, and how much each of them counts.
class ClipMix
{
public:
    void Set(const AnimationPlan::Motion& motion, const std::vector<float>& parameters);

    struct Share
    {
        int clip; ///< Of the plan, or -1 for none, which moves nothing.
        float weight;
    };
    const std::vector<Share>& Shares() const { return shares; }
    /// In seconds.
    float Length(const AnimationPlan& plan) const;
    /// The mix over another pose. Where one of the clips moves nothing, that pose takes its part.
    void Sample(const AnimationPlan& plan, double time, const Pose& below, Pose& pose);
    /// The steps of the clip that counts most.
    void Choose(const AnimationPlan& plan, double time, std::vector<const Argument*>& steps) const;

private:
    void Gather(const AnimationPlan::Motion& motion, const std::vector<float>& parameters, float weight);

    std::vector<Share> shares;
    Pose single;
};

}
