/*
 * Gathers, kind by kind, boxes around what a picture ought to show: his face, other faces, his
 * limbs, what the current role or card asks for, and tagged objects. A caller asks `Of` for a
 * kind; its place in a table picks the finder, which fills a list that is kept in `known` and
 * shared by whoever asks again in that frame. `FaceOf` draws on the same lists, while `WorthOf`
 * reads the table alone. Entries without an entity have a null `whose` and count by their box
 * only.
 */
#include "game/camera/sight/MustSee.h"
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Reset.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/looks/PartHashtagPart.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/player/Player.h"
#include "game/player/PlayerDummy.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/actings/StoryMissionActing.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

namespace {

using List = std::vector<MustSee>;

// In the space of the head, so it has to go through `AsDrawn` or `PointToWorld` before it is a
// place in the scene.
constexpr Vec3 nose{0, 0.14f, 0.1f};

Bounds FaceAround(Vec3 middle)
{
    constexpr float withBrim = 0.16f;
    return {middle, Vec3::One * withBrim};
}

/// It hangs on a body that lies at his neck.
void FindHisFace(List& found)
{
    // Kept from call to call and looked up again only once the reference is empty, as this runs in
    // each frame that asks for his face.
    static Ref<PlayerHeadYawToCamera> gaze;
    const Player* man = Player::Instance();
    if (!gaze && man)
        gaze = man->GetBelow<PlayerHeadYawToCamera>();
    GameEntity* head = PlayerEntities::HisHead();
    if (head && gaze && gaze->headBone)
        found.push_back({head, FaceAround(gaze->AsDrawn(nose))});
}

// The trunk has to stay last: `InTheWay::FindBeforeRestOfHim` takes the back of this list for it.
void FindLimbs(List& found)
{
    const Player* man = Player::Instance();
    if (!man || !man->Body())
        return;
    const PlayerBody& body = *man->Body();
    for (const Rigidbody* limb : {body.handRightRigidbody.Get(), body.handLeftRigidbody.Get(),
             body.footRightRigidbody.Get(), body.footLeftRigidbody.Get()})
        if (limb)
            found.push_back({GameEntity::GetFrom(limb), {limb->Position(), Vec3::One * 0.1f}});
    if (!body.chestRigidbody || body.ChildRigidbodies().empty())
        return;
    const Rigidbody* hip = body.ChildRigidbodies().front(); // The others hang on it.
    // One box from chest to hip, as each end brings its own small box into the union.
    Bounds trunk{body.chestRigidbody->Position(), Vec3::One * 0.1f};
    trunk.Unite({hip->Position(), Vec3::One * 0.1f});
    found.push_back({GameEntity::GetFrom(hip), trunk});
}

/// `Scenes::FindAll` would make a list in each frame.
template<class T>
void EachActive(const auto& visit)
{
    for (const auto& group : Census::groups)
        if (group->type == &TypeOf<T>())
            for (Component* component : group->components)
                if (component->EnabledAndActive())
                    visit(static_cast<T&>(*component));
}

// An entity may be entered several times, by its front and by each piece of its face; `FaceOf`
// unites them. Copies of him go in without an entity, so `FaceOf` never returns theirs.
void FindFaces(List& found)
{
    EachActive<KnownByFront>([&](KnownByFront& front) {
        if (GameEntity* thing = front.Get<GameEntity>())
            found.push_back({thing, front.Face()});
    });
    EachActive<PartHashtagPiece>([&](PartHashtagPiece& piece) {
        const Ref<MeshRenderer> drawn = piece.isOfFace ? piece.GetBelow<MeshRenderer>() : nullptr;
        if (drawn)
            found.push_back({GameEntity::GetFrom(&piece), drawn->Bounds()});
    });
    EachActive<PlayerDummy>([&](const PlayerDummy& copy) {
        if (copy.Head())
            found.push_back({nullptr, FaceAround(copy.Head()->PointToWorld(nose))});
    });
}

// One box for each toy, around all its meshes together. A toy without any leaves `all` empty and
// is left out.
void FindFacesOfHouse(List& found)
{
    static const int tag = Tags::NumberOf("Face");
    for (const SceneObject* toy : Census::WithTag(tag)) {
        std::optional<Bounds> all;
        if (toy->ActiveInHierarchy())
            toy->EachBelow<MeshRenderer>([&all](const MeshRenderer& drawn) { Unite(all, drawn.Bounds()); });
        if (all)
            found.push_back({nullptr, *all});
    }
}

// A role in preparation goes before the card, which isn't looked at until there is none. Null,
// inactive and repeated things are dropped by `add`, so several objectives may name the same one.
void FindWanted(List& found)
{
    const auto add = [&found](GameEntity* thing) {
        if (thing && thing->object->ActiveInHierarchy() &&
            std::ranges::none_of(found, [=](const MustSee& one) { return one.whose == thing; }))
            found.push_back({thing, thing->GetCachedBoundsSafely()});
    };
    const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
    if (const GameMissionPreparer::Info role = preparer ? preparer->PreparingInfo() : nullptr) {
        std::ranges::for_each(role->CandidateEntitiesInCurrentRoom(), add);
        return;
    }
    StoryMission* card = GameMissionController::MissionInScene();
    if (!card)
        return;
    if (GameDirector::InstanceCurrentStateType() == GameDirectorStateType::MissionComplete) {
        const auto addNamed = [&add](GameEntity* thing) {
            if (thing && !thing->GetAbove<Player>())
                add(thing);
        };
        for (const auto& named : card->KeyObjectives())
            addNamed(named ? named->AchieverEntity() : nullptr);
        // Of these actions just the first source counts, and those done at once are passed over.
        for (const auto& acting : card->endActings)
            for (const auto& action : acting->keyObjectiveActions)
                if (action->doMethod != StoryMissionAction::DoMethod::Instant &&
                    !action->entitySources.empty())
                    addNamed(action->entitySources.front().GetGameEntity(card));
        return;
    }
    const bool isAllDone = card->Progress() >= 1; // The notice tells what that was.
    // While the card is below 1, a line that has reached 1 is skipped; with the card at 1,
    // finished lines count again.
    for (const Mission* line : card->Missions()) {
        if (!line || (line->Progress() >= 1 && !isAllDone))
            continue;
        for (const auto& objective : line->Objectives())
            if (objective)
                add(objective->AchieverEntity());
        if (line->Destination())
            add(line->Destination()->MyEntity());
    }
}

// Unlike the faces of the house, these get a box for each renderer, not one for the whole object.
void FindSights(List& found)
{
    static const int sight = Tags::NumberOf("Sight");
    for (const SceneObject* shown : Census::WithTag(sight))
        if (shown->ActiveInHierarchy())
            shown->EachBelow<Renderer>([&](const Renderer& drawn) {
                found.push_back({nullptr, drawn.Bounds()});
            });
}

struct KindOfSight
{
    void (*find)(List& found);
    float worth;
};
/// In the order of the kinds.
constexpr std::array<KindOfSight, MustSee::kindCount> kinds{{{FindHisFace, 4}, {FindFaces, 2}, {FindLimbs, 1},
    {FindWanted, 1}, {FindSights, 1}, {FindFacesOfHouse, 2}}};

struct Known
{
    List all;
    int frame = -1; ///< When it was looked for.
};
// Holds plain results of the last search, so the reset must empty the lists and put `frame` back
// to -1, or entries from before it could pass for current ones.
std::array<Known, MustSee::kindCount> known;
const ResetAtStart forgetSights{[] { known = {}; }};

}

// A kind has to be a single bit: 4 has two trailing zeros and so gives place 2, `FindLimbs`. Of
// several bits the lowest would win, and 0 would point past the table. The list is refilled in a
// later frame, so don't hold on to its entries.
const std::vector<MustSee>& MustSee::Of(Kind kind)
{
    const int place = std::countr_zero<unsigned>(kind);
    auto& [all, frame] = known[place];
    // The first request in frame 7 swaps the old number for 7 and searches; the second finds 7 and
    // takes the list as it is. What turns up later in that frame waits for the next.
    if (std::exchange(frame, Time::FrameCount()) != Time::FrameCount()) {
        all.clear();
        kinds[place].find(all);
    }
    return all;
}

// Empty if no face is known for the thing, which differs from a box of no size.
std::optional<Bounds> MustSee::FaceOf(const GameEntity& thing)
{
    std::optional<Bounds> face;
    for (const MustSee& part : Of(Face))
        if (part.whose == &thing)
            Unite(face, part.box);
    return face;
}

float MustSee::WorthOf(Kind kind) { return kinds[std::countr_zero<unsigned>(kind)].worth; }

}
