#include "engine/rendering/Camera.h"
#include "engine/rendering/Peepholes.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Screen.h"
#include "game/camera/CameraRigsBlender.h"
#include "game/camera/rigs/ClearView.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/locomotion/crawlers/RoundCrawler.h"
#include "game/player/Player.h"
#include "game/player/PlayerDummy.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/props/Collectable.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Whatever stands before his face or trunk makes way for him, or for the face of a thing that his card is
/// about or that a close-up shows, or for a small thing that he holds or looks for. While a role is cast, the
/// same goes for what hides the prop that is pointed at: one would take it for the one that is meant. From
/// the view of a result it goes altogether, if it can, and stays away: a moth would come and go. There, so
/// does what hides his trunk or a thing that is shown.
class PeepholesToFaces : public Component
{
public:
    float openTime = 0.05f;         ///< Until nothing is left before a face.
    float searchInterval = 0.05f;   ///< For what is in the way.
    float calmTime = 0.6f;          ///< Before it comes back, as he may crawl on behind a fence of legs.
    Color outline{1, 0.96f, 0.86f}; ///< Tells in play that he is behind something.
    float outlineTime = 0.25f;      ///< Until it is drawn.
    float outlineWidth = 0.005f;    ///< In heights of the picture.

    void OnEnable() override
    {
        Camera::BeforeDrawing.Add(this, &PeepholesToFaces::Open);
        Camera::AfterDrawing.Add(this, &PeepholesToFaces::Close);
    }
    void OnDisable() override
    {
        Camera::BeforeDrawing.Remove(this, &PeepholesToFaces::Open);
        Camera::AfterDrawing.Remove(this, &PeepholesToFaces::Close);
        covers.clear();
        gone.PutBack();
    }
    void OnFrame() override
    {
        if (Time::Now() >= nextSearch) {
            nextSearch = Time::Now() + searchInterval;
            Search();
        }
        const float step = Time::Delta() / std::max(openTime, 0.01f);
        for (Cover& cover : covers)
            cover.openness = MoveToward(cover.openness, cover.isInWay ? 1 : 0, step);
        outlined = MoveToward(outlined, isHidden ? 1 : 0, Time::Delta() / std::max(outlineTime, 0.01f));
        std::erase_if(covers,
            [](const Cover& cover) { return !cover.thing || (!cover.isInWay && cover.openness == 0); });
    }

private:
    static constexpr int most = 5; ///< Of the spots of a thing.

    struct Cover
    {
        Ref<SceneObject> thing;
        Ref<GameEntity> whose;      ///< The face, or all of what is shown, that it is before.
        bool isInWay = true;        ///< Or was lately.
        bool goesWithOther = false; ///< On which it lies, such as a plate on a table.
        float openness = 0;         ///< Of the peepholes in it.
        float lastFound = Time::Now();
        std::vector<Ref<SceneObject>> pile; ///< With which it may go altogether.
    };

    struct Found
    {
        SceneObject* thing;
        GameEntity* whose;
        bool goesWithOther;
    };

    static bool IsResult()
    {
        return GameDirector::InstanceCurrentStateType() == GameDirectorStateType::MissionComplete;
    }

