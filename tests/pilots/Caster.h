/*
 * Brings a game to the point where a card asks for a prop for one of its roles, then points at
 * props, sticks the choice on or goes back, with whichever gear the visitor has. GoToTheCards
 * comes first, then Choose; PointAt, StickOn and GoBack work on the preview that Choose waits for,
 * and PointedAt reads back what it has found. The class has no fields of its own: each answer is
 * read anew from the scene, so a step must have settled before the next one looks.
 */
#pragma once
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/preparer/GameMissionPreparer.h"
#include "tests/pilots/Visitor.h"

namespace game {

/// A visitor who casts roles, and looks whether he can read who is to be had.
class Caster : public Visitor
{
public:
    using Visitor::Visitor;

    static PropPlacer& Placer() { return *PropPlacer::Instance(); }
    static GameMissionPreparer::Info Role() { return GameMissionPreparer::InScene()->PreparingInfo(); }
    // False while the room changes, so waiting for it after a door or a button also waits out the
    // change.
    static bool IsAsked()
    {
        return Role() && Placer().IsPreviewing() && !RoomStorage::Instance()->IsChangingRoom();
    }

    /// By way of the first house that is offered, or another.
    bool GoToTheCards(int house = 0)
    {
        // The wait of up to a second in the condition paces the presses and ends the loop as soon
        // as the cards are there.
        for (int presses = 0; presses < 60 && !Until(In(Phase::MissionSelect), 1); ++presses) {
            if (In(Phase::Deco)())
                Points().Prop(0);
            // House 0 is taken as it stands. For 2, a pointer touches the child with index 2,
            // while buttons press Right twice. Then it is set to 0, so that later rounds don't
            // move the choice again.
            if (house > 0 && Widget("Move in")) {
                if (CanPoint())
                    Touch(Middle(*Shown("Houses")->Child(house)));
                else
                    for (int i = 0; i < house; ++i)
                        Press(PadButton::Right, "Right");
                house = 0;
            }
            // With a pointer, only the first of these names that is found gets touched in a round,
            // as the screen may change after it.
            if (!CanPoint())
                Press(PadButton::South, "Return");
            else
                for (const char* name : {"Move in", "Pillow", "Done"})
                    if (const SceneObject* button = Widget(name)) {
                        Touch(Middle(*button));
                        break;
                    }
        }
        return In(Phase::MissionSelect)();
    }
    static StoryMissionDesign* Card(std::string_view name)
    {
        const auto cards = StoryMissionDesignStorage::OfCurrentStory()->AllStoryMissionDesigns();
        // The name must belong to a card of the current story, since the result is dereferenced
        // unchecked.
        return *std::ranges::find(cards, name, [](const auto& card) { return card->Name(); });
    }
    /// Whether it is dealt or not.
    bool Choose(StoryMissionDesign* card)
    {
        GameMissionController::Instance()->SetupStoryMissionDesign(card);
        MissionWishList::Instance()->OnSelect.Raise();
        GameDirector::Instance()->GotoState(Phase::PrepareMission);
        // The question must come within ten seconds and then hold for half a second; a preview
        // that drops out sooner counts as a failure.
        return Until(IsAsked, 10) && !Until(std::not_fn(IsAsked), 0.5f);
    }

