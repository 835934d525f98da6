// The house is furnished through the real screen, with each kind of device.
#include "engine/core/RectTransform.h"
#include "engine/rendering/Camera.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/shop/merchandise/MerchandiseAgent.h"
#include "tests/game/house/HouseGame.h"
#include "tests/play/PlayGame.h"

using namespace game;

namespace {

class Decorating : public PlayGame
{
public:
    Decorating() : PlayGame("decorating"), points(HouseGame::Story().Points())
    {
        Play("- {frame: 1, connect: 0}");
        Seconds(2);
    }

    template<class... Arguments>
    void Do(std::string_view steps, const Arguments&... arguments)
    {
        Play(Strings::Format(steps, arguments...));
        Seconds(0.4f);
    }

    void Press(std::string_view button) { Do("- {{frame: 1, pad: 0, button: {0}}}", button); }
    void Type(std::string_view key) { Do("- {{frame: 1, key: {0}}}", key); }
    void PointAt(Vec2 point) { Do("- {{frame: 1, move: [{0}, {1}]}}", point.x, point.y); }
    void Click(Vec2 point)
    {
        Do("- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 6, mouse: 0}}", point.x, point.y);
    }
    void Tap(Vec2 point)
    {
        Do("- {{frame: 1, touch: 0, phase: Began, pos: [{0}, {1}]}}\n- {{frame: 5, touch: 0, phase: Ended}}",
            point.x, point.y);
    }

    /// By the left stick, until the placer is over a point of the room.
    void SteerTo(Vec3 point)
    {
        for (int i = 0; i < 200; ++i) {
            const Vec2 way = OnScreen(point) - OnScreen(Placer().transform->Position());
            if (way.Length() < 12)
                break;
            Stick(way.Normalized() * Clamp(way.Length() / 100, 0.5f, 1.0f));
            Frames(2);
        }
        Stick({});
        Frames(5);
    }

    static PropPlacer& Placer() { return *PropPlacer::Instance(); }
    static Vec2 OnScreen(Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); }
    static Vec2 OnScreen(GameEntity* prop) { return OnScreen(prop->GetBoundsSafely().center); }

    /// Of the button or hint of that name that is shown.
    static Vec2 Shown(std::string_view name)
    {
        for (RectTransform* rect : Scenes::FindAll<RectTransform>())
            if (rect->Name() == name)
                return *InputScript::centreOf(*rect->object);
        throw std::runtime_error(std::string(name) + " isn't shown");
    }

    static Vec2 Slot(size_t index)
    {
        return *InputScript::centreOf(*Find("Decorate")->GetAllBelow<MerchandiseAgent>().at(index)->object);
    }

    /// In all four rooms.
    static size_t Count(std::string_view prop) { return HouseGame::Props(prop).size(); }
    static size_t TagsOf(GameEntity* prop) { return prop->HashtagContainer()->Hashtags().size(); }

    StoryPoints& points;
};

}

TEST(Decorating, WithThePad)
{
    Decorating game;
    game.Press("Right");
    game.Press("South");
    EXPECT_EQ(game.points.Prop(), 10);
    game.Press("East");
    EXPECT_EQ(game.points.Prop(), 12);

    game.Press("South");
    game.SteerTo({-0.8f, 0, 0});
    game.Press("Right");
    game.Press("Right");
    game.Press("South");
    ASSERT_EQ(game.Count("armchair"), 1u);
    const Ref<GameEntity> chair = HouseGame::Props("armchair")[0];
    EXPECT_LT(Distance(chair->transform->Position(), {-0.8f, 0, 0}), 0.3f);
    EXPECT_NEAR(chair->transform->Eulers().y, 210, 0.1f);
    EXPECT_EQ(game.points.Prop(), 10) << "the press that put it down bought nothing";

    game.Press("Down");
    const size_t tags = game.TagsOf(chair);
    game.Press("South");
    game.SteerTo(chair->GetBoundsSafely().center);
    game.Press("South");
    ASSERT_TRUE(game.Placer().IsConfirming());
    game.Press("East");
    game.Press("East");
    EXPECT_EQ(game.TagsOf(chair), tags);
    EXPECT_EQ(game.points.Creativity(), 3);

    game.Press("Down");
    game.Press("Down");
    game.Press("South");
    EXPECT_FALSE(chair);
    game.SteerTo(HouseGame::Props("box")[5]->transform->Position());
    game.Press("South");
    EXPECT_TRUE(game.Placer().Target().GameEntity()) << "the last six are picked up rather than binned";
    game.Press("East");
    game.Press("East");
    EXPECT_FALSE(game.Placer().IsWorking());

    game.points.Prop(1);
    for (int i = 0; i < 3; ++i)
        game.Press("Left");
    game.Press("South");
    game.SteerTo({0, 0, 0});
    game.Press("South");
    EXPECT_EQ(game.Count("box"), 7u);
    game.Press("South");
    EXPECT_FALSE(game.Find("Decorate")->Active()) << "with all spent, Done is what comes next";
}

