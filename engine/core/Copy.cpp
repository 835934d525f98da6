/*
 * Copies a tree of scene objects in two passes. `BuildObjects` makes the objects, transforms and
 * bare components and notes each pair of source and copy; then `Build` fills the components
 * through `CopyFields`, where references to noted sources are turned to their copies and others
 * keep their target. The pairs stand in `copies`, which is shared by all steps of the copy under
 * way and searched through `marks`. The `Instantiate` functions set a pose where needed and call
 * `Wake` last, as it hands the copy to `Activation`.
 */
#include "engine/core/Copy.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/data/Origins.h"
#include "engine/frame/Activation.h"
#include "engine/types/BoundEvent.h"

namespace engine {

namespace {

using Kind = ValueType::Kind;

struct Copied
{
    const EngineObject* source;
    EngineObject* copy;
};
// What the copy under way consists of; each source's place tells where in the list it stands.
std::vector<Copied> copies;
// Indexed by a thing's place and not cleared between copies, so an entry can be left from an
// earlier one. A reader must check that it is below `copies.size()` and that the pair there really
// has the expected source.
uint32_t marks[Living::most];

void Note(const EngineObject& source, EngineObject& copy)
{
    marks[source.Place()] = static_cast<uint32_t>(copies.size());
    copies.push_back({&source, &copy});
    Origins::Copy(source, copy);
}

// The pointer may be that of an interface, which lies as far into the copy as into the source.
void Repoint(RefBase& reference)
{
    if (!reference.IsAlive() || copies.empty())
        return;
    const uint32_t mark = marks[reference.place];
    if (mark >= copies.size())
        return;
    const auto& [source, copy] = copies[mark];
    if (source->Place() != reference.place || source->Key() != reference.id)
        return;
    const auto* old = reinterpret_cast<const char*>(source);
    reference.thing = reinterpret_cast<char*>(copy) + (static_cast<char*>(reference.thing) - old);
    reference.place = copy->Place();
    reference.id = copy->Key();
}

void Repoint(AnyRef& any)
{
    EngineObject* thing = any.Object();
    if (thing && marks[thing->Place()] < copies.size() && copies[marks[thing->Place()]].source == thing)
        any = copies[marks[thing->Place()]].copy;
}

void CopyValue(const ValueType& type, void* to, const void* from);

// The record is made as its exact type, so the fields of a derived one aren't lost. Two fields
// that share one record get a copy each.
void CopyShared(const ValueType& type, void* to, const void* from)
{
    const void* record = type.at(const_cast<void*>(from), 0);
    if (!record) {
        type.share(to, nullptr);
        return;
    }
    const TypeInfo& exact = type.Type().Exact(record);
    std::shared_ptr<void> copy = exact.createShared();
    CopyFields(exact, copy.get(), record);
    type.share(to, std::move(copy));
}

void CopyList(const ValueType& type, void* to, const void* from)
{
    const size_t count = type.count(from);
    type.resize(to, count);
    for (size_t i = 0; i < count; ++i)
        CopyValue(*type.element, type.at(to, i), type.at(const_cast<void*>(from), i));
}

void CopyEvent(void* to, const void* from)
{
    auto& calls = static_cast<BoundEventBase*>(to)->calls;
    calls = static_cast<const BoundEventBase*>(from)->calls;
    for (BoundCall& call : calls) {
        Repoint(call.target);
        const ValueType* type = call.constant.Type();
        // The calls came over as a whole, so a constant that refers into the tree still aims at
        // the source. These kinds are copied anew to be repointed, while others stay as assigned.
        if (type &&
            (type->kind == Kind::Reference || type->kind == Kind::AnyReference ||
                type->kind == Kind::AnyValue))
        {
            Argument own(*type);
            CopyValue(*type, own.Value(), call.constant.Value());
            call.constant = std::move(own);
        }
    }
}

void CopyValue(const ValueType& type, void* to, const void* from)
{
    switch (type.kind) {
    case Kind::Record:
        CopyFields(type.Type(), to, from);
        break;
    case Kind::SharedRecord:
        CopyShared(type, to, from);
        break;
    case Kind::List:
        CopyList(type, to, from);
        break;
    case Kind::Event:
        CopyEvent(to, from);
        break;
    case Kind::Reference:
        std::memcpy(to, from, sizeof(RefBase));
        Repoint(*static_cast<RefBase*>(to));
        break;
    case Kind::AnyReference:
        type.assign(to, from);
        Repoint(*static_cast<AnyRef*>(to));
        break;
    case Kind::AnyValue:
        type.assign(to, from);
        if (const AnyRef* thing = static_cast<const AnyValue*>(from)->If<AnyRef>()) {
            AnyRef own = *thing;
            Repoint(own);
            *static_cast<AnyValue*>(to) = own;
        }
        break;
    default:
        type.assign(to, from);
    }
}

const CopyPlan& PlanOf(const TypeInfo& type)
{
    if (type.copyPlan)
        return *type.copyPlan;
    auto plan = std::make_unique<CopyPlan>();
    for (const Field& field : type.fields) {
        // References are kept out of the runs even when plain, as they must pass through
        // `Repoint`.
        if (!field.value->isPlain || field.value->kind == Kind::Reference ||
            field.value->kind == Kind::AnyReference) {
            plan->others.push_back(field);
            continue;
        }
        // Fields that touch become one `memcpy`: sizes 4, 4 and 8 at offsets 16, 20 and 24 make a
        // run of 16 bytes. It ends at 32, so a plain field at 36 starts the next run.
        if (!plan->runs.empty() && plan->runs.back().offset + plan->runs.back().size == field.offset)
            plan->runs.back().size += field.value->size;
        else
            plan->runs.push_back({field.offset, field.value->size});
    }
    type.copyPlan = std::move(plan);
    return *type.copyPlan;
}

}

void CopyFields(const TypeInfo& type, void* to, const void* from)
{
    // Runs on the source itself before its fields are read, so what it writes there is copied too.
    // Its counterpart runs on the copy once all fields are in.
    if (type.beforeSerialize)
        type.beforeSerialize(const_cast<void*>(from));
    const CopyPlan& plan = PlanOf(type);
    for (const CopyPlan::Run& run : plan.runs)
        std::memcpy(
            static_cast<char*>(to) + run.offset, static_cast<const char*>(from) + run.offset, run.size);
    for (const Field& field : plan.others)
        CopyValue(*field.value, field.In(to), field.In(from));
    if (type.afterDeserialize)
        type.afterDeserialize(to);
}

void TreeCopy::CopyTransform(const RectTransform& from, RectTransform& to)
{
    if (from.isRect && !to.isRect)
        to.object->BecomeRect();
    to.localPosition = from.localPosition;
    to.localRotation = from.localRotation;
    to.localScale = from.localScale;
    to.anchorMin = from.anchorMin;
    to.anchorMax = from.anchorMax;
    to.pivot = from.pivot;
    to.anchoredPosition = from.anchoredPosition;
    to.sizeDelta = from.sizeDelta;
}

SceneObject* TreeCopy::BuildObjects(const SceneObject& source, SceneObject* parent, SceneData* scene)
{
    SceneObject* copy = SceneObject::MakeIn(scene);
    copy->name = source.name;
    copy->layer = source.layer;
    copy->active = source.active;
    copy->isStatic = source.isStatic;
    copy->tag = source.tag;
    if (scene && copy->tag)
        Census::AddTag(*copy, copy->tag);
    copy->parent = parent;
    CopyTransform(
        static_cast<const RectTransform&>(*source.transform), static_cast<RectTransform&>(*copy->transform));
    Note(source, *copy);
    Note(*source.transform, *copy->transform);

    copy->components.reserve(source.components.size());
    // Starts at 1, as the transform is already made and noted above. The components attached here
    // are still bare: their fields wait for `Build`.
    for (size_t i = 1; i < source.components.size(); ++i)
        Note(*source.components[i], *copy->Attach(source.components[i]->Type()));
    copy->children.reserve(source.children.size());
    for (const SceneObject* child : source.children)
        BuildObjects(*child, copy, scene);
    copy->Siblings().push_back(copy); // Not before, as its parent may be part of the source.
    return copy;
}

SceneObject* TreeCopy::Build(const SceneObject& source, SceneObject* parent, Where where)
{
    // A parent decides the scene, even if it has none itself; `where` counts only without a
    // parent.
    SceneData* scene = parent ? parent->scene : where == Where::Scene ? Scenes::ActiveData() : nullptr;
    std::vector<Copied> outer;
    // A hook below may start another copy, so the list of the outer one is set aside and put back
    // at the end. `spare` keeps the storage from one copy to the next.
    outer.swap(copies);
    static std::vector<Copied> spare;
    copies.swap(spare);

    SceneObject* copy = BuildObjects(source, parent, scene);
    // Starts only when the whole tree is noted, since the first component may refer to the last
    // one.
    for (size_t i = 0; i < copies.size(); ++i) {
        const auto& [from, to] = copies[i];
        const TypeInfo& type = to->Type();
        if (!type.Is(TypeOf<Component>()) || type.Is(TypeOf<Transform>()))
            continue;
        // Both begin with the engine thing, so the component's address is that of its fields.
        CopyFields(type, to, from);
        static_cast<Component*>(to)->OnCopied(*static_cast<const Component*>(from));
    }
    copies.clear();
    spare.swap(copies);
    copies.swap(outer);
    return copy;
}

static SceneObject* Wake(SceneObject* copy)
{
    copy->Name(copy->Name() + " (copy)");
    Activation::Update(*copy);
    return copy;
}

SceneObject* Instantiate(const SceneObject* source)
{
    if (!source)
        return nullptr;
    SceneObject* copy = TreeCopy::Build(*source, nullptr);
    // The copy has the source's local pose but no parent, so it needs the world pose: a local x of
    // 1 under an unturned, unscaled parent at x 10 must become 11.
    copy->transform->PositionAndRotation(source->transform->Position(), source->transform->Rotation());
    return Wake(copy);
}

SceneObject* Instantiate(const SceneObject* source, SceneObject* parent)
{
    if (!parent || !source)
        return Instantiate(source);
    // The local pose is kept here: a local x of 1 under such a parent at x 20 puts the copy at 21.
    return Wake(TreeCopy::Build(*source, parent));
}

SceneObject* Instantiate(const SceneObject* source, Vec3 position, Quat rotation, SceneObject* parent)
{
    if (!source)
        return nullptr;
    SceneObject* copy = TreeCopy::Build(*source, parent);
    // Set before `Wake`, so that hooks run by the activation find the copy in its final place.
    copy->transform->PositionAndRotation(position, rotation);
    return Wake(copy);
}

}
