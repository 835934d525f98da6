/*
 * Works out afresh what a view is about: the faces that count, the things that matter with him and
 * what a close-up shows. Find fills its three lists in a fixed order, since each step reads what
 * the one before left: the close-up's things decide which faces count, and both decide whether the
 * card's things are added. The phase of the game can cut the choice of faces short.
 */
#include "game/camera/sight/Subjects.h"
#include "engine/rendering/Camera.h"
#include "game/camera/CameraRigsBlender.h"
#include "game/camera/rigs/ClearView.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

// While the placer is confirming, the entity placed last is asked, otherwise the one still being
// placed. Its tool's target goes before what the tool has detected; without a placer or such a
// tool there is none.
static GameEntity* FindPointedAt()
{
    PropPlacer* placer = PropPlacer::Instance();
    const GameEntity* sticker = !placer ? nullptr
        : placer->IsConfirming()        ? placer->LastPlacedEntity()
                                        : placer->ActivePropPlacerObject()->PlacingEntity();
    const DecoToolForGameEntity* tool = sticker ? sticker->Get<DecoToolForGameEntity>() : nullptr;
    if (!tool)
        return nullptr;
    return tool->ToolTargetEntity() ? tool->ToolTargetEntity() : tool->DetectedEntity();
}

void Subjects::Find()
{
    FindFaces(FindShown());
    FindThings();
}

// Rests on FindFaces putting his face before all others, so the first entry is enough.
bool Subjects::IsHeMeant() const
{
    return !faces.empty() && faces.front().whose == PlayerEntities::HisHead();
}

bool Subjects::IsShown(const GameEntity& one) const { return std::ranges::count(shown, &one) > 0; }

bool Subjects::IsWanted(const GameEntity& thing)
{
    return std::ranges::any_of(
        MustSee::Of(MustSee::Wanted), [&](const MustSee& one) { return one.whose == &thing; });
}

bool Subjects::FindShown()
{
    shown.clear();
    bool isWithoutHim = false;
    const Ref<CameraRigsBlender> blender =
        Camera::Main() ? Camera::Main()->Get<CameraRigsBlender>() : nullptr;
    if (!blender)
        return false;
    // Of two rigs that blend at 0.3 and 0.7 only the second counts; at 0.5 each, neither does.
    for (const CameraRig* rig : blender->cameraRigs)
        if (const auto* closeUp = rig ? rig->As<GameEntitiesFocusCameraRig>() : nullptr;
            closeUp && closeUp->Weight() > 0.5f)
        {
            shown.clear(); // The last has the say.
            const Ref<ClearView> view = closeUp->Get<ClearView>();
            isWithoutHim = view && view->IsWithoutHim();
            // Nulls are left out, so a close-up of nothing reads as the player's own view.
            std::ranges::copy_if(closeUp->GameEntities(), std::back_inserter(shown),
                [](const GameEntity* thing) { return thing; });
        }
    return isWithoutHim;
}

void Subjects::FindFaces(bool isWithoutHim)
{
    faces.clear();
    const GameDirectorStateType phase = GameDirector::InstanceCurrentStateType();
    if (phase == GameDirectorStateType::PrepareMission) {
        if (GameEntity* thing = FindPointedAt())
            faces.push_back({thing, thing->GetCachedBoundsSafely()});
        return;
    }
    if (phase == GameDirectorStateType::Ending)
        return; // Its picture is set so that nothing is in the way, and the marrow beside him has eyes.
    if (phase == GameDirectorStateType::Deco && shown.empty())
        return; // Whoever furnishes looks at the furniture.
    // His face counts unless the close-up leaves him out, even if it doesn't list him. Another's
    // must be listed by the close-up or, in the player's own view, be wanted.
    const auto isMeant = [&](const MustSee& face) {
        if (face.whose == PlayerEntities::HisHead())
            return !isWithoutHim;
        return shown.empty() ? face.whose && IsWanted(*face.whose)
                             : std::ranges::count(shown, face.whose.Get()) > 0;
    };
    for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Face})
        std::ranges::copy_if(MustSee::Of(kind), std::back_inserter(faces), isMeant);
}

void Subjects::FindThings()
{
    things.clear();
    // Passes over what sits below the player and what is already in, so a held thing that the card
    // wants too is listed once.
    const auto add = [this](GameEntity* thing) {
        if (thing && !thing->GetAbove<Player>() && !std::ranges::count(things, thing, &Ref<GameEntity>::Get))
            things.push_back(thing);
    };
    const Player* man = Player::Instance();
    if (man && man->ObjectsPicker())
        std::ranges::for_each(man->ObjectsPicker()->PickedGameEntities(), add);
    const StoryMission* card = GameMissionController::MissionInScene();
    // Held things count in every phase, the card's only in the player's own view and with his face
    // found. In the ending no face is found, so it stops here.
    if (!shown.empty() || !IsHeMeant() || !card)
        return;
    for (const auto& objective : card->KeyObjectives())
        if (objective)
            add(objective->AchieverEntity());
    for (const MustSee& one : MustSee::Of(MustSee::Wanted))
        add(one.whose);
}

}
