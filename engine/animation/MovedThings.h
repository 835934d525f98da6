#pragma once
#include "engine/animation/AnimationPlan.h"
#include "engine/core/Component.h"

namespace engine {

/// What a plan moves below an object, and how it was before anything moved it.
class MovedThings
{
public:
    void Find(SceneObject& object, const AnimationPlan& plan);
    bool AreFound() const { return !first.empty(); }
    /// Before another plan moves the same object: what is on its way now isn't taken for resting then.
    void StoreFirst(const AnimationPlan& plan);

    const Pose& First() const { return first; }
    const std::vector<Argument>& FirstSteps() const { return firstSteps; }
    void Write(const AnimationPlan& plan, const Pose& pose, const std::vector<const Argument*>& steps);

private:
    std::vector<Ref<Transform>> movers;
    std::vector<Ref<Component>> values;
    std::vector<Ref<EngineObject>> steps;
    Pose first;
    std::vector<Argument> firstSteps;
    std::map<std::string, std::array<float, 4>> remembered;
    std::map<std::string, Argument> rememberedSteps;
};

/// Warns of something that an animator lacks, once for each name.
void WarnOfMissing(const EngineObject& where, const std::string& kind, const std::string& name);

}
