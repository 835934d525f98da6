#include "engine/core/Census.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/graphics/UiImage.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Moves a mark up or down off what is tagged "Control", by the shortest way that stays on the screen. It
/// follows the component that places the mark in each frame. An arrow leads from there to what the
/// control hides. A label also stays off his face and hands and off the thing that it names. Once it has been
/// read it fades where he is near, unless the thing is hidden.
class KeepClearOfControls : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<RectTransform> area;  ///< What has to stay clear.
    Ref<RectTransform> arrow; ///< Placed and switched in each frame too, and moved along.
    Ref<GameEntityHintDisplayer> label;
    Ref<CanvasGroup> fading; ///< What shows the label.

    void OnAfterFrame() override
    {
        if (!area)
            return;
        const Rect box = ScreenRectOf(*area);
        if (box.width <= 0 || box.height <= 0)
            return;
        FindPeople();
        std::optional<float> shift = FindShift(box);
        UiImage* sign = arrow ? arrow->object->Get<UiImage>().Get() : nullptr;
        if (sign && shift && std::abs(*shift) > box.height && !sign->Enabled()) {
            sign->Enabled(true);
            arrow->Eulers({0, 0, *shift > 0 ? 180.0f : 0.0f});
        }
        if (sign && sign->EnabledAndActive()) {
            const Rect below = ScreenRectOf(*arrow);
            // Between two controls there may be no room for the arrow.
            if (const auto roomier =
                    FindShift(Rect::FromMinMax(Min(box.Min(), below.Min()), Max(box.Max(), below.Max()))))
                shift = roomier;
        }
        const Rect place{box.x, box.y + shift.value_or(0), box.width, box.height};
        polite =
            MoveToward(polite, FindShift(place, people).value_or(0), box.height * 6 * Time::UnscaledDelta());
        const Vec3 way{0, shift.value_or(0) + polite, 0};
        transform->Position(transform->Position() + way);
        if (arrow && arrow->object->ActiveInHierarchy())
            arrow->Position(arrow->Position() + way);
    }

private:
    /// His face and hands, and the thing itself.
    void FindPeople()
    {
        people.clear();
        const Player* man = label && label->IsVisible() ? Player::Instance() : nullptr;
        GameEntity* thing = man ? label->TargetGameEntity() : nullptr;
        if (!thing || !thing->object->ActiveInHierarchy()) {
            shownFor = 0;
            return;
        }
        shownFor += Time::UnscaledDelta();
        const Bounds box = thing->GetCachedBoundsSafely();
        float gap = Unlimited;
        const auto add = [&](const Bounds& part) {
            if (const std::optional<Rect> seen = ScreenRects::Of(part))
                people.push_back(*seen);
        };
        for (const Rigidbody* part : {man->Body()->headRigidbody.Get(), man->Body()->handRightRigidbody.Get(),
                 man->Body()->handLeftRigidbody.Get()})
            if (part) {
                gap = std::min(gap, Distance(box.ClosestPoint(part->Position()), part->Position()));
                add({part->Position(), Vec3::One * 0.14f});
            }
        add(box);
        if (shownFor < readingTime || IsHidden(*thing, box.center))
            gap = Unlimited;
        if (fading)
            fading->Alpha(
                MoveToward(fading->Alpha(), Clamp01((gap - near) / (far - near)), Time::UnscaledDelta() * 4));
    }

    static bool IsHidden(GameEntity& thing, Vec3 middle)
    {
        const Camera* camera = Camera::Main();
        if (!camera || thing.PlayerInteractions().HasPicked())
            return false;
        const Vec3 way = middle - camera->transform->Position();
        const Hit hit = Physics::Raycast(camera->transform->Position(), way, way.Length());
        return hit.collider && GameEntity::GetFrom(hit.collider.Get()) != &thing;
    }

    std::optional<float> FindShift(Rect box, std::span<const Rect> others = {})
    {
        static const int tag = Tags::NumberOf("Control");
        const float gap = Screen::Height() / 150.0f;
        box = {box.x - gap, box.y - gap, box.width + 2 * gap, box.height + 2 * gap};
        taken.assign(others.begin(), others.end());
        for (const SceneObject* control : Census::WithTag(tag))
            if (const RectTransform* place = control->Get<RectTransform>();
                place && control->ActiveInHierarchy())
                taken.push_back(ScreenRectOf(*place));
        constexpr float hair = 0.1f; // So that they don't touch.
        // Clear of one it may lie behind another.
        shifts.assign(1, 0);
        for (const Rect& other : taken)
            if (other.x < box.Max().x && other.Max().x > box.x) {
                shifts.push_back(other.y - box.Max().y - hair);
                shifts.push_back(other.Max().y - box.y + hair);
            }
        std::ranges::sort(shifts, {}, [](float shift) { return std::abs(shift); });
        for (const float shift : shifts) {
            const Rect place{box.x, box.y + shift, box.width, box.height};
            const bool isOnScreen = place.y >= 0 && place.Max().y <= static_cast<float>(Screen::Height());
            if ((shift == 0 || isOnScreen) &&
                std::ranges::none_of(taken, [&](const Rect& other) { return other.Overlaps(place); }))
                return shift;
        }
        return std::nullopt;
    }

    static constexpr float near = 0.3f, far = 0.9f; ///< From him to the thing.
    static constexpr float readingTime = 6;

    std::vector<Rect> people;
    std::vector<Rect> taken; // These two are kept, as it looks in every frame.
    std::vector<float> shifts;
    float polite = 0; ///< How far it makes way for them.
    float shownFor = 0;

    DESCRIBE(KeepClearOfControls, Component, (area, arrow, label, fading))
};

}
