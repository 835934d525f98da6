/*
 * Each frame rebuilds the list of entities that a camera rig frames for a mission. The key
 * objectives chosen by index go in first, then his head if it is forced or nothing else was found,
 * and on request whatever else the mission's lines name, as long as it all fits a given width. The
 * second class hands its own mission and that mission's focus settings to one such camera, so what
 * is set there by hand lasts only until its next frame.
 */
#include "framework/wiring/agents/Agent.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/shop/merchandise/EnumIdMerchDict.h"
#include "game/stories/actings/StoryMissionActingsController.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Has the rig beside it frame some key objectives of its mission.
class StoryMissionKeyObjectivesCamera : public AgentBehaviour<StoryMission>
{
public:
    using Requires = Classes<GameEntitiesFocusCameraRig>;
    using FocusSettings = KeyObjectivesFocusSettings;

    FocusSettings focusSettings;
    bool focusPlayerHeadIfNoActiveEntity = true;
    /// Also what else the mission's lines name, nearest to him first, as far as one picture can hold it, but
    /// not what the card before has left to do: that would pass for what this one is about.
    bool includeNamedThings = false;
    // In world units, and a limit only for the named things. Key objectives, head and hips go in
    // whatever their size, and if they already span more than this, no named thing is added.
    float widest = 6;

    GameEntitiesFocusCameraRig* EntitiesFocusCameraRig() const { return Get<GameEntitiesFocusCameraRig>(); }

    // Fills the rig's list at once, so that it needn't wait for the end of a frame.
    void OnEnable() override { OnAfterFrame(); }
    void OnAfterFrame() override
    {
        StoryMission* mission = Actor();
        if (!mission)
            return;
        // This is the rig's own list, not a copy. Whatever else was put into it is lost here,
        // while without a mission it stays as it was.
        std::vector<Ref<GameEntity>>& framed = EntitiesFocusCameraRig()->gameEntities;
        framed.clear();
        const std::vector<Ref<GameEntity>> leftOver =
            includeNamedThings ? LeftOver(*mission) : std::vector<Ref<GameEntity>>();
        for (const int index : focusSettings.entityIndexes)
            if (const Ref<GameEntity> prop = mission->KeyAchieverAt(index);
                prop && prop->object->ActiveInHierarchy() && std::ranges::count(leftOver, prop) == 0)
                framed.push_back(prop);
        const Ref<GameEntity> head = PlayerEntities::HisHead();
        // With one active prop and nothing forced, the head stays out of the list; with none, it
        // is all there is.
        if (focusSettings.forceIncludePlayerHead || (focusPlayerHeadIfNoActiveEntity && framed.empty()))
            if (head && std::ranges::count(framed, head) == 0)
                framed.push_back(head);
        if (includeNamedThings && head)
            AddNamedThings(*mission, *head, leftOver, framed);
    }

private:
    /// Unless the card's own lines name it too.
    static std::vector<Ref<GameEntity>> LeftOver(const StoryMission& mission)
    {
        const auto later = mission.LowPriorityObjectives();
        std::vector<Ref<GameEntity>> things;
        for (const auto& objective : later)
            if (objective)
                things.push_back(objective->AchieverEntity());
        // A thing named both by a low priority objective and by another one is struck from the
        // list, and so may be framed after all.
        for (const Mission* line : mission.Missions())
            for (const auto& objective : line->Objectives())
                if (objective && std::ranges::count(later, objective) == 0)
                    std::erase(things, Ref(objective->AchieverEntity()));
        return things;
    }

    void AddNamedThings(StoryMission& mission, GameEntity& head, const std::vector<Ref<GameEntity>>& leftOver,
        std::vector<Ref<GameEntity>>& framed) const
    {
        std::vector<Ref<GameEntity>> named;
        // Looks at the lists as they are when it is called, so a thing that two lines name is
        // taken once.
        const auto isListed = [&](const Ref<GameEntity>& thing) {
            return std::ranges::count(framed, thing) + std::ranges::count(named, thing) +
                std::ranges::count(leftOver, thing) >
                0;
        };
        for (const Mission* line : mission.Missions())
            for (const auto& objective : line->Objectives())
                if (const Ref<GameEntity> thing = objective ? objective->AchieverEntity() : nullptr; thing &&
                    thing->object->ActiveInHierarchy() && !thing->GetAbove<Player>() && !isListed(thing))
                    named.push_back(thing);
        // Must come before the hips are added, as they would count towards the size of the list.
        if (named.empty() && framed.size() <= 1 &&
            mission.ActingsController()) // It is what the card lent him.
            for (const Ref<GameEntity>& lent : mission.ActingsController()->Made())
                if (lent && lent->object->ActiveInHierarchy())
                    named.push_back(lent);
        // What plays matters more than the house.
        const Vec3 middle = head.GetCachedBoundsSafely().center;
        // False sorts before true, so a placeable thing 5 away comes before another only 1 away.
        // Equals keep the order of the mission's lines.
        std::ranges::stable_sort(named, {}, [&](const Ref<GameEntity>& thing) {
            return std::tuple(!thing->IsPlaceable(), Distance(thing->GetCachedBoundsSafely().center, middle));
        });
        Bounds all = head.GetCachedBoundsSafely();
        if (GameEntity* hips = Hips())
            framed.push_back(hips); // So that there is more of him in the picture than his head.
        for (GameEntity* thing : framed)
            all.Unite(thing->GetCachedBoundsSafely());
        // What doesn't fit is passed over, but smaller or nearer things after it still get their
        // chance. With a limit of 6 and a span of 3, a thing that would make it 7 is left out, and
        // the next, making it 5, is kept.
        for (const Ref<GameEntity>& thing : named) {
            Bounds together = all;
            together.Unite(thing->GetCachedBoundsSafely());
            const Vec3 size = together.Size();
            // The height is turned into the width a picture that tall would have. Depth along z
            // isn't counted.
            if (std::max(size.x, size.y * photoAspect) > widest)
                continue;
            all = together;
            framed.push_back(thing);
        }
    }

    static GameEntity* Hips()
    {
        // Without the dictionary no part matches, and he is framed without his hips.
        const EnumIdMerchDict* byId = EnumIdMerchDict::Instance();
        for (GameEntity* part : Player::Instance()->Entities().All())
            if (part && byId && part->Merchandise() == byId->Find(MerchId::PlayerHip))
                return part;
        return nullptr;
    }

    DESCRIBE(StoryMissionKeyObjectivesCamera, AgentBehaviour<StoryMission>,
        (focusSettings, focusPlayerHeadIfNoActiveEntity, includeNamedThings, widest),
        (EntitiesFocusCameraRig))
};

/// Has the camera of the last photo frame what its mission asks for.
class StoryMissionPhotoCamerasController : public AgentBehaviour<StoryMission>
{
public:
    Ref<StoryMissionKeyObjectivesCamera> endingObjectivesCamera;

    void OnAfterFrame() override
    {
        if (!Actor() || !endingObjectivesCamera)
            return;
        endingObjectivesCamera->Actor(Actor());
        endingObjectivesCamera->focusSettings = Actor()->keyObjectivesFocusSettings;
    }

    DESCRIBE(StoryMissionPhotoCamerasController, AgentBehaviour<StoryMission>, (endingObjectivesCamera))
};

}
