// Whoever bins all that he may still finds something for every role, and an ending.
#include "engine/ui/widgets/Button.h"
#include "framework/wiring/states/GoFsmState.h"
#include "game/decoration/placer/PropPlacer.h"
#include "tests/pilots/StagedPilot.h"

using namespace game;

namespace {

// Works through the game's own controls: Belongings lists the targets, MayBin and IsBinning read
// the scene to tell what he can do just now, and ClickOn turns a place in the room into mouse
// input.
class Vandal : public StagedPilot
{
public:
    using StagedPilot::StagedPilot;

    static std::vector<Ref<GameEntity>> Belongings()
    {
        std::vector<Ref<GameEntity>> props = GameEntityStorage::All();
        std::erase_if(props, [](GameEntity* prop) { return !prop || !prop->isPlaceable; });
        return props;
    }

    /// With the mouse, room by room. The small things go first, so that furniture has to take the roles.
    void BinAllHeMay()
    {
        Wait(2);
        if (!MayBin())
            return;
        // Extents are half sizes, so this limits half the diagonal: a cube with sides of 1 has
        // 0.87, is spared in the first round and goes in the second. The last limit comes twice,
        // as a second try at what is left.
        for (const float largest : {0.7f, 1.3f, 9.0f, 9.0f})
            for (int room = 0; room < 4 && MayBin(); ++room) {
                // The list is taken before the clicks in this room, so each prop is checked again
                // when its turn comes.
                for (const Ref<GameEntity>& prop : Belongings())
                    if (prop && prop->object->ActiveInHierarchy() && MayBin() &&
                        prop->GetBoundsSafely().extents.Length() < largest)
                        ClickOn(At(prop)());
                Tap(PadButton::RightTrigger), Wait(1);
            }
        for (int i = 0; i < 4 && PropPlacer::Instance()->IsWorking(); ++i)
            Tap(PadButton::East);
    }

private:
    static bool MayBin()
    {
        return std::ranges::any_of(
            Scenes::FindAll<Button>(), [](Button* button) { return button->Name() == "Bin"; });
    }
    static bool IsBinning()
    {
        return std::ranges::any_of(Scenes::FindAll<framework::GoFsmState>(),
            [](const framework::GoFsmState* mode) { return mode->Name() == "Bin"; });
    }
    /// What lies below a button has that pressed instead, which may choose another tool.
    void ClickOn(Vec3 point)
    {
        // Gives up after eight presses, so a tool that never turns up can't hang the test.
        for (int presses = 0; presses < 8 && !IsBinning(); ++presses)
            Tap(PadButton::Down);
        const Vec3 at = Camera::Main()->WorldToScreen(point);
        // Doubled braces come out as single ones. The pointer arrives nine frames before the
        // click.
        Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 10, mouse: 0}}", at.x, at.y));
        Wait(0.7f);
    }
};

}

TEST(BinnedHouse, StillLeadsToAnEndingWithoutAWarning)
{
    const LogRecorder log;
    Vandal he("Aunt");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn));
    ASSERT_TRUE(he.Plays("tidy"));
    for (const char* card : {"biscuits", "talk", "picture", "dog", "tea", "low"}) {
        SCOPED_TRACE(card);
        if (Vandal::In(GameDirectorStateType::Deco)()) { // Not after a rest.
            he.BinAllHeMay();
            EXPECT_GE(Vandal::Belongings().size(), 6u);
            EXPECT_LE(Vandal::Belongings().size(), 8u) << "one or two may hide behind a fixture";
        }
        ASSERT_TRUE(he.Plays(card));
    }
    // The points choose the last card: 15 lead to good, 14 to bad.
    ASSERT_TRUE(he.Plays(Vandal::Points().Goal() >= 15 ? "good" : "bad"));
    EXPECT_TRUE(Vandal::In(GameDirectorStateType::Ending)());
    EXPECT_EQ(Vandal::Complaints(log), "");
}
