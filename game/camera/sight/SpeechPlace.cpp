#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/common/ui/ScreenRects.h"
#include "game/common/ui/SpeechBubble.h"
#include "game/entities/GameEntity.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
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
        const auto place = [&] { return spot.From(usual); };
        const auto hiddenOfFaces = [&] { return ScreenSpace::HiddenBy(place(), MustSee::AnyFace); };
        const Side before = spot.side;
        if (!isShown || Time::UnscaledNow() >= nextLook || hiddenOfFaces() > facesHidden + 0.2f ||
            (hasRoom && !ScreenSpace::IsFree(place())))
        {
            nextLook = Time::UnscaledNow() + 0.25f;
            FindSpot(usual);
            facesHidden = hiddenOfFaces();
            hasRoom = ScreenSpace::IsFree(place());
        }
        ScreenSpace::PutWords(*object, place());
        const float part = isShown && spot.side == before ? 1 - std::exp(-10 * Time::UnscaledDelta()) : 1;
        shown += (spot.way - shown) * part;
        shownAside += (spot.aside - shownAside) * part;
        isShown = true;
        transform->Position(transform->Position() + Vec3{shown.x, shown.y, 0});
        SpeechBubble::PointTail(*bubble->object, shownAside / unit, spot.side);
    }

private:
    using Side = SpeechBubble::Side;

    /// Where the words are.
    struct Spot
    {
        Vec2 way;        ///< From right above what speaks.
        float aside = 0; ///< How far their middle is to the right of their tail.
        Side side = Side::Above;

        Rect From(Rect usual) const { return {usual.x + way.x, usual.y + way.y, usual.width, usual.height}; }
    };

    static constexpr float behindControl = 100;
    struct Way
    {
        Side side;
        Vec2 out; ///< From what speaks.
        float reluctance;
    };
    static constexpr std::array<Way, 4> ways{{{Side::Above, {0, 1}, 0}, {Side::Below, {0, -1}, 0.3f},
        {Side::Left, {-1, 0}, 0.4f}, {Side::Right, {1, 0}, 0.4f}}};

    /// The thing that it belongs to, or else the piece of the house.
    SceneObject* Speaker() const
    {
        const auto label = Get<GameEntityHintDisplayer>();
        if (label)
            return label->TargetGameEntity() ? label->TargetGameEntity()->object : nullptr;
        const Room* room = RoomStorage::CurrentRoomInScene();
        SceneObject* piece = object;
        while (piece && room && piece->Parent() != room->object)
            piece = piece->Parent();
        return room ? piece : nullptr;
    }

    /// Where he would seem to speak: his cap, and right above it.
    static std::optional<Rect> OverHisHead(const SceneObject* speaker, float height)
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
    static std::optional<Vec2> Outline(const SceneObject& speaker, Rect box, Vec2 out, float along)
    {
        constexpr int steps = 24;
        constexpr float far = 30;
        const Vec2 start = box.Center() + Scale(box.Size(), out * 0.5f + Vec2{out.y, out.x} * along);
        for (int i = 0; i < steps; ++i) {
            const Vec2 point = start - Scale(box.Size(), out) * (static_cast<float>(i) / steps);
            const Ray ray = Camera::Main()->ScreenRay(point);
            const Scenery::Sight sight = Scenery::FirstAlong(ray, far);
            if (sight.renderer && sight.renderer->object->IsBelow(&speaker) &&
                !Scenery::IsBehindHim(ray, sight.distance))
                return point;
        }
        return std::nullopt;
    }

    /// Visits where the words may go so that their tail ends at the outline of what speaks, as long as that
    /// may still cost less than the best.
    static void EachBeside(const SceneObject& speaker, Rect usual, const float& least, const auto& visit)
    {
        const Ref<GameEntity> thing = speaker.Get<GameEntity>();
        const std::optional<Rect> seen = ScreenRects::Of(
            thing ? thing->GetCachedBoundsSafely() : RendererBoundsInfo(speaker.transform).GetBounds());
        if (!seen)
            return;
        constexpr float worthOfTail = 2;
        const float length = usual.height / 4;
        for (const auto& [side, out, reluctance] : ways)
            for (const float along : {0.0f, -0.2f, 0.2f}) {
                const std::optional<Vec2> end =
                    reluctance < least ? Outline(speaker, *seen, out, along) : std::nullopt;
                if (!end)
                    continue;
                const Vec2 tail = *end + (out - Vec2::One) * (length / 2);
                const float cost = reluctance + std::abs(along) * 0.3f +
                    worthOfTail * ScreenSpace::ShareOverLarger({tail.x, tail.y, length, length}, thing);
                const Vec2 way = *end + out * length + Scale(usual.Size(), out) / 2 - usual.Center();
                for (const float share : {0.0f, -0.25f, 0.25f}) { // Only above and below.
                    const float aside = share * usual.width * out.y;
                    visit(Spot{way + Vec2{aside, 0}, aside, side}, cost + std::abs(share) * 0.4f);
                }
            }
    }

    void FindSpot(Rect usual)
    {
        const SceneObject* speaker = Speaker();
        const std::optional<Rect> his = OverHisHead(speaker, usual.height);
        const Spot before = spot;
        float least = Unlimited;
        const auto consider = [&](const Spot& other, float cost) {
            constexpr unsigned kinds = MustSee::AnyFace | MustSee::Wanted | ScreenSpace::Words;
            constexpr float worthOfLimbs = 0.3f;
            const Rect box = other.From(usual), screen = Screen::SafeArea();
            cost += ScreenSpace::HiddenBy(box, kinds, object) +
                ScreenSpace::HiddenBy(box, MustSee::Limb) * worthOfLimbs +
                (ScreenSpace::IsFree(box) ? 0 : behindControl) +
                (isShown && Distance(other.way, before.way) > usual.height / 2 ? 0.1f : 0) +
                (his && his->Overlaps(box) ? 1 : 0);
            if (cost >= least || !screen.Contains(box.Min()) || !screen.Contains(box.Max()))
                return;
            if (speaker) // Which would seem to speak.
                cost += ScreenSpace::ShareOverLarger(box, speaker->Get<GameEntity>());
            if (cost < least) {
                least = cost;
                spot = other;
            }
        };
        if (speaker)
            EachBeside(*speaker, usual, least, consider);
        // Nothing of it is seen, or there is no room but on a face. On a piece of the house words may also
        // lie.
        constexpr float onFace = 2;
        const bool isOfHouse = speaker && !speaker->Get<GameEntity>();
        if (least >= (isOfHouse ? 1 : onFace))
            SpeechBubble::EachPlace(usual, [&](Rect box, float reluctance) {
                consider({box.Min() - usual.Min(), box.x - usual.x}, reluctance * 0.3f);
            });
        if (least >= behindControl) {
            const float up = ScreenSpace::WayOff(ScreenRects::Grown(usual, usual.height / 4)).value_or(0);
            spot = {{0, up}, 0, up < 0 ? Side::Below : Side::Above};
        }
    }

    Spot spot;
    Vec2 shown; ///< The way there that it has come so far.
    float shownAside = 0;
    float nextLook = 0;
    float facesHidden = 0; ///< When it last looked: it gives way at once to one that comes.
    bool isShown = false;
    bool hasRoom = true; ///< Off the controls.

    DESCRIBE(SpeechPlace, Component, (bubble))
};

}
