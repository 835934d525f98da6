/*
 * Plays through buying, pointing, placing and cancelling in a furnished house, and checks the
 * points, the stock, the props and the save that result. PlacerGame wraps the shop, the placer and
 * the frames they need in between, so a test reads like what a player does. Props and tools go
 * through the same placer: a shop agent or a message gives it a target, pointing moves it, and
 * Place either finishes or asks for a confirmation first. Two tests walk through the whole
 * catalogue, and a few at the end wire listeners to the placer and its tools through scene text.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/SpriteRenderer.h"
#include "framework/values/StoredNumbers.h"
#include "game/decoration/PointsFlyToDecoCommandBase.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/placer/PropPlacerPositioner.h"
#include "game/decoration/tools/DecoToolAddHashtag.h"
#include "game/decoration/tools/DecoToolInteractions.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/PropMount.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/looks/MaterialHashtag.h"
#include "game/house/layout/HouseSaverDataProp.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/MerchandiseAgent.h"
#include "tests/game/house/HouseGame.h"
#include "tests/support/Wired.h"

using namespace game;

namespace {

class PlacerGame : public HouseGame
{
public:
    explicit PlacerGame(const std::string& objects = "")
        : HouseGame(
              "- {template: shop/placer}\n- {name: Shop, components: [MerchandiseAgent, PropPlacerAgent]}\n" +
              objects),
          placer(*PropPlacer::Instance()),
          points(Story().Points())
    {
        // The component that reads the player's input is switched off, so the placer moves only
        // when a test tells it to.
        for (Component* part : placer.object->Components())
            if (part->Type().name == "PropPlacerInput")
                part->Enabled(false);
        // Both kinds of points start at 10, the number that the expectations of the tests count
        // down from.
        points.Prop(10);
        points.Creativity(10);
    }

    void Buy(Merchandise* merchandise, bool canCancel = true)
    {
        // The agent works on whatever its actor is, so this has to come before the purchase. The
        // two frames let the placer bring up the thing in hand.
        Get<MerchandiseAgent>("Shop")->Actor(merchandise);
        Get<MerchandiseAgent>("Shop")->PurchaseIfNeededAndPlaceProp(canCancel);
        Frames(2);
    }
    void Buy(std::string_view prop, bool canCancel = true) { Buy(PropGame::MerchandiseOf(prop), canCancel); }

    void Take(const std::string& tool)
    {
        // Tools are handed straight to the agent and not bought, so no points are spent.
        Send(Find("Shop"), "SetMerchandise",
            PropGame::Load<Merchandise>("shop/tools/" + tool + "/tool_" + tool));
        Frames(2);
    }

    void PointAt(Vec3 point)
    {
        // The placer gets a point on the screen, not one in the world. It finds its own place
        // along that line of sight, so the thing can end up somewhere other than the given point.
        placer.MoveToViewportPoint(Camera::Main()->WorldToViewport(point).XY());
        Frames(3);
    }
    void PointAt(GameEntity* prop) { PointAt(prop->GetBoundsSafely().center); }

    void Place()
    {
        placer.Place();
        Frames(3);
    }

    PropPlacer& placer;
    StoryPoints& points;
};

// Receives events that a scene wires up in its text, and remembers the last entity it was told of.
// PointedAt has to be listed in the description, since the scene calls it by name.
class PlacerWatcher : public Component
{
public:
    Ref<GameEntity> pointedAt;
    void PointedAt(GameEntity* value) { pointedAt = value; }

    DESCRIBE(PlacerWatcher, Component, (), (PointedAt))
};

Merchandise* Sticker(const std::string& name)
{
    return PropGame::Load<Merchandise>("shop/stickers/sticker_" + name);
}

/// How often the prop has it, and whether its save does.
std::pair<int, bool> Stuck(GameEntity* prop, const std::string& name)
{
    const auto* hashtag = PropGame::Load<Hashtag>("hashtags/" + name);
    return {
        prop->HashtagContainer()->GetTagAmount(hashtag), prop->DynamicHashtagsSaveData().Contains(hashtag)};
}

}

TEST(PropPlacer, PointsAmountsAndPropsAddUpWhereverOneCancels)
{
    // Buy, own one, place, ask first, yes, no, cancel, buy something else, take a free tool, buy for good.
    struct Case
    {
        std::string_view steps;
        // What should be left once all steps are done: points out of 10, armchairs in stock,
        // purchases on record and armchairs in the room.
        int points, owned, purchases, props;
    };
    // In bapnc the chair costs 1, the no takes it back into the hand, and the cancel returns the
    // point. In obp the owned chair is used up instead of points. In bapcey the cancel and the
    // wardrobe are ignored while the question is open. In gcep the chair can't be cancelled, so
    // neither c nor e gets rid of it and p puts it down.
    const Case cases[] = {{"bp", 9, 0, 1, 1}, {"bc", 10, 0, 0, 0}, {"obc", 10, 1, 0, 0}, {"obp", 10, 0, 0, 1},
        {"bapy", 9, 0, 1, 1}, {"bapnc", 10, 0, 0, 0}, {"bapnpc", 9, 0, 1, 1}, {"bapcey", 9, 0, 1, 1},
        {"bec", 10, 0, 0, 0}, {"bbbc", 10, 0, 0, 0}, {"bptc", 9, 0, 1, 1}, {"gcep", 9, 0, 1, 1},
        {"bppp", 9, 0, 1, 1}};
    PlacerGame game;
    Merchandise& chair = *PropGame::MerchandiseOf("armchair");
    for (const Case& each : cases) {
        for (const char step : each.steps) {
            switch (step) {
            case 'b':
                game.Buy("armchair");
                break;
            case 'o':
                chair.Amount(1);
                break;
            case 'p':
                game.Place();
                break;
            case 'a':
                game.placer.ActivePropPlacerObject()->OverrideNeedConfirmForCurrentObject(1);
                break;
            case 'y':
                game.placer.ConfirmWithResult(true);
                break;
            case 'n':
                game.placer.ConfirmWithResult(false);
                break;
            case 'c':
                game.placer.Cancel();
                break;
            case 'e':
                game.Buy("wardrobe");
                break;
            case 't':
                game.Take("bin");
                break;
            case 'g':
                game.Buy("armchair", false);
                break;
            }
            game.Frames(2);
        }
        EXPECT_FALSE(game.placer.IsWorking()) << each.steps;
        EXPECT_EQ(std::tuple(game.points.Prop(), chair.Amount(), chair.PurchaseTimes(),
                      game.Props("armchair").size()),
            std::tuple(each.points, each.owned, each.purchases, size_t(each.props)))
            << each.steps;
        // Taking the free tool in one of the cases must not leave one in stock.
        EXPECT_EQ(PropGame::Load<Merchandise>("shop/tools/bin/tool_bin")->Amount(), 0) << each.steps;

        // All cases run in one game and on one chair asset, so props, history and points go back
        // to their start. The stock has no line of its own here: obc leaves one chair over, and
        // the case after it sets the amount itself.
        for (const GameEntity* prop : game.Props("armchair"))
            Destroy(prop->object);
        chair.ClearPurchaseHistory();
        game.points.Prop(10);
        game.Frames();
    }
}

TEST(PropPlacer, WhatMakesNoPropIsNotUsedUp)
{
    PlacerGame game;
    int failures = 0;
    const EventToken token = game.placer.PlaceCheckFailed.Add([&](auto...) { ++failures; });
    // This merchandise is made on the spot and has nothing that could stand in a room. Placing it
    // has to report one failure and leave it in hand, so that the cancel still finds something to
    // give back.
    game.Buy(Create<Merchandise>("air"));
    game.Place();
    EXPECT_EQ(failures, 1);
    game.placer.Cancel();
    EXPECT_EQ(game.points.Prop(), 10);
}

TEST(PropPlacer, ARefusalIsHeardWhereThePlayerIsAndNotWhereHePutTheLastThing)
{
    PlacerGame game;
    game.Buy("apple");
    game.Place();
    game.Enter("Lounge");
    // The bin points at nothing that it could take, so placing it is refused. The sound belongs to
    // the placer's present position, not to the apple left in the room before.
    game.Take("bin");
    game.Place();
    const SceneObject* sound = game.Find("Refused (copy)");
    ASSERT_TRUE(sound && sound->ActiveInHierarchy());
    EXPECT_EQ(sound->transform->Position(), game.placer.transform->Position());
}

TEST(PropPlacer, SnapsHalvesToEvenStepsOrNotAtAll)
{
    PlacerGame game;
    // 7.5 and 22.5 lie exactly between two steps, at 0.5 and 1.5 times 15, and go to the even
    // ones, 0 and 2. 200 snaps to 195, which is written as -165. A step of 0 leaves the angle
    // alone.
    for (const auto& [step, angle, snapped] :
        {std::tuple{15.0f, 7.5f, 0.0f}, {15, 22.5f, 30}, {15, 200, -165}, {0, 7, 7}})
    {
        game.placer.snapAngle = step;
        game.placer.YawAngleSnapped(angle);
        EXPECT_EQ(game.placer.YawAngle(), snapped);
    }
}

TEST(PropPlacer, WhereverOnePointsTheThingIsInTheRoomAndInNothingOrIsRefused)
{
    PlacerGame game;
    // A rug needs much free floor, and doesn't hang over what stands there.
    for (const auto& [name, leastFitting] : {std::pair{"wardrobe", 35}, {"apple", 35}, {"rug", 20}}) {
        game.Buy(name);
        int fitting = 0;
        // An eighth is exact in binary, so the loops do reach 1 and cover 9 * 9 = 81 points, edges
        // included.
        for (float x = 0; x <= 1; x += 0.125f)
            for (float y = 0; y <= 1; y += 0.125f) {
                game.placer.MoveToViewportPoint({x, y});
                game.Frames();
                // The place after one frame is compared with the one three frames later: a thing
                // that creeps on while the pointer rests counts as drifting.
                const Vec3 place = game.placer.transform->Position();
                game.Frames(3);
                EXPECT_LT(Distance(game.placer.transform->Position(), place), 0.02f)
                    << name << " drifts at " << x << ", " << y;
                if (!game.placer.CanPlace())
                    continue;
                ++fitting;
                // Asking first makes it possible to say no below. That takes the thing back, so
                // the next point finds the room as it was.
                game.placer.ActivePropPlacerObject()->OverrideNeedConfirmForCurrentObject(1);
                game.placer.Place();
                GameEntity* prop = game.placer.LastPlacedEntity();
                // The room measures 8 by 4 by 6 and stands on the floor: x within 4, y from 0 to
                // 4, z within 3.
                EXPECT_TRUE(Bounds::FromSize({0, 2, 0}, {8, 4, 6}).Contains(prop->GetBoundsSafely().center));
                Bounds inside = prop->PhysicsInfo().CollidersExcludingTriggers().front()->Bounds();
                // The bounds are shrunk to 0.55, so that touching a neighbour or the floor is no
                // offence. What is found has to belong to the prop itself.
                for (const Collider* other : Physics::OverlapBox(inside.center, inside.Size() * 0.55f))
                    EXPECT_EQ(GameEntity::GetFrom(other), prop)
                        << name << " in " << other->Name() << " at " << x << ", " << y;
                game.placer.ConfirmWithResult(false);
                game.Frames();
            }
        // Without a least number, a placer that refuses everything would pass.
        EXPECT_GT(fitting, leastFitting) << name;
        game.placer.Cancel();
    }
}

TEST(PropPlacer, WhatIsTickedStandsThereAsShown)
{
    PlacerGame game;
    // The boxes that the room comes with would get in the way of the wishes below.
    for (GameEntity* box : game.Props("box"))
        Destroy(box->object);
    game.Prop("armchair", {1, 0, 0.9f});
    game.Prop("rug", {0.2f, 0, -1.4f});
    GameEntity* apple = game.Prop("apple", {-2.5f, 0, -0.5f});
    game.Seconds(0.5f);
    // Read after the half second, when the apple has come to rest, because the duck is to go
    // exactly there.
    const Vec3 appleAt = apple->GetBoundsSafely().center;
    const struct
    {
        const char *thing, *where;
        float x, z;
        bool mustFit;
    } wishes[] = {{"table", "half over the armchair", 0.25f, 0.55f, false},
        {"table", "over its back", 0.8f, 0.55f, false}, {"stool", "over its arm", 0.45f, 0.9f, false},
        {"duck", "over the apple", appleAt.x, appleAt.z, false}, {"duck", "in the armchair", 1, 1, true},
        {"armchair", "half on the rug", -1, -1.4f, true}, {"stool", "half on the rug", 1.5f, -1.4f, true}};
    for (const auto& [thing, where, x, z, mustFit] : wishes) {
        SCOPED_TRACE(std::string(thing) + " " + where);
        game.Buy(thing);
        // Pointing hits whatever comes first in the line of sight, so the thing may be shown away
        // from x and z. The loop below moves the placer five times by the gap that remains.
        game.PointAt(Vec3{x, 0, z});
        for (int i = 0; i < 5; ++i) {
            const Vec3 shown = game.placer.ActivePropPlacerObject()->PlacingEntity()->transform->Position();
            game.placer.transform->Position(
                game.placer.positioner->Steer({x - shown.x, z - shown.z}, *Camera::Main()));
            game.Frames();
        }
        game.Frames();
        // Some wishes may be refused. But what can be placed has to stand there, whether it had to
        // fit or not.
        EXPECT_TRUE(game.placer.CanPlace() || !mustFit);
        if (game.placer.CanPlace()) {
            game.Place();
            GameEntity* prop = game.placer.LastPlacedEntity();
            const Rigidbody* body = prop->PhysicsInfo().GetRigidbodyWithMaxMass();
            // This is the world's up as seen from the body. Turned back by a later rotation it
            // shows how far the body has tilted since, however it was turned when placed. 0.95
            // allows about 18 degrees.
            const Vec3 was = body->Position(), up = body->Rotation().Inverse() * Vec3::Up;
            game.Seconds(2);
            EXPECT_GT((body->Rotation() * up).y, 0.95f);
            EXPECT_LT(Distance(body->Position(), was), 0.15f);
            Destroy(prop->object);
            game.points.Prop(10);
        } else {
            // Only the duck is held to this: when refused, it must be shown above the apple and
            // not inside it.
            const float bottom = game.placer.ActivePropPlacerObject()->Bounds().Min().y;
            EXPECT_TRUE(std::string(thing) != "duck" || bottom > 0.1f) << "nobody sees it in there";
            game.placer.Cancel();
        }
        game.Frames(2);
    }
}

// Whoever taps fast puts the next thing down before it was shown anywhere, or where something has just come
// to be.
TEST(PropPlacer, WhatIsPutDownAtOnceBeginsInNothing)
{
    PlacerGame game;
    // Places without letting a frame pass, and then looks for anything foreign within the prop's
    // bounds. They are shrunk to 0.9, so the floor below doesn't count.
    const auto isInNothing = [&](std::string_view thing) {
        game.placer.Place();
        GameEntity* prop = game.placer.LastPlacedEntity();
        // If the placing failed, the last entity could still be the one before, so its merchandise
        // is compared as well.
        if (!prop || prop->Merchandise() != PropGame::MerchandiseOf(thing))
            return false;
        const Bounds box = prop->GetBoundsSafely();
        return std::ranges::all_of(Physics::OverlapBox(box.center, box.Size() * 0.9f),
            [&](const Collider* other) { return GameEntity::GetFrom(other) == prop; });
    };
    game.Buy("bed");
    game.PointAt(Vec3{0, 0, 0});
    EXPECT_TRUE(isInNothing("bed"));
    // Buy would let two frames pass, and the apple would already have been shown somewhere.
    // Calling the agent directly puts it down at once, where the bed has just come to be.
    game.Get<MerchandiseAgent>("Shop")->Actor(PropGame::MerchandiseOf("apple"));
    game.Get<MerchandiseAgent>("Shop")->PurchaseIfNeededAndPlaceProp(true);
    EXPECT_TRUE(isInNothing("apple"));
}

TEST(PropPlacer, BoxesArePiledUp)
{
    PlacerGame game;
    GameEntity* lower = game.Prop("box", {0.8f, 0, 0.3f});
    game.Seconds(0.5f);
    game.Buy("box");
    // The point lies above the middle of the lower box, so that the line of sight meets its upper
    // part.
    game.PointAt(lower->GetBoundsSafely().center + Vec3{0, 0.3f, 0});
    game.Place();
    ASSERT_FALSE(game.placer.IsWorking());
    // A bottom above 0.4 means that it stands on the other box and not beside it.
    EXPECT_GT(game.placer.LastPlacedEntity()->GetBoundsSafely().Min().y, 0.4f);
}

TEST(PropPlacer, AWindowShowsTheHourAlsoInTheHand)
{
    PlacerGame game;
    GameEntity* hung = game.Prop("window", {-2.75f, 1.6f, 2.9f});
    // Joins the names of the sky sprites below the window, which makes two looks comparable as
    // text.
    const auto view = [](GameEntity* window) {
        std::string shown;
        for (const SpriteRenderer* sky : window->GetAllBelow<SpriteRenderer>())
            shown += sky->Name();
        return shown;
    };
    std::set<std::string> views;
    for (const int hour : {12, 21, 23}) {
        game.Story().Settings().clockStartHour = hour;
        game.Frames(3);
        views.insert(view(hung));
        // The window is held once as merchandise, as if new, and once as the hung one itself, as
        // when it is moved. Both have to show the sky of the hung one.
        for (const MerchandiseOrGameEntity& held : {MerchandiseOrGameEntity(hung->Merchandise()), {hung}}) {
            game.placer.Target().CopyFrom(held);
            game.Frames(3);
            EXPECT_EQ(view(game.placer.ActivePropPlacerObject()->PlacingEntity()), view(hung)) << hour;
            game.placer.Target().SetToNull();
            // The hung window has itself been the target in one of the two rounds, so it is
            // switched on again before the next view is read.
            hung->object->Active(true);
            game.Frames(2);
        }
    }
    // If the sky never changed, the comparisons above would all hold. Three different views rule
    // that out.
    EXPECT_EQ(views.size(), 3u) << "by day, at dusk and at night";
}

TEST(PropPlacer, TheOtherPositionersStopAtTheFirstTouch)
{
    // Each text opens a component and leaves its braces open. The scene below adds the reference
    // to the placer and closes them.
    for (const std::string kind : {"PropPlacerObjectBoundsPositioner: {",
             "PropPlacerSweepTestPositioner: {gameEntityDummy: $model/GameEntityDummy, "})
    {
        PropGame game(R"(
- {name: Eye, tag: Main Camera, position: [0, 2, -6], components: [Camera]}
- {name: Wall, position: [0, 2, 3.5], components: [BoxCollider: {size: [10, 4, 1]}]}
- {name: Model, id: model, components: [TemplateSpawner, GameEntityDummy: {colliderCleanMethod: Disable}]}
- name: Placer
  id: placer
  components:
  - TemplateSpawner
  - GameEntityDummy
  - PropPlacerPreviewObject: {gameEntityDummy: $placer/GameEntityDummy}
  - PropPlacer: {defaultYawAngle: 0, defaultPlacerObject: $placer/PropPlacerPreviewObject, positioner: $seeker}
  children: [{name: Seeker, id: seeker, components: [Rigidbody: {kinematic: true}, )" +
            kind + "propPlacer: $placer/PropPlacer}]}]");
        game.Frames();
        PropPlacer& placer = *PropPlacer::Instance();
        placer.Target().Merchandise(game.MerchandiseOf("crate"));
        placer.MoveToViewportPoint({0.5f, 0.5f});
        game.Frames();
        // The wall is 1 thick round z 3.5, so its face is at 3. A crate that touches it with its
        // middle at 2.65 reaches 0.35 forward.
        EXPECT_LT(Distance(placer.transform->Position(), {0, 2, 2.65f}), 0.04f) << kind;
    }
}

TEST(DecoMoveTool, TakesTheStackAlongOrLeavesAllAsItWas)
{
    PlacerGame game;
    GameEntity* table = game.Prop("table", {1, 0, 0});
    const GameEntity *lower = game.Prop("block_red", {0.6f, 0.94f, 0}),
                     *upper = game.Prop("block_blue", {0.6f, 1.41f, 0}),
                     *beside = game.Prop("can", {2.4f, 0, 0});
    game.Seconds(1);
    const Vec3 tableWas = table->transform->Position(), upperWas = upper->transform->Position();
    // Takes the table with the move tool and carries it to the other side. The point lies on the
    // table top next to the blocks, so that the tool meets the table and not the stack.
    const auto pickUp = [&] {
        game.Take("move");
        game.PointAt(table->transform->Position() + Vec3{0.6f, 0.88f, -0.4f});
        game.Place();
        ASSERT_EQ(game.placer.Target().GameEntity(), table);
        game.PointAt({-1, 0, -1.2f});
    };

    pickUp();
    // What stands on the table goes with it into the hand and is hidden meanwhile. The can on the
    // floor next to it is not part of the stack.
    EXPECT_FALSE(lower->object->ActiveInHierarchy());
    EXPECT_TRUE(beside->object->ActiveInHierarchy());
    game.placer.Cancel();
    EXPECT_LT(Distance(upper->transform->Position(), upperWas), 1e-3f);
    game.Seconds(1);

    pickUp();
    game.placer.YawAngle(90);
    game.Frames(2);
    game.Place();
    game.Seconds(2);
    // The way from (1, 0, 0) to about (-1, 0, -1.2) is some 2.3 long.
    EXPECT_GT(Distance(table->transform->Position(), tableWas), 1.5f);
    // The table has been turned by 90 degrees, so the block is compared in the table's own space,
    // where its offset must not have changed.
    EXPECT_LT(
        Distance(table->transform->PointToLocal(upper->transform->Position()), upperWas - tableWas), 0.03f);
    // After the journey the blocks belong to the room again, and the table has no body but its
    // own.
    EXPECT_EQ(upper->object->Parent(), game.Rooms().CurrentRoom()->object);
    EXPECT_EQ(table->PhysicsInfo().Rigidbodies().size(), 1u);
}

TEST(DecoTools, TheBinTakesPropsButNeitherFixturesNorHim)
{
    PlacerGame game;
    const Ref<GameEntity> can = game.Prop("can", {0, 0, 0});
    game.Take("bin");
    // A spot on a fixture, the man himself and bare floor. At each of them Place has to do
    // nothing, and the tool stays in hand for the next.
    for (const Vec3 point :
        {Vec3{-2.75f, 0.3f, 0.7f}, game.Find("Man")->GetBelow<Rigidbody>()->Position(), Vec3{1, 0, 0}})
    {
        game.PointAt(point);
        EXPECT_FALSE(game.placer.CanPlace());
        game.Place();
    }
    game.PointAt(can);
    game.Place();
    // The Ref turns false once the prop is destroyed. With that the bin has done its work and is
    // put away.
    EXPECT_FALSE(can);
    EXPECT_FALSE(game.placer.IsWorking());
}

TEST(DecoToolAddHashtag, ShowsOnTrialAndStaysOnlyWhenKept)
{
    PlacerGame game;
    GameEntity *can = game.Prop("can", {0, 0, 0}), *teddy = game.Prop("teddy", {-1, 0, 0});
    game.Buy(Sticker("blue"));
    game.PointAt(can);
    // On trial the hashtag is on the prop but not in its save. Pointing elsewhere takes it off
    // again.
    EXPECT_EQ(Stuck(can, "blue"), std::pair(1, false));
    game.PointAt(teddy);
    EXPECT_EQ(Stuck(can, "blue"), std::pair(0, false));
    game.Place();
    // Placing writes it into the save at once, before the question is answered. So the no has to
    // clear both, and the cancel then returns the point.
    EXPECT_EQ(Stuck(teddy, "blue"), std::pair(1, true));
    game.placer.ConfirmWithResult(false);
    game.Frames(3);
    game.placer.Cancel();
    game.Frames(2);
    EXPECT_EQ(Stuck(teddy, "blue"), std::pair(0, false));
    EXPECT_EQ(game.points.Creativity(), 10);

    game.Buy(Sticker("quack"));
    game.placer.LockPositionEntity(can);
    game.Frames(2);
    // This one shows nothing on trial, and is there only after it has been placed.
    EXPECT_EQ(Stuck(can, "quack"), std::pair(0, false));
    game.Place();
    game.placer.ConfirmWithResult(true);
    game.Frames(2);
    EXPECT_EQ(Stuck(can, "quack"), std::pair(1, true));
    EXPECT_EQ(game.points.Creativity(), 9);
    // The tool must not outlive its use, or it would go on working on what is pointed at.
    EXPECT_TRUE(Scenes::FindAll<DecoToolAddHashtag>().empty());
}

TEST(DecoToolAddHashtag, OneThatFailsAsksNothingAndGivesBackExactlyItself)
{
    using enum DecoToolForGameEntity::FailBehaviourType;
    // Two purchases bring the points from 10 to 8 and the stock to 2, and using one leaves 1.
    // Recovering the amount gives 2 and 8, refunding the money gives 1 and 9.
    for (const auto& [behaviour, owned, creativity] : {std::tuple{RecoverAmount, 2, 8}, {RefundMoney, 1, 9}})
    {
        PlacerGame game;
        GameEntity* can = game.Prop("can", {0, 0, 0});
        Sticker("quack")->Purchase();
        Sticker("quack")->Purchase();
        game.Buy(Sticker("quack"));
        game.PointAt(can);
        DecoToolAddHashtag* tool = Scenes::Find<DecoToolAddHashtag>();
        tool->failBehaviourType = behaviour;
        // The can is valid until the placer has accepted it. Changing the valid entities at that
        // very moment makes the tool fail after the placing and not before.
        const EventToken refuse =
            game.placer.Placed.Add([&](auto...) { tool->validEntities = {game.Props("box")[0]}; });
        // A tool that has failed must not ask whether to keep its work.
        const EventToken asked = game.placer.onConfirmStart.Add([](Transform*) { ADD_FAILURE(); });
        game.Place();
        game.placer.Cancel();
        EXPECT_FALSE(game.placer.IsWorking());
        EXPECT_EQ(Stuck(can, "quack"), std::pair(0, false));
        EXPECT_EQ(Sticker("quack")->Amount(), owned);
        EXPECT_EQ(game.points.Creativity(), creativity);
    }
}

TEST(DecoToolAddHashtag, WhatWouldChangeNothingIsRefused)
{
    PlacerGame game;
    struct Case
    {
        std::string sticker;
        std::vector<std::string> has;
        bool isRefused;
    };
    // The order matters: contrary may join a remote, but a remote may not come after contrary.
    // Both need something to switch and are refused where a button does it already. Walk is turned
    // down by fixed, yet may be given twice, which eyes may not.
    for (const Case& each : {Case{"remote", {}, true}, {"remote", {"light"}, false},
             {"remote", {"light", "contrary"}, true}, {"contrary", {"light", "remote"}, false},
             {"remote", {"light", "button"}, true}, {"contrary", {"light", "button"}, true},
             {"walk", {"fixed"}, true}, {"walk", {"walk"}, false}, {"eyes", {"eyes"}, true}})
    {
        SCOPED_TRACE(each.sticker + " on " + testing::PrintToString(each.has));
        GameEntity* crate = game.Prop("crate", {0.8f, 0, 0.3f});
        for (const std::string& name : each.has)
            crate->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>("hashtags/" + name));
        game.points.Creativity(2);
        game.Buy(Sticker(each.sticker));
        game.PointAt(crate);
        // Refusal has to show while one is still pointing, before anything is placed.
        EXPECT_EQ(game.placer.CanPlace(), !each.isRefused);
        game.placer.Cancel();
        game.Frames(2);
        // The points were set to 2 before the purchase, so a cancel that kept the price would
        // leave fewer.
        EXPECT_EQ(game.points.Creativity(), 2);
        Destroy(crate->object);
        game.Frames();
    }
}

TEST(Catalogue, EveryPropOnSaleCanBePutDownAndComesBackTomorrow)
{
    PlacerGame game;
    const LogRecorder log(LogRecorder::Loud);
    for (Merchandise* thing : PropGame::Load<MerchandiseShopAsset>("shop/shops/props")->merchandises) {
        // 3 has to be enough for any prop in the shop, and a prop that costs nothing would fail
        // the check further down.
        game.points.Prop(3);
        game.Buy(thing);
        // Things with a mount need a wall. The others go to a free spot on the floor.
        const bool hangs = thing->Template()->Get<PropMount>();
        game.PointAt(hangs ? Vec3{-2.75f, 2.5f, 3} : Vec3{0.8f, 0, 0.3f});
        game.Place();
        ASSERT_FALSE(game.placer.IsWorking()) << thing->Name();
        EXPECT_LT(game.points.Prop(), 3) << thing->Name();
        game.Saver().SaveHouse();
        // The prop placed last is the last one in the save, and its id has to lead back to the
        // merchandise it came from.
        ASSERT_EQ(game.Saver().Data()->propDatas.back()->id.FindMerchandise(), thing) << thing->Name();
        // Clears the spot, since the next thing is put down in the same place.
        Destroy(game.placer.LastPlacedEntity()->object);
        game.Frames();
    }
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(Catalogue, EveryStickerOnSaleCanBeUndoneOrKeptForTomorrow)
{
    PlacerGame game;
    const LogRecorder log(LogRecorder::Loud);
    for (Merchandise* sticker : PropGame::Load<MerchandiseShopAsset>("shop/shops/stickers")->merchandises) {
        SCOPED_TRACE(sticker->Name());
        const std::string name = sticker->Name().substr(std::strlen("sticker_"));
        GameEntity* crate = game.Prop("crate", {0.8f, 0, 2.4f}); // At the wall, for wall-hang.
        if (name == "remote" || name == "contrary")              // Those want something to switch.
            crate->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>("hashtags/light"));
        game.points.Creativity(2);
        game.Buy(sticker);
        // The sticker is bought once. The no comes first and leaves it in hand, so the second
        // round can keep that same one.
        for (const bool keeps : {false, true}) {
            game.PointAt(crate);
            game.Place();
            ASSERT_TRUE(game.placer.IsConfirming());
            game.placer.ConfirmWithResult(keeps);
            // Looks away from the crate, so that a sticker on mere trial is not mistaken for one
            // that stayed.
            game.PointAt({-2, 3, 3});
            game.Seconds(0.5f);
            EXPECT_EQ(Stuck(crate, name), std::pair(int(keeps), keeps));
        }
        game.Saver().SaveHouse();
        game.Saver().LoadHouseFromData(game.Saver().Data().get());
        game.Seconds(0.2f);
        // Loading builds the props anew, so the old pointer is of no use and the crate has to be
        // looked up again.
        crate = game.Props("crate").at(0);
        EXPECT_EQ(Stuck(crate, name), std::pair(1, true));
        Destroy(crate->object);
        game.Frames();
    }
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

TEST(DecoToolInteractions, PokingPressesButtonsAndSwingsHingesAboutTheirOwnAxis)
{
    // Writes a prop that floats, is turned about all three axes and has its anchor off the middle.
    // A swing about a world axis or about the centre would then end in a wrong pose.
    const auto hinged = [](std::string name, std::string x, std::string limits) {
        return "- name: " + name + "\n  tag: Prop\n  position: [" + x +
            ", 2, -1]\n  rotation: [40, 30, 70]\n" +
            "  components: [GameEntity, Rigidbody: {useGravity: false}, BoxCollider: {size: [0.5, 0.5, "
            "0.5]},\n"
            "    HingeJoint: {axis: [0, 1, 0], anchor: [0.05, 0, 0]" +
            limits + "}, HingeJointReInitializer]\n";
    };
    PlacerGame game(hinged("Lid", "1", ", useLimits: true, max: 90") + hinged("Wheel", "2.5", ""));
    GameEntity* lamp = game.Prop("lamp", {-1, 0, -1});
    game.Take("move");
    const auto poke = [&](Vec3 point) {
        game.PointAt(point);
        EXPECT_TRUE(game.placer.CanInteract());
        game.placer.Interact();
        game.Seconds(1);
    };
    // Read before the poke, since it matters only that the lamp's button moves, not which way.
    const float before = lamp->TryGetHashtagFunction<ButtonHashtagFunc>()->RawProgress();
    poke({-1, 2.3f, -1});
    EXPECT_NE(lamp->TryGetHashtagFunction<ButtonHashtagFunc>()->RawProgress(), before);

    const Quat rest = Quat::Euler(40, 30, 70);
    // The lid has limits and goes to the far one, then back. The wheel has none and turns on by
    // 22.5 with each poke.
    for (const auto& [name, angle] : {std::pair{"Lid", 90.0f}, {"Lid", 0}, {"Wheel", 22.5f}, {"Wheel", 45}}) {
        const Transform& part = *game.Find(name)->transform;
        poke(part.Position());
        // The turn is multiplied on the right, so it is about the part's own y axis after the rest
        // rotation.
        EXPECT_LT(Angle(part.Rotation(), rest * Quat::Euler(0, angle, 0)), 2) << name << " " << angle;
    }
    // A plain box has neither a button nor a hinge.
    game.PointAt(game.Props("box")[5]);
    EXPECT_FALSE(game.placer.CanInteract());
}

TEST(DecoToolInteractions, TheCataloguesDoorsAndLidsOpenAndShutAgainTomorrow)
{
    PlacerGame game;
    for (const char* name : {"wardrobe", "teapot"}) {
        SCOPED_TRACE(name);
        game.Prop(name, {0.5f, 0, 0})->transform->Rotation(Quat::Euler(0, 180, 0));
        // Looked up afresh at each use, because loading the house replaces the prop and its hinge.
        const auto hinge = [&] { return game.Props(name).at(0)->GetBelow<HingeJoint>(); };
        const auto poke = [&] {
            game.Take("move");
            game.PointAt(hinge()->GetBelow<Collider>()->Bounds().center);
            EXPECT_TRUE(game.placer.CanInteract());
            game.placer.Interact();
            game.Seconds(0.7f);
            // Puts the tool away, so that the house is saved without anything in hand.
            game.placer.Cancel();
            // The angle is taken against the body that the part hangs on, so it doesn't matter how
            // the prop stands in the room.
            return Angle(hinge()->transform->Rotation(), hinge()->ConnectedBody()->transform->Rotation());
        };
        game.Seconds(0.5f);
        EXPECT_GT(poke(), 80);
        game.Saver().SaveHouse();
        game.Saver().LoadHouseFromData(game.Saver().Data().get());
        game.Seconds(0.2f);
        // The same poke now has to shut it. It can do that only if the loaded prop came back open
        // and still knows its closed pose.
        EXPECT_LT(poke(), 25);
        Destroy(game.Props(name).at(0)->object);
        game.Frames(2);
    }
}

TEST(DecoToolInteractions, WhatSoundsLivesOrWalksCanBePoked)
{
    PlacerGame game;
    const LogRecorder log(LogRecorder::Loud);
    for (const char* name : {"duck", "teddy", "dog"}) {
        GameEntity* prop = game.Prop(name, {0.5f, 0, 0});
        game.Take("move");
        game.PointAt(prop);
        EXPECT_TRUE(game.placer.CanInteract()) << name;
        game.placer.Interact();
        game.Seconds(0.5f);
        Destroy(prop->object);
        game.Frames();
    }
    // Exceptions count here too, so a poke whose handler throws is noticed as well as one that
    // warns.
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error) + log.Count(LogKind::Exception), 0);
}

TEST(DreamCoinsFlyToDecoCommand, TheCounterWaitsForThePointsAndAStopGivesItBack)
{
    HouseGame game(R"(
- {name: Real, id: real, components: [PlayerIntNumberSync: {intType: ScoreProp}]}
- {name: Counter, id: counter, components: [IntBehaviour, CopyNumberBehaviour: {source: $real}]}
- {name: Held, id: held, components: [IntBehaviour: {maxValue: 99}]}
- {name: Flyer, id: flyer, position: [9, 0, 0], components: [IntBehaviour, SimpleTransitionManager]}
- name: Flight
  id: flight
  components:
  - TweenFloatCommand: {tweener: {time: 0.2}, valueUpdate: [{target: $held/IntBehaviour, call: ValueAsFloat, pass: true}]}
  - DreamCoinsFlyToDecoCommand: {propDisplayNumberCopier: $counter, tweenPropCount: $held, flyerDreamCoinsCount: $flyer,
      tweenPropCountCommand: $flight/TweenFloatCommand, flyerTransition: $flyer, flyToWaypoint: $counter}
)");
    auto* flight = game.Get<PointsFlyToDecoCommandBase>("Flight");
    const IntBehaviour* counter = game.Get<IntBehaviour>("Counter");
    StoryPoints& points = game.Story().Points();
    points.Prop(1);
    // In the first round the points go from 1 to 3 and the counter stays at 1 until the flight is
    // over. The second starts at 3, is stopped after half a second, and has to show 5 almost at
    // once.
    for (const bool isCutShort : {false, true}) {
        const int before = points.Prop();
        points.DreamCoin(2);
        flight->Execute();
        game.Seconds(0.5f);
        // The points are booked when the flight begins, and the coins are gone. Only the display
        // waits.
        EXPECT_EQ(std::tuple(points.Prop(), points.DreamCoin(), counter->Value()),
            std::tuple(before + 2, 0, before));
        if (isCutShort)
            flight->Stop();
        game.Seconds(isCutShort ? 0.1f : 1.5f);
        EXPECT_EQ(counter->Value(), before + 2);
    }
}

TEST(DecoToolInteractionHintsSpawner, MarksWhatCanBePokedInTheRoomThatHeIsIn)
{
    PlacerGame game(R"(
- {template: shop/tools/move, id: tool}
- {name: Hint, id: hint, components: [PropPlacerObjectInteractionInfoSync]}
- name: Marks
  active: false
  components:
  - TemplateSpawner: {template: $hint}
  - AgentsSpawner
  - DecoToolInteractionHintsSpawner: {interactions: $tool/DecoToolInteractions}
)");
    SceneObject& hints = *game.Find("Marks");
    // The hints are spawned when the object is switched on, so it goes off and on again to take in
    // props that were added since.
    const auto count = [&] {
        hints.Active(false);
        game.Frames(2);
        hints.Active(true);
        game.Frames(2);
        return hints.ChildCount();
    };
    game.Prop("crate", {-1, 0, 0});
    EXPECT_EQ(count(), 0);
    game.Prop("radio", {0, 0, 0});
    game.Prop("wardrobe", {2, 0, 0});
    EXPECT_EQ(count(), 2);
    game.Enter("Attic");
    // Read without switching off and on: going into another room must by itself clear the hints of
    // the last one.
    EXPECT_EQ(hints.ChildCount(), 0);
}

TEST(PropPlacerTargetGameEntitySync, TellsOfThePropUnderAToolRatherThanOfTheTool)
{
    PlacerGame game(R"(
- name: Watcher
  id: watcher
  components:
  - PlacerWatcher
  - PropPlacerTargetGameEntitySync: {onGameEntityChanged: [{target: $watcher/PlacerWatcher, call: PointedAt, pass: true}]}
)");
    // A reference to the watcher's own field, so it shows what the watcher was told last without
    // being fetched again.
    const Ref<GameEntity>& told = game.Get<PlacerWatcher>("Watcher")->pointedAt;
    GameEntity* can = game.Prop("can", {0, 0, 0});
    game.Take("bin");
    game.PointAt(can);
    // The placer's target is the bin, yet the can under it is what has to be reported.
    EXPECT_EQ(told, can);
    game.PointAt({1, 0, 0});
    EXPECT_FALSE(told);
}

TEST(DecoToolForGameEntityEventTrigger, PassesOnWhatItsToolHasDone)
{
    PlacerGame game(R"(
- name: Watcher
  id: watcher
  components: [PlacerWatcher]
  children:
  - {name: Trigger, active: false, components: [DecoToolForGameEntityEventTrigger: {onSuccess: [{target: $watcher/PlacerWatcher, call: PointedAt, pass: true}]}]}
)");
    GameEntity* can = game.Prop("can", {0, 0, 0});
    game.Buy(Sticker("blue"));
    SceneObject* trigger = game.Find("Trigger");
    // The trigger starts inactive and is switched on only below the tool, so that its tool is
    // there to be found when it wakes.
    trigger->SetParent(game.placer.ActivePropPlacerObject()->PlacingEntity()->object);
    trigger->Active(true);
    game.PointAt(can);
    game.Place();
    EXPECT_EQ(game.Get<PlacerWatcher>("Watcher")->pointedAt, can);
}

TEST(DecoToolInteractionsEventTrigger, TellsOfEachPokeWhileItIsOn)
{
    PlacerGame game(Wired("- {name: Listener, active: false, components: [DecoToolInteractionsEventTrigger: "
                          "{onInteracted: @poked}]}\n"));
    game.Prop("lamp", {-1, 0, -1});
    game.Take("move");
    SceneObject* listener = game.Find("Listener");
    listener->SetParent(Scenes::Find<DecoToolInteractions>()->object);
    // The second poke happens while the listener is off. Expecting an empty text there also relies
    // on Overheard not repeating what it gave before.
    for (const bool isOn : {true, false}) {
        listener->Active(isOn);
        game.PointAt({-1, 2.3f, -1});
        game.placer.Interact();
        game.Seconds(1);
        EXPECT_EQ(Overheard(), isOn ? "poked" : "");
    }
}

TEST(GameEntityFinderByHashtag, AppliesToAWholeCategoryUnlessItMeansTheVeryHashtag)
{
    TestGame game;
    DecoToolAddHashtag::GameEntityFinderByHashtag finder;
    finder.hashtags = {Create<MaterialHashtag>("red")};
    // The null entry has to be passed over, not taken for a match or followed.
    const std::vector<Ref<Hashtag>> blue{nullptr, Create<MaterialHashtag>("blue")};
    // By default the kind of hashtag decides, so red stands for blue, but not for a plain hashtag.
    // Compared by instance, nothing but the very same object counts.
    EXPECT_TRUE(finder.IsApplicableFor(blue));
    EXPECT_FALSE(finder.IsApplicableFor({Create<Hashtag>("walk")}));
    finder.compareMethod = HashtagCompareMethod::Instance;
    EXPECT_FALSE(finder.IsApplicableFor(blue));
    EXPECT_TRUE(finder.IsApplicableFor(finder.hashtags));
}
