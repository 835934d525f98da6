/*
 * Scores how hidden or visible a prop is by casting rays from its centre, some in each physics
 * step, and counting those that meet nothing but the prop itself. A routine started on enabling
 * repeats this without end and leaves each result in lastProgress, which the mission's progress
 * follows at a limited speed. When the prop is to be hidden and there is a nook template, the
 * routine also searches the prop's room for a good corner and puts a marker there; until the prop
 * is hidden, nearness to that marker is the progress. The design class at the end sets the prop
 * and the direction of the check.
 */
#include "engine/physics/Physics.h"
#include "engine/rendering/DebugLines.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/TransitionManager.h"
#include "game/camera/GameCameraClearStart.h"
#include "game/entities/GameEntity.h"
#include "game/house/rooms/Room.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionPlaceObject.h"

namespace game {

/// Asks to hide a prop or to show it off, by the share of short rays from its centre that meet nothing.
class MissionVisibility : public Mission
{
public:
    /// A ray from the middle of the prop.
    struct DetectLine
    {
        Vec3 origin, direction;
        float length;
        bool visible; ///< It met nothing else.

        Vec3 End() const { return origin + direction * length; }
    };

    std::shared_ptr<GameEntityObjective> objective = NewObjective();
    // True asks for the prop to be seen, false for it to be hidden. It also picks the text and the
    // range for the ray length.
    bool checkVisible = false;
    /// Off: while the prop is gone, or in a room that he has left, the progress stays as it was.
    bool missingTargetCompletes = true;
    LocalizedText invisibleDescriptionFormat, visibleDescriptionFormat;
    // Shares of free rays.
    float minVisibilityAsVisible = 0.7f;
    // Between the two limits visibility is linear: a share of 0.3 gives 0, 0.5 gives 0.5 and 0.7
    // gives 1.
    float maxVisibilityAsInvisible = 0.3f;
    float propRadiusToDetectLength = 1.25f;
    // How far rays may reach beyond the prop.
    ClampRangeFloat bonusPropRadiusRangeForDetection{{0.3f, 1}}, bonusPropRadiusRangeForHiding{{0.3f, 1}};
    LayerMask hitMask{~0u};
    int ringDetectPointsCount = 8; ///< So many pitches for each of so many yaws.
    // With the defaults, 8 x 8 = 64 rays at 8 a step, one measurement takes 8 physics steps.
    int castCountPerFixedUpdate = 8;
    int hitBufferSize = 10;
    float maxProgressPerSecond = Unlimited; ///< A whole ring of rays meets a wall at once.
    Ref<SceneObject> nookTemplate; ///< Shows a corner where the prop would be hidden. Any other does as well.
    bool logInfo = false;

