// Things that come and go by moving, turning or growing. Each way exists as a widget, one of several on an
// object, and as a manager that does nothing else.
#pragma once
#include "engine/rendering/DebugLines.h"
#include "framework/motion/bodies/RigidbodyMover.h"
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/wiring/Transforms.h"

namespace framework {

/// From one place to another.
template<class Base>
class MoveTransition : public Base
{
public:
    Vec3 posIn{1, 1, 1}, posOut;
    // Decides in Show whether positions are applied in the parent's space or the world's. The
    // stored numbers aren't converted when it changes.
    bool isLocal = true; ///< Places count from the parent.

    Vec3 PosIn() const { return posIn; }
    void PosIn(Vec3 value) { posIn = value; }
    Vec3 PosOut() const { return posOut; }
    void PosOut(Vec3 value) { posOut = value; }
    /// Where it really is when out; a kind may work that out.
    virtual Vec3 PositionOut() const { return posOut; }

    // Both ends start where the object stands, so it doesn't move until one of them is changed.
    void OnAuthored() override { posIn = posOut = this->transform->LocalPosition(); }

protected:
    void Show(float progress)
    {
        // Asks PositionOut() anew at each step instead of reading posOut, so a derived kind can
        // supply another start. From (0, 0, 0) to (0, 4, 0), progress 0.25 gives (0, 1, 0).
        const Vec3 position = LerpUnclamped(PositionOut(), posIn, progress);
        isLocal ? MoveObjectLocally(*this->object, position) : MoveObject(*this->object, position);
    }

private:
    DESCRIBE(MoveTransition, Base, (posIn, posOut, isLocal), ((void(Vec3))PosIn, (void(Vec3))PosOut))
};

/// Turns by angles of each axis, so that it may go round more than once.
template<class Base>
class RotateTransition : public Base
{
public:
    // The ends are angles in degrees and not orientations: 0 and 360 look the same, yet the way
    // between them is a full turn.
    Vec3 inEulerAngles, outEulerAngles{0, 0, 360};

protected:
    void Show(float progress)
    {
        // Interpolates each angle as a plain number and doesn't take the shortest way round. With
        // z from 360 to 0, progress 0.5 gives 180. Turning this into a blend of rotations would
        // lose the full turns.
        TurnObjectLocally(*this->object, LerpUnclamped(outEulerAngles, inEulerAngles, progress));
    }

private:
    DESCRIBE(RotateTransition, Base, (inEulerAngles, outEulerAngles))
};

/// Grows and shrinks.
template<class Base>
class ScaleTransition : public Base
{
public:
    Vec3 scaleIn{1, 1, 1}, scaleOut;

    Vec3 ScaleIn() const { return scaleIn; }
    void ScaleIn(Vec3 value) { scaleIn = value; }
    Vec3 ScaleOut() const { return scaleOut; }
    void ScaleOut(Vec3 value) { scaleOut = value; }

    // Only the in end is taken from the object. scaleOut keeps its value, so the object grows from
    // there to the size it was authored with.
    void OnAuthored() override { Save(true); }

protected:
    // Scale may pass its ends: from 0 to 1, a progress of 1.1 gives 1.1, which lets easing with an
    // overshoot show as a bounce.
    void Show(float progress) { this->transform->LocalScale(LerpUnclamped(scaleOut, scaleIn, progress)); }
    // Shared by OnAuthored and the saving methods of the widget and manager below, so all of them
    // read the local scale.
    void Save(bool isIn) { (isIn ? scaleIn : scaleOut) = this->transform->LocalScale(); }

private:
    DESCRIBE(ScaleTransition, Base, (scaleIn, scaleOut), ((void(Vec3))ScaleIn, (void(Vec3))ScaleOut))
};

class MoveTransitionWidget : public MoveTransition<TransitionWidget>
{
public:
    // Stores the local position, the same space that OnAuthored uses and that isLocal stands for
    // by default.
    void SaveStateProperties(bool isIn) override { (isIn ? posIn : posOut) = transform->LocalPosition(); }

protected:
    void UpdateTransitionProgress(float progress) override { Show(progress); }

