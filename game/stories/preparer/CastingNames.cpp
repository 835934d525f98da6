#include "engine/core/RectTransform.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "framework/RunOrder.h"
#include "framework/languages/LocalizedText.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/Events.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/MerchandiseGroup.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

/// Keeps the names over those who could play the role clear of each other and of all controls. Whoever is
/// pointed at has a tag in place of its name.
class CastingNames : public Component
{
public:
    /// The names follow their props first.
    static constexpr int runOrder = RunOrder::afterCamera;

    Ref<AgentsSpawner> names; ///< Each has a bubble as its first child.
    Ref<SceneObject> tag;     ///< Its parent follows whoever is pointed at.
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
        if (!role || !names || !tag)
            return;
        title.Raise(TitleIn(*role));
        std::vector<const SceneObject*> bubbles;
        for (const SceneObject* name : names->AgentSceneObjects())
            if (name && name->ChildCount() > 0)
                bubbles.push_back(name->Child(0));
        std::ranges::sort(bubbles, {}, [](const SceneObject* bubble) { return PlaceOf(*bubble).y; });
        std::vector<Rect> taken, takenFromTag;
        for (const SceneObject* bubble : bubbles) {
            const SceneObject& name = *bubble->Parent();
            const bool isChosen = name.Get<IAgent<GameEntity>>()->Actor(Of<GameEntity>()) == chosen;
            taken.push_back(Raise(name, PlaceOf(*bubble), taken));
            if (!isChosen)
                takenFromTag.push_back(taken.back());
            if (CanvasGroup* group = bubble->Get<CanvasGroup>())
                group->Alpha(isChosen ? 0.01f : 1); // With none at all the pointer would fall through.
        }
        Raise(*tag->Parent(), PlaceOf(*tag), takenFromTag);
    }

private:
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

    static Rect PlaceOf(const SceneObject& mark) { return ScreenRectOf(*mark.Get<RectTransform>()); }
    /// As far as it takes, and tells where that is.
    static Rect Raise(const SceneObject& mark, Rect place, const std::vector<Rect>& taken)
    {
        const float up = ScreenSpace::WayOff(place, taken).value_or(0);
        mark.transform->Position(mark.transform->Position() + Vec3{0, up, 0});
        return {place.x, place.y + up, place.width, place.height};
    }

    Ref<GameEntity> chosen;

    DESCRIBE(CastingNames, Component, (names, tag, title, onlyThese), ((void(GameEntity*))Chosen))
};

}
