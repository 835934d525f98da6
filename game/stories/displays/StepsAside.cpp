#include "engine/core/Census.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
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

std::optional<Rect> SeenPlace(GameEntity* thing)
{
    return thing && thing->object->ActiveInHierarchy() ? ScreenRects::Of(thing->GetCachedBoundsSafely())
                                                       : std::nullopt;
}

/// A good part of it, and not a corner.
bool Covers(Rect sheet, GameEntity* thing)
{
    const std::optional<Rect> seen = SeenPlace(thing);
    return seen && sheet.Contains(seen->Center());
}

/// How much of what the screen shows of it, 0 to 1; less where that is only an edge of it.
float PartCovered(Rect sheet, GameEntity* thing)
{
    const std::optional<Rect> seen = SeenPlace(thing);
    if (!seen)
        return 0;
    const float onScreen = ScreenRects::SharedArea(*seen, Screen::SafeArea());
    const float whole = std::min(std::max(onScreen, ScreenRects::Area(*seen) / 4), ScreenRects::Area(sheet));
    return whole > 0 ? ScreenRects::SharedArea(sheet, *seen) / whole : 0;
}

GameEntity* HisHead()
{
    const Player* man = Player::Instance();
    return man ? man->Entities().Head() : nullptr;
}

/// What the mission still asks for; good until the next call.
const std::vector<GameEntity*>& WantedThings()
{
    static std::vector<GameEntity*> things;
    things.clear();
    const auto add = [](GameEntity* thing) {
        if (thing && !std::ranges::count(things, thing))
            things.push_back(thing);
    };
    const StoryMission* mission = GameMissionController::MissionInScene();
    if (!mission)
        return things;
    for (const Mission* line : mission->Missions()) {
        if (!line || line->Progress() >= 1)
            continue;
        for (const auto& objective : line->Objectives())
            if (objective)
                add(objective->AchieverEntity());
        const auto* put = line->As<MissionPlaceObject>();
        if (put && put->Destination())
            add(put->Destination()->MyEntity());
    }
    return things;
}

bool HidesSomething(Rect sheet)
{
    return Covers(sheet, HisHead()) ||
        std::ranges::any_of(WantedThings(), [sheet](GameEntity* thing) { return Covers(sheet, thing); });
}

/// He counts for more than a thing.
float HiddenBy(Rect sheet)
{
    float hidden = 2 * PartCovered(sheet, HisHead());
    for (GameEntity* thing : WantedThings())
        hidden += PartCovered(sheet, thing);
    return hidden;
}

/// Good until the next call.
const std::vector<Rect>& ControlsBut(const SceneObject* panel)
{
    static std::vector<Rect> places;
    places.clear();
    for (const SceneObject* control : Census::WithTag(Tags::NumberOf("Control")))
        if (const RectTransform* rect = control->Get<RectTransform>();
            rect && control != panel && control->ActiveInHierarchy())
            if (const Rect box = ScreenRectOf(*rect); box.width > 0)
                places.push_back(box);
    return places;
}

bool IsTaken(Rect place, const SceneObject* byOthersThan)
{
    return std::ranges::any_of(
        ControlsBut(byOthersThan), [place](const Rect& control) { return control.Overlaps(place); });
}

/// How far a panel can go to the right before it meets another, or the edge.
float RoomToTheRight(Rect place, const SceneObject* panel, float gap)
{
    float end = Screen::SafeArea().Max().x;
    for (const Rect& control : ControlsBut(panel))
        if (control.x >= place.Max().x && control.y < place.Max().y && control.Max().y > place.y)
            end = std::min(end, control.x);
    return std::max(end - gap - place.Max().x, 0.0f);
}

}

/// Takes a sheet in the upper left corner to the right one, or else down, while it hides less there of him
/// and of what its mission still asks for.
class StepsAside : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<TransitionManager> shown; ///< While this is in.
    float lowest = 165;           ///< Left free below it.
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
            home = sheet.AnchoredPosition();
            from = gone = {};
            moved = 1;
            place = 0;
        }
        const Rect here = ScreenRectOf(sheet);
        const float scale = sheet.Size().x > 0 ? here.width / sheet.Size().x : 1;
        const Rect atHome{here.x - gone.x * scale, here.y - gone.y * scale, here.width, here.height};
        const float toRight = RoomToTheRight(atHome, object, 20 * scale) / scale;
        const float down = std::min(lowest - (here.y / scale - gone.y), 0.0f);
        const std::array<Vec2, 3> ways{Vec2{}, {toRight, 0}, {0, down}};
        // It takes more to go than to stay.
        constexpr std::array<float, 3> reluctance{0, 0.175f, 0.2f};
        int best = 0;
        float least = Unlimited;
        for (int i = 0; i < 3; ++i) {
            const Vec2 way = (ways[i] - gone) * scale;
            const Rect there{here.x + way.x, here.y + way.y, here.width, here.height};
            const float cost = HiddenBy(there) + reluctance[i] - (i == place ? 0.075f : 0);
            if (cost < least && (i == 0 || !IsTaken(there, object))) {
                least = cost;
                best = i;
            }
        }
        if (best == place)
            since = Time::Now();
        else if (Time::Now() - since > patience) {
            place = best;
            from = gone;
            moved = 0;
        }
        moved = MoveToward(moved, 1, Time::Delta() / moveTime);
        gone = from + (ways[place] - from) * (moved * moved * (3 - 2 * moved));
        sheet.AnchoredPosition(*home + gone);
    }

private:
    std::optional<Vec2> home;
    Vec2 from, gone; ///< From there.
    float moved = 1, since = 0;
    int place = 0;

    DESCRIBE(StepsAside, Component, (shown, lowest, patience, moveTime))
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
        if (wanted == way || IsOnTheWayToCast())
            since = Time::Now();
        else if (Time::Now() - since > patience)
            way = wanted;
        const float y = MoveToward(place.AnchoredPosition().y, *home + way, speed * Time::Delta());
        place.AnchoredPosition({place.AnchoredPosition().x, y});
    }

private:
    /// The view still goes to where it will stay meanwhile.
    bool IsOnTheWayToCast()
    {
        const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
        const Camera* camera = Camera::Main();
        if (!preparer || !preparer->PreparingInfo() || !camera)
            return false;
        const Vec3 last = std::exchange(lens, camera->transform->Position());
        return Distance(last, lens) > Time::Delta() * 0.2f;
    }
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
    Vec3 lens; ///< In the last frame of a casting.

    DESCRIBE(StepsUp, Component, (panel, lower, highest, patience, speed))
};

}
