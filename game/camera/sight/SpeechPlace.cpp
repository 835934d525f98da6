#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/common/ui/SpeechBubble.h"
#include "game/entities/GameEntity.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

/// Finds a place for a speech bubble, after the component that puts it over what speaks: with its tail right
/// at the outline of that, and on nothing else, and where it hides no face, no other words and nothing that
/// the card asks for. Above the man's head he would seem to speak, so that it rather goes below, or beside
/// what speaks.
class SpeechPlace : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<RectTransform> bubble;

    void OnAfterFrame() override
    {
        if (!bubble || bubble->LocalScale().x <= 0) {
            isShown = false;
            return;
        }
        const float unit = transform->WorldScale().x; // It may still grow.
        const Vec2 size = bubble->Size() * unit,
                   foot = transform->Position().XY() + bubble->AnchoredPosition() * unit;
        const Rect usual{foot.x - size.x / 2, foot.y, size.x, size.y};
        const auto place = [&] { return Rect{usual.x + way.x, usual.y + way.y, size.x, size.y}; };
        const auto hiddenOfFaces = [&] { return ScreenSpace::HiddenBy(place(), MustSee::AnyFace); };
        const Side before = side;
        if (!isShown || Time::UnscaledNow() >= nextLook || hiddenOfFaces() > facesHidden + 0.2f ||
            (hasRoom && !ScreenSpace::IsFree(place())))
        {
            nextLook = Time::UnscaledNow() + 0.25f;
            FindWay(usual);
            facesHidden = hiddenOfFaces();
            hasRoom = ScreenSpace::IsFree(place());
        }
        ScreenSpace::PutWords(*object, place());
        const float part = isShown && side == before ? 1 - std::exp(-10 * Time::UnscaledDelta()) : 1;
        shown += (way - shown) * part;
        shownAside += (aside - shownAside) * part;
        isShown = true;
        transform->Position(transform->Position() + Vec3{shown.x, shown.y, 0});
        SpeechBubble::PointTail(*bubble->object, shownAside / unit, side);
    }

private:
    using Side = SpeechBubble::Side;

    static constexpr float behindControl = 100;
    struct Way
    {
        Side side;
        Vec2 out; ///< From what speaks.
        float reluctance;
    };
    static constexpr std::array<Way, 4> ways{{{Side::Above, {0, 1}, 0}, {Side::Below, {0, -1}, 0.3f},
        {Side::Left, {-1, 0}, 0.4f}, {Side::Right, {1, 0}, 0.4f}}};

    /// Where he would seem to speak: his cap, and right above it.
    static std::optional<Rect> OverHisHead(const GameEntity* speaker, float height)
    {
        const GameEntity* head = PlayerEntities::HisHead();
        const Ref<Player> man = head ? head->GetAbove<Player>() : nullptr;
        const Ref<PlayerHeadYawToCamera> gaze = man ? man->GetBelow<PlayerHeadYawToCamera>() : nullptr;
        if (!gaze || !speaker || speaker->GetAbove<Player>() || !Camera::Main())
            return std::nullopt;
        constexpr float radius = 0.18f;
        const auto bulk = gaze->FaceToward(Camera::Main()->transform->Position()).bulk;
        Bounds all{bulk.front(), Vec3::One * radius};
        for (const Vec3 middle : bulk)
            all.Unite({middle, Vec3::One * radius});
        std::optional<Rect> seen = ScreenRects::Of(all);
        if (seen)
            seen->height += height / 2;
        return seen;
    }

    /// Where one first meets what speaks, on the way into its box from one side; none where something hides
    /// it.
    static std::optional<Vec2> Outline(const GameEntity& speaker, Rect box, Vec2 out, float along)
    {
        constexpr int steps = 24;
        constexpr float far = 30;
        const Vec2 start = box.Center() + Scale(box.Size(), out * 0.5f + Vec2{out.y, out.x} * along);
        for (int i = 0; i < steps; ++i) {
            const Vec2 point = start - Scale(box.Size(), out) * (static_cast<float>(i) / steps);
            const Ray ray = Camera::Main()->ScreenRay(point);
            const Scenery::Sight sight = Scenery::FirstAlong(ray, far);
            if (GameEntity::GetFrom(sight.renderer) == &speaker && !Scenery::IsBehindHim(ray, sight.distance))
                return point;
        }
        return std::nullopt;
    }

    void FindWay(Rect usual)
    {
        const auto label = Get<GameEntityHintDisplayer>();
        GameEntity* speaker = label ? label->TargetGameEntity() : nullptr;
        const Rect screen = Screen::SafeArea();
        const std::optional<Rect> his = OverHisHead(speaker, usual.height);
        const Vec2 before = way;
        float least = Unlimited;
        const auto look = [&](Vec2 there, float right, float reluctance, Side from) {
            constexpr unsigned kinds = MustSee::AnyFace | MustSee::Wanted | ScreenSpace::Words;
            const Rect box{usual.x + there.x, usual.y + there.y, usual.width, usual.height};
            float cost = ScreenSpace::HiddenBy(box, kinds, object) + reluctance +
                (ScreenSpace::IsFree(box) ? 0 : behindControl) +
                (isShown && Distance(there, before) > usual.height / 2 ? 0.1f : 0) +
                (his && his->Overlaps(box) ? 1 : 0);
            if (cost >= least || !screen.Contains(box.Min()) || !screen.Contains(box.Max()))
                return;
            if (speaker) // Which would seem to speak.
                cost += ScreenSpace::ShareOverLarger(box, *speaker);
            if (cost >= least)
                return;
            least = cost;
            way = there;
            aside = right;
            side = from;
        };
        if (const auto seen = speaker ? ScreenRects::Of(speaker->GetCachedBoundsSafely()) : std::nullopt)
            for (const auto& [from, out, reluctance] : ways)
                for (const float along : {0.0f, -0.2f, 0.2f}) {
                    const std::optional<Vec2> end =
                        reluctance < least ? Outline(*speaker, *seen, out, along) : std::nullopt;
                    if (!end)
                        continue;
                    constexpr float worthOfTail = 2;
                    const float length = usual.height / 4;
                    const Vec2 tail = *end + (out - Vec2::One) * (length / 2);
                    const float cost = reluctance + std::abs(along) * 0.3f +
                        worthOfTail *
                            ScreenSpace::ShareOverLarger({tail.x, tail.y, length, length}, *speaker);
                    const Vec2 there = *end + out * length + Scale(usual.Size(), out) / 2 - usual.Center();
                    for (const float share : {0.0f, -0.25f, 0.25f}) { // Only above and below.
                        const float right = share * usual.width * out.y;
                        look(there + Vec2{right, 0}, right, cost + std::abs(share) * 0.4f, from);
                    }
                }
        if (least >= behindControl) // Nothing of it is seen, or there is no room.
            SpeechBubble::EachPlace(usual, [&](Rect box, float reluctance) {
                look(box.Min() - usual.Min(), box.x - usual.x, reluctance * 0.3f, Side::Above);
            });
        if (least >= behindControl) {
            way = {0, ScreenSpace::WayOff(usual).value_or(0)};
            aside = 0;
            side = Side::Above;
        }
    }

    Vec2 way, shown;                 ///< From right above what speaks.
    float aside = 0, shownAside = 0; ///< How far its middle is to the right of its tail.
    float nextLook = 0;
    float facesHidden = 0; ///< When it last looked: it gives way at once to one that comes.
    bool isShown = false;
    bool hasRoom = true; ///< Off the controls.
    Side side = Side::Above;

    DESCRIBE(SpeechPlace, Component, (bubble))
};

}
