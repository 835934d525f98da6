// Poses and orders that follow from others: worked out once when a scene is read, or all the time.
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Does its work while its scene is read and is gone in the game, unless it shall go on there.
class AuthoredWork : public Component
{
public:
    // When off, the work is also done on every frame of the game.
    bool editorOnly = false;

    void OnAuthored() override { Work(); }
    void OnCreate() override
    {
        if (editorOnly)
            Destroy(this);
    }
    void OnFrame() override
    {
        // Holds the work back if a frame still comes before the component is gone.
        if (!editorOnly)
            Work();
    }

protected:
    virtual void Work() = 0;

    DESCRIBE(AuthoredWork, Component, (editorOnly))
};

/// Toolbox: Takes single values over from another transform, as they are or turned round.
class LocalTransformPropertyCopier : public AuthoredWork
{
public:
    enum class AxisCopyMethod
    {
        // Has to stay 0: Work compares with a value-initialised array to see that no axis is
        // chosen.
        None = 0,
        Copy = 1,
        Opposite = 2
    };
    Ref<Transform> source;
    Vec3 offset;
    AxisCopyMethod axisX = AxisCopyMethod::None, axisY = AxisCopyMethod::None, axisZ = AxisCopyMethod::None;

protected:
    // Subclasses only say which property is meant; Work reads it whole, changes the chosen axes
    // and writes it back.
    virtual Vec3 GetProperty(const Transform& from) const = 0;
    virtual void SetProperty(Transform& to, Vec3 value) const = 0;

private:
    void Work() override
    {
        const std::array<AxisCopyMethod, 3> methods{axisX, axisY, axisZ};
        if (!source || methods == std::array<AxisCopyMethod, 3>{})
            return;
        const Vec3 from = GetProperty(*source);
        // Starts from its own value, so an axis set to None keeps what it has.
        Vec3 value = GetProperty(*transform);
        // The offset is added after the sign is turned: a source of 3 with an offset of 1 gives 4
        // for Copy and -2 for Opposite.
        for (int axis = 0; axis < 3; ++axis)
            if (methods[axis] != AxisCopyMethod::None)
                value[axis] =
                    offset[axis] + (methods[axis] == AxisCopyMethod::Copy ? from[axis] : -from[axis]);
        SetProperty(*transform, value);
    }

    DESCRIBE(LocalTransformPropertyCopier, AuthoredWork, (source, offset, axisX, axisY, axisZ))
};
DESCRIBE_ENUM(LocalTransformPropertyCopier::AxisCopyMethod, None, Copy, Opposite)

/// Toolbox.
class LocalPositionCopier : public LocalTransformPropertyCopier
{
    // Local on both sides, so under different parents equal values can still mean different places
    // in the world.
    Vec3 GetProperty(const Transform& from) const override { return from.LocalPosition(); }
    void SetProperty(Transform& to, Vec3 value) const override { to.LocalPosition(value); }

    DESCRIBE(LocalPositionCopier, LocalTransformPropertyCopier, ())
};

/// Toolbox.
class LocalRotationCopier : public LocalTransformPropertyCopier
{
    // The axes are Euler angles here, copied or negated one by one and not as a whole rotation.
    Vec3 GetProperty(const Transform& from) const override { return from.LocalEulers(); }
    void SetProperty(Transform& to, Vec3 value) const override { to.LocalEulers(value); }

    DESCRIBE(LocalRotationCopier, LocalTransformPropertyCopier, ())
};

/// Toolbox: Is the mirror image of another transform. Of position, rotation and scale only those follow that
/// have an axis to mirror.
class MirrorTransform : public AuthoredWork
{
public:
    Ref<Transform> source; ///< The object before it, if none is named.
    bool mirrorX = true, mirrorY = false, mirrorZ = false;
    bool mirrorEulerAnglesX = false, mirrorEulerAnglesY = false, mirrorEulerAnglesZ = false;
    bool controlScale = false;
    bool mirrorScaleX = false, mirrorScaleY = false, mirrorScaleZ = false;

    // By default it mirrors while the scene is read; with the flag off it follows its source on
    // every frame.
    MirrorTransform() { editorOnly = true; }

private:
    void Work() override
    {
        // The neighbour found is stored, so a later change in the order of the siblings does not
        // replace it. A first child, or an object without a parent, finds none and stays as it is.
        if (!source && object->Parent() && object->SiblingIndex() > 0)
            source = object->Parent()->Child(object->SiblingIndex() - 1)->transform;
        if (!source)
            return;
        // With no axis chosen the position is left alone, not copied. With mirrorX only, (2, 1, 5)
        // becomes (-2, 1, 5).
        if (mirrorX || mirrorY || mirrorZ)
            transform->LocalPosition(Mirror(source->LocalPosition(), mirrorX, mirrorY, mirrorZ));
        if (mirrorEulerAnglesX || mirrorEulerAnglesY || mirrorEulerAnglesZ)
            transform->LocalEulers(
                Mirror(source->LocalEulers(), mirrorEulerAnglesX, mirrorEulerAnglesY, mirrorEulerAnglesZ));
        // Scale depends on controlScale alone: with no axis chosen it is copied unchanged.
        if (controlScale)
            transform->LocalScale(Mirror(source->LocalScale(), mirrorScaleX, mirrorScaleY, mirrorScaleZ));
    }
    static Vec3 Mirror(Vec3 value, bool x, bool y, bool z)
    {
        return {x ? -value.x : value.x, y ? -value.y : value.y, z ? -value.z : value.z};
    }

    DESCRIBE(MirrorTransform, AuthoredWork,
        (source, mirrorX, mirrorY, mirrorZ, mirrorEulerAnglesX, mirrorEulerAnglesY, mirrorEulerAnglesZ,
            controlScale, mirrorScaleX, mirrorScaleY, mirrorScaleZ))
};

/// Toolbox: Keeps its children sorted by name.
class ChildSiblingIndexByName : public AuthoredWork
{
public:
    bool logInfo = false;

    ChildSiblingIndexByName() { editorOnly = true; }

    void UpdateChildrenSiblingIndexes()
    {
        const auto isBefore = [](const SceneObject* a, const SceneObject* b) {
            return Strings::CompareNames(a->Name(), b->Name()) < 0;
        };
        bool isSorted = true;
        // Looks for a child that belongs before its neighbour, so equal names count as sorted. If
        // there is none, no index is written, which also keeps the work small when it is done on
        // every frame.
        for (int i = 1; i < object->ChildCount(); ++i)
            isSorted &= !isBefore(object->Child(i), object->Child(i - 1));
        if (isSorted)
            return;
        std::vector<SceneObject*> children = object->Children();
        // Stable, so equal names keep their order, in line with the check above.
        std::stable_sort(children.begin(), children.end(), isBefore);
        // Goes through its own list from the front and asks for each place anew, as earlier moves
        // may already have brought a child there.
        for (int i = 0; i < static_cast<int>(children.size()); ++i) {
            if (children[i]->SiblingIndex() == i)
                continue;
            children[i]->SiblingIndex(i);
            if (logInfo)
                Log::Info(children[i], "Update {0} siblingIndex => {1}", children[i]->Name(), i);
        }
    }

private:
    void Work() override { UpdateChildrenSiblingIndexes(); }

    DESCRIBE(ChildSiblingIndexByName, AuthoredWork, (logInfo), (UpdateChildrenSiblingIndexes))
};

}
