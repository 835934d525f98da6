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
                    const Quat way = Quat::Euler(pitch, usualYaw + yaw, 0);
                    const Eye eye = Frame(face - way * Vec3::Forward * distance, face, figure);
                    float cost = std::abs(yaw) / 90 + std::abs(pitch - bestPitch) / 60 +
                        distance / usualDistance + 6 * ShareOutside(eye, figure);
                    if (cost < best)
                        cost += HiddenFace(*man, eye.position) + Overturned(*man, eye) +
                            0.2f * static_cast<float>(HiddenLimbs(*man, eye)) +
                            2 * ShareHidden(eye.position, figure) + HiddenFace(figure, eye.position);
                    if (cost < best)
                        cost += 10 * Clutter(eye, distance);
                    if (cost < best) {
                        best = cost;
                        transform->PositionAndRotation(eye.position, eye.look);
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

    /// Has him and the figure about the middle, but rather him in the picture than all of a giant.
    Eye Frame(Vec3 lens, Vec3 face, const Figure& figure) const
    {
        constexpr float elbowRoom = 0.35f;
        Eye eye{lens, Quat::Look(face - lens), fieldOfView, photoAspect};
        const auto include = [&](Rect& area, Vec3 point) {
            if (const std::optional<Vec2> spot = eye.SpotAlong(point - lens))
                area = ScreenRects::United(area, {spot->x, spot->y, 0, 0});
        };
        Rect him = eye.AreaOf({face, Vec3::One * elbowRoom});
        for (GameEntity* limb : Player::Instance()->Entities().All())
            if (limb)
                include(him, limb->GetCachedBoundsSafely().center);
        Rect all = him;
        include(all, face + Vec3::Up * sky);
        for (const Vec3 point : figure.points)
            include(all, point);
        const Vec2 reach = inner.Size() / 2;
        eye.look = Quat::Look(eye.WayTo(Max(him.Max() - reach, Min(all.Center(), him.Min() + reach))));
        return eye;
    }
    static float ShareOutside(const Eye& eye, const Figure& figure)
    {
        return Share(figure, [&](Vec3 point) { return !eye.Shows(point - eye.position, inner); });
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
    static int HiddenLimbs(const Player& man, const Eye& eye)
    {
        return static_cast<int>(std::ranges::count_if(man.Entities().All(), [&](GameEntity* limb) {
            const Vec3 middle = limb ? limb->GetCachedBoundsSafely().center : Vec3::Zero;
            return limb &&
                !(eye.Shows(middle - eye.position, inner) && Scenery::IsSeen(middle, limb, eye.position));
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
    static float Overturned(const Player& man, const Eye& eye)
    {
        constexpr float worth = 2;
        const PlayerHeadYawToCamera* gaze = man.GetBelow<PlayerHeadYawToCamera>();
        return gaze ? worth * (1 - Scenery::Uprightness(*gaze, eye.position, eye.look * Vec3::Up)) : 0;
    }

    /// How much of its face something stands before.
    static float HiddenFace(const Figure& figure, Vec3 lens)
    {
        const GameEntity* thing = figure.whose ? figure.whose->GetBelow<GameEntity>().Get() : nullptr;
        return thing ? Scenery::ShareOfFaceCovered(*thing, lens) : 0;
    }
    /// How much of the picture is filled by what stands right before the lens, such as a crumb of the giant.
    static float Clutter(const Eye& eye, float distance)
    {
        constexpr float foreground = 0.85f;
        return Scenery::Clutter(eye, distance * foreground,
            [](const MeshRenderer& before) { return before.GetAbove<DreamFigure>().Get() != nullptr; });
    }

    static constexpr Rect inner{0.05f, 0.05f, 0.9f, 0.9f}; ///< Of the picture, but for its edge.

    DESCRIBE(DreamLens, Component, (fieldOfView, sky, distances, pitches, yaws), (Place))
};

}
