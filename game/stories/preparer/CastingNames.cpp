#include "engine/core/RectTransform.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "framework/RunOrder.h"
#include "framework/languages/LocalizedText.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/Events.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/common/ui/SpeechBubble.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/MerchandiseGroup.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

/// Keeps the names over those who could play the role clear of each other and of all controls. Whoever is
/// pointed at has a ring around it, and its name on a tag beside the ring.
class CastingNames : public Component
{
public:
    /// The names follow their props first.
    static constexpr int runOrder = RunOrder::afterCamera;

    Ref<AgentsSpawner> names; ///< Each has a bubble as its first child, and that a tail as its last.
    Ref<RectTransform> ring, tag;
    StringEvent title; ///< What whoever is pointed at would be called in the role, or who else could play it.
    LocalizedText onlyThese;

    GameEntity* Chosen() const { return chosen; }
    /// It stays while the player is asked whether to keep it.
    void Chosen(GameEntity* value)
    {
        const PropPlacer* placer = PropPlacer::Instance();
        if (value || !placer || !placer->IsConfirming())
            chosen = value;
    }

    void OnAfterFrame() override
    {
        const GameMissionPreparer* preparer = Get<GameMissionPreparer>();
        const auto role = preparer ? preparer->PreparingInfo() : nullptr;
        if (!role || !names || !ring || !tag)
            return;
        title.Raise(TitleIn(*role));
        static std::vector<Name> all; // Kept for its memory.
        FindNames(all);
        for (Name& name : all)
            Place(name, all);
        if (tag->object->ActiveInHierarchy())
            PlaceTag(all);
        for (const Name& name : all)
            Show(name);
    }

private:
    struct Name
    {
        RectTransform* label;
        RectTransform* bubble;
        GameEntity* prop;
        Rect home;                 ///< Right above the prop.
        Rect seen;                 ///< The prop itself.
        std::optional<Rect> place; ///< Where nothing covers it.
    };

    std::string TitleIn(const GameMissionPreparer::StoryHashtagPrepareInfo& role) const
    {
        const PropPlacer* placer = PropPlacer::Instance();
        const bool isRefused = placer && placer->IsPreviewing() && !placer->CanPlace();
        for (const GameEntityObjectiveSingleDesign& level : role.objectiveDesign->DesignsByPriority())
            if (const MerchandiseGroup* group = level.merchDesign.merchRequirement.merchandiseGroup;
                group && isRefused && !role.IsFreeChoice)
                return Strings::Format(onlyThese.ToString(), group->Title());
        return role.soleRequiredStoryHashtag->As<NoteHashtag>()->GetTitleFor(chosen.Get());
    }

    static float PixelsPerUnit(const RectTransform& rect)
    {
        return ScreenRectOf(rect).width / std::max(rect.Size().x, 1.0f);
    }

    /// From the lowest on the screen to the highest.
    void FindNames(std::vector<Name>& found) const
    {
        found.clear();
        for (const SceneObject* label : names->AgentSceneObjects()) {
            const IAgent<GameEntity>* agent = label ? label->Get<IAgent<GameEntity>>().Get() : nullptr;
            if (!agent || label->ChildCount() == 0)
                continue;
            auto* bubble = label->Child(0)->Get<RectTransform>().Get();
            GameEntity* prop = agent->Actor(Of<GameEntity>());
            const std::optional<Rect> seen =
                prop ? ScreenRects::Of(prop->GetCachedBoundsSafely()) : std::nullopt;
            found.push_back({label->Get<RectTransform>(), bubble, prop, ScreenRectOf(*bubble),
                seen.value_or(Rect()), std::nullopt});
        }
        std::ranges::sort(found, {}, [](const Name& name) { return std::pair(name.home.y, name.home.x); });
    }

    static Rect KeepOnScreen(Rect box)
    {
        const Rect screen = Screen::SafeArea();
        box.x = std::max(screen.x, std::min(box.x, screen.Max().x - box.width));
        box.y = std::max(screen.y, std::min(box.y, screen.Max().y - box.height));
        return box;
    }

    /// Rather off than on somebody else.
    void Place(Name& name, const std::vector<Name>& all) const
    {
        Rect best = KeepOnScreen(name.home);
        float least = Unlimited;
        SpeechBubble::EachPlace(name.home, [&](Rect place, float reluctance) {
            const Rect box = KeepOnScreen(place);
            float cost = reluctance + ScreenSpace::HiddenBy(box, MustSee::AnyFace);
            for (const Name& other : all)
                if (other.prop != name.prop)
                    cost += 4 * ScreenSpace::ShareHidden(other.seen, box);
            if (cost < least && IsFree(box, all)) {
                least = cost;
                best = box;
            }
        });
        name.place = best;
    }
    bool IsFree(Rect box, const std::vector<Name>& all) const
    {
        const float shadow = box.height * 0.1f;
        box = {box.x + shadow, box.y + shadow, box.width - 2 * shadow, box.height - 2 * shadow};
        return ScreenSpace::IsFree(box) && std::ranges::none_of(all, [&](const Name& other) {
            return other.place && other.place->Overlaps(box);
        });
    }

    /// Beside the ring, or beside the thing itself once the ring is gone, where it covers least. The names
    /// stay, as a finger may be on one.
    void PlaceTag(const std::vector<Name>& all) const
    {
        constexpr Vec2 sides[] = {{1, 0}, {1, 0.5f}, {1, -0.5f}, {-1, 0}, {-1, 0.5f}, {-1, -0.5f}, {0, 1},
            {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}, {0, 1.6f}, {0, -1.6f}, {1, 1.6f}, {-1, 1.6f}};
        const std::optional<Rect> seen = ring->object->ActiveInHierarchy() || !chosen
            ? std::nullopt
            : ScreenRects::Of(chosen->GetCachedBoundsSafely());
        const Rect around = seen.value_or(ScreenRectOf(*ring)), box = ScreenRectOf(*tag);
        const float gap = ScreenRectOf(*ring).width * 0.12f;
        const Vec2 away = (around.Size() + box.Size()) * 0.5f + Vec2{gap, gap};
        Vec2 best = around.Center();
        float least = Unlimited;
        for (const Vec2 side : sides) {
            const Vec2 corner = around.Center() + Scale(side, away) - box.Size() / 2;
            const Rect place = KeepOnScreen({corner.x, corner.y, box.width, box.height});
            float covered = ScreenSpace::ShareHidden(around, place) +
                ScreenSpace::HiddenBy(place, MustSee::AnyFace) + (ScreenSpace::IsFree(place) ? 0 : 3);
            for (const Name& name : all)
                if (name.prop != chosen)
                    covered += ScreenSpace::ShareHidden(*name.place, place) +
                        ScreenSpace::ShareHidden(name.seen, place);
            if (covered < least) {
                least = covered;
                best = place.Center();
            }
        }
        const Vec2 way = best - box.Center();
        tag->Position(tag->Position() + Vec3{way.x, way.y, 0});
    }
    void Show(const Name& name) const
    {
        const Vec2 way = name.place->Min() - name.home.Min();
        name.label->Position(name.label->Position() + Vec3{way.x, way.y, 0});
        SpeechBubble::PointTail(*name.bubble->object, way.x / PixelsPerUnit(*name.bubble));
        if (CanvasGroup* group = name.bubble->object->Get<CanvasGroup>())
            group->Alpha(name.prop == chosen ? 0.01f : 1); // With none at all the pointer would fall through.
    }

    Ref<GameEntity> chosen;

    DESCRIBE(CastingNames, Component, (names, ring, tag, title, onlyThese), ((void(GameEntity*))Chosen))
};

}
