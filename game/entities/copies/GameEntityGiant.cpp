/*
 * Replaces the standing giant with a fresh one in a chain of steps run by UpdateInstance. A
 * GameEntityDummy makes the copy from the target entity or merchandise; the copy is then stripped,
 * given colliders, turned, measured, stood on scaleRoot, enlarged and moved to its distance. The
 * order matters: the underside is felt for by means of the colliders, and boundsOriginal has to be
 * taken after the turn and before the enlargement. That box, boundsScaled and currentScaleRatio
 * carry results on to later steps. The Rigidbody follows at least one frame later, in BecomeBody.
 */
#include "game/entities/copies/GameEntityGiant.h"
#include "engine/rendering/DetailGroup.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/motion/transitions/TransformTransitions.h"
#include "framework/wiring/Transforms.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/focus/CameraPointOfInterest.h"
#include "game/common/graphics/BoundsDrawer.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/copies/GameEntityDummy.h"
#include "game/entities/modifiers/GameEntityClearModifier.h"
#include "game/entities/modifiers/GameEntityModifiers.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

// An entity without merchandise leaves the earlier targetMerchandise in place, unlike
// SetTargetMerchandiseByGameEntity, which then clears it.
void GameEntityGiant::TargetEntity(GameEntity* value)
{
    if (!value || value == targetEntity)
        return;
    targetEntity = value;
    if (value->Merchandise())
        targetMerchandise = value->Merchandise();
}

void GameEntityGiant::TargetMerchandise(Merchandise* value) { targetMerchandise = value; }

void GameEntityGiant::SetTargetMerchandiseByGameEntity(GameEntity* gameEntity)
{
    if (gameEntity)
        targetMerchandise = gameEntity->Merchandise();
}

// The flag is set here too, because MakeCopy goes by it and not by which of the two targets was
// set last.
void GameEntityGiant::CopyFrom(const MerchandiseOrGameEntity& prop)
{
    copyFromEntity = prop.GameEntity() != nullptr;
    copyFromEntity ? TargetEntity(prop.GameEntity()) : TargetMerchandise(prop.Merchandise());
}

// A spawner or dummy that is already there keeps its own settings. Only those added here are set
// up to leave the rotation of the copy alone.
GameEntityDummy* GameEntityGiant::EntityDummy()
{
    if (entityDummy)
        return entityDummy;
    if (!Get<TemplateSpawner>())
        object->Add<TemplateSpawner>()->worldRotationStays = true;
    entityDummy = Get<GameEntityDummy>();
    if (!entityDummy) {
        entityDummy = object->Add<GameEntityDummy>();
        entityDummy->setIdentityLocalRotation = false;
    }
    return entityDummy;
}

void GameEntityGiant::OnCreate()
{
    if (!cameraInterestPointBuilder)
        cameraInterestPointBuilder = GetBelow<CameraPointOfInterestBuilder>();
    if (!clearModifier)
        clearModifier = Get<GameEntityClearModifier>();
    if (!scaleModifier)
        scaleModifier = Get<GameEntityScaleModifier>();
}

void GameEntityGiant::OnFrame()
{
    if (!isDebugNewBounds || !giant)
        return;
    // The first box was measured by Enlarge, before KeepDistance moved the root, and the second is
    // measured now, so the two can lie apart by that correction.
    BoundsDrawer::DrawBounds(boundsScaled, 0);
    BoundsDrawer::DrawBounds(giant->RendererBoundsInfo().GetBounds(), 0);
}

Ref<WidgetTransitionManager> GameEntityGiant::ScaleTran() const
{
    return scaleRoot ? scaleRoot->Get<WidgetTransitionManager>() : nullptr;
}

Ref<ScaleTransitionWidget> GameEntityGiant::ScaleWidget() const
{
    return scaleRoot ? scaleRoot->Get<ScaleTransitionWidget>() : nullptr;
}

