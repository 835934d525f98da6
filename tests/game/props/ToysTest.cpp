// The rules of the toys' components, by themselves. tests/play/FittingsTest.cpp plays with them in the house.
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Material.h"
#include "engine/rendering/Renderer.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/props/phone/MediaButton.h"
#include "game/props/phone/PhoneAppIconBreeder.h"
#include "game/props/phone/PhoneSocialBlock.h"
#include "game/props/puzzles/PuzzleLock.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

/// Writes down what it is told, and at which tenth of a second.
class ToyDiary : public Component
{
public:
    std::string entries;

    void Note(const std::string& what)
    {
        // Tenths of a second hide the length of a frame: 2.99 s is written as 30.
        entries += Strings::Format("{0}@{1} ", what, RoundToInt(Time::Now() * 10));
    }

    DESCRIBE(ToyDiary, Component, (), (Note))
};

/// In its scene, <x> is an event that notes x in the diary.
class ToyGame : public TestGame
{
public:
    // The diary is part of the scene text, so that the events of the toys can name it as their
    // target.
    explicit ToyGame(const std::string& objects)
        : TestGame("- {name: Diary, id: diary, components: [ToyDiary]}\n" + WithNotes(objects))
    {
        EXPECT_TRUE(hasBegun);
    }

    // Takes a time on the game's clock, not a length, and may pass it by part of a frame.
    void Until(float time)
    {
        while (Time::Now() < time)
            Frames();
    }
    template<class... Value>
    static void Call(std::string_view name, std::string_view operation, Value... value)
    {
        Send(Find(name), operation, value...);
    }
    // Empties the diary, so the next reading holds just what is new.
    static std::string Diary() { return std::exchange(Get<ToyDiary>("Diary")->entries, {}); }

private:
    // Turns "<a>" into "[{target: $diary/ToyDiary, call: Note, value: a}]". Each angle bracket is
    // replaced, so the scene texts can use them for nothing else.
    static std::string WithNotes(const std::string& objects)
    {
        std::string text;
        for (char letter : objects)
            text += letter == '<' ? "[{target: $diary/ToyDiary, call: Note, value: "
                : letter == '>'   ? "}]"
                                  : std::string(1, letter);
        return text;
    }
};

}

TEST(HiddenTrigger, AWaveRunsAlongItsChainAndWaitsWhileTheRoomIsOff)
{
    ToyGame game(R"(
- name: Room
  children:
  - {name: A, components: [SphereCollider: {radius: 1.1, isTrigger: true}, HiddenTrigger: {onReveal: <a>}]}
  - {name: B, position: [2, 0, 0], components: [SphereCollider: {radius: 1.1, isTrigger: true}, BoxCollider: {size: [2, 1, 1], isTrigger: true}, HiddenTrigger: {onReveal: <b>}]}
  - {name: C, position: [4, 0, 0], components: [SphereCollider: {radius: 1.1, isTrigger: true}, HiddenTrigger: {onReveal: <c>}]}
  - {name: Apart, position: [9, 0, 0], components: [SphereCollider: {isTrigger: true}, HiddenTrigger: {onReveal: <apart>}]}
)");
    // Neighbours stand 2 apart and their spheres reach 1.1 + 1.1 = 2.2, so each touches the next,
    // while Apart touches none. The wave needs a second for each step. B has two colliders and is
    // still revealed once.
    game.Until(1);
    game.Call("A", "Reveal");
    game.Until(2.48f);
    // C is due at 3 s, and 0.52 s are left when the room goes off. They are waited out after its
    // return at 10 s, which gives 10.52 s, written as 105.
    game.Find("Room")->Active(false);
    game.Until(10);
    game.Find("Room")->Active(true);
    game.Until(12);
    EXPECT_EQ(game.Diary(), "a@10 b@20 c@105 ");
    EXPECT_FALSE(game.Find("C"));
}

