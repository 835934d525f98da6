// Rectangles that turn or point by where things of the world are seen.
#include "engine/physics/Rigidbody.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/RunOrder.h"
#include "framework/ui/canvas/ScreenMapping.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Turns its rectangle so that its top points, on the screen, from one thing to another.
class RotationByTwoTransform : public Component
{
public:
    Ref<Transform> start; ///< None: the player.
    Ref<Transform> target;
    Ref<Camera> sourceCamera; ///< None: the main one.

    // The player is looked up at each call, and only if no start is set. Without either the result
    // is null, and OnFrame leaves the rotation as it is.
    Transform* Start() const
    {
        const SceneObject* player = start ? nullptr : Scenes::FirstWithTag("Player");
        return player ? player->transform : start.Get();
    }
    void Start(Transform* value) { start = value; }
    Transform* Target() const { return target; }
    void Target(Transform* value) { target = value; }
    Camera* SourceCamera() const { return sourceCamera ? sourceCamera.Get() : Camera::Main(); }
    void SourceCamera(Camera* value) { sourceCamera = value; }

    void OnFrame() override
    {
        const Transform* from = Start();
        const Camera* camera = SourceCamera();
        if (!from || !target || !camera)
            return;
        // Both ends are taken in screen space, so the camera's own turn is accounted for. Depth is
        // dropped below; a target straight above the start gives an angle of 0.
        const Vec3 way = camera->WorldToScreen(target->Position()) - camera->WorldToScreen(from->Position());
        transform->Eulers({0, 0, SignedAngle(Vec2::Up, way.XY())});
    }

    DESCRIBE(RotationByTwoTransform, Component, (start, target, sourceCamera),
        ((void(Transform*))Start, (void(Transform*))Target, (void(Camera*))SourceCamera))
};

/// Toolbox: Moves the pivot of its rectangle to where a thing is seen, so that it grows from there.
class SetPivotByPoint : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<Transform> targetTransform;

    Transform* TargetTransform() const { return targetTransform; }
    void TargetTransform(Transform* value) { targetTransform = value; }
    // Changing the pivot alone would move the rectangle, since its position is that of its pivot.
    // So the position is moved by the same share: at a width of 200, going from pivot 0.5 to 0.25
    // shifts it by -50 and the edges stay.
    void SetPivotByTarget()
    {
        const Camera* camera = Camera::Main();
        if (!targetTransform || !camera)
            return;
        RectTransform& rect = *object->BecomeRect();
        Canvas* canvas = Canvas::Above(*object);
        const Vec2 seen = camera->WorldToScreen(targetTransform->Position()).XY();
        // If the point cannot be mapped, the local origin is used, which is the present pivot, so
        // nothing moves.
        const Vec2 point =
            ScreenPointToLocal(rect, seen, canvas ? canvas->Root().Viewer() : camera).value_or(Vec2());
        const Vec2 min = rect.Rect().Min(), max = rect.Rect().Max();
        const Vec2 pivot{InverseLerp(min.x, max.x, point.x), InverseLerp(min.y, max.y, point.y)};
        const Vec2 shift = Scale(pivot - rect.Pivot(), rect.Size());
        // Worked out before the pivot changes, because local points are measured from the pivot.
        const Vec3 position = rect.PointToWorld({shift.x, shift.y, 0});
        rect.Pivot(pivot);
        rect.Position(position);
    }

    DESCRIBE(
        SetPivotByPoint, Component, (targetTransform), ((void(Transform*))TargetTransform, SetPivotByTarget))
};

/// Toolbox: Lets the mark below it show where a thing is, perhaps only while that is off the screen.
class TargetObjectPositionHint : public Component
{
public:
    Ref<Transform> targetObject;
    bool onlyShowWhenTargetOutSight = false;

    Transform* TargetObject() const { return targetObject; }
    void TargetObject(Transform* value) { targetObject = value; }
    std::vector<UiImage*> HintImages() const { return GetAllBelow<UiImage>(true); }
    MapPositionToRectTransform* PositionMapper() const { return GetBelow<MapPositionToRectTransform>(true); }

    // The waypoint is handed over once, so the target has to be set before this runs.
    void OnStart() override
    {
        if (MapPositionToRectTransform* mapper = PositionMapper(); mapper && targetObject) {
            mapper->Waypoint(MakeWaypoint());
            mapper->SourceCamera(Camera::Main());
        }
    }
    void OnFrame() override
    {
        // With the flag off the images are left as they are, neither shown nor hidden here.
        if (const MapPositionToRectTransform* mapper = PositionMapper();
            mapper && targetObject && onlyShowWhenTargetOutSight)
            object->EachBelow<UiImage>(
                [mapper](UiImage& image) { image.Enabled(mapper->OutOfSight()); }, true);
    }

private:
    // The target must not be null here; OnStart checks it. If there is a body, the waypoint is a
    // new object made under it at the centre of mass, so it goes along as the body moves;
    // otherwise it is the target's own transform.
    Transform* MakeWaypoint() const
    {
        const Rigidbody* body = targetObject->GetBelow<Rigidbody>();
        if (!body)
            return targetObject;
        Transform* center = SceneObject::Make("center", body->object)->transform;
        center->Position(body->WorldCentreOfMass());
        return center;
    }

    DESCRIBE(TargetObjectPositionHint, Component, (targetObject, onlyShowWhenTargetOutSight),
        ((void(Transform*))TargetObject))
};

}
