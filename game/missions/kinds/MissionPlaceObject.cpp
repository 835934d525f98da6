/*
 * Measures how near a prop is to a ring in the room, and chooses where that ring stands. On setup
 * a mission takes over the ring of an earlier sibling, or generates candidates and draws one by
 * weight. From then on the distance between ring and prop gives the progress, which the mission
 * reports to the ring after each frame. Since siblings may share a ring, numbering and replacing
 * it look at all missions under the same parent. The distance range has to be updated before
 * progress is calculated, as the calculation only reads it.
 */
#include "game/missions/kinds/MissionPlaceObject.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/DebugLines.h"
#include "framework/saves/random/WeightedRandomizer.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "game/camera/GameCameraClearStart.h"
#include "game/camera/eda/EdaGenerator.h"
#include "game/entities/GameEntity.h"
#include "game/missions/Wording.h"

namespace game {

GameEntity* MissionPlaceObjectDestination::MyEntity() const { return Get<GameEntity>(); }

Bounds MissionPlaceObjectDestination::Area() const
{
    return MyEntity() ? MyEntity()->GetBoundsSafely() : Bounds{transform->Position(), {}};
}

void MissionPlaceObjectDestination::UpdateMissionProgress(const Mission* mission)
{
    // Each mission writes under its own id, so several that share the ring keep separate entries
    // in the total.
    if (mission)
        totalProgress.SetNumber(ToText(mission->Id()), mission->Progress());
}

void MissionPlaceObjectDestination::OnFrame() { FloatBehaviour::Set(progress.Get(), totalProgress.Value()); }

void MissionPlaceObject::Destination(MissionPlaceObjectDestination* value)
{
    // Without this, setting the same ring again would hide it and show it anew.
    if (value == destination)
        return;
    // ShowDestination works on the current field, so the old ring has to be hidden before the
    // field changes.
    ShowDestination(false, true);
    destination = value;
    ShowDestination(true, true);
}

void MissionPlaceObject::ShowDestination(bool isShown, bool instant) const
{
    if (destination && destination->transition)
        destination->transition->Transit(isShown, instant);
}

void MissionPlaceObject::UpdateDistanceRange()
{
    GameEntity* ring = destination ? destination->MyEntity() : nullptr;
    // With a radius of 0.5 and both settings at 1, progress is full at 0.5 and gone at 1.5. The
    // lower limit keeps the full zone from shrinking to nothing. Without an entity to give a size,
    // the zone is 0.2.
    distanceRange.min =
        ring ? std::max(ring->GetSizeRadius() * destRadiusToFullProgressDistance, 0.01f) : 0.2f;
    distanceRange.max = distanceRange.min + progressDistanceRange;
}

float MissionPlaceObject::CalculateMissionCompleteProgress()
{
    const SceneObject* room = destination ? destination->object->Parent() : nullptr;
    // While the ring's room is not active the last progress is kept. Measuring there could drop it
    // to 0, because a prop that is inactive counts as 0.
    if (!placeObjective || !destination || (room && !room->ActiveInHierarchy()))
        return Progress();
    UpdateDistanceRange();
    return CalculatePlaceProgressFor(placeObjective->AchieverEntity());
}

float MissionPlaceObjectDestination::DistanceTo(GameEntity& prop, float most) const
{
    constexpr float highest = 0.7f;
    const Bounds& box = prop.PhysicsInfo().GetCachedColliderBounds(true);
    Vec3 centre = transform->Position();
    // Lifts the measuring point to the underside of the prop, by 0.7 at most, and never lowers it.
    // Over a ring at height 0, a prop whose underside is at 0.5 is measured from 0.5; one at 1.2
    // is measured from 0.7, so a gap of 0.5 remains.
    centre.y += Clamp(box.Min().y - centre.y, 0.0f, highest);
    float nearest = Unlimited;
    // The box encloses the colliders, so none of them can be nearer than it is; a box that is too
    // far away spares the loop.
    if (box.DistanceSquared(centre) >= most * most)
        return nearest;
    for (const Collider* collider : prop.PhysicsInfo().CollidersExcludingTriggers()) {
        if (!collider || !collider->Enabled())
            continue;
        // A mesh that is not convex is left out of the measuring. A prop with no other collider
        // therefore stays at Unlimited and gets progress 0.
        if (const auto* mesh = collider->As<MeshCollider>(); mesh && !mesh->Convex())
            Log::Warning(
                this, "Collider {0} in {1} is not convex, distance calculation maybe wrong.", collider, prop);
        else
            nearest = std::min(nearest, Distance(collider->ClosestPoint(centre), centre));
    }
    return nearest;
}

float MissionPlaceObject::CalculatePlaceProgressFor(GameEntity* gameEntity) const
{
    if (!gameEntity || !destination || !gameEntity->object->ActiveInHierarchy())
        return 0;
    if (logInfo) {
        const Vec3 ring = destination->transform->Position();
        DebugLines::Line(ring, gameEntity->PhysicsInfo().GetCachedColliderBounds(true).ClosestPoint(ring));
    }
    const float distance = destination->DistanceTo(*gameEntity, distanceRange.max);
    if (distance == Unlimited)
        return 0;
    // Not clamped: in a range from 0.5 to 1.5, a distance of 1 gives 0.5, but 0.25 gives 1.25.
    // GenerateDestination clamps the value before it uses it as a weight.
    const float reached = 1 - distanceRange.InverseLerpUnclamped(distance);
    if (logInfo)
        Log::Info(this, "{0} progress = {1:p2}, minSqrDistance = {2:f2}, minDistance = {3:f2}", gameEntity,
            reached, distance * distance, distance);
    return reached;
}

void MissionPlaceObject::UpdateWaypoints()
{
    if (GameEntity* target = objectWaypoint ? AchieverOf(placeObjective) : nullptr)
        objectWaypoint->Position(target->GetCachedBoundsSafely().center);
}

std::string MissionPlaceObject::Description() const
{
    // The centre text is empty unless there are several rings to tell apart, so the number appears
    // only where it helps.
    return Filled(destinationCenterText.empty() ? descriptionFormat : descriptionFormatForDestCenterText,
        TitleOf(placeObjective), destinationCenterText);
}

constexpr LayerMask roomAndFurniture{1};

// Its spot may be above a pillow, where it would hang in the air, or half on a rug, which would hide it.
void MissionPlaceObjectDestination::LayDown()
{
    const Bounds box = Area();
    constexpr float above = 0.1f, deepest = 1, round = 0.9f; // In a corner it touches what stands there.
    float ground = -Unlimited;
    // Nine rays: the middle and eight points round it. Normalizing puts the diagonal ones on an
    // ellipse instead of in the corners of the box: with extents of 0.5, a straight ray starts
    // 0.45 from the middle, a diagonal one about 0.32 along each axis.
    for (const float x : {-1.0f, 0.0f, 1.0f})
        for (const float z : {-1.0f, 0.0f, 1.0f}) {
            const Vec3 aside = Scale(Vec3{x, 0, z}.Normalized(), box.extents) * round + Vec3::Up * above;
            if (const Hit hit = Physics::Raycast(box.center + aside, Vec3::Down, deepest, {roomAndFurniture}))
                ground = std::max(ground, hit.point.y);
        }
    // Moves by the gap between the ground and the underside of the box, not straight to the
    // ground, because the transform may lie elsewhere than the underside. With the underside at
    // 0.3 and the ground at 0.05 it sinks by 0.25. If no ray hits, it stays where it is.
    if (ground > -Unlimited)
        transform->Position(transform->Position() + Vec3::Up * (ground - box.Min().y));
}

/// How badly one gets there with something in hand, and sees it: 0 in the open, 1 and more under or between
/// furniture and behind it.
static float TroubleAt(Vec3 place)
{
    constexpr float above = 0.3f, around = 0.95f, headroom = 2;
    constexpr int ways = 8;
    const Vec3 middle = place + Vec3::Up * above;
    int blocked = 0;
    // The rays go out level, 45 degrees apart. Each that is blocked within reach adds an eighth,
    // so a spot with two blocked sides gets 0.25.
    for (int i = 0; i < ways; ++i)
        blocked += static_cast<bool>(
            Physics::Raycast(middle, Quat::Euler(0, 360.0f / ways * static_cast<float>(i), 0) * Vec3::Forward,
                around, {roomAndFurniture}));
    const bool isCovered =
        static_cast<bool>(Physics::Raycast(middle, Vec3::Up, headroom, {roomAndFurniture}));
    const auto* look = GameCameraClearStart::Instance();
    // Cover overhead weighs as much as being blocked on all eight sides. The view cost is added
    // only where a GameCameraClearStart exists.
    return static_cast<float>(blocked) / ways + (isCovered ? 1 : 0) +
        (look ? look->CostOf({middle, Vec3::One * above}) : 0);
}

// What it returns already exists as scene objects, so the caller has to destroy those it does not
// keep.
static std::vector<MissionPlaceObjectDestination*> GenerateCandidates(
    const MissionPlaceObject& mission, const EdaGenerator& generator)
{
    std::vector<MissionPlaceObjectDestination*> candidates;
    for (SceneObject* made : generator.Generate()) {
        if (const auto candidate = made->Get<MissionPlaceObjectDestination>()) {
            candidates.push_back(candidate);
            continue;
        }
        Log::Warning(
            &mission, "Generated dest has no {0}. Destroy it: {1}", "MissionPlaceObjectDestination", made);
        Destroy(made);
    }
    if (mission.logInfo)
        Log::Info(&mission, "Generated {0} dests.", candidates.size());
    return candidates;
}

void MissionPlaceObject::GenerateDestination(const EdaGenerator& generator)
{
    // Kept so that BringDestinationAlong can draw again later. The assignment releases the
    // generator held before, so the parameter must not refer to that one.
    destinationGenerator = std::make_shared<EdaGenerator>(generator);
    const std::vector<MissionPlaceObjectDestination*> candidates = GenerateCandidates(*this, generator);
    if (candidates.empty())
        return Log::Warning(this, "No MissionPlaceObjectDestination generated!");
    WeightedRandomizer<Ref<MissionPlaceObjectDestination>> randomizer;
    for (MissionPlaceObjectDestination* candidate : candidates) {
        // Each candidate becomes the destination for a moment, because the range and the progress
        // are worked out from that field.
        Destination(candidate);
        UpdateDistanceRange();
        const float reached = Clamp01(CalculatePlaceProgressFor(AchieverOf(placeObjective)));
        constexpr float dislike = 7;
        // In the open, progress 0 gives weight 1 and progress 1 gives 0.0001, so a spot at the
        // prop can still be drawn if there is no other. Trouble of 0.25 multiplies the weight by
        // about 0.17, and cover alone by about 0.0009.
        const float weight =
            (1 - 0.9999f * reached) * std::exp(-dislike * TroubleAt(candidate->transform->Position()));
        if (logInfo) {
            Log::Info(this, "Dest weight = {0}, missionProgress = {1}", weight, reached);
            DebugLines::Ray(candidate->transform->Position(), candidate->transform->Forward());
        }
        randomizer.Add(candidate, weight);
    }
    Destination(randomizer.GetRandomElement());
    // Only the chosen ring is laid down; the candidates were weighed at the places where they were
    // generated.
    if (destination)
        destination->LayDown();
    if (logInfo)
        Log::Info(this, "Selected dest: {0}", destination);
    for (MissionPlaceObjectDestination* candidate : candidates)
        if (candidate != destination)
            Destroy(candidate->object);
}

// What the card brings may have taken him to another room since it was generated.
void MissionPlaceObject::BringDestinationAlong()
{
    const Ref<MissionPlaceObjectDestination> left = destination;
    // Without a generator this mission shares a sibling's ring, and the sibling that generated it
    // sees to the move.
    if (!left || left->object->ActiveInHierarchy() || !destinationGenerator)
        return;
    // Passes a copy, since GenerateDestination replaces destinationGenerator while it still needs
    // its argument.
    GenerateDestination(EdaGenerator(*destinationGenerator));
    // Nothing was generated, so the old ring stays in use and must not be destroyed.
    if (destination == left)
        return;
    // The siblings that share the old ring are moved to the new one first, so that none still
    // holds it when it is destroyed.
    if (const SceneObject* card = object->Parent())
        for (MissionPlaceObject* sibling : card->GetAllBelow<MissionPlaceObject>(true))
            if (sibling->destination == left)
                sibling->Destination(destination);
    Destroy(left->object);
}

void MissionPlaceObject::OnEnable()
{
    // Has to come first, so that the steps below show and number the ring that is in use from now
    // on.
    BringDestinationAlong();
    ShowDestination(true, false);
    RestartRoutine("Number", UpdateDestinationCenterText());
}

void MissionPlaceObject::OnAfterFrame()
{
    if (destination)
        destination->UpdateMissionProgress(this);
    UpdateWaypoints();
}

void MissionPlaceObject::OnDestroy()
{
    if (destination)
        Destroy(destination->object);
}

/// Where its progress begins, and where it is full.
void MissionPlaceObject::OnDrawGuides(bool)
{
    if (!destination)
        return;
    UpdateDistanceRange();
    for (const float radius : {distanceRange.min, distanceRange.max})
        DebugLines::Sphere(destination->transform->Position(), radius, Color::Green);
}

Routine MissionPlaceObject::UpdateDestinationCenterText()
{
    // Waits for the end of the frame, so that rings which siblings get during this frame are
    // counted too.
    co_await FrameEnd();
    destinationCenterText = DestinationNumber();
    if (destination)
        destination->SetCenterText(destinationCenterText);
}

// Lists the different rings in the order of the siblings and gives the place of its own, from 1.
// Missions with rings A, A and B get 1, 1 and 2. With a single ring, or none of its own, the text
// is empty.
std::string MissionPlaceObject::DestinationNumber() const
{
    std::vector<const MissionPlaceObjectDestination*> all;
    if (const SceneObject* parent = object->Parent())
        for (const MissionPlaceObject* sibling : parent->GetAllBelow<MissionPlaceObject>())
            if (sibling->destination && std::ranges::count(all, sibling->Destination()) == 0)
                all.push_back(sibling->destination);
    const auto own = std::ranges::find(all, Destination());
    return all.size() > 1 && own != all.end() ? ToText(own - all.begin() + 1) : "";
}

bool MissionPlaceObject::CheckConfliction(const List& prevMissions)
{
    const auto* rival = FindMission<MissionPlaceObject>(prevMissions, [&](const MissionPlaceObject& prev) {
        // One prop cannot lie in two rings. Asking for it twice in the same ring is no conflict.
        return prev.destination != destination && NameOneProp(placeObjective, prev.placeObjective);
    });
    if (logInfo && rival)
        Log::Info(this, "{0} conflict with prev mission {1}.", *this, rival);
    return rival;
}

class MissionPlaceObjectDesign : public MissionKindDesign<MissionPlaceObject>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> placeObjectiveDesign = NewObjectiveDesign();
    bool usePrevDestination = false;   ///< That of an earlier sibling, if there is one:
    int prevDestinationOffset = 1;     ///< the so-manieth, from the nearest.
    EdaGenerator destinationGenerator; ///< Of several, one is drawn that the prop is far from.
    LocalizedText descriptionFormat;
    LocalizedText descriptionFormatForDestCenterText;

