// While a card is played, words stay where they are read, and in its result things stay where they were.
#include "engine/core/RectTransform.h"
#include "engine/physics/Rigidbody.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/hints/GameEntityObjectiveHintDisplayer.h"
#include "tests/pilots/Insister.h"
#include <deque>

using namespace game;

namespace {

// Looks on at each step while the card is played by the base class. Words are watched during the
// mission and things during its result, and what moved wrongly is added to leaps as a line of
// text, which the test expects to be empty.
class Onlooker : public InsisterAs<CardPilot>
{
public:
    using InsisterAs::InsisterAs;

    std::string leaps;

    void Step() override
    {
        // The game moves on first, so that the places read below are those of the new frame.
        InsisterAs::Step();
        ++frame;
        if (!Camera::Main() || !GameDirector::Instance())
            return;
        if (In(Phase::DoMission)() && !RoomStorage::Instance()->IsChangingRoom())
            WatchWords();
        if (In(Phase::MissionComplete)())
            WatchThings();
        else
            things.clear();
    }

private:
    struct Moment
    {
        Vec2 place, thing;
    };
    struct Word
    {
        std::deque<Moment> last;
        // So far back that the first sight of a word counts as a gap of more than three seconds
        // and not as a return.
        int seenAt = -1000, shownFor = 0, leaptAt = 0;
    };
    struct Thing
    {
        Vec3 place, step;
    };

    /// Or at the edge, on the side where it is.
    static Vec2 SeenAt(Vec3 point)
    {
        const Rect screen = Screen::SafeArea();
        const Vec3 local = Camera::Main()->transform->PointToLocal(point);
        // A point behind the camera can't be projected sensibly, so its direction is stretched far
        // beyond the screen and brought back to the edge.
        return ScreenRects::Within(screen,
            local.z > 0.1f ? Camera::Main()->WorldToScreen(point).XY()
                           : screen.Center() + local.XY().Normalized() * 10000);
    }
    static bool IsDrawn(const RectTransform& rect)
    {
        float alpha = 1;
        // Groups fade what is below them, so their alphas multiply: two of 0.7 give 0.49, which
        // already counts as hidden.
        for (const SceneObject* object = rect.object; object; object = object->Parent())
            if (const auto group = object->Get<CanvasGroup>())
                alpha *= group->Alpha();
        return rect.object->ActiveInHierarchy() && alpha > 0.5f && ScreenRectOf(rect).height > 15;
    }

    void WatchWords()
    {
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (GameEntity* thing = label->TargetGameEntity();
                thing && label->As<GameEntityObjectiveHintDisplayer>() && label->IsVisible())
            {
                const Vec3 there = label->WayThere().value_or(thing->GetCachedBoundsSafely().center);
                Follow("the tag of " + thing->Name(), *label->coreUiRectTransform, SeenAt(there));
            }
        // These belong to no thing, so they get an empty place: any movement of theirs counts in
        // full, and their coming back isn't reported.
        for (const ScreenSpace::Control& control : ScreenSpace::Controls())
            Follow(control.object->Name(), *control.object->Get<RectTransform>(), {});
    }
    /// It may go along with its thing, slide in, or slide away.
    void Follow(const std::string& name, const RectTransform& rect, Vec2 thing)
    {
        constexpr int window = 18, second = 60;
        // Grows with the screen: 40 pixels at a height of 1080, about 27 at 720.
        const float far = 40 * static_cast<float>(Screen::Height()) / 1080;
        if (!IsDrawn(rect))
            return;
        Word& word = words[name];
        // The exchange hands out the frame of the last sight while it stores this one, so a word
        // drawn without a break has a gap of 1.
        const int gap = frame - std::exchange(word.seenAt, frame);
        if (gap > 1) {
            if (thing != Vec2() && gap < 3 * second)
                leaps += name + " vanishes and comes back\n";
            word = {{}, frame};
        }
        word.last.push_back({rect.Position().XY(), thing});
        if (word.last.size() > window)
            word.last.pop_front();
        // For its first 59 frames a word may slide in unjudged.
        if (++word.shownFor < second)
            return;
        const Moment before = word.last.front(), now = word.last.back();
        // What counts is how much farther the word went than its thing within the window. At a
        // height of 1080, 60 pixels against 30 pass, while 60 against 10 are a leap.
        if (Distance(now.place, before.place) - Distance(now.thing, before.thing) > far && !word.leaptAt)
            word.leaptAt = frame;
        // Reported only if the word is still drawn more than 30 frames later. One that was sliding
        // away has gone by then and is never reported.
        if (word.leaptAt && frame - word.leaptAt > second / 2) {
            leaps += name + " leaps\n";
            word = {{}, frame};
        }
    }

    void WatchThings()
    {
        constexpr float far = 0.1f;
        for (GameEntity* thing : GameEntityStorage::ActiveAll()) {
            // The man and what hangs on him may move as they like.
            if (!thing || thing->GetAbove<Player>())
                continue;
            // The heaviest body stands for a thing of several parts, whose own transform needn't
            // follow them.
            const Rigidbody* body = thing->PhysicsInfo().GetRigidbodyWithMaxMass();
            const Vec3 place = body ? body->Position() : thing->transform->Position();
            // A thing seen for the first time is entered with its present place, so its step is
            // zero and can't be a leap.
            const auto [known, isNew] = things.try_emplace(thing, place);
            const Vec3 step = place - known->second.place, before = known->second.step;
            // The smaller of the step and its change must be large. Falling by 0.30 after 0.28
            // changes by only 0.02 and passes, as does a sudden stop, whose step is 0. A jump of
            // 0.5 from rest gives 0.5 both ways and is reported.
            if (std::min(step.Length(), Distance(step, before)) > far) // What falls went as far then.
                leaps += thing->Name() + " leaps in the result\n";
            known->second = {place, step};
        }
    }

    int frame = 0;
    std::map<std::string, Word> words;
    std::map<const GameEntity*, Thing> things;
};

}

TEST(Calm, NothingLeapsWhileACardIsPlayedAndInItsResult)
{
    for (const auto& [story, card] : {std::pair{"Aunt", "tidy"}, {"Marrow", "sheep"}}) {
        SCOPED_TRACE(card);
        Onlooker he(story);
        ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
        EXPECT_TRUE(he.Plays(card));
        EXPECT_EQ(he.leaps, "");
    }
}
