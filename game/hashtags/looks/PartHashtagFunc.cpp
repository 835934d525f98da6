/*
 * Keeps the parts grown on a prop in step with its applicable part hashtags. A change discards the
 * parts that no longer match and hands the remaining hashtags to Grow, which puts the bodies into
 * their template poses, builds the parts, starts their transitions and then gives the bodies their
 * poses back. MakePart sizes a part and sends its pieces out from the middle of the bounds to
 * spots that FindSpot picks and OnSkin corrects. The pieces end up below the prop's bodies, while
 * the part's root goes under this function's object.
 */
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/DetailGroup.h"
#include "framework/wiring/Loaders.h"
#include "game/camera/sight/Scenery.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/hashtags/holding/FixedHashtagFunc.h"
#include "game/hashtags/looks/PartHashtagPart.h"
#include "game/house/layout/HouseSaverDataProp.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// How a piece chooses between the colliders of a prop.
class PartHashtagSettings : public DataAsset
{
public:
    /// A point counts as so many times farther where it lies off the piece's direction by the range's end.
    struct PiecePointDetection
    {
        float maxDistanceScaleByDeltaAngle = 1000;
        ClampRangeFloat deltaAngleRange{{0, 90}};

        DESCRIBE(PiecePointDetection, void, (maxDistanceScaleByDeltaAngle, deltaAngleRange))
    };
    PiecePointDetection piecePointDetection;

    static PartHashtagSettings* Instance()
    {
        static DataAssetResourcesLoader<PartHashtagSettings> instanceLoader("hashtag_part_settings");
        return instanceLoader.Object();
    }

    DESCRIBE(PartHashtagSettings, DataAsset, (piecePointDetection))
};

/// Grows a part on a prop for each part hashtag: sized to suit it, each piece on its surface.
class PartHashtagFunc : public HashtagFuncForType<PartHashtag>
{
public:
    /// The size of the prop that parts are modelled for.
    static constexpr float partRefRadius = 0.3535f;

    /// What wobbles with the prop, if anything does.
    static Transform* GetPieceRoot(Transform* rootTransform)
    {
        // An animator is preferred to a detail group, and without either the body's own transform
        // serves. Null comes back only for a null root.
        if (!rootTransform)
            return nullptr;
        if (const auto animator = rootTransform->GetBelow<GameEntityHashtagStatesAnimator>())
            return animator->transform;
        const Ref<DetailGroup> details = rootTransform->GetBelow<DetailGroup>();
        return details ? details->transform : rootTransform;
    }

private:
    using Parts = std::vector<Ref<PartHashtagPart>>;

    void OnFunctionInfoChanged() override
    {
        GameEntity* entity = MyEntity();
        if (!entity)
            return;
        std::vector<Ref<PartHashtag>> hashtags = GetApplicableHashtags();
        std::erase_if(hashtags, [](const PartHashtag* hashtag) { return !hashtag->partTemplate; });
        // Parts and hashtags are matched by position, and only the matching run at the front is
        // kept. With parts for A, B, C and hashtags A, C, kept is 1: B and C are removed, and C is
        // grown afresh.
        size_t kept = 0;
        while (kept < std::min(parts.size(), hashtags.size()) && parts[kept] &&
            parts[kept]->Hashtag() == hashtags[kept])
            ++kept;
        // An entry whose part is already gone is just dropped. Otherwise the render parts must
        // leave the entity while the part can still list them, and the physics info is refreshed
        // once the pieces are off the prop.
        for (; parts.size() > kept; parts.pop_back())
            if (PartHashtagPart* part = parts.back()) {
                part->RemoveRenderPartsFromEntity(entity);
                part->DestroySafely();
                entity->PhysicsInfo().Refresh();
            }
        if (kept < hashtags.size())
            Grow(*entity, std::span(hashtags).subspan(kept));
    }

    void Grow(GameEntity& entity, std::span<const Ref<PartHashtag>> hashtags)
    {
        // The bodies stay in their template poses until the pieces are placed. The poses are put
        // back further down, and pieces parented to a body then move along with it.
        const std::vector<HouseSaverDataTransform> poses = ShutDoors(entity);
        Parts grown;
        for (PartHashtag* hashtag : hashtags)
            grown.push_back(MakePart(entity, *hashtag));
        parts.insert(parts.end(), grown.begin(), grown.end());
        for (PartHashtagPart* part : grown) {
            // Jumping to the out state first gives the animated transition its starting point;
            // otherwise the pieces would already stand there at full size.
            part->TransitionOutPieces(true);
            part->TransitionInPieces(false);
            part->AddRenderPartsToEntity(&entity);
            if (logInfo)
                Log::Info(this, "Entity renderParts count = {0}", entity.RenderPartsInfo()->Parts().size());
        }
        RestartRoutine("TemporaryDisableFixedUntilPartsIn", TemporaryDisableFixedUntilPartsIn(grown));

        // Poses and bodies are paired by index, in the order in which ShutDoors read them. The
        // smaller count limits the loop, and an empty list means that nothing was moved.
        const auto& bodies = entity.PhysicsInfo().Rigidbodies();
        for (size_t i = 0; i < std::min(poses.size(), bodies.size()); ++i)
            poses[i].ResetFor(bodies[i]->transform);
        if (logInfo && !poses.empty())
            Log::Info(this, "Load entity {0} child rigidbodies transform datas.", poses.size());
        // A see-through effect that is already on has to be applied again to take in the new
        // pieces below it.
        for (PartHashtagPart* part : grown)
            for (const PartHashtagPiece* piece : part->Pieces())
                if (const Ref<SeeThroughEffect> effect = piece->object->GetAbove<SeeThroughEffect>();
                    effect && effect->CurrentEffect() != SeeThroughEffect::EffectType::None)
                    effect->ForceApplyCurrentEffect();
    }

