/*
 * Plays small mission cards in a scene with props and checks their progress, completion, choice of
 * props and conflicts, together with the requirements and actions that missions build on. A
 * typical test makes a Workshop, describes children by a design template and wishes for props, and
 * lets Play turn them into a running MissionComposite. It then moves props or switches buttons,
 * lets time pass and reads the result; these waits matter, as physics and missions advance with
 * the frames. Other tests call comparers, requirements or actions directly, without a card.
 */
#include "engine/meshes/MeshShapes.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"
#include "game/common/physics/RigidbodyPropertyStacker.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityScaler.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/missions/MissionFloatComparer.h"
#include "game/missions/actions/GameEntityActionDesign.h"
#include "game/missions/actions/PropActions.h"
#include "game/missions/designs/MissionCompositeDesign.h"
#include "game/missions/kinds/MissionKillLifes.h"
#include "game/missions/kinds/MissionOffsetBetween.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/missions/objectives/GameEntityObjectiveDesignRecord.h"
#include "game/missions/objectives/GameEntityRequirement.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"
#include "tests/support/PropGame.h"

namespace game {
namespace {

using Wish = std::shared_ptr<GameEntityObjectiveDesign>;
using Child = MissionCompositeDesign::DesignsGroup;

/// A floor with a duck, a mug beside it and an apple far off, and the means to write cards about them.
struct Workshop : PropGame
{
    // The props below are member initialisers, so they exist before this body runs, and the second
    // gives them time to settle on the floor.
    Workshop() { Seconds(1); }

    // A wish that any one of the named props can fulfil. With a single name there is nothing to
    // choose, which is how The() asks for a certain prop.
    static Wish AnyOf(std::initializer_list<const char*> names)
    {
        const auto wish = std::make_shared<GameEntityObjectiveDesign>();
        wish->designType = GameEntityObjectiveDesignType::RandomMerch;
        for (const char* name : names)
            wish->merchChoices.merchandises.push_back(MerchandiseOf(name));
        return wish;
    }
    static Wish The(const char* name) { return AnyOf({name}); }
    // Takes over the prop of an earlier child instead of choosing one. For example, (1, 0) is the
    // first objective of the child just before, and (1, 1) its second.
    static Wish SameAs(int childrenBack, int objective)
    {
        const auto wish = std::make_shared<GameEntityObjectiveDesign>();
        wish->designType = GameEntityObjectiveDesignType::SourceMission;
        wish->sourceMissionDesign = {{}, childrenBack, objective};
        return wish;
    }
    // The wishes are kept beside the loaded template and not written into it, so several children
    // can use the same template with different props.
    static Child Do(const std::string& name, GameEntityObjectiveDesigns wishes = {})
    {
        Child child;
        child.templateDesign = Load<MissionDesign>("missions/children/" + name);
        child.overrideObjectiveDesigns = std::move(wishes);
        return child;
    }
    static MissionCompositeDesign& Card(std::vector<Child> children)
    {
        return *Create<MissionCompositeDesign>("card", [&](MissionCompositeDesign& card) {
            card.designsGroups = children;
            card.keyMissionObjectiveIndexes = {};
        });
    }
    // Throws if no mission comes of the card, so that a test fails at the cause and not later on a
    // null pointer. Tests of cards that can't be played use Card() and CreateMission() themselves.
    // The short wait lets the mission take its first measurements before the caller looks at it.
    MissionComposite& Play(std::vector<Child> children)
    {
        Mission* mission = Card(std::move(children)).CreateMission(nullptr);
        if (!mission)
            throw std::runtime_error("the card can't be played");
        Seconds(0.3f);
        return *mission->As<MissionComposite>();
    }
    // One score for each result of the design's choices, so a card with a single valid choice
    // gives a list of one number.
    static std::vector<float> Scores(MissionDesign& design)
    {
        std::vector<float> scores;
        for (const auto& result : design.GetValidDesignChoicesTestResults(nullptr, {}))
            scores.push_back(result.playableScore);
        return scores;
    }
    // Counts objects by their transforms. The kept scene is included because a mission left over
    // from a test may sit there, where a count of the active scene would miss it.
    static size_t AllObjects()
    {
        size_t count = 0;
        for (const Scene scene : {Scenes::Active(), Scenes::Kept()})
            for (SceneObject* root : scene.Roots())
                count += root->GetAllBelow<Transform>(true).size();
        return count;
    }

