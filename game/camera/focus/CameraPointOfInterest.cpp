/*
 * Fits camera points of interest to the rendered size of props. The builder does it once, hanging
 * a copy of its template on a thing and setting weight and radius. The updater measures again by
 * frame, by interval or on call, and moves its own object to the middle of what it measured.
 */
#include "game/camera/focus/CameraPointOfInterest.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"

namespace game {

void CameraPointOfInterestBuilder::Build(Transform* thing)
{
    if (!thing || !pointTemplate)
        return;
    // An entity brings its own renderer bounds; for anything else they are gathered from the thing
    // on the spot.
    GameEntity* entity = thing->Get<GameEntity>();
    const Bounds bounds =
        entity ? entity->RendererBoundsInfo().GetBounds() : RendererBoundsInfo(thing).GetBounds();
    SceneObject* instance = Instantiate(pointTemplate.Get(), bounds.center, transform->Rotation());
    instance->SetParent(thing);
    // The point may sit deeper in the template. If there is none, the copy still hangs on the
    // thing, but no weight or radius is set.
    if (CameraPointOfInterest* point = instance->GetBelow<CameraPointOfInterest>()) {
        point->weight = weight;
        // Extents are half sizes, so this is half the diagonal, and the ball reaches the corners:
        // a box of 2 by 2 by 1 gives 1.5.
        point->radius = bounds.extents.Length();
    }
}

void CameraPointOfInterestBuilder::Build(GameEntity* targetEntity)
{
    // Null is passed on, and the other overload then does nothing.
    Build(targetEntity ? targetEntity->transform : nullptr);
}

/// Toolbox: Keeps the point of interest beside it in the middle of some props, and as large as they are.
class CameraPointOfInterestUpdater : public Component
{
public:
    enum class BoundsSource
    {
        ParentEntity = 0,
        ChildEntities = 1
    };
    enum class RadiusSource
    {
        BoundsRadius = 0,
        BoundsExtentsMax = 1,
        BoundsExtentsMin = 2
    };
    enum class UpdateMode
    {
        PerFrame = 0,
        TimeInterval = 1,
        ViaScripting = 2
    };
    BoundsSource boundsSource = BoundsSource::ParentEntity;
    Ref<Transform> boundsSourceRoot; ///< None: its own object.
    RadiusSource radiusSource = RadiusSource::BoundsRadius;
    UpdateMode updateMode = UpdateMode::PerFrame;
    float updateInterval = 1;

    Transform* ValidBoundsSourceRoot() const { return boundsSourceRoot ? boundsSourceRoot.Get() : transform; }
    CameraPointOfInterest* CameraPoint() const { return Get<CameraPointOfInterest>(); }
    void UpdatePoint()
    {
        // Noted before the check for a point, so an object without one also waits out the interval
        // before it looks again.
        lastUpdateTime = Time::Now();
        CameraPointOfInterest* point = CameraPoint();
        if (!point)
            return;
        // With no entity found, the box is empty and lies at the object's own place: it doesn't
        // move, and the radius becomes 0.
        const Bounds bounds = EntityBounds().value_or(Bounds{transform->Position(), {}});
        // Extents of 3, 1 and 2 give a radius of 3 by the largest, 1 by the least, and about 3.74
        // by the length.
        const auto [least, most] = std::minmax({bounds.extents.x, bounds.extents.y, bounds.extents.z});
        transform->Position(bounds.center);
        point->radius = radiusSource == RadiusSource::BoundsExtentsMax ? most
            : radiusSource == RadiusSource::BoundsExtentsMin           ? least
                                                                       : bounds.extents.Length();
    }

    void OnFrame() override
    {
        // In ViaScripting neither condition holds, so the point changes only when UpdatePoint is
        // called from elsewhere.
        if (updateMode == UpdateMode::PerFrame ||
            (updateMode == UpdateMode::TimeInterval && Time::Now() - lastUpdateTime >= updateInterval))
            UpdatePoint();
    }

private:
    std::optional<Bounds> EntityBounds() const
    {
        // Stays empty until the first entity is added, so that no box at the origin gets into the
        // union.
        std::optional<Bounds> total;
        const auto add = [&total](GameEntity& entity) { Unite(total, entity.GetCachedBoundsSafely()); };
        if (boundsSource == BoundsSource::ChildEntities)
            ValidBoundsSourceRoot()->object->EachBelow<GameEntity>(add);
        else if (GameEntity* above = ValidBoundsSourceRoot()->GetAbove<GameEntity>())
            add(*above);
        return total;
    }

    // Far enough in the past that, with the default interval of 1, the first frame already
    // updates.
    float lastUpdateTime = -999;

    DESCRIBE(CameraPointOfInterestUpdater, Component,
        (boundsSource, boundsSourceRoot, radiusSource, updateMode, updateInterval),
        (UpdatePoint, ValidBoundsSourceRoot))
};
DESCRIBE_ENUM(CameraPointOfInterestUpdater::BoundsSource, ParentEntity, ChildEntities)
DESCRIBE_ENUM(CameraPointOfInterestUpdater::RadiusSource, BoundsRadius, BoundsExtentsMax, BoundsExtentsMin)
DESCRIBE_ENUM(CameraPointOfInterestUpdater::UpdateMode, PerFrame, TimeInterval, ViaScripting)

}
