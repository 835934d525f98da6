#include "engine/core/Census.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/wiring/TransitionManager.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

namespace {

/// A good part of it, and not a corner.
bool Covers(Rect sheet, GameEntity* thing)
{
    const std::optional<Rect> seen = thing && thing->object->ActiveInHierarchy()
        ? ScreenRects::Of(thing->GetCachedBoundsSafely())
        : std::nullopt;
    return seen && sheet.Contains(seen->Center());
}

/// His head, or something that the mission still asks for.
bool HidesSomething(Rect sheet)
{
    const Player* man = Player::Instance();
    if (man && Covers(sheet, man->Entities().Head()))
        return true;
    const StoryMission* mission = GameMissionController::MissionInScene();
    if (!mission)
        return false;
    for (const Mission* line : mission->Missions()) {
        if (!line || line->Progress() >= 1)
            continue;
        for (const auto& objective : line->Objectives())
            if (objective && Covers(sheet, objective->AchieverEntity()))
                return true;
        const auto* put = line->As<MissionPlaceObject>();
        if (put && put->Destination() && Covers(sheet, put->Destination()->MyEntity()))
            return true;
    }
    return false;
}

bool IsTaken(Rect place, const SceneObject* byOthersThan)
{
    for (const SceneObject* control : Census::WithTag(Tags::NumberOf("Control")))
        if (const RectTransform* rect = control->Get<RectTransform>(); rect && control != byOthersThan &&
            control->ActiveInHierarchy() && ScreenRectOf(*rect).Overlaps(place))
            return true;
    return false;
}

}

/// Takes a sheet in the upper left corner to the right one while it lies before him, or before something that
/// its mission still asks for.
class StepsAside : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<TransitionManager> shown; ///< While this is in.
    float margin = 156;           ///< Left free at the right, for a button.
    float patience = 0.5f;
    float moveTime = 0.3f;

    void OnAfterFrame() override
    {
        RectTransform& sheet = *Get<RectTransform>();
        if (!shown || shown->State() != TransitionManager::StateTypes::In) {
            home.reset();
            return;
        }
        if (!home) {
            home = sheet.AnchoredPosition().x;
            aside = 0;
            isAside = false;
        }
        const RectTransform* screen =
            sheet.Parent() ? sheet.Parent()->object->Get<RectTransform>().Get() : nullptr;
        if (!screen)
            return;
        const float way = screen->Size().x - margin - sheet.Size().x - *home;
        const Rect here = ScreenRectOf(sheet);
        const float scale = sheet.Size().x > 0 ? here.width / sheet.Size().x : 1;
        const Rect left{here.x - aside * way * scale, here.y, here.width, here.height};
        const Rect right{left.x + way * scale, left.y, left.width, left.height};
        const bool wants = HidesSomething(left) && !HidesSomething(right) && !IsTaken(right, object);
        const bool mayStay = isAside && HidesSomething(left) && !IsTaken(right, object);
        if (wants == isAside || mayStay)
            since = Time::Now();
        else if (Time::Now() - since > patience)
            isAside = wants;
        aside = MoveToward(aside, isAside ? 1.0f : 0.0f, Time::Delta() / moveTime);
        sheet.AnchoredPosition({*home + way * aside * aside * (3 - 2 * aside), sheet.AnchoredPosition().y});
    }

private:
    std::optional<float> home;
    float aside = 0, since = 0; ///< The way that it has gone, 0 to 1.
    bool isAside = false;

    DESCRIBE(StepsAside, Component, (shown, margin, patience, moveTime))
};

/// Moves what is below it down or up the screen while a panel there would hide who could play the role that
/// is being cast, or else him, a label or something that the mission still asks for.
class StepsUp : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<RectTransform> panel;
    float lower = 0; ///< Tried first, where no control is.
    float highest = 300;
    float patience = 0.4f;
    float speed = 700;

    void OnEnable() override
    {
        if (!home)
            home = Get<RectTransform>()->AnchoredPosition().y;
    }
    void OnAfterFrame() override
    {
        if (!panel || !panel->object->ActiveInHierarchy())
            return;
        RectTransform& place = *Get<RectTransform>();
        const float wanted = FindWay();
        if (wanted == way)
            since = Time::Now();
        else if (Time::Now() - since > patience)
            way = wanted;
        const float y = MoveToward(place.AnchoredPosition().y, *home + way, speed * Time::Delta());
        place.AnchoredPosition({place.AnchoredPosition().x, y});
    }

private:
    /// The shortest that helps.
    float FindWay() const
    {
        const Rect here = ScreenRectOf(*panel);
        const float height = panel->Size().y, scale = height > 0 ? here.height / height : 1;
        const float gone = Get<RectTransform>()->AnchoredPosition().y - *home;
        const auto after = [&](float up) {
            return Rect{here.x, here.y + (up - gone) * scale, here.width, here.height};
        };
        if (lower > 0 && Hides(after(0)) && !Hides(after(-lower)) && !IsTaken(after(-lower), panel->object))
            return -lower;
        for (float up = 0; up <= highest; up += height / 2)
            if (!Hides(after(up)))
                return up;
        return 0;
    }
    static bool Hides(Rect box)
    {
        const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
        const GameMissionPreparer::Info role = preparer ? preparer->PreparingInfo() : nullptr;
        return role ? std::ranges::any_of(role->CandidateEntitiesInCurrentRoom(),
                          [box](GameEntity* thing) { return Covers(box, thing); })
                    : GameMissionController::MissionInScene() &&
                (HidesSomething(box) || HidesChest(box) || HidesLabel(box));
    }
    static bool HidesChest(Rect box)
    {
        const Player* man = Player::Instance();
        const Camera* camera = Camera::Main();
        return man && camera &&
            box.Contains(camera->WorldToScreen(man->Body()->chestRigidbody->Position()).XY());
    }
    static bool HidesLabel(Rect box)
    {
        return std::ranges::any_of(
            GameEntityHintDisplayer::AllHintDisplayers(), [box](const GameEntityHintDisplayer* label) {
                return label && label->IsVisible() && label->coreUiRectTransform &&
                    ScreenRectOf(*label->coreUiRectTransform).Overlaps(box);
            });
    }

    std::optional<float> home;
    float way = 0, since = 0;

    DESCRIBE(StepsUp, Component, (panel, lower, highest, patience, speed))
};

}
