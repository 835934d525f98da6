/*
 * Turns what a prop senses into forward, sideward and turn strengths for its walker. Each frame
 * Steer either sidles out of the player's way or goes ahead, and then FindAim refreshes the aim.
 * The Wander routine reads that aim only at the start of each stretch, and chooses a turn that
 * lasts until the next. Going ahead leaves this turn alone unless the prop must wait or back out.
 * When its time is up, the controller is sent to Stand.
 */
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/walk/WalkHashtagFunc.h"
#include "game/hashtags/walk/WalkHashtagSettings.h"
#include "game/locomotion/crawlers/BallCrawler.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/body/PlayerBody.h"
#include "game/props/sensing/SensePlayer.h"
#include "game/stories/play/CardNeeds.h"

namespace game {

/// Steers a prop for as long as it walks: first of all back into the picture, then away from the player,
/// after him or back to its post, and else wherever it likes.
class WalkHashtagWalkBehaviour : public Component
{
public:
    using AiType = WalkHashtagAiType;

    Ref<WalkHashtagFunc> walkHashtagFunc;
    Ref<StickyWalker> walker;
    Ref<SensePlayer> sensePlayer;
    bool logInfo = false;

    GameEntity* MyEntity() const { return walkHashtagFunc->MyEntity(); }
    WalkHashtagFsmController* FsmController() const { return walkHashtagFunc->FsmController(); }
    const WalkHashtagSettings::WalkBehaviourSettings& Settings() const
    {
        return walkHashtagFunc->Settings()->walkBehaviour;
    }
    bool HasAim() const { return aim.has_value(); }
    AiType ActiveAiType() const { return activeAiType; }

    /// Not what leads up from the ground.
    bool IsForwardDirValid(Vec3 direction) const
    {
        // The way along the ground is at 90 degrees and passes; one that climbs at 45 doesn't. A
        // way into the ground passes too, as its angle is greater still.
        constexpr float leastAngleToNormal = 60;
        return direction != Vec3::Zero &&
            Angle(direction, walker->Crawler()->GroundNormal()) > leastAngleToNormal;
    }

    // Each walk starts afresh: full time, no aim, and no last place that would make the first
    // choice look stuck. The patrol post isn't cleared here, so a prop that still patrols returns
    // to the old one.
    void OnEnable() override
    {
        ChooseAiType();
        timeElapsed = 0;
        aim.reset();
        lastPlace.reset();
        RestartRoutine("Wander", Wander());
        if (walker)
            walker->ForwardStrength(1);
    }

    void OnStart() override
    {
        // OnDisable leaves this subscription in place, since a faint ends in a state other than
        // the walk that this component steers.
        if (FsmController())
            FsmController()->FiniteStateMachine().StateEnd.Add(
                this, &WalkHashtagWalkBehaviour::HandleStateEnd);
    }

    void OnFrame() override
    {
        if (walker && walker->Crawler())
            Steer();
        // Time runs even while there is no crawler to steer, so a walk ends in any case.
        if (timeElapsed < Settings().totalDuration)
            timeElapsed += Time::Delta();
        else if (FsmController())
            FsmController()->GotoState(WalkHashtagStateType::Stand);
    }

    void OnDisable() override
    {
        StopRoutine("Wander");
        if (!walker)
            return;
        // Takes back the last orders, or a walker that stays on would go on carrying them out.
        walker->ForwardStrength(0);
        walker->SidewardStrength(0);
        walker->TurnStrength(0);
    }

    /// Its post, and how far it strays from there.
    void OnDrawGuides(bool isPicked) override
    {
        if (!isPicked || activeAiType != AiType::Patrol || !patrolPosition || !Ball())
            return;
        DebugLines::Sphere(*patrolPosition, Settings().patrolRadius, Color::Cyan);
        DebugLines::Line(*patrolPosition, Ball()->BallWorldCenter(), Color::Cyan);
    }

private:
    using Aim = std::optional<Vec3>;

    BallCrawler* Ball() const
    {
        // Null for other kinds of crawler. Such a prop gets no post and, if it patrols, only
        // wanders.
        return walker && walker->Crawler() ? walker->Crawler()->As<BallCrawler>() : nullptr;
    }

