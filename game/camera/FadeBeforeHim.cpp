/*
 * Looks at intervals for a placeable thing that hides the player's head or the prop pointed at,
 * and has it drawn see-through together with its load. OnFrame runs the search, settles on a cover
 * and moves shownOpacity toward its goal. Show swaps sheer copies into the parts just before the
 * main camera draws, and Hide puts the noted materials back right after, so the swap is meant to
 * last for that drawing alone. Forget ends a fade: it destroys the copies and resets the cover,
 * its load and the opacity.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameDirector.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerWaypointStorage.h"

namespace game {

/// While he is played, furniture fades that stands so close before his face that no view leads past it, and
/// with it what rests on it. While a role is cast, the same goes for whatever hides most of the prop that is
/// pointed at: one would take it for the one that is meant.
class FadeBeforeHim : public Component
{
public:
    Ref<Material> sheer; ///< Takes on the colours of what fades.
    float opacity = 0.3f;
    float fadeTime = 0.3f;
    float searchInterval = 0.2f; ///< What hides him for less than twice as long stays as it is.
    float leastSize = 0.5f;      ///< From its middle to a corner. What is smaller he may hold.

    void OnEnable() override
    {
        Camera::BeforeDrawing.Add(this, &FadeBeforeHim::Show);
        Camera::AfterDrawing.Add(this, &FadeBeforeHim::Hide);
    }
    void OnDisable() override
    {
        Camera::BeforeDrawing.Remove(this, &FadeBeforeHim::Show);
        Camera::AfterDrawing.Remove(this, &FadeBeforeHim::Hide);
        Forget();
    }
    void OnFrame() override
    {
        if (Time::Now() >= nextSearch) {
            nextSearch = Time::Now() + searchInterval;
            // Two searches in a row must find the same thing before it counts as hiding him.
            const Ref<GameEntity> last = std::exchange(before, FindCover());
            hidesHim = before && before == last;
            // There is one cover at a time: a new one waits until the old one has faded back and
            // Forget has cleared it, or until it is gone.
            if (hidesHim && !cover) {
                Forget(); // The last one may have gone meanwhile.
                cover = before;
            }
            if (cover)
                FindLoad();
        }
        if (!cover)
            return;
        // A cover that no longer hides him, or whose place another thing has taken, goes back to
        // 1.
        const float goal = hidesHim && cover == before ? opacity : 1;
        // From 1 to an opacity of 0.3 the way is 0.7, so with a fadeTime of 0.3 it takes 0.21
        // seconds. The lower limit prevents a division by 0.
        const float step = Time::Delta() / std::max(fadeTime, 0.01f);
        shownOpacity += Clamp(goal - shownOpacity, -step, step);
        if (shownOpacity >= 1)
            Forget();
    }

private:
    GameEntity* FindCover()
    {
        const Camera* camera = Camera::Main();
        const GameDirectorStateType phase = GameDirector::InstanceCurrentStateType();
        // Set before the search, because FindBefore skips this prop, which could otherwise count
        // as its own cover.
        pointedAt = phase == GameDirectorStateType::PrepareMission ? FindPointedAt() : nullptr;
        if (!camera)
            return nullptr;
        const Vec3 lens = camera->transform->Position();
        return pointedAt                                ? FindBeforeProp(*pointedAt, lens)
            : phase == GameDirectorStateType::DoMission ? FindBeforeFace(*camera)
                                                        : nullptr;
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
    GameEntity* FindBeforeProp(GameEntity& prop, Vec3 lens) const
    {
        constexpr float inner = 0.6f; ///< Few things fill their boxes.
        constexpr int most = 5;       ///< Of its middle and eight points around that.
        const Bounds box = prop.GetCachedBoundsSafely();
        GameEntity* hider = FindBefore(box.center, lens, 0);
        const auto corners = BoundsUtility::GetCornerPoints({box.center, box.extents * inner});
        const auto isBehindIt = [&](Vec3 point) { return FindBefore(point, lens, 0) == hider; };
        // The middle has voted already, so at least four of the eight corner points must lie
        // behind the same thing. If nothing hides the middle, the prop counts as visible, however
        // many corners are covered.
        return hider && 1 + std::ranges::count_if(corners, isBehindIt) >= most ? hider : nullptr;
    }
    GameEntity* FindBeforeFace(const Camera& camera) const
    {
        const Player* man = Player::Instance();
        if (!man || !man->WaypointStorage())
            return nullptr;
        constexpr float cheek = 0.14f;
        const Vec3 lens = camera.transform->Position(),
                   head = man->WaypointStorage()->GetWaypoint(PlayerWaypointType::Head)->Position();
        const Vec3 right = camera.transform->Right() * cheek, up = camera.transform->Up() * cheek;
        GameEntity* cover = nullptr;
        // One point in clear view, or two different things before the face, ends the search
        // without a cover.
        for (const Vec3 point : {head, head + right, head - right, head + up, head - up}) {
            GameEntity* hider = FindBefore(point, lens, leastSize);
            if (!hider || (cover && cover != hider))
                return nullptr;
            cover = hider;
        }
        return cover;
    }
    GameEntity* FindBefore(Vec3 point, Vec3 lens, float least) const
    {
        std::array<Hit, 16> hits;
        // The ray ends at the point, so what stands behind it isn't hit. At most 16 hits are
        // looked at.
        const size_t count = Physics::RaycastInto(hits, lens, point - lens, Distance(lens, point));
        // Extents of 0.3 each way have a length of about 0.52 and so pass a least of 0.5.
        for (size_t i = 0; i < count; ++i)
            if (GameEntity* thing = GameEntity::GetFrom(hits[i].collider.Get()); thing &&
                thing->IsPlaceable() && !thing->GetAbove<Player>() && thing != pointedAt &&
                thing->GetCachedBoundsSafely().extents.Length() >= least)
                return thing;
        return nullptr;
    }

    /// What stands or lies on it, and on that.
    void FindLoad()
    {
        // The list grows while it is walked, so a cup on a plate on a table is found through the
        // plate. Indices stay valid when the vector reallocates, and the check for things already
        // listed ends the walk even if two of them seem to rest on each other.
        fading.assign(1, cover);
        for (size_t i = 0; i < fading.size(); ++i)
            for (GameEntity* thing : GameEntityStorage::ActiveAll())
                if (thing && thing != pointedAt && fading[i] &&
                    !std::ranges::count(fading, Ref<GameEntity>(thing)) && RestsOn(*thing, *fading[i]))
                    fading.emplace_back(thing);
    }
    static bool RestsOn(GameEntity& thing, GameEntity& ground)
    {
        if (!thing.IsPlaceable() || thing.GetAbove<Player>() || thing.PlayerInteractions().HasPicked())
            return false;
        constexpr float gap = 0.08f, leg = 0.2f; // What stands beside it on the floor isn't on it.
        const Bounds box = thing.GetCachedBoundsSafely(), below = ground.GetCachedBoundsSafely();
        // For a table that reaches from 0 to 0.8, the middle of the thing's underside must lie
        // between 0.2 and 0.88, and within the table's box as seen from above.
        const Vec3 foot = box.center + Vec3::Down * box.extents.y;
        return foot.x > below.Min().x && foot.x < below.Max().x && foot.z > below.Min().z &&
            foot.z < below.Max().z && foot.y > below.Min().y + leg && foot.y < below.Max().y + gap;
    }

    // Only while the player's own view is drawn: photographs have their own way, and whoever paints the thing
    // meanwhile isn't disturbed.
    void Show(Camera* camera)
    {
        if (!cover || camera != Camera::Main())
            return;
        for (GameEntity* thing : fading)
            if (thing)
                thing->object->EachBelow<MeshRenderer>([this](MeshRenderer& part) {
                    // Noted before the loop below overwrites the list, as Hide restores from this
                    // copy.
                    usual.emplace_back(&part, part.materials);
                    for (Ref<Material>& material : part.materials)
                        material = SheerCopy(material);
                });
    }
    void Hide(Camera* camera)
    {
        if (camera != Camera::Main())
            return;
        // Goes by what was noted and not by the cover, which may have vanished since Show;
        // destroyed parts are skipped.
        for (auto& [part, materials] : usual)
            if (part)
                part->materials = std::move(materials);
        usual.clear();
    }
    Ref<Material> SheerCopy(const Ref<Material>& material)
    {
        constexpr int transparent = 3000;
        if (!material || material->RenderQueue() >= transparent || !sheer)
            return material;
        // Parts that share a material share its copy, which is used again in later frames until
        // Forget.
        auto found = std::ranges::find(copies, material, &std::pair<Ref<Material>, Ref<Material>>::first);
        if (found == copies.end()) {
            Material* copy = Copy(sheer.Get(), material->Name() + "_sheer");
            copy->MainTexture(material->MainTexture());
            found = copies.insert(copies.end(), {material, copy});
        }
        // Written at each call, since shownOpacity changes as the fade goes on; the texture is
        // taken once, when the copy is made.
        Color color = material->Color();
        color.a = shownOpacity;
        found->second->Color(color);
        return found->second;
    }
    void Forget()
    {
        for (const auto& [material, copy] : std::exchange(copies, {}))
            DestroyNow(copy);
        cover = nullptr;
        fading.clear();
        shownOpacity = 1;
    }

    // The first is what the last search found, the second what fades now; they differ while an old
    // cover fades back.
    Ref<GameEntity> before, cover;
    Ref<GameEntity> pointedAt;           ///< While a role is cast.
    std::vector<Ref<GameEntity>> fading; ///< The cover and its load.
    std::vector<std::pair<Ref<Material>, Ref<Material>>> copies;
    std::vector<std::pair<Ref<MeshRenderer>, std::vector<Ref<Material>>>> usual;
    float nextSearch = 0, shownOpacity = 1;
    bool hidesHim = false;

    DESCRIBE(FadeBeforeHim, Component, (sheer, opacity, fadeTime, searchInterval, leastSize))
};

}