    MissionPlaceObjectDesign() : MissionKindDesign(&descriptionFormat, {&placeObjectiveDesign}) {}

    std::string Description() const override { return {}; }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override
    {
        std::vector<LocalizedText> texts = MissionKindDesign::GetAllLocalizedTexts();
        texts.push_back(descriptionFormatForDestCenterText);
        return texts;
    }

protected:
    void SetupMissionByDesignChoice(
        MissionPlaceObject& mission, const MissionDesignChoice& choice, bool forDesignTest) override;

private:
    void FindPrevDestinationFor(MissionPlaceObject& mission) const;

    DESCRIBE(MissionPlaceObjectDesign, MissionKindDesign,
        (placeObjectiveDesign, usePrevDestination, prevDestinationOffset, destinationGenerator,
            descriptionFormat, descriptionFormatForDestCenterText))
};

void MissionPlaceObjectDesign::SetupMissionByDesignChoice(
    MissionPlaceObject& mission, const MissionDesignChoice& choice, bool forDesignTest)
{
    if (const auto objective = ChosenObjective(mission, choice)) {
        mission.placeObjective = objective;
        mission.descriptionFormat = descriptionFormat;
        mission.descriptionFormatForDestCenterText = descriptionFormatForDestCenterText;
        objective->InitializeByMission(&mission);
    }
    // A design test gets no ring: it leaves before anything is generated and has its progress set
    // to 0.
    if (forDesignTest) {
        mission.Destination(nullptr);
        return mission.OverrideProgress(0);
    }
    // A repeated setup would otherwise leave the former ring in the scene, and the check below
    // would take it for the new one.
    if (MissionPlaceObjectDestination* old = mission.Destination()) {
        Destroy(old->object);
        mission.Destination(nullptr);
        Log::Info(this, "Destroy existed dest: {0}", old);
    }
    if (usePrevDestination)
        FindPrevDestinationFor(mission);
    // Also reached when an earlier ring was wanted but too few siblings have one.
    if (!mission.Destination())
        mission.GenerateDestination(destinationGenerator);
}

void MissionPlaceObjectDesign::FindPrevDestinationFor(MissionPlaceObject& mission) const
{
    const SceneObject* parent = mission.object->Parent();
    int count = 0;
    // Walks back from the sibling just before this one and counts only those that have a ring. For
    // a mission at index 4, with rings at 0, 1 and 3, an offset of 2 finds the one at 1.
    for (int i = parent ? mission.object->SiblingIndex() : 0; i-- > 0;)
        if (const auto prev = parent->Child(i)->Get<MissionPlaceObject>();
            prev && prev->destination && ++count >= prevDestinationOffset)
            return mission.Destination(prev->destination);
}

}
