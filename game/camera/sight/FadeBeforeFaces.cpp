#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameDirector.h"
#include "game/player/Player.h"

namespace game {

/// While he is played, whatever stands before his face fades with all that rests on it, and so does what
/// stands before the face of a thing that his card is about. While a role is cast, the same goes for what
/// hides the prop that is pointed at: one would take it for the one that is meant.
class FadeBeforeFaces : public Component
{
public:
    Ref<Material> sheer;  ///< Takes on the colours of what fades.
    float opacity = 0.2f; ///< Of each layer, such as those of a window.
    float fadeTime = 0.2f;
    float searchInterval = 0.1f; ///< What is in the way for less than twice as long stays as it is.

    void OnEnable() override
    {
        Camera::BeforeDrawing.Add(this, &FadeBeforeFaces::Show);
        Camera::AfterDrawing.Add(this, &FadeBeforeFaces::Hide);
    }
    void OnDisable() override
    {
        Camera::BeforeDrawing.Remove(this, &FadeBeforeFaces::Show);
        Camera::AfterDrawing.Remove(this, &FadeBeforeFaces::Hide);
        std::ranges::for_each(covers, Forget);
        covers.clear();
    }
    void OnFrame() override
    {
        if (Time::Now() >= nextSearch) {
            nextSearch = Time::Now() + searchInterval;
            Search();
        }
        const float step = Time::Delta() / std::max(fadeTime, 0.01f);
        for (Cover& cover : covers)
            cover.opacity = MoveToward(cover.opacity, cover.searches > 1 ? opacity : 1, step);
        std::erase_if(covers, [](const Cover& cover) {
            const bool isOver = !cover.thing || (cover.searches == 0 && cover.opacity >= 1);
            if (isOver)
                Forget(cover);
            return isOver;
        });
    }

private:
    struct Cover
    {
        Ref<SceneObject> thing;
        int searches = 0; ///< That have found it in the way, one after the other.
        float opacity = 1;
        std::vector<std::pair<Ref<Material>, Ref<Material>>> copies; ///< Of each material.
    };

    void Search()
    {
        found.clear();
        switch (GameDirector::InstanceCurrentStateType()) {
        case GameDirectorStateType::PrepareMission:
            if (GameEntity* thing = FindPointedAt())
                FindBefore({thing, thing->GetCachedBoundsSafely()});
            break;
        case GameDirectorStateType::DoMission:
            for (const MustSee& face : MustSee::Of(MustSee::HisFace))
                FindBefore(face);
            for (const MustSee& face : MustSee::Of(MustSee::Face))
                if (std::ranges::count(MustSee::Of(MustSee::Wanted), face.whose, &MustSee::whose))
                    FindBefore(face);
            break;
        default:
            break;
        }
        for (Cover& cover : covers)
            cover.searches = std::erase(found, cover.thing) > 0 ? cover.searches + 1 : 0;
        for (SceneObject* thing : found)
            covers.push_back({.thing = thing, .searches = 1, .copies = {}});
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

    /// If much of it is hidden.
    void FindBefore(const MustSee& wanted)
    {
        const Camera* camera = Camera::Main();
        if (!camera)
            return;
        constexpr float inner = 0.7f; ///< Few things fill their boxes.
        constexpr int many = 2;       ///< Of its middle and four points around that.
        const Vec3 size = wanted.box.extents * inner;
        const Vec3 right = camera->transform->Right() * std::max(size.x, size.z),
                   up = camera->transform->Up() * size.y;
        before.clear();
        int hidden = 0;
        for (const Vec3 way : {Vec3::Zero, right, -right, up, -up})
            hidden += Scenery::FindAllBefore(
                wanted.box.center + way, *wanted.whose, camera->transform->Position(), before);
        if (hidden < many)
            return;
        for (size_t i = 0; i < before.size(); ++i)
            AddLoadOf(*before[i], *wanted.whose);
        for (SceneObject* thing : before)
            if (!std::ranges::count(found, thing))
                found.push_back(thing);
    }
    /// What stands or lies on it; it would hang in mid-air.
    void AddLoadOf(const SceneObject& cover, const GameEntity& wanted)
    {
        GameEntity* ground = cover.Get<GameEntity>();
        for (GameEntity* thing : GameEntityStorage::ActiveAll())
            if (ground && thing && thing != ground && thing != &wanted && RestsOn(*thing, *ground) &&
                !std::ranges::count(before, thing->object))
                before.push_back(thing->object);
    }
    static bool RestsOn(GameEntity& thing, GameEntity& ground)
    {
        if (!thing.IsPlaceable() || thing.GetAbove<Player>() || thing.PlayerInteractions().HasPicked())
            return false;
        constexpr float gap = 0.08f, leg = 0.2f; // What stands beside it on the floor isn't on it.
        const Bounds box = thing.GetCachedBoundsSafely(), below = ground.GetCachedBoundsSafely();
        const Vec3 foot = box.center + Vec3::Down * box.extents.y;
        return foot.x > below.Min().x && foot.x < below.Max().x && foot.z > below.Min().z &&
            foot.z < below.Max().z && foot.y > below.Min().y + leg && foot.y < below.Max().y + gap;
    }

    // Only while the player's own view is drawn: photographs have their own way, and whoever paints the thing
    // meanwhile isn't disturbed.
    void Show(Camera* camera)
    {
        if (camera != Camera::Main())
            return;
        for (Cover& cover : covers)
            if (cover.thing && cover.opacity < 1)
                cover.thing->EachBelow<MeshRenderer>([&](MeshRenderer& part) {
                    usual.emplace_back(&part, part.materials);
                    for (Ref<Material>& material : part.materials)
                        material = SheerCopy(material, cover);
                });
    }
    void Hide(Camera* camera)
    {
        if (camera != Camera::Main())
            return;
        // The last first: what is part of a thing that fades as well was changed twice.
        for (; !usual.empty(); usual.pop_back())
            if (auto& [part, materials] = usual.back(); part)
                part->materials = std::move(materials);
    }
    Ref<Material> SheerCopy(const Ref<Material>& material, Cover& cover) const
    {
        constexpr int transparent = 3000;
        if (!material || material->RenderQueue() >= transparent || !sheer)
            return material;
        auto copy =
            std::ranges::find(cover.copies, material, &std::pair<Ref<Material>, Ref<Material>>::first);
        if (copy == cover.copies.end()) {
            Material* made = Copy(sheer.Get(), material->Name() + "_sheer");
            made->MainTexture(material->MainTexture());
            copy = cover.copies.insert(cover.copies.end(), {material, made});
        }
        Color color = material->Color();
        color.a = cover.opacity;
        copy->second->Color(color);
        return copy->second;
    }
    static void Forget(const Cover& cover)
    {
        for (const auto& [material, copy] : cover.copies)
            DestroyNow(copy);
    }

    std::vector<Cover> covers;
    std::vector<SceneObject*> found, before; ///< Kept for the next search.
    std::vector<std::pair<Ref<MeshRenderer>, std::vector<Ref<Material>>>> usual;
    float nextSearch = 0;

    DESCRIBE(FadeBeforeFaces, Component, (sheer, opacity, fadeTime, searchInterval))
};

}
