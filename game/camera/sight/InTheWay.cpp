#include "game/camera/sight/InTheWay.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/props/Collectable.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

constexpr int most = 5; ///< Of the spots of a thing.

bool IsOfCard(GameEntity& one)
{
    const StoryMission* card = GameMissionController::MissionInScene();
    const auto isOne = [&](const auto& named) { return named && named->AchieverEntity() == &one; };
    return card && std::ranges::any_of(card->KeyObjectives(), isOne);
}

/// What he holds makes way for his face alone, or too little of it would be left.
Peepholes::Cut WhatFor(const SceneObject& cover)
{
    return cover.Get<Player>()    ? Peepholes::Cut::ForOwnCore
        : InTheWay::IsHeld(cover) ? Peepholes::Cut::ForCore
                                  : Peepholes::Cut::ForAll;
}

}

Peepholes::Cut InTheWay::Cover::MakesWayFor() const
{
    return goesWithOther ? Peepholes::Cut::ForAll : WhatFor(*thing);
}

void InTheWay::Search(const std::vector<Cover>& known)
{
    if (const Player* man = Player::Instance(); man && !gaze)
        gaze = man->GetBelow<PlayerHeadYawToCamera>();
    subjects.Find();
    found.clear();
    beforeLimbs.clear();
    isHidden = false;
    if (!Camera::Main())
        return;
    for (const MustSee& one : subjects.faces)
        FindBefore(one, one.whose == PlayerEntities::HisHead() ? 1 : 2);
    if (subjects.IsPlayersOwnView()) {
        if (subjects.IsHeMeant())
            FindBeforeRestOfHim();
        FindOn(known);
        for (const Ref<GameEntity>& thing : subjects.things) // One looks for it as for him.
            if (IsHeld(*thing->object) || (IsSmall(*thing->object) && Subjects::IsWanted(*thing)))
                FindBefore({thing, thing->GetCachedBoundsSafely()}, most);
        if (subjects.IsHeMeant()) {
            FindHimself();
            if (!known.empty())
                FindBeforeLimbs();
        }
    } else {
        std::erase_if(found, [this](const Cover& one) {
            GameEntity* thing = one.thing->Get<GameEntity>();
            return thing && StaysWhole(*thing);
        });
    }
}

/// If so many of the points all over it are hidden, such as by a post before one eye. What it rests on isn't
/// in the way.
void InTheWay::FindBefore(const MustSee& one, int many)
{
    if (AreHidden(one, many))
        for (SceneObject* thing : before)
            Add(*thing, one.whose);
}

/// Most of his trunk; and what is about to cover his face, as it has made way by then.
void InTheWay::FindBeforeRestOfHim()
{
    if (MustSee::Of(MustSee::Limb).empty())
        return;
    const Transform& eye = *Camera::Main()->transform;
    const MustSee &face = subjects.faces.front(), &trunk = MustSee::Of(MustSee::Limb).back();
    if (!AreHidden(trunk, most))
        before.clear();
    constexpr float around = 0.25f;
    for (const Vec2 aside : {Vec2{-1, 0}, {-0.7f, 0.7f}, {0, 1}, {0.7f, 0.7f}, {1, 0}})
        Scenery::FindAllBefore(face.box.center + (eye.Right() * aside.x + eye.Up() * aside.y) * around,
            *face.whose, eye.Position(), before);
    for (SceneObject* thing : before)
        if (GameEntity* prop = thing->Get<GameEntity>();
            !IsSmall(*thing) && !(prop && (IsHeld(*thing) || IsOfCard(*prop))))
            Add(*thing, face.whose);
}

/// Behind leaves, which aren't solid, he isn't hidden: an outline would make scraps of them.
void InTheWay::FindBeforeLimbs()
{
    isHidden = true;
    const Vec3 lens = Camera::Main()->transform->Position();
    for (const MustSee& limb : MustSee::Of(MustSee::Limb)) {
        const Vec3 middle = limb.box.center;
        const bool isCovered = Scenery::FindAllBefore(middle, *limb.whose, lens, beforeLimbs);
        const Hit first = Physics::Raycast(lens, middle - lens, Distance(middle, lens));
        isHidden &= isCovered && first && !first.collider->GetAbove<Player>();
    }
}

/// They would lie on him.
void InTheWay::FindOn(const std::vector<Cover>& known)
{
    const auto add = [this](SceneObject& cover, GameEntity* whose) {
        if (GameEntity* thing = cover.Get<GameEntity>())
            for (GameEntity* other : OutOfPicture::ThingsOn(*thing))
                if (!other->GetAbove<Player>() && !IsHeld(*other->object))
                    Add(*other->object, whose, true);
    };
    for (size_t i = 0; i < found.size(); ++i)
        add(*found[i].thing, found[i].whose);
    for (const Cover& cover : known)
        if (cover.thing)
            add(*cover.thing, cover.whose);
}

