#pragma once
#include "game/decoration/placer/PropPlacerObject.h"

namespace framework {
class BoolBehaviour;
}

namespace game {

class DecoToolForGameEntity;

/// All the ways in which a tool can poke a prop: those on its object and below.
class DecoToolInteractions : public Component, public IPropPlacerObjectInteraction
{
public:
    using List = std::vector<Ref<IPropPlacerObjectInteraction>>;

    /// Carries this component; the tool is beside it.
    static constexpr const char* MessageInteracted = "msg_deco_tool_interactions_interacted";

    Ref<BoolBehaviour> syncCanInteract;

    Event<DecoToolInteractions*> Interacted;

    const List& Interactions();

    PropPlacerObject::CheckResult CheckCanInteract() override { return {!activeInteractions.empty(), {}}; }
    Info GetInteractionInfoForHint(GameEntity* gameEntity) override;
    void Interact() override;

    void OnFrame() override;

private:
    std::optional<List> interactions;
    List activeInteractions;

    DESCRIBE(DecoToolInteractions, Component, (syncCanInteract), (Interact))
};

/// One way to poke a prop.
class DecoToolInteractionBase : public Component, public IPropPlacerObjectInteraction
{
public:
    std::vector<Ref<DecoToolInteractionBase>> interactionsToDisableMe; ///< They go first, where they can.

    DecoToolForGameEntity* DecoTool();
    bool CanInteract() const { return interactCheckResult.success; }
    /// Worked out once in a frame.
    PropPlacerObject::CheckResult CheckCanInteract() final;

protected:
    virtual void UpdateInteractCheckResult(PropPlacerObject::CheckResult& checkResult) = 0;

private:
    Ref<DecoToolForGameEntity> decoTool;
    int lastCheckFrameCount = -1;
    PropPlacerObject::CheckResult interactCheckResult;

    DESCRIBE(DecoToolInteractionBase, Component, (interactionsToDisableMe), (CanInteract))
};

}
