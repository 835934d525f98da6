// Things of the user interface that come and go by moving, growing or fading.
#include "engine/ui/canvas/CanvasGroup.h"
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/wiring/Transforms.h"

namespace framework {

/// Moves a rectangle, and its anchors if need be. It may leave to another place than the one it came from.
class RectMoveTransitionWidget : public TransitionWidget
{
public:
    using Requires = Classes<RectTransform>;

    // While this is off, anchors are neither saved by SaveStateProperties nor written during a
    // transition. Only the position is.
    bool transitAnchorsEnabled = false;
    Vec2 anchorPosIn, anchorMinIn, anchorMaxIn;
    Vec2 anchorPosOut, anchorMinOut, anchorMaxOut;
    // Takes effect in UpdateTransitionProgress, which swaps the out end after progress has reached
    // 1.
    bool alternativeOutEnabled = false; ///< Once it has been in, it leaves to the place below.
    Vec2 alternativeAnchorPosOut, alternativeAnchorMinOut, alternativeAnchorMaxOut;

    Vec2 AnchorPosIn() const { return anchorPosIn; }
    void AnchorPosIn(Vec2 value) { Change(anchorPosIn, value); }
    Vec2 AnchorPosOut() const { return anchorPosOut; }
    void AnchorPosOut(Vec2 value) { Change(anchorPosOut, value); }
    void AnchorPosInX(float value) { Change(anchorPosIn.x, value); }
    void AnchorPosInY(float value) { Change(anchorPosIn.y, value); }
    void AnchorPosOutX(float value) { Change(anchorPosOut.x, value); }
    void AnchorPosOutY(float value) { Change(anchorPosOut.y, value); }
    // Gives both ends the same x, so the rectangle no longer moves sideways between them. The
    // alternative place isn't changed.
    void SetAnchorPosInOutX(float value)
    {
        AnchorPosOutX(value);
        AnchorPosInX(value);
    }
    void SetAnchorPosInOutY(float value)
    {
        AnchorPosOutY(value);
        AnchorPosInY(value);
    }

    // Saves to the normal in or out place. The alternative one has to be filled in by other means.
    void SaveStateProperties(bool isIn) override
    {
        const RectTransform& rect = RectOf(*this);
        (isIn ? anchorPosIn : anchorPosOut) = rect.AnchoredPosition();
        if (!transitAnchorsEnabled)
            return;
        (isIn ? anchorMinIn : anchorMinOut) = rect.AnchorMin();
        (isIn ? anchorMaxIn : anchorMaxOut) = rect.AnchorMax();
    }
    // Both ends start at the present place, so nothing moves until one of them is changed. Anchors
    // are taken even while transitAnchorsEnabled is off, so that they hold fitting values if it is
    // turned on later.
    void OnAuthored() override
    {
        const RectTransform& rect = RectOf(*this);
        anchorPosIn = anchorPosOut = rect.AnchoredPosition();
        anchorMinIn = anchorMinOut = rect.AnchorMin();
        anchorMaxIn = anchorMaxOut = rect.AnchorMax();
    }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        // Picks the out end for position and anchors alike, so that all of them head for the same
        // place.
        const auto between = [&](Vec2 in, Vec2 out, Vec2 otherOut) {
            return LerpUnclamped(isLeavingElsewhere ? otherOut : out, in, progress);
        };
        RectTransform& rect = RectOf(*this);
        if (transitAnchorsEnabled) {
            rect.AnchorMin(between(anchorMinIn, anchorMinOut, alternativeAnchorMinOut));
            rect.AnchorMax(between(anchorMaxIn, anchorMaxOut, alternativeAnchorMaxOut));
        }
        rect.AnchoredPosition(between(anchorPosIn, anchorPosOut, alternativeAnchorPosOut));
        // The out end is swapped only at the ends of the way, so turning round halfway keeps the
        // path and doesn't jump. With out at x 0, in at 100 and the alternative at 200, progress
        // 0.5 gives 50 on the way in and 150 on the way out. This comes after the placing, so the
        // step that reaches 0 still lands on 200, and the next entry starts from 0.
        if (alternativeOutEnabled && (progress >= 1 || progress <= 0))
            isLeavingElsewhere = progress >= 1;
    }

private:
    // True from the time progress reaches 1 until it is back at 0. It isn't listed in DESCRIBE
    // below, unlike the settings.
    bool isLeavingElsewhere = false;

    // The casts pick the setter where a getter has the same name. The single-axis setters have
    // just one form and need none.
    DESCRIBE(RectMoveTransitionWidget, TransitionWidget,
        (transitAnchorsEnabled, anchorPosIn, anchorMinIn, anchorMaxIn, anchorPosOut, anchorMinOut,
            anchorMaxOut, alternativeOutEnabled, alternativeAnchorPosOut, alternativeAnchorMinOut,
            alternativeAnchorMaxOut),
        ((void(Vec2))AnchorPosIn, (void(Vec2))AnchorPosOut, AnchorPosInX, AnchorPosInY, AnchorPosOutX,
            AnchorPosOutY, SetAnchorPosInOutX, SetAnchorPosInOutY))
};

