/*
 * Runs a grown part and its pieces as one: materials, transitions, the entity's list of render
 * parts, and removal. InitializeByPartHashtag comes first, as Hashtag returns what it stores.
 * Pieces may hang below the prop's bodies by then, so the methods reach them through Pieces and
 * skip those that are gone.
 */
#include "game/hashtags/looks/PartHashtagPart.h"
#include "framework/wiring/GetOrAdd.h"
#include "framework/wiring/SimpleTransitionManager.h"
#include "game/entities/GameEntity.h"

namespace game {

TransitionManager* PartHashtagPiece::Transition()
{
    return &GetOrAdd<SimpleTransitionManager>(transition, *this);
}

void PartHashtagPiece::UpdateScale()
{
    if (scaleTransitionWidget)
        scaleTransitionWidget->ScaleIn(transform->LocalScale());
}

bool PartHashtagPart::AllPiecesAreStateIn()
{
    // A piece that is gone counts as in, and so does a part without pieces.
    return std::ranges::all_of(
        Pieces(), [](PartHashtagPiece* piece) { return !piece || piece->Transition()->IsStateIn(); });
}

void PartHashtagPart::InitializeByPartHashtag(PartHashtag* partHashtag)
{
    // The settings go on before the defaults are updated, so that the defaults follow them.
    partHashtag->materialSettings.ApplyTo(RenderPartsInfo());
    RenderPartsInfo()->UpdateDefaultMaterials();
    hashtag = partHashtag;
}

void PartHashtagPart::UpdatePiecesScale()
{
    for (PartHashtagPiece* piece : Pieces())
        if (piece)
            piece->UpdateScale();
}

void PartHashtagPart::TransitionInPieces(bool instant)
{
    for (PartHashtagPiece* piece : Pieces())
        if (piece)
            piece->Transition()->TransitionIn(instant);
}

void PartHashtagPart::TransitionOutPieces(bool instant)
{
    for (PartHashtagPiece* piece : Pieces())
        if (piece)
            piece->Transition()->TransitionOut(instant);
}

void PartHashtagPart::AddRenderPartsToEntity(GameEntity* gameEntity)
{
    if (gameEntity)
        for (const auto& part : RenderPartsInfo()->Parts())
            gameEntity->RenderPartsInfo()->AddPart(part);
}

void PartHashtagPart::RemoveRenderPartsFromEntity(GameEntity* gameEntity)
{
    // The list is read from the part itself, so this has to run before DestroySafely.
    if (gameEntity)
        for (const auto& part : RenderPartsInfo()->Parts())
            gameEntity->RenderPartsInfo()->RemovePart(part);
}

void PartHashtagPart::DestroySafely()
{
    // They leave first, so that nobody takes them for the prop's during the rest of the frame.
    const auto discard = [](SceneObject* gone) {
        gone->SetParent(nullptr);
        Destroy(gone);
    };
    // Destroying the root alone would leave behind the pieces that were moved below the prop's
    // bodies. The root goes last, since the pieces are reached through it.
    for (PartHashtagPiece* piece : Pieces())
        if (piece)
            discard(piece->object);
    discard(object);
}

}
