#pragma once
#include "framework/RunOrder.h"
#include "framework/values/Ranges.h"
#include "game/player/Player.h"
#include "game/player/limbs/RigidbodyAttractor.h"

namespace game {

class Crawler;
class PlayerActionDash;
class PlayerObjectPicker;
class RigidbodyAttractToDir;

/// The man's crawl: hands and feet hold on to the ground while his body passes over them, let go in turn and
/// reach ahead.
class PlayerCrawl : public Component
{
public:
    static constexpr int runOrder = RunOrder::crawl;

    /// A hand or foot.
    struct Limb
    {
        Ref<RigidbodyAttractor> pull;        ///< The crawl puts it where the limb should be.
        Ref<Transform> joint;                ///< The joint of the rig that it belongs to.
        Vec3 home;                           ///< Where it likes to lie, seen from that joint.
        float turn = 0;                      ///< When it lets go, as a share of the round.
        Ref<RigidbodyAttractToDir> steering; ///< While this pulls, the crawl leaves the limb to it.
        Ref<PlayerObjectPicker> picker;      ///< A hand that holds something doesn't crawl,
        Vec3 carry;                          ///< but is kept here, seen from the joint.

        DESCRIBE(Limb, void, (pull, joint, home, turn, steering, picker, carry))
    };
    std::vector<Limb> limbs;
    /// As he crosses the picture a right hand carries things here, on the lens's side of him or beyond.
    Vec3 carryBeforeHim{0.5f, 0.45f, -0.4f}, carryBeyondHim{0.3f, 0.85f, -0.5f};
    float stride = 0.6f;     ///< How far he gets while each limb lets go once.
    float airShare = 0.35f;  ///< How much of the round a limb is in the air.
    float lift = 0.1f;       ///< How high it is raised.
    float thickness = 0.05f; ///< How far its middle is off the ground that it holds.
    float late = 0.15f;      ///< A limb that hangs back so far is raised until it is free.
    float reach = 0.45f;     ///< Farther from home it lets go out of turn.
    ClampRangeFloat stepSeconds{{0.2f, 0.45f}};
    LayerMask groundHitMask{~0u};
    /// His way ahead comes in heaves, by so much of his speed.
    Ref<PlayerActionDash> dash;
    float heave = 0.3f;
    float slide = 4;     ///< So much faster he comes off a thing head first.
    BoundEvent<> onHold; ///< A hand or foot has come down.

    void OnStart() override;
    void OnPhysicsStep() override;

private:
    /// What a limb is up to.
    struct Hold
    {
        Ref<Transform> ground; ///< What moves along with the hold.
        Vec3 point, normal;    ///< Seen from the ground, if there is any.
        Vec3 start;            ///< Where the limb let go.
        Vec3 lastHome;
        float caught = 0; ///< For so many seconds.
        float air = 1;    ///< How much of the way to the hold it has made.
        Vec3 aside;       ///< So far what it carries is off his face.

        Vec3 Point() const { return ground ? ground->PointToWorld(point) : point; }
        Vec3 Normal() const { return ground ? ground->DirectionToWorld(normal) : normal; }
        void Take(const Hit& hit, float thickness);
    };
    void OnTeleported(Crawler*, Vec3, Quat) { holds.clear(); }
    void TakeHolds();
    /// How steeply he hangs off a thing, head down.
    float Slide() const;
    bool DoesOtherWork(const Limb& limb, Hold& hold);
    void LiftWhatIsCaught(const Limb& limb, Hold& hold) const;
    Vec3 PlaceToCarry(const Limb& limb) const;
    Vec3 WayOffHisFace(const Limb& limb, Vec3 place) const;
    void LetGo(const Limb& limb, Hold& hold);
    void Step(const Limb& limb, Hold& hold, Vec3 velocity);
    Vec3 AroundWhatCatchesIt(const Limb& limb, const Hold& hold, Vec3 way) const;
    void FindHold(const Limb& limb, Hold& hold, Vec3 lead) const;

    Ref<Player> player;
    std::vector<Hold> holds; ///< One for each limb; none at the start and after a jump.
    float round = 0;
    bool rests = true;
    NumberStack::Number heaveScale = NumberStack::MakeNumber("Heave", 1);

    DESCRIBE(PlayerCrawl, Component,
        (limbs, carryBeforeHim, carryBeyondHim, stride, airShare, lift, thickness, late, reach, stepSeconds,
            groundHitMask, dash, heave, slide, onHold))
};

}