/// Toolbox: Moves a rectangle.
class RectMoveTransitionManager : public ValueTransitionManager
{
public:
    using Requires = Classes<RectTransform>;

    Vec2 anchorPosIn, anchorPosOut;

protected:
    void OnProgressValueUpdated(float progress) override
    {
        // Not held between the ends, so easing that goes past 1 carries the rectangle beyond
        // anchorPosIn and back.
        RectOf(*this).AnchoredPosition(LerpUnclamped(anchorPosOut, anchorPosIn, progress));
    }

    DESCRIBE(RectMoveTransitionManager, ValueTransitionManager, (anchorPosIn, anchorPosOut))
};

/// Toolbox: Makes a rectangle larger and smaller.
class RectSizeTransitionWidget : public TransitionWidget
{
public:
    using Requires = Classes<RectTransform>;

    Vec2 sizeDeltaIn, sizeDeltaOut;

    Vec2 SizeDeltaIn() const { return sizeDeltaIn; }
    void SizeDeltaIn(Vec2 value) { Change(sizeDeltaIn, value); }
    Vec2 SizeDeltaOut() const { return sizeDeltaOut; }
    void SizeDeltaOut(Vec2 value) { Change(sizeDeltaOut, value); }
    // Changes one axis and leaves the other as it was, by handing Change the component itself.
    void SizeDeltaInX(float value) { Change(sizeDeltaIn.x, value); }
    void SizeDeltaInY(float value) { Change(sizeDeltaIn.y, value); }
    void SizeDeltaOutX(float value) { Change(sizeDeltaOut.x, value); }
    void SizeDeltaOutY(float value) { Change(sizeDeltaOut.y, value); }

    void SaveStateProperties(bool isIn) override
    {
        (isIn ? sizeDeltaIn : sizeDeltaOut) = RectOf(*this).SizeDelta();
    }
    // Both ends take the present size, so the widget changes nothing until one end is given
    // another value.
    void OnAuthored() override { sizeDeltaIn = sizeDeltaOut = RectOf(*this).SizeDelta(); }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        // From (0, 0) to (200, 50), progress 0.5 gives (100, 25). Progress above 1 makes it larger
        // than sizeDeltaIn for a moment.
        RectOf(*this).SizeDelta(LerpUnclamped(sizeDeltaOut, sizeDeltaIn, progress));
    }

    DESCRIBE(RectSizeTransitionWidget, TransitionWidget, (sizeDeltaIn, sizeDeltaOut),
        ((void(Vec2))SizeDeltaIn, (void(Vec2))SizeDeltaOut, SizeDeltaInX, SizeDeltaInY, SizeDeltaOutX,
            SizeDeltaOutY))
};

/// Fades a part of the user interface.
class CanvasGroupAlphaTransitionWidget : public TransitionWidget
{
public:
    using Requires = Classes<CanvasGroup>;

    // Both ends can be set, so a group may also fade to something half visible, such as 0.3,
    // instead of vanishing.
    float alphaIn = 1, alphaOut = 0;

    float AlphaIn() const { return alphaIn; }
    // Held to 0 to 1 before it is compared and stored, so a value of 1.5 is kept as 1.
    void AlphaIn(float value) { Change(alphaIn, Clamp01(value)); }
    float AlphaOut() const { return alphaOut; }
    void AlphaOut(float value) { Change(alphaOut, Clamp01(value)); }

    // Uses the group without a null test and so relies on the Requires above. The same goes for
    // the update below.
    void SaveStateProperties(bool isIn) override
    {
        (isIn ? alphaIn : alphaOut) = Get<CanvasGroup>()->Alpha();
    }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        // Uses Lerp where the moving and sizing widgets use LerpUnclamped, so easing that
        // overshoots doesn't push the alpha past its ends.
        Get<CanvasGroup>()->Alpha(Lerp(alphaOut, alphaIn, progress));
    }

    DESCRIBE(CanvasGroupAlphaTransitionWidget, TransitionWidget, (alphaIn, alphaOut),
        ((void(float))AlphaIn, (void(float))AlphaOut))
};

/// Fades a part of the user interface.
class CanvasGroupAlphaTransitionManager : public ValueTransitionManager
{
public:
    using Requires = Classes<CanvasGroup>;

protected:
    void DoTransitionIn(bool instant, StateTypes previous) override
    {
        // Coming from Out, the alpha is put to 0 before the base class begins, so the group
        // doesn't show with whatever alpha it had. When a leaving group is turned round, the
        // previous state is another one and the alpha goes on from where it is.
        if (previous == StateTypes::Out)
            OnProgressValueUpdated(0);
        ValueTransitionManager::DoTransitionIn(instant, previous);
    }
    // Progress serves directly as the alpha, so this manager has no ends of its own: out is 0 and
    // in is 1.
    void OnProgressValueUpdated(float progress) override { Get<CanvasGroup>()->Alpha(progress); }

    DESCRIBE(CanvasGroupAlphaTransitionManager, ValueTransitionManager, ())
};

}
