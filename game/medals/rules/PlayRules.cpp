/*
 * Gives points for props picked or kicked, for the grip on them, for messages heard in chosen
 * phases and for changes of room. Most of these rules judge the moment of the call and keep
 * nothing afterwards. The message rule is the exception: it carries a count, hears through a small
 * component on a host object, and has to be told of each change of the director's state to know
 * when to start over.
 */
#include "game/medals/rules/PlayRules.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/flow/GameDirector.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

// Null when there is no player, so callers have to test it.
static const PlayerObjectsPicker* Hands()
{
    return Player::Instance() ? Player::Instance()->ObjectsPicker() : nullptr;
}

static int CountHeld(const PlayerObjectsPicker& hands)
{
    // Null entries in the list are not counted as props.
    return static_cast<int>(
        std::ranges::count_if(hands.PickedGameEntities(), [](GameEntity* held) { return held; }));
}

void PropCountMedalUpdater::TryToAdd(GameEntity* entity)
{
    // The null test has to come before HasMetOtherRequirements, which takes the prop by reference.
    if (!HasLockedMedal() || !entity || !HasMetOtherRequirements(*entity) ||
        !hashtagRequirement.HasMetForProp(entity))
        return;
    if (logInfo)
        Log::Info({}, "{0} has met all conditions: {1}", *entity, hashtagRequirement);
    if (pointsByUniqueIds)
        MedalsAddProgressPointByUniqueId(entity->Merchandise() ? entity->Merchandise()->Name() : "");
    else
        MedalsChangeProgressPointsBy(1);
}

void PropCountMedalUpdater::TryToAddRange(const std::vector<Ref<GameEntity>>& entities)
{
    for (size_t i = 0; i < entities.size(); ++i)
        TryToAdd(entities[i]);
}

bool KickPropCountMedalUpdater::HasMetOtherRequirements(GameEntity& entity) const
{
    return !requirePicked || entity.PlayerInteractions().HasPicked();
}

void PickPropGestureMedalUpdater::Update()
{
    const PlayerObjectsPicker* picker = HasLockedMedal() ? Hands() : nullptr;
    if (!picker)
        return;
    const int hands = static_cast<int>(std::ranges::count_if(picker->ObjectPickers(),
        [](const PlayerObjectPicker* hand) { return hand && hand->PickedGameEntity(); }));
    const int entities = CountHeld(*picker);
    // Both figures must fit. With the default ranges of 1 to 2, one hand and three props fail on
    // the props alone.
    if (!pickedHandsCountRange.Contains(hands) || !pickedEntitiesCountRange.Contains(entities))
        return;
    if (logInfo)
        Log::Info({}, "picked hands = {0}, entities = {1}, {2} conditions matched.", hands, entities,
            "PickPropGestureMedalUpdater");
    MedalsChangeProgressPointsBy(1);
}

/// Hears a message for a rule, as only components can.
class MessageCountMedalUpdater::Listener : public Component
{
public:
    // Not owned. Hear follows it without a test, so the rule has to outlive its registration.
    MessageCountMedalUpdater* rule = nullptr;

    void Hear(const AnyValue& data) { rule->OnMessageReceived(data); }

    DESCRIBE(Listener, Component, ())
};

void MessageCountMedalUpdater::AddMessageListener(SceneObject& host)
{
    if (!messageAsset)
        return;
    // Made once and used again: removal ends the registration but leaves the component on its
    // host.
    if (!listener)
        listener = host.Add<Listener>();
    // Set at each start, as the rule may have moved since the last time, and before the
    // registration, so that the first message finds it.
    listener->rule = this;
    Messenger::AddListener(*messageAsset, {listener.Get(), &Listener::Hear});
}

void MessageCountMedalUpdater::RemoveMessageListener()
{
    if (messageAsset && listener)
        Messenger::RemoveListener(*messageAsset, {listener.Get(), &Listener::Hear});
}

bool MessageCountMedalUpdater::IsInActiveState() const
{
    // An empty list means no state is active, unlike the filters of the base, where an empty list
    // lets everything pass.
    return std::ranges::count(activeDirectorStates, GameDirector::InstanceCurrentStateType()) > 0;
}

void MessageCountMedalUpdater::OnMessageReceived(const AnyValue&)
{
    if (!HasLockedMedal() || !IsInActiveState())
        return;
    ++messageCountInActive;
    if (logInfo)
        Log::Info({}, "Received message {0} in active states ({1}). Msg count in active = {2}", messageAsset,
            activeDirectorStates, messageCountInActive);
    // Three messages in one active spell set 1, 2 and 3, and a later spell with two leaves the
    // medals at 3. The other method would have given five points.
    if (pointsCalcMethod == PointsCalcMethod::KeepMaxMessageCountInActive)
        MedalsSetProgressPointsKeepMax(messageCountInActive);
    else
        MedalsChangeProgressPointsBy(1);
}

void MessageCountMedalUpdater::OnGameDirectorStateChanged()
{
    // Going from one active state to another keeps the count; it starts over only when the new
    // state is not in the list.
    if (!IsInActiveState())
        messageCountInActive = 0;
}

void ChangeRoomMedalUpdater::OnRoomChanged()
{
    if (!HasLockedMedal())
        return;
    // No player means 0 held, which still passes with the default minimum of 0, where any change
    // of room gives a point.
    const int held = Hands() ? CountHeld(*Hands()) : 0;
    if (held < minPickedPropsCount)
        return;
    if (logInfo)
        Log::Info({}, "Room changed, picked props = {0} >= min ({1})", held, minPickedPropsCount);
    MedalsChangeProgressPointsBy(1);
}

}
