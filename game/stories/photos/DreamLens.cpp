#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/photos/DreamFigure.h"
#include "game/stories/photos/GamePhotoStorage.h"

namespace game {

/// Sees him much as the player does, only from nearer and lower, together with what he dreams of; from
/// farther off or round to the side if that shows both, and his face.
class DreamLens : public Component
{
public:
    using Requires = Classes<Camera>;

    float fieldOfView = 38;
    float sky = 1.2f; ///< So much above him is in the picture, too, in metres.
    std::vector<float> distances{3.4f, 4, 4.6f, 5.2f, 6, 7, 8}, pitches{5, 12, 20, 34, 48},
        yaws{0, 18, -18, 36, -36, 54, -54, 72, -72, 90, -90, 115, -115, 140, -140, 165, -165};

    void Place()
    {
        const Camera* view = Camera::Main();
        const Player* man = Player::Instance();
        GameEntity* head = man ? man->Entities().Head() : nullptr;
        if (!view || !head)
            return;
        const Vec3 face = head->GetBoundsSafely().center;
        const Figure figure = FigureNear(face);
        const float bestPitch = figure.whose ? figure.whose->pitch : pitches.front();
        const float usualYaw = view->transform->Eulers().y;
        constexpr float usualDistance = 2.3f;
        float best = Unlimited;
        for (const float distance : distances)
            for (const float yaw : yaws)
                for (const float pitch : pitches) {
                    const Vec3 lens = face - Quat::Euler(pitch, usualYaw + yaw, 0) * Vec3::Forward * distance;
                    const Quat look = Frame(lens, face, figure);
                    float cost = std::abs(yaw) / 90 + std::abs(pitch - bestPitch) / 60 +
                        distance / usualDistance + 6 * ShareOutside(lens, look, figure);
                    if (cost < best)
                        cost += HiddenFace(*man, lens) + Overturned(*man, lens, look) +
                            0.2f * static_cast<float>(HiddenLimbs(*man, lens, look)) +
                            2 * ShareHidden(lens, figure) + HiddenFace(figure, lens);
                    if (cost < best)
                        cost += 10 * Clutter(lens, look, Distance(lens, face));
                    if (cost < best) {
                        best = cost;
                        transform->PositionAndRotation(lens, look);
                    }
                }
        Get<Camera>()->FieldOfView(fieldOfView);
    }

private:
    struct Figure
    {
        const DreamFigure* whose = nullptr;
        std::vector<Vec3> points; ///< On its outline, about.
    };

    static Figure FigureNear(Vec3 face)
    {
        Figure nearest;
        float least = Unlimited;
        for (const DreamFigure* figure : DreamFigure::All())
            if (const std::optional<Bounds> box = figure->Box(); box && box->DistanceSquared(face) < least) {
                least = box->DistanceSquared(face);
                const Vec3 reach = box->extents * 0.9f;
                nearest = {figure, {box->center}};
                constexpr Vec3 brow = Vec3::Up * 0.7f; // A giant without his head is nobody.
                for (const Vec3 side : {Vec3::Up, Vec3::Up, brow, Vec3::Right, Vec3::Left, Vec3::Down,
                         Vec3::Forward, Vec3::Back})
                    nearest.points.push_back(box->center + Scale(reach, side));
            }
        return nearest;
    }

    /// Half of what the picture shows at a distance of 1.
    Vec2 Reach() const
    {
        constexpr float inner = 0.9f;
        const float height = std::tan(fieldOfView / 2 * Radians) * inner;
        return {height * photoAspect, height};
    }
    /// At that distance.
    static Vec3 At(Vec3 way) { return {way.x / std::max(way.z, 0.01f), way.y / std::max(way.z, 0.01f), 0}; }

