// The rules for what the man does with hands and feet, and where he goes.
#pragma once
#include "framework/wiring/Messenger.h"
#include "game/flow/GameDirectorStateType.h"
#include "game/medals/rules/BaseMedalsUpdater.h"
#include "game/missions/objectives/GameEntityRequirement.h"

namespace game {

/// Counts the props that it is offered.
class PropCountMedalUpdater : public BaseMedalsUpdater
{
public:
    GameEntityHashtagRequirement hashtagRequirement;
    bool pointsByUniqueIds = true; ///< Two props of one merchandise count once.

    void TryToAdd(GameEntity* entity);
    void TryToAddRange(const std::vector<Ref<GameEntity>>& entities);

    DESCRIBE(PropCountMedalUpdater, BaseMedalsUpdater, (hashtagRequirement, pointsByUniqueIds))

protected:
    virtual bool HasMetOtherRequirements(GameEntity&) const { return true; }
};

/// Counts kicked props.
class KickPropCountMedalUpdater : public PropCountMedalUpdater
{
public:
    bool requirePicked = false; ///< Only those that he holds meanwhile.

    DESCRIBE(KickPropCountMedalUpdater, PropCountMedalUpdater, (requirePicked))

protected:
    bool HasMetOtherRequirements(GameEntity& entity) const override;
};

/// Judges his grip each time he has picked something up.
class PickPropGestureMedalUpdater : public BaseMedalsUpdater
{
public:
    ClampRangeInt pickedHandsCountRange{{1, 2}};
    ClampRangeInt pickedEntitiesCountRange{{1, 2}};

    void Update();

    DESCRIBE(
        PickPropGestureMedalUpdater, BaseMedalsUpdater, (pickedHandsCountRange, pickedEntitiesCountRange))
};

/// Counts a message during some phases of the day.
class MessageCountMedalUpdater : public BaseMedalsUpdater
{
public:
    enum class PointsCalcMethod
    {
        AddOnePerMessage = 0,
        KeepMaxMessageCountInActive = 1 ///< The most that came before the phases were left.
    };

    Ref<MessengerMessageAsset> messageAsset;
    PointsCalcMethod pointsCalcMethod = PointsCalcMethod::AddOnePerMessage;
    std::vector<GameDirectorStateType> activeDirectorStates{GameDirectorStateType::DoMission};

    /// Through a component on that object. The rule must stay where it is until it stops listening.
    void AddMessageListener(SceneObject& host);
    void RemoveMessageListener();
    void OnMessageReceived(const AnyValue& data);
    void OnGameDirectorStateChanged();

    DESCRIBE(
        MessageCountMedalUpdater, BaseMedalsUpdater, (messageAsset, pointsCalcMethod, activeDirectorStates))

private:
    class Listener;

    bool IsInActiveState() const;

    Ref<Listener> listener;
    int messageCountInActive = 0;
};
DESCRIBE_ENUM(MessageCountMedalUpdater::PointsCalcMethod, AddOnePerMessage, KeepMaxMessageCountInActive)

/// Counts the doors that he goes through with his hands full enough.
class ChangeRoomMedalUpdater : public BaseMedalsUpdater
{
public:
    int minPickedPropsCount = 0;

    void OnRoomChanged();

    DESCRIBE(ChangeRoomMedalUpdater, BaseMedalsUpdater, (minPickedPropsCount))
};

}