TEST(Decorating, WithMouseAndKeys)
{
    Decorating game;
    game.Click(game.Slot(6));
    game.PointAt(game.OnScreen(Vec3{-2.8f, 0.3f, 0.2f}));
    game.Type("Backspace");
    game.Click(game.Slot(6));
    game.Click(game.OnScreen(Vec3{0, 0, 0.6f}));
    ASSERT_EQ(game.Count("table"), 1u);
    GameEntity* table = HouseGame::Props("table")[0];

    game.Click(game.Slot(0));
    game.Type("Q");
    game.Click(game.OnScreen(table->transform->Position() + Vec3{-0.4f, 0.93f, 0}));
    game.Seconds(1);
    const GameEntity* box = game.Placer().LastPlacedEntity();
    ASSERT_GT(box->transform->Position().y, 1);
    EXPECT_EQ(game.points.Prop(), 9);

    game.Click(game.Shown("Move"));
    game.Click(game.OnScreen(table->transform->Position() + Vec3{0.7f, 0.93f, 0}));
    game.Type("Tab");
    game.Seconds(1);
    game.Click(game.OnScreen(Vec3{-2, 0, 0.8f}));
    game.Seconds(1);
    EXPECT_EQ(box->GetAbove<Room>()->Name(), "Lounge");
    EXPECT_GT(box->transform->Position().y, 1);
    EXPECT_NEAR(box->transform->Position().x, table->transform->Position().x - 0.4f, 0.2f);
}

TEST(Decorating, ByTouch)
{
    Decorating game;
    game.Tap(game.Slot(2));
    game.Tap(game.Shown("Put back"));
    EXPECT_EQ(game.points.Prop(), 12);

    game.Tap(game.Slot(2));
    game.Tap(game.OnScreen(Vec3{0.5f, 0, 0.5f}));
    game.Tap(game.Shown("Turn"));
    EXPECT_EQ(game.Count("lamp"), 0u);
    game.Tap(game.Shown("Place"));
    ASSERT_EQ(game.Count("lamp"), 1u);
    GameEntity* lamp = HouseGame::Props("lamp")[0];
    EXPECT_LT(Distance(lamp->transform->Position(), {0.5f, 0, 0.5f}), 0.1f);
    EXPECT_NEAR(lamp->transform->Eulers().y, 195, 0.5f);

    const Vec2 shade = game.OnScreen(lamp->transform->Position() + Vec3::Up * 2.3f);
    game.Tap(game.Shown("Move"));
    game.Tap(shade);
    game.Tap(game.Shown("Poke"));
    EXPECT_EQ(lamp->TryGetHashtagFunction<ButtonHashtagFunc>()->RawProgress(), 0);

    game.Tap(game.Shown("Stickers"));
    game.Tap(game.Slot(0));
    game.Tap(shade);
    game.Tap(game.Shown("Place"));
    game.Tap(game.Shown("Keep"));
    EXPECT_FALSE(game.Placer().IsWorking());
    EXPECT_LT(game.points.Creativity(), 3);
}

TEST(Decorating, DreamCoinsBecomePointsWhenTheShopOpens)
{
    Decorating game;
    HouseGame::Story().MarkHasPlayedDeco();
    game.Find("Decorate")->Active(false);
    game.points.Prop(0);
    game.points.DreamCoin(7);
    game.Find("Decorate")->Active(true);
    game.Seconds(4);
    EXPECT_EQ(std::pair(game.points.Prop(), game.points.DreamCoin()), std::pair(2, 1));
    EXPECT_FALSE(game.Find("Coins")->Active());
    game.Press("South");
    EXPECT_TRUE(game.Placer().IsPreviewing());
}

TEST(Doors, HeCrawlsThroughWithAPropInEachHand)
{
    Decorating game;
    game.points.Prop(0);
    game.Seconds(0.5f);
    game.Press("South");
    game.PutMan({0.8f, 0.05f, 0}, Vec3::Right);
    game.Seconds(1);
    const Ref<GameEntity> can = HouseGame::Prop("can", {1.4f, 0, -0.55f}),
                          duck = HouseGame::Prop("duck", {1.4f, 0, 0.55f});
    game.Seconds(0.5f);
    for (const char* key : {"E", "Q"}) {
        game.Do("- {{frame: 1, key: {0}, state: down}}\n- {{frame: 90, key: {0}, state: up}}", key);
        game.Seconds(1.4f);
    }
    const PlayerObjectsPicker& hands = *Player::Instance()->ObjectsPicker();
    ASSERT_TRUE(hands.HasPicked(can.Get()) && hands.HasPicked(duck.Get()));

    for (int i = 0; i < 100 && RoomStorage::CurrentRoomInScene()->Name() == "Bedroom"; ++i) {
        const Vec3 way =
            Camera::Main()->transform->DirectionToLocal(Vec3{5, 0, 0} - Player::Instance()->Position());
        game.Stick(Vec2{way.x, way.z}.Normalized());
        game.Seconds(0.1f);
    }
    game.Stick({});
    game.Seconds(2);
    const Room* lounge = RoomStorage::CurrentRoomInScene();
    ASSERT_EQ(lounge->Name(), "Lounge");
    for (GameEntity* prop : {can, duck}) {
        EXPECT_EQ(prop->GetAbove<Room>(), lounge);
        EXPECT_LT(Distance(prop->transform->Position(), Player::Instance()->Position()), 3);
        EXPECT_TRUE(game.IsInTheRoom(prop->transform->Position()));
    }
}
