#pragma once
#include "engine/maths/Curve.h"
#include "framework/wiring/time/Easing.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/looks/ResizeHashtag.h"

namespace game {

/// What each resizing does to a prop's radius.
class ResizeHashtagFuncSettings : public DataAsset
{
public:
    // What one point adds, by the radius before it.
    Curve smallerOffsetByEntityRadius{{1, 0.5f}};
    Curve biggerOffsetByEntityRadius{{1, 1.5f}};
    ClampRangeFloat entityRadiusRange{{0.1f, 3}};

    float Resize(const ResizeHashtag* resizeHashtag, float entityRadius) const;
    float ResizeByPoints(int resizePoints, float entityRadius) const;
    static float ResizeByPointsAndCurve(
        int resizeTimes, float entityRadius, const Curve& offsetByEntityRadius);
    static float ResizeByTargetSize(const ClampRangeFloat& targetRadiusRange, float entityRadius)
    {
        return targetRadiusRange.Clamp(entityRadius);
    }
    /// Not once it is as small or as big as things get.
    bool WouldChange(const ResizeHashtag* resizeHashtag, GameEntity& entity) const;
    static float ResizeByPercentage(float percentage, float entityRadius)
    {
        return entityRadius * percentage;
    }

    DESCRIBE(ResizeHashtagFuncSettings, DataAsset,
        (smallerOffsetByEntityRadius, biggerOffsetByEntityRadius, entityRadiusRange))
};

/// Gives a prop the size that all its resizings make, one after the other.
class ResizeHashtagFunc : public HashtagFuncForType<ResizeHashtag>
{
public:
    /// Leads a prop to a size. It sits on the prop itself, so as to lead it back when the function has gone.
    class SizeTweener : public Component
    {
    public:
        float tweenTime = 1;
        EaseType tweenEaseType = EaseType::easeInOutQuad;
        bool destroyAfterResize = false;
        bool logInfo = false;

        GameEntity* MyEntity() const;
        float MyEntityUniformScale() const;
        /// At once where nobody sees it: in another room, or on a prop that has just come.
        void ResizeTo(float uniformScale);

        void OnEnable() override;

    private:
        Routine TweenSizeTo(float targetScale);
        void Arrive();

        std::optional<float> destination;

        DESCRIBE(SizeTweener, Component, (tweenTime, tweenEaseType, destroyAfterResize, logInfo), (ResizeTo))
    };

    Ref<ResizeHashtagFuncSettings> settings;
    float tweenTime = 1;
    EaseType tweenEaseType = EaseType::easeInOutQuad;

    float GetEntityDefaultRadius() const;
    float GetScaleAfterResize() const;
    void UpdateSize();

    void OnEnable() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void OnFunctionInfoChanged() override { UpdateSize(); }

    Ref<SizeTweener> sizeTweener;

    DESCRIBE(ResizeHashtagFunc, HashtagFuncForType<ResizeHashtag>, (settings, tweenTime, tweenEaseType),
        (UpdateSize, GetEntityDefaultRadius, GetScaleAfterResize))
};

}