    /// Has him and the figure about the middle, but rather him in the picture than all of a giant.
    Quat Frame(Vec3 lens, Vec3 face, const Figure& figure) const
    {
        constexpr float elbowRoom = 0.35f;
        const Quat look = Quat::Look(face - lens);
        const float room = elbowRoom / Distance(face, lens);
        Bounds whole{Vec3::Zero, {room, room, 0}};
        for (GameEntity* limb : Player::Instance()->Entities().All())
            if (limb)
                whole.Unite(At(look.Inverse() * (limb->GetCachedBoundsSafely().center - lens)));
        Bounds all = whole;
        all.Unite(At(look.Inverse() * (face + Vec3::Up * sky - lens)));
        for (const Vec3 point : figure.points)
            all.Unite(At(look.Inverse() * (point - lens)));
        const Vec2 aim = Max(whole.Max().XY() - Reach(), Min(all.center.XY(), whole.Min().XY() + Reach()));
        return Quat::Look(look * Vec3{aim.x, aim.y, 1});
    }
    float ShareOutside(Vec3 lens, Quat look, const Figure& figure) const
    {
        return Share(figure, [&](Vec3 point) { return IsOutside(look.Inverse() * (point - lens)); });
    }
    bool IsOutside(Vec3 way) const
    {
        const Vec3 at = At(way);
        return way.z <= 0 || std::abs(at.x) > Reach().x || std::abs(at.y) > Reach().y;
    }
    static float ShareHidden(Vec3 lens, const Figure& figure)
    {
        return Share(figure, [&](Vec3 point) {
            const std::vector<Hit> hits = Physics::RaycastAll(lens, point - lens, Distance(lens, point));
            return std::ranges::any_of(
                hits, [&](const Hit& hit) { return !hit.collider->object->IsBelow(figure.whose->object); });
        });
    }
    template<class Test>
    static float Share(const Figure& figure, const Test& test)
    {
        return figure.points.empty() ? 0
                                     : static_cast<float>(std::ranges::count_if(figure.points, test)) /
                static_cast<float>(figure.points.size());
    }

    /// How many of his hands, feet and so on are cut off, or somebody or something stands before them.
    int HiddenLimbs(const Player& man, Vec3 lens, Quat look) const
    {
        return static_cast<int>(std::ranges::count_if(man.Entities().All(), [&](GameEntity* limb) {
            const Vec3 way = limb ? limb->GetCachedBoundsSafely().center - lens : Vec3::Zero;
            return limb &&
                (IsOutside(look.Inverse() * way) ||
                    std::ranges::any_of(Physics::RaycastAll(lens, way, way.Length()),
                        [&](const Hit& hit) { return !hit.collider->GetAbove<Player>(); }));
        }));
    }
    /// 0 if his face is in full view, and much more if it isn't.
    static float HiddenFace(const Player& man, Vec3 lens)
    {
        constexpr float threeQuarters = 45;
        const PlayerHeadYawToCamera* gaze = man.GetBelow<PlayerHeadYawToCamera>();
        const GameEntity* head = man.Entities().Head();
        if (!gaze || !head)
            return 0;
        const PlayerHeadYawToCamera::Face face = gaze->FaceToward(lens);
        const float aside = Angle(face.ahead, lens - face.features.front());
        return std::max(aside - threeQuarters, 0.0f) / 10 + 5 * Scenery::ShareOfFaceCovered(*head, lens);
    }

    /// It is harder to read upside down.
    static float Overturned(const Player& man, Vec3 lens, Quat look)
    {
        constexpr float worth = 2;
        const PlayerHeadYawToCamera* gaze = man.GetBelow<PlayerHeadYawToCamera>();
        return gaze ? worth * (1 - Scenery::Uprightness(*gaze, lens, look * Vec3::Up)) : 0;
    }

    /// How much of its face something stands before; he will take his arms off it.
    static float HiddenFace(const Figure& figure, Vec3 lens)
    {
        const Ref<GameEntity> thing = figure.whose ? figure.whose->GetBelow<GameEntity>() : nullptr;
        const auto spots = thing ? Scenery::SpotsOfFace(*thing, lens) : std::vector<Vec3>();
        const auto hidden = std::ranges::count_if(spots, [&](Vec3 spot) {
            return std::ranges::any_of(
                Physics::RaycastAll(lens, spot - lens, Distance(lens, spot)), [&](const Hit& hit) {
                    return !hit.collider->GetAbove<Player>() && !hit.collider->object->IsBelow(thing->object);
                });
        });
        return static_cast<float>(hidden) / static_cast<float>(std::max<size_t>(spots.size(), 1));
    }
    /// How much of the picture is filled by what stands right before the lens, such as a crumb of the giant.
    float Clutter(Vec3 lens, Quat look, float distance) const
    {
        constexpr int columns = 12, rows = 9;
        constexpr float foreground = 0.85f, largest = 2.2f; // Not the ground.
        int met = 0;
        for (int i = 0; i < columns * rows; ++i) {
            const auto at = [](int n, int count) {
                return static_cast<float>(n) / static_cast<float>(count - 1) * 2 - 1;
            };
            const Vec3 way =
                look * Vec3{at(i % columns, columns) * Reach().x, at(i / columns, rows) * Reach().y, 1};
            const MeshRenderer* before =
                Scenery::FirstAlong({lens, way.Normalized()}, distance * foreground, largest).renderer;
            met += before && !before->GetAbove<Player>() && !before->GetAbove<DreamFigure>();
        }
        return static_cast<float>(met) / (columns * rows);
    }

    DESCRIBE(DreamLens, Component, (fieldOfView, sky, distances, pitches, yaws), (Place))
};

}
