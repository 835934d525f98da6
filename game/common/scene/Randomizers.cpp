// Small components that leave something in a scene to chance.
#include "framework/languages/TextDisplayer.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/Lists.h"
#include "framework/wiring/Transforms.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Puts its object somewhere near a reference.
class PositionOffsetRandomizer : public Component
{
public:
    Ref<Transform> targetReferenceTransform; ///< None: itself, so that the offsets add up.
    RandomRangeFloat xOffsetRange, yOffsetRange, zOffsetRange;

    void RandomOffsetPosition()
    {
        transform->Position(Reference() +
            Vec3{xOffsetRange.RandomValue(), yOffsetRange.RandomValue(), zOffsetRange.RandomValue()});
    }
    void ResetToRefPosition() { transform->Position(Reference()); }
    void ClearLocalPosition() { transform->LocalPosition({}); }

private:
    Vec3 Reference() const
    {
        return (targetReferenceTransform ? targetReferenceTransform.Get() : transform)->Position();
    }

    DESCRIBE(PositionOffsetRandomizer, Component,
        (targetReferenceTransform, xOffsetRange, yOffsetRange, zOffsetRange),
        (RandomOffsetPosition, ResetToRefPosition, ClearLocalPosition))
};

/// Shows one of its children and hides the others.
class RandomActivateChild : public Component
{
public:
    static constexpr FormerName formerNames[] = {{"isActiveOnEnbale", "activateOnAwake"}};

    bool activateOnAwake = true; ///< Whenever it is enabled.

    void RandomActivate()
    {
        const std::vector<SceneObject*> children = object->Children();
        if (children.empty())
            Log::Warning(this, "{0} has no child, cannot random activate!", HierarchyName(transform));
        const SceneObject* chosen = GetRandomElement(children);
        for (SceneObject* child : children)
            child->Active(child == chosen);
    }

    void OnEnable() override
    {
        if (activateOnAwake)
            RandomActivate();
    }

    DESCRIBE(RandomActivateChild, Component, (activateOnAwake), (RandomActivate))
};

/// Toolbox: Shows one of some characters whenever it is enabled.
class RandomText : public Component
{
public:
    Ref<TextDisplayer> textDisplayer; ///< None: the one beside it.
    std::string availableChars;

    void OnEnable() override
    {
        if (!textDisplayer)
            textDisplayer = Get<TextDisplayer>();
        if (textDisplayer)
            textDisplayer->Text(availableChars.empty()
                    ? ""
                    : Strings::Encode(GetRandomElement(Strings::Decode(availableChars))));
    }

    DESCRIBE(RandomText, Component, (textDisplayer, availableChars))
};

}
