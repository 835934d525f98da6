/*
 * Flattens a tree of blended motions into a list of clips with weights, then uses that list for
 * length, pose and steps. Set has to come first and again when parameters change, since the other
 * methods read only the stored shares.
 */
#include "engine/animation/ClipMix.h"

namespace engine {

void ClipMix::Set(const AnimationPlan::Motion& motion, const std::vector<float>& parameters)
{
    shares.clear();
    Gather(motion, parameters, 1);
}

void ClipMix::Gather(const AnimationPlan::Motion& motion, const std::vector<float>& parameters, float weight)
{
    const auto& entries = motion.entries;
    if (weight <= 0)
        return;
    if (entries.empty()) {
        shares.push_back({motion.clip, weight});
        return;
    }
    const float value = motion.parameter < 0 ? 0 : parameters[motion.parameter];
    size_t next = 0;
    // Entries have to be sorted by their threshold. With 0, 1 and 3 and a value of 2, next ends at
    // the 3 and the share is (2 - 1) / (3 - 1) = 0.5. Equal thresholds are passed together, so the
    // divisor isn't 0.
    while (next < entries.size() && entries[next].at <= value)
        ++next;
    if (next == 0 || next == entries.size()) {
        Gather(entries[next ? next - 1 : 0].motion, parameters, weight);
        return;
    }
    const float share = (value - entries[next - 1].at) / (entries[next].at - entries[next - 1].at);
    Gather(entries[next - 1].motion, parameters, weight * (1 - share));
    Gather(entries[next].motion, parameters, weight * share);
}

float ClipMix::Length(const AnimationPlan& plan) const
{
    float length = 0;
    // An average by weight, in which no clip counts as one second: 2 seconds at 0.25 and 4 at 0.75
    // give 3.5.
    for (const auto& [clip, weight] : shares)
        length += weight * (clip < 0 ? 1 : plan.clips[clip].Length());
    return length;
}

void ClipMix::Sample(const AnimationPlan& plan, double time, const Pose& below, Pose& pose)
{
    pose = below;
    float sum = 0;
    for (const auto& [clip, weight] : shares) {
        sum += weight;
        if (sum == weight) {
            if (clip >= 0)
                plan.clips[clip].Sample(time, pose);
            continue;
        }
        single = below;
        if (clip >= 0)
            plan.clips[clip].Sample(time, single);
        // A running average. Weights 0.5, 0.25 and 0.25 mix the second clip in at 1/3 and the
        // third at 1/4, which leaves each with its own weight. Pose and below must be different
        // objects, as below is read again for each further clip.
        Mix(pose, single, weight / sum, plan.rotations);
    }
}

void ClipMix::Choose(const AnimationPlan& plan, double time, std::vector<const Argument*>& steps) const
{
    if (steps.empty() || shares.empty())
        return;
    // Steps can't be mixed, so one clip decides; of equal weights the one gathered first does.
    const Share& most = *std::max_element(
        shares.begin(), shares.end(), [](const Share& a, const Share& b) { return a.weight < b.weight; });
    if (most.clip >= 0)
        plan.clips[most.clip].Choose(time, steps);
}

}
