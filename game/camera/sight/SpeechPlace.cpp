#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/common/ui/SpeechBubble.h"
#include "game/entities/GameEntity.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

/// Finds a place for a speech bubble, after the component that puts it over what speaks: where it hides no
/// face, no other words and nothing that the card asks for. Above the man's head he would seem to speak, so
/// that it rather goes below, or beside what speaks.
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
        const auto hiddenOfFaces = [&] {
            return ScreenSpace::HiddenBy(
                {usual.x + way.x, usual.y + way.y, size.x, size.y}, MustSee::AnyFace);
        };
        if (!isShown || Time::UnscaledNow() >= nextLook || hiddenOfFaces() > facesHidden + 0.2f) {
            nextLook = Time::UnscaledNow() + 0.25f;
            FindWay(usual);
            facesHidden = hiddenOfFaces();
        }
        ScreenSpace::PutWords(*object, {usual.x + way.x, usual.y + way.y, size.x, size.y});
        shown = isShown ? shown + (way - shown) * (1 - std::exp(-10 * Time::UnscaledDelta())) : way;
        isShown = true;
        transform->Position(transform->Position() + Vec3{shown.x, shown.y, 0});
        SpeechBubble::PointTail(*bubble->object, shown.x / unit, side);
    }

private:
    using Side = SpeechBubble::Side;

    static constexpr float behindControl = 100;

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

    void FindWay(Rect usual)
    {
        const auto label = Get<GameEntityHintDisplayer>();
        GameEntity* speaker = label ? label->TargetGameEntity() : nullptr;
        const Rect screen = Screen::SafeArea();
        const std::optional<Rect> his = OverHisHead(speaker, usual.height);
        const auto seen = speaker ? ScreenRects::Of(speaker->GetCachedBoundsSafely()) : std::nullopt;
        // Something between it and the middle of what speaks would seem to speak.
        const auto hiddenWhereItPoints = [&](Rect box, Side from) {
            if (!seen || from == Side::Above)
                return 0.0f;
            constexpr float worth = 2;
            const Vec2 middle = seen->Center();
            const Rect between = from == Side::Below
                ? Rect::FromMinMax({box.x, box.Max().y}, {box.Max().x, middle.y})
                : Rect::FromMinMax(
                      {std::min(box.Max().x, middle.x), box.y}, {std::max(box.x, middle.x), box.Max().y});
            return worth * ScreenSpace::ShareOverLarger(between, *speaker);
        };
        float least = Unlimited;
        const Vec2 before = way;
        const auto look = [&](Rect box, float reluctance, Side from) {
            constexpr unsigned kinds = MustSee::AnyFace | MustSee::Wanted | ScreenSpace::Words;
            const Vec2 there = box.Min() - usual.Min();
            float cost = ScreenSpace::HiddenBy(box, kinds, object) + reluctance * 0.3f +
                (ScreenSpace::IsFree(box) ? 0 : behindControl) +
                (isShown && Distance(there, before) > 1 ? 0.1f : 0) + (his && his->Overlaps(box) ? 1 : 0);
            if (cost >= least || !screen.Contains(box.Min()) || !screen.Contains(box.Max()))
                return;
            if (speaker) // Which would seem to speak.
                cost += ScreenSpace::ShareOverLarger(box, *speaker) + hiddenWhereItPoints(box, from);
            if (cost >= least)
                return;
            least = cost;
            way = there;
            side = from;
        };
        way = {};
        side = Side::Above;
        SpeechBubble::EachPlace(
            usual, [&](Rect box, float reluctance) { look(box, reluctance, Side::Above); });
        if (seen) {
            const float gap = bubble->AnchoredPosition().y * transform->WorldScale().x;
            const Rect below{usual.x, seen->y - gap - usual.height, usual.width, usual.height};
            for (const float aside : {0.0f, -0.2f, 0.2f, -0.38f, 0.38f})
                look({below.x + aside * below.width, below.y, below.width, below.height}, 1 + std::abs(aside),
                    Side::Below);
            for (const float height : {0.75f, 0.5f, 0.25f}) {
                const float y = seen->y + seen->height * height - usual.height / 2;
                look({seen->x - gap - usual.width, y, usual.width, usual.height}, 2 - height, Side::Left);
                look({seen->Max().x + gap, y, usual.width, usual.height}, 2 - height, Side::Right);
            }
        }
        if (least >= behindControl) {
            way = {0, ScreenSpace::WayOff(usual).value_or(0)};
            side = Side::Above;
        }
    }

    Vec2 way, shown; ///< From right above what speaks.
    float nextLook = 0;
    float facesHidden = 0; ///< When it last looked: it gives way at once to one that comes.
    bool isShown = false;
    Side side = Side::Above;

    DESCRIBE(SpeechPlace, Component, (bubble))
};

}
