#include "game/player/rig/PlayerCrawl.h"
#include "engine/physics/Joint.h"
#include "engine/rendering/Camera.h"
#include "game/entities/GameEntity.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectPicker.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"

namespace game {

void PlayerCrawl::Hold::Take(const Hit& hit, float thickness)
{
    ground = hit.body ? hit.body->transform : nullptr;
    const Vec3 middle = hit.point + hit.normal * thickness;
    point = ground ? ground->PointToLocal(middle) : middle;
    normal = ground ? ground->DirectionToLocal(hit.normal) : hit.normal;
}

void PlayerCrawl::OnStart()
{
    player = GetAbove<Player>();
    if (dash)
        dash->dynamicSpeedScale.AddNumber(heaveScale);
    if (player && player->Walker() && player->Walker()->Crawler())
        player->Walker()->Crawler()->Teleported.Add(this, &PlayerCrawl::OnTeleported);
}

void PlayerCrawl::TakeHolds()
{
    holds.assign(limbs.size(), {});
    for (size_t i = 0; i < limbs.size(); ++i) {
        holds[i].lastHome = limbs[i].joint->PointToWorld(limbs[i].home);
        FindHold(limbs[i], holds[i], Vec3::Zero);
    }
}

void PlayerCrawl::OnPhysicsStep()
{
    if (holds.empty())
        TakeHolds();
    // He rests where he holds on, though the rig may still settle.
    rests = player && player->IsIdle();
    float way = 0;
    for (size_t i = 0; i < limbs.size(); ++i)
        way += Distance(limbs[i].joint->PointToWorld(limbs[i].home), holds[i].lastHome) / limbs.size();
    const float before = round;
    if (!rests)
        round += way / stride;

    for (size_t i = 0; i < limbs.size(); ++i) {
        const Limb& limb = limbs[i];
        Hold& hold = holds[i];
        const Vec3 home = limb.joint->PointToWorld(limb.home);
        const Vec3 velocity = rests ? Vec3::Zero : (home - hold.lastHome) / Time::Delta();
        hold.lastHome = home;
        if (DoesOtherWork(limb, hold) || !limb.pull->targetRigidbody) {
            LiftWhatIsCaught(limb, hold);
            continue;
        }
        const float away = ProjectOnPlane(hold.Point() - home, limb.joint->Up()).Length();
        const bool isItsTurn = std::floor(before - limb.turn) != std::floor(round - limb.turn);
        if (hold.air >= 1 && (isItsTurn || (!rests && away > reach)))
            LetGo(limb, hold);
        Step(limb, hold, velocity);
    }
    // He gets on while two limbs pull, twice in each round.
    heaveScale->value = (1 + heave * std::cos(4 * Pi * (round - airShare))) * Lerp(1, slide, Slide());
}

// Where he holds on to a thing with what is behind him and above, his own weight helps him on.
float PlayerCrawl::Slide() const
{
    constexpr float level = 0.3f;
    if (limbs.empty())
        return 0;
    const auto heightOf = [](const Limb& limb) { return limb.joint->Position().y; };
    const auto [lowest, highest] = std::ranges::minmax_element(limbs, {}, heightOf);
    const Vec3 way = (highest->joint->Position() - lowest->joint->Position()).Normalized();
    const bool isHeadDown = Dot(lowest->joint->Forward(), way) < 0;
    return isHeadDown && holds[highest - limbs.begin()].ground ? InverseLerp(level, 1, way.y) : 0;
}

bool PlayerCrawl::DoesOtherWork(const Limb& limb, Hold& hold)
{
    const bool isSteered = limb.steering && limb.steering->AttractStrength() > 0;
    limb.pull->Enabled(!isSteered);
    if (!isSteered && !(limb.picker && limb.picker->PickedRigidbody()))
        return false;
    Vec3 place = limb.pull->AttractPoint();
    if (!isSteered) {
        constexpr float speed = 0.8f;
        place = limb.joint->PointToWorld(PlaceToCarry(limb));
        const bool isThere = Distance(limb.pull->AttractPoint(), place + hold.aside) < 2 * late;
        if (player && player->IsDashing()) { // At rest it would come back before his face.
            const Vec3 aside = isThere ? WayOffHisFace(limb, place) : Vec3();
            hold.aside = MoveToward(hold.aside, aside, speed * Time::Delta());
        }
        place += hold.aside;
    }
    limb.pull->transform->Position(place);
    LetGo(limb, hold);
    return true;
}

// With the hand there, the player is to see the thing beside his face: back along his trunk or farther out,
// whichever is nearer. Lower it would drag on the ground. What is still below him first has to come out.
Vec3 PlayerCrawl::WayOffHisFace(const Limb& limb, Vec3 place) const
{
    constexpr float face = 0.15f, farthest = 0.35f, trunk = 0.3f;
    const Camera* camera = Camera::Main();
    GameEntity* held = limb.picker->PickedGameEntity();
    const Rigidbody* head = player && player->Body() ? player->Body()->headRigidbody.Get() : nullptr;
    if (!camera || !held || !head)
        return {};
    const Bounds box = held->GetBoundsSafely();
    const Vec3 middle = head->WorldCentreOfMass(),
               toLens = (camera->transform->Position() - middle).Normalized(),
               off = place + box.center - limb.pull->AttractPoint() - middle;
    const Vec3 seen = ProjectOnPlane(off, toLens), way = seen.Normalized();
    const float half = Vec3{way.x * box.extents.x, way.y * box.extents.y, way.z * box.extents.z}.Length();
    const float lacking = (half + face) * (half + face) - Dot(seen, seen);
    const Vec3 out = limb.joint->Right() * Sign(limb.carry.x);
    const bool isBelowHim = Dot(box.center - limb.joint->Position(), out) < trunk;
    if (isBelowHim || Dot(off, toLens) < 0 || lacking < 0)
        return {};
    const auto distance = [&](Vec3 to) {
        const Vec3 step = ProjectOnPlane(to, toLens);
        const float square = std::max(Dot(step, step), 0.01f), along = Dot(seen, step);
        return std::min((std::sqrt(along * along + square * lacking) - along) / square, farthest);
    };
    const Vec3 back = -limb.joint->Forward();
    return distance(back) <= distance(out) ? back * distance(back) : out * distance(out);
}

// Or it would keep him off the pile that he is to climb with it. Once it is free it comes down again.
void PlayerCrawl::LiftWhatIsCaught(const Limb& limb, Hold& hold) const
{
    constexpr float patience = 0.4f, speed = 1.5f, highest = 0.6f, longest = patience + highest / speed;
    if (!limb.pull->Enabled() || !limb.pull->targetRigidbody)
        return;
    const Vec3 place = limb.pull->transform->Position(), up = limb.joint->Up();
    const auto lift = [&] { return std::max((hold.caught - patience) * speed, 0.0f); };
    const Vec3 off = limb.pull->AttractPoint() - place;
    const bool isCaught = !rests && (off - up * Clamp(Dot(off, up), 0, lift())).Length() > 2 * late;
    hold.caught = Clamp(hold.caught + Time::Delta() * (isCaught ? 1.0f : -2.0f), 0, longest);
    limb.pull->transform->Position(place + up * lift());
}

// Beside his head it would be before his face, or hidden behind him, whenever he crosses the picture.
Vec3 PlayerCrawl::PlaceToCarry(const Limb& limb) const
{
    const float side = Sign(limb.carry.x);
    const Vec3 hand = limb.joint->PointToLocal(limb.pull->AttractPoint());
    // As he turns after taking something, this hand may stay behind, across his chest. Straight from there to
    // its side it would be caught below his chin.
    constexpr float across = 0.05f, chin = 0.38f;
    constexpr Vec3 ahead{0.35f, 0.15f, 0.5f};
    if (!rests && hand.x * side < across && hand.y < chin)
        return {ahead.x * side, ahead.y, ahead.z};
    const Camera* camera = Camera::Main();
    if (!camera)
        return limb.carry;
    const Vec3 way = limb.joint->DirectionToLocal(camera->transform->Position() - limb.joint->Position());
    const float toLens = way.Normalized().x * side;
    const Vec3 place = toLens > 0 ? carryBeforeHim : carryBeyondHim;
    return Lerp(limb.carry, {place.x * side, place.y, place.z}, InverseLerp(0.3f, 0.7f, std::abs(toLens)));
}

void PlayerCrawl::LetGo(const Limb& limb, Hold& hold)
{
    hold.start = limb.pull->transform->Position();
    hold.air = 0;
}

void PlayerCrawl::Step(const Limb& limb, Hold& hold, Vec3 velocity)
{
    const bool wasInAir = hold.air < 1;
    if (wasInAir) {
        const float speed = velocity.Length();
        const float seconds = stepSeconds.Clamp(airShare * stride / std::max(speed, 0.01f));
        hold.air = std::min(hold.air + Time::Delta() / seconds, 1.0f);
        // Half of the way that he will make while it holds lies before home, half behind.
        const float lead = (1 - airShare) * stride / 2 + (1 - hold.air) * seconds * speed;
        FindHold(limb, hold, speed > 0.05f ? velocity / speed * lead : Vec3::Zero);
    }
    const float along = hold.air * hold.air * (3 - 2 * hold.air);
    Vec3 way = Lerp(hold.start, hold.Point(), along);
    float height = lift * std::sin(Pi * std::sqrt(hold.air));
    const float hangsBack = Distance(limb.pull->AttractPoint(), way) - late;
    const bool isCaught = !rests && hangsBack > late;
    hold.caught = isCaught ? hold.caught + Time::Delta() : 0;
    if (!rests && hangsBack > 0)
        height += std::min(hangsBack, 2 * lift);
    if (isCaught) {
        // It holds on only when it is there.
        hold.air = std::min(hold.air, 0.9f);
        way = AroundWhatCatchesIt(limb, hold, way);
    }
    limb.pull->transform->Position(way + hold.Normal() * height);
    if (wasInAir && hold.air >= 1)
        onHold.Raise();
}

/// The shoulder or the hip.
static Vec3 RootOf(const Rigidbody& end)
{
    const Joint* joint = end.Get<Joint>();
    for (int i = 0; i < 2 && joint && joint->ConnectedBody(); ++i)
        if (const Ref<Joint> next = joint->ConnectedBody()->Get<Joint>())
            joint = next;
    return joint ? joint->AnchorWorld() : end.Position();
}

// An arm that lies back along his body swings out and round, as it can't come forward through itself. Behind
// the leg of a table, say, he draws it in before he stretches it again. He tries both in turn.
Vec3 PlayerCrawl::AroundWhatCatchesIt(const Limb& limb, const Hold& hold, Vec3 way) const
{
    constexpr float in = 0.2f, out = 0.5f, secondsOfEach = 0.5f, swing = 60 * Radians;
    const float side = Sign(limb.home.x);
    const Vec3 root = RootOf(*limb.pull->targetRigidbody);
    const auto angleTo = [&](Vec3 point) { // From straight ahead outward to straight back.
        const Vec3 there = limb.joint->DirectionToLocal(point - root);
        const float angle = std::atan2(there.x * side, there.z);
        return angle < -Pi / 2 ? angle + 2 * Pi : angle;
    };
    const float now = angleTo(limb.pull->AttractPoint()), wanted = angleTo(way);
    const bool isOutsTurn = std::fmod(hold.caught, 2 * secondsOfEach) < secondsOfEach;
    if (isOutsTurn && now - wanted < swing)
        return way;
    const float angle = std::max(wanted, now - swing), length = isOutsTurn ? out : in;
    const Vec3 arm = limb.joint->DirectionToWorld({std::sin(angle) * side, 0, std::cos(angle)});
    return root + arm * length + Project(way - root, limb.joint->Up());
}

// Feels ahead from the joint, then down, then back below an edge.
void PlayerCrawl::FindHold(const Limb& limb, Hold& hold, Vec3 lead) const
{
    constexpr float height = 0.2f, depth = 0.25f;
    const Vec3 up = limb.joint->Up();
    const Vec3 wanted = limb.joint->PointToWorld(limb.home) + lead;
    const Vec3 middle = limb.joint->Position() + up * height, above = wanted + up * height,
               below = wanted - up * depth;
    const QueryOptions options{groundHitMask};
    for (const auto& [from, to] :
        {std::pair{middle, above}, {above, below}, {below, middle - up * (height + depth)}})
        if (const Hit hit = Physics::Raycast(from, to - from, Distance(from, to), options)) {
            hold.Take(hit, thickness);
            return;
        }
    hold.ground = nullptr;
    hold.point = wanted;
    hold.normal = up;
}

}