    void Steer()
    {
        // The post is the first place where it touches the ground, not where it hangs in the air
        // when the walk begins.
        if (activeAiType == AiType::Patrol && !patrolPosition && Ball() && Ball()->IsGrounded())
            patrolPosition = Ball()->BallWorldCenter();
        // The walker is switched on a moment later than this, and forgets its strength when it is off.
        if (const Aim aside = WayBesideHim())
            Sidle(*aside);
        else
            GoAhead();
        // Comes last, as the steering above doesn't use the aim; the next ChooseTurn does.
        FindAim();
    }

    /// Walking on, it would only shove him about.
    bool IsUpAgainstHim() const
    {
        // Measured to the prop's box rather than to its middle, so big and small props stop
        // equally close. A bone 0.3 away gives 0.09, less than 0.16, and the prop waits. One that
        // flees is left out, or it would stand still beside him.
        constexpr float respect = 0.4f; // From the middle of a bone.
        const PlayerBody* body = Player::Instance() ? Player::Instance()->Body() : nullptr;
        if (!body || !MyEntity() || activeAiType == AiType::Escape)
            return false;
        const Bounds own = MyEntity()->GetCachedBoundsSafely();
        return std::ranges::any_of(body->ChildRigidbodies(), [&](const Rigidbody* bone) {
            return bone && own.DistanceSquared(bone->WorldCentreOfMass()) < respect * respect;
        });
    }

