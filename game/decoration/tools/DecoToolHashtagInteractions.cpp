// The ways to poke a prop that come with its hashtags.
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/decoration/tools/DecoToolInteractions.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/audio/AudioHashtagFunc.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/hashtags/popups/PopupHashtagFunc.h"
#include "game/hashtags/walk/WalkHashtagFunc.h"

namespace game {

/// Pokes the function of some class that the prop has.
template<class T>
class DecoToolHashtagInteractionBase : public DecoToolInteractionBase
{
public:
    void Interact() final
    {
        // This uses what the last check found and looks nothing up itself, so a poke before the
        // first check, or after a check without a fitting function, does nothing.
        if (detectedHashtagFunc)
            InteractWithHashtagFunction(*detectedHashtagFunc);
    }

    Info GetInteractionInfoForHint(GameEntity* gameEntity) override
    {
        // FunctionOf takes a null prop and gives null, so isPlaceable is not read from one.
        if (!FunctionOf(gameEntity) || !gameEntity->isPlaceable)
            return nullptr;
        // The list of bodies is left empty to say that the hint is about the prop as a whole;
        // DecoToolInteractions reads it that way.
        return std::make_shared<PropPlacerObjectInteractionInfo>(
            PropPlacerObjectInteractionInfo{gameEntity, {}});
    }

protected:
    // It is asked when the tool comes to a new prop and again for hints. In between, the answer is
    // kept for as long as the tool points at the same prop.
    virtual bool CheckHashtagFunctionCanInteract(T&) const { return true; }
    virtual void InteractWithHashtagFunction(T& function) = 0;

private:
    void UpdateInteractCheckResult(PropPlacerObject::CheckResult& checkResult) final
    {
        // CheckCanInteract calls this only when there is a tool, hence no test of DecoTool(). The
        // search runs when the prop changes, not in each frame. Both fields start out null, so
        // pointing at nothing from the start already agrees with them.
        if (GameEntity* entity = DecoTool()->DetectedEntity(); entity != lastCheckEntity) {
            lastCheckEntity = entity;
            detectedHashtagFunc = FunctionOf(entity);
        }
        checkResult.success = detectedHashtagFunc;
    }

    T* FunctionOf(GameEntity* entity) const
    {
        T* function = entity ? entity->TryGetHashtagFunction<T>() : nullptr;
        // A function that refuses the poke counts as none, which keeps it out of both the check
        // and the hints.
        return function && CheckHashtagFunctionCanInteract(*function) ? function : nullptr;
    }

    Ref<GameEntity> lastCheckEntity;
    Ref<T> detectedHashtagFunc;

    DESCRIBE(DecoToolHashtagInteractionBase, DecoToolInteractionBase, ())
};

/// Makes it quack, without a hint that it would.
class DecoToolAudioInteraction : public DecoToolHashtagInteractionBase<AudioHashtagFunc>
{
    Info GetInteractionInfoForHint(GameEntity*) override { return nullptr; }

    bool CheckHashtagFunctionCanInteract(AudioHashtagFunc& audio) const override
    {
        // One sound that can be triggered is enough. With an empty list this is false, and the
        // prop can't be poked for audio.
        return std::ranges::any_of(audio.GetApplicableHashtags(),
            [](const AudioHashtag* sound) { return sound->playMethod == AudioHashtag::PlayMethod::Trigger; });
    }

    void InteractWithHashtagFunction(AudioHashtagFunc& audio) override { audio.PlayInteractionAudio(); }

    DESCRIBE(DecoToolAudioInteraction, DecoToolHashtagInteractionBase, ())
};

/// Presses its button.
class DecoToolButtonInteraction : public DecoToolHashtagInteractionBase<ButtonHashtagFunc>
{
    void InteractWithHashtagFunction(ButtonHashtagFunc& button) override { button.SwitchButtonState(); }

    DESCRIBE(DecoToolButtonInteraction, DecoToolHashtagInteractionBase, ())
};

/// Hurts it, or brings it round.
class DecoToolLifeInteraction : public DecoToolHashtagInteractionBase<LifeHashtagFunc>
{
    void InteractWithHashtagFunction(LifeHashtagFunc& life) override
    {
        // With a progress of 0.3 the poke does damage; at 0 it restores life instead, so the same
        // poke serves both ways.
        life.LifeProgress() > 0 ? life.ApplyDamage() : life.RestoreLife();
    }

    DESCRIBE(DecoToolLifeInteraction, DecoToolHashtagInteractionBase, ())
};

/// Makes it say its line.
class DecoToolPopupInteraction : public DecoToolHashtagInteractionBase<PopupHashtagFunc>
{
    void InteractWithHashtagFunction(PopupHashtagFunc& popup) override
    {
        // The check asks for the function alone, so a poke can get here without a controller, and
        // then nothing happens.
        if (popup.FsmController())
            popup.FsmController()->Popup();
    }

    DESCRIBE(DecoToolPopupInteraction, DecoToolHashtagInteractionBase, ())
};

/// Sets it walking.
class DecoToolWalkInteraction : public DecoToolHashtagInteractionBase<WalkHashtagFunc>
{
    void InteractWithHashtagFunction(WalkHashtagFunc& walker) override
    {
        // As with the popup, a prop may pass the check and still have no controller to set going.
        if (walker.FsmController())
            walker.FsmController()->Walk();
    }

    DESCRIBE(DecoToolWalkInteraction, DecoToolHashtagInteractionBase, ())
};

}