/// His pompom may hang before his face. It stays there with a limb beside it, which would open, too: one sees
/// his face well between his arms, but what it cuts out of a sleeve looks torn.
void InTheWay::FindHimself()
{
    const Player* man = Player::Instance();
    if (!man || !man->Body() || !gaze->capTip)
        return;
    const Vec3 face = subjects.faces.front().box.center,
               way = (Camera::Main()->transform->Position() - face).Normalized();
    const auto isBefore = [&](Vec3 part, float reach) {
        constexpr float near = 0.1f;
        const float ahead = Dot(part - face, way);
        return ahead > near && Distance(part, face + way * ahead) < reach;
    };
    const auto isLimbBefore = [&](const Rigidbody* limb) {
        const Rigidbody* head = man->Body()->headRigidbody;
        const Ref<CharacterJoint> joint = limb->Get<CharacterJoint>();
        const bool isCap = joint && joint->ConnectedBody() == head;
        constexpr float length = 0.35f;
        return limb != head && !isCap && isBefore(limb->WorldCentreOfMass(), length);
    };
    constexpr Vec3 pompom{0, 0.25f, 0};
    constexpr float overFace = 0.2f;
    if (isBefore(gaze->capTip->PointToWorld(pompom), overFace) &&
        std::ranges::none_of(man->Body()->ChildRigidbodies(), isLimbBefore))
        Add(*man->object, subjects.faces.front().whose);
}

/// What he holds makes way for him alone, and only as far as his profile. In play he passes behind what is
/// small, such as a toy block or a coin; but what lies on another thing that makes way goes with that.
void InTheWay::Add(SceneObject& thing, GameEntity* whose, bool goesWithOther)
{
    GameEntity* prop = thing.Get<GameEntity>();
    const bool isForHim = whose == PlayerEntities::HisHead(), isPlay = subjects.IsPlayersOwnView();
    const bool isPassed =
        isPlay && !IsHeld(thing) && (IsSmall(thing) || (!prop && thing.GetBelow<Collectable>()));
    const bool isInVain =
        isForHim ? !goesWithOther && (isPassed || IsInVain(thing)) : isPassed || IsHeld(thing);
    const bool isBeside = isForHim && isPlay && prop && IsHeld(thing) && !IsBeforeFace(*prop);
    if (isInVain || isBeside)
        return;
    if (const auto known = std::ranges::find(found, &thing, [](const Cover& one) { return one.thing.Get(); });
        known != found.end())
        known->goesWithOther |= goesWithOther;
    else
        found.push_back({.thing = &thing, .whose = whose, .goesWithOther = goesWithOther});
}

/// At least so many of its spots.
bool InTheWay::AreHidden(const MustSee& one, int many)
{
    before.clear();
    const Transform& eye = *Camera::Main()->transform;
    FindSpotsOf(one, eye);
    int mayBeSeen = static_cast<int>(spots.size()) - many;
    for (const Vec3 spot : spots)
        if (!Scenery::FindAllBefore(spot, *one.whose, eye.Position(), before) && --mayBeSeen < 0)
            return false;
    return true;
}

/// In a close-up he looks into the lens, so that one knows where his skin is, though a table leg touch it.
void InTheWay::FindSpotsOf(const MustSee& one, const Transform& eye)
{
    spots.clear();
    if (one.whose == PlayerEntities::HisHead()) {
        if (!subjects.IsPlayersOwnView())
            spots = Scenery::SpotsOfFace(*one.whose, eye.Position());
        else
            for (const Vec3 feature : gaze->features) // A crate before his chin hides none.
                spots.push_back(gaze->AsDrawn(feature));
        return;
    }
    constexpr float inner = 0.8f; ///< Few things fill their boxes.
    constexpr float touch = 0.12f;
    const Vec3 size = one.box.extents * inner,
               nearest = one.box.center + (eye.Position() - one.box.center).Normalized() * touch;
    spots.push_back(nearest);
    for (int i = 0; i < 8; ++i) {
        const float angle = static_cast<float>(i) * Pi / 4;
        spots.push_back(nearest + eye.Right() * (std::cos(angle) * std::max(size.x, size.z)) +
            eye.Up() * (std::sin(angle) * size.y));
    }
}

/// An ear of the teddy at his chin needn't go, nor the tip of an umbrella.
bool InTheWay::IsBeforeFace(const GameEntity& held) const
{
    const Vec3 lens = Camera::Main()->transform->Position();
    const auto isHidden = [&](Vec3 feature) { return Scenery::Crosses(held, gaze->AsDrawn(feature), lens); };
    return std::ranges::count_if(gaze->features, isHidden) > 1;
}

/// What a close-up shows, and what is so small that nothing would be left of it.
bool InTheWay::StaysWhole(GameEntity& one) const { return subjects.IsShown(one) || IsSmall(*one.object); }

bool InTheWay::IsInVain(const SceneObject& thing) const
{
    if (!subjects.IsPlayersOwnView() || !(thing.Get<Player>() || IsHeld(thing)) || !gaze)
        return false;
    constexpr float profile = 115;
    const Vec3 head = gaze->AsDrawn(Vec3::Zero), ahead = gaze->AsDrawn(Vec3::Forward) - head;
    return Angle(ahead, Camera::Main()->transform->Position() - head) >= profile;
}

bool InTheWay::IsHeld(const SceneObject& thing)
{
    GameEntity* prop = thing.Get<GameEntity>();
    return prop && prop->PlayerInteractions().HasPicked();
}

bool InTheWay::IsSmall(const SceneObject& thing)
{
    constexpr float small = 0.75f; // Such as a cushion.
    GameEntity* prop = thing.Get<GameEntity>();
    return prop && prop->GetCachedBoundsSafely().extents.Length() < small;
}

}
