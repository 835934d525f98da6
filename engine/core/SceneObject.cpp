/*
 * Builds and rearranges the object tree, and keeps the sibling lists, the census used by searches
 * and the active state in step with it. `MakeQuietly` and `Attach` only build and enlist; `Make`,
 * `Add`, `SetParent` and `Active` also hand over to `Activation`, once the tree is consistent. An
 * object without a scene belongs to a template and stays out of the census until `SetScene` gives
 * it one. `attaching` must name the owner before a component is constructed.
 */
#include "engine/core/SceneObject.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/frame/Activation.h"
#include "engine/frame/Pass.h"

namespace engine {

SceneObject::SceneObject(SceneData* scene) : transform(MakeTransform()), scene(scene) {}
SceneObject::~SceneObject() = default;

// Every transform could be a rectangle; its class says so only once a part of the user interface needs it.
Transform* SceneObject::MakeTransform()
{
    // Runs while the first member is being initialised, so `name`, `components` and `scene` must
    // not be used here.
    attaching = this;
    return ObjectMaker::MakeAs<RectTransform>(TypeOf<Transform>());
}

RectTransform* SceneObject::BecomeRect()
{
    auto* rect = static_cast<RectTransform*>(transform);
    if (!rect->isRect) {
        // Taken out under the old class and listed again under the new one, so that the census
        // matches its type.
        if (scene)
            Census::Remove(*rect);
        ObjectMaker::ChangeType(*rect, TypeOf<RectTransform>());
        if (scene)
            Census::Add(*rect);
        rect->Begin();
    }
    return rect;
}

SceneObject* SceneObject::MakeIn(SceneData* scene)
{
    auto* object = ObjectMaker::Make<SceneObject>(scene);
    object->components.push_back(object->transform);
    if (scene)
        Census::Add(*object->transform);
    return object;
}

SceneObject* SceneObject::Make(std::string name, SceneObject* parent)
{
    SceneObject* object = MakeQuietly(parent, parent ? parent->scene : Scenes::ActiveData());
    object->name = std::move(name);
    Activation::Update(*object);
    return object;
}

SceneObject* SceneObject::MakeQuietly(SceneObject* parent, SceneData* scene)
{
    SceneObject* object = MakeIn(scene);
    object->parent = parent;
    // With neither parent nor scene this is a scratch list, so the caller must hold on to a
    // template's root.
    object->Siblings().push_back(object);
    return object;
}

void SceneObject::DeleteTree(SceneObject* root)
{
    for (SceneObject* child : root->children)
        DeleteTree(child);
    // The transform is among the components, so it goes here too. Nothing is taken out of a
    // parent's list.
    for (Component* component : root->components)
        delete component;
    delete root;
}

const std::string& SceneObject::Tag() const { return Tags::NameOf(tag); }

void SceneObject::Tag(std::string_view value)
{
    const int number = Tags::NumberOf(value);
    if (number == tag)
        return;
    // Unlisted under the old number before that is overwritten.
    if (scene)
        Census::RemoveTag(*this, tag);
    tag = number;
    if (scene)
        Census::AddTag(*this, tag);
}

void SceneObject::Layer(int value)
{
    if (value < 0 || value > 31)
        Log::Error(this, "there is no layer {0}", value);
    else
        layer = value;
}

void SceneObject::Active(bool value)
{
    if (active == value)
        return;
    active = value;
    Activation::Update(*this);
}

Scene SceneObject::Scene() const { return scene ? scene->Handle() : engine::Scene(); }

SceneObject* SceneObject::Root()
{
    SceneObject* root = this;
    while (root->parent)
        root = root->parent;
    return root;
}

bool SceneObject::IsBelow(const SceneObject* ancestor) const
{
    const SceneObject* object = this;
    while (object && object != ancestor)
        object = object->parent;
    return object;
}

// What was outside any scene begins to be found by searches.
void SceneObject::SetScene(SceneData* newScene)
{
    // Tested before `scene` is overwritten. A move from one scene to another enlists nothing
    // again.
    if (!scene) {
        Census::AddTag(*this, tag);
        for (Component* component : components)
            Enlist(*component);
    }
    scene = newScene;
    for (SceneObject* child : children)
        child->SetScene(newScene);
}

void SceneObject::SetParent(Transform* newParent, Keep keep)
{
    SetParent(newParent ? newParent->object : nullptr, keep);
}

void SceneObject::SetParent(SceneObject* newParent, Keep keep)
{
    if (newParent == parent || !IsAlive())
        return;
    // Refuses a parent below this object, which would close a ring, one no longer alive, and a mix
    // of template and scene.
    if (newParent && (newParent->IsBelow(this) || !newParent->IsAlive() || !newParent->scene != !scene)) {
        Log::Error(this, "can't be put under {0}", newParent->ToString());
        return;
    }
    const Vec3 position = transform->Position(), scale = transform->WorldScale();
    const Quat rotation = transform->Rotation();

    transform->Changed();
    // `Siblings` follows `parent` and `scene`, so the object leaves the old list before either
    // changes and joins the new one after both.
    std::erase(Siblings(), this);
    parent = newParent;
    // A kept object that becomes a root again returns to the kept set; others stay in their
    // present scene.
    SceneData* newScene = newParent ? newParent->scene : isKept ? Scenes::KeptData() : scene;
    if (newScene != scene)
        SetScene(newScene);
    Siblings().push_back(this);

    if (keep == Keep::WorldPose) {
        transform->PositionAndRotation(position, rotation);
        const Vec3 local = transform->LocalScale(), now = transform->WorldScale();
        // A world scale of 2 with local scale 2, moved under a parent of scale 4, becomes 8, so
        // the local one is set to 2 * 2 / 8 = 0.5. No factor can correct a 0.
        auto fit = [](float wanted, float own, float got) { return got == 0 ? 0 : own * wanted / got; };
        transform->LocalScale(
            {fit(scale.x, local.x, now.x), fit(scale.y, local.y, now.y), fit(scale.z, local.z, now.z)});
    }
    Activation::Update(*this);
}

std::vector<SceneObject*>& SceneObject::Siblings() const
{
    static std::vector<SceneObject*> templateRoots;
    // Cleared on each call, so a template's root finds no siblings and its index is 0.
    templateRoots.clear();
    return parent ? parent->children : scene ? scene->roots : templateRoots;
}

int SceneObject::SiblingIndex() const
{
    const auto& siblings = Siblings();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SiblingIndex(int value)
{
    auto& siblings = Siblings();
    std::erase(siblings, this);
    // The place is counted without the object itself: of A, B, C, moving A to 1 gives B, A, C, and
    // 9 puts it last.
    siblings.insert(siblings.begin() + std::clamp(value, 0, static_cast<int>(siblings.size())), this);
}

SceneObject* SceneObject::Child(std::string_view wanted) const
{
    for (SceneObject* child : children)
        if (child->name == wanted)
            return child;
    return nullptr;
}

Component* SceneObject::Attach(const TypeInfo& type)
{
    attaching = this;
    auto* component = static_cast<Component*>(ObjectMaker::Make(type));
    components.push_back(component);
    if (scene)
        Enlist(*component);
    return component;
}

void SceneObject::Enlist(Component& component)
{
    Census::Add(component);
    if (component.Type().Has(Hook::Gui))
        Passes::gui.Join(component);
}

Component* SceneObject::Add(const TypeInfo& type)
{
    // The transform exists from the start, so none is added; asking for a rectangle converts it.
    if (type.Is(TypeOf<Transform>()))
        return type.Is(TypeOf<RectTransform>()) ? BecomeRect() : transform;
    // Requirements are added first, with their own, so that the new component's hooks find them. A
    // derived class satisfies one too; an abstract one can't be made, so its absence is only
    // logged.
    for (auto required : type.required) {
        const TypeInfo& wanted = required();
        if (std::any_of(components.begin(), components.end(),
                [&](const Component* component) { return component->Type().Is(wanted); }))
            continue;
        if (wanted.isAbstract)
            Log::Error(this, "{0} needs some kind of {1} beside it", type.name, wanted.name);
        else
            Add(wanted);
    }
    Component* component = Attach(type);
    Activation::Added(*component);
    return component;
}

Component* SceneObject::Add(std::string_view name)
{
    const TypeInfo* type = Types::Find(name);
    // A class without `create` can't be constructed, so it is refused like an unknown name.
    if (!type || !type->Is(TypeOf<Component>()) || !type->create) {
        Log::Error(this, "there is no component class {0}", name);
        return nullptr;
    }
    return Add(*type);
}

}