TEST(ComboAccumulator, ItsWindowRunsFromTheStartAndMovesWithAddsAndInterruptions)
{
    ToyGame game("- {name: Combo, components: [ComboAccumulator: {targetComboNum: 3, OnComboFull: <full>, "
                 "OnComboCancled: <over>}]}");
    game.Until(1);
    game.Call("Combo", "Accumulate");
    game.Call("Combo", "Interupted");
    game.Until(10);
    game.Call("Combo", "Accumulate");
    game.Until(20);
    // Three adds without a frame between them fill the combo at once. The two adds before 18 s
    // fell short of three, so that window ended as cancelled.
    for (int i = 0; i < 3; ++i)
        game.Call("Combo", "Accumulate");
    game.Until(21);
    EXPECT_EQ(game.Diary(), "over@180 full@200 ");
}

TEST(DizzyEffecter, CountsNoHitsDuringASpellAndGetsUsedToThem)
{
    ToyGame game("- {name: Lamp, components: [DizzyEffecter: {dizzyKeepTime: 1.5, OnDizzyStart: <reels>}]}");
    // One hit comes each second and the third starts a spell. The spell from 3 to 4.5 s swallows
    // the hit at 4, so 5, 6 and 7 make the next one. After the third spell the same count of hits
    // no longer does it, and 15 s passes quietly.
    for (int second = 1; second <= 20; ++second) {
        game.Until(static_cast<float>(second));
        game.Call("Lamp", "GetHitDamage");
    }
    EXPECT_EQ(game.Diary(), "reels@30 reels@70 reels@110 ");
}

TEST(PillowSqueezer, ASqueezePutsOffTheBounceAndNoneCountsDuringIt)
{
    ToyGame game("- {name: Pillow, components: [Rigidbody: {useGravity: false}, PillowSqueezer: {onSqueeze: "
                 "<squeezed>, onReleaseStart: <bounces>, onReleaseEnd: <rests>}]}");
    // The bounce comes 3 s after the last squeeze: the one at 3 s moves it from 4 to 6 s. The
    // bounce lasts until 9 s, so the squeeze at 7 s leaves no note.
    for (float time : {1.0f, 3.0f, 7.0f}) {
        game.Until(time);
        game.Call("Pillow", "Squeeze", 0.6f);
    }
    game.Until(10);
    EXPECT_EQ(game.Diary(), "squeezed@10 squeezed@30 bounces@60 rests@90 ");
    // Without gravity the pillow keeps the speed that the bounce gave it.
    EXPECT_NEAR(game.Get<Rigidbody>("Pillow")->Velocity().y, 4, 0.01f);
}

TEST(Toys, ThatLackWhatTheyNeedWarnOnceAndGoOn)
{
    for (const char* toy : {"PillowSqueezer: {releaseDelay: 0}", "PillowSqueezeByLifeDamage",
             "PushBackByLifeDamage", "SwitchConditionAngleInSamePlane: {target: $diary/Transform}"})
    {
        // The recorder must stand before the game, or it would miss warnings from the start of the
        // scene.
        LogRecorder log;
        ToyGame game(Strings::Format("- {{name: Toy, components: [{0}]}}", toy));
        // This toy finds out what it lacks when it is squeezed; the others do so by themselves
        // within the second.
        if (std::string_view(toy).starts_with("PillowSqueezer"))
            game.Call("Toy", "Squeeze", 1.0f);
        game.Until(1);
        EXPECT_EQ(log.Count(LogKind::Warning), 1) << toy;
        EXPECT_EQ(log.Count(LogKind::Exception), 0) << toy;
    }
}

TEST(ItemContainer, GivesOutNoCopiesOfItself)
{
    // The jar names itself as the item to give out. With a spawner that is noticed and logged;
    // without one there is nothing to spawn with and no such message. Neither way may it get a
    // child.
    for (const bool hasSpawner : {true, false}) {
        const LogRecorder log(LogRecorder::Loud);
        TestGame game(
            Strings::Format("- name: jar\n"
                            "  id: jar\n"
                            "  components: [TemplateSpawner, ItemContainer: {{targetItem: $jar{0}}}]\n",
                hasSpawner ? ", itemSpawner: $jar/TemplateSpawner" : ""));
        game.Frames(60);
        EXPECT_EQ(log.Contains("sets itself off"), hasSpawner);
        EXPECT_EQ(game.Find("jar")->ChildCount(), 0);
    }
}

