// Wherever the player looks, a label names its own thing: it lies beside it, or waits at the edge of the
// picture with an arrow that leads there.
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "framework/wiring/TransitionManager.h"
#include "game/common/ui/ControlsOnScreen.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "tests/pilots/Foreigner.h"

using namespace game;

namespace {

struct Tally
{
    int beyond = 0, overHim = 0, overOthers = 0, needless = 0;
    float worstArrow = 0; ///< Degrees.
    std::string told;
};

class LabelReader : public Foreigner
{
public:
    LabelReader(const std::string& story, Tally& tally)
        : Foreigner({LocalizationLanguageTypes::English, Gear::Pad}, story), tally(tally)
    {}

    void ReadLabels(const std::string& where)
    {
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (GameEntity* thing = label->IsVisible() ? label->TargetGameEntity() : nullptr;
                thing && label->behindOtherHintTransition && !label->behindOtherHintTransition->IsStateOut())
                Judge(*label, *thing, where);
    }

private:
    /// What one could take for the thing that a label names: much of the label lies on it.
    static GameEntity* ThingBehind(Rect label)
    {
        std::map<GameEntity*, int> hits;
        for (int i = 0; i < 15; ++i) {
            const Vec2 part{(static_cast<float>(i % 5) + 0.5f) / 5, (static_cast<float>(i / 5) + 0.5f) / 3};
            const Ray ray = Camera::Main()->ScreenRay(label.Min() + Scale(label.Size(), part));
            const Hit hit = Physics::Raycast(ray.origin, ray.direction, 30);
            GameEntity* thing = hit.collider ? GameEntity::GetFrom(hit.collider.Get()) : nullptr;
            if (thing && ++hits[thing] == 5) // Nobody takes it for the name of a wall, a rug or a bed.
                if (const auto seen = ScreenRects::Of(thing->GetBoundsSafely());
                    seen && seen->width < Screen::SafeArea().width * 0.4f)
                    return thing;
        }
        return nullptr;
    }

    void Judge(const GameEntityHintDisplayer& label, GameEntity& thing, const std::string& where)
    {
        const Camera& camera = *Camera::Main();
        const RectTransform* arrow = nullptr;
        for (const UiImage* image : label.GetAllBelow<UiImage>(false))
            arrow = image->Name() == "Way" && image->EnabledAndActive() ? image->Get<RectTransform>().Get()
                                                                        : arrow;
        const bool isHere = label.gameEntityWaypoint->Enabled(); // Else it leads to another room.
        const Vec3 middle =
            isHere ? thing.GetBoundsSafely().center : label.gameEntityWaypoint->transform->Position();
        const Vec2 target = camera.WorldToScreen(middle).XY();
        const std::optional<Rect> seen = ScreenRects::Of(thing.GetBoundsSafely());
        if (camera.PixelRect().Contains(target)) {
            const bool isWhole = seen && seen->Max().y < camera.PixelRect().height;
            tally.needless +=
                arrow && isHere && isWhole && !ControlsOnScreen::Cover({target.x, target.y, 1, 1});
            return;
        }
        if (isHere && seen && seen->Overlaps(camera.PixelRect()))
            return;
        ++tally.beyond;
        EXPECT_TRUE(arrow) << thing.Name() << where;
        if (!arrow)
            return;
        const Vec3 local = camera.transform->PointToLocal(middle);
        const Vec2 way = local.z < 0.1f ? local.XY() : target - Middle(*arrow->object);
        tally.worstArrow = std::max(tally.worstArrow, Angle(way, (arrow->Rotation() * Vec3::Up).XY()));
        const Rect place = ScreenRectOf(*label.coreUiRectTransform);
        if (GameEntity* other = ThingBehind(place); other && other != &thing) {
            ++(Players::IsPlayerEntity(other) ? tally.overHim : tally.overOthers);
            tally.told += Strings::Format("{0} over {1}{2}\n", thing.Name(), other->Name(), where);
        }
    }

    Tally& tally;
};

}

TEST(Labels, OfWhatIsOffTheScreenPointThereAndSeemToNameNothingElse)
{
    Tally tally;
    for (const char* story : InEachLanguage::stories) {
        LabelReader he(story, tally);
        ASSERT_TRUE(he.GoToTheCards());
        for (StoryMissionDesign* card : he.Deck().AllStoryMissionDesigns()) {
            if (card->Name() == "good" || card->Name() == "bad")
                continue;
            ASSERT_TRUE(he.GoToTheCards() && he.Cast(card));
            he.Wait(2);
            he.ReadLabels(" in " + card->Name());
            for (const float side : {-1.0f, 1.0f}) {
                he.Axis(PadAxis::RightX, side);
                he.Wait(1.5f);
                he.Axis(PadAxis::RightX, 0);
                he.ReadLabels(" beside " + card->Name());
                he.Tap(PadButton::RightStick);
                he.Wait(1);
            }
            he.Hold(PadButton::Up);
            he.Wait(2);
            he.Hold(PadButton::Up, false);
            he.ReadLabels(" near " + card->Name());
            he.Tap(PadButton::RightStick);
            for (Mission* child : GameMissionController::MissionInScene()->Missions())
                child->ForceComplete();
            ASSERT_TRUE(he.GoOn(he.In(StoryPilot::Phase::MissionComplete)) &&
                he.GoOn(std::not_fn(he.In(StoryPilot::Phase::MissionComplete))));
            he.Points().Time(0);
        }
    }
    EXPECT_GT(tally.beyond, 40);
    EXPECT_LT(tally.worstArrow, 5);
    EXPECT_EQ(tally.overHim, 0);
    EXPECT_EQ(tally.needless, 0);
    EXPECT_LE(tally.overOthers, tally.beyond / 6)
        << "beside the edge of a wardrobe there may be no room, and close up a lamp fills the picture\n"
        << tally.told;
}

TEST(Labels, OfTheCeilingLampHangsOverNoOtherLamp)
{
    Tally tally;
    LabelReader he("Morning", tally);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("good")));
    he.Wait(2);
    const GameEntity* pendant = he.Prop("fixture_pendant");
    const std::optional<Rect> lamp = ScreenRects::Of(he.Prop("2_lamp")->GetBoundsSafely());
    ASSERT_TRUE(lamp);
    int labels = 0;
    for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
        if (label->IsVisible() && label->TargetGameEntity() == pendant) {
            const Rect place = ScreenRectOf(*label->coreUiRectTransform);
            EXPECT_TRUE(place.x > lamp->Max().x || place.Max().x < lamp->x) << ToText(place) << ToText(*lamp);
            ++labels;
        }
    EXPECT_EQ(labels, 1);
}
