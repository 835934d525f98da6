#pragma once
#include "engine/maths/Curve.h"
#include "framework/values/Ranges.h"
#include "game/hashtags/Hashtag.h"

namespace game {

/// What a walking prop makes of the player.
enum class WalkHashtagAiType
{
    Escape = 0,
    Chase = 1,
    Patrol = 2
};
DESCRIBE_ENUM(WalkHashtagAiType, Escape, Chase, Patrol)

/// How props walk.
class WalkHashtagSettings : public DataAsset
{
public:
    struct WalkerSettings
    {
        Curve speedScaleByTagAmount{{1, 1}, {10, 10}};
        Curve speedScaleByPropRadius{{1, 1}};
        float colliderMinRadius = 0.01f;
        float followPosSmoothTime = 0.1f;
        Curve followPosMaxSpeedByTagAmount{{1, 1}, {10, 5}};
        float followRotSmoothTime = 0.1f;
        Curve followRotMaxSpeedByTagAmount{{1, 180}, {10, 900}};
        // Which props turn to where they go; the others sidle.
        float rotatableMaxTemplateSizeRatio = 1.2f; ///< Length to width.
        float rotatableMaxPropRadius = 1;
        bool rotatableForMultiRigidbodies = false;
        HashtagList wallClimbHashtags; ///< By category.
        bool enableWalkerInStandStateIfCanClimbWall = false;
        // What a prop stands in when it sets off isn't in its way.
        float entityBoundsScaleForOverlapCheck = 0.8f;
        LayerMask overlapCheckMask{~0u};

        DESCRIBE(WalkerSettings, void,
            (speedScaleByTagAmount, speedScaleByPropRadius, colliderMinRadius, followPosSmoothTime,
                followPosMaxSpeedByTagAmount, followRotSmoothTime, followRotMaxSpeedByTagAmount,
                rotatableMaxTemplateSizeRatio, rotatableMaxPropRadius, rotatableForMultiRigidbodies,
                wallClimbHashtags, enableWalkerInStandStateIfCanClimbWall, entityBoundsScaleForOverlapCheck,
                overlapCheckMask))
    };

    struct WalkBehaviourSettings
    {
        struct AiCondition
        {
            WalkHashtagAiType aiType = WalkHashtagAiType::Escape;
            ClampRangeFloat activePropRadius{{0, 1}};

            DESCRIBE(AiCondition, void, (aiType, activePropRadius))
        };

        float totalDuration = 5;               ///< Of one walk.
        float wanderForwardPossibility = 0.4f; ///< That an aimless stretch goes straight.
        RandomRangeFloat wanderSegmentDuration{{1, 2}};
        WalkHashtagAiType defaultAiType = WalkHashtagAiType::Patrol;
        std::vector<AiCondition> aiConditions; ///< The first that fits counts.
        float propRadiusToSenseRadius = 1.5f;
        float patrolRadius = 0.5f;
        float wallClearance = 0; ///< What can't climb turns back so much sooner at the sides of the picture.

        WalkHashtagAiType AiTypeFor(float propRadius) const
        {
            const auto fitting = std::ranges::find_if(aiConditions, [propRadius](const auto& condition) {
                return condition.activePropRadius.Contains(propRadius);
            });
            return fitting == aiConditions.end() ? defaultAiType : fitting->aiType;
        }

        DESCRIBE(WalkBehaviourSettings, void,
            (totalDuration, wanderForwardPossibility, wanderSegmentDuration, defaultAiType, aiConditions,
                propRadiusToSenseRadius, patrolRadius, wallClearance))
    };

    HashtagList unfunctionalHashtags; ///< By category: what keeps a prop from walking.
    float dropFaintDuration = 15;
    float kickFaintDuration = 0.5f;
    WalkerSettings walker;
    WalkBehaviourSettings walkBehaviour;

    DESCRIBE(WalkHashtagSettings, DataAsset,
        (unfunctionalHashtags, dropFaintDuration, kickFaintDuration, walker, walkBehaviour))
};

}
