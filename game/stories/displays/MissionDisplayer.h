#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/Game.h"

namespace framework {
class ProgressBar;
class TemplateSpawner;
class TextDisplayer;
class TransitionManager;
}

namespace game {

class Mission;

using MissionEvent = BoundEvent<Mission*>;

/// Shows a running mission: what to do, how far it is, and whether it is done.
class MissionDisplayer : public AgentBehaviour<Mission>
{
public:
    Ref<TransitionManager> completedMark;
    Ref<TextDisplayer> descriptionDisplayer;
    Ref<ProgressBar> progressBar;
    MissionEvent onMissionChanged;

    game::Mission* Mission() const { return Actor(); }
    void Mission(game::Mission* value);

    /// It is done, but would be lost again if he didn't keep it so for a moment.
    static bool MustBeHeld(const game::Mission& mission);

    // Others may add a text each to the description.
    void SetAppendedDescription(const EngineObject* source, const std::string& text);
    void RemoveAppendedDescription(const EngineObject* source);
    bool ContainsAppendedDescriptionFromSource(const EngineObject* source) const;

    void UpdateActorForChildAgentBehaviours() { SetActorToChildren(true); }

    void OnStart() override { UpdateActorForChildAgentBehaviours(); }
    void OnFrame() override;

protected:
    void OnActorChanged(Ref<game::Mission> previous) override;

private:
    void UpdateDescription();

    struct Appended
    {
        uint32_t source;
        std::string text;
    };

    std::vector<Appended> appendedDescriptionDict;
    std::optional<size_t> shownDigest;

    DESCRIBE(MissionDisplayer, AgentBehaviour<game::Mission>,
        (completedMark, descriptionDisplayer, progressBar, onMissionChanged),
        ((void(game::Mission*))Mission, UpdateActorForChildAgentBehaviours))
};

/// Shows a mission of several children, with a line for each.
class MissionCompositeDisplayer : public MissionDisplayer
{
public:
    Ref<MissionDisplayer> defaultMissionDisplayerTemplate; ///< For children that name none.
    Ref<TemplateSpawner> displayerSpawner;

    Event<MissionCompositeDisplayer*> ChildDisplayersRebuilt;

    /// In the order of the children, whatever the order on the screen.
    const std::vector<Ref<MissionDisplayer>>& ChildMissionDisplayers() const
    {
        return childMissionDisplayers;
    }
    void RebuildChildDisplayers();

    /// Gives up unless all is done.
    void CompleteMission();
    /// Does nothing unless all is done.
    void TryToWinMission();
    /// Also does it if all was done a moment ago: something may have opened again just before he pressed.
    void WinMission();

    void OnEnable() override { RebuildChildDisplayers(); }
    void OnAfterFrame() override;

protected:
    void OnActorChanged(Ref<game::Mission> previous) override;

private:
    class MissionComposite* Composite() const;
    bool NeedsRebuild() const;
    void SortByPriority(MissionComposite& composite) const;

    std::vector<Ref<MissionDisplayer>> childMissionDisplayers;
    float lastFull = -1000; ///< When all was done.

    DESCRIBE(MissionCompositeDisplayer, MissionDisplayer, (defaultMissionDisplayerTemplate, displayerSpawner),
        (RebuildChildDisplayers, CompleteMission, TryToWinMission, WinMission, ChildMissionDisplayers))
};

}
