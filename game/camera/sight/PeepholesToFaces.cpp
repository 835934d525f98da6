#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Peepholes.h"
#include "game/bosses/Boss.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/flow/GameDirector.h"
#include "game/house/rooms/Room.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

/// Furniture before his face opens, just where one would see him behind it. It stays open until he has passed
/// it, or he would jump from before a pole behind it.
class PeepholesToFaces : public Component
{
public:
    float searchInterval = 0.05f;   ///< For what is in the way.
    float calmTime = 0.6f;          ///< Before it closes, as he may crawl on behind a fence of legs.
    Color outline{1, 0.96f, 0.86f}; ///< Tells that all of him is behind something: half of one, such as on
                                    ///< the edge of a table, would look torn.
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
    }
    void OnFrame() override
    {
        if (Time::UnscaledNow() >= nextSearch) {
            nextSearch = Time::UnscaledNow() + searchInterval;
            Search();
        }
        outlined =
            MoveToward(outlined, isHidden ? 1 : 0, Time::UnscaledDelta() / std::max(outlineTime, 0.01f));
    }

private:
    struct Cover
    {
        Ref<SceneObject> thing;
        float lastFound;
    };

    /// Whoever furnishes or casts looks at the furniture, and in the ending nothing is in the way.
    static bool IsHeMeant()
    {
        using enum GameDirectorStateType;
        const GameDirectorStateType phase = GameDirector::InstanceCurrentStateType();
        return phase != PrepareMission && phase != Deco && phase != Ending;
    }

    void Search()
    {
        if (const Player* man = Player::Instance(); man && !gaze)
            gaze = man->GetBelow<PlayerHeadYawToCamera>();
        isHidden = false;
        const GameEntity* head = PlayerEntities::HisHead();
        if (!gaze || !head || !Camera::Main() || !IsHeMeant())
            return covers.clear();
        const Vec3 lens = Camera::Main()->transform->Position();
        const auto keep = [this](SceneObject* part, bool isNew) {
            SceneObject* thing = PileOf(part);
            const auto known =
                std::ranges::find(covers, thing, [](const Cover& one) { return one.thing.Get(); });
            if (known != covers.end())
                known->lastFound = Time::UnscaledNow();
            else if (isNew && !IsHeld(*part) && IsFurniture(*thing))
                covers.push_back({thing, Time::UnscaledNow()});
        };
        std::vector<SceneObject*> before;
        for (const Vec3 feature : gaze->features)
            Scenery::FindAllBefore(gaze->AsDrawn(feature), *head, lens, before);
        for (SceneObject* thing : before)
            keep(thing, true);
        if (!covers.empty()) {
            before.clear();
            isHidden = std::ranges::all_of(MustSee::Of(MustSee::Limb), [&](const MustSee& limb) {
                const Vec3 way = limb.box.center - lens;
                const Hit first = Physics::Raycast(lens, way, way.Length()); // Leaves hide nobody.
                return Scenery::FindAllBefore(limb.box.center, *head, lens, before) && first &&
                    !first.collider->GetAbove<Player>();
            });
            for (SceneObject* thing : before)
                keep(thing, false);
        }
        std::erase_if(covers, [this](const Cover& one) {
            return !one.thing || Time::UnscaledNow() > one.lastFound + calmTime;
        });
    }
    /// Dreams pile up what is small, such as leaves for a cabbage: that opens as one.
    static SceneObject* PileOf(SceneObject* thing)
    {
        SceneObject* above = Boss::Instance() ? thing->Parent() : nullptr;
        return above && !above->Get<Room>() ? above : thing;
    }
    /// What he holds is his own affair.
    static bool IsHeld(const SceneObject& part)
    {
        GameEntity* prop = part.Get<GameEntity>();
        return prop && prop->PlayerInteractions().HasPicked();
    }
    /// He passes behind what is small, and behind what belongs to the room, unless he dreams it.
    static bool IsFurniture(const SceneObject& thing)
    {
        constexpr float small = 0.75f; // Such as a cushion.
        GameEntity* prop = thing.Get<GameEntity>();
        if (!prop && !Boss::Instance())
            return false;
        const Bounds box =
            prop ? prop->GetCachedBoundsSafely() : RendererBoundsInfo(thing.transform).GetBounds();
        return box.extents.Length() >= small;
    }

    // Only in the player's own view: photographs have their own way.
    void Open(Camera* camera)
    {
        const Player* man = Player::Instance();
        if (camera != Camera::Main() || !man || !IsHeMeant())
            return;
        Peepholes::Show(*man->object); // Nor does he shine through what stays whole.
        Peepholes::DrawOutline(outline, outlineWidth * outlined);
        for (const Cover& cover : covers)
            if (cover.thing)
                Peepholes::CutInto(*cover.thing);
    }
    void Close(Camera* camera)
    {
        if (camera == Camera::Main())
            Peepholes::CloseAll();
    }

    std::vector<Cover> covers;
    Ref<PlayerHeadYawToCamera> gaze;
    bool isHidden = false; ///< All of him.
    float nextSearch = 0, outlined = 0;

    DESCRIBE(PeepholesToFaces, Component, (searchInterval, calmTime, outline, outlineTime, outlineWidth));
};

}
