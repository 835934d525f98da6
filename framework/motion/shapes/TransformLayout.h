#pragma once
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Arranges the children of its object. Usually once, when the scene is read, after which it goes;
/// but it can also keep them in order while the game runs.
class TransformLayout : public Component
{
public:
    enum class LayoutPlane
    {
        XY,
        XZ,
        YZ
    };
    enum class LayoutAxis
    {
        X,
        Y,
        Z
    };
    using Children = std::vector<Transform*>;

    bool editModeOnly = true;
    bool includeInactives = false;
    std::vector<Ref<Transform>> ignoredTransforms;

    void UpdateLayout();

    void OnAuthored() override { UpdateLayout(); }
    void OnCreate() override
    {
        if (editModeOnly)
            Destroy(this);
    }
    void OnFrame() override
    {
        if (!editModeOnly)
            UpdateLayout();
    }

protected:
    /// There is at least one.
    virtual void UpdateLayoutForChildTransforms(const Children& children) = 0;
    /// What stands right already isn't touched.
    static void Place(Transform& child, Vec3 position)
    {
        if (!(child.LocalPosition() == position))
            child.LocalPosition(position);
    }
    static Vec3 Along(LayoutAxis axis, float length)
    {
        Vec3 way;
        way[static_cast<int>(axis)] = length;
        return way;
    }

private:
    Children children;

    DESCRIBE(TransformLayout, Component, (editModeOnly, includeInactives, ignoredTransforms), (UpdateLayout))
};
DESCRIBE_ENUM(TransformLayout::LayoutPlane, XY, XZ, YZ)
DESCRIBE_ENUM(TransformLayout::LayoutAxis, X, Y, Z)

}