    void Search()
    {
        found.clear();
        FindFaces();
        FindThings();
        for (const MustSee& one : faces)
            FindBefore(one, one.whose == PlayerEntities::HisHead() ? 1 : 2);
        if (shown.empty()) {
            FindBeforeRestOfHim();
            FindOnCovers();
            for (const Ref<GameEntity>& thing : things)
                if (IsSoughtItself(*thing))
                    FindBefore({thing, thing->GetCachedBoundsSafely()}, most);
            FindHimself();
        } else {
            if (IsResult())
                FindBeforeThings();
            std::erase_if(found, [this](const Found& one) {
                GameEntity* thing = one.thing->Get<GameEntity>();
                return thing && StaysWhole(*thing);
            });
        }
        const bool isSameView = shown == shownBefore;
        shownBefore = shown;
        if (!isSameView)
            bystanders.clear();
        if (!shown.empty() && IsResult())
            FindHalfFaces();
        FindBeforeLimbs();
        for (Cover& cover : covers) {
            if (!cover.thing)
                continue;
            UpdatePile(cover);
            // Of a stool that he has passed, little would be left beside him, and from behind his cap has no
            // holes.
            const float calm = IsSmall(*cover.thing) || IsInVain(*cover.thing) ? searchInterval : calmTime;
            const auto again = std::ranges::find(found, cover.thing.Get(), &Found::thing);
            if (again != found.end()) {
                cover.whose = again->whose;
                cover.goesWithOther = again->goesWithOther;
                found.erase(again);
                cover.isInWay = true;
                cover.lastFound = Time::Now();
            } else if (cover.isInWay && std::ranges::count(beforeLimbs, cover.thing.Get()) &&
                WhatFor(cover) == Peepholes::Cut::ForAll)
            {
                cover.lastFound = Time::Now();
            } else if (!isSameView || (cover.pile.empty() && Time::Now() > cover.lastFound + calm)) {
                cover.isInWay = false;
            }
        }
        for (const Found& one : found) {
            covers.push_back(
                {.thing = one.thing, .whose = one.whose, .goesWithOther = one.goesWithOther, .pile = {}});
            UpdatePile(covers.back());
        }
    }
    /// A toy in the background of a result is there with its whole face, or not at all.
    void FindHalfFaces()
    {
        const auto isBystander = [this](GameEntity* toy) {
            return toy && !std::ranges::count(shown, toy) && !IsAmong(MustSee::Wanted, *toy) &&
                !IsHeld(*toy) && OutOfPicture::MayHold(*toy) &&
                !std::ranges::count(bystanders, toy->object, &Ref<SceneObject>::Get);
        };
        for (const MustSee& face : MustSee::Of(MustSee::Face))
            if (isBystander(face.whose) && IsHalfHidden(face))
                bystanders.push_back(face.whose->object);
    }
    /// By a panel, by him or by something else.
    static bool IsHalfHidden(const MustSee& face)
    {
        constexpr float half = 0.4f;
        const std::optional<Rect> place = ScreenRects::Of(face.box);
        if (!place || !Screen::SafeArea().Overlaps(*place))
            return false;
        const Vec3 lens = Camera::Main()->transform->Position(), way = face.box.center - lens;
        return !ScreenSpace::IsFree(*place) || Scenery::IsBehindHim({lens, way.Normalized()}, way.Length()) ||
            Scenery::ShareOfFaceCovered(*face.whose, lens) > half;
    }
    /// A pole that he passes would jump from behind him before him. He has an outline once all of him is
    /// behind something: half of one, such as on the edge of a table, would look torn.
    void FindBeforeLimbs()
    {
        beforeLimbs.clear();
        isHidden = false;
        const Camera* camera = Camera::Main();
        if (covers.empty() || !shown.empty() || !IsHeMeant() || !camera)
            return;
        isHidden = true;
        for (const MustSee& limb : MustSee::Of(MustSee::Limb))
            isHidden &= Scenery::FindAllBefore(
                limb.box.center, *limb.whose, camera->transform->Position(), beforeLimbs);
    }
    /// What it bears is asked for only as long as it is drawn itself.
    void UpdatePile(Cover& cover) const
    {
        std::vector<SceneObject*> pile = PileToGo(*cover.thing);
        if (pile.empty())
            cover.pile.clear();
        for (SceneObject* one : pile)
            if (!std::ranges::count(cover.pile, one, &Ref<SceneObject>::Get))
                cover.pile.push_back(one);
    }
    /// Nothing where the words name any of it.
    std::vector<SceneObject*> PileToGo(SceneObject& thing) const
    {
        if (!IsResult() || thing.Get<Player>())
            return {};
        GameEntity* prop = thing.Get<GameEntity>();
        if (!prop)
            return {&thing};
        std::vector<SceneObject*> pile;
        for (GameEntity* one : OutOfPicture::PileOf(*prop)) {
            if (std::ranges::count(shown, one) || IsAmong(MustSee::Wanted, *one))
                return {};
            pile.push_back(one->object);
        }
        return pile;
    }
    bool MayGo(SceneObject& thing) const { return !PileToGo(thing).empty(); }

