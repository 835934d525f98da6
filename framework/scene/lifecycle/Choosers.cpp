// One of several: by chance, by number, or in turn.
#include "framework/saves/SavableAssets.h"
#include "framework/saves/random/WeightedRandomizer.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/Events.h"

namespace framework {

/// Toolbox: Chooses one of several things by chance whenever it is enabled, and tells scenes which.
class RandomChooseObject : public Component
{
public:
    std::vector<Ref<EngineObject>> choices;
    bool ignoreSceneObjectInactiveSelf = false;
    bool ignoreSceneObjectInactiveInHierarchy = false;
    WeightedRandomizerMemorySettings randomizerMemorySettings;
    bool chooseOnAwake = true;
    ObjectEvent onChoose;

    void ChooseRandomly()
    {
        // Built anew for each draw, so that it sees the choices and their activity as they are
        // now.
        WeightedRandomizer<Ref<EngineObject>> randomizer(randomizerMemorySettings);
        for (const Ref<EngineObject>& choice : choices)
            if (choice && IsAllowed(*choice))
                randomizer.Add(choice, 1, choice->Name());
        // If nothing is left to choose from, no event is raised.
        if (randomizer.Count() > 0)
            onChoose.Raise(randomizer.GetRandomElement());
    }
    void RemoveChoice(EngineObject* choice)
    {
        // Takes out all entries of the object, also if it is listed more than once.
        std::erase_if(choices, [choice](const auto& each) { return each.Get() == choice; });
    }

    void OnEnable() override
    {
        if (chooseOnAwake)
            ChooseRandomly();
    }

private:
    bool IsAllowed(const EngineObject& choice) const
    {
        const auto* thing = choice.As<SceneObject>();
        // Things that are not scene objects pass in any case. An active object below an inactive
        // parent passes the first test and is refused by the second, if that flag is set.
        return !thing ||
            ((thing->Active() || !ignoreSceneObjectInactiveSelf) &&
                (thing->ActiveInHierarchy() || !ignoreSceneObjectInactiveInHierarchy));
    }

    DESCRIBE(RandomChooseObject, Component,
        (choices, ignoreSceneObjectInactiveSelf, ignoreSceneObjectInactiveInHierarchy,
            randomizerMemorySettings, chooseOnAwake, onChoose),
        (ChooseRandomly, RemoveChoice))
};

/// Lets only one of its children be active: the one that was switched on last.
class ExclusiveChildActivation : public Component
{
public:
    bool editModeOnly = false; ///< Then several may be active in the game, until one is chosen.
    bool activeChildrenOnDisable = false;
    WeightedRandomizerMemorySettings randomizerMemorySettings;

    /// Counts on from the first child beyond the last one.
    void ActivateChildAt(int index)
    {
        const int count = object->ChildCount();
        if (count == 0)
            return;
        // The remainder of a negative number is negative, hence the added count. With 3 children,
        // index 3 gives 0, and -1 gives -1 + 3 = 2. Setting lastActiveChild here also keeps
        // OnFrame from taking the child for a newcomer.
        lastActiveChild = object->Child((index % count + count) % count);
        lastActiveChild->Active(true);
        for (SceneObject* child : object->Children())
            if (child != lastActiveChild)
                child->Active(false);
    }
    void ActivateChildAt(float index) { ActivateChildAt(RoundToInt(index)); }
    void ActivateChildAt(NumberBehaviour* index)
    {
        if (index)
            ActivateChildAt(index->ValueAsFloat());
    }
    void ActivateChildAt(SavableIntAsset* index)
    {
        if (index)
            ActivateChildAt(index->Value());
    }
    void ActivateNextChild()
    {
        int next = 0;
        // Runs backwards, so the first active child has the last word. If children 1 and 3 of 4
        // are active, next becomes 4 and then 2. With none active it stays 0, and behind the last
        // child ActivateChildAt wraps it round to 0.
        for (int i = object->ChildCount() - 1; i >= 0; --i)
            if (object->Child(i)->Active())
                next = i + 1;
        ActivateChildAt(next);
    }
    void RandomizeActiveChild()
    {
        WeightedRandomizer<int> randomizer(randomizerMemorySettings);
        for (int i = 0; i < object->ChildCount(); ++i)
            randomizer.Add(i, 1);
        ActivateChildAt(randomizer.GetRandomElement());
    }
    void RandomizeActiveChildExcludingLast()
    {
        const int others = object->ChildCount() - 1;
        // Without a last child, or with no other to change to, the plain draw has to do.
        if (!lastActiveChild || others <= 0) {
            RandomizeActiveChild();
            return;
        }
        const int drawn = Random::Range(0, others);
        // Leaves a gap at the last child's place: with 4 children and the last one at 1, the draws
        // 0, 1 and 2 become 0, 2 and 3.
        ActivateChildAt(drawn < lastActiveChild->SiblingIndex() ? drawn : drawn + 1);
    }

    void OnFrame() override
    {
        if (editModeOnly)
            return;
        // Finds children that others have switched on directly. If A was the last and both B and C
        // come on in one frame, A goes off for B and then B for C, so the later sibling wins.
        for (int i = 0; i < object->ChildCount(); ++i) {
            SceneObject* child = object->Child(i);
            if (!child->Active() || child == lastActiveChild)
                continue;
            if (lastActiveChild)
                lastActiveChild->Active(false);
            lastActiveChild = child;
        }
    }
    void OnDisable() override
    {
        // Runs while this component no longer watches, so the children can all stay active.
        if (activeChildrenOnDisable && !editModeOnly)
            for (SceneObject* child : object->Children())
                child->Active(true);
    }

private:
    // Empty until a child has been chosen or found active. It is kept even when that child is
    // switched off, so switching it on again counts as no change.
    Ref<SceneObject> lastActiveChild;

    DESCRIBE(ExclusiveChildActivation, Component,
        (editModeOnly, activeChildrenOnDisable, randomizerMemorySettings),
        ((void(int))ActivateChildAt, (void(float))ActivateChildAt, (void(NumberBehaviour*))ActivateChildAt,
            (void(SavableIntAsset*))ActivateChildAt, ActivateNextChild, RandomizeActiveChild,
            RandomizeActiveChildExcludingLast))
};

}
