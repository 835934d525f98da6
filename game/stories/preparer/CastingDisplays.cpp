// What the player is shown while he casts a role.
#include "framework/languages/TextDisplayer.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/TransitionManager.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolAddHashtag.h"
#include "game/entities/GameEntity.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

/// Lists what will have to be done with the prop that is being cast.
class GameMissionPreparerCandidateMissionsDisplayer : public Component
{
    using Self = GameMissionPreparerCandidateMissionsDisplayer;

public:
    Ref<GameMissionPreparer> preparer;
    // Shown only when there are more texts than maxDisplayersCount.
    Ref<SceneObject> hasMoreHint;
    int maxDisplayersCount = 3;
    Ref<TransitionManager> rootTransition;
    Ref<TemplateSpawner> displayerSpawner;

    void OnEnable() override
    {
        // Without a preparer there is nothing to list, so the language isn't listened to either.
        if (!preparer)
            return;
        preparer->onPlaceNoteHashtagStarted.Add(this, &Self::Show);
        preparer->onPlaceNoteHashtagFinished.Add(this, &Self::Hide);
        Localization::LanguageChanged.Add(this, &Self::OnLanguageChanged);
    }
    void OnDisable() override
    {
        if (preparer) {
            preparer->onPlaceNoteHashtagStarted.Remove(this, &Self::Show);
            preparer->onPlaceNoteHashtagFinished.Remove(this, &Self::Hide);
        }
        // Outside the check on purpose: the preparer may be gone by now, but the language event
        // outlives it and must not keep calling this.
        Localization::LanguageChanged.Remove(this, &Self::OnLanguageChanged);
    }

private:
    void Show()
    {
        StoryMissionDesign* design = GameMissionController::DesignInScene();
        // Leaves the list and the transition as they are when no card is chosen or nothing is
        // being prepared.
        if (!design || !preparer->PreparingInfo())
            return;
        const std::vector<std::string> texts = design->GetRelatedDesignsGroupTextsForObjectiveDesign(
            preparer->PreparingInfo()->objectiveDesign, true);
        // The lines are filled before the transition starts, so it doesn't open on those of the
        // previous prop.
        if (displayerSpawner)
            List(texts);
        // An empty list moves the panel out rather than showing it blank.
        if (rootTransition)
            rootTransition->IsStateIn(!texts.empty());
    }

    void List(const std::vector<std::string>& texts)
    {
        // The member is emptied before the old lines are discarded, so it holds only new ones
        // afterwards. Lines that are already gone are skipped.
        for (SceneObject* displayer : std::exchange(displayers, {}))
            if (displayer)
                Discard(displayer);
        // With five texts and a maximum of three, the first three get a line and the hint is
        // shown; with exactly three texts the hint is hidden. If a spawn fails, its text is left
        // out and the next one is tried.
        for (int i = 0; i < std::ssize(texts) && i < maxDisplayersCount; ++i)
            if (SceneObject* displayer = displayerSpawner->Spawn()) {
                // Kept before its text is looked for, so that even one without a text displayer is
                // discarded next time.
                displayers.push_back(displayer);
                if (GenericTextDisplayer* line = displayer->GetBelow<GenericTextDisplayer>())
                    line->Text(texts[i]);
            }
        if (hasMoreHint)
            hasMoreHint->Active(std::ssize(texts) > maxDisplayersCount);
    }

    // The lines stay in place while the panel goes out; the next List discards them.
    void Hide()
    {
        if (rootTransition)
            rootTransition->TransitionOut();
    }

    void OnLanguageChanged(LocalizationLanguageTypes, LocalizationLanguageTypes)
    {
        // Show would bring the panel in, so a language change is ignored while it is out. Its next
        // Show fetches the texts afresh anyway.
        if (rootTransition && !rootTransition->IsOutOrUnkown())
            Show();
    }

    std::vector<Ref<SceneObject>> displayers;

    DESCRIBE(GameMissionPreparerCandidateMissionsDisplayer, Component,
        (preparer, hasMoreHint, maxDisplayersCount, rootTransition, displayerSpawner))
};

/// Looks closely at the prop while the player is asked whether he means it.
class GameMissionPreparerCameraRigController : public Component
{
    using Self = GameMissionPreparerCameraRigController;

public:
    Ref<GameEntitiesFocusCameraRig> focusCameraRig;

    // Null if there is no rig or the rig has no transition; Focus then moves nothing.
    TransitionManager* FocusCameraRigTransition() const
    {
        return focusCameraRig ? focusCameraRig->Get<TransitionManager>().Get() : nullptr;
    }

    void OnEnable() override
    {
        // The placer is looked up only here. One that appears later isn't heard until this is
        // enabled again.
        if (PropPlacer* placer = PropPlacer::Instance()) {
            placer->onConfirmStart.Add(this, &Self::OnConfirmStart);
            placer->onConfirmed.Add(this, &Self::OnConfirmed);
        }
    }
    void OnDisable() override
    {
        if (PropPlacer* placer = PropPlacer::Instance()) {
            placer->onConfirmStart.Remove(this, &Self::OnConfirmStart);
            placer->onConfirmed.Remove(this, &Self::OnConfirmed);
        }
        // Ends the close look, since onConfirmed can no longer do it once the handlers are
        // removed.
        Focus(nullptr);
    }

private:
    void OnConfirmStart(Transform*)
    {
        // Goes from the last placed entity to its sticker tool, and from there to the prop it is
        // stuck on. If one link is missing the target is null, and the camera stays out.
        const GameEntity* placed = PropPlacer::Instance()->LastPlacedEntity();
        const DecoToolAddHashtag* sticker = placed ? placed->Get<DecoToolAddHashtag>().Get() : nullptr;
        GameEntity* target = sticker ? sticker->ToolTargetEntity() : nullptr;
        // assign takes a count and a value: a target makes a list of one, null makes an empty list
        // instead of a list holding null. It is set before Focus, so the rig already has its
        // subject when it comes in.
        if (focusCameraRig)
            focusCameraRig->gameEntities.assign(target ? 1 : 0, target);
        Focus(target);
    }
    // Either answer ends the close look, so the argument isn't needed.
    void OnConfirmed(bool) { Focus(nullptr); }

    // An entity brings the rig in and null takes it out; which entity it looks at is set by
    // OnConfirmStart.
    void Focus(GameEntity* entity)
    {
        lastFocusEntity = entity;
        if (TransitionManager* transition = FocusCameraRigTransition())
            transition->IsStateIn(entity != nullptr);
    }

    Ref<GameEntity> lastFocusEntity;

    DESCRIBE(GameMissionPreparerCameraRigController, Component, (focusCameraRig), (FocusCameraRigTransition))
};

}