    /// Such as the pole of a lamp before an apple, or at its edge.
    void FindBeforeThings()
    {
        for (GameEntity* thing : shown)
            if (!thing->GetAbove<Player>()) {
                const Bounds box = thing->GetCachedBoundsSafely();
                FindBefore({thing, {box.center, box.extents * 1.4f}}, 1);
            } else if (!MustSee::Of(MustSee::Limb).empty()) {
                FindBefore(MustSee::Of(MustSee::Limb).back(), 1); // His trunk.
            }
    }

    /// Most of his trunk; and what is about to cover his face, as it has made way by then.
    void FindBeforeRestOfHim()
    {
        const Camera* camera = Camera::Main();
        if (!IsHeMeant() || !camera || MustSee::Of(MustSee::Limb).empty())
            return;
        const Transform& eye = *camera->transform;
        const MustSee &face = faces.front(), &trunk = MustSee::Of(MustSee::Limb).back();
        if (!AreHidden(trunk, most))
            before.clear();
        constexpr float around = 0.25f;
        for (const Vec2 aside : {Vec2{-1, 0}, {-0.7f, 0.7f}, {0, 1}, {0.7f, 0.7f}, {1, 0}})
            Scenery::FindAllBefore(face.box.center + (eye.Right() * aside.x + eye.Up() * aside.y) * around,
                *face.whose, eye.Position(), before);
        for (SceneObject* thing : before)
            if (GameEntity* prop = thing->Get<GameEntity>();
                !IsSmall(*thing) && !(prop && (IsHeld(*prop) || IsOfCard(*prop))))
                AddFound(*thing, face.whose);
    }
    /// They would lie on him.
    void FindOnCovers()
    {
        const auto add = [this](SceneObject& cover, GameEntity* whose) {
            if (GameEntity* thing = cover.Get<GameEntity>())
                for (GameEntity* other : OutOfPicture::ThingsOn(*thing))
                    if (!other->GetAbove<Player>())
                        AddFound(*other->object, whose, true);
        };
        for (size_t i = 0; i < found.size(); ++i)
            add(*found[i].thing, found[i].whose);
        for (const Cover& cover : covers)
            if (cover.thing && cover.isInWay)
                add(*cover.thing, cover.whose);
    }
    /// What he holds, and in play also what the card is about.
    void FindThings()
    {
        things.clear();
        const auto add = [this](GameEntity* thing) {
            if (thing && !thing->GetAbove<Player>() &&
                !std::ranges::count(things, thing, &Ref<GameEntity>::Get))
                things.push_back(thing);
        };
        const Player* man = Player::Instance();
        if (man && man->ObjectsPicker())
            std::ranges::for_each(man->ObjectsPicker()->PickedGameEntities(), add);
        const StoryMission* card = GameMissionController::MissionInScene();
        if (!shown.empty() || !IsHeMeant() || !card)
            return;
        for (const auto& objective : card->KeyObjectives())
            if (objective)
                add(objective->AchieverEntity());
        for (const MustSee& one : MustSee::Of(MustSee::Wanted))
            add(one.whose);
    }
    /// A foot or his pompom may hang before his face. A hand that reaches for something stays in sight.
    void FindHimself()
    {
        const Player* man = Player::Instance();
        const Camera* camera = Camera::Main();
        if (!man || !man->Body() || !man->ObjectsPicker() || !camera || !IsHeMeant())
            return;
        const Vec3 face = faces.front().box.center, way = (camera->transform->Position() - face).Normalized();
        const auto isBefore = [&](Vec3 part) {
            constexpr float reach = 0.2f, near = 0.1f;
            const float ahead = Dot(part - face, way);
            return ahead > near && Distance(part, face + way * ahead) < reach;
        };
        const auto isLimbBefore = [&](const Rigidbody* limb) {
            return limb != man->Body()->headRigidbody && isBefore(limb->WorldCentreOfMass());
        };
        const PlayerObjectsPicker& hands = *man->ObjectsPicker();
        const bool isReaching = hands.HasAction() && hands.PickedGameEntities().empty();
        constexpr Vec3 pompom{0, 0.25f, 0};
        if ((gaze->capTip && isBefore(gaze->capTip->PointToWorld(pompom))) ||
            (!isReaching && std::ranges::any_of(man->Body()->ChildRigidbodies(), isLimbBefore)))
            AddFound(*man->object, faces.front().whose);
    }
    /// What he holds, and in play what is small, makes way for him alone, and only as far as his profile:
    /// from behind his cap hangs before his face. What lies on another thing that makes way goes with that.
    void AddFound(SceneObject& thing, GameEntity* whose, bool goesWithOther = false)
    {
        GameEntity* prop = thing.Get<GameEntity>();
        const bool isForHim = whose == PlayerEntities::HisHead();
        const bool isInVain = isForHim ? !goesWithOther && IsInVain(thing)
                                       : prop && (IsHeld(*prop) || (IsSmall(thing) && shown.empty()));
        const bool isBeside = isForHim && shown.empty() && prop && IsHeld(*prop) && !IsBeforeFace(*prop);
        const bool keepsOffFaces = !prop && thing.GetBelow<Collectable>(); // By itself, as coins do.
        if (isInVain || isBeside || keepsOffFaces)
            return;
        if (const auto known = std::ranges::find(found, &thing, &Found::thing); known != found.end())
            known->goesWithOther = known->goesWithOther || goesWithOther;
        else
            found.push_back({&thing, whose, goesWithOther});
    }
    /// An ear of the teddy at his chin needn't go, nor the tip of an umbrella.
    bool IsBeforeFace(const GameEntity& held) const
    {
        const Vec3 lens = Camera::Main()->transform->Position();
        const auto isHidden = [&](Vec3 feature) {
            return Scenery::Crosses(held, gaze->AsDrawn(feature), lens);
        };
        return std::ranges::count_if(gaze->features, isHidden) > 1;
    }
    /// It makes way for his face alone, and he looks away.
    bool IsInVain(const SceneObject& thing) const
    {
        return shown.empty() && WhatFor(thing) != Peepholes::Cut::ForAll && gaze && !IsTurnedHere();
    }
    bool IsTurnedHere() const
    {
        constexpr float profile = 80;
        const Vec3 head = gaze->AsDrawn(Vec3::Zero), ahead = gaze->AsDrawn(Vec3::Forward) - head;
        return Angle(ahead, Camera::Main()->transform->Position() - head) < profile;
    }
    static bool IsHeld(GameEntity& one)
    {
        const Player* man = Player::Instance();
        return man && man->ObjectsPicker() && man->ObjectsPicker()->HasPicked(&one);
    }
    static bool IsOfCard(GameEntity& one)
    {
        const StoryMission* card = GameMissionController::MissionInScene();
        const auto isOne = [&](const auto& named) { return named && named->AchieverEntity() == &one; };
        return card && std::ranges::any_of(card->KeyObjectives(), isOne);
    }
    /// Of props; a toy of the room never is.
    static bool IsSmall(const SceneObject& thing)
    {
        constexpr float small = 0.75f; // Such as a cushion.
        GameEntity* prop = thing.Get<GameEntity>();
        return prop && prop->GetCachedBoundsSafely().extents.Length() < small;
    }
    /// One looks for it as for him.
    static bool IsSoughtItself(GameEntity& one)
    {
        return IsHeld(one) || (IsSmall(*one.object) && IsAmong(MustSee::Wanted, one));
    }

