/*
 * Ties the paths and names of a plan to the real objects below an animator, and carries poses over
 * to them. Find looks everything up and notes the resting values in the lanes of a pose; Write
 * then puts a finished pose and the chosen steps into what was found. StoreFirst keeps the resting
 * values by name, so that a later Find with another plan can use them again. The lists of found
 * things run parallel to those of the plan, so Write needs the same plan that Find had.
 */
#include "engine/animation/MovedThings.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Reset.h"
#include <set>

namespace engine {

using Kind = ValueType::Kind;
using Numbers = std::array<float, 4>;

namespace {

// Kept for all animators together, so a second object that lacks the same thing stays silent until
// the next reset.
std::set<std::string> warned;
ResetAtStart reset{[] { warned.clear(); }};

// Goes down one name at a time: "Arm/Hand" looks for "Arm", then for "Hand" below it. An empty
// path is the object itself, and a missing child ends the walk with null.
SceneObject* FindPath(SceneObject* object, std::string_view path)
{
    while (object && !path.empty()) {
        const size_t slash = std::min(path.find('/'), path.size());
        object = object->Child(path.substr(0, slash));
        path.remove_prefix(std::min(slash + 1, path.size()));
    }
    return object;
}

Component* FindComponent(SceneObject* object, const TypeInfo& type)
{
    if (object)
        for (Component* component : object->Components())
            if (component->Type().Is(type))
                return component;
    return nullptr;
}

// Joins path, component and name, as the same name may occur on several components. The position
// of "Arm" becomes "Arm||position", with nothing between the bars where there is no component.
std::string KeyOf(const std::string& path, const TypeInfo* component, const std::string& name)
{
    return path + "|" + (component ? component->name : "") + "|" + name;
}

Numbers ReadMaterial(const AnimationPlan::Value& value, const Material* material)
{
    if (!material)
        return {};
    if (value.width == 1)
        return {material->Float(value.name)};
    if (value.type->kind == Kind::Color) {
        const Color color = material->Color(value.name);
        return {color.r, color.g, color.b, color.a};
    }
    const Vec4 vector = material->Vector(value.name);
    return {vector.x, vector.y, vector.z, vector.w};
}

void WriteMaterial(const AnimationPlan::Value& value, Material* material, Numbers numbers)
{
    const auto [x, y, z, w] = numbers;
    if (!material)
        return;
    if (value.width == 1)
        material->Float(value.name, x);
    else if (value.type->kind == Kind::Color)
        material->Color(value.name, {x, y, z, w});
    else
        material->Vector(value.name, {x, y, z, w});
}

Numbers Read(const AnimationPlan::Value& value, Component& component)
{
    // A value without a component belongs to a material. Find has looked for a Renderer in that
    // case, which makes the cast valid. Reading takes the shared material, while Write goes to the
    // renderer's own.
    if (!value.component)
        return ReadMaterial(value, static_cast<Renderer&>(component).SharedMaterial());
    Numbers numbers{};
    // The bytes are copied as they are, so a value has to fit into four floats.
    if (value.field)
        std::memcpy(&numbers, value.field->In(&component), value.type->size);
    else
        value.property->read(&component, &numbers);
    // The copied bytes are those of an int. They become a real float here, as a pose mixes
    // numbers: 3 turns into 3.0.
    if (value.type->kind == Kind::Int)
        numbers[0] = static_cast<float>(std::bit_cast<int>(numbers[0]));
    return numbers;
}

void Write(const AnimationPlan::Value& value, Component& component, Numbers numbers)
{
    if (!value.component) {
        WriteMaterial(value, static_cast<Renderer&>(component).OwnMaterial(), numbers);
        return;
    }
    // The way back from Read: a mixed 2.6 is rounded to 3, and the bits of that int are put in the
    // place of the float.
    if (value.type->kind == Kind::Int)
        numbers[0] = std::bit_cast<float>(static_cast<int>(std::lround(numbers[0])));
    // A setter goes before the bare field, so that whatever the component does on a change happens
    // here too.
    if (value.write)
        value.write->call(&component, &numbers);
    else
        std::memcpy(value.field->In(&component), &numbers, value.type->size);
}

// Strings are compared by their text, as equal ones may hold different pointers, and references by
// the id of their target. For the rest the bytes decide.
bool IsSame(const ValueType& type, const void* a, const void* b)
{
    if (type.kind == Kind::String)
        return *static_cast<const std::string*>(a) == *static_cast<const std::string*>(b);
    if (type.kind == Kind::Reference)
        return static_cast<const RefBase*>(a)->id == static_cast<const RefBase*>(b)->id;
    return std::memcmp(a, b, type.size) == 0;
}

void Write(const AnimationPlan::Step& step, EngineObject& thing, const Argument& value)
{
    // A step without a component switches the object itself on or off, and its value is a bool.
    if (!step.component) {
        static_cast<SceneObject&>(thing).Active(*static_cast<const bool*>(value.Value()));
        return;
    }
    void* place = step.field->In(&thing);
    // An unchanged value is not written, so a setter isn't called again in each frame of a long
    // step.
    if (IsSame(*step.type, place, value.Value()))
        return;
    if (step.write)
        step.write->call(&thing, value.Value());
    else
        step.type->assign(place, value.Value());
}

// Exactly, as slow movements consist of tiny ones.
bool Differ(Vec3 a, Vec3 b) { return a.x != b.x || a.y != b.y || a.z != b.z; }
bool Differ(Quat a, Quat b) { return a.x != b.x || a.y != b.y || a.z != b.z || a.w != b.w; }

void Write(const AnimationPlan::Mover& mover, Transform& transform, const Pose& pose)
{
    // Axes that the plan doesn't move keep what the transform has now, so code can go on setting
    // them. The flags 0 to 2 are for position and 3 to 5 for scale. A negative lane means that
    // nothing of the kind is moved.
    auto take = [&](int lane, int firstAxis, Vec3 now) {
        if (lane >= 0)
            for (int axis = 0; axis < 3; ++axis)
                if (mover.axes[firstAxis + axis])
                    now[axis] = pose[lane + axis];
        return now;
    };
    const Vec3 oldPosition = transform.LocalPosition(), position = take(mover.position, 0, oldPosition);
    const Quat oldRotation = transform.LocalRotation();
    // Rotation is taken whole, without flags for its axes, as the parts of a quaternion mean
    // nothing alone.
    const Quat rotation = mover.rotation >= 0 ? RotationAt(pose, mover.rotation) : oldRotation;
    if (Differ(position, oldPosition) || Differ(rotation, oldRotation))
        transform.LocalPositionAndRotation(position, rotation);
    if (mover.scale >= 0)
        if (const Vec3 old = transform.LocalScale(), scale = take(mover.scale, 3, old); Differ(scale, old))
            transform.LocalScale(scale);
}

}

void WarnOfMissing(const EngineObject& where, const std::string& kind, const std::string& name)
{
    if (warned.insert(kind + " " + name).second)
        Log::Warning(&where, "has no {0} {1}", kind, name);
}

// May be called again for another plan: what was found before is dropped, but what StoreFirst
// remembered stays.
void MovedThings::Find(SceneObject& object, const AnimationPlan& plan)
{
    movers.clear();
    values.clear();
    steps.clear();
    firstSteps.clear();
    first.assign(plan.lanes, 0.0f);
    // A remembered value wins over the present one. If a door rests at 0 and the previous plan has
    // left it at 0.7, the new plan still starts from 0. The floats behind now are read in a row,
    // so vectors and quaternions must hold theirs side by side.
    auto keep = [&](const std::string& key, int lane, int width, const float* now) {
        const auto known = remembered.find(key);
        if (lane >= 0)
            std::copy_n(known == remembered.end() ? now : known->second.data(), width, &first[lane]);
    };
    for (const AnimationPlan::Mover& mover : plan.movers) {
        SceneObject* found = FindPath(&object, mover.path);
        // Null is added for what is missing, since leaving it out would shift all later entries
        // against the plan.
        movers.push_back(found ? found->transform : nullptr);
        if (!found) {
            WarnOfMissing(object, "object below it called", mover.path);
            continue;
        }
        const Vec3 position = found->transform->LocalPosition(), scale = found->transform->LocalScale();
        const Quat rotation = found->transform->LocalRotation();
        keep(KeyOf(mover.path, nullptr, "position"), mover.position, 3, &position.x);
        keep(KeyOf(mover.path, nullptr, "rotation"), mover.rotation, 4, &rotation.x);
        keep(KeyOf(mover.path, nullptr, "scale"), mover.scale, 3, &scale.x);
    }
    for (const AnimationPlan::Value& value : plan.values) {
        const TypeInfo& type = value.component ? *value.component : TypeOf<Renderer>();
        Component* found = FindComponent(FindPath(&object, value.path), type);
        values.push_back(found);
        if (found)
            keep(KeyOf(value.path, value.component, value.name), value.lane, value.width,
                Read(value, *found).data());
        else
            WarnOfMissing(object, type.name, "at \"" + value.path + "\"");
    }
    for (const AnimationPlan::Step& step : plan.steps) {
        SceneObject* target = FindPath(&object, step.path);
        EngineObject* found = target;
        if (step.component)
            found = FindComponent(target, *step.component);
        steps.push_back(found);
        // Made even if nothing was found, so that firstSteps has an entry for each step of the
        // plan.
        Argument now(*step.type);
        if (!found)
            WarnOfMissing(
                object, step.component ? step.component->name : "object", "at \"" + step.path + "\"");
        else if (step.component)
            step.type->assign(now.Value(), step.field->In(found));
        else
            *static_cast<bool*>(now.Value()) = target->Active();
        const auto known = rememberedSteps.find(KeyOf(step.path, step.component, step.name));
        firstSteps.push_back(known == rememberedSteps.end() ? now : known->second);
    }
}

// Needs the plan with which Find ran, as the lanes in first are laid out by it.
void MovedThings::StoreFirst(const AnimationPlan& plan)
{
    if (!AreFound())
        return;
    auto keep = [&](const std::string& key, int lane, int width) {
        if (lane >= 0)
            std::copy_n(&first[lane], width, remembered[key].begin());
    };
    for (const AnimationPlan::Mover& mover : plan.movers) {
        keep(KeyOf(mover.path, nullptr, "position"), mover.position, 3);
        keep(KeyOf(mover.path, nullptr, "rotation"), mover.rotation, 4);
        keep(KeyOf(mover.path, nullptr, "scale"), mover.scale, 3);
    }
    for (const AnimationPlan::Value& value : plan.values)
        keep(KeyOf(value.path, value.component, value.name), value.lane, value.width);
    for (size_t i = 0; i < plan.steps.size(); ++i)
        rememberedSteps[KeyOf(plan.steps[i].path, plan.steps[i].component, plan.steps[i].name)] =
            firstSteps[i];
    // An empty pose makes AreFound false, so a second call does nothing until Find has run again.
    first.clear();
}

void MovedThings::Write(
    const AnimationPlan& plan, const Pose& pose, const std::vector<const Argument*>& chosen)
{
    // The member hides the free functions of the same name, which is why they are called with
    // their namespace.
    for (size_t i = 0; i < movers.size(); ++i)
        if (Transform* transform = movers[i])
            engine::Write(plan.movers[i], *transform, pose);
    for (size_t i = 0; i < values.size(); ++i) {
        Component* component = values[i];
        if (!component)
            continue;
        const AnimationPlan::Value& value = plan.values[i];
        const Numbers old = Read(value, *component);
        // Starts from the present value, so parts that aren't animated stay: with only the alpha
        // of a colour moved, the other three are written back as they were.
        Numbers now = old;
        for (int part = 0; part < value.width; ++part)
            if (value.parts[part])
                now[part] = pose[value.lane + part];
        if (now != old)
            engine::Write(value, *component, now);
    }
    // Needs an argument in chosen for each step that was found, in the order of the plan.
    for (size_t i = 0; i < steps.size(); ++i)
        if (EngineObject* thing = steps[i])
            engine::Write(plan.steps[i], *thing, *chosen[i]);
}

}