TEST(ItemContainer, GivesOutItsItemsOnceThoughItIsSwitchedOffAndOn)
{
    TestGame game(R"(
- {name: cookie, id: cookie}
- {name: jar, id: jar, components: [TemplateSpawner, ItemContainer: {targetItem: $cookie, itemSpawner: $jar/TemplateSpawner, spawnCountRandomRange: {min: 1, max: 1}}]}
)");
    game.Frames();
    // The container is the last component of the jar. Switching it off and on must not hand out a
    // second cookie, and the range from 1 to 1 leaves no chance in the count.
    for (const bool isOn : {false, true})
        game.Find("jar")->Components().back()->Enabled(isOn);
    game.Frames(60);
    EXPECT_EQ(game.Find("jar")->ChildCount(), 1);
}

TEST(SwitchConditionAngleInSamePlane, IsMetToEitherSide)
{
    ToyGame game(
        "- {name: Mouse, components: [SwitchConditionAngleInSamePlane: {target: $diary/Transform}, Switch]}");
    // Height does not count, so (1, 5, 0) is as good as (1, 0, 0), and a target right overhead
    // passes as well. To either side a slant of about 17 degrees is allowed, but one of 45 is not.
    const std::pair<Vec3, bool> cases[] = {{{1, 5, 0}, true}, {{-1, 0, 0.3f}, true}, {{0, 1, 0}, true},
        {{1, 0, 1}, false}, {{-1, 0, -1}, false}};
    for (const auto& [place, isMet] : cases) {
        game.Find("Diary")->transform->Position(place);
        game.Frames();
        EXPECT_EQ(game.Get<SwitchCondition>("Mouse")->HasMetCondition(), isMet) << ToText(place);
    }
}

TEST(RoomDoor, UnlocksByItsMethod)
{
    // The puzzle is solved at 1 s, so a door that waits for it opens at 10 tenths. By score alone
    // the default target is met at the start, and such a door is never noted as locked. With both
    // asked for, a target of 1 keeps the door shut although the puzzle is solved.
    const std::pair<const char*, const char*> cases[] = {{"unlockMethod: PuzzleLock", "locked@0 open@10 "},
        {"unlockMethod: PlayerScore", "open@0 "},
        {"unlockMethod: PlayerScore, compareMethod: Less, targetScore: 5", "locked@0 "},
        {"unlockMethod: PuzzleAndScore", "locked@0 open@10 "},
        {"unlockMethod: PuzzleAndScore, targetScore: 1", "locked@0 "}};
    for (const auto& [settings, diary] : cases) {
        ToyGame game(
            std::string("- {name: Door, components: [PuzzleLock, RoomDoor: {onLockAtStart: <locked>, "
                        "onUnlock: <open>, ") +
            settings + "}]}");
        game.Until(1);
        game.Get<PuzzleLock>("Door")->IsUnlocked(true);
        // The door needs a frame to see that the lock is open.
        game.Frames();
        EXPECT_EQ(game.Diary(), diary) << settings;
    }
}

TEST(PuzzleLockKey, OnlyTheFirstOfTheVeryCodeIsUsed)
{
    ToyGame game(R"(
- {name: Lock, components: [BoxCollider: {isTrigger: true}, PuzzleLock]}
- {name: Wrong, components: [BoxCollider: {isTrigger: true}, PuzzleLockKey: {code: Door, onUse: <wrong>}]}
- {name: Right, components: [Rigidbody: {kinematic: true}, BoxCollider: {isTrigger: true}, PuzzleLockKey: {usableOnPicked: false, onUse: <right>}]}
- {name: Late, components: [BoxCollider: {isTrigger: true}, PuzzleLockKey: {onUse: <late>}]}
)");
    game.Until(1);
    // The keys lie in the lock from the start, so the one use falls into the first moment. The key
    // with another code is not used, and the used one has its collider switched off.
    EXPECT_EQ(game.Diary(), "right@0 ");
    EXPECT_FALSE(game.Get<Collider>("Right")->Enabled());
}

