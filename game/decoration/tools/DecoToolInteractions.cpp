/*
 * Gathers the ways to poke that sit on a tool and below it, finds out in each frame which of them
 * can act, and passes a poke on to those. Each way keeps its answer for the frame and gives way to
 * others that can act. The same list also answers what could be poked on a prop: the answers are
 * merged into one info, split by the spawner into one hint for each body, and handed by the sync
 * to whatever is bound in the hint. Interact relies on OnFrame having run before it.
 */
#include "game/decoration/tools/DecoToolInteractions.h"

#include "engine/physics/Rigidbody.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Messenger.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/house/rooms/RoomStorage.h"

namespace game {

using Info = IPropPlacerObjectInteraction::Info;

/// Gives whether it was missing.
static bool AddBody(PropPlacerObjectInteractionInfo& info, const Ref<Rigidbody>& body)
{
    // Several interactions may name the same body. Refusing doubles here keeps it from getting two
    // hints.
    if (!body || std::ranges::count(info.interactRigidbodies, body) > 0)
        return false;
    info.interactRigidbodies.push_back(body);
    return true;
}

const DecoToolInteractions::List& DecoToolInteractions::Interactions()
{
    // The list is gathered on first use and then kept, even if it is empty, so an interaction that
    // is added later is not taken in. This component is an interaction too and has to be left out,
    // or GetInteractionInfoForHint would call itself without end.
    if (!interactions) {
        interactions.emplace();
        for (IPropPlacerObjectInteraction* interaction : GetAllBelow<IPropPlacerObjectInteraction>())
            if (interaction != this)
                interactions->push_back(interaction);
    }
    return *interactions;
}

void DecoToolInteractions::OnFrame()
{
    // Interact and CheckCanInteract both read this list, so they go by what the last frame found.
    activeInteractions.clear();
    for (const auto& interaction : Interactions())
        if (interaction && interaction->CheckCanInteract().success)
            activeInteractions.push_back(interaction);
    BoolBehaviour::Set(syncCanInteract, !activeInteractions.empty());
}

void DecoToolInteractions::Interact()
{
    for (const auto& interaction : activeInteractions)
        if (interaction)
            interaction->Interact();
    // This goes out after the interactions have acted, so listeners see the prop as the poke left
    // it.
    Interacted.Raise(this);
    Messenger::Broadcast(MessageInteracted, this, MessengerMode::DONT_REQUIRE_LISTENER);
}

// Gives null if no interaction has anything to say. If one names a door and another the whole
// prop, the door is listed first and then one more body that isn't listed yet, which makes two
// hints. If all of them mean the whole prop, the list stays empty, which makes one.
Info DecoToolInteractions::GetInteractionInfoForHint(GameEntity* gameEntity)
{
    Info all;
    bool concernsWhole = false;
    for (const auto& interaction : Interactions()) {
        const Info one = interaction ? interaction->GetInteractionInfoForHint(gameEntity) : nullptr;
        if (!one)
            continue;
        // Made at the first answer, so that null still means that nothing can be poked.
        if (!all)
            all = std::make_shared<PropPlacerObjectInteractionInfo>(
                PropPlacerObjectInteractionInfo{gameEntity, {}});
        // An answer without bodies is about the whole prop. This is remembered apart, as the
        // merged list can't show it once it holds bodies of others.
        concernsWhole |= one->interactRigidbodies.empty();
        for (const Ref<Rigidbody>& body : one->interactRigidbodies)
            AddBody(*all, body);
    }
    // Beside those of its doors, the prop as a whole gets a hint at some other body.
    if (concernsWhole && !all->interactRigidbodies.empty())
        for (const Ref<Rigidbody>& body : gameEntity->PhysicsInfo().Rigidbodies())
            if (AddBody(*all, body))
                break;
    return all;
}

DecoToolForGameEntity* DecoToolInteractionBase::DecoTool()
{
    // A tool that was found is kept; while there is none, the search is made again at the next
    // call.
    if (!decoTool)
        decoTool = GetAbove<DecoToolForGameEntity>();
    return decoTool;
}

PropPlacerObject::CheckResult DecoToolInteractionBase::CheckCanInteract()
{
    // The exchange marks the frame as done before any work starts. So two interactions that name
    // each other in interactionsToDisableMe don't call each other without end: the inner call gets
    // the result as it stands. The count starts at -1, which lets the first check through.
    if (std::exchange(lastCheckFrameCount, Time::FrameCount()) == Time::FrameCount())
        return interactCheckResult;
    // The others are asked for a check and not for CanInteract, so their answer is of this frame,
    // whichever of them is asked first.
    if (std::ranges::any_of(interactionsToDisableMe,
            [](DecoToolInteractionBase* other) { return other && other->CheckCanInteract().success; }))
        interactCheckResult.success = false;
    else if (DecoTool())
        UpdateInteractCheckResult(interactCheckResult);
    return interactCheckResult;
}

/// Toolbox: Tells scenes that a tool has poked something.
class DecoToolInteractionsEventTrigger : public Component
{
public:
    bool findInteractionsInParent = true;
    Ref<DecoToolInteractions> interactions;
    BoundEvent<> onInteracted;