    DESCRIBE(MoveTransitionWidget, MoveTransition, ())
};

class MoveTransitionManager : public MoveTransition<ValueTransitionManager>
{
public:
    // Draws both ends as guides, only while the object is picked.
    void OnDrawGuides(bool isPicked) override
    {
        if (!isPicked)
            return;
        // Local places are drawn in the parent's space. For world places, or an object without a
        // parent, the identity is used and the numbers count as world positions.
        const Transform* parent = isLocal ? transform->Parent() : nullptr;
        // Kept as a named object so that it lives to the end of the method, across both boxes.
        const DebugLines::In axes(parent ? parent->ToWorld() : Affine::Identity);
        // Blue marks the in end and red the out end, each as a half transparent cube with sides of
        // 1. The red one uses PositionOut(), so it shows the place that Show really starts from.
        DebugLines::Box(Bounds::FromSize(posIn, Vec3::One), Color::Blue.WithAlpha(0.5f));
        DebugLines::Box(Bounds::FromSize(PositionOut(), Vec3::One), Color::Red.WithAlpha(0.5f));
    }

protected:
    void OnProgressValueUpdated(float progress) override { Show(progress); }

    DESCRIBE(MoveTransitionManager, MoveTransition, ())
};

class RotateTransitionWidget : public RotateTransition<TransitionWidget>
{
public:
    Vec3 InEulerAngles() const { return inEulerAngles; }
    void InEulerAngles(Vec3 value) { Change(inEulerAngles, value); }
    Vec3 OutEulerAngles() const { return outEulerAngles; }
    void OutEulerAngles(Vec3 value) { Change(outEulerAngles, value); }
    // The single-axis setters build a full vector, with 0, 1 and 2 for x, y and z, and go through
    // the setter above. That way each change of an angle passes through Change.
    void InEulerAnglesX(float value) { InEulerAngles(With(inEulerAngles, 0, value)); }
    void InEulerAnglesY(float value) { InEulerAngles(With(inEulerAngles, 1, value)); }
    void InEulerAnglesZ(float value) { InEulerAngles(With(inEulerAngles, 2, value)); }
    void OutEulerAnglesX(float value) { OutEulerAngles(With(outEulerAngles, 0, value)); }
    void OutEulerAnglesY(float value) { OutEulerAngles(With(outEulerAngles, 1, value)); }
    void OutEulerAnglesZ(float value) { OutEulerAngles(With(outEulerAngles, 2, value)); }

    void SaveStateProperties(bool isIn) override
    {
        (isIn ? inEulerAngles : outEulerAngles) = transform->LocalEulers();
    }
    // Puts both ends at the present angles, which replaces the default full turn about z. The
    // object stays still until one end is changed.
    void OnAuthored() override { inEulerAngles = outEulerAngles = transform->LocalEulers(); }

protected:
    void UpdateTransitionProgress(float progress) override { Show(progress); }

    // The casts pick the setters, as InEulerAngles and OutEulerAngles also name getters.
    DESCRIBE(RotateTransitionWidget, RotateTransition, (),
        ((void(Vec3))InEulerAngles, (void(Vec3))OutEulerAngles, InEulerAnglesX, InEulerAnglesY,
            InEulerAnglesZ, OutEulerAnglesX, OutEulerAnglesY, OutEulerAnglesZ))
};

class RotateTransitionManager : public RotateTransition<ValueTransitionManager>
{
protected:
    void OnProgressValueUpdated(float progress) override { Show(progress); }

    DESCRIBE(RotateTransitionManager, RotateTransition, ())
};

class ScaleTransitionWidget : public ScaleTransition<TransitionWidget>
{
public:
    void SaveStateProperties(bool isIn) override { Save(isIn); }

protected:
    void UpdateTransitionProgress(float progress) override { Show(progress); }

    DESCRIBE(ScaleTransitionWidget, ScaleTransition, ())
};

class ScaleTransitionManager : public ScaleTransition<ValueTransitionManager>
{
public:
    // Each replaces one end with the present local scale and leaves the other end alone. The scale
    // of the object itself isn't touched.
    void SetAsInState() override { Save(true); }
    void SetAsOutState() override { Save(false); }

protected:
    void OnProgressValueUpdated(float progress) override { Show(progress); }

    DESCRIBE(ScaleTransitionManager, ScaleTransition, ())
};

}
