#pragma once
#include "game/Game.h"

namespace framework {
class RoutineCommandBehavior;
class VinputActionAsset;
}

namespace game {

class GameEntity;
class GameEntityHashtagRequirement;
class GameEntityObjectiveDesign;
class GameMissionPreparerCandidatesDisplayer;
class Hashtag;
class Merchandise;
class Mission;
class Room;
class StoryMission;
class StoryMissionDesign;

/// Lets the player cast props in the roles of the chosen card, then starts its mission.
class GameMissionPreparer : public Component
{
public:
    using Entities = std::vector<Ref<GameEntity>>;

    /// One role: its story hashtag, and who may get it.
    class StoryHashtagPrepareInfo
    {
    public:
        std::shared_ptr<GameEntityObjectiveDesign> objectiveDesign;
        Ref<Hashtag> soleRequiredStoryHashtag;
        std::shared_ptr<GameEntityHashtagRequirement> hashtagRequirement; ///< Met once some prop carries it.
        Ref<Merchandise> merchForStoryHashtag; ///< The sticker; it ends with this record.
        Entities candidateEntities;
        Ref<GameEntity> ChosenEntity;
        bool IsFreeChoice = false; ///< The player may go beyond the usual candidates.
        bool MoreFreedomEnabled = false;
        bool ChosenEntityIsStandardCandidate = true;

        StoryHashtagPrepareInfo() = default;
        StoryHashtagPrepareInfo(const StoryHashtagPrepareInfo&) = delete;
        ~StoryHashtagPrepareInfo();

        const Entities& CandidateEntities() const { return candidateEntities; }
        const Entities& CandidateEntitiesInCurrentRoom();
        Room* FindRoomWithCandidates() const;
        bool CheckRoomHasCandidate(const Room* room) const;

    private:
        friend class GameMissionPreparer;

        Entities candidateEntitiesInCurrentRoom;
        Ref<Room> currentRoom; ///< Of the list above.
    };

    using Info = std::shared_ptr<StoryHashtagPrepareInfo>;

    Ref<Merchandise> storyHashtagMerchTemplate; ///< The sticker that is copied for each role.
    bool disableCancel = true;
    bool ignoreEntityWithStoryAsCandidate = true; ///< Props that had a role get no other.
    bool allowDuplicatedStoryHashtags = true;     ///< Off: a role that some prop has is not cast again.
    bool autoChooseSingleCandidate = false;
    bool skipConfirmIfNoBonusHashtags = false;
    Ref<VinputActionAsset> prevChoiceVinputAction, nextChoiceVinputAction;
    bool candidatesNavByKeyboard = false;       ///< As by pad and finger.
    bool candidatesNavThroughRooms = false;     ///< After the last one of a room comes the next room.
    float interval = 1;                         ///< Seconds between two roles.
    Ref<RoutineCommandBehavior> openingCommand; ///< Before the first role.
    Ref<GameMissionPreparerCandidatesDisplayer> candidatesDisplayer;
    BoundEvent<> onPlaceNoteHashtagStarted, onCandidatesNavTriggered, onPlaceNoteHashtagFinished;
    BoundEvent<> onFinished; ///< After the start actings; also where no mission could be made.
    bool logInfo = false;

    /// The director's, or none.
    static GameMissionPreparer* InScene();

    void Prepare();
    /// Back to the cards: whatever was cast so far is as it was before.
    void Withdraw();
    bool HasWithdrawn() const { return hasWithdrawn; }
    /// Where else somebody could play the role: on through the house with 1, back with -1; or none.
    Room* NextRoom(int way) const;
    void GoToNextRoom() { GoToRoomToward(1); }

    /// The role being cast, or none.
    const Info& PreparingInfo() const { return preparingInfo; }
    /// Of the latest preparation, in the order of casting.
    const Entities& ChosenEntities() const { return chosenEntities; }
    /// Whether it is one of those, and got that role.
    bool HasJustCast(const GameEntity* entity, const Hashtag* role) const;
    bool CurrentRoomHasCandidates() const;
    /// Pads and fingers step from candidate to candidate.
    bool CandidatesNavEnabled() const;
    bool CandidatesNavAllowed() const;

    std::vector<Info> GetStoryHashtagPrepareInfosFrom(StoryMissionDesign* design) const;
    /// Takes the chosen props from all candidates, and the last candidate of a role from all other roles.
    void ValidatePrepareInfosCandidates(std::span<const Info> infos) const;

    void OnFrame() override;
    void OnDisable() override { UnlockPropPlacerPositionEntity(); }

private:
    Routine DoPrepare();
    Routine Cast(std::span<const Info> infos);
    Routine OfferSticker(Info info);
    Routine WatchPlacing(Info info);
    Routine StartMission();
    Routine SetAsideWhatIsDone(Ref<StoryMission> mission);
    Routine LookInOtherRooms(Ref<StoryMission> mission);
    /// Of those about what was cast; none if one of them is still to be done.
    Mission* LastOfLinesDone(const StoryMission& mission) const;
    Info MakeInfo(const std::shared_ptr<GameEntityObjectiveDesign>& objectiveDesign) const;
    bool CanBeCandidate(GameEntity* entity) const;
    bool IsCast(const StoryHashtagPrepareInfo& info) const;
    /// For the first of them; false where none of its usual ones is left, so that any prop will do.
    bool FindCandidates(std::span<const Info> infos) const;
    void AnnounceChoice(StoryHashtagPrepareInfo& info, bool isForcedFree);
    void NoteChoice(StoryHashtagPrepareInfo& info);
    int TryToRemoveSoleEntityFromPrepareInfos(std::span<const Info> infos, int owner) const;
    void SetLockedCandidateChoiceIndexToNearest();
    bool GoToRoomToward(int way);
    void LockToCandidate();
    void UnlockPropPlacerPositionEntity();

    Info preparingInfo;
    int lockedCandidateChoiceIndex = 0;
    bool isArriving = false, arrivesFromBehind = false;
    bool hasWithdrawn = false;
    Entities chosenEntities;
    Entities unseenEntities; ///< Of those, in rooms that he hasn't come to since the card began.
    std::vector<Ref<Hashtag>> chosenRoles; ///< Theirs.

    DESCRIBE(GameMissionPreparer, Component,
        (storyHashtagMerchTemplate, disableCancel, ignoreEntityWithStoryAsCandidate,
            allowDuplicatedStoryHashtags, autoChooseSingleCandidate, skipConfirmIfNoBonusHashtags,
            prevChoiceVinputAction, nextChoiceVinputAction, candidatesNavByKeyboard,
            candidatesNavThroughRooms, interval, openingCommand, candidatesDisplayer,
            onPlaceNoteHashtagStarted, onCandidatesNavTriggered, onPlaceNoteHashtagFinished, onFinished,
            logInfo),
        (Prepare, Withdraw, GoToNextRoom, CurrentRoomHasCandidates, CandidatesNavEnabled,
            CandidatesNavAllowed))
};

}
