#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Environment.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/sight/HisSkin.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/SpotBesideHim.h"
#include "game/common/effects/BonusMaterialFxController.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/AsDrawn.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/locomotion/crawlers/RoundCrawler.h"
#include "game/missions/kinds/MissionTreasure.h"
#include "game/player/Player.h"
#include "game/player/PlayerDummy.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/props/Collectable.h"
#include "game/stories/photos/ArmsAside.h"
#include "game/stories/photos/ClearAir.h"
#include "game/stories/photos/DreamFigure.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include "game/stories/photos/PhotoComposer.h"
#include "game/stories/photos/ThroughHim.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// For the moment in which a photograph is taken: he looks into the lens, as does what else has a face, and
/// whatever stands between it and them steps aside. In the dark there is a flash. He poses as well for a view
/// that the player sees, such as that of his dressing table, while its rig is in play.
class PhotoPose : public Component
{
public:
    std::vector<Ref<Camera>> lenses;
    Ref<GameEntitiesFocusCameraRig> tripod; ///< It knows what the picture is about.
    Ref<Camera> dreamLens;                  ///< For it, that is the figures of the dream.
    Ref<Light> flash;
    float flashIntensity = 9;
    float hatHeight = 0; ///< So much above his crown nothing lies, so that his hat is seen.
    ClampRangeFloat flashByAmbientLight{{0.3f, 0.68f}}; ///< From its full strength to none.

    void OnEnable() override
    {
        Camera::BeforeDrawing.Add(this, &PhotoPose::Pose);
        Camera::AfterDrawing.Add(this, &PhotoPose::Relax);
    }
    void OnDisable() override
    {
        Camera::BeforeDrawing.Remove(this, &PhotoPose::Pose);
        Camera::AfterDrawing.Remove(this, &PhotoPose::Relax);
    }

private:
    static constexpr float headSize = 0.25f;
    static constexpr std::array sides{Vec3::Zero, Vec3::Right, Vec3::Left, Vec3::Up, Vec3::Down};