    GameEntity* duck = Prop("duck");
    GameEntity* mug = Prop("mug", {0.6f, 0, 0});
    GameEntity* apple = Prop("apple", {3, 0, 0});
};

TEST(Mission, IsLostAgainUntilItWasHeldForItsTime)
{
    Workshop shop;
    const Vec3 beside = shop.mug->transform->Position(), away{9, 0.2f, 0};
    // The mug has to be away before the card is played, or the mission would be fulfilled from its
    // start. Its place beside the duck is remembered first, for the moves back.
    shop.mug->Get<Rigidbody>()->Position(away);
    Child locked = shop.Do("near", {shop.The("duck"), shop.The("mug")});
    locked.forceCompleteByCountDown = true;
    Mission& near = *shop.Play({locked}).Missions()[0];
    int completions = 0;
    const EventToken token = near.Completed.Add([&](Mission*) { ++completions; });
    const auto isNearAfter = [&](Vec3 place, float seconds) {
        shop.mug->Get<Rigidbody>()->Position(place);
        shop.Seconds(seconds);
        return near.HasCompleted();
    };
    // A hold of 1.5 seconds completes the mission, but leaving takes that back. Two of them make 3
    // seconds, more than the 2.2 that suffice below, so if holds were added up the second round
    // would stay completed.
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(isNearAfter(beside, 1.5f));
        EXPECT_FALSE(isNearAfter(away, 0.1f)) << "broken holds don't add up";
    }
    // Completed is raised anew for each completion that was lost in between, so a listener must be
    // ready to hear it more than once.
    EXPECT_EQ(completions, 2);
    // Held for 2.2 seconds without a break, the completion outlasts the mug's leaving.
    EXPECT_TRUE(isNearAfter(beside, 2.2f));
    EXPECT_TRUE(isNearAfter(away, 0.5f));
}

TEST(MissionComposite, IsTheMeanOfItsChildrenAndEndingItEarlyIsGivingUp)
{
    Workshop shop;
    // With 0.5 the mean is (1 + 0.5) / 2 = 0.75, and ending the card counts as giving up; with 1
    // the mean is 1, and it doesn't. Even at 1 the card isn't completed until Complete() is
    // called.
    for (const float second : {0.5f, 1.0f}) {
        MissionComposite& card = shop.Play({shop.Do("say"), shop.Do("say")});
        card.Missions()[0]->OverrideProgress(1);
        card.Missions()[1]->OverrideProgress(second);
        shop.Frames(2);
        EXPECT_EQ(card.Progress(), (1 + second) / 2);
        EXPECT_FALSE(card.HasCompleted());
        card.Complete();
        EXPECT_TRUE(card.HasCompleted());
        EXPECT_EQ(card.HasGivenUp(), second < 1);
    }
}

TEST(MissionComposite, AChildThatCannotBeTrueWithAnEarlierOneIsWonByHolding)
{
    Workshop shop;
    // The last two rows of the table ask for the alarm, so it has to be in the scene before they
    // are played.
    shop.Prop("alarm", {0, 0, 3});
    shop.Frames(2);
    using W = Workshop;
    const struct
    {
        std::vector<Child> children;
        // Whether the last child can't be true together with those before it and must therefore be
        // won by a countdown. Near and far conflict for the same pair of props but not for
        // different pairs, and two things can be held at once but not three.
        bool conflicts;
    } cards[] = {
        {{W::Do("near", {W::The("duck"), W::The("apple")}), W::Do("far", {W::SameAs(1, 0), W::SameAs(1, 1)})},
            true},
        {{W::Do("near", {W::The("duck"), W::The("apple")}), W::Do("far", {W::SameAs(1, 0), W::The("mug")})},
            false},
        {{W::Do("near", {W::The("duck"), W::The("apple")}),
             W::Do("touch", {W::SameAs(1, 0), W::SameAs(1, 1)})},
            false},
        {{W::Do("hold", {W::The("duck")}), W::Do("hold", {W::The("mug")})}, false},
        {{W::Do("hold", {W::The("duck")}), W::Do("hold", {W::The("mug")}), W::Do("hold", {W::The("apple")})},
            true},
        {{W::Do("off", {W::The("alarm")}), W::Do("start", {W::SameAs(1, 0)})}, true},
        {{W::Do("off", {W::The("alarm")}), W::Do("off", {W::SameAs(1, 0)})}, false}};
    // The loop goes by reference because the message gets the row's index from its address within
    // the array; a copy would have an unrelated address. As the last child is the one examined, a
    // row has to end with the child that may conflict.
    for (const auto& card : cards)
        EXPECT_EQ(
            shop.Play(card.children).Missions().back()->overrideCompleteCountDown.enabled, card.conflicts)
            << "card " << &card - cards;
}

TEST(MissionButtonState, OneThatStaysDoneLeavesTheButtonToALineThatWantsItTheOtherWay)
{
    Workshop shop;
    auto& button = *shop.Prop("alarm", {0, 0, 3})->TryGetHashtagFunction<ButtonHashtagFunc>();
    shop.Frames(2);
    // Both lines are about the same alarm but want opposite states, so they are never true at the
    // same moment. The card can reach 1 only if a line that is done stays done.
    const MissionComposite& card =
        shop.Play({shop.Do("off", {shop.The("alarm")}), shop.Do("start", {shop.SameAs(1, 0)})});
    shop.Seconds(5);
    EXPECT_FALSE(button.IsCoolingDown());
    // The check just before makes sure that no cooldown was running yet, so the one seen at the
    // end began after this call.
    button.TurnOff();
    shop.Seconds(5);
    EXPECT_EQ(card.Progress(), 1);
    EXPECT_TRUE(button.IsCoolingDown()) << "nothing is left to switch it for";
}

TEST(MissionDesign, ChoosesThePropsThatLeaveMostToDoAndNeverOneTwice)
{
    Workshop shop;
    GameEntity* alarm = shop.Prop("alarm", {0, 0, 3});
    GameEntity* lamp = shop.Prop("lamp", {0, 0, -3});
    shop.Frames(3);
    // With the lamp off and the alarm left on, "start" has work to do just at the lamp and "off"
    // just at the alarm.
    lamp->TryGetHashtagFunction<ButtonHashtagFunc>()->TurnOff();
    shop.Seconds(1);
    // Six rounds tell a rule from luck: picking one of two props blindly would be right each time
    // in 1 of 64 runs. The second child has to follow whichever prop the first one got.
    for (int i = 0; i < 6; ++i) {
        const MissionComposite& card =
            shop.Play({shop.Do(i % 2 ? "off" : "start", {shop.AnyOf({"alarm", "lamp"})}),
                shop.Do("hold", {shop.SameAs(1, 0)})});
        EXPECT_EQ(card.Objectives()[0]->AchieverEntity(), i % 2 ? alarm : lamp);
        EXPECT_EQ(card.Objectives()[1]->AchieverEntity(), i % 2 ? alarm : lamp);
    }

    LogRecorder log;
    // Children may share a prop through SameAs, as above, but not by each asking for the duck on
    // its own. Playable() and CreateMission() both refuse the card, with one warning between them.
    MissionDesign& twice =
        shop.Card({shop.Do("hold", {shop.The("duck")}), shop.Do("pat", {shop.The("duck")})});
    EXPECT_FALSE(twice.Playable());
    EXPECT_FALSE(twice.CreateMission(nullptr));
    EXPECT_EQ(log.Count(LogKind::Warning), 1);

    // The same design is asked before and after a sock appears, so its answer must come from the
    // scene as it is now and not from an earlier test.
    MissionDesign& sock = shop.Card({shop.Do("hold", {shop.The("sock")})});
    EXPECT_FALSE(sock.Playable());
    shop.Prop("sock", {0, 0, 2});
    shop.Frames(2);
    EXPECT_TRUE(sock.Playable());
}

TEST(MissionDesign, OneTestTellsTheNextNothingAndLeavesNothingRunning)
{
    Workshop shop;
    shop.Prop("alarm", {0, 0, 3});
    shop.Seconds(1);
    Child done = shop.Do("start", {shop.The("alarm")});
    done.forceCompleteByCountDown = true;
    // The alarm is already on, so "start" leaves nothing to do and scores 0, while "off" still has
    // its way to go. The score thus grows with what remains to be done.
    MissionDesign &easy = shop.Card({done}), &hard = shop.Card({shop.Do("off", {shop.The("alarm")})});
    MissionDesign& unmeasured =
        shop.Card({shop.Do("dream"), shop.Do("swat", {shop.The("duck"), shop.The("mug")})});
    EXPECT_EQ(shop.Scores(easy), std::vector{0.0f});
    const std::vector<float> first = shop.Scores(hard);
    EXPECT_GT(first.at(0), 0.2f);
    EXPECT_EQ(shop.Scores(unmeasured), std::vector{1.0f}) << "no child counts, which is no 0 / 0";

    // Counted after the first round of tests, so objects that are kept for reuse are already
    // included. The 400 further rounds and the story texts must not add to them.
    const size_t objects = shop.AllObjects();
    for (int i = 0; i < 400; ++i)
        shop.Scores(easy);
    // Has to equal the first result exactly: anything the easy card left behind in a reused object
    // would show up here.
    EXPECT_EQ(shop.Scores(hard), first);
    EXPECT_NE(shop.Load<MissionDesign>("missions/children/dream")->ToStringForStory(false), "");
    EXPECT_NE(shop.Load<MissionDesign>("missions/children/hide")->ToStringForStory(false), "");
    EXPECT_EQ(shop.AllObjects(), objects);
    // A mission object may remain among the kept ones, but it must be inactive, or it would go on
    // running unseen.
    for (SceneObject* root : Scenes::Kept().Roots())
        EXPECT_FALSE(root->Get<Mission>() && root->ActiveInHierarchy()) << root->Name();
}

TEST(Objective, OneThatFollowsItselfHasNoPropAndWarnsOnce)
{
    Workshop shop;
    LogRecorder log;
    // The card has a single child, so one step back leads to no other child that could supply a
    // prop.
    const MissionComposite& card = shop.Play({shop.Do("hold", {shop.SameAs(1, 0)})});
    // Drops what was logged while the card was made. What counts is the second of play after it,
    // in which a warning in each frame would soon exceed the limit of one.
    log.Clear();
    shop.Seconds(1);
    EXPECT_FALSE(card.Objectives().at(0)->AchieverEntity());
    EXPECT_EQ(card.Progress(), 0);
    EXPECT_LE(log.Count(LogKind::Warning), 1);
}

TEST(Objective, ALaterLevelCountsOnlyWhereTheEarlierFindsNothingOrIsUnlocked)
{
    Workshop shop;
    // Builds a wish with two levels, the given prop before the mug, and returns title and score of
    // what is found, in the order it is found.
    const auto found = [&](const char* first, bool isUnlocked) {
        GameEntityObjectiveDesign wish;
        wish.disableMerchLock = isUnlocked;
        for (const char* name : {first, "mug"})
            wish.designsByPriority.push_back(
                GameEntityObjectiveDesign(shop.MerchandiseOf(name), {}).DesignsByPriority().at(0));
        std::string names;
        for (const auto& [score, objective] : wish.CreateAllValidObjectives())
            names += Strings::Format("{0} {1} ", objective->AchieverEntity()->Title(), score);
        return names;
    };
    EXPECT_EQ(found("duck", false), "duck 1 ");
    // Unlocked, the second level counts as well, but at half the score of the first, so the duck
    // is still preferred.
    EXPECT_EQ(found("duck", true), "duck 1 mug 0.5 ");
    // There is no sock in the scene, so the search moves on to the mug although the wish is
    // locked. Its score is left open here.
    EXPECT_TRUE(found("sock", false).starts_with("mug"));
}

TEST(MissionOffsetBetween, APropWithoutABodyCanBeOnAnother)
{
    Workshop shop;
    GameEntity* block = shop.Prop("block_red", {0, 0, 4});
    GameEntity* sock = shop.Prop("sock", {0, block->GetBoundsSafely().Max().y, 4});
    // Removed at once and not at the end of the frame, so the mission finds a sock without a body
    // from the start.
    DestroyNow(sock->Get<Rigidbody>());
    shop.Frames(2);
    EXPECT_EQ(shop.Play({shop.Do("on", {shop.The("sock"), shop.The("block_red")})}).Progress(), 1);
    // The same two props the other way round must fall short, which shows that the order of the
    // wishes decides what lies on what.
    EXPECT_LT(shop.Play({shop.Do("on", {shop.The("block_red"), shop.The("sock")})}).Progress(), 1);
}

TEST(MissionOffsetBetween, APropWithoutASizeCountsAsWithinTheOther)
{
    Workshop shop;
    GameEntity* block = shop.Prop("block_red", {0, 0, 4});
    GameEntity* card = SceneObject::Make("Card")->Add<GameEntity>();
    // Just outside the block's upper corner, by 0.01 along each axis. A strict test of the bounds
    // would reject the card sideways as well.
    card->transform->Position(block->GetBoundsSafely().Max() + Vec3::One * 0.01f);
    shop.Frames(2);
    // The case rests on the card having no size, so the test stops here if it has one.
    ASSERT_EQ(card->PhysicsInfo().GetCachedColliderBounds(true).Size().x, 0);
    MissionOffsetBetweenRelativeLocation above;
    above.locationType = MissionOffsetBetweenRelativeLocation::LocationType::Above;
    EXPECT_TRUE(above.CheckRelativeLocation(card, block));
}

TEST(MissionOffsetBetween, WhatIsToBearSeveralThingsIsAsHeavyAsEverOnceItIsLeftAlone)
{
    Workshop shop;
    GameEntity* block = shop.Prop("block_red", {0, 0, 4});
    const Rigidbody& body = *block->Get<Rigidbody>();
    const float mass = body.Mass();
    std::vector<MissionComposite*> lines;
    // Two lines need the same block at once, so each has its own share in the body's mass and must
    // later give back just that.
    for (const char* thing : {"duck", "mug"})
        lines.push_back(&shop.Play({shop.Do("on", {shop.The(thing), shop.The("block_red")})}));
    EXPECT_GT(body.Mass(), mass);
    // Picking up, letting go and scaling all happen while the mass is raised. If one of them took
    // the raised mass for the block's own, the comparison at the end would fail.
    for (int i = 0; i < 3; ++i)
        for (const bool isHeld : {true, false}) {
            block->PlayerInteractions().HasPicked(isHeld);
            shop.Frames(2);
        }
    for (const float scale : {2.0f, 1.0f})
        block->Scaler().SetUniformScale(scale);
    // The block itself is named as the holder of this freeze, apart from the missions, so ending
    // them must leave it in force.
    RigidbodyPropertyStacker::SetFreezeRotationFor(block->Get<Rigidbody>(), true, block);
    for (MissionComposite* line : lines)
        line->object->Active(false);
    EXPECT_FLOAT_EQ(body.Mass(), mass);
    EXPECT_TRUE(body.FreezeRotation()) << "somebody else still holds it upright";
}

TEST(MissionOffsetBetween, MeasuresOnceAFrameHoweverOftenItIsEnabledAndNotAtAllAtRest)
{
    Workshop shop;
    Mission& near = *shop.Play({shop.Do("near", {shop.The("duck"), shop.The("apple")})}).Missions().front();
    // Switched off and on twice, to show whether enabling starts a second round of measuring
    // beside the first: that would give more than 10 messages in 10 frames.
    for (const bool isOn : {false, true, false, true})
        near.Enabled(isOn);
    shop.Seconds(1);
    near.As<MissionOffsetBetween>()->logInfo = true;
    for (const bool isOn : {true, false}) {
        near.Enabled(isOn);
        // Made after the switch, so anything logged by enabling or disabling itself isn't counted.
        const LogRecorder log;
        shop.Frames(10);
        EXPECT_EQ(log.Count(LogKind::Info), isOn ? 10 : 0);
        EXPECT_FALSE(log.Contains("to calculate distance"));
    }
}

TEST(MissionOffsetBetween, TellsWhyAndWhatItMeasuresWhenAsked)
{
    Workshop shop;
    // The two measured values are cut off after the decimal point, so the digits behind it are
    // free to vary.
    for (const auto& [child, line] : {std::pair{"near", "duck distance to apple = 2."},
             {"high", "duck.Top to apple.Top, deltaHeight = 0."},
             {"on", "Above check failed: A is not inside B by bounds check."}})
    {
        const auto mission = shop.Play({shop.Do(child, {shop.The("duck"), shop.The("apple")})}).Missions();
        auto& offset = *mission.front()->As<MissionOffsetBetween>();
        // The mission and its relative location have separate switches for logging, so both are
        // turned on.
        offset.logInfo = offset.relativeLocation.logInfo = true;
        const LogRecorder log;
        // This small push is what the expected message about the body's offset reports, as (0.100,
        // 0.000, 0.000).
        shop.duck->transform->Position(shop.duck->transform->Position() + Vec3::Right * 0.1f);
        shop.Seconds(0.4f);
        EXPECT_TRUE(log.Contains("RB Duck (copy) offset ((0.100, 0.000, 0.000)) is too large")) << child;
        EXPECT_TRUE(log.Contains(line)) << child;
    }
}

TEST(MissionPlaceObject, AMarkWithoutASizeLiesOnTheFloorAndShowsWhatItMeasuresWhenAsked)
{
    Workshop shop;
    auto& put = *shop.Play({shop.Do("put", {shop.The("duck")})}).Missions()[0]->As<MissionPlaceObject>();
    SceneObject* mark = SceneObject::Make("Mark");
    mark->transform->Position({0, 0.5f, -1});
    const auto destination = mark->Add<MissionPlaceObjectDestination>();
    // The mark was put at a height of 0.5, so ending at 0 is the work of this call.
    destination->LayDown();
    EXPECT_NEAR(mark->transform->Position().y, 0, 0.001f);
    put.Destination(destination);
    put.logInfo = DebugLines::areShown = true;
    // At a distance of 1 the measurement is logged, at 5 it isn't, yet in both cases a line is
    // drawn that starts at the mark.
    for (const float away : {1, 5}) {
        mark->transform->Position({0, 0, -away});
        const LogRecorder log;
        put.CalculatePlaceProgressFor(shop.duck);
        EXPECT_EQ(log.Contains("minDistance = "), away == 1);
        ASSERT_FALSE(DebugLines::Strokes().empty());
        EXPECT_EQ(DebugLines::Strokes().back().from, mark->transform->Position());
    }
}

TEST(MissionVisibility, AHollowMeshHidesWhatIsInIt)
{
    Workshop shop;
    SceneObject* shell = SceneObject::Make("Shell");
    // Centred on the duck but without a collider at first, so the first measurement finds nothing
    // in the way. Only the mesh added later can account for the rise to 1.
    shell->transform->Position(shop.duck->GetBoundsSafely().center);
    Mission& hidden = shop.Play({shop.Do("hide", {shop.The("duck")})});
    shop.Seconds(2);
    EXPECT_LT(hidden.Progress(), 0.5f);
    shell->Add<MeshCollider>()->SharedMesh(MeshShapes::RoundedBox(Vec3::One * 0.9f, 0.45f));
    shop.Seconds(2);
    EXPECT_EQ(hidden.Progress(), 1);
}

TEST(MissionKillLifes, WithoutAVictimNamesNothing)
{
    PropGame game("- {name: Eat, components: [MissionKillLifes]}\n");
    // The list isn't empty but holds a null entry, which refreshing has to pass over instead of
    // making an objective of it.
    game.Get<MissionKillLifes>("Eat")->lifeObjectives = {nullptr};
    game.Get<Mission>("Eat")->RefreshObjectives();
    EXPECT_TRUE(game.Get<Mission>("Eat")->Objectives().empty());
}

TEST(MissionFloatComparer, RisesOverItsRangeAndKnowsWhatCannotHoldTogether)
{
    using enum SimpleNumberCompareMethod;
    using namespace MissionFloatComparer;
    // 4 and 8 are equally far from 6, each on the wrong side for its comparison, and both come to
    // a half. Equal treats the two sides alike.
    EXPECT_FLOAT_EQ(GetMissionProgress(GreaterOrEqual, 4, 6, 1, 2), 0.5f);
    EXPECT_FLOAT_EQ(GetMissionProgress(LessOrEqual, 8, 6, 1, 2), 0.5f);
    EXPECT_FLOAT_EQ(GetMissionProgress(Equal, 4, 6, 1, 2), GetMissionProgress(Equal, 8, 6, 1, 2));
    // The last argument, the range to rise over, is 0 here, so there is nothing between done and
    // not done, and the result must not suffer from a division by that 0.
    for (const auto& [method, good, bad] :
        {std::tuple(GreaterOrEqual, 7, 5), {LessOrEqual, 5, 7}, {Equal, 6, 7}}) {
        EXPECT_GE(GetMissionProgress(method, good, 6, 0.1f, 0), 1);
        EXPECT_LE(GetMissionProgress(method, bad, 6, 0.1f, 0), 0);
    }
    // The value 2 would satisfy both comparisons exactly, yet without any tolerance they count as
    // a conflict. A tolerance of 0.1 on one side is enough to lift it.
    EXPECT_TRUE(HasConflictBetweenCompares(LessOrEqual, 2, 0, GreaterOrEqual, 2, 0));
    EXPECT_FALSE(HasConflictBetweenCompares(LessOrEqual, 2, 0.1f, GreaterOrEqual, 2, 0));
}

TEST(Requirement, ListsCombineAndOnlyWhatIsStillMissingHelps)
{
    Workshop shop;
    using Logic = GameEntityRequirementLogicType;
    const auto a = [&](const char* name) {
        return std::make_shared<GameEntityMerchandiseRequirement>(
            GameEntityMerchandiseRequirement::List{shop.MerchandiseOf(name)});
    };
    // The duck is there and the sock is not, so one of two requirements is met: enough for Any,
    // too much for None and too little for Every.
    EXPECT_TRUE(GameEntityRequirementList({a("duck"), a("sock")}, Logic::Any).HasMetForHouse());
    EXPECT_FALSE(GameEntityRequirementList({a("duck"), a("sock")}, Logic::None).HasMetForHouse());
    const GameEntityRequirementList both({a("duck"), a("sock")}, Logic::Every);
    EXPECT_FALSE(both.HasMetForHouse());
    // With true, a prop helps only towards a requirement that is still unmet, which the sock does
    // and the duck doesn't. With false, the duck counts too, although its requirement is already
    // met.
    EXPECT_TRUE(both.CanPropHelpToMeet(shop.MerchandiseOf("sock"), true));
    EXPECT_FALSE(both.CanPropHelpToMeet(shop.MerchandiseOf("duck"), true));
    EXPECT_TRUE(both.CanPropHelpToMeet(shop.MerchandiseOf("duck"), false));

    // A requirement without a hashtag is met by the duck as it stands, and for the same reason the
    // duck can't help to meet it.
    const GameEntityHashtagRequirement nothing;
    EXPECT_TRUE(nothing.HasMetForProp(shop.duck));
    EXPECT_FALSE(nothing.CanPropHelpToMeet(shop.duck, false));
}

TEST(EntityActions, ACommandDoesOneToEachOfItsProps)
{
    PropGame game(R"(
- {template: props/small/duck, id: duck}
- {template: props/small/mug, id: mug, position: [2, 0, 0]}
- name: Paint
  components:
  - GameEntityActionCommand: {executeOnAwake: true, targetEntities: [$duck/GameEntity, $mug/GameEntity], actionDesign: {hashtag: hashtags/red}}
)");
    game.Frames(5);
    // Exactly 1 on both props: a command that ran again in each of the five frames would give
    // more, and one that stopped at its first target would leave the mug with none.
    for (const char* prop : {"Duck", "Mug"})
        EXPECT_EQ(game.Get<HashtagContainer>(prop)->GetTagAmount(game.Load<Hashtag>("hashtags/red")), 1)
            << prop;
}

TEST(EntityActions, TagCopyGiveMoveAndDestroy)
{
    Workshop shop;
    using enum GameEntityActionDesign::ActionType;
    Hashtag *stripes = shop.Load<Hashtag>("hashtags/stripes"),
            *role = shop.Load<Hashtag>("hashtags/roles/formal");
    // Fills in the hashtag, amount and merchandise whatever the type is, so a call names just what
    // its case is about. Stripes come in twos to show that the amount is respected. Returns the
    // first new entity, or null if the action made none.
    const auto act = [&](auto type, GameEntity* target, Hashtag* hashtag = nullptr,
                         GameEntity* option = nullptr) {
        GameEntityActionDesign design;
        design.actionType = type;
        design.hashtag = hashtag;
        design.amount = hashtag == stripes ? 2 : 1;
        design.merchandise = shop.MerchandiseOf("sock");
        const auto result = design.Action()->DoTo(
            target, option ? GameEntityAction::Entities{option} : GameEntityAction::Entities());
        EXPECT_TRUE(result.success);
        shop.Frames(2);
        return result.newGameEntities.empty() ? nullptr : result.newGameEntities[0].Get();
    };
    const auto amount = [](GameEntity* prop, Hashtag* hashtag) {
        return prop->HashtagContainer()->GetTagAmount(hashtag);
    };
    // Judges by the middles of the bounds: the upper one must be more than 0.1 higher and less
    // than 0.8 away. It doesn't test for contact.
    const auto isOn = [](GameEntity* top, GameEntity* bottom) {
        const Vec3 offset = top->GetBoundsSafely().center - bottom->GetBoundsSafely().center;
        return offset.y > 0.1f && offset.Length() < 0.8f;
    };

    act(AddHashtag, shop.duck, stripes);
    act(AddHashtag, shop.duck, role);
    // Held by a Ref because it is tested again after its destruction; a plain pointer would not
    // turn null then.
    const Ref<GameEntity> copy = act(Duplicate, shop.duck);
    ASSERT_TRUE(copy);
    EXPECT_EQ(amount(copy, stripes), 2);
    // The role isn't passed on by the copy, while a clone of the duck itself keeps it.
    EXPECT_EQ(amount(copy->Clone(), role), 0) << "as when it is next loaded";
    EXPECT_EQ(amount(shop.duck->Clone(), role), 1);
    act(RemoveHashtag, shop.duck, stripes);
    EXPECT_EQ(amount(shop.duck, stripes), 0);

    // The duck is both what is copied and the place to put the copy, so the twin has to stand
    // beside it at about the same height, neither inside nor on top.
    const GameEntity* twin = act(Duplicate, shop.duck, nullptr, shop.duck);
    ASSERT_TRUE(twin);
    const Vec3 apart = twin->transform->Position() - shop.duck->transform->Position();
    EXPECT_TRUE(std::hypot(apart.x, apart.z) > 0.4f && std::abs(apart.y) < 0.2f)
        << Strings::Format("{0}", apart);

    GameEntity* sock = act(GiveMerchandise, shop.apple);
    ASSERT_TRUE(sock);
    EXPECT_TRUE(isOn(sock, shop.apple));
    EXPECT_LT(sock->GetBoundsSafely().Size().y, 0.35f) << "it would topple over";
    GameEntity* crate = shop.Prop("crate", {-4, 0, 0});
    act(Teleport, sock, nullptr, crate);
    EXPECT_TRUE(isOn(sock, crate));
    // Unlike the sock, the crate must not land on its goal: its middle has to be more than 0.3 to
    // the side of the apple's, but still within 2.5 of it.
    act(Teleport, crate, nullptr, shop.apple);
    const Vec3 beside = crate->GetBoundsSafely().center - shop.apple->GetBoundsSafely().center;
    EXPECT_GT(std::hypot(beside.x, beside.z), 0.3f) << "it hides the apple";
    EXPECT_LT(beside.Length(), 2.5f);
    act(GameEntityActionDesign::ActionType::Destroy, copy);
    shop.Seconds(2);
    EXPECT_FALSE(copy);

    GameEntity* frame = shop.Prop("crate", {0, 2, 4});
    // Kinematic, so the crate stays up at its height of 2. The two seconds below are long enough
    // for an apple that isn't held there to drop to the floor.
    frame->Get<Rigidbody>()->Kinematic(true);
    act(AddHashtag, shop.apple, shop.Load<Hashtag>("hashtags/wallhang"), frame);
    shop.Seconds(2);
    EXPECT_LT(Distance(shop.apple->GetBoundsSafely().center, frame->GetBoundsSafely().center), 0.8f)
        << "it hangs there";
}

TEST(EntityActions, AreToldByWhetherTheyHaveATargetAndByHowManyOptions)
{
    Workshop shop;
    const auto text = [](const char* words) {
        LocalizedText made;
        made.defaultText = words;
        return made;
    };
    auto* action = Create<GameEntityActionTeleport>("move");
    action->genericDescriptionFormat.defaultFormat = text("plain");
    action->genericDescriptionFormat.emptyTargetFormat = text("nothing");
    // Indexed by the number of options: the entry for none is empty, and the one for a single
    // option has a text. An empty or absent entry falls back to the default format.
    action->genericDescriptionFormat.formatByOptionEntitiesCount = {{}, text("onto one")};
    // The first prop is the target and the rest are options. So the duck with two apples has two
    // options, for which the list has no entry, and a null target is told as "nothing" although an
    // option follows it.
    const auto told = [&](std::initializer_list<GameEntity*> props) {
        GameEntityAction::Records records;
        for (GameEntity* prop : props)
            records.push_back(std::make_shared<GameEntityObjectiveDesignRecord>(
                std::make_shared<MerchandiseOrGameEntity>(prop), nullptr));
        return action->GetDescriptionFor(records, false);
    };
    EXPECT_EQ(told({shop.duck}), "plain");
    EXPECT_EQ(told({shop.duck, shop.apple}), "onto one");
    EXPECT_EQ(told({shop.duck, shop.apple, shop.apple}), "plain");
    EXPECT_EQ(told({nullptr, shop.apple}), "nothing");
}

}
}