TEST(RandomTimer, DelaysOnlyItsFirstTurnAndShowsATurnWithoutLengthAsEmpty)
{
    ToyGame game(R"(
- {name: Timer, components: [RandomTimer: {workOnEnable: true, loop: true, basicTimeRange: 1.99, delayTimeWhenInitial: 1, onTimesUp: <up>}]}
- {name: Dial, id: dial, components: [UiImage, RandomTimer: {targetUIImage: $dial/UiImage, workOnEnable: true, loop: true}]}
)");
    game.Until(6);
    game.Call("Timer", "Stop");
    game.Until(10);
    // The first turn ends at 1 + 1.99 = 2.99 s and the second, without the delay, at 4.98 s. The
    // third would end at 6.97 s, but Stop comes at 6 s.
    EXPECT_EQ(game.Diary(), "up@30 up@50 ");
    // The dial has no range set, so its turns have no length, and its share of time must come out
    // as empty.
    EXPECT_EQ(game.Get<UiImage>("Dial")->FillAmount(), 0);
}

TEST(PhoneAppIconsManager, InfectsItsOnlyBreederOnceWhoseNumberRacesOnAfterAnAbsence)
{
    ToyGame game(R"(
- name: Screen
  components: [PhoneAppIconsManager: {activeBreederMode: true, NextBasicBreederChooseTimeInterval: {min: 1, max: 1}, onBreederBoom: <boom>}]
  children:
  - name: Icon
    id: icon
    components:
    - Life: {maxHitPoints: 999}
    - PhoneAppIconBreeder: {life: $icon/Life, startLifeRange: {min: 3, max: 3}, infectToBreedNeedTimeRange: {min: 1, max: 1}, needValidAttackNum: 2, OnGotInfect: <infected>, OnShoot: <shoots>, OnCancelBreed: <calmed>}
)");
    PhoneAppIconBreeder& icon = *game.Get<PhoneAppIconBreeder>("Icon");
    game.Until(3);
    // Off and on again stands for an absence in the middle of breeding, and the number must go on
    // rising after it.
    game.Find("Screen")->Active(false);
    game.Find("Screen")->Active(true);
    const float number = icon.Number();
    icon.gotValidAttackCheck();
    game.Until(4);
    EXPECT_GT(icon.Number(), number + 10);
    // Two valid attacks are needed: the one at 3 s leaves the icon breeding, and this one at 4 s
    // calms it and puts the number back to 3.
    icon.gotValidAttackCheck();
    game.Until(20);
    EXPECT_EQ(icon.Number(), 3);
    // The manager chooses each second, yet the calmed icon is not infected again in the sixteen
    // seconds that follow.
    EXPECT_EQ(game.Diary(), "infected@10 boom@10 shoots@20 calmed@40 ");
}

TEST(PhoneSocialBlocksController, ATurnEndsAfterTheBlocksThatItBeganWith)
{
    ToyGame game(R"(
- {name: Block, id: block, components: [PhoneSocialBlock: {onClear: <cleared>}]}
- {name: Upgrade, id: upgrade, active: false}
- name: Screen
  id: screen
  components:
  - IntBehaviour: {maxValue: 6, currentValue: 6}
  - TemplateSpawner: {template: $block}
  - PhoneSocialBlocksController: {pivots: [$screen/TemplateSpawner, $screen/TemplateSpawner], blocksRestNum: $screen/IntBehaviour, minRestBlockNum: 3, autoSpawnNewBlock: true, turnUpgrades: [$upgrade], onTurnFinish: <turn>, onWin: <won>}
)");
    // The turn began with one block at each of the two pivots, so two clears finish it, whatever
    // blocks come after them.
    game.Call("Screen", "CheatToClearTurn");
    game.Until(1);
    EXPECT_EQ(game.Diary(), "cleared@0 cleared@0 turn@0 ");
    EXPECT_TRUE(game.Find("Upgrade")->Active());
    EXPECT_EQ(game.Find("Screen")->ChildCount(), 3);
    game.Call("Screen", "CheatToClearTurn");
    game.Until(2);
    // The last turn ends in a win, which is noted in place of a finished turn.
    EXPECT_EQ(game.Diary(), "cleared@10 won@10 ");
}