    void Pose(Camera* camera)
    {
        const GameEntity* head = PlayerEntities::HisHead();
        const bool isOnTripod = tripod && tripod->EnabledAndActive();
        const float share = isOnTripod ? tripod->Weight() : 1;
        man = Player::Instance();
        if (!man || !head || share <= 0 || std::ranges::count(lenses, Ref<Camera>(camera)) == 0)
            return;
        viewer = camera;
        lens = camera->transform->Position();
        subjects = FindSubjects();
        BonusMaterialFxController::DimAll();
        gaze = man->GetBelow<PlayerHeadYawToCamera>();
        if (gaze) {
            gaze->LookInto(lens, share);
            ClearHisFace(*head);
        }
        const float distance = Distance(lens, head->transform->Position());
        if (flash && isOnTripod)
            flash->Intensity(flashIntensity * FlashShareAt(distance) *
                (1 - flashByAmbientLight.InverseLerp(Environment::Current()->ambientEquator.g)));
        if (camera == dreamLens.Get() || isOnTripod) {
            PoseWithSubjects();
            ClearTheEdge(distance);
            ClearCutFaces();
            ClearCoins();
            for (const PlayerDummy* copy : Scenes::FindAll<PlayerDummy>())
                aside.Add(*copy->object); // Nobody wonders which of the two is him.
        }
        for (const MustSee& face : MustSee::Of(MustSee::Face))
            faces.push_back(face.box);
        air.Clear(faces, lens);
    }
    /// With his cap and his hat.
    void ClearHisFace(const GameEntity& head)
    {
        constexpr float cheek = 0.17f, crown = 0.35f;
        const PlayerHeadYawToCamera::Face face = gaze->FaceToward(lens);
        const Vec3 mouth = face.features.back();
        const Quat view = Quat::Look(mouth - lens);
        for (const Vec3 feature : face.features)
            ClearTheWay(feature, head);
        for (const Vec3 side : sides)
            ClearTheWay(mouth + view * side * cheek, head);
        for (const Vec3 part : face.bulk) // The mirror hangs through his cap.
            ClearTheWay(part, head);
        if (gaze->capTip)
            ClearTheWay(gaze->capTip->Position(), head);
        if (hatHeight > 0)
            for (const float height : {hatHeight / 4, hatHeight})
                ClearTheWay(mouth + view * Vec3::Up * (crown + height), head);
        faces.push_back({mouth, Vec3::One * headSize});
    }
    void PoseWithSubjects()
    {
        for (GameEntity* limb : man->Entities().All())
            if (limb)
                ClearTheWay(limb->GetCachedBoundsSafely().center, *limb);
        for (GameEntity* subject : subjects)
            if (subject) {
                const std::optional<Vec3> foot = PlaceOf(*subject);
                Present(*subject, !foot);
                if (foot)
                    LayDown(*subject, *foot); // Once it is turned, as it turns about where it lies.
            }
        for (GameEntity* held : arms.Move(*man, *viewer, subjects, laidDown))
            if (const std::optional<Vec3> foot = SpotFor(*held, somebody))
                LayDown(*held, *foot);
        if (gaze)
            gaze->Crane(lens, HisSkin(*man, lens).FarToCrane());
        ClearHisBody();
        ClearOfHim();
        CloseHands();
        laidDown.clear();
        for (const GameEntity* subject : subjects)
            if (const std::optional<Bounds> face = subject ? DrawnFace(*subject) : std::nullopt)
                faces.push_back(*face);
    }
    /// From near it would burn his face out, and from afar he would stay in the dark.
    static float FlashShareAt(float distance)
    {
        constexpr float usual = 4, most = 2;
        return std::min(distance * distance / (usual * usual), most);
    }
    std::vector<Ref<GameEntity>> FindSubjects() const
    {
        if (viewer != dreamLens)
            return tripod ? tripod->gameEntities : std::vector<Ref<GameEntity>>();
        std::vector<Ref<GameEntity>> figures;
        for (const DreamFigure* figure : DreamFigure::All())
            if (const Ref<GameEntity> thing = figure->GetBelow<GameEntity>())
                figures.push_back(thing);
        return figures;
    }
    /// What he lies on is drawn beside him, as a photograph of breakfast in bed needs the apple. So is what
    /// flies, as it would seem to hang there, and what lies far from him; in a dream it may.
    std::optional<Vec3> PlaceOf(GameEntity& subject) const
    {
        if (!subject.GetBelow<GameEntityHashtagStatesAnimator>())
            return std::nullopt;
        const bool isDream = viewer == dreamLens;
        if ((!isDream && (LiesFarFromHim(subject) || IsFlying(subject) || IsOnEdge(subject))) ||
            HangsByItsFeet(subject))
            return SpotFor(subject, somebody);
        return IsHardlySeen(subject, lens) ? SpotFor(subject) : std::nullopt;
    }
    /// In his hand, with no room to turn it up there: its face would be in the floor.
    bool HangsByItsFeet(GameEntity& thing) const
    {
        constexpr float overhead = 0;
        const Ref<KnownByFront> front = thing.Get<KnownByFront>();
        const std::optional<Vec3> hand = front ? ArmsAside::PalmOn(*man, thing) : std::nullopt;
        return hand && thing.transform->Up().y < overhead &&
            !UprightInHand(*front, thing.GetCachedBoundsSafely(), *hand);
    }
    /// A cushion that happens to stand seems to fall.
    bool IsOnEdge(GameEntity& thing) const
    {
        constexpr float lower = 0.75f;
        return thing.IsPlaceable() && !thing.Get<KnownByFront>() && !ArmsAside::PalmOn(*man, thing) &&
            ExtentsAtRest(thing)->y < DrawnBounds(thing).extents.y * lower;
    }
    bool IsFlying(GameEntity& thing) const
    {
        constexpr float fast = 0.5f, slow = 0.15f;
        const Ref<Rigidbody> body = thing.GetBelow<Rigidbody>();
        const float speed = body && !body->Kinematic() ? body->Velocity().Length() : 0;
        return (speed > fast || (speed > slow && !HasGroundBelow(thing, DrawnBounds(thing)))) &&
            !ArmsAside::PalmOn(*man, thing);
    }
    std::optional<Vec3> SpotFor(
        GameEntity& subject, float largest = smallThing, const HisSkin* skin = nullptr) const
    {
        constexpr float gap = 0.05f;
        std::vector<Bounds> taken;
        for (GameEntity* other : laidDown)
            if (other != &subject)
                taken.push_back(DrawnBounds(*other));
        const auto isFree = [&](Vec3 way) {
            const Vec3 point = lens + way;
            return IsInPicture(point) && !(skin && skin->Hides(point)) &&
                std::ranges::none_of(
                    taken, [&](const Bounds& other) { return other.DistanceSquared(point) < gap * gap; });
        };
        return SpotBesideHim(subject, lens, isFree, largest, ExtentsAtRest(subject));
    }
    std::optional<Vec3> ExtentsAtRest(GameEntity& subject) const
    {
        const auto animator = subject.GetBelow<GameEntityHashtagStatesAnimator>();
        if (!animator)
            return std::nullopt;
        Transform& look = *animator->transform;
        const Quat usual = look.Rotation();
        look.Rotation(AtRest(subject, look, lens - look.Position()));
        const Vec3 extents = DrawnBounds(subject).extents;
        look.Rotation(usual);
        return extents;
    }
    /// So far from its middle both ways, in heights of it.
    bool IsInPicture(Vec3 point, Vec2 reach = {0.6f, 0.45f}) const
    {
        const Vec3 at = viewer->WorldToViewport(point);
        return std::abs(at.x - 0.5f) * viewer->Aspect() < reach.x && std::abs(at.y - 0.5f) < reach.y;
    }
    void LayDown(GameEntity& subject, Vec3 foot)
    {
        Transform& look = *subject.GetBelow<GameEntityHashtagStatesAnimator>()->transform;
        arms.MoveTo(look, look.Position(), AtRest(subject, look, lens - foot));
        const Bounds box = DrawnBounds(subject);
        look.Position(look.Position() + foot - box.center + Vec3::Up * box.extents.y);
        laidDown.emplace_back(&subject);
    }
    /// Flat; whoever has a face stands and looks toward the lens, or lies and looks up at it.
    static Quat AtRest(GameEntity& subject, Transform& look, Vec3 toLens)
    {
        if (subject.Get<KnownByFront>()) {
            const Quat usual = look.Rotation();
            const Vec3 flat = ProjectOnPlane(toLens, Vec3::Up);
            const Quat standing = Quat::Look(flat), lying = Quat::Look(Vec3::Up, -flat);
            const auto heightBy = [&](Quat turn) {
                look.Rotation(turn);
                return DrawnBounds(subject).extents.y;
            };
            const bool isLower = heightBy(lying) < heightBy(standing); // A dog would stand on its tail.
            look.Rotation(usual);
            constexpr float steep = 1.7f; // Less so, one would see the soles of its feet before its face.
            return isLower && toLens.y > flat.Length() * steep ? lying : standing;
        }
        return LyingFlat(subject, look);
    }
    void Present(GameEntity& subject, bool mayBeInHand)
    {
        const Bounds box = subject.GetCachedBoundsSafely();
        const Vec3 seen = viewer->WorldToViewport(box.center);
        if (seen.z <= 0 || seen.x < 0 || seen.x > 1 || seen.y < 0 || seen.y > 1)
            return;
        const Quat view = Quat::Look(box.center - lens);
        const float reach = box.extents.Length() * 0.4f;
        for (const Vec3 side : sides)
            ClearTheWay(box.center + view * side * reach, subject);
        for (const Vec3 spot : Scenery::SpotsOfFace(subject, lens))
            ClearTheWay(spot, subject);
        faces.push_back({box.center, Vec3::One * headSize});
        if (const Ref<KnownByFront> front = subject.Get<KnownByFront>()) {
            faces.push_back(front->Face(front->TurnFor(lens)));
            const std::optional<Vec3> hand = mayBeInHand ? ArmsAside::PalmOn(*man, subject) : std::nullopt;
            const std::optional<Quat> on = hand ? UprightInHand(*front, box, *hand) : std::nullopt;
            const float bottom = DrawnBounds(subject).Min().y;
            front->TurnTo(lens, on ? hand : std::nullopt, on.value_or(Quat()));
            turned.push_back(front);
            const auto animator = subject.GetBelow<GameEntityHashtagStatesAnimator>();
            if (animator && !hand) { // Who lay there would sit in the floor.
                Transform& look = *animator->transform;
                look.Position(look.Position() + Vec3::Up * (bottom - DrawnBounds(subject).Min().y));
            }
        } else if (mayBeInHand) {
            HoldAcross(subject);
        }
    }
    /// An umbrella that he holds toward the lens or away from it is only a dot: the least turn about his hand
    /// shows it from the side.
    void HoldAcross(GameEntity& subject)
    {
        constexpr float fromItsEnd = 0.75f, atItsEnd = 0.8f; // A ball is as round from there.
        const std::optional<Vec3> hand = ArmsAside::PalmOn(*man, subject);
        const auto animator = subject.GetBelow<GameEntityHashtagStatesAnimator>();
        const Bounds box = subject.GetCachedBoundsSafely();
        const Vec3 way = hand ? box.center - *hand : Vec3::Zero, ahead = (box.center - lens).Normalized();
        if (!animator || way.Length() < box.extents.Length() * atItsEnd ||
            std::abs(Dot(way.Normalized(), ahead)) < fromItsEnd)
            return;
        std::optional<Quat> best;
        float least = Unlimited;
        for (int angle = 0; angle < 360; angle += 30) {
            const Vec3 across =
                Quat::AngleAxis(static_cast<float>(angle), ahead) * viewer->transform->Right();
            const float effort = Angle(way, across);
            if (effort < least && IsClearInHand(subject, *hand + across * way.Length(), *hand, way.Length()))
            {
                least = effort;
                best = Quat::FromTo(way, across);
            }
        }
        if (best) {
            Transform& look = *animator->transform;
            arms.MoveTo(look, *hand + *best * (look.Position() - *hand), *best * look.Rotation());
        }
    }
    /// Whole in the picture, beside his hand and his head, and in nothing else.
    bool IsClearInHand(const GameEntity& thing, Vec3 middle, Vec3 hand, float reach) const
    {
        constexpr Vec2 nearlyAll{0.62f, 0.47f};
        constexpr float head = 0.18f;
        const Quat view = Quat::Look(middle - lens);
        const auto isInPicture = [&](Vec3 side) {
            return IsInPicture(middle + view * side * reach, nearlyAll);
        };
        const Vec3 way = (middle - lens).Normalized();
        const auto isInWay = [&](const Collider* other) {
            return OutOfPicture::IsLeftBeside(&thing, *other);
        };
        return ProjectOnPlane(middle - hand, way).Length() > reach * 0.4f &&
            std::ranges::none_of(Physics::OverlapSphere(middle, reach * 0.5f), isInWay) &&
            std::ranges::all_of(sides, isInPicture) &&
            (!gaze || std::ranges::none_of(gaze->FaceToward(lens).bulk, [&](Vec3 part) {
                return ProjectOnPlane(part - lens, way).Length() < head + reach * 0.7f;
            }));
    }
    /// As far as it is whole in the picture then, beside his hand and his head; none if it never is, or only
    /// on its head.
    std::optional<Quat> UprightInHand(const KnownByFront& front, const Bounds& box, Vec3 hand) const
    {
        const Quat turn = front.TurnFor(lens);
        const float reach = box.extents.Length() * 0.7f;
        constexpr float lying = 100;
        std::optional<Quat> best;
        float least = lying;
        for (int angle = 0; angle < 360; angle += 30) {
            const Quat on = Quat::AngleAxis(static_cast<float>(angle), (hand - lens).Normalized());
            const float tilt = Angle(on * turn * front.transform->Up(), viewer->transform->Up());
            if (tilt < least &&
                IsClearInHand(*front.Get<GameEntity>(), hand + on * turn * (box.center - hand), hand, reach))
            {
                least = tilt;
                best = on;
            }
        }
        return best;
    }
    void ClearTheWay(Vec3 point, const GameEntity& subject)
    {
        before.clear();
        Scenery::FindAllBefore(point, subject, lens, before);
        for (SceneObject* whole : before)
            if (GameEntity* thing = whole->Get<GameEntity>(); !thing || MayStepAside(*thing))
                aside.Add(*whole);
            else
                aside.AddPileOf(*thing, subjects);
    }
    bool MayStepAside(GameEntity& thing) const
    {
        return (OutOfPicture::MayHold(thing) || IsCrumb(thing)) &&
            std::ranges::count(subjects, Ref<GameEntity>(&thing)) == 0;
    }
    /// Of a dream, where hundreds may lie about him.
    bool IsCrumb(GameEntity& thing) const
    {
        constexpr float small = 0.6f;
        return viewer && viewer == dreamLens && !thing.GetAbove<Player>() &&
            thing.GetCachedBoundsSafely().extents.Length() < small;
    }
    /// What goes through him would seem to stick in him. What the picture is about is drawn beside him, also
    /// when it has turned before his face.
    void ClearHisBody()
    {
        constexpr float reach = 2;
        const ThroughHim through(*man, lens);
        for (SceneObject* fitting : through.Fittings())
            aside.Add(*fitting);
        std::vector<GameEntity*> near;
        const auto add = [&near](GameEntity* thing) {
            if (thing && !thing->GetAbove<Player>() && !std::ranges::count(near, thing))
                near.push_back(thing);
        };
        for (const Ref<GameEntity>& subject : subjects)
            add(subject);
        for (const Collider* other :
            Physics::OverlapSphere(PlayerEntities::HisHead()->GetCachedBoundsSafely().center, reach))
            add(GameEntity::GetFrom(other));
        for (GameEntity* thing : near) {
            if (OutOfPicture::Holds(*thing) || OutOfPicture::PileOf(*thing).size() != 1)
                continue;
            const bool isInWay = through.Is(*thing) || through.SpotsOfFaceHidden(*thing) > 0;
            if ((isInWay || IsFlying(*thing)) && MayStepAside(*thing))
                aside.Add(*thing->object);
            else if (isInWay)
                BringOut(*thing, through);
        }
        BendOutOf(std::move(near));
    }
    /// What had to stay, such as the stool on which the teddy sits.
    void BendOutOf(std::vector<GameEntity*> things)
    {
        const ThroughHim through(*man, lens);
        std::erase_if(things,
            [&](const GameEntity* thing) { return OutOfPicture::Holds(*thing) || !through.Is(*thing); });
        if (!things.empty())
            arms.Untangle(*man, lens, things);
    }
    /// As he is drawn by now: what hangs in mid-air, as neither a hand is seen at it nor the ground below it,
    /// and whose face he is before.
    void ClearOfHim()
    {
        const HisSkin skin(*man, lens);
        const auto isInPicture = [&](Vec3 way) { return IsInPicture(lens + way); };
        const auto isSeen = [&](GameEntity& thing) {
            return thing.Get<KnownByFront>() || !skin.HidesMuchOf(thing);
        };
        const auto isClear = [&](GameEntity& thing, bool isHeld) {
            return !skin.HidesFaceOf(thing) && !IsFaceBehindThings(thing) &&
                (isHeld ? skin.ShowsHandAt(thing, ArmsAside::HandOn(*man, thing), isInPicture) ||
                            (HasGroundBelow(thing, DrawnBounds(thing)) && isSeen(thing))
                        : !thing.IsPlaceable() || (!skin.Hides(FootOf(thing)) && isSeen(thing)));
        };
        ClearBystandersBehind(skin);
        bool isSpoilt = false;
        std::vector<Ref<GameEntity>> things = subjects;
        if (const PlayerObjectsPicker* hands = man->ObjectsPicker())
            std::ranges::copy(hands->PickedGameEntities(), std::back_inserter(things));
        for (GameEntity* thing : things) {
            if (!thing || OutOfPicture::Holds(*thing))
                continue;
            for (const Vec3 spot : SpotsOfDrawnFace(*thing, lens))
                ClearTheWay(spot, *thing);
            const bool isHeld = !std::ranges::count(laidDown, Ref(thing)) && ArmsAside::HandOn(*man, *thing);
            if (isClear(*thing, isHeld))
                continue;
            if (!std::ranges::count(subjects, Ref(thing)))
                aside.Add(*thing->object);
            else if (const std::optional<Vec3> foot = SpotFor(*thing, somebody, &skin))
                LayDown(*thing, *foot);
            else if (!isHeld || !TurnInHand(*thing, [&] { return isClear(*thing, true); }))
                isSpoilt = true;
        }
        if (const Ref<PhotoComposer> composer = tripod ? tripod->Get<PhotoComposer>() : nullptr) {
            composer->IsSpoilt(isSpoilt);
            composer->IsHovering(skin.Hovers());
        }
    }
    /// What has been turned with a hand, or in it, would seem to float beside that, or to stick to its back.
    void CloseHands()
    {
        const PlayerObjectsPicker* hands = man->ObjectsPicker();
        if (!hands || hands->PickedGameEntities().empty())
            return;
        const auto isShown = [&](const GameEntity& held, const Transform* hand, const HisSkin& skin) {
            return !skin.HidesFaceOf(held) &&
                skin.ShowsHandAt(held, hand, [&](Vec3 way) { return IsInPicture(lens + way); });
        };
        const ThroughHim through(*man, lens);
        const HisSkin before(*man, lens);
        for (GameEntity* held : hands->PickedGameEntities()) {
            const auto animator = held ? held->GetBelow<GameEntityHashtagStatesAnimator>() : nullptr;
            Transform* hand = held ? ArmsAside::HandOn(*man, *held) : nullptr;
            if (!animator || !hand || OutOfPicture::Holds(*held) || std::ranges::count(laidDown, Ref(held)))
                continue;
            Transform& look = *animator->transform;
            const Vec3 place = look.Position();
            const Quat usual = hand->Rotation();
            const bool hidItsFace = before.HidesFaceOf(*held), wasShown = isShown(*held, hand, before);
            const ThroughHim::Motion motion{arms.TurnPalmTo(*man, *held)};
            if (!through.Is(*held, motion) && through.SpotsOfFaceHidden(*held, motion) == 0)
                arms.MoveTo(look, motion.After(place), look.Rotation());
            const HisSkin after(*man, lens);
            if ((wasShown && !isShown(*held, hand, after)) || (!hidItsFace && after.HidesFaceOf(*held))) {
                arms.MoveTo(look, place, look.Rotation());
                arms.MoveTo(*hand, hand->Position(), usual);
            }
        }
    }
    void ClearBystandersBehind(const HisSkin& skin)
    {
        for (const MustSee& face : MustSee::Of(MustSee::Face))
            if (face.whose && skin.HidesAnyOfHeadOf(*face.whose))
                aside.AddPileOf(*face.whose, subjects);
        for (const RoundCrawler* toy : Scenes::FindAll<RoundCrawler>())
            if (!toy->GetAbove<Player>() && LooksOutFromBehindHim(*toy, skin))
                aside.Add(*toy->object);
    }
    /// Such as a clockwork mouse, of which only the ears are seen.
    static bool LooksOutFromBehindHim(const RoundCrawler& toy, const HisSkin& skin)
    {
        bool isBehind = false;
        toy.object->EachBelow<MeshRenderer>([&](const MeshRenderer& part) {
            const std::array corners = BoundsUtility::GetCornerPoints(part.Bounds());
            isBehind = isBehind || std::ranges::any_of(corners, [&](Vec3 spot) { return skin.Hides(spot); });
        });
        return isBehind;
    }
    /// What can't step aside, such as the lamp to which he clings.
    bool IsFaceBehindThings(const GameEntity& thing)
    {
        return std::ranges::any_of(SpotsOfDrawnFace(thing, lens), [&](Vec3 spot) {
            before.clear();
            Scenery::FindAllBefore(spot, thing, lens, before);
            return std::ranges::any_of(before, [&](SceneObject* other) {
                return !OutOfPicture::Holds(*other->transform) &&
                    !std::ranges::count(laidDown, other->Get<GameEntity>());
            });
        });
    }
    static Vec3 FootOf(GameEntity& thing)
    {
        constexpr float above = 0.03f;
        const Bounds drawn = DrawnBounds(thing);
        return drawn.center + Vec3::Down * (drawn.extents.y - above);
    }
    /// About his hand and toward the lens, until it is clear; says whether it is.
    bool TurnInHand(GameEntity& thing, const std::function<bool()>& isClear)
    {
        const auto animator = thing.GetBelow<GameEntityHashtagStatesAnimator>();
        if (!animator)
            return false;
        Transform& look = *animator->transform;
        const Vec3 place = look.Position(), hand = *ArmsAside::PalmOn(*man, thing),
                   ahead = (hand - lens).Normalized();
        const Quat usual = look.Rotation();
        const ThroughHim through(*man, lens);
        arms.MoveTo(look, place, usual);
        for (const float nearer : {0.0f, 0.15f, 0.3f, 0.45f})
            for (const float angle : {0, 45, -45, 90, -90, 135, -135, 180}) {
                const Quat turn = Quat::AngleAxis(angle, ahead);
                look.PositionAndRotation(hand + turn * (place - hand) - ahead * nearer, turn * usual);
                if (IsInPicture(DrawnBounds(thing).center) && isClear() &&
                    through.SpotsOfFaceHidden(thing) == 0 && !through.Is(thing))
                    return true;
            }
        look.PositionAndRotation(place, usual);
        return false;
    }
    void BringOut(GameEntity& thing, const ThroughHim& through)
    {
        const auto animator = thing.GetBelow<GameEntityHashtagStatesAnimator>();
        if (!animator)
            return;
        const std::optional<Vec3> hand = ArmsAside::PalmOn(*man, thing);
        const std::optional<ThroughHim::Motion> motion =
            through.WayOut(thing, hand, [&](Vec3 way) { return IsInPicture(lens + way); });
        constexpr float unnoticed = 0.13f; // So far it may be from the hand that holds it.
        const bool isOff =
            !motion || (hand ? motion->way.Length() > unnoticed : through.SpotsOfFaceHidden(thing) > 0);
        Transform& look = *animator->transform;
        if (const std::optional<Vec3> foot = isOff ? SpotFor(thing, somebody) : std::nullopt)
            LayDown(thing, *foot);
        else if (motion)
            arms.MoveTo(look, motion->After(look.Position()), motion->turn * look.Rotation());
    }
    /// Right before the lens, a thing of which the edge leaves a part tells nothing.
    void ClearTheEdge(float distance)
    {
        constexpr int spots = 12;
        constexpr float foreground = 0.8f, largest = 0.8f;
        const auto clear = [&](float x, float y) {
            const Ray ray =
                viewer->ViewportRay({0.5f + x * photoAspect / viewer->Aspect() / 2, 0.5f + y / 2});
            GameEntity* thing =
                GameEntity::GetFrom(Scenery::FirstAlong(ray, distance * foreground, largest).renderer);
            if (!thing)
                return;
            for (GameEntity* other : OutOfPicture::ThingsOn(*thing))
                if (MayStepAside(*other))
                    aside.Add(*other->object);
            if (MayStepAside(*thing))
                aside.Add(*thing->object);
        };
        for (int i = 0; i <= spots; ++i) {
            const float along = static_cast<float>(i) / spots * 2 - 1;
            for (const float side : {-1.0f, 1.0f}) {
                clear(along, side);
                clear(side, along);
            }
        }
    }
    /// One that he has dreamt up tells nothing, unless the card has him look for some.
    void ClearCoins()
    {
        const StoryMission* card = GameMissionController::MissionInScene();
        if (card && std::ranges::any_of(card->Missions(), [](const Mission* line) {
                return line && line->As<MissionTreasure>();
            }))
            return;
        for (const Collectable* coin : Scenes::FindAll<Collectable>())
            if (coin->scoreType == PlayerScore::ScoreType::DreamCoin)
                aside.Add(*coin->object);
    }
    /// Nobody is there by half a face.
    void ClearCutFaces()
    {
        constexpr float withHead = 1.4f, leastCovered = 0.2f;
        for (const MustSee& face : MustSee::Of(MustSee::Face)) {
            const Vec3 middle = viewer->WorldToViewport(face.box.center);
            const Vec3 side = viewer->transform->Right() * (face.box.extents.x * withHead);
            const float reach =
                std::abs(viewer->WorldToViewport(face.box.center + side).x - middle.x) * viewer->Aspect();
            const float beyond = std::max(std::abs(middle.x - 0.5f) * viewer->Aspect() - photoAspect / 2,
                std::abs(middle.y - 0.5f) - 0.5f);
            if (!face.whose || middle.z <= 0 || beyond > reach || !MayStepAside(*face.whose))
                continue;
            if (beyond > -reach || Scenery::ShareOfFaceCovered(*face.whose, lens) > leastCovered)
                aside.Add(*face.whose->object);
        }
    }
    void Relax(Camera* camera)
    {
        if (viewer != camera) // A mirror in the picture has been drawn first.
            return;
        viewer = nullptr;
        if (gaze)
            gaze->LookAway();
        gaze = nullptr;
        if (flash)
            flash->Intensity(0);
        aside.PutBack();
        arms.PutBack();
        air.PutBack();
        faces.clear();
        for (KnownByFront* front : std::exchange(turned, {}))
            if (front)
                front->TurnBack();
    }

    // Of the picture that is taken.
    Ref<Camera> viewer;
    Vec3 lens;
    Ref<const Player> man;
    std::vector<Ref<GameEntity>> subjects; ///< What the picture is about.
    Ref<PlayerHeadYawToCamera> gaze;
    std::vector<Ref<GameEntity>> laidDown; ///< Though he may hold it.
    OutOfPicture aside;
    ArmsAside arms;
    ClearAir air;
    std::vector<Ref<KnownByFront>> turned;
    std::vector<Bounds> faces;        ///< And what else the picture is about, over which nothing flies.
    std::vector<SceneObject*> before; ///< Kept for the next point.

    DESCRIBE(PhotoPose, Component,
        (lenses, tripod, dreamLens, flash, flashIntensity, hatHeight, flashByAmbientLight))
};

}