    /// Puts several bodies as they are in the template, so that eyes always land alike; gives how they were.
    std::vector<HouseSaverDataTransform> ShutDoors(GameEntity& entity)
    {
        std::vector<HouseSaverDataTransform> poses;
        // Without merchandise there is no template to go by, and a single body has nothing to be
        // moved against. The empty result tells Grow to reset nothing.
        if (!entity.merchandise || entity.PhysicsInfo().Rigidbodies().size() < 2)
            return poses;
        // Saved before the restore below, which overwrites these poses.
        for (const Ref<Rigidbody>& body : entity.PhysicsInfo().Rigidbodies())
            poses.emplace_back(body->transform);
        entity.merchandise->RestoreChildRigidbodiesRelativePositionByTemplate(&entity);
        if (logInfo)
            Log::Info(this,
                "Save entity {0} child rigidbodies transform datas and restore relative position.",
                poses.size());
        return poses;
    }

    static Transform* MainTransform(GameEntity& entity)
    {
        const auto& bodies = entity.PhysicsInfo().Rigidbodies();
        if (bodies.size() < 2)
            return entity.transform;
        // An index of -1, or one beyond the bodies that the prop has now, falls back to the
        // heaviest body at present, and failing that to the entity itself.
        const int index = entity.merchandise ? entity.merchandise->GetTemplateMaxMassRigidbodyIndex() : -1;
        const Rigidbody* body = 0 <= index && index < std::ssize(bodies)
            ? bodies[index].Get()
            : entity.PhysicsInfo().GetRigidbodyWithMaxMass();
        return body ? body->transform : entity.transform;
    }

    PartHashtagPart* MakePart(GameEntity& entity, PartHashtag& hashtag)
    {
        Transform* root = MainTransform(entity);
        const Bounds bounds = entity.GetBoundsSafely();
        if (logInfo)
            Log::Info(this, "Colliders count = {0}, Center = {1:f2}, radius = {2:f2}",
                entity.PhysicsInfo().CollidersExcludingTriggers().size(), bounds.center,
                bounds.extents.Length());
        PartHashtagPart* part = Instantiate(hashtag.partTemplate);
        part->InitializeByPartHashtag(&hashtag);
        // A prop of radius 0.707 gets a part at scale 2, as 0.707 / 0.3535 = 2.
        part->transform->LocalScale(Vec3::One * (entity.GetSizeRadius() / partRefRadius));
        part->transform->PositionAndRotation(bounds.center, root->Rotation());
        for (const PartHashtagPiece* piece : part->Pieces()) {
            // Only the direction of the piece's local position counts, not its length; the
            // distance comes from the prop's surface. The main body's rotation turns it with the
            // prop.
            const Vec3 direction = root->Rotation() * piece->transform->LocalPosition().Normalized();
            const auto [point, collider] = FindSpot(entity, bounds, direction);
            // A piece goes with the body whose collider it landed on, so eyes on a door swing with
            // the door. Where there is no collider or no body, the main transform takes it.
            Transform* parent =
                GetPieceRoot(collider && collider->Body() ? collider->Body()->transform : root);
            piece->object->SetParent(parent);
            piece->transform->Position(OnSkin(entity, point, collider, piece->isOfFace));
            // Needs the final position, since it measures the leg's height above the prop's lowest
            // point.
            if (!piece->isOfFace)
                StretchAside(*piece->transform, bounds.Min().y);
            // Comes after the placing, because the local values reached under the body are what
            // the piece takes along to the holder. A piece with a collider stays with the body.
            if (const Ref<PartHolder> holder = parent->GetBelow<PartHolder>();
                holder && !piece->GetBelow<Collider>())
                piece->object->SetParent(holder->object, Keep::LocalValues);
            if (logInfo)
                DebugLines::Line(bounds.center + direction * bounds.extents.Length(), point);
            if (logInfo && collider)
                Log::Info(this, "LodPiece {0} found nearest collider: {1}. Set parent to {2}.", *piece,
                    *collider, *parent);
        }
        // The pieces have their final parents by now, so their local scale is the one to pop in
        // to. It has to be read before Grow sends them to their out state.
        part->UpdatePiecesScale();
        if (const Ref<DetailGroup> details = part->Get<DetailGroup>())
            details->RecomputeBounds();
        part->object->SetParent(object);
        entity.PhysicsInfo().Refresh();
        return part;
    }