    /// Before or behind him, as the player sees it, the two would look like one.
    Aim WayBesideHim() const
    {
        // Gives a sideways direction if the two overlap on the screen, and nothing if they don't
        // or if neither side has room. It is meant for props held to the ground, which can step
        // aside along the floor.
        constexpr float room = 0.5f, touching = 0.3f, passing = 0.3f;
        constexpr LayerMask roomAndFurniture{1};
        const Camera* camera = Camera::Main();
        if (!camera || !MyEntity() || !walker->Crawler()->lockGroundNormal || activeAiType == AiType::Escape)
            return {};
        const Bounds own = MyEntity()->GetCachedBoundsSafely();
        const std::optional<Rect> place = ScreenRects::Of(own), his = PlaceOfHim();
        if (!place || !his || !place->Overlaps(*his))
            return {};
        // Only the overlap in width counts, against the narrower of the two. With widths of 100
        // and 200, 25 shared is less than 30 and is let pass.
        const float shared = std::min(place->Max().x, his->Max().x) - std::max(place->x, his->x);
        if (shared < std::min(place->width, his->width) * touching)
            return {};
        // Laid flat, so that a tilted camera doesn't send the prop up or down.
        const Vec3 right = ProjectOnPlane(camera->transform->Right(), Vec3::Up).Normalized();
        const float pace = Dot(Player::Instance()->Body()->chestRigidbody->Velocity(), right);
        // If he moves sideways faster than passing, it goes the opposite way, so that they part
        // sooner. Otherwise it takes the side it is already on, which is the shorter way out.
        const bool isLeft = std::abs(pace) > passing ? pace > 0 : place->Center().x < his->Center().x;
        const Vec3 way = isLeft ? -right : right;
        const std::optional<Bounds> picture = CameraFocusBoundsStorage::WholeBounds();
        // The preferred side first, then the other. Each needs its next half metre inside the
        // picture and free of obstacles, measured from the prop's edge so that its width doesn't
        // count as room.
        for (const Vec3 each : {way, -way}) {
            const Vec3 edge = own.center + each * std::max(own.extents.x, own.extents.z);
            if ((!picture || picture->Contains(edge + each * room)) &&
                !Physics::Raycast(edge, each, room, {roomAndFurniture}))
                return each;
        }
        return {};
    }
    // One rectangle round his face and limbs; empty if none of them has a place on the screen.
    static std::optional<Rect> PlaceOfHim()
    {
        std::optional<Rect> all;
        for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Limb})
            for (const MustSee& part : MustSee::Of(kind))
                if (const auto place = ScreenRects::Of(part.box))
                    all = all ? ScreenRects::United(*all, *place) : *place;
        return all;
    }
    // Splits the way into the crawler's own axes, so it moves aside without turning. Straight
    // ahead gives 1.6 and 0; at right angles it gives 0 forward and 1.6 to one side or the other.
    void Sidle(Vec3 way) const
    {
        constexpr float hurry = 1.6f;
        const Crawler& crawler = *walker->Crawler();
        const Vec3 ahead = crawler.DirForward();
        walker->ForwardStrength(hurry * Dot(way, ahead));
        walker->SidewardStrength(hurry * Dot(way, Cross(crawler.GroundNormal(), ahead)));
        walker->TurnStrength(0);
    }
    void GoAhead() const
    {
        const bool waits = IsUpAgainstHim() || IsAtEdge();
        const Aim retreat = waits ? Aim() : WayOutOfDeadEnd();
        // In a retreat it walks backwards while it turns its front away from the opening, so its
        // back leads the way out.
        walker->ForwardStrength(waits ? 0.0f : retreat ? -1.0f : 1.0f);
        // Clears what an earlier Sidle has left. The turn is left alone when the way is free,
        // since ChooseTurn has set it for the whole stretch.
        walker->SidewardStrength(0);
        if (waits)
            walker->TurnStrength(0);
        else if (retreat)
            walker->TurnToTargetForward(-*retreat, 1);
    }

    /// Of a shelf, say. Between cards it only tries its legs, and isn't to fall.
    bool IsAtEdge() const
    {
        constexpr float step = 0.1f, ledge = 0.2f;
        if (!MyEntity() || !FsmController() || FsmController()->InPlayMode())
            return false;
        const Vec3 ahead = walker->Crawler()->DirForward(), down = -walker->Crawler()->GroundNormal();
        const Bounds own = MyEntity()->GetCachedBoundsSafely();
        // Half the box's length along a direction, whichever way the prop faces. Extents of {0.2,
        // 0.1, 0.3} reach 0.3 along z.
        const auto reach = [&](Vec3 way) {
            return Dot(own.extents, {std::abs(way.x), std::abs(way.y), std::abs(way.z)});
        };
        // Looks down from just beyond the front. With a reach of 0.3 ahead and 0.1 down, the ray
        // starts 0.4 from the middle and is 0.3 long, so a step down of up to 0.2 still counts as
        // ground.
        return !Physics::Raycast(own.center + ahead * (reach(ahead) + step), down, reach(down) + ledge);
    }

    /// Such as from between two pieces of furniture, where it can't turn round, nor he get at it.
    Aim WayOutOfDeadEnd() const
    {
        // Looks round in steps of 45 degrees, with index 0 straight ahead. The answer is the
        // direction with the most room, or nothing if the prop can go on or turn.
        constexpr int ways = 8;
        constexpr float depth = 1, farthest = 2;
        constexpr LayerMask roomAndFurniture{1};
        if (!MyEntity())
            return {};
        const Vec3 ahead = walker->Crawler()->DirForward();
        const Bounds own = MyEntity()->GetCachedBoundsSafely();
        const float half = Dot(own.extents, {std::abs(ahead.x), std::abs(ahead.y), std::abs(ahead.z)});
        std::array<std::pair<float, Vec3>, ways> room;
        for (int i = 0; i < ways; ++i) {
            const Vec3 way =
                Quat::AngleAxis(360.0f / ways * static_cast<float>(i), walker->Crawler()->GroundNormal()) *
                ahead;
            const Hit hit =
                Physics::Raycast(own.center + ahead * half / 2, way, farthest, {roomAndFurniture});
            // A ray that hits nothing counts as the farthest distance, so open directions tie and
            // the first of them is taken.
            room[i] = {hit ? hit.distance : farthest, way};
            if (room[0].first >= depth)
                return {}; // Mostly it is free ahead.
        }
        // Indices 2 and 6 are the two sides. If their room together is at least the prop's length,
        // it can turn in the ordinary way: with half at 0.4, 0.5 + 0.4 is more than 0.8.
        if (room[ways / 4].first + room[ways * 3 / 4].first >= 2 * half)
            return {};
        return std::ranges::max_element(room, {}, &std::pair<float, Vec3>::first)->second;
    }

    // Picks the behaviour by the prop's size and fits the sensor to it: a radius of 0.4 at a ratio
    // of 1.5 senses up to 0.6. A patrolling prop takes no notice of the player, so its sensor is
    // switched off.
    void ChooseAiType()
    {
        activeAiType = AiType::Patrol;
        if (MyEntity()) {
            const float radius = MyEntity()->GetSizeRadius();
            activeAiType = Settings().AiTypeFor(radius);
            if (sensePlayer)
                sensePlayer->Radius(radius * Settings().propRadiusToSenseRadius);
        }
        if (sensePlayer)
            sensePlayer->object->Active(activeAiType != AiType::Patrol);
        // A post belongs to patrolling alone; kept, it would draw the prop back to an old place if
        // it patrolled again later.
        if (activeAiType != AiType::Patrol)
            patrolPosition.reset();
    }

    /// It patrols where it comes to.
    void HandleStateEnd(int)
    {
        // After a faint or a time out of action the prop may lie elsewhere. With the post gone,
        // Steer sets a new one as soon as it is grounded.
        const WalkHashtagStateType ending = FsmController()->CurrentStateType();
        if (ending == WalkHashtagStateType::Faint || ending == WalkHashtagStateType::Unfunctional)
            patrolPosition.reset();
    }

    // Getting into the picture comes before everything else. If that aim is missing or leads up
    // from the ground, the post or the player decides, and an aim that fails the same test is
    // dropped, which leaves the prop to wander.
    void FindAim()
    {
        aim = AimIntoPicture();
        if (!aim || !IsForwardDirValid(*aim))
            aim = activeAiType == AiType::Patrol ? AimAtPost() : AimByPlayer();
        if (aim && !IsForwardDirValid(*aim))
            aim.reset();
    }

    Aim AimIntoPicture() const
    {
        if (!MyEntity())
            return {};
        const Bounds own = MyEntity()->GetCachedBoundsSafely();
        // Stands if there are no areas to measure against: the prop then turns back.
        Vec3 direction = -walker->Crawler()->DirForward();
        const float clearance = walker->Crawler()->lockGroundNormal ? Settings().wallClearance : 0;
        // Shrinks each area by most of the prop's size, so it turns while still wholly in view. An
        // area reaching 3 from its middle and a prop 0.5 wide leave 2.55, less the clearance.
        const Vec3 margin = own.Size() * 0.9f + Vec3{clearance, 0, clearance};
        float minDangerLevel = Unlimited;
        for (const Bounds& area : CameraFocusBoundsStorage::AllBounds()) {
            const Bounds safe{area.center, Max(area.extents - margin, Vec3::Zero)};
            const Vec3 goal = safe.ClosestPoint(own.center);
            // Zero or less means inside. An area too small for the prop shrinks to its middle,
            // where lying within 0.3 of the extents is near enough; elsewhere touching the
            // shrunken area will do.
            const float danger = safe.extents == Vec3::Zero
                ? (goal - own.center).LengthSquared() - (own.extents * 0.3f).LengthSquared()
                : safe.Overlaps(own) ? 0
                                     : own.DistanceSquared(goal);
            // Being inside one area is enough. The aim is then empty unless the prop is hidden
            // there by controls or furniture.
            if (danger <= 0) {
                const Aim out = AimFromBehindControls(own.center, area.center);
                return out ? out : AimFromBehindFurniture(own.center);
            }
            // Outside them all, it heads for the area it is nearest to.
            if (danger < minDangerLevel) {
                minDangerLevel = danger;
                direction = (goal - own.center).Normalized();
            }
        }
        return Report(direction, Color::Black, "{0} = {1:f2}", "minDangerLevel", minDangerLevel);
    }

    /// Or from below the picture, where nobody sees it either.
    Aim AimFromBehindControls(Vec3 place, Vec3 middleOfRoom) const
    {
        constexpr float ahead = 0.7f;
        const Camera* camera = Camera::Main();
        const auto isHidden = [camera](Vec3 point) {
            const Vec3 seen = camera->WorldToScreen(point);
            return seen.z > 0 && (seen.y < 0 || !ScreenSpace::IsFree({seen.x, seen.y, 0, 0}));
        };
        // The camera must be tested first, as isHidden uses it. The point 0.7 ahead is tested as
        // well, so the prop turns before it slips behind the controls.
        if (!camera || !(isHidden(place) || isHidden(place + walker->Crawler()->DirForward() * ahead)))
            return {};
        return Report(ProjectOnPlane(middleOfRoom - place, walker->Crawler()->GroundNormal()), Color::Black,
            "Behind controls");
    }

    /// The player looks for what the card is about, and it flees from him.
    Aim AimFromBehindFurniture(Vec3 place) const
    {
        constexpr int ways = 8;
        constexpr LayerMask roomAndFurniture{1};
        const Camera* camera = Camera::Main();
        // Other props may stay out of sight; only one that the card names is led out.
        if (!camera || !IsNamedByCard(MyEntity()))
            return {};
        const Vec3 lens = camera->transform->Position();
        if (Scenery::IsSeen(*MyEntity(), lens))
            return {};
        // Tries the near ring before the far one, and straight ahead before the other directions.
        // It takes the first spot that can be reached without an obstacle and seen from the
        // camera.
        for (const float away : {0.7f, 1.4f})
            for (int i = 0; i < ways; ++i) {
                const Vec3 way = Quat::AngleAxis(360.0f / ways * static_cast<float>(i),
                                     walker->Crawler()->GroundNormal()) *
                    walker->Crawler()->DirForward();
                if (!Physics::Raycast(place, way, away, {roomAndFurniture}) &&
                    Scenery::IsSeen(place + way * away, MyEntity(), lens))
                    return Report(way, Color::Black, "Behind furniture");
            }
        return {};
    }

    Aim AimByPlayer() const
    {
        if (!sensePlayer)
            return {};
        Aim nearest;
        for (const SceneObject* sensed : sensePlayer->SensedSceneObjects()) {
            // Measured from the sensor, not from the prop's box. Squared lengths are enough to
            // find the nearest.
            const Vec3 way =
                sensed ? sensed->transform->Position() - sensePlayer->transform->Position() : Vec3();
            if (sensed && (!nearest || way.LengthSquared() < nearest->LengthSquared()))
                nearest = way;
        }
        // Right on top of him there is no direction to take.
        if (!nearest || *nearest == Vec3::Zero)
            return {};
        return Report(nearest->Normalized() * (activeAiType == AiType::Escape ? -1.0f : 1.0f), Color::Blue,
            "Sensed player");
    }

    Aim AimAtPost() const
    {
        if (!patrolPosition || !Ball())
            return {};
        const Vec3 way = *patrolPosition - Ball()->BallWorldCenter();
        // Within the radius there is no aim, so it wanders about its post and is called back only
        // from beyond it.
        if (way.Length() <= Settings().patrolRadius)
            return {};
        return Report(way.Normalized(), Color::Red, "Too far away from patrol position. Distance = {0:f2}",
            way.Length());
    }

    // Hands the direction back unchanged, so it can wrap a return value; the log and the ray
    // appear only with logInfo.
    template<class... Values>
    Vec3 Report(Vec3 direction, Color color, std::string_view pattern, const Values&... values) const
    {
        if (logInfo) {
            Log::Info(this, pattern, values...);
            DebugLines::Ray(walker->transform->Position(), direction, color);
        }
        return direction;
    }

    Routine Wander()
    {
        while (true) {
            // The same number sets the length of the stretch and the turn reckoned for it. With
            // two draws the prop would turn too far or too little.
            const float seconds = Settings().wanderSegmentDuration.RandomValue();
            if (walker && walker->Crawler())
                ChooseTurn(seconds);
            co_await Seconds(seconds);
        }
    }

    void ChooseTurn(float seconds)
    {
        constexpr float hardly = 0.04f;
        const Vec3 place = walker->transform->Position();
        // Less than 0.04 between two choices means that something holds it. Its aim is then
        // ignored, and it turns to a random side.
        const bool isStuck = lastPlace && Distance(*lastPlace, place) < hardly; // Then rather anywhere else.
        lastPlace = place;
        // Laid along the ground, as the walker can turn only there. An aim straight along the
        // normal becomes zero and counts as none.
        const Vec3 target =
            ProjectOnPlane(aim.value_or(Vec3::Zero), walker->Crawler()->GroundNormal()).Normalized();
        if (target == Vec3::Zero || isStuck) {
            const bool goesStraight = !isStuck && Random::Value() <= Settings().wanderForwardPossibility;
            return walker->TurnStrength(goesStraight ? 0 : Random::Value() > 0.5f ? 1 : -1);
        }
        // It turns for the whole stretch, so only where that leaves it nearer its aim.
        const float wanted = Angle(target, walker->Crawler()->DirForward());
        const float turn = seconds * walker->turnSpeedScaler.Value() * walker->turnSpeed;
        // With 90 degrees to turn and 50 wanted, it ends 40 off and turns. With 30 wanted it would
        // end 60 off, so it goes straight instead.
        if (turn - wanted < wanted)
            walker->TurnToTargetForward(target, 1);
        else
            walker->TurnStrength(0);
    }

    float timeElapsed = 0;
    Aim aim;
    AiType activeAiType = AiType::Escape;
    // Outlasts a single walk; empty until a patrolling prop first stands on the ground.
    std::optional<Vec3> patrolPosition;
    std::optional<Vec3> lastPlace; ///< When it chose its way.

    DESCRIBE(WalkHashtagWalkBehaviour, Component, (walkHashtagFunc, walker, sensePlayer, logInfo),
        (HasAim, ActiveAiType, FsmController))
};

}