void GameEntityGiant::UpdateInstance()
{
    // Brings scaleRoot back to its unenlarged scale first, as the new copy is measured and placed
    // at that size.
    Transit(false);
    if (const Ref<GameEntity> previous = std::exchange(giant, nullptr)) {
        // A destroyed object lingers as dying for a while, so it is switched off to be out of the
        // scene at once.
        previous->object->Active(false);
        Destroy(previous->object);
    }
    // No copy is made without a scaleRoot, which is why Turn, StandOnScaleRoot and KeepDistance
    // use it unchecked.
    giant = scaleRoot ? MakeCopy() : nullptr;
    if (!giant) {
        Log::Info(this, "Failed to {0}. Target entity = {1}, merch = {2}", "UpdateInstance", targetEntity,
            targetMerchandise);
        return;
    }
    // Listeners get the copy raw here: not yet stripped, turned or placed.
    onInstanceJustSpawned.Raise(giant->transform);
    Strip();
    if (!noCollider)
        AddMeshColliders();
    ShowMostDetail();
    Turn();
    boundsOriginal = giant->RendererBoundsInfo().GetBounds();
    StandOnScaleRoot();
    Enlarge();
    if (notCastShadow)
        SwitchOffShadows();
    if (isKeepDistanceWithPlayer)
        KeepDistance();
    // Restarting by name keeps a routine that still waits for the previous giant from running
    // beside this one.
    RestartRoutine("BecomeBody", BecomeBody());
    if (buildInterestPointForInstance && cameraInterestPointBuilder)
        cameraInterestPointBuilder->Build(giant.Get());
    // The new Rigidbody is not there yet when listeners hear of this.
    onInstanceUpdateDone.Raise(giant->transform);
}

// The entity is taken only if copyFromEntity is set and there is one; otherwise the merchandise
// is. With neither, the dummy keeps the target it has. Null if the dummy ends up without a copy.
GameEntity* GameEntityGiant::MakeCopy()
{
    GameEntityDummy& dummy = *EntityDummy();
    if (copyFromEntity && targetEntity)
        dummy.Target().GameEntity(targetEntity);
    else if (targetMerchandise)
        dummy.Target().Merchandise(targetMerchandise);
    dummy.Initialize();
    // An unchanged target leaves the dummy with the copy that has just been thrown away.
    if (!dummy.DummyGameEntity() || dummy.DummyGameEntity()->object->IsDying())
        dummy.UpdateInstance();
    return dummy.DummyGameEntity();
}

// Without a clearModifier the copy keeps its scripts and bodies, and onCleanDone is not raised.
void GameEntityGiant::Strip()
{
    if (!clearModifier)
        return;
    clearModifier->ClearTargetScripts(giant.Get());
    clearModifier->ClearTargetRigidbodys(giant->transform);
    onCleanDone.Raise(giant->transform);
}

// Meshes outside any DetailGroup all count. Within a group a single level becomes solid: level 1
// if there are several, else level 0. Of levels 0, 1 and 2, the meshes of 0 and 2 are struck from
// the list.
void GameEntityGiant::AddMeshColliders() const
{
    std::vector<MeshHolder*> holders = giant->GetAllBelow<MeshHolder>(true);
    for (const DetailGroup* group : giant->GetAllBelow<DetailGroup>(true)) {
        const size_t solidLevel = group->levels.size() > 1 ? 1 : 0;
        for (size_t level = 0; level < group->levels.size(); ++level)
            for (const Ref<Renderer>& renderer : group->levels[level].renderers)
                if (renderer && level != solidLevel)
                    std::erase(holders, renderer->Get<MeshHolder>().Get());
    }
    for (const MeshHolder* holder : holders) {
        if (!holder->SharedMesh())
            continue;
        holder->object->Add<MeshCollider>()->Material(hardPhysicMaterial);
        holder->object->Layer(object->Layer());
    }
}

void GameEntityGiant::ShowMostDetail() const
{
    for (DetailGroup* group : giant->GetAllBelow<DetailGroup>(true)) {
        // A group below an inactive parent would stay hidden, so it is hung directly under the
        // giant. The giant's own object is left out, as it cannot become its own child.
        if (!group->object->ActiveInHierarchy() && group->object != giant->object) {
            Log::Info(group, "{0} ({1}) was moved under {2} to make it active.", *group,
                HierarchyName(group->transform), "GiantInstance");
            group->object->SetParent(giant->object);
        }
        group->Force(0);
    }
}

void GameEntityGiant::Turn() const
{
    if (notCopyRotationFromEntity)
        giant->transform->LocalRotation(Quat::Identity);
    if (eularYFollowScaleRoot)
        SetLocalEulerAngleY(giant->transform, scaleRoot->Eulers().y);
}

