#pragma once
#include "engine/ui/layout/LayoutPart.h"

namespace engine {

class Graphic;

/// Base of what sets the size or place of rectangles: groups and fitters.
class LayoutRule : public LayoutPart
{
public:
    void OnEnable() override;
    void OnDisable() override;

protected:
    friend class Layout;
    /// First for all below it, from the inside out: how long it would like to be.
    virtual void Measure(int axis) { (void)axis; }
    /// Then from the outside in: sets lengths and places along the axis.
    virtual void Arrange(int axis) = 0;
    /// Whether something that the rule depends on was changed by others since the layout.
    virtual bool HasChanged() const { return false; }
    /// The layout is done, as it is now.
    virtual void Remember() {}

    DESCRIBE(LayoutRule, LayoutPart, ())
};

/// Arranges rectangles once a frame, where something has changed.
class Layout
{
public:
    /// Has the rules on this rectangle and on those around it applied again.
    static void Mark(const Transform& rect);
    /// Carries out what is marked, now.
    static void Apply();
    /// What the parts on an object want together; never below 0.
    static LayoutLength LengthOf(const SceneObject& object, int axis);

private:
    friend class Graphic;
    friend class LayoutRule;
    static void MarkChanged();
    static void Arrange(SceneObject& object);
    static void Measure(SceneObject& object, int axis);
    static void Arrange(SceneObject& object, int axis);
    static void Remember(SceneObject& object);

    static inline std::vector<LayoutRule*> rules;
    static inline std::vector<Ref<SceneObject>> marked;
    static inline std::vector<Ref<Graphic>> resized;
};

}
