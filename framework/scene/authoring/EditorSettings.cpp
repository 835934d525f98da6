// What scenes hold for an editor. In the game these do nothing, or go.
#include "engine/rendering/Camera.h"
#include "framework/scene/authoring/EditorOnly.h"
#include "framework/values/SmoothValues.h"
#include "framework/wiring/GizmosExtended.h"
#include "framework/wiring/Vector3Axis.h"

namespace framework {

/// Toolbox: Marks the place of a note.
class EditorComment : public EditorOnly
{
    DESCRIBE(EditorComment, EditorOnly, ())
};

/// Toolbox: Marks an object whose most used fields are shown together.
class PropertiesShortcut : public Component
{
public:
    void OnStart() override { Destroy(this); }

    DESCRIBE(PropertiesShortcut, Component, ())
};

/// Toolbox: Shows developers the colliders of its object.
class DrawChildCollidersGizmos : public Component
{
public:
    enum class DrawMethod
    {
        None = -1,
        Solid,
        WireFrame
    };

    Color color{0.2f, 1, 0.2f, 1};
    bool includeChildren = true;
    DrawMethod drawMethod = DrawMethod::WireFrame;

    void OnDrawGuides(bool) override
    {
        if (drawMethod != DrawMethod::None)
            GizmosExtended::DrawColliders(
                transform, color, includeChildren, drawMethod == DrawMethod::WireFrame);
    }

    DESCRIBE(DrawChildCollidersGizmos, Component, (color, includeChildren, drawMethod))
};
DESCRIBE_ENUM(DrawChildCollidersGizmos::DrawMethod, None, Solid, WireFrame)

/// Toolbox: The places beside its object where a copy of it fits.
class TemplateEditorDuplicator : public Component
{
public:
    struct DuplicateWaypoint
    {
        Vec3 position{0, 0, 1};
        Vec3 rotation;

        DESCRIBE(DuplicateWaypoint, void, (position, rotation))
    };

    std::vector<DuplicateWaypoint> duplicateWaypoints;
    float buttonSize = 1;
    Vec3 buttonOffset;

    void OnStart() override { Destroy(this); }

    DESCRIBE(TemplateEditorDuplicator, Component, (duplicateWaypoints, buttonSize, buttonOffset))
};

/// Toolbox: What is to be put at its place.
class TemplateEditorSpawner : public Component
{
public:
    Ref<SceneObject> template_;

    DESCRIBE(TemplateEditorSpawner, Component, (template_))
};

/// Toolbox: Its children are categories, and theirs the things sorted into them.
class TemplateInstancesCategorizer : public EditorOnly
{
public:
    /// Moves each category to the origin, and leaves its things where they are.
    void ResetCategoryTransform()
    {
        for (const SceneObject* category : object->Children()) {
            for (const SceneObject* thing : category->Children())
                thing->transform->LocalPosition(
                    thing->transform->LocalPosition() + category->transform->LocalPosition());
            category->transform->LocalPosition({});
        }
    }

    DESCRIBE(TemplateInstancesCategorizer, EditorOnly, (), (ResetCategoryTransform))
};

/// Toolbox: How deep below it the objects lie that are edited together.
class ChildrenTransformer : public Component
{
public:
    int childrenDepth = 0;

    DESCRIBE(ChildrenTransformer, Component, (childrenDepth))
};

/// Toolbox: How the camera beside it follows an editor's view.
class SyncCameraWithSceneView : public Component
{
public:
    bool executeInEditMode = false;
    bool syncFov = false;
    float smoothTime = 0.3f;
    SmoothVector3 smoothPosition{1, 1, Vec3::Zero, 9999, 0};
    SmoothRotation smoothRotation{1, 1, Vec3::Zero, 9999, 0};
    SmoothFloat smoothFov{1, 1, 60, 9999, 0};

    Camera* MyCamera() const { return Get<Camera>(); }
    bool SyncFov() const { return syncFov; }
    void SyncFov(bool value) { syncFov = value; }
    float SmoothTime() const { return smoothTime; }
    void SmoothTime(float value) { smoothTime = std::max(value, 0.0f); }

    DESCRIBE(SyncCameraWithSceneView, Component,
        (executeInEditMode, syncFov, smoothTime, smoothPosition, smoothRotation, smoothFov),
        ((void(bool))SyncFov, (void(float))SmoothTime))
};

/// Toolbox: How the pictures of some meshes are packed into one atlas.
class MeshTexturesPacker : public DataAsset
{
public:
    static constexpr const char* PackedAssetsFolderName = "Packed";

    std::string atlasName = "atlas";
    int textureSize = 1024;
    int padding = 0;
    bool discardAlpha = false;
    Vec3 verticesOffset;
    std::vector<Ref<SceneObject>> meshRoots;

    DESCRIBE(MeshTexturesPacker, DataAsset,
        (atlasName, textureSize, padding, discardAlpha, verticesOffset, meshRoots))
};

/// Toolbox: The four corners and the depth that a box collider is fitted to.
class BoxColliderByPoints : public EditorOnly
{
public:
    Vector3Axis upAxis{Vector3Axis::AxisTypes::Y};
    std::vector<Ref<Transform>> pointTransforms;
    Ref<Transform> depthTransform;
    float depth = 0.1f; ///< Without that transform.
    Vec3 sizeOffset;
    bool drawGizmos = false;

    DESCRIBE(BoxColliderByPoints, EditorOnly,
        (upAxis, pointTransforms, depthTransform, depth, sizeOffset, drawGizmos))
};

/// Toolbox: The measures of a box with round edges, to be built of boxes and capsules.
class ChamferCubeCollider : public EditorOnly
{
public:
    Vec3 center;
    Vec3 size{1, 1, 1};
    float capsuleRadius = 0.1f;

    DESCRIBE(ChamferCubeCollider, EditorOnly, (center, size, capsuleRadius))
};

/// Toolbox: Marks a slab whose edges are to be rounded.
class ChamferPlaneCollider : public EditorOnly
{
    DESCRIBE(ChamferPlaneCollider, EditorOnly, ())
};

}