    /// The point of the prop's surface that lies best in a direction from its middle, and whose it is.
    static std::pair<Vec3, const Collider*> FindSpot(GameEntity& entity, const Bounds& bounds, Vec3 direction)
    {
        const PartHashtagSettings::PiecePointDetection& rule =
            PartHashtagSettings::Instance()->piecePointDetection;
        // The half diagonal of the bounds puts the target on a sphere around the whole box, so it
        // is never inside the box. It is also the answer, with no collider, if nothing better
        // turns up.
        const Vec3 target = bounds.center + direction * bounds.extents.Length();
        std::pair<Vec3, const Collider*> best{target, nullptr};
        float bestScore = Unlimited;
        for (const Collider* collider : entity.PhysicsInfo().CollidersExcludingTriggers()) {
            if (!collider)
                continue;
            if (!collider->Enabled()) {
                Log::Warning(collider, "EntityCollider {0} is not enabled!", *collider);
                continue;
            }
            const Vec3 point = collider->ClosestPoint(target);
            // With the default rule a point 45 degrees off course gives 0.5, and its squared
            // distance is multiplied by Lerp(1, 1000, 0.5) = 500.5. A point dead on course can
            // thus be some 22 times farther away and still win.
            const float offCourse = rule.deltaAngleRange.InverseLerp(Angle(direction, point - bounds.center));
            const float score =
                (point - target).LengthSquared() * Lerp(1, rule.maxDistanceScaleByDeltaAngle, offCourse);
            // On a tie the earlier collider keeps the place.
            if (score < bestScore) {
                bestScore = score;
                best = {point, collider};
            }
        }
        return best;
    }

    /// What is solid may reach farther than what is drawn, and a leg would hang in mid-air beside a teddy. It
    /// grows out of it, while an eye is stuck on.
    static Vec3 OnSkin(const GameEntity& entity, Vec3 point, const Collider* solid, bool isStuckOn)
    {
        constexpr float root = 0.04f;
        if (!solid)
            return point;
        // Where no drawn surface is found, the collider's own point is used. What isn't stuck on
        // is then sunk 0.04 towards the middle of the collider.
        const Vec3 middle = solid->Bounds().center,
                   skin = Scenery::SurfaceOf(entity, point, middle).value_or(point);
        return isStuckOn ? skin : skin + (middle - skin).Normalized() * root;
    }

    /// A leg has no room below what sits on the floor, and would end in that without its foot.
    static void StretchAside(Transform& leg, float floor)
    {
        constexpr float length = 0.23f, foot = 0.045f; // As they are modelled.
        const float size = leg.WorldScale().y;
        const Vec3 way = -leg.Up(), aside = Vec3{way.x, 0, way.z}.Normalized();
        // How much of the leg's length may go downwards, from 0 to 1, worked out in modelled
        // units. At size 1 and 0.2 above the floor it is (0.2 - 0.045) / 0.23, about 0.67.
        const float fall = Clamp((leg.Position().y - floor) / size - foot, 0, length) / length;
        // Turns only a leg that points down more steeply than that. The new direction keeps length
        // 1, since its two shares are fall and the root of 1 - fall * fall. A leg pointing
        // straight down has no side to lean to and is left as it is.
        if (-way.y > fall && aside != Vec3::Zero)
            leg.Rotation(
                Quat::FromTo(way, aside * std::sqrt(1 - fall * fall) + Vec3::Down * fall) * leg.Rotation());
    }

    /// Solid pieces may then push the prop out of the floor as they grow.
    Routine TemporaryDisableFixedUntilPartsIn(Parts growing)
    {
        const Ref<FixedHashtagFunc> fixed = MyEntity()->TryGetHashtagFunction<FixedHashtagFunc>();
        // Asks the template, because the part's own pieces have moved below the prop's bodies and
        // wouldn't be found under it.
        const auto isSolid = [](PartHashtagPart* part) {
            return part && part->Hashtag()->partTemplate->GetBelow<Collider>(true);
        };
        // A part destroyed while growing counts as in, so that it can't hold up the wait.
        const auto isIn = [](PartHashtagPart* part) { return !part || part->AllPiecesAreStateIn(); };
        // A shelf that is given eyes stays on its wall.
        if (!std::ranges::any_of(growing, isSolid))
            co_return;
        // The release lasts a single frame and is renewed until the pieces are in; after that the
        // prop is held again without further ado. A prop without the fixed function skips the
        // loop.
        while (fixed) {
            fixed->DisableFixedForOneFrame();
            co_await NextFrame();
            if (std::ranges::all_of(growing, isIn))
                break;
        }
    }

    Parts parts;

    DESCRIBE(PartHashtagFunc, HashtagFuncForType<PartHashtag>, ())
};

}
