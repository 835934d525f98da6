// What the director's preparer is doing, as numbers: 1 for yes.
#include "framework/values/NumberSync.h"
#include "game/hashtags/Hashtag.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

namespace {

GameMissionPreparer::Info RoleBeingCast()
{
    // Null when the scene has no preparer as well as when no role is in hand, so callers need a
    // single test.
    const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
    return preparer ? preparer->PreparingInfo() : nullptr;
}

}

/// Toolbox: Whether the player can step from candidate to candidate.
class GameMissionPreparerNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        CandidatesNavEnabled = 0,
        CurrentRoomHasCandidates = 1
    };

    NumberType numberType = NumberType::CandidatesNavEnabled;

private:
    float SyncValue() const override
    {
        const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
        if (!preparer)
            return 0;
        // The bool becomes 0 or 1. The first number depends on the input device alone and can be 1
        // with no role in hand; the second needs a role that is being cast.
        return numberType == NumberType::CandidatesNavEnabled ? preparer->CandidatesNavEnabled()
                                                              : preparer->CurrentRoomHasCandidates();
    }

    DESCRIBE(GameMissionPreparerNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(GameMissionPreparerNumberSync::NumberType, CandidatesNavEnabled, CurrentRoomHasCandidates)

/// Toolbox: Whether any prop may play the role.
class GameMissionPreparerInfoNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        IsFreeChoice = 0
    };

    NumberType numberType = NumberType::IsFreeChoice;

private:
    float SyncValue() const override
    {
        // Without a role this is 0. AnnounceChoice settles IsFreeChoice after the sticker has been
        // offered.
        const auto role = RoleBeingCast();
        return role && role->IsFreeChoice;
    }

    DESCRIBE(GameMissionPreparerInfoNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(GameMissionPreparerInfoNumberSync::NumberType, IsFreeChoice)

/// Whether a room holds a candidate for the role, or is the next that does.
class GameMissionPreparerRoomCandidatesNumberSync : public AgentNumberSyncBase<Room>
{
public:
    enum class NumberType
    {
        HasCandidate = 0,
        IsNext = 1
    };

    NumberType numberType = NumberType::HasCandidate;
    bool logInfo = false;

private:
    Ref<Room> DefaultActor() const override { return RoomStorage::CurrentRoomInScene(); }

    float SyncValue() const override
    {
        const auto role = RoleBeingCast();
        if (!role)
            return 0;
        // InScene cannot be null here, since the role came from it. Actor is tested first because
        // NextRoom gives null when no other room has a candidate, and a null actor would equal
        // that and read as 1.
        if (numberType == NumberType::IsNext)
            return Actor() && Actor() == GameMissionPreparer::InScene()->NextRoom(1);
        // Going through the candidates again is saved while room and role stay the same. An
        // expired cache locks to null, which differs from the role at hand, so a new role gets its
        // own value.
        if (Actor() != cachedActor || role != cachedPrepareInfo.lock()) {
            cachedActor = Actor();
            cachedPrepareInfo = role;
            cachedValue = role->CheckRoomHasCandidate(cachedActor);
            if (logInfo)
                Log::Info(this, "Update value and cache. Cached value = {0}, actor = {1}, prepareInfo = {2}",
                    cachedValue, cachedActor, role->soleRequiredStoryHashtag);
        }
        return cachedValue;
    }

    mutable float cachedValue = 0;
    mutable Ref<Room> cachedActor;
    // Weak, so that the cache does not keep a finished role alive: its destructor destroys the
    // merchandise made for it.
    mutable std::weak_ptr<GameMissionPreparer::StoryHashtagPrepareInfo> cachedPrepareInfo;

    DESCRIBE(GameMissionPreparerRoomCandidatesNumberSync, AgentNumberSyncBase<Room>, (numberType, logInfo))
};
DESCRIBE_ENUM(GameMissionPreparerRoomCandidatesNumberSync::NumberType, HasCandidate, IsNext)

}