    void OnEnable() override
    {
        // Interactions that were set by hand are kept, even when the search is switched on.
        if (findInteractionsInParent && !interactions)
            interactions = GetAbove<DecoToolInteractions>();
        if (interactions)
            subscription =
                interactions->Interacted.Add([this](DecoToolInteractions*) { onInteracted.Raise(); });
        else
            Log::Warning(this, "interactions is null!");
    }

    // The token is all that is held of the subscription, and letting go of it ends it. OnEnable
    // makes a new one.
    void OnDisable() override { subscription.reset(); }

private:
    EventToken subscription;

    DESCRIBE(
        DecoToolInteractionsEventTrigger, Component, (findInteractionsInParent, interactions, onInteracted))
};

/// Toolbox: Puts a hint on everything in the room that a tool can poke.
class DecoToolInteractionHintsSpawner : public Component
{
public:
    using Requires = Classes<AgentsSpawner>;

    Ref<DecoToolInteractions> interactions;

    void OnEnable() override
    {
        Messenger::AddListener(
            RoomStorage::MessageRoomIn, {this, &DecoToolInteractionHintsSpawner::SpawnHints});
        // The message tells of a later change of room, so the props that are here already get
        // their hints at once.
        SpawnHints();
    }

    void OnDisable() override
    {
        Messenger::RemoveListener(
            RoomStorage::MessageRoomIn, {this, &DecoToolInteractionHintsSpawner::SpawnHints});
        // With an empty list no hint is wanted any more, so those on show go.
        Show({});
    }

private:
    void SpawnHints()
    {
        std::vector<Info> hints;
        for (GameEntity* entity : GameEntityStorage::ActiveAll()) {
            const Info info = interactions ? interactions->GetInteractionInfoForHint(entity) : nullptr;
            // An info without bodies makes one hint for the prop. One with two bodies makes two
            // infos of one body each, so that each hint has its own place.
            if (info && info->interactRigidbodies.empty())
                hints.push_back(info);
            else if (info)
                for (const Ref<Rigidbody>& body : info->interactRigidbodies)
                    hints.push_back(std::make_shared<PropPlacerObjectInteractionInfo>(
                        PropPlacerObjectInteractionInfo{entity, {body}}));
        }
        Show(hints);
    }

    void Show(const std::vector<Info>& hints) const
    {
        if (AgentsSpawner* spawner = Get<AgentsSpawner>())
            spawner->SpawnOnlyDifference<Info>(hints);
    }

    DESCRIBE(DecoToolInteractionHintsSpawner, Component, (interactions))
};

/// Toolbox: Tells a hint which prop, and which of its bodies, it is about.
class PropPlacerObjectInteractionInfoSync : public AgentInfoSyncBase<Info>
{
public:
    GameEntityEvent gameEntity;
    std::vector<BoundEvent<Rigidbody*>> interactRigidbodies;

    void SyncInfo() override
    {
        // Without an actor null is raised, so that what is bound lets go of the last prop.
        gameEntity.Raise(actor ? actor->gameEntity : nullptr);
        // Events beyond the last body get null and don't keep an old one. With two events and one
        // body, the first gets the body and the second null. Bodies beyond the last event are
        // passed over.
        for (size_t i = 0; i < interactRigidbodies.size(); ++i)
            interactRigidbodies[i].Raise(
                actor && i < actor->interactRigidbodies.size() ? actor->interactRigidbodies[i] : nullptr);
    }

    DESCRIBE(PropPlacerObjectInteractionInfoSync, AgentInfoSyncBase<Info>, (gameEntity, interactRigidbodies))
};

}
