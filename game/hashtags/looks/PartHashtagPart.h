#pragma once
#include "framework/motion/transitions/TransformTransitions.h"
#include "framework/wiring/Getters.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/hashtags/looks/PartHashtag.h"

namespace game {

class GameEntity;

/// One eye, or one leg. Its place in the template is the direction in which it goes to the prop's surface.
class PartHashtagPiece : public Component
{
public:
    Ref<ScaleTransitionWidget> scaleTransitionWidget;
    Ref<TransitionManager> transition; ///< None: the one beside it.
    bool isOfFace = true;              ///< Which nothing should hide.

    TransitionManager* Transition();
    /// It pops in to the size that it has now.
    void UpdateScale();

    DESCRIBE(PartHashtagPiece, Component, (scaleTransitionWidget, transition, isOfFace), (UpdateScale))
};

/// Below a body: has pieces that aren't solid go with it instead, as with a face that turns.
class PartHolder : public Component
{
    DESCRIBE(PartHolder, Component, ())
};

/// The root of what a part hashtag puts on a prop. It keeps its pieces in mind when they have left it for the
/// prop's bodies.
class PartHashtagPart : public Component
{
public:
    const std::vector<Ref<PartHashtagPiece>>& Pieces() { return piecesGetter.GetComponentsInChildren(this); }
    ObjectRenderPartsInfo* RenderPartsInfo() { return renderPartsInfoGetter.GetComponent(this); }
    PartHashtag* Hashtag() const { return hashtag; }
    bool AllPiecesAreStateIn();

    void InitializeByPartHashtag(PartHashtag* partHashtag);
    void UpdatePiecesScale();
    void TransitionInPieces(bool instant);
    void TransitionOutPieces(bool instant);
    /// So that paint reaches it too.
    void AddRenderPartsToEntity(GameEntity* gameEntity);
    void RemoveRenderPartsFromEntity(GameEntity* gameEntity);
    /// With its pieces, wherever they are.
    void DestroySafely();

private:
    ComponentsGetter<PartHashtagPiece> piecesGetter;
    RequiredComponentGetter<ObjectRenderPartsInfo> renderPartsInfoGetter;
    Ref<PartHashtag> hashtag;

    DESCRIBE(PartHashtagPart, Component, (), (TransitionInPieces, TransitionOutPieces, Hashtag))
};

}