    const LocalizedText& DescriptionFormat(bool visible) const
    {
        return visible ? visibleDescriptionFormat : invisibleDescriptionFormat;
    }

    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override
    {
        return Filled(DescriptionFormat(checkVisible), TitleOf(objective));
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override
    {
        return {invisibleDescriptionFormat, visibleDescriptionFormat};
    }

    MissionPlaceObjectDestination* Destination() const override { return nook; }

    void OnEnable() override
    {
        ShowNook(true);
        RestartRoutine("DetectVisibility", DetectVisibility());
    }
    void OnAfterFrame() override
    {
        if (nook)
            nook->UpdateMissionProgress(this);
    }
    void OnDisable() override
    {
        ShowNook(false);
        StopRoutine("DetectVisibility");
    }
    void OnDestroy() override
    {
        // The marker hangs under the room's content and not under this mission, so it has to be
        // destroyed separately.
        if (nook)
            Destroy(nook->object);
    }

protected:
    float CalculateMissionCompleteProgress() override
    {
        // With a limit of 0.5 and a frame of 0.02 seconds, progress moves by at most 0.01 toward
        // the last measurement.
        return MoveToward(Progress(), lastProgress, maxProgressPerSecond * Time::Delta());
    }
    GameEntityObjectives GetObjectives() const override { return {objective}; }
    bool CheckConfliction(const List& prevMissions) override;

private:
    void BuildDetectLines();
    Routine DetectVisibility();
    Routine Detect(Ref<GameEntity> target);
    bool IsFree(GameEntity& target, const DetectLine& line);
    float RayLengthFor(const Bounds& box) const;
    void ShowNook(bool isShown) const
    {
        if (nook && nook->transition)
            nook->transition->IsStateIn(isShown);
    }
    void MarkNook(GameEntity& target);
    std::optional<Vec3> FindNook(GameEntity& target);
    float TroubleAt(GameEntity& target, Vec3 place, float radius);
    float NearnessToNook(GameEntity& target) const;

    std::vector<DetectLine> detectLines;
    std::vector<Hit> hitBuffer;
    // Result of the last finished round. A round broken off halfway leaves it as it was.
    float lastProgress = 0;
    Ref<MissionPlaceObjectDestination> nook;
    // The room searched last, even if no corner was found there.
    Ref<Room> markedRoom;

    DESCRIBE(MissionVisibility, Mission,
        (objective, checkVisible, missingTargetCompletes, invisibleDescriptionFormat,
            visibleDescriptionFormat, minVisibilityAsVisible, maxVisibilityAsInvisible,
            propRadiusToDetectLength, bonusPropRadiusRangeForDetection, bonusPropRadiusRangeForHiding,
            hitMask, ringDetectPointsCount, castCountPerFixedUpdate, hitBufferSize, maxProgressPerSecond,
            nookTemplate, logInfo))
};

void MissionVisibility::BuildDetectLines()
{
    // The lower bound also keeps the step here and the share in Detect from dividing by zero.
    ringDetectPointsCount = std::max(ringDetectPointsCount, 4);
    const float step = 360.0f / ringDetectPointsCount;
    detectLines.clear();
    // With 8 the step is 45 degrees and both angles run from 0 to 315. Origin, length and
    // visibility are placeholders: Detect overwrites them before each cast, and TroubleAt reads
    // only the direction.
    for (int yaw = 0; yaw < ringDetectPointsCount; ++yaw)
        for (int pitch = 0; pitch < ringDetectPointsCount; ++pitch)
            detectLines.push_back({transform->Position(),
                Quat::Euler({pitch * step, yaw * step, 0}) * Vec3::Forward, 0.5f, !checkVisible});
    // Without a single slot no hit could be reported, and every ray would seem free.
    hitBuffer.resize(std::max(hitBufferSize, 1));
}

Routine MissionVisibility::DetectVisibility()
{
    lastProgress = 0;
    co_await FrameEnd();
    BuildDetectLines();
    while (true) {
        const int firstStep = Time::StepCount();
        GameEntity* target = AchieverOf(objective);
        if (target && target->object->ActiveInHierarchy())
            co_await Detect(target);
        else if (missingTargetCompletes)
            lastProgress = 1;
        // Detect may have waited for physics steps itself. If no step has passed, as with a
        // missing target or few rays, this wait keeps the loop from spinning within one frame.
        if (Time::StepCount() == firstStep)
            co_await PhysicsStep();
    }
}

Routine MissionVisibility::Detect(Ref<GameEntity> target)
{
    // Done before the rays, since the score at the end depends on the nook of the room where the
    // prop is now.
    MarkNook(*target);
    // Read once, so that all rays of a round share one centre and length even if the prop moves
    // meanwhile.
    const Bounds box = target->PhysicsInfo().GetCachedColliderBounds(true);
    const float length = RayLengthFor(box);
    int free = 0, castsInStep = 0;
    for (DetectLine& line : detectLines) {
        line.origin = box.center;
        line.length = length;
        line.visible = IsFree(*target, line);
        free += line.visible;
        if (logInfo)
            DebugLines::Line(line.origin, line.End(), line.visible ? Color::White : Color::Gray);
        if (++castsInStep >= castCountPerFixedUpdate) {
            castsInStep = 0;
            co_await PhysicsStep();
            // The prop may have gone during the wait. The round is dropped, and the loop in
            // DetectVisibility decides what a missing target means.
            if (!target || !target->object->ActiveInHierarchy())
                co_return;
        }
    }
    const float share = static_cast<float>(free) / static_cast<float>(detectLines.size());
    const float visibility = InverseLerp(maxVisibilityAsInvisible, minVisibilityAsVisible, share);
    if (logInfo)
        Log::Info(this, "Lines hit = {0:p1}, Visibility = {1:p1}", share, visibility);
    // For hiding, a visibility of 0 gives 1 wherever the prop is. Above 0, nearness to the nook
    // replaces the score if there is one; otherwise a visibility of 0.25 gives 0.75.
    lastProgress = checkVisible  ? visibility
        : nook && visibility > 0 ? NearnessToNook(*target)
                                 : 1 - visibility;
}

float MissionVisibility::RayLengthFor(const Bounds& box) const
{
    const float radius = box.extents.Length();
    const ClampRangeFloat& bonus =
        checkVisible ? bonusPropRadiusRangeForDetection : bonusPropRadiusRangeForHiding;
    // With the default factor 1.25 and range 0.3 to 1, a radius of 2 gets a bonus of 0.5 and rays
    // of 2.5, a radius of 0.4 has its 0.1 raised to 0.3, and a radius of 8 has its 2 cut to 1.
    return radius + bonus.Clamp(radius * (propRadiusToDetectLength - 1));
}

bool MissionVisibility::IsFree(GameEntity& target, const DetectLine& line)
{
    const auto& own = target.PhysicsInfo().CollidersExcludingTriggers();
    const QueryOptions options{.mask = hitMask, .bothSides = true}; // What is hollow hides a prop too.
    const int count = Physics::RaycastInto(hitBuffer, line.origin, line.direction, line.length, options);
    // Only the first `count` entries belong to this cast; those behind are left from earlier ones.
    // No hits at all also means free.
    return std::all_of(hitBuffer.begin(), hitBuffer.begin() + count,
        [&](const Hit& hit) { return std::find(own.begin(), own.end(), hit.collider) != own.end(); });
}

float MissionVisibility::NearnessToNook(GameEntity& target) const
{
    constexpr float far = 4, leeway = 0.15f; // Right beside the ring it is in the corner, too.
    GameEntity* ring = nook->MyEntity();
    const float inside = (ring ? ring->GetSizeRadius() : 0) + leeway;
    // The limits run from far to near, so that closer is more. With a ring radius of 0.5, `inside`
    // is 0.65, and a distance of 2.65 gives 0.5.
    return InverseLerp(inside + far, inside, nook->DistanceTo(target, inside + far));
}

void MissionVisibility::MarkNook(GameEntity& target)
{
    Room* room = Room::FindOwnerRoom(&target);
    if (checkVisible || !nookTemplate || !room || room == markedRoom)
        return;
    // Noted before the search, so that a room without a fitting corner isn't searched again in
    // each round.
    markedRoom = room;
    if (nook)
        Destroy(nook->object);
    // Stays empty if the search fails, and hiding is then scored by the rays alone.
    nook = nullptr;
    if (const std::optional<Vec3> place = FindNook(target)) {
        SceneObject* made = Instantiate(nookTemplate.Get(), *place, {});
        made->SetParent(room->ContentRoot()->object);
        nook = made->Get<MissionPlaceObjectDestination>();
        nook->LayDown();
    }
}

// From an open spot along the floor until something stops it, then along that, and down from a seat.
std::optional<Vec3> MissionVisibility::FindNook(GameEntity& target)
{
    constexpr float radius = 0.4f, above = 0.05f, farthest = 12;
    constexpr std::array ways{Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back};
    const QueryOptions roomAndFurniture{.mask = {1}};
    const auto slide = [&](Vec3 from, Vec3 way) {
        const Hit hit = Physics::SphereCast(from, radius, way, farthest, roomAndFurniture);
        // Where nothing is met within reach the sphere stays put, instead of ending up 12 units
        // away.
        return from + way * (hit ? hit.distance : 0);
    };
    const Vec3 middle = target.GetBoundsSafely().center;
    std::optional<Vec3> best;
    float least = Unlimited;
    // Bounds the work, which is done in one go without waiting: 3 starts, 4 ways and 2 crosswise
    // ways make 24 places, each tested with the whole set of rays.
    int starts = 3;
    for (const float far : {0.8f, 1.6f, 2.4f, 3.2f})
        for (const Vec3 aside : ways) {
            const Hit floor = Physics::Raycast(middle + aside * far, Vec3::Down, farthest, roomAndFurniture);
            // The extra 0.05 lifts the sphere off the floor, so that the overlap test below
            // doesn't take the floor for an obstacle.
            const Vec3 start = floor.point + Vec3::Up * (radius + above);
            // The ray from the prop's middle leaves out spots beyond a wall or furniture, the
            // overlap test those where the sphere doesn't fit. Neither uses up a start.
            if (starts == 0 || !floor || Physics::Raycast(middle, aside, far, roomAndFurniture) ||
                Physics::AnyInSphere(start, radius, roomAndFurniture))
                continue;
            --starts;
            for (const Vec3 way : ways)
                for (const Vec3 along : ways) {
                    // Only crosswise pairs are of use: the same way again gains nothing, and the
                    // opposite one leads back out of the corner.
                    if (Dot(way, along) != 0)
                        continue;
                    // Runs from the inside out: to the first obstacle, sideways along it, then
                    // down.
                    const Vec3 place = slide(slide(slide(start, way), along), Vec3::Down) + Vec3::Up * above;
                    // Only a strictly better place replaces the best, so among equals the first
                    // one found stays.
                    if (const float trouble = TroubleAt(target, place, radius); trouble < least) {
                        best = place;
                        least = trouble;
                    }
                }
        }
    return best;
}

/// How little it would hide the prop, how far off and how badly seen it is, and whether something lies there.
float MissionVisibility::TroubleAt(GameEntity& target, Vec3 place, float radius)
{
    constexpr float dislikeOfOpen = 4, dislikeOfWay = 0.1f, dislikeOfThings = 3;
    const Bounds box = target.GetBoundsSafely();
    const float length = RayLengthFor(box);
    const auto free = std::ranges::count_if(detectLines, [&](const DetectLine& line) {
        return IsFree(target, {place, line.direction, length, true});
    });
    const auto* look = GameCameraClearStart::Instance();
    // Smaller is better. A quarter of the rays free costs 1, a distance of 2 costs 0.2 and a
    // height of 0.5 costs 0.5, so 1.7 before the camera's cost and the 3 for an occupied place.
    return dislikeOfOpen * static_cast<float>(free) / static_cast<float>(detectLines.size()) +
        dislikeOfWay * Distance(place, box.center) + place.y +
        (look ? look->CostOf({place, Vec3::One * radius}) : 0) +
        (Physics::AnyInSphere(place, radius, {.mask = hitMask}) ? dislikeOfThings : 0);
}

bool MissionVisibility::CheckConfliction(const List& prevMissions)
{
    // Two missions that both hide a prop, or both show it, get along; only opposite checks on one
    // prop clash.
    const auto* rival = FindMission<MissionVisibility>(prevMissions, [&](const MissionVisibility& prev) {
        return prev.checkVisible != checkVisible && NameOneProp(objective, prev.objective);
    });
    if (logInfo && rival)
        Log::Info(this, "Conflict with prev {0} {1}. Same objective but different check", "MissionVisibility",
            rival);
    return rival;
}

/// Its texts are those of the mission's template.
class MissionVisibilityDesign : public MissionKindDesign<MissionVisibility>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> objectiveDesign = NewObjectiveDesign();
    bool checkVisible = false;

    MissionVisibilityDesign() : MissionKindDesign(&noText, {&objectiveDesign}) {}

    using MissionKindDesign::DescriptionFormat;
    // The wording depends on checkVisible and comes from DefaultFormat, so a given text is
    // dropped, with a log entry if it is valid.
    void DescriptionFormat(const LocalizedText& value) override
    {
        if (value.IsValid())
            Log::Info(this, "MissionVisibilityDesign doesn't support override description!");
    }

protected:
    const LocalizedText& DefaultFormat(const MissionVisibility& kind) const override
    {
        // The direction is the design's own, since that of `kind` may differ until the mission is
        // set up.
        return kind.DescriptionFormat(checkVisible);
    }
    void SetupMissionByDesignChoice(
        MissionVisibility& mission, const MissionDesignChoice& choice, bool) override
    {
        // Without an objective the mission keeps its old direction as well, so that the two stay a
        // pair.
        if (const auto objective = ChosenObjective(mission, choice)) {
            mission.objective = objective;
            mission.checkVisible = checkVisible;
        }
    }

private:
    LocalizedText noText;

    DESCRIBE(MissionVisibilityDesign, MissionKindDesign, (objectiveDesign, checkVisible))
};

}
