/*
 * Runs a boss whose progress is the share of finished targets. Setup applies the settings to the
 * generator, the target manager, the bubbles, the wave loop and the animator, then copies the
 * first prop into the giant. Each call of GenerateTargetByEda makes a wave and registers its
 * targets with the manager, whose count feeds both progress and description. The ending camera is
 * pointed either at the rebuilt giant or at the first target, as the settings choose.
 */
#include "engine/animation/AnimationController.h"
#include "engine/animation/Animator.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/commands/SequenceCommand.h"
#include "game/bosses/Boss.h"
#include "game/bosses/targets/TargetUnitManager.h"
#include "game/camera/eda/EdaGeneratorBehaviour.h"
#include "game/entities/GameEntity.h"
#include "game/entities/copies/GameEntityGiant.h"
#include "game/entities/modifiers/GameEntityModifiers.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// What there is to collect, in how many waves, and how the giant behaves meanwhile.
class BossCollectSettings : public BossSettings
{
public:
    // At -1 the lookup finds no prop, and the generator keeps its own template and merchandise.
    int collectableCustomizePropIndex = -1; ///< From 0 on: the collectables are copies of that prop.
    bool collectByPick = false;             ///< Else a touch is enough.
    EdaGenerator collectablesGenerator;     ///< Of one wave.
    // Multiplied by the generator's amount this is the total: 4 in a wave and 3 waves make 12.
    int collectablesGenerateTimes = 3;
    Ref<AnimationController> giantAnimatorController;
    bool hasYawnBubbles = false;
    bool endingCameraFocusCollectTarget = false; ///< Else the giant.

    DESCRIBE(BossCollectSettings, BossSettings,
        (collectableCustomizePropIndex, collectByPick, collectablesGenerator, collectablesGenerateTimes,
            giantAnimatorController, hasYawnBubbles, endingCameraFocusCollectTarget))
};

/// The dream in which his first prop is a giant, and things to collect come in waves around it.
class BossCollect : public Boss
{
public:
    Ref<GameEntityGiant> giant;
    Ref<Merchandise> defaultGiantMerchandise;
    Ref<Animator> giantAnimator;
    Ref<TargetUnitManager> targetUnitManager;
    Ref<EdaGeneratorBehaviour> bubbleEdaGeneratorbehaviour;
    // A working copy; with settings present, Apply overwrites it, so that changes made here don't
    // reach the shared settings.
    EdaGenerator targetEdaGenerator;
    Ref<GameEntitySetAddonModifier> targetOnlyOneFocusHintAdder; ///< Points out a lone target.
    Ref<SequenceCommand> targetBuildLoopCommand;                 ///< Each of its passes is a wave.
    Ref<GameEntityWaypoint> endingCameraFocusPoint;

    IntBehaviour* TargetFinishedCount() const
    {
        return targetUnitManager ? targetUnitManager->targetFinishedCount.Get() : nullptr;
    }
    /// One wave.
    void GenerateTargetByEda();

    float GetProgress() const override
    {
        // Without a manager or a count the progress stays 0, so only ForceComplete can bring the
        // boss to its end.
        return TargetFinishedCount() ? TargetFinishedCount()->Progress() : 0;
    }
    std::string FormatDescription(const std::string& descriptionFormat) override
    {
        const IntBehaviour* count = TargetFinishedCount();
        return count ? Fill(descriptionFormat, count->Value(), count->MaxValue())
                     : Fill(descriptionFormat, unknownNumber, unknownNumber);
    }

protected:
    void OnSetupCompleted() override;

private:
    BossCollectSettings* CollectSettings() const { return SettingsAs<BossCollectSettings>(); }
    void Apply(const BossCollectSettings& tuning);
    void HandleGiantRebuilt(Transform* root);

    DESCRIBE(BossCollect, Boss,
        (giant, defaultGiantMerchandise, giantAnimator, targetUnitManager, bubbleEdaGeneratorbehaviour,
            targetEdaGenerator, targetOnlyOneFocusHintAdder, targetBuildLoopCommand, endingCameraFocusPoint),
        (GenerateTargetByEda))
};

void BossCollect::OnSetupCompleted()
{
    // Goes first because it replaces the whole generator; the canvas flag set below would be lost
    // if it came later.
    if (const BossCollectSettings* tuning = CollectSettings())
        Apply(*tuning);
    if (!giant)
        return;
    // An empty prop leaves the giant as the scene has it.
    if (const MerchandiseOrGameEntity prop = GetCustomizeProp(0, defaultGiantMerchandise); !prop.IsEmpty())
        giant->CopyFrom(prop);
    targetEdaGenerator.rebuildEdaCanvas = true;
    giant->onInstanceUpdateDone.Add(this, &BossCollect::HandleGiantRebuilt);
}

void BossCollect::Apply(const BossCollectSettings& tuning)
{
    targetEdaGenerator = tuning.collectablesGenerator;
    // Both fields are written, so a prop that is merchandise clears the template and the other way
    // round.
    if (const auto prop = GetCustomizeProp(tuning.collectableCustomizePropIndex, nullptr); !prop.IsEmpty()) {
        targetEdaGenerator.Merchandise(prop.Merchandise());
        targetEdaGenerator.Template(prop.GameEntity() ? prop.GameEntity()->object : nullptr);
    }
    if (targetUnitManager)
        targetUnitManager->SetTargetFinishByPick(tuning.collectByPick);
    if (bubbleEdaGeneratorbehaviour)
        bubbleEdaGeneratorbehaviour->object->Active(tuning.hasYawnBubbles);
    if (targetBuildLoopCommand)
        targetBuildLoopCommand->LoopTimes(tuning.collectablesGenerateTimes);
    // Settings without a controller leave the animator with the one it has.
    if (giantAnimator && tuning.giantAnimatorController)
        giantAnimator->Controller(tuning.giantAnimatorController);
}

void BossCollect::HandleGiantRebuilt(Transform* root)
{
    GameEntity* entity = root ? root->GetBelow<GameEntity>().Get() : nullptr;
    const BossCollectSettings* tuning = CollectSettings();
    // The counterpart of the choice in GenerateTargetByEda: one setting decides which of the two
    // methods moves the focus point, and without settings neither does.
    if (entity && endingCameraFocusPoint && tuning && !tuning->endingCameraFocusCollectTarget)
        endingCameraFocusPoint->Actor(entity);
}

void BossCollect::GenerateTargetByEda()
{
    // Without a manager the objects are still made, but nobody counts them.
    for (SceneObject* made : targetEdaGenerator.Generate())
        if (targetUnitManager)
            targetUnitManager->RegistNewTarget(made);

    const BossCollectSettings* tuning = CollectSettings();
    if (!tuning)
        return;
    // Only a single target in the whole game gets the hint: 1 in each of 3 waves makes 3 and none.
    // It comes after generating, when the target is there.
    if (targetOnlyOneFocusHintAdder &&
        tuning->collectablesGenerator.amount * tuning->collectablesGenerateTimes == 1)
        targetOnlyOneFocusHintAdder->SetAddonsToChilds();
    // The oldest entry in the manager's list, not the first of this wave, so later waves keep the
    // focus while that entry stays in front.
    const TargetUnit* first = targetUnitManager && !targetUnitManager->Targets().empty()
        ? targetUnitManager->Targets()[0].Get()
        : nullptr;
    if (tuning->endingCameraFocusCollectTarget && endingCameraFocusPoint && first && first->MyGameEntity())
        endingCameraFocusPoint->Actor(first->MyGameEntity());
}

}
