/*
 * Keeps the rules for medals in lists by kind, with a private handler for each sort of event that
 * can move them, such as a pick, a kick, a change of room or a won card. The rules are plain
 * values and not components, so this component stands between them and the scene. Falls and
 * treasures have no rule of their own: their medals are bare lists, and the counts for them are
 * kept here as private state.
 */
#pragma once
#include "game/medals/rules/HouseRules.h"
#include "game/medals/rules/MissionRules.h"
#include "game/medals/rules/PlayRules.h"

namespace framework {
class NumberBehaviour;
}

namespace game {

class AddForceToSenseGameEntityHitFxs;
class PlayerObjectPicker;
class PropPlacer;
class PropPlacerObject;

/// Turns what happens in play into the progress of medals: it hears of it all, and tells the rules. It
/// listens to those who are there when it is enabled, so it stands after them in the scene.
class MedalsUpdaterInGame : public Component
{
public:
    using Medals = std::vector<Ref<Medal>>;

    std::vector<PropCountMedalUpdater> pickPropCountMedalUpdaters;
    // A list of its own, since a kick rule stored by value as a PropCountMedalUpdater would be
    // sliced and lose requirePicked and its override.
    std::vector<KickPropCountMedalUpdater> kickPropCountMedalUpdaters;
    std::vector<PickPropGestureMedalUpdater> pickPropGestureMedalUpdaters;
    // Each of these gives its own address to a listener, so the list must not grow, shrink or be
    // reordered while they listen.
    std::vector<MessageCountMedalUpdater> messageCountMedalUpdaters;
    std::vector<ChangeRoomMedalUpdater> changeRoomMedalUpdaters;
    /// The scene sends it once for each finished card, after the record of a won one is written.
    Ref<MessengerMessageAsset> missionWinResultShownMessage;
    std::vector<CompleteMissionMedalUpdater> completeMissionMedalUpdaters;
    // They read the storage from its newest record back, so the card just won has to be recorded
    // before they are told.
    std::vector<MissionRecordsMedalUpdater> missionRecordsMedalUpdaters;
    std::vector<MissionPropChoiceMedalUpdater> missionPropChoiceMedalUpdaters;
    std::vector<PropPlacedCountMedalUpdater> propPlacedCountMedalUpdaters;
    // One checker for the whole list: asking uses up the change, so ask once and let the answer
    // hold for all the rules.
    PropPlacedCountMedalUpdater::HouseChangeChecker propPlacedCountMedalUpdaterHouseChangeChecker;
    std::vector<NewHousePresetMedalsUpdater> newHousePresetMedalsUpdaters;
    std::vector<DecoInteractionMedalsUpdater> decoInteractionMedalsUpdaters;
    std::vector<DecoMoveToolMedalsUpdater> decoMoveToolMedalsUpdaters;
    Medals fallInSingleSleepMedals; ///< A point for each whole metre.
    Medals collectTreasureMedals, collectTreasureInSingleEventMedals, foundTreasureInSingleSleepMedals;
    bool logInfo = false;

    void OnEnable() override;
    void OnPhysicsStep() override;
    void OnDisable() override { Listen(false); }

private:
    void Listen(bool listens);
    void ListenToMessages(bool listens);

    void OnDirectorStateChanged(int, int);
    void OnPicked(PlayerObjectPicker*, GameEntity* entity);
    // One kick can hit several props, and TryToAddRange takes such a list whole.
    void OnKicked(AddForceToSenseGameEntityHitFxs*, const std::vector<Ref<GameEntity>>& entities);
    void OnExhaustedChanged(NumberBehaviour*, float);
    void OnTeleported();
    void OnTreasureSpawned();
    void OnTreasureCollected();
    void OnChangeRoom();
    void OnRoleCast();
    void OnMissionWinResultShown();
    void HandlePropPlaceCompleted(PropPlacer* placer, PropPlacerObject*);
    void OnDecoToolInteractionsInteracted(const AnyValue& data);
    void OnDecoMoveToolPlacerPlaced(const AnyValue& data);

    int collectTreasureCountInSingleEvent = 0, foundTreasureCountInSingleSleep = 0;
    // Empty while there is no earlier position to compare with; a zero vector could not say so,
    // being a place like any other.
    std::optional<Vec3> lastPlayerHeadPosition;
    float fallHeightInSingleSleep = 0;

    // The counters and the last head position are left out, as they are state of the running game
    // and not settings.
    DESCRIBE(MedalsUpdaterInGame, Component,
        (pickPropCountMedalUpdaters, kickPropCountMedalUpdaters, pickPropGestureMedalUpdaters,
            messageCountMedalUpdaters, changeRoomMedalUpdaters, missionWinResultShownMessage,
            completeMissionMedalUpdaters, missionRecordsMedalUpdaters, missionPropChoiceMedalUpdaters,
            propPlacedCountMedalUpdaters, propPlacedCountMedalUpdaterHouseChangeChecker,
            newHousePresetMedalsUpdaters, decoInteractionMedalsUpdaters, decoMoveToolMedalsUpdaters,
            fallInSingleSleepMedals, collectTreasureMedals, collectTreasureInSingleEventMedals,
            foundTreasureInSingleSleepMedals, logInfo))
};

}
