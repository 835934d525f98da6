#include "engine/core/Census.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/wiring/TransitionManager.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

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
        const bool wants = HidesSomething(left) && !HidesSomething(right) && !IsTaken(right);
        const bool mayStay = isAside && HidesSomething(left) && !IsTaken(right);
        if (wants == isAside || mayStay)
            since = Time::Now();
        else if (Time::Now() - since > patience)
            isAside = wants;
        aside = MoveToward(aside, isAside ? 1.0f : 0.0f, Time::Delta() / moveTime);
        sheet.AnchoredPosition({*home + way * aside * aside * (3 - 2 * aside), sheet.AnchoredPosition().y});
    }

private:
    /// A good part of it, and not a corner.
    static bool Covers(Rect sheet, GameEntity* thing)
    {
        const std::optional<Rect> seen = thing && thing->object->ActiveInHierarchy()
            ? ScreenRects::Of(thing->GetCachedBoundsSafely())
            : std::nullopt;
        return seen && sheet.Contains(seen->Center());
    }
    static bool HidesSomething(Rect sheet)
    {
        const Player* man = Player::Instance();
        if (man && Covers(sheet, man->Entities().Head()))
            return true;
        const StoryMission* mission = GameMissionController::MissionInScene();
        if (!mission)
            return false;
        for (const Mission* line : mission->Missions())
            if (line && line->Progress() < 1)
                for (const auto& objective : line->Objectives())
                    if (objective && Covers(sheet, objective->AchieverEntity()))
                        return true;
        return false;
    }
    bool IsTaken(Rect place) const
    {
        for (const SceneObject* control : Census::WithTag(Tags::NumberOf("Control")))
            if (const RectTransform* rect = control->Get<RectTransform>(); rect && control != object &&
                control->ActiveInHierarchy() && ScreenRectOf(*rect).Overlaps(place))
                return true;
        return false;
    }

    std::optional<float> home;
    float aside = 0, since = 0; ///< The way that it has gone, 0 to 1.
    bool isAside = false;

    DESCRIBE(StepsAside, Component, (shown, margin, patience, moveTime))
};

}