TEST(MediaButtonGroup, HasNoMoreDislikesThanPivots)
{
    struct Case
    {
        const char* pivots;
        int asked, buttons, dislikes;
    };
    // Each pivot gets one button, and the dislikes are the smaller of those asked for and the
    // pivots there are: 9 asked of 4 give 4. With no pivots there are no buttons, which must not
    // fail.
    for (const Case& bar : {Case{"$bar, $bar, $bar, $bar", 3, 4, 3}, Case{"$bar, $bar, $bar, $bar", 9, 4, 4},
             Case{"$bar, $bar", 3, 2, 2}, Case{"", 1, 0, 0}})
    {
        ToyGame game(Strings::Format(
            "- {{name: Button, id: button, components: [MediaButton]}}\n"
            "- {{name: Bar, id: bar, components: [MediaButtonGroup: {{meidaButtonTemplate: "
            "$button, myButtonPivots: [{0}], dissButtonNumRange: {{min: {1}, max: {1} }} }}]}}",
            bar.pivots, bar.asked));
        game.Frames();
        // The template stands outside the bar and is not counted with its copies.
        const std::vector buttons = game.Find("Bar")->GetAllBelow<MediaButton>();
        EXPECT_EQ(std::ssize(buttons), bar.buttons);
        EXPECT_EQ(std::ranges::count(
                      buttons, MediaButton::MediaButtonType::Diss, &MediaButton::myCurrentButtonType),
            bar.dislikes);
    }
}

TEST(AttractRigidbodyToCommand, EndsWhenTheBodyHasArrived)
{
    ToyGame game(R"(
- {name: Ball, id: ball, position: [4, 0, 0], components: [Rigidbody: {useGravity: false}, SphereCollider]}
- name: Lure
  id: lure
  components:
  - RigidbodyAttractor: {targetRigidbody: $ball/Rigidbody}
  - AttractRigidbodyToCommand: {attractor: $lure/RigidbodyAttractor, waypoint: $diary/Transform, executeOnAwake: true}
  - RoutineCommandBehaviorEventTrigger: {target: $lure/AttractRigidbodyToCommand, ended: <there>}
)");
    // The ball starts 4 away and needs more than 1.9 s, so an end noted by now would have come
    // before it arrived.
    game.Until(1.9f);
    EXPECT_EQ(game.Diary(), "");
    game.Until(3);
    EXPECT_NE(game.Diary(), "");
    EXPECT_LT(game.Find("Ball")->transform->Position().Length(), 0.5f);
}

TEST(TilingAutoScaler, TilesItsOwnMaterialsByTheLargestScale)
{
    ToyGame game(R"(
- {name: Wall, id: wall, scale: [2, 3, 1], components: [MeshRenderer: {materials: [common/materials/cord]}, TilingAutoScaler: {objectRoot: $wall/Transform, autoSetOnStart: true}]}
- {name: Other, components: [MeshRenderer: {materials: [common/materials/cord]}]}
)");
    game.Frames();
    // The largest of 2, 3 and 1 is used for both directions, which keeps the pattern from being
    // stretched more one way than the other.
    EXPECT_EQ(game.Get<Renderer>("Wall")->SharedMaterial()->MainTextureScale(), Vec2(3, 3));
    // Both objects name the same material, so this one would change too if the wall did not tile a
    // copy of its own.
    EXPECT_EQ(game.Get<Renderer>("Other")->SharedMaterial()->MainTextureScale(), Vec2(1, 1));
}
