/*
 * Turns the slope under a crawler and its heading on that slope into numbers for whatever consumes
 * number behaviours. Both classes ask the crawler anew at each reading and store no result, so
 * they follow its last reported ground. One passes a single quantity through, the other blends
 * curves by both.
 */
#pragma once
#include "framework/values/NumberSync.h"
#include "game/locomotion/crawlers/Crawler.h"

namespace game {

/// Toolbox: How steep a crawler's ground is, or whether it climbs or slides there.
class CrawlerNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        GroundSlopeAngle = 0,
        DirTowardsClimbOrSlide = 1
    };

    Ref<Crawler> targetCrawler;
    NumberType numberType = NumberType::GroundSlopeAngle;

    Crawler* TargetCrawler() const { return targetCrawler; }
    void TargetCrawler(Crawler* value) { targetCrawler = value; }

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    // The limits follow the chosen quantity: an angle between two directions spans 0 to 180, a
    // cosine -1 to 1.
    float MaxValueAsFloat() const override { return IsSlope() ? 180 : 1; }
    float MinValueAsFloat() const override { return IsSlope() ? 0 : -1; }

protected:
    float SyncValue() const override
    {
        if (!targetCrawler)
            return 0;
        return IsSlope() ? targetCrawler->GroundSlopeAngle() : targetCrawler->DirTowardsClimbOrSlide();
    }

private:
    bool IsSlope() const { return numberType == NumberType::GroundSlopeAngle; }

    DESCRIBE(CrawlerNumberSync, NumberBehaviourSyncBase, (targetCrawler, numberType),
        ((void(Crawler*))TargetCrawler))
};
DESCRIBE_ENUM(CrawlerNumberSync::NumberType, GroundSlopeAngle, DirTowardsClimbOrSlide)

/// Toolbox: A number that depends on how steep a crawler's ground is, by other curves uphill, sideward and
/// downhill.
class NumberByCrawlerSlopeMovement : public NumberBehaviour
{
public:
    Ref<Crawler> targetCrawler;
    float maxValue = 1, minValue = 0;
    Curve valueBySlopeAngleOnClimb{{0, 0}, {90, 0.5f}, {180, 1}};
    Curve valueBySlopeAngleOnSideward{{0, 0}, {90, 0.5f}, {180, 1}};
    Curve valueBySlopeAngleOnSlide{{0, 0}, {90, 0.5f}, {180, 1}};

    float MaxValueAsFloat() const override { return maxValue; }
    float MinValueAsFloat() const override { return minValue; }
    // The clamp also covers the 0 that stands for a missing crawler, so a minimum of 0.2 then
    // gives 0.2.
    float ValueAsFloat() const override { return Clamp(BySlope(), minValue, maxValue); }
    // The value is derived from the ground alone, so a written one is dropped.
    void ValueAsFloat(float) override {}

private:
    float BySlope() const
    {
        if (!targetCrawler)
            return 0;
        const float slope = targetCrawler->GroundSlopeAngle();
        const float climb = targetCrawler->DirTowardsClimbOrSlide();
        const Curve& steep = climb < 0 ? valueBySlopeAngleOnSlide : valueBySlopeAngleOnClimb;
        // The cosine's sign picks the curve and its size the share: at -0.25, with 0.4 from the
        // sideward curve and 0.8 from the slide curve, the result is 0.5. Flat floor has a cosine
        // of 0 and so uses the sideward curve alone.
        return Lerp(valueBySlopeAngleOnSideward.Evaluate(slope), steep.Evaluate(slope), std::abs(climb));
    }

    DESCRIBE(NumberByCrawlerSlopeMovement, NumberBehaviour,
        (targetCrawler, maxValue, minValue, valueBySlopeAngleOnClimb, valueBySlopeAngleOnSideward,
            valueBySlopeAngleOnSlide))
};

}
