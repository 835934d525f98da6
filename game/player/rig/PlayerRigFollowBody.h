#pragma once
#include "framework/RunOrder.h"
#include "framework/values/StoredNumbers.h"
#include "game/player/rig/PlayerCaterpillarRig.h"

namespace game {

/// Brings the walker to where the body has ended up while the man is limp or rests, so that he goes on from
/// there.
class PlayerRigFollowBody : public Component
{
public:
    static constexpr int runOrder = RunOrder::rigFollowsBody;

    struct FollowCondition
    {
        bool active = true;
        float delay = 0;

        FollowCondition(float delay = 0) : delay(delay) {}

        bool HasMet() const { return hasMet; }
        void HasMet(bool value);
        float TimeSinceLastMet() const { return Time::Now() - lastMetTime; }
        bool ShouldFollow() const { return active && hasMet && TimeSinceLastMet() >= delay; }

        DESCRIBE(
            FollowCondition, void, (active, delay), ((bool() const)HasMet, TimeSinceLastMet, ShouldFollow))

    private:
        bool hasMet = false;
        float lastMetTime = 0;
    };

    FollowCondition followByBodyOnZeroSticky;
    FollowCondition followByBodyOnIdle{0.5f};
    /// When he is caught on something while the walker went on, or it has lost the ground, he tries again
    /// from where he is.
    FollowCondition followByBodyOnCaught{0.9f};
    float caughtDistance = 0.45f; ///< From the body to its place on the rig.
    /// While a hand strains after something he drags himself there: what is marked is within his reach.
    FollowCondition followByBodyOnReaching{0.5f};
    std::vector<Ref<BoolBehaviour>> isReaching;
    float groundPointHorizontalOffsetToFollow = 0.01f;
    float offsetFollowPercent = 0.5f; ///< Of the way, in each physics step. With more the rig shakes.
    float distanceToTeleportCrawler = 0.2f;
    float forwardDeltaAngleToTeleportCrawler = 45;
    bool logInfo = false;

    Player* MyPlayer() const { return player.GetComponentInParent(this); }
    Crawler* MyCrawler() const;
    CrawlerKeepUpWith* CrawlerKeepUp() const;

    /// He is about to try again.
    bool IsHeldBack() const
    {
        return followByBodyOnCaught.HasMet() &&
            followByBodyOnCaught.TimeSinceLastMet() > followByBodyOnCaught.delay - 0.1f;
    }

    void OnPhysicsStep() override;

private:
    void FollowBody(Crawler& crawler, const CrawlerKeepUpWith& keepUp);
    Vec3 Chest() const;
    void StepAside(Crawler& crawler);
    Hit FindGround(const Crawler& crawler, Vec3 bone) const;
    void Teleport(Crawler& crawler, Vec3 position, Vec3 forward, Vec3 up);

    mutable ComponentGetter<Player> player;
    float lastBump = -Unlimited, sideOfStep = 1;
    int bumps = 0;

    DESCRIBE(PlayerRigFollowBody, Component,
        (followByBodyOnZeroSticky, followByBodyOnIdle, followByBodyOnCaught, caughtDistance,
            followByBodyOnReaching, isReaching, groundPointHorizontalOffsetToFollow, offsetFollowPercent,
            distanceToTeleportCrawler, forwardDeltaAngleToTeleportCrawler, logInfo),
        (CrawlerKeepUp, IsHeldBack))
};

}
