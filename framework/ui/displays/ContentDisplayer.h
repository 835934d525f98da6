// Shows one thing of the game, its content, through a tree of small displayers: one shows its name, another
// its picture, and the root above them all is told what to show.
#pragma once
#include "framework/languages/TextDisplayer.h"
#include "framework/ui/displays/TextureDisplayer.h"
#include "framework/wiring/GetOrAdd.h"
#include "framework/wiring/agents/Held.h"

namespace framework {

/// Shows something about the content.
template<class T>
class ContentDisplayerChildBehavior : public Component
{
public:
    virtual void UpdateDisplay(Held<T> content) = 0;

    DESCRIBE(ContentDisplayerChildBehavior, Component, ())
};

/// Holds the content and hands it on to all displayers on its object and below.
template<class T>
class ContentDisplayerRootBehavior : public ContentDisplayerChildBehavior<T>
{
public:
    using Child = ContentDisplayerChildBehavior<T>;

    Event<ContentDisplayerRootBehavior*, Held<T>> DisplayUpdated;
    /// With the content before and the new one.
    Event<ContentDisplayerRootBehavior*, Held<T>, Held<T>> ContentChanged;

    Held<T> Content() const { return content; }
    void Content(Held<T> value)
    {
        if (IsSame(value, content))
            return;
        const Held<T> previous = std::exchange(content, value);
        ContentChanged.Raise(this, previous, value);
    }

    void UpdateDisplay(Held<T> newContent) override
    {
        Content(newContent);
        for (const Ref<Child>& child : Children())
            if (child)
                child->UpdateDisplay(content);
        DisplayUpdated.Raise(this, newContent);
    }
    void UpdateDisplayOfCurrentContent() { UpdateDisplay(content); }

    /// Those that are there at the first question, for good.
    const std::vector<Ref<Child>>& Children()
    {
        if (!children) {
            children.emplace();
            this->object->template EachBelow<Child>([this](Child& child) { AddChild(child); }, true);
        }
        return *children;
    }
    template<class U>
    Ref<U> FindChild()
    {
        for (const Ref<Child>& child : Children())
            if (U* found = child ? child->template As<U>() : nullptr)
                return found;
        return {};
    }
    template<class U>
    std::vector<U*> FindChildren()
    {
        std::vector<U*> all;
        for (const Ref<Child>& child : Children())
            if (U* found = child ? child->template As<U>() : nullptr)
                all.push_back(found);
        return all;
    }

private:
    void AddChild(Child& child)
    {
        if (&child == this)
            return;
        if (child.object != this->object || !dynamic_cast<ContentDisplayerRootBehavior*>(&child))
            children->push_back(&child);
        else
            Log::Warning(this, "Several content roots on one object could update each other without end.");
    }

    Held<T> content;
    std::optional<std::vector<Ref<Child>>> children;

    DESCRIBE(
        ContentDisplayerRootBehavior, ContentDisplayerChildBehavior<T>, (), (UpdateDisplayOfCurrentContent))
};

/// Shows a text of the content.
template<class T>
class ContentTextPropertyDisplayer : public ContentDisplayerChildBehavior<T>
{
public:
    TextDisplayer& Displayer() { return GetOrAdd<GenericTextDisplayer>(displayer, *this); }
    void UpdateDisplay(Held<T> content) override { Displayer().Text(GetTextToDisplay(content)); }
    virtual std::string GetTextToDisplay(Held<T> content) = 0;

private:
    Ref<TextDisplayer> displayer;

    DESCRIBE(ContentTextPropertyDisplayer, ContentDisplayerChildBehavior<T>, ())
};

/// Shows a picture of the content.
template<class T>
class ContentTexturePropertyDisplayer : public ContentDisplayerChildBehavior<T>
{
public:
    bool displayNullTexture = false; ///< Else the last picture stays when there is none.
    Ref<TextureDisplayer> textureDisplayer;

    TextureDisplayer& Displayer() { return GetOrAdd<TextureDisplayer>(textureDisplayer, *this); }
    void UpdateDisplay(Held<T> content) override
    {
        Texture* texture = GetTextureToDisplay(content);
        if (texture || displayNullTexture)
            Displayer().Texture(texture);
    }
    virtual Texture* GetTextureToDisplay(Held<T> content) = 0;

    DESCRIBE(ContentTexturePropertyDisplayer, ContentDisplayerChildBehavior<T>,
        (displayNullTexture, textureDisplayer))
};

/// Toolbox: Shows some objects for contents that meet a condition, and others for those that don't.
template<class T>
class ContentGosActivatorOnCondition : public ContentDisplayerChildBehavior<T>
{
public:
    std::vector<Ref<SceneObject>> activeObjectsIfTrue;
    std::vector<Ref<SceneObject>> activeObjectsIfFalse;

    void UpdateDisplay(Held<T> content) override
    {
        const bool isMet = ContentHasMetCondition(content);
        Activate(activeObjectsIfTrue, isMet);
        Activate(activeObjectsIfFalse, !isMet);
    }
    virtual bool ContentHasMetCondition(Held<T> content) = 0;

private:
    static void Activate(const std::vector<Ref<SceneObject>>& objects, bool value)
    {
        for (const Ref<SceneObject>& object : objects)
            if (object)
                object->Active(value);
    }

    DESCRIBE(ContentGosActivatorOnCondition, ContentDisplayerChildBehavior<T>,
        (activeObjectsIfTrue, activeObjectsIfFalse))
};

}