    /// What a close-up shows, and what is so small that nothing would be left of it.
    bool StaysWhole(GameEntity& one) const
    {
        return std::ranges::count(shown, &one) > 0 || (IsSmall(*one.object) && !MayGo(*one.object));
    }
    bool IsHeMeant() const { return !faces.empty() && faces.front().whose == PlayerEntities::HisHead(); }
    static bool IsAmong(MustSee::Kind kind, const GameEntity& one)
    {
        return std::ranges::count(MustSee::Of(kind), &one, &MustSee::whose) > 0;
    }

    void FindFaces()
    {
        if (const Player* man = Player::Instance(); man && !gaze)
            gaze = man->GetBelow<PlayerHeadYawToCamera>();
        FindShown();
        faces.clear();
        const GameDirectorStateType phase = GameDirector::InstanceCurrentStateType();
        if (phase == GameDirectorStateType::PrepareMission) {
            if (GameEntity* thing = FindPointedAt())
                faces.push_back({thing, thing->GetCachedBoundsSafely()});
            return;
        }
        if (phase == GameDirectorStateType::Ending)
            return; // Its picture is set so that nothing is in the way, and the marrow beside him has eyes.
        if (phase == GameDirectorStateType::Deco && shown.empty())
            return; // Whoever furnishes looks at the furniture.
        const auto isMeant = [this](const MustSee& face) {
            if (face.whose == PlayerEntities::HisHead())
                return !(view && view->IsWithoutHim());
            return !shown.empty()
                ? std::ranges::count(shown, face.whose) > 0
                : std::ranges::count(MustSee::Of(MustSee::Wanted), face.whose, &MustSee::whose) > 0;
        };
        for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Face})
            std::ranges::copy_if(MustSee::Of(kind), std::back_inserter(faces), isMeant);
    }
    /// By a close-up; nothing in the player's own view.
    void FindShown()
    {
        shown.clear();
        view = nullptr;
        const Ref<CameraRigsBlender> blender =
            Camera::Main() ? Camera::Main()->Get<CameraRigsBlender>() : nullptr;
        if (!blender)
            return;
        for (const CameraRig* rig : blender->cameraRigs)
            if (const auto* closeUp = rig ? rig->As<GameEntitiesFocusCameraRig>() : nullptr;
                closeUp && closeUp->Weight() > 0.5f)
            {
                shown.clear(); // The last has the say.
                view = closeUp->Get<ClearView>();
                std::ranges::copy_if(closeUp->GameEntities(), std::back_inserter(shown),
                    [](const GameEntity* thing) { return thing; });
            }
    }
    static GameEntity* FindPointedAt()
    {
        PropPlacer* placer = PropPlacer::Instance();
        const GameEntity* sticker = !placer ? nullptr
            : placer->IsConfirming()        ? placer->LastPlacedEntity()
                                            : placer->ActivePropPlacerObject()->PlacingEntity();
        const DecoToolForGameEntity* tool = sticker ? sticker->Get<DecoToolForGameEntity>() : nullptr;
        if (!tool)
            return nullptr;
        return tool->ToolTargetEntity() ? tool->ToolTargetEntity() : tool->DetectedEntity();
    }

    /// If so many of the points all over it are hidden, such as by a post before one eye. What it rests on
    /// isn't in the way.
    void FindBefore(const MustSee& one, int many)
    {
        if (AreHidden(one, many))
            for (SceneObject* thing : before)
                AddFound(*thing, one.whose);
    }
    /// At least so many of its spots.
    bool AreHidden(const MustSee& one, int many)
    {
        before.clear();
        const Camera* camera = Camera::Main();
        if (!camera)
            return false;
        FindSpotsOf(one, *camera->transform);
        int mayBeSeen = static_cast<int>(spots.size()) - many;
        for (const Vec3 spot : spots)
            if (!Scenery::FindAllBefore(spot, *one.whose, camera->transform->Position(), before) &&
                --mayBeSeen < 0)
                return false;
        return true;
    }

    /// In a close-up he looks into the lens, so that one knows where his skin is, though a table leg touch
    /// it.
    void FindSpotsOf(const MustSee& one, const Transform& eye)
    {
        spots.clear();
        if (one.whose == PlayerEntities::HisHead()) {
            if (!shown.empty())
                spots = Scenery::SpotsOfFace(*one.whose, eye.Position());
            else
                for (const Vec3 feature :
                    PlayerHeadYawToCamera::features) // A crate before his chin hides none.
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

    // Only in the player's own view: photographs have their own way.
    void Open(Camera* camera)
    {
        if (camera != Camera::Main())
            return;
        gone.PutBack();
        if (!shown.empty() && IsResult()) {
            for (const PlayerDummy* copy : Scenes::FindAll<PlayerDummy>())
                gone.Add(*copy->object); // Nobody wonders which of the two is him.
            for (const RoundCrawler* toy : Scenes::FindAll<RoundCrawler>())
                if (!toy->GetAbove<Player>())
                    gone.Add(*toy->object); // It would look out from under a panel.
        }
        for (const Ref<SceneObject>& toy : bystanders)
            if (toy)
                gone.Add(*toy);
        if (IsHeMeant())
            ShowHim();
        if (shown.empty())
            Peepholes::DrawOutline(outline, outlineWidth * outlined);
        for (const Cover& cover : covers)
            if (cover.whose && !cover.whose->GetAbove<Player>())
                Show(*cover.whose->object);
        for (const Cover& cover : covers)
            if (cover.thing && !cover.pile.empty() && cover.openness == 1) {
                for (SceneObject* one : cover.pile)
                    if (one)
                        gone.Add(*one);
            } else if (cover.thing && cover.openness > 0) {
                Peepholes::CutInto(*cover.thing, {cover.openness, WhatFor(cover)});
            }
    }
    /// What he holds and other small things make way for his face alone: he may lie behind a toy block.
    static Peepholes::Cut::What WhatFor(const SceneObject& cover)
    {
        GameEntity* thing = cover.Get<GameEntity>();
        return cover.Get<Player>()                        ? Peepholes::Cut::ForOwnCore
            : thing && (IsHeld(*thing) || IsSmall(cover)) ? Peepholes::Cut::ForCore
                                                          : Peepholes::Cut::ForAll;
    }
    static Peepholes::Cut::What WhatFor(const Cover& cover)
    {
        return cover.goesWithOther ? Peepholes::Cut::ForAll : WhatFor(*cover.thing);
    }
    /// What makes way itself doesn't do so for its own eyes, or for all of itself: it would look torn.
    void Show(const SceneObject& thing, Peepholes::Core core = Peepholes::Core::All) const
    {
        const auto cover =
            std::ranges::find(covers, &thing, [](const Cover& one) { return one.thing.Get(); });
        const bool isCover = cover != covers.end();
        if (!isCover || WhatFor(*cover) == Peepholes::Cut::ForCore)
            Peepholes::Show(thing, isCover ? Peepholes::Core::None : core);
    }
    /// Above all his head, with his cap and shoulders, and what he holds.
    void ShowHim() const
    {
        const Player* man = Player::Instance();
        if (!man || !gaze)
            return;
        Peepholes::Show(*man->object, Peepholes::Core::Face);
        for (const Ref<GameEntity>& thing : things)
            if (thing)
                Show(*thing->object,
                    IsHeld(*thing) || IsSmall(*thing->object) ? Peepholes::Core::None
                                                              : Peepholes::Core::NotEvenTheRest);
        const float reach = shown.empty() ? 0.3f : 2; // Nobody steers him in a close-up.
        Peepholes::PlaceFace(gaze->AsDrawn({0, 0.11f, 0.12f}), reach);
    }
    void Close(Camera* camera)
    {
        if (camera != Camera::Main())
            return;
        Peepholes::CloseAll();
        gone.Draw();
    }

    std::vector<Cover> covers;
    OutOfPicture gone;
    Ref<ClearView> view; ///< Of the close-up.
    Ref<PlayerHeadYawToCamera> gaze;
    // For the moment, but they keep their memory.
    std::vector<MustSee> faces;
    std::vector<Ref<GameEntity>> things;
    std::vector<GameEntity*> shown, shownBefore;
    std::vector<Ref<SceneObject>> bystanders; ///< Who aren't in this view.
    std::vector<Found> found;
    std::vector<Vec3> spots;
    std::vector<SceneObject*> before, beforeLimbs;
    float nextSearch = 0, outlined = 0;
    bool isHidden = false; ///< All of him.

    DESCRIBE(PeepholesToFaces, Component,
        (openTime, searchInterval, calmTime, outline, outlineTime, outlineWidth));
};

}