// The box around something that is turned reaches lower than the thing, so its real underside is felt for,
// high above all else.
void GameEntityGiant::StandOnScaleRoot() const
{
    constexpr float lift = 100;
    // The shift would put the middle of the box's bottom on scaleRoot. The copy is hung 100 above
    // that place while its underside is felt for.
    const Vec3 base = scaleRoot->Position(), shift = base - BoundsUtility::GetBottomCenter(boundsOriginal);
    const Vec3 standing = giant->transform->Position() + shift, corner = boundsOriginal.Min() + shift;
    giant->object->SetParent(scaleRoot);
    giant->transform->Position(standing + Vec3::Up * lift);

    // Sweeps a sphere upwards from half the lift, so that it meets the raised copy from below. Its
    // radius is half the diagonal of the box.
    const auto feel = [&](Vec3 below) {
        return Physics::SphereCast(
            below + Vec3::Up * (lift / 2), boundsOriginal.extents.Length(), Vec3::Up, lift);
    };
    // This is where the raised box ends, and it stands if nothing is hit, so that the box itself
    // then rests on the root.
    float lowest = base.y + lift;
    if (const Hit middle = feel(base)) {
        const Hit side = feel(corner);
        lowest = side ? std::min(middle.point.y, side.point.y) : middle.point.y;
    }
    // With the root at height 0 and the underside felt at 102, the copy ends 2 lower than its box
    // alone would have put it.
    giant->transform->Position(standing + Vec3::Up * (lift - (lowest - base.y)));
}

void GameEntityGiant::Enlarge()
{
    // Without a scaleModifier the last ratio stays, which is 1 at first.
    if (scaleModifier)
        currentScaleRatio = scaleModifier->CheckScaleRatio(boundsOriginal);
    if (const Ref<ScaleTransitionWidget> widget = ScaleWidget())
        widget->ScaleIn(Vec3::One * currentScaleRatio);
    Transit(true);
    // Measured straight after the transition is started, so the scale has to be reached at once.
    // CorrectionOffsetZ works from this box.
    boundsScaled = giant->RendererBoundsInfo().GetBounds();
    if (cameraBounds) {
        // A box of 1 by 2 by 1 at a ratio of 10 gives a scale of 10, 20, 10, which equals the
        // giant's size if the object measures one unit.
        cameraBounds->transform->LocalScale(boundsOriginal.Size() * currentScaleRatio);
        cameraBounds->transform->Position(transform->Position());
    }
}

void GameEntityGiant::SwitchOffShadows() const
{
    for (MeshRenderer* renderer : giant->GetAllBelow<MeshRenderer>()) {
        renderer->Shadows(ShadowCasting::Off);
        Log::Info(renderer, "casts no shadow any more");
    }
}

// A front at z = -3 and a wanted distance of 1.5 give a move of 4.5. The stored boundsScaled does
// not move along, so a second call for the same giant would shift it again.
void GameEntityGiant::KeepDistance() const
{
    const Vec3 correction = Vec3::Forward * CorrectionOffsetZ();
    scaleRoot->Position(scaleRoot->Position() + correction);
    if (cameraBounds)
        cameraBounds->transform->Position(cameraBounds->transform->Position() + correction);
}

Routine GameEntityGiant::BecomeBody()
{
    // The bodies that it was stripped of stay until the frame ends.
    do
        co_await NextFrame();
    while (giant && giant->Get<Rigidbody>() && giant->Get<Rigidbody>()->IsDying());
    // The giant may have gone while this waited, or may have kept a body of its own, which is then
    // left as it is.
    if (!giant || giant->Get<Rigidbody>())
        co_return;
    auto* body = giant->object->Add<Rigidbody>();
    body->Kinematic(true);
    // Volume grows with the cube of the scale: at a ratio of 10, the new body's initial mass is
    // multiplied by 1000.
    body->Mass(isMassByScale ? body->Mass() * std::pow(currentScaleRatio, 3.0f) : mass);
    body->Interpolate(rigidInterpolationType);
}

void GameEntityGiant::Transit(bool isIn) const
{
    if (const Ref<WidgetTransitionManager> transition = ScaleTran())
        transition->Transit(isIn, true);
}

/// Toolbox: Tells another part of the scene that a giant stands.
class GameEntityGiantEventTrigger : public Component
{
public:
    // Has to stay the same while this is enabled, since OnDisable stops listening to whatever is
    // set by then.
    Ref<GameEntityGiant> target;
    TransformEvent onUpdateDone;

    void OnEnable() override
    {
        if (target)
            target->onInstanceUpdateDone.Add(this, &GameEntityGiantEventTrigger::Tell);
    }
    void OnDisable() override
    {
        if (target)
            target->onInstanceUpdateDone.Remove(this, &GameEntityGiantEventTrigger::Tell);
    }

private:
    void Tell(Transform* giant) { onUpdateDone.Raise(giant); }

    DESCRIBE(GameEntityGiantEventTrigger, Component, (target, onUpdateDone))
};

}