    static GameEntity* PointedAt()
    {
        const GameEntity* sticker = Placer().ActivePropPlacerObject()->PlacingEntity();
        // Null also when no sticker is being placed, so it can be compared with a prop at any time
        // during the preview.
        return sticker ? sticker->Get<DecoToolForGameEntity>()->DetectedEntity() : nullptr;
    }
    /// By the buttons for that, or where it is shown: at the door of its room, and at its name.
    bool PointAt(GameEntity* prop)
    {
        if (!CanPoint()) {
            // Enough for two rounds of the candidates and two presses more: with 5 of them, at
            // most 12. Each press may lead to another room, hence the wait for the question.
            for (size_t i = 0; i < 2 * Role()->CandidateEntities().size() + 2 && PointedAt() != prop; ++i) {
                Press(PadButton::Right, "Right");
                Until(IsAsked, 5);
                Wait(0.1f);
            }
            return PointedAt() == prop;
        }
        // A prop can only be pointed at in the room that is shown, so the way there comes first:
        // the offered door whose agent stands for the prop's room.
        if (Room* room = prop->OwnerRoom(); room != RoomStorage::CurrentRoomInScene()) {
            for (Selectable* door : Scenes::FindAll<Selectable>())
                if (const IAgent<Room>* way = door->GetAbove<IAgent<Room>>().Get();
                    way && way->Actor(Of<Room>()) == room && IsOffered(*door))
                {
                    Touch(Middle(*door->object));
                    break;
                }
            Until(IsAsked, 5);
            Wait(0.3f);
        }
        const SceneObject* name = NameOf(prop);
        if (!name)
            return PointAtWhatIsSeenOf(prop);
        // The name's middle is measured again for each of the five tries, so a name that moves
        // with the view is followed.
        for (int i = 0; i < 5; ++i) // The view may still be on its way.
            PointAt(Middle(*name));
        return PointedAt() == prop;
    }
    void PointAt(Vec2 at)
    {
        // Fingers have no hover and must touch to point. Otherwise the script gets one move; the
        // doubled braces come out single, as in "- {frame: 1, move: [120, 80]}".
        if (gear == Gear::Fingers)
            Touch(at);
        else
            Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
        Wait(0.3f);
    }
    /// Where anything will do, no names are shown.
    bool PointAtWhatIsSeenOf(GameEntity* prop)
    {
        constexpr int steps = 4;
        const Bounds box = prop->GetBoundsSafely();
        // Counts through a grid of 4 x 4 x 4 points, x fastest. Steps 0 to 3 become -0.9, -0.3,
        // 0.3 and 0.9 of the extents, so the points stay inside the box. For i = 27 the steps are
        // 3, 2, 1, which gives 0.9, 0.3, -0.3.
        for (int i = 0; i < steps * steps * steps; ++i) {
            const Vec3 part(i % steps, i / steps % steps, i / steps / steps);
            const Vec3 point =
                box.center + Scale(box.extents, part * (1.8f / (steps - 1)) - Vec3::One * 0.9f);
            PointAt(Camera::Main()->WorldToScreen(point).XY());
            if (PointedAt() == prop)
                return true;
        }
        return false;
    }
    void StickOn()
    {
        // The button goes up a few frames after it went down, so the click spans several frames.
        if (gear == Gear::Mouse)
            Play("- {frame: 1, mouse: 0, state: down}\n- {frame: 5, mouse: 0, state: up}");
        else if (gear == Gear::Fingers)
            Touch(Middle(*Widget("Place")));
        else
            Press(PadButton::South, "Return");
        // Ends without a word if no confirmation comes within a second; the caller has to look for
        // himself.
        Until([] { return Placer().IsConfirming(); }, 1);
    }
    /// While he is asked, or back to the cards.
    void GoBack(const char* hint)
    {
        // The hint is only needed with a pointer, and must then be on the screen, as Shown throws
        // otherwise.
        if (CanPoint()) {
            Wait(0.5f); // A flurry of clicks does nothing.
            Touch(Middle(*Shown(hint)));
            Wait(0.2f);
        } else
            Press(PadButton::East, "Backspace");
    }
    static SceneObject* Shown(std::string_view name)
    {
        for (RectTransform* rect : Scenes::FindAll<RectTransform>())
            if (rect->Name() == name)
                return rect->object;
        // Throws instead of returning null, so that callers can go on from the result without a
        // check.
        throw std::runtime_error(std::string(name) + " isn't shown");
    }

    static std::vector<SceneObject*> Names()
    {
        std::vector<SceneObject*> names;
        for (const SceneObject* pin : Shown("Pins")->Get<AgentsSpawner>()->AgentSceneObjects())
            names.push_back(pin->Child(0));
        return names;
    }
    static SceneObject* NameOf(GameEntity* prop)
    {
        // Null if no name stands for the prop; PointAt then searches the prop's box instead.
        for (SceneObject* name : Names())
            if (name->GetAbove<IAgent<GameEntity>>()->Actor(Of<GameEntity>()) == prop)
                return name;
        return nullptr;
    }
    /// What can't be read for something else.
    static std::string Covered()
    {
        std::vector<std::pair<std::string, Rect>> signs;
        const auto add = [&signs](const SceneObject* sign) {
            Rect box = ScreenRectOf(*sign->Get<RectTransform>());
            // Each sign is shrunk by 12% of its height on every side, so that edges may touch: 200
            // by 50 becomes 188 by 38.
            const float shadow = box.height * 0.12f;
            signs.emplace_back(sign->GetBelow<UiText>()->Text(),
                Rect{box.x + shadow, box.y + shadow, box.width - 2 * shadow, box.height - 2 * shadow});
        };
        // Names that are still fading, or faded out, are left out.
        for (const SceneObject* name : Names())
            if (name->Get<CanvasGroup>()->Alpha() == 1)
                add(name);
        add(Shown("Tag"));
        add(Shown("Question"));
        std::string covered;
        // Compares each pair once, the later sign with the earlier. The text stays empty if no two
        // overlap.
        for (size_t i = 0; i < signs.size(); ++i)
            for (size_t k = 0; k < i; ++k)
                if (signs[i].second.Overlaps(signs[k].second))
                    covered += signs[i].first + " on " + signs[k].first + "; ";
        return covered;
    }
};

}
