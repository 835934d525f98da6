/*
 * Poses an object by a clip without an animator, and checks a clip's file for names that don't
 * exist. Posing builds a plan of this one clip, reads how the things are now, samples over that
 * and writes all back.
 */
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
    // These point to the present values; Choose puts pointers into the plan in their place, so
    // both must live until Write.
    for (const Argument& step : things.FirstSteps())
        steps.push_back(&step);
    plan.clips[0].Sample(normalizedTime, pose);
    plan.clips[0].Choose(normalizedTime, steps);
    things.Write(plan, pose, steps);
}

void AnimationClip::Check(const YamlNode& file, FileErrors& errors) const
{
    for (const char* list : {"curves", "steps"}) {
        const YamlNode* tracks = file.Find(list);
        for (const YamlNode& track : tracks ? tracks->children : std::vector<YamlNode>()) {
            const YamlNode *component = track.Find("component"), *field = track.Find("field");
            if (!component || !field || component->text.empty() || component->text == "Material")
                continue;
            const TypeInfo* type = Types::Find(component->text);
            // For "color.r" the field to look for is "color".
            const std::string name = field->text.substr(0, field->text.find('.'));
            if (!type)
                errors.Add(*component, "there is no component " + component->text);
            else if (!type->FindField(name) && !type->FindProperty(name))
                errors.Add(*field, type->name + " has no field " + name);
        }
    }
}

}
