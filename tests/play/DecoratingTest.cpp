// The house is furnished through the real screen, with each kind of device.
#include "engine/core/RectTransform.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Rendering.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/ScrollView.h"
#include "framework/ui/canvas/ScreenMapping.h"
#include "framework/wiring/states/GoFsmState.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/common/ui/ScreenRects.h"
#include "game/decoration/placer/KeptClear.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/entities/copies/GameEntityDummy.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/shop/MerchandiseShop.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/MerchandiseAgent.h"
#include "game/shop/previews/MerchandisePreviewer.h"
#include "tests/game/house/HouseGame.h"
#include "tests/pilots/PlayGame.h"
#include "tests/pilots/Visitor.h"

using namespace game;

namespace {

// Furnishes the house by scripted input through the actual screen and checks what lands where,
// what it costs and what the screen says. Decorating writes the input steps and looks things up,
// Decorator turns one deed into the gesture of a pad, of mouse and keys or of a finger, and
// Crawling closes the shop and steers the man through doors. A deed plays its steps and then lets
// time pass, so a test reads the state after the screen has answered. The points are those of the
// running story, so setting them changes the game.
class Decorating : public PlayGame
{
public:
    // The base starts the game before the reference to the points is bound, so there is a story to
    // take them from. The pad is connected first for all tests, also those that use other devices.
    Decorating() : PlayGame("decorating", Seeded()), points(HouseGame::Story().Points())
    {
        Play("- {frame: 1, connect: 0}");
        Seconds(2);
    }

    template<class... Arguments>
    void Do(std::string_view steps, const Arguments&... arguments)
    {
        // The steps go through Format even without arguments, so literal braces must be doubled
        // here, whereas Play takes them single. The pause afterwards lets the screen react before
        // the test looks.
        Play(Strings::Format(steps, arguments...));
        Seconds(0.4f);
    }
    /// Two quick taps.
    void Tap(Vec2 first, Vec2 second, int framesBetween = 4)
    {
        Do("- {{frame: 1, touch: 0, phase: Began, pos: [{0}, {1}]}}\n- {{frame: 4, touch: 0, phase: Ended}}\n"
           "- {{frame: {4}, touch: 0, phase: Began, pos: [{2}, {3}]}}\n"
           "- {{frame: {5}, touch: 0, phase: Ended}}",
            first.x, first.y, second.x, second.y, 4 + framesBetween, 7 + framesBetween);
    }

    void Press(std::string_view button) { Do("- {{frame: 1, pad: 0, button: {0}}}", button); }
    void Type(std::string_view key) { Do("- {{frame: 1, key: {0}}}", key); }
    void PointAt(Vec2 point) { Do("- {{frame: 1, move: [{0}, {1}]}}", point.x, point.y); }
    void Click(Vec2 point)
    {
        // The pointer arrives five frames before the press, so what lies under it is already known
        // when the button goes down. WhatThePointerLeapsToIsMeantInTheSameFrame leaves this gap
        // out on purpose.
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
            // Measured in pixels on the screen, so that the stick pushes the way the eye sees it,
            // and measured anew every two frames because the placer moves. Within 12 pixels it
            // counts as there.
            const Vec2 way = OnScreen(point) - OnScreen(Placer().transform->Position());
            if (way.Length() < 12)
                break;
            // Slows down near the goal but not below half, so it doesn't creep: 150 pixels away
            // give full tilt, 80 give 0.8 and 30 give 0.5.
            Stick(way.Normalized() * Clamp(way.Length() / 100, 0.5f, 1.0f));
            Frames(2);
        }
        // The stick must be let go, or the placer would drift on while the test looks.
        Stick({});
        Frames(5);
    }

    static PropPlacer& Placer() { return *PropPlacer::Instance(); }
    // Puts the sticker straight into his hand without the shelf, so a test can use one that isn't
    // offered there.
    static void TakeSticker(const std::string& name)
    {
        Placer().Target().Merchandise(PropGame::Load<Merchandise>("shop/stickers/sticker_" + name));
    }
    // Needs a tool for things in hand, such as a sticker, the bin or the one for moving; it
    // dereferences what InHand gives.
    static GameEntity* PointedAt() { return DecoToolForGameEntity::InHand()->DetectedEntity(); }
    static Vec2 OnScreen(Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); }
    static Vec2 OnScreen(GameEntity* prop) { return OnScreen(prop->GetBoundsSafely().center); }

    /// Of the button or hint of that name that is shown.
    static Vec2 Shown(std::string_view name)
    {
        // The first match wins, so a name should be on the screen once. A missing one throws, and
        // the test ends with its name rather than with a click into nowhere.
        for (RectTransform* rect : Scenes::FindAll<RectTransform>())
            if (rect->Name() == name)
                return *InputScript::centreOf(*rect->object);
        throw std::runtime_error(std::string(name) + " isn't shown");
    }

    /// In all four rooms.
    static size_t Count(std::string_view prop) { return HouseGame::Props(prop).size(); }
    static size_t TagsOf(GameEntity* prop) { return prop->HashtagContainer()->Hashtags().size(); }

    StoryPoints& points;
};

// The order is that of namesOfHands, which is indexed by these values and by the position in the
// instantiated list.
enum class Hands
{
    Pad,
    MouseAndKeys,
    Touch
};

/// Does each deed in the way of one kind of device.
class Decorator : public Decorating
{
public:
    explicit Decorator(Hands hands) : hands(hands) {}
    // Every test with a Decorator therefore also fails on a logged warning or error. The recorder
    // is a member, so it listens from after the start of the game until this body has run.
    ~Decorator() { EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0); }

    void Mode(std::string_view name)
    {
        // Mouse and finger go straight to the tab; just the pad has to walk there.
        if (hands != Hands::Pad)
            return Hit(Shown(name));
        // Screen y grows upwards, so a tab with a smaller y lies further down. One step is taken
        // at a time and the mode read again, at most four times.
        for (int i = 0; i < 4 && CurrentMode() != name; ++i)
            Press(Shown(name).y < Shown(CurrentMode()).y ? "Down" : "Up");
    }
    static std::string CurrentMode() { return Find("Modes")->GetBelow<GoFsmState>()->Name(); }

    // Compares the merchandise and not a label. It throws for what isn't on the open shelf, so the
    // right mode and size must be chosen beforehand.
    static MerchandiseAgent& SlotOf(std::string_view prop)
    {
        for (MerchandiseAgent* slot : Slots())
            if (slot->Actor() == PropGame::MerchandiseOf(prop))
                return *slot;
        throw std::runtime_error(std::string(prop) + " isn't on the shelf");
    }

    void Buy(std::string_view prop) { Buy(SlotOf(prop)); }

    void Buy(MerchandiseAgent& slot)
    {
        const auto x = [](SceneObject* object) { return InputScript::centreOf(*object)->x; };
        if (hands == Hands::Pad) {
            // The marker goes one slot at a time towards the wanted one. If it is on something
            // that isn't a slot, Left is pressed to bring it back to the shelf.
            for (int i = 0; i < 20 && Selected() != slot.object; ++i)
                Press(
                    Selected()->Get<MerchandiseAgent>() && x(Selected()) < x(slot.object) ? "Right" : "Left");
            return Press("South");
        }
        const Vec2 shelf = Shown("View");
        // Scrolls until the slot is within 680 pixels of the middle of the view, where it can be
        // hit. Way -1 brings in what lies further right and 1 what lies further left.
        for (int i = 0; i < 30 && std::abs(x(slot.object) - shelf.x) > 680; ++i)
            Scroll(shelf, x(slot.object) > shelf.x ? -1 : 1);
        Hit(*InputScript::centreOf(*slot.object));
    }

    // A mouse just hovers, while a finger really taps, since it has no way to point without
    // touching. The pad steers and presses nothing.
    void Aim(Vec3 point)
    {
        if (hands == Hands::Pad)
            SteerTo(point);
        else
            hands == Hands::Touch ? Tap(OnScreen(point)) : PointAt(OnScreen(point));
    }

    void PlaceAt(Vec3 point)
    {
        Aim(point);
        // The mouse puts the thing down by a click on the spot itself. Pad and finger have aimed
        // already and confirm with a button.
        hands == Hands::MouseAndKeys ? Click(OnScreen(point)) : Deed("South", "", "Place");
    }

    // In these deeds the same button serves more than one purpose: X is both the next size and
    // poking, East both putting back and undoing, South both keeping and being done. What happens
    // depends on the state of the screen, so a test has to call them in the right one.
    void NextSize() { Deed("RightShoulder", "X", "Middling"); }
    void Turn() { Deed("Right", "E", "Turn"); }
    void Poke() { Deed("West", "X", "Poke"); }
    void PutBack() { Deed("East", "Backspace", "Put back"); }
    void Keep() { Deed("South", "", "Keep"); }
    void Undo() { Deed("East", "", "Undo"); }
    void NextRoom() { Deed("RightTrigger", "Tab", "Next room"); }
    void Done() { Deed("South", "", "Done"); }

    /// The sign on the tag of what is held.
    static std::string Sign()
    {
        // The sprite counts only if its direct parent is the tag. The tests read "check" where the
        // thing may stay and "cross" where it may not; without a tag the result is empty.
        for (const UiImage* image : Find("Holding")->GetAllBelow<UiImage>())
            if (image->object->Parent()->Name() == "Tag")
                return image->Sprite()->Name();
        return "";
    }
    // In the order of the hierarchy, on which the tests rely when they pick slots by number.
    static std::vector<MerchandiseAgent*> Slots()
    {
        return Find("Decorate")->GetAllBelow<MerchandiseAgent>();
    }
    /// Of those on the shelf, one that it doesn't have and that does something on it.
    static MerchandiseAgent& StickerFor(GameEntity* prop)
    {
        for (MerchandiseAgent* slot : Slots()) {
            // Takes the first hashtag of each slot without asking, so the shelf of stickers must
            // be open.
            Hashtag* hashtag = slot->Actor()->bonusHashtags.front();
            const auto isAny = [&](auto... names) { return ((hashtag->Name() == names) || ...); };
            // The four excluded ones depend on the thing or its place and are refused on some, as
            // AStickerThatWouldDoNothingSaysWhyNot shows. A test that just needs a sticker that
            // holds must not get one of them.
            if (!prop->HashtagContainer()->GetTagAmount(hashtag) &&
                !isAny("walk", "wallhang", "remote", "contrary"))
                return *slot;
        }
        throw std::runtime_error("no sticker suits it");
    }

private:
    static SceneObject* Selected() { return EventSystem::Current()->Selected(); }
    void Hit(Vec2 point) { hands == Hands::Touch ? Tap(point) : Click(point); }

    /// Without a key, the mouse clicks what a finger would tap.
    void Deed(std::string_view button, std::string_view key, std::string_view shown)
    {
        if (hands == Hands::Pad)
            Press(button);
        else if (hands == Hands::MouseAndKeys && !key.empty())
            Type(key);
        else
            Hit(Shown(shown));
    }

    void Scroll(Vec2 at, float way)
    {
        if (hands == Hands::MouseAndKeys)
            return Do("- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 3, scroll: {2}}}", at.x, at.y, way);
        // The finger moves 50 pixels, then on to 400, and rests for 13 frames before it is lifted.
        // Way -1 drags to the left and so brings in what is further right.
        Do("- {{frame: 1, touch: 0, phase: Began, pos: [{0}, {1}]}}\n"
           "- {{frame: 4, touch: 0, phase: Moved, pos: [{2}, {1}]}}\n"
           "- {{frame: 7, touch: 0, phase: Moved, pos: [{3}, {1}]}}\n"
           "- {{frame: 20, touch: 0, phase: Ended}}",
            at.x, at.y, at.x + way * 50, at.x + way * 400);
        // More time than a usual deed gets, so the shelf is at rest before the place of a slot is
        // read again.
        Seconds(0.6f);
    }

    Hands hands;
    // Made after the base, so what the start of the game logs isn't counted, unlike in the test of
    // the decks.
    LogRecorder log{LogRecorder::Loud};
};

constexpr const char* namesOfHands[] = {"Pad", "MouseAndKeys", "Touch"};
using DecoratingBy = testing::TestWithParam<Hands>;

}

INSTANTIATE_TEST_SUITE_P(Each, DecoratingBy, testing::Values(Hands::Pad, Hands::MouseAndKeys, Hands::Touch),
    [](const auto& each) { return namesOfHands[each.index]; });

// Follows the points from purchase to purchase. The wardrobe costs 2 of 12 and is refunded in
// full; armchair, box, steps and lamp cost 1 each, which leaves 8.
TEST_P(DecoratingBy, BuyingSteeringTurningAndPuttingDownOrBack)
{
    Decorator game(GetParam());
    game.Buy("wardrobe");
    EXPECT_EQ(game.points.Prop(), 10) << "from the far end of the shelf";
    // Aiming alone must neither place nor spend anything, so putting back after it restores the
    // full 12.
    game.Aim({-2.8f, 0.3f, 2});
    game.PutBack();
    EXPECT_EQ(game.points.Prop(), 12);
    EXPECT_EQ(PropGame::MerchandiseOf("wardrobe")->Amount(), 0);

    game.Buy("armchair");
    game.Aim({-0.8f, 0, 0});
    EXPECT_EQ(game.Sign(), "check");
    game.Turn();
    game.Turn();
    EXPECT_EQ(game.Count("armchair"), 0u);
    game.PlaceAt({-0.8f, 0, 0});
    ASSERT_EQ(game.Count("armchair"), 1u);
    const Transform& chair = *HouseGame::Props("armchair")[0]->transform;
    EXPECT_LT(Distance(chair.Position(), {-0.8f, 0, 0}), 0.3f);
    // Two turns of 15 degrees, the step that TheMouseMovesNothingOnItsWayToAButton measures, bring
    // the chair from 180 to 210.
    EXPECT_NEAR(chair.Eulers().y, 210, 0.5f);
    EXPECT_EQ(game.points.Prop(), 11) << "the press that put it down bought nothing";
    EXPECT_EQ(PropGame::MerchandiseOf("armchair")->Amount(), 0);

    // This press comes too early and has to leave the shelf as it is, or the three large things
    // bought next would not be found on it.
    game.NextSize();
    for (const auto& [prop, x] : {std::pair("box", -2.0f), {"steps", 2.2f}, {"lamp", 0.6f}}) {
        game.Buy(prop);
        game.PlaceAt({x, 0, 1});
    }
    ASSERT_EQ(game.points.Prop(), 8) << "the next size opens only after a few large things";

    // Left with a single point, he spends it on the teddy, and Done is then open to all three
    // kinds of device.
    game.points.Prop(1);
    game.NextSize();
    game.Buy("teddy");
    game.PlaceAt({1, 0, -1});
    EXPECT_EQ(game.Count("teddy"), 1u);
    game.Done();
    EXPECT_FALSE(game.Find("Decorate")->Active()) << "with all spent, Done is what comes next";
}

// No test step aims here: the place that the game itself offers is judged. Windows stay on the
// wall, so each further one finds less room than the one before.
TEST_P(DecoratingBy, WhatIsNewIsOfferedAPlaceWhereItFitsAndIsSeen)
{
    Decorator game(GetParam());
    GameEntity* wardrobe = HouseGame::Prop("wardrobe", {1, 0, 2});
    game.Seconds(0.5f);
    for (const char* prop : {"window", "rug", "bed", "window", "window", "window"}) {
        game.Placer().LockPositionEntity(wardrobe); // As casting does until it is over.
        game.Frames(3);
        game.Placer().LockPositionEntity(nullptr);
        game.Buy(prop);
        game.Seconds(0.5f);
        EXPECT_EQ(game.Sign(), "check") << prop;
        GameEntity* shown = game.Placer().ActivePropPlacerObject()->PlacingEntity();
        const Vec3 middle = shown->GetBoundsSafely().center;
        const Vec2 pixel = game.OnScreen(middle);
        // The first window still has a free wall and must be clear of the panels as a whole. For
        // everything else only its middle is tested, by a rectangle without size.
        const bool isWholeSeen = std::string_view(prop) == "window" && game.Count("window") == 0;
        EXPECT_TRUE(ScreenSpace::IsFree(
            isWholeSeen ? *ScreenRects::Of(shown->GetBoundsSafely()) : Rect{pixel.x, pixel.y, 0, 0}))
            << prop << " lies below a panel";
        EXPECT_TRUE(Scenery::IsSeen(middle, shown, Camera::Main()->transform->Position())) << prop;
        // Rug and bed are put back so that they don't take up room. The count above must be read
        // before this line adds a window.
        std::string_view(prop) == "window" ? game.Placer().Place() : game.PutBack();
        game.Seconds(0.5f);
    }
}

// The box in each room spans nearly all of it, from 0.05 to 3.95 in height, so nothing can stand
// or hang there. Done must open only when no room is left to try.
TEST_P(DecoratingBy, InAFullHouseHeIsDoneThoughAPointIsLeft)
{
    Decorator game(GetParam());
    const auto& rooms = RoomStorage::Instance()->StaticRooms();
    for (const Room* room : rooms) {
        SceneObject* junk = SceneObject::Make("Junk", room->object);
        junk->transform->LocalPosition({0, 2, 0});
        junk->Add<BoxCollider>()->Size({7.9f, 3.9f, 5.9f});
    }
    game.points.Prop(1);
    for (size_t i = 0; i < rooms.size(); ++i) {
        game.Seconds(1);
        // Asked before the attempt in each room, the last one included, for a room counts as full
        // only once something has been tried in it.
        EXPECT_FALSE(game.Get<Button>("Done")->IsInteractable()) << "there may be a place in another room";
        game.Buy("box");
        game.Seconds(0.3f);
        EXPECT_EQ(game.Sign(), "cross");
        EXPECT_EQ(game.Get<UiText>("Why it can't stay there")->Text(), "There’s no room for it in here.");
        game.PutBack();
        game.Seconds(0.5f);
        // After the last room he stays, or the check below would be made in a room he has gone
        // back to.
        if (i + 1 < rooms.size())
            game.NextRoom();
    }
    // The thing was put back in every room, so the one point is still his.
    EXPECT_EQ(game.points.Prop(), 1);
    ASSERT_TRUE(game.Get<Button>("Done")->IsInteractable());
}

// Only the room he is in gets filled. The armchair stays in his hand through the door and must be
// offered a new place without being aimed.
TEST_P(DecoratingBy, WhatFindsNoPlaceInOneRoomIsOfferedOneInTheNext)
{
    Decorator game(GetParam());
    SceneObject* junk = SceneObject::Make("Junk", RoomStorage::CurrentRoomInScene()->object);
    junk->transform->LocalPosition({0, 2, 0});
    junk->Add<BoxCollider>()->Size({7.9f, 3.9f, 5.9f});
    game.Buy("armchair");
    game.Seconds(0.5f);
    EXPECT_EQ(game.Sign(), "cross");
    game.NextRoom();
    game.Seconds(1);
    EXPECT_EQ(game.Sign(), "check");
}

// Covers three obstacles in turn: a wardrobe that blocks, a rug that doesn't, and a sock that lies
// on it and does.
TEST_P(DecoratingBy, WhatDoesNotFitSaysWhyAndStaysInHand)
{
    Decorator game(GetParam());
    HouseGame::Prop("wardrobe", {0, 0, -2.5f});
    game.Buy("armchair");
    game.PlaceAt({0, 0.1f, -2.9f});
    EXPECT_EQ(game.Sign(), "cross");
    EXPECT_EQ(game.Get<UiText>("Why it can't stay there")->Text(), "In the way: wardrobe.");
    EXPECT_FALSE(game.Get<Button>("Place")->IsInteractable());
    EXPECT_EQ(game.Count("armchair"), 0u);
    HouseGame::Prop("rug", {2.2f, 0, -1.6f}); // On which it could stand.
    // Held as a Ref since it is destroyed further down.
    const Ref<GameEntity> sock = HouseGame::Prop("sock", {2.7f, 0.03f, -2.2f});
    game.Seconds(0.5f);
    game.Aim({2.7f, 0, -2.3f});
    // The cross on the screen has to mark the sock, within 30 pixels, and not the place he aims
    // at.
    EXPECT_LT(Distance(game.Shown("On what is in the way"), game.OnScreen(sock)), 30);
    Destroy(sock->object);
    // Nothing is aimed again here: the sign has to change by itself once the obstacle is gone.
    game.Seconds(0.2f);
    EXPECT_EQ(game.Sign(), "check");
    game.PutBack();
    EXPECT_EQ(game.points.Prop(), 12);
}

TEST_P(DecoratingBy, WhatWasInTheWayIsCrossedOutOnlyWhileTheThingIsHeld)
{
    Decorator game(GetParam());
    HouseGame::Prop("sock", {2.7f, 0.03f, -2.2f});
    game.Seconds(0.5f);
    // Looked up once and kept, so that the same marker is asked before and after the change of
    // tool.
    const auto& cross = *game.Get<MapPositionToRectTransform>("On what is in the way");
    game.Buy("armchair");
    game.Aim({2.7f, 0, -2.3f});
    ASSERT_TRUE(cross.Waypoint());
    // The armchair is still in his hand when he changes to the bin, so the marker has to be
    // cleared by the change and not by putting back.
    game.Mode("Bin");
    game.Aim({-0.8f, 0, 0});
    ASSERT_TRUE(DecoToolForGameEntity::InHand());
    EXPECT_FALSE(cross.Waypoint());
}

// Moves the table twice: once to be put back, where both things must return exactly, and once into
// the next room, where the box has to come along.
TEST_P(DecoratingBy, MovingATableWithWhatStandsOnIt)
{
    Decorator game(GetParam());
    game.Buy("table");
    game.PlaceAt({0, 0, 0.6f});
    ASSERT_EQ(game.Count("table"), 1u);
    const Transform& table = *HouseGame::Props("table")[0]->transform;
    // A copy, while the table itself is a reference that follows every move.
    const Vec3 home = table.Position();
    game.Buy("box");
    game.PlaceAt(home + Vec3{-0.4f, 0.93f, 0});
    game.Seconds(1);
    const Transform& box = *game.Placer().LastPlacedEntity()->transform;
    // Kept as an offset, so the same number serves in both rooms, wherever the table ends up.
    const Vec3 onTop = box.Position() - home;
    ASSERT_GT(onTop.y, 1);

    game.Mode("Move");
    // On the table top but a full unit to the right of the box, so that he takes hold of the table
    // and not of what stands on it.
    const Vec3 grip = home + Vec3{0.6f, 0.93f, -0.1f};
    game.PlaceAt(grip);
    ASSERT_TRUE(game.Placer().Target().GameEntity());
    game.Aim({-2, 0, -0.5f});
    game.PutBack();
    game.Seconds(1);
    EXPECT_LT(Distance(table.Position(), home), 0.01f);
    EXPECT_LT(Distance(box.Position(), home + onTop), 0.02f);

    game.PlaceAt(grip);
    game.NextRoom();
    game.Seconds(1);
    game.PlaceAt({1.5f, 0, 0.8f});
    game.Seconds(1);
    EXPECT_EQ(box.GetAbove<Room>()->Name(), "Lounge");
    EXPECT_LT(Distance(table.Position(), {1.5f, 0, 0.8f}), 0.3f);
    EXPECT_LT(Distance(box.Position(), table.Position() + onTop), 0.1f);
    // Table and box cost one each. Moving them, putting back and changing rooms cost nothing.
    EXPECT_EQ(game.points.Prop(), 10);
}

TEST(Decorating, TheNameOfWhatIsPlacedIsAboveItAndOnNoControl)
{
    Decorator game(Hands::MouseAndKeys);
    game.Buy("box");
    // Near the middle and close to both side walls, where the tag could easily run into controls
    // at the border of the screen.
    for (const float x : {0.3f, -0.3f, -3.2f, 3.2f}) {
        SCOPED_TRACE(x);
        game.Aim({x, 0, 0.3f});
        game.Seconds(1);
        const Rect tag = ScreenRectOf(*game.Find("Over the thing")->Child("Tag")->Get<RectTransform>());
        const Rect thing = *ScreenRects::Of(game.Placer().ActivePropPlacerObject()->Bounds());
        EXPECT_GT(tag.Center().y, thing.Max().y);
        // Being above it isn't enough: the tag must also be near, with a gap below 250 pixels, so
        // one can tell what it names.
        EXPECT_LT(ScreenRects::Gap(tag, thing), 250);
        for (const ScreenSpace::Control& control : ScreenSpace::Controls())
            EXPECT_FALSE(control.place.Overlaps(tag)) << control.object->Name();
    }
}

// The panel may be hidden while the tool changes, but from the first frame on which it is back it
// must show the new words.
TEST(Decorating, TheButtonNeverSaysWhatTheLastToolDid)
{
    Decorator game(Hands::MouseAndKeys);
    game.Mode("Stickers");
    game.Buy(*game.Slots().back());
    game.Aim({-2, 0, -1});
    const SceneObject* holding = game.Find("Holding");
    const UiText* place = game.Find("Place")->GetBelow<UiText>();
    ASSERT_EQ(place->Text(), "Stick it on");
    const Vec2 move = *InputScript::centreOf(*game.Find("Bar")->Child("Move"));
    // Played directly rather than by Click, whose pause of 0.4 seconds would skip the frames that
    // matter.
    game.Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 6, mouse: 0}}", move.x, move.y));
    // First waits until the panel has gone, then until it is back. Each wait is limited to 60
    // frames, so a panel that isn't hidden at all doesn't hang the test.
    for (int i = 0; i < 60 && holding->ActiveInHierarchy(); ++i)
        game.Frames();
    for (int i = 0; i < 60 && !holding->ActiveInHierarchy(); ++i)
        game.Frames();
    EXPECT_EQ(place->Text(), "Pick up");
}

// Takes one television through every tool in turn; the points tell which of the steps are final.
TEST_P(DecoratingBy, PokingStickeringUndoingAndBinning)
{
    Decorator game(GetParam());
    const Ref<GameEntity> set = HouseGame::Prop("television", {0.5f, 0, 0.5f});
    // In front of the set and at the height of its screen, so the aim meets the set and not the
    // floor.
    const Vec3 screen{0.5f, 0.6f, 0.2f};
    game.Mode("Move");
    game.Aim(screen);
    game.Poke();
    EXPECT_EQ(set->TryGetHashtagFunction<ButtonHashtagFunc>()->RawProgress(), 0);

    game.Mode("Stickers");
    const size_t tags = game.TagsOf(set);
    MerchandiseAgent& sticker = game.StickerFor(set);
    game.Buy(sticker);
    // What is left after buying. Since the sticker is paid for when it is taken, the undone try
    // has to bring this back to 3 and the kept one must not change it further.
    const int left = game.points.Creativity();
    ASSERT_LT(left, 3);
    game.PlaceAt(screen);
    // A placed sticker is only tried at first. Undo takes it off and leaves it in his hand, so it
    // needs a separate PutBack for the refund.
    ASSERT_TRUE(game.Placer().IsConfirming());
    game.Undo();
    game.PutBack();
    EXPECT_EQ(game.TagsOf(set), tags);
    EXPECT_EQ(game.points.Creativity(), 3);

    game.Buy(sticker);
    game.PlaceAt(screen);
    game.Keep();
    EXPECT_FALSE(game.Placer().IsWorking());
    EXPECT_GT(game.TagsOf(set), tags);
    EXPECT_EQ(game.points.Creativity(), left);

    game.Mode("Bin");
    game.Aim(screen);
    EXPECT_EQ(game.Find("Over the thing")->GetBelow<UiText>()->Text(), set->Title()) << "it doesn't ask";
    game.PlaceAt(screen);
    // The Ref turns null once the bin has destroyed the set.
    EXPECT_FALSE(set);
    EXPECT_EQ(game.points.Prop(), 12) << "the bin pays nothing";
    game.PlaceAt(HouseGame::Props("box")[3]->transform->Position());
    EXPECT_TRUE(game.Placer().Target().GameEntity()) << "the last six are picked up rather than binned";
    // The first time lets go of the box that was picked up, the second time puts away the bin
    // itself.
    game.PutBack();
    game.PutBack();
    EXPECT_FALSE(game.Placer().IsWorking());
    EXPECT_EQ(game.Count("box"), 6u);
}

TEST(Decorating, AStickerTellsWhatAPropHasOnItAndWhereItWontHold)
{
    Decorator game(Hands::MouseAndKeys);
    HouseGame::Prop("television", {0.5f, 0, 0.5f});
    // Gathered into a set, so a line that is shown twice counts once.
    const auto read = [](const char* below) {
        std::set<std::string> words;
        for (const UiText* text : Decorator::Find(below)->GetAllBelow<UiText>())
            words.insert(text->Text());
        return words;
    };
    game.Mode("Stickers");
    for (MerchandiseAgent* slot : game.Slots())
        if (slot->Actor()->Name().find("walk") != std::string::npos || slot == game.Slots().back()) {
            game.Buy(*slot);
            break;
        }
    game.Aim({0.5f, 0.6f, 0.2f});
    game.Seconds(1);
    EXPECT_EQ(read("What it has on it").size(), 3u) << "of all that a television has";
    // High on the back wall, where there is just the house. The list has to be empty then and not
    // keep the lines of the television.
    game.Aim({-1.5f, 2.2f, 3});
    game.Seconds(1);
    EXPECT_TRUE(read("What it has on it").empty());
    EXPECT_EQ(game.Get<UiText>("Why it can't stay there")->Text(), "Nothing on this spot but the house.");
}

TEST(Decorating, AStickerThatWouldDoNothingSaysWhyNot)
{
    Decorator game(Hands::MouseAndKeys);
    std::map<std::string, GameEntity*> things;
    for (const auto& [name, place] : {std::pair("armchair", Vec3(0.9f, 0, 0.5f)), {"teddy", {-1.5f, 0, 0.5f}},
             {"lamp", {2.6f, 0, 2.5f}}, {"clock", {1.5f, 2.2f, 2.9f}}, {"apple", {-0.4f, 0, -0.5f}}})
        things[name] = HouseGame::Prop(name, place);
    // Prepares the refusals: three times "smaller" takes the apple to its limit, and the teddy
    // gets a colour, a pattern and eyes that the cases below try to give it again.
    for (const auto& [on, tag] : {std::pair("apple", "smaller"), {"apple", "smaller"}, {"apple", "smaller"},
             {"teddy", "teal"}, {"teddy", "stripes"}, {"teddy", "eyes"}, {"armchair", "walk"}})
        things[on]->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>(std::string("hashtags/") + tag));
    game.Seconds(1);
    // The same kind of sticker may replace another: red goes on the teal teddy and spots on its
    // stripes, while teal and stripes are refused as already there.
    const struct
    {
        const char *sticker, *on, *why; ///< None where it does something.
    } cases[] = {{"walk", "armchair", "It’s fixed, so it won’t walk."}, {"walk", "teddy", nullptr},
        {"wallhang", "clock", "It hangs by itself."}, {"wallhang", "apple", "It’s too far from any wall."},
        {"wallhang", "lamp", nullptr}, {"wallhang", "armchair", nullptr},
        {"remote", "lamp", "It has a button of its own."},
        {"contrary", "teddy", "Nothing on it can be switched."},
        {"smaller", "apple", "That’s as far as it goes."}, {"bigger", "apple", nullptr},
        {"smaller", "teddy", nullptr}, {"fixed", "armchair", "It has that already."},
        {"button", "lamp", "It has that already."}, {"light", "lamp", nullptr},
        {"eyes", "teddy", "It has that already."}, {"moustache", "teddy", nullptr},
        {"teal", "teddy", "It has that already."}, {"red", "teddy", nullptr},
        {"stripes", "teddy", "It has that already."}, {"spots", "teddy", nullptr},
        {"red", "apple", "It has that already."}, {"teal", "apple", nullptr}};
    for (const auto& [sticker, on, why] : cases) {
        SCOPED_TRACE(Strings::Format("{0} on {1}", sticker, on));
        const size_t tags = game.TagsOf(things[on]);
        game.TakeSticker(sticker);
        // While the sticker changes, no frame may show a text with the word "entity" in it, so
        // each of the first 20 is looked at.
        for (int frame = 0; frame < 20; ++frame, game.Frames())
            EXPECT_EQ(game.Get<UiText>("Why it can't stay there")->Text().find("entity"), std::string::npos);
        game.PlaceAt(things[on]->GetBoundsSafely().center);
        game.Seconds(1);
        // A sticker that does something has to reach the state of being tried, and one with a
        // reason against it must not. Both directions are checked by this one comparison.
        ASSERT_EQ(game.Placer().IsConfirming(), !why);
        if (why)
            EXPECT_EQ(game.Get<UiText>("Why it can't stay there")->Text(), why);
        else
            game.Undo();
        // Every case ends without a change, so the next one finds the things as they were
        // prepared.
        game.PutBack();
        EXPECT_EQ(game.TagsOf(things[on]), tags);
    }
}

TEST(Decorating, WhatCannotBeChangedIsNotCalledNothing)
{
    Decorator game(Hands::MouseAndKeys);
    const auto middle = [&](const char* name) {
        return game.Find(name)->GetBelow<Collider>()->Bounds().center;
    };
    // A spot of bare floor that serves in both rooms, for the contrast between a fixture that
    // refuses and nothing at all.
    const Vec3 nothing{2.8f, 0, -0.4f};
    const struct
    {
        const char* room;
        std::vector<Vec3> refused;
    } cases[] = {{"Bedroom", {middle("Pillow"), middle("Nightcap")}}, {"Kitchen", {middle("Sink")}}};
    for (const auto& [room, refused] : cases)
        for (const char* tool : {"shop/tools/move/tool_move", "shop/stickers/sticker_red"}) {
            SCOPED_TRACE(Strings::Format("{0} in the {1}", tool, room));
            // Goes round the rooms until the name fits. The names must be those of the house, or
            // this would not end.
            while (RoomStorage::CurrentRoomInScene()->Name() != room)
                game.NextRoom(), game.Seconds(1);
            game.Placer().Target().Merchandise(PropGame::Load<Merchandise>(tool));
            game.Seconds(0.2f);
            const auto answerAt = [&](Vec3 point) {
                game.Aim(point);
                game.Seconds(1);
                return game.Get<UiText>("Why it can't stay there")->Text();
            };
            for (const Vec3 point : refused)
                EXPECT_EQ(answerAt(point), "That stays as it is.")
                    << point.x << ", " << point.y << ", " << point.z;
            EXPECT_EQ(answerAt(nothing), "Nothing on this spot but the house.");
            // The tool is put away before the next round takes another or leaves the room.
            game.PutBack();
        }
}

TEST(Decorating, AStickerSaysWhatItDoesOnTheShelfInTheHandAndWhileItIsTried)
{
    for (const Hands hands : {Hands::Pad, Hands::Touch}) {
        SCOPED_TRACE(namesOfHands[static_cast<int>(hands)]);
        Decorator game(hands);
        const Ref<GameEntity> teddy = HouseGame::Prop("teddy", {-1.5f, 0, 0.5f});
        game.Mode("Stickers");
        MerchandiseAgent& sticker = game.StickerFor(teddy);
        const std::string line = sticker.Actor()->bonusHashtags.front()->description.ToString();
        ASSERT_FALSE(line.empty());
        // Asks whether any text in the scenes is exactly this line, so it doesn't matter which
        // panel says it.
        const auto isSaid = [&] {
            const std::vector<UiText*> texts = Scenes::FindAll<UiText>();
            return std::ranges::any_of(texts, [&](UiText* text) { return text->Text() == line; });
        };
        EventSystem::Current()->Selected(sticker.object);
        game.Seconds(0.2f);
        EXPECT_TRUE(isSaid());
        game.Buy(sticker);
        EXPECT_TRUE(isSaid());
        game.PlaceAt(teddy->GetBoundsSafely().center);
        ASSERT_TRUE(game.Placer().IsConfirming());
        EXPECT_TRUE(isSaid());
        game.Undo();
        game.PutBack();
        // Read while the shelf of stickers is open; the hasty tap below aims at this place before
        // the slot is there to be asked.
        const Vec2 place = *InputScript::centreOf(*sticker.object);
        game.Mode("Shop");
        EXPECT_FALSE(isSaid());
        if (hands == Hands::Touch) {
            // Another slot is marked first, so the line can't be right merely because this sticker
            // was selected all along.
            EventSystem::Current()->Selected(Decorator::Slots()[1]->object);
            game.Seconds(1);
            // The second tap begins 12 frames after the first has ended, as from someone who knows
            // where his sticker will be.
            game.Tap(game.Shown("Stickers"), place, 12);
            EXPECT_EQ(game.Placer().ConfirmText(), line) << "he took it in haste";
        }
    }
}

TEST(Decorating, ByKeysAndPadToolsGoFromThingToThing)
{
    for (const auto& [hands, on, back] :
        {std::tuple(Hands::MouseAndKeys, "Right", "Left"), {Hands::Pad, "Right", "Left"}})
        for (const char* tool : {"shop/stickers/sticker_quack", "shop/tools/bin/tool_bin"}) {
            SCOPED_TRACE(std::string(namesOfHands[static_cast<int>(hands)]) + " " + tool);
            Decorator game(hands);
            Destroy(Player::Instance()->Entities().All().back()); // It is still listed.
            game.Frames();
            // The destroyed thing still has an entry in the list, now null, so the count has to
            // leave it out, as the keys must.
            const size_t count = std::ranges::count_if(
                GameEntityStorage::ActiveAll(), [](GameEntity* each) { return each && each->IsPlaceable(); });
            const auto press = [&](const char* way) {
                hands == Hands::Pad ? game.Press(way) : game.Type(way);
                return game.PointedAt();
            };
            game.Placer().Target().Merchandise(PropGame::Load<Merchandise>(tool));
            game.Seconds(0.3f);
            std::vector<GameEntity*> seen;
            for (size_t i = 0; i < count; ++i)
                seen.push_back(press(on));
            // As many presses as there are things must reach each of them once. A repeat would
            // make the set smaller than the count.
            EXPECT_EQ(std::set(seen.begin(), seen.end()).size(), count) << "each once";
            EXPECT_FALSE(std::ranges::count(seen, nullptr));
            // One step back gives the last but one, and one step on the last again, so both
            // directions walk the same order.
            EXPECT_EQ(press(back), seen[count - 2]);
            EXPECT_EQ(press(on), seen[count - 1]);
            const auto x = [&](GameEntity* thing) { return game.OnScreen(thing).x; };
            int turns = 0;
            for (size_t i = 1; i < count; ++i)
                turns += x(seen[i]) < x(seen[i - 1]) - 1;
            EXPECT_LE(turns, 1) << "from left to right";
            game.PutBack();
            game.Placer().Target().Merchandise(PropGame::MerchandiseOf("armchair"));
            // After the tool has led from thing to thing, a piece of furniture must follow the aim
            // again and not stay with the last thing pointed at.
            game.Aim({-0.8f, 0, 0});
            EXPECT_LT(Distance(game.Placer().ActivePropPlacerObject()->PlacingEntity()->transform->Position(),
                          {-0.8f, 0, 0}),
                0.3f)
                << "what is placed next isn't held there";
        }
}

TEST(Decorating, AStickerBeginsOnAThingThatItDoesSomethingTo)
{
    for (const Hands hands : {Hands::Pad, Hands::MouseAndKeys, Hands::Touch})
        for (const char* sticker : {"hearts", "walk"}) {
            SCOPED_TRACE(std::string(namesOfHands[static_cast<int>(hands)]) + " " + sticker);
            Decorator game(hands);
            HouseGame::Prop("lamp", {-2.5f, 0, 1});
            game.Seconds(0.5f);
            // Nothing is aimed after this: the sticker itself has to choose a thing that it would
            // change.
            game.TakeSticker(sticker);
            game.Seconds(0.3f);
            EXPECT_TRUE(game.PointedAt());
            EXPECT_EQ(game.Sign(), "check");
            // A second lamp waits in the next room, so that there is something to point at after
            // the change as well.
            HouseGame::Prop("lamp", {-2.5f, 0, 1})->MoveToRoom(RoomStorage::Instance()->FindRoom("Lounge"));
            game.NextRoom();
            game.Seconds(1);
            ASSERT_EQ(RoomStorage::CurrentRoomInScene()->Name(), "Lounge");
            EXPECT_TRUE(game.PointedAt());
            EXPECT_EQ(game.Sign(), "check");
        }
}

TEST(Decorating, AStickerThatIsUndonePointsAtWhatItPointedAtHoweverOften)
{
    for (const Hands hands : {Hands::Pad, Hands::MouseAndKeys, Hands::Touch}) {
        SCOPED_TRACE(namesOfHands[static_cast<int>(hands)]);
        Decorator game(hands);
        GameEntity* duck = HouseGame::Prop("duck", {-1.5f, 0, 0});
        game.Seconds(0.5f);
        game.TakeSticker("hearts");
        game.Aim(duck->GetBoundsSafely().center);
        for (int i = 0; i < 12; ++i) {
            ASSERT_EQ(game.PointedAt(), duck) << i;
            // Confirms without touching the pointer, since a click or tap on a place would aim
            // anew and hide a slip. With touch the key is used too.
            hands == Hands::Pad ? game.Press("South") : game.Type("Return");
            ASSERT_TRUE(game.Placer().IsConfirming());
            // The next round begins without aiming, so any drift from try and undo would show
            // within the twelve.
            game.Undo();
        }
    }
}

TEST(Decorating, KeysLeadAThingOverTheFloorTheWayTheyPointAndNeverOutOfThePicture)
{
    const struct
    {
        const char* key;
        Vec3 way;
    } cases[] = {{"W", Vec3::Forward}, {"S", Vec3::Back}, {"A", Vec3::Left}, {"D", Vec3::Right}};
    // The starts lie on the floor, high up and on the back wall, and the last one is for a thing
    // that hangs from above.
    for (const auto& [thing, start] : {std::pair("armchair", Vec3(0, 0, 0)), {"armchair", {1, 3.5f, 0}},
             {"armchair", {-2, 2, 3}}, {"hanging_ball", {0, 0, 0}}})
    {
        Decorator game(Hands::MouseAndKeys);
        game.Placer().Target().Merchandise(PropGame::MerchandiseOf(thing));
        game.Aim(start);
        const Transform& chair = *game.Placer().ActivePropPlacerObject()->transform;
        for (int round = 0; round < 3; ++round)
            for (const auto& [key, way] : cases) {
                SCOPED_TRACE(Strings::Format("{0}: {1} from {2}, round {3}", thing, key, start, round));
                const Vec3 before = chair.Position();
                game.Play(Strings::Format("- {{frame: 1, key: {0}, state: down}}", key));
                // The key is held longer in each round: 12, 24 and 36 steps of two frames. The
                // longer rounds press it against the limits of the room.
                for (int frame = 0; frame < 12 * (round + 1); ++frame) {
                    const Vec3 last = chair.Position();
                    game.Frames(2);
                    // Sampled every two frames, so a short jump backwards is noticed even if the
                    // thing ends up in the right direction. A slip of up to 0.02 is allowed.
                    EXPECT_GT(Dot(chair.Position() - last, way), -0.02f);
                    EXPECT_TRUE(
                        Rect(0, 0, 1, 1).Contains(Camera::Main()->WorldToViewport(chair.Position()).XY()));
                }
                game.Play(Strings::Format("- {{frame: 1, key: {0}, state: up}}", key));
                game.Frames(2);
                // Over the whole press it has to get on by more than 0.3, or a thing that is
                // simply stuck would pass.
                EXPECT_GT(Dot(chair.Position() - before, way), 0.3f);
            }
    }
}

TEST(Decorating, AWindowGoesUpTheWallAsSoonAsAKeySaysSo)
{
    Decorator game(Hands::MouseAndKeys);
    game.Placer().Target().Merchandise(PropGame::MerchandiseOf("window"));
    game.Aim({0, 0, -1});
    const Transform& window = *game.Placer().ActivePropPlacerObject()->transform;
    const Vec3 before = window.Position();
    // The key is down for just 15 frames, so the window must begin to climb at once and not first
    // wander over the floor.
    game.Play("- {frame: 1, key: W, state: down}\n- {frame: 16, key: W, state: up}");
    game.Frames(20);
    EXPECT_GT(window.Position().y, before.y + 0.3f);
}

TEST(Decorating, NothingHangsInAnOpenDoorway)
{
    Decorator game(Hands::MouseAndKeys);
    // The place is taken from the trigger of the door itself, so the test still fits if the
    // doorway is moved.
    const Vec3 door = Scenes::Find<ChangeRoomTrigger>()->Get<Collider>()->Bounds().center;
    game.Buy("window");
    game.Aim({door.x, 1.8f, door.z});
    EXPECT_EQ(game.Sign(), "cross");
    // A place on the back wall has to be accepted, which shows that the cross came from the
    // doorway and not from the window.
    game.Aim({-1.9f, 2.7f, 3});
    EXPECT_EQ(game.Sign(), "check");
}

TEST(Decorating, AThingIsDraggedOffTheShelfToWhereItIsLetGo)
{
    for (const Hands hands : {Hands::MouseAndKeys, Hands::Touch}) {
        SCOPED_TRACE(namesOfHands[static_cast<int>(hands)]);
        Decorator game(hands);
        // Eleven points from the slot to the goal, three frames apart. The press happens at the
        // first one, and the release is sent after the loop, so the thing is let go where the
        // pointer has come to rest.
        const auto drag = [&](const MerchandiseAgent* slot, Vec2 to) {
            const Vec2 from = *InputScript::centreOf(*slot->object);
            for (int step = 0; step <= 10; ++step) {
                const Vec2 at = from + (to - from) * (float(step) / 10);
                if (hands == Hands::Touch)
                    game.Play(Strings::Format("- {{frame: 1, touch: 0, phase: {0}, pos: [{1}, {2}]}}",
                        step ? "Moved" : "Began", at.x, at.y));
                else
                    game.Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y) +
                        (step ? "" : "\n- {frame: 2, mouse: 0, state: down}"));
                game.Frames(3);
            }
            game.Do(hands == Hands::Touch ? "- {{frame: 1, touch: 0, phase: Ended}}"
                                          : "- {{frame: 1, mouse: 0, state: up}}");
        };
        const auto slots = game.Slots();
        const auto place = [&](int slot) { return *InputScript::centreOf(*slots[slot]->object); };
        const Vec2 left = place(2), right = place(5);
        // A drag along the shelf has to scroll it, by more than 50 pixels, and must not take the
        // thing out.
        drag(slots[5], left);
        game.Seconds(1);
        EXPECT_LT(place(5).x, right.x - 50);
        // Back again and a little further, so the shelf is at its beginning and the first slot can
        // be reached.
        drag(slots[5], right + Vec2{200, 0});
        game.Seconds(1);
        EXPECT_FALSE(game.Placer().IsWorking()) << "along the shelf he scrolls";
        const Vec3 floor{-0.8f, 0, 0};
        ASSERT_EQ(slots[0]->Actor(), PropGame::MerchandiseOf("armchair"));
        // This drag leaves the shelf, so the thing goes to his hand and is put down on release,
        // without the button for placing.
        drag(slots[0], game.OnScreen(floor));
        ASSERT_EQ(game.Count("armchair"), 1u);
        GameEntity* chair = HouseGame::Props("armchair")[0];
        EXPECT_LT(Distance(chair->transform->Position(), floor), 0.3f);
        EXPECT_EQ(game.points.Prop(), 11);

        game.Mode("Stickers");
        // A sticker that is let go on the chair is only tried, as when it is placed by a click,
        // and still has to be kept.
        drag(&game.StickerFor(chair), game.OnScreen(chair));
        EXPECT_TRUE(game.Placer().IsConfirming());
        game.Keep();
        EXPECT_LT(game.points.Creativity(), 3);
    }
}

TEST(Decorating, EachShelfBeginsAtItsBeginningThoughHeCanPayNothing)
{
    for (const Hands hands : {Hands::MouseAndKeys, Hands::Touch}) {
        SCOPED_TRACE(namesOfHands[static_cast<int>(hands)]);
        Decorator game(hands);
        HouseGame::Story().HasPlayedEnding(true); // All stickers are there then.
        // With nothing to spend there is no slot he can pay that the shelf could turn to, so the
        // beginning must come from the change of shelf itself.
        game.points.Prop(0);
        game.points.Creativity(0);
        game.Mode("Shop"); // By keys, what is chosen would stay in view.
        auto& view = *game.Find("Decorate")->GetBelow<ScrollView>();
        const auto isWholeFirst = [&] {
            const Rect first = ScreenRectOf(*game.Slots().front()->Get<RectTransform>());
            return first.x >= ScreenRectOf(*view.Get<RectTransform>()).x;
        };
        auto& shop = *view.GetBelow<MerchandiseShop>();
        // Removes the number of purchases that the sizes wait for, so every shelf below can be
        // opened. The content has to be updated for this to show.
        for (auto& category : shop.Actor()->CategoryDict())
            category.LockCategoryTypePurchaseAmount(0);
        shop.UpdateShopContent();
        for (const char* next : {"Stickers", "Shop", "Middling", "Small", "Large"}) {
            SCOPED_TRACE(next);
            // Each shelf is scrolled to its end first. The assertion after it makes sure that this
            // moved the first slot out of view, or the later check would prove nothing.
            view.HorizontalPosition(1);
            game.Frames();
            ASSERT_FALSE(isWholeFirst()) << "all of it fits";
            game.Mode(next);
            EXPECT_TRUE(isWholeFirst());
        }
    }
}

TEST(Decorating, WithDoneOpenTheMarkerStillGoesToTheStickersThatHeCanPay)
{
    Decorator game(Hands::Pad);
    game.points.Prop(0);
    game.Seconds(1);
    // The points for things are spent, so the marker rests on Done. From there a change to the
    // stickers must bring it to the shelf, where South takes a sticker and doesn't end the
    // decorating.
    ASSERT_EQ(EventSystem::Current()->Selected(), game.Find("Done"));
    game.Mode("Stickers");
    game.Press("South");
    EXPECT_TRUE(game.Find("Decorate")->Active());
    EXPECT_TRUE(game.Placer().IsPreviewing());
}

TEST(Decorating, AfterTheEndingTheMarkerGoesToDoneOnlyOnceAllIsSpent)
{
    Decorator game(Hands::Pad);
    HouseGame::Story().HasPlayedEnding(true);
    // The armchair leaves 5 of 6 points and the box none of 1. Only after the second may the
    // marker stand on Done.
    for (const char* thing : {"armchair", "box"}) {
        game.points.Prop(thing == std::string("box") ? 1 : 6);
        game.Buy(thing);
        game.PlaceAt({-0.8f, 0, thing == std::string("box") ? -1.5f : 0.5f});
        ASSERT_EQ(game.Placer().IsWorking(), false);
        game.Seconds(1);
        // Compares two truths, so it fails both when the marker goes to Done too early and when it
        // doesn't go at all.
        EXPECT_EQ(EventSystem::Current()->Selected() == game.Find("Done"), game.points.Prop() == 0);
    }
}

TEST(Decorating, ReturnOnWhatIsTooDearMeansDone)
{
    Decorator game(Hands::Pad);
    // Both kinds of points are gone, so the marker is on a sticker that he can't pay. South then
    // ends the decorating rather than doing nothing.
    game.points.Prop(0);
    game.points.Creativity(0);
    game.Mode("Stickers");
    game.Seconds(1);
    ASSERT_TRUE(EventSystem::Current()->Selected()->Get<MerchandiseAgent>());
    game.Press("South");
    EXPECT_FALSE(game.Find("Decorate")->Active());
}

TEST(Decorating, OnceDoneIsLitReturnPressesItWhereverTheMarkerIsAndSpaceTakesWhatIsMarked)
{
    Decorator game(Hands::MouseAndKeys);
    // A key is pressed first, so that he is steering the marker by keys from here on.
    game.Type("Right");
    game.points.Prop(0);
    game.Mode("Stickers");
    game.Seconds(1);
    ASSERT_TRUE(EventSystem::Current()->Selected()->Get<MerchandiseAgent>());
    // The marker is on a sticker that can be paid, since only the points for things are gone.
    // Space takes it, while Return further down presses Done from the same place.
    game.Type("Space");
    EXPECT_TRUE(game.Placer().IsPreviewing());
    game.PutBack();
    game.Seconds(1);
    ASSERT_TRUE(EventSystem::Current()->Selected()->Get<MerchandiseAgent>());
    game.Type("Return");
    EXPECT_FALSE(game.Find("Decorate")->Active());
}

TEST(Decorating, WhatIsPutBackFromAnotherRoomStaysWhereItStood)
{
    Decorator game(Hands::MouseAndKeys);
    struct Thing
    {
        Ref<GameEntity> prop;
        std::string room;
        Vec3 place;
    };
    std::vector<Thing> things;
    // He goes on from the room that the last round ended in, so the three things are picked up in
    // different rooms.
    for (const char* name : {"wardrobe", "armchair", "crate"}) {
        const Ref<GameEntity> prop = HouseGame::Prop(name, {-0.5f, 0, 0.5f});
        game.Seconds(1);
        // Room and place are noted after a second of rest and before he picks the thing up, so
        // they hold what it has to return to.
        things.push_back({prop, prop->GetAbove<Room>()->Name(), prop->transform->Position()});
        game.Mode("Move");
        game.PlaceAt(prop->GetBoundsSafely().center);
        ASSERT_EQ(game.Placer().Target().GameEntity(), prop);
        game.NextRoom();
        game.Seconds(1);
        game.PutBack();
        game.Seconds(1);
    }
    // Judged after all three rounds, so a thing that a later move disturbed is noticed too.
    for (const Thing& thing : things) {
        SCOPED_TRACE(thing.prop->Name());
        EXPECT_EQ(thing.prop->GetAbove<Room>()->Name(), thing.room);
        EXPECT_LT(Distance(thing.prop->transform->Position(), thing.place), 0.01f);
        // None would mean that it has dropped out of the list, two that it was entered again on
        // its return.
        EXPECT_EQ(std::ranges::count(GameEntityStorage::All(), thing.prop), 1) << "or it wouldn't be saved";
    }
}

TEST(Decorating, WhatIsBoughtStandsOnTheFloorHoweverTheLastThingLay)
{
    Decorator game(Hands::MouseAndKeys);
    // A teddy on its back and a sock on its side: their tilt must not pass on to what is bought
    // next.
    for (const auto& [lying, tilt] : {std::pair("teddy", Vec3(280, 150, 0)), {"sock", {0, 60, 90}}}) {
        const Ref<GameEntity> last = HouseGame::Prop(lying, {0.3f, 0, -1});
        last->transform->Rotation(Quat::Euler(tilt));
        game.Seconds(1);
        for (const char* thing : {"armchair", "lamp", "table", "wardrobe"}) {
            SCOPED_TRACE(std::string(thing) + " after " + lying);
            game.points.Prop(12);
            // The lying thing is taken in hand and not put down again before the shop opens, so
            // its turn is the last one that the placer knew.
            game.Mode("Move");
            game.PlaceAt(last->GetBoundsSafely().center);
            ASSERT_EQ(game.Placer().Target().GameEntity(), last);
            game.Mode("Shop");
            game.Buy(thing);
            game.PlaceAt({-0.8f, 0, 0});
            ASSERT_EQ(game.Count(thing), 1u);
            GameEntity* bought = HouseGame::Props(thing)[0];
            EXPECT_NEAR(bought->GetBoundsSafely().Min().y, 0, 0.02f);
            // Removed, so that the count starts from nothing for the next thing and its place on
            // the floor is free.
            Destroy(bought->object);
        }
        Destroy(last->object);
    }
}

TEST(Decorating, FromHighOnTheWallFurnitureComesDownToStandAndPicturesStayThere)
{
    // The bottom is the height at which the underside has to rest. Furniture aimed at the wall has
    // 0, while a window aimed at a height of 2.5 ends with its lower edge at 1.63.
    const struct
    {
        const char* thing;
        Vec3 aim;
        float bottom;
        Vec3 back; ///< The wall that it hangs on.
    } cases[] = {{"armchair", {0, 2.2f, 3}, 0, {}}, {"rug", {0, 2.2f, 3}, 0, {}},
        {"bed", {0.75f, 2.2f, 3}, 0, {}}, {"lamp", {0, 2, 3}, 0, {}}, {"hanging_ball", {0, 2, 3}, 2.54f, {}},
        {"window", {-2.75f, 2.5f, 3}, 1.63f, Vec3::Forward}, {"shelf", {2.9f, 2, 3}, 1.9f, Vec3::Forward},
        {"clock", {-4, 3.4f, 1.2f}, 3.1f, Vec3::Left}, {"window", {4, 1.5f, -2}, 0.63f, Vec3::Right}};
    for (const auto& [thing, aim, bottom, back] : cases) {
        SCOPED_TRACE(thing);
        Decorator game(Hands::MouseAndKeys);
        PropPlacer& placer = game.Placer();
        placer.Target().Merchandise(PropGame::MerchandiseOf(thing));
        game.PlaceAt(aim);
        ASSERT_EQ(game.Count(thing), 1u);
        GameEntity* placed = HouseGame::Props(thing)[0];
        const Bounds before = placed->GetBoundsSafely();
        // Time enough to drop or tip over. What was shown before has to be what is there
        // afterwards, to within 0.03.
        game.Seconds(3);
        const Bounds box = placed->GetBoundsSafely();
        EXPECT_NEAR(box.Min().y, bottom, 0.15f);
        EXPECT_LT(Distance(box.center, before.center), 0.03f) << "it goes where it was shown";
        // What hangs on a wall must face away from it, so its forward points against the direction
        // of the wall. Things without a wall have a zero vector and are let through.
        EXPECT_EQ(back == Vec3::Zero || Dot(placed->transform->Forward(), back) < -0.99f, true);
    }
}

TEST(Decorating, ARugEndsBeforeTheSkirtingBoard)
{
    Decorator game(Hands::MouseAndKeys);
    // The boxes that the house starts with are cleared away, so only the wall can limit the rug.
    for (const GameEntity* box : HouseGame::Props("box"))
        Destroy(box->object);
    game.Buy("rug");
    game.PlaceAt({0, 1.5f, 2.95f});
    ASSERT_EQ(game.Count("rug"), 1u);
    // Measured by what is drawn, since this is about the edge of the rug that one sees. It was
    // aimed at 2.95, so it has to be held back.
    EXPECT_LT(HouseGame::Props("rug")[0]->RendererBoundsInfo().GetBounds().Max().z, 2.94f);
}

TEST(Decorating, NothingBulkyEndsWhereHeOrAGuestNeedsTheRoom)
{
    const struct
    {
        const char *room, *thing;
        Vec3 aim;
    } cases[] = {{"Bedroom", "armchair", {-2.2f, 0.6f, 2}}, {"Bedroom", "table", {3.4f, 0, 0}},
        {"Lounge", "bed", {0, 0.2f, 2.4f}}, {"Lounge", "sofa", {-3.4f, 0, 0}},
        {"Attic", "bed", {2.2f, 0, 1}}};
    for (const auto& [room, thing, aim] : cases) {
        SCOPED_TRACE(std::string(thing) + " in " + room);
        Decorator game(Hands::MouseAndKeys);
        // Four steps go once round the house, so a wrong name ends the loop and doesn't hang it.
        for (int i = 0; i < 4 && RoomStorage::CurrentRoomInScene()->Name() != room; ++i) {
            game.NextRoom();
            game.Seconds(1);
        }
        game.Placer().Target().Merchandise(PropGame::MerchandiseOf(thing));
        game.PlaceAt(aim);
        game.Seconds(2);
        // The thing may have been refused, and then there is nothing to go through. If it was put
        // down, it must stand on the floor and clear of every kept place.
        for (GameEntity* placed : HouseGame::Props(thing)) {
            const Bounds box = placed->GetBoundsSafely();
            EXPECT_NEAR(box.Min().y, 0, 0.02f);
            for (const KeptClear* place : RoomStorage::CurrentRoomInScene()->GetAllBelow<KeptClear>())
                EXPECT_FALSE(place->Box().Overlaps(box)) << place->Name();
        }
        game.Placer().Target().Merchandise(PropGame::MerchandiseOf("cushion"));
        game.Seconds(0.5f);
        // Where a cushion is offered of the game's own accord must be clear as well, although he
        // may then put it in such a place himself.
        const Bounds offered = game.Placer().ActivePropPlacerObject()->Bounds();
        for (const KeptClear* place : RoomStorage::CurrentRoomInScene()->GetAllBelow<KeptClear>())
            EXPECT_FALSE(place->Box().Overlaps(offered)) << "such as in the fire: " << place->Name();
        game.PlaceAt(aim);
        EXPECT_EQ(game.Count("cushion"), 1u) << "small things may lie anywhere";
    }
}

TEST(Decorating, TheHintsNeverLieOnAButtonWhateverFaceIsBelow)
{
    Decorator game(Hands::MouseAndKeys);
    game.Placer().Target().Merchandise(PropGame::MerchandiseOf("cushion"));
    game.Seconds(1);
    const auto areaOf = [&](const char* name) {
        return ScreenRectOf(*game.Find(name)->Get<RectTransform>());
    };
    const Rect hints = areaOf("Hints");
    ASSERT_FALSE(hints.Overlaps(areaOf("Place")));
    // A ray through the lower edge of the hints, a quarter along. Whatever stands on it is seen
    // behind them.
    const Ray ray = Camera::Main()->ScreenRay({hints.x + hints.width / 4, hints.y});
    GameEntity* teddy = PropGame::MerchandiseOf("teddy")->InstantiateTemplate();
    // Follows the ray down to a height of 0.3. From an origin at height 3 with a slope of -0.5,
    // that is (0.3 - 3) / -0.5, or 5.4 along it.
    teddy->transform->Position(ray.Point((0.3f - ray.origin.y) / ray.direction.y));
    bool isFaceHidden = false;
    for (int i = 0; i < 90; ++i, game.Frames()) {
        // Gathered over all frames, as the hints may move off the face later. A teddy that isn't
        // on the screen gives an empty rectangle.
        isFaceHidden |=
            areaOf("Hints").Overlaps(ScreenRects::Of(teddy->GetCachedBoundsSafely()).value_or(Rect{}));
        // Checked on every frame and not just at the end, since the hints could cross a button on
        // their way.
        ASSERT_FALSE(areaOf("Hints").Overlaps(areaOf("Place"))) << i;
        ASSERT_FALSE(areaOf("Hints").Overlaps(areaOf("Bar"))) << i;
    }
    EXPECT_TRUE(isFaceHidden) << "or it lies elsewhere";
}

TEST(Decorating, FurnitureDoesNotStandOnTheClockworkMouse)
{
    Decorator game(Hands::MouseAndKeys);
    game.NextRoom(), game.Seconds(1), game.NextRoom(), game.Seconds(1);
    ASSERT_EQ(RoomStorage::CurrentRoomInScene()->Name(), "Kitchen");
    const Vec3 mouse{-2.95f, 0.02f, 1.7f}; // It runs about on the floor, too.
    game.Find("Clockwork")->Get<Crawler>()->TeleportTo(mouse, Quat::Euler(0, 140, 0), true);
    // The sofa is aimed right at the mouse and then 0.2 and 0.5 nearer to the front, so at a z of
    // 1.7, 1.5 and 1.2.
    for (const float nearer : {0.0f, 0.2f, 0.5f}) {
        SCOPED_TRACE(nearer);
        game.Placer().Target().Merchandise(PropGame::MerchandiseOf("sofa"));
        game.PlaceAt({mouse.x, 0, mouse.z - nearer});
        game.Seconds(3);
        // A place that is refused leaves nothing to check. One that is accepted must leave the
        // sofa flat on the floor, also after three seconds.
        for (GameEntity* placed : HouseGame::Props("sofa")) {
            EXPECT_NEAR(placed->GetBoundsSafely().Min().y, 0, 0.02f);
            Destroy(placed->object);
        }
    }
}

TEST(Decorating, AStickerStaysInHandWhileHeGoesToTheNextRoom)
{
    Decorator game(Hands::Touch);
    const Ref<GameEntity> set = HouseGame::Prop("television", {0.5f, 0, 0.5f});
    const size_t tags = game.TagsOf(set);
    game.Mode("Stickers");
    game.Buy(*game.Slots()[4]);
    game.Aim({0.5f, 0.6f, 0.2f});
    // The second tap falls on Place only 4 frames after the first has ended, while the change of
    // room is under way. It must not stick anything on the set that he is leaving.
    game.Tap(game.Shown("Next room"), game.Shown("Place"));
    game.Seconds(1);
    // The set is in the room that he has left, which is no longer active, while the sticker has to
    // be in his hand still.
    EXPECT_FALSE(set->object->ActiveInHierarchy());
    EXPECT_TRUE(game.Placer().IsPreviewing());
    EXPECT_EQ(game.TagsOf(set), tags);
    GameEntityStorage::All();
}

TEST(Decorating, TheMouseMovesNothingOnItsWayToAButton)
{
    Decorator game(Hands::MouseAndKeys);
    // Goes to the button by way of points at 30, 60 and 80 percent, all of them over the room,
    // where a careless placer would take the thing along.
    const auto press = [&](const char* name) {
        const Vec2 from = Input::MousePosition(), to = game.Shown(name);
        for (const float way : {0.3f, 0.6f, 0.8f}) {
            const Vec2 at = from + (to - from) * way;
            game.Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
            game.Frames(2);
        }
        game.Click(to);
    };
    for (const bool isAimed : {true, false}) {
        SCOPED_TRACE(isAimed ? "where he pointed" : "where it was offered");
        game.Buy("armchair");
        game.Seconds(0.5f);
        if (isAimed)
            game.Aim({-0.8f, 0, 0});
        // Noted before the pointer sets out, whether it stands where he aimed or where the game
        // offered it.
        const Vec3 shown = game.Placer().ActivePropPlacerObject()->PlacingEntity()->GetBoundsSafely().center;
        const float turn = game.Placer().YawAngleSnapped();
        press("Turn");
        press("Place");
        ASSERT_EQ(game.Count("armchair"), 1u);
        GameEntity* chair = HouseGame::Props("armchair")[0];
        EXPECT_LT(Distance(chair->GetBoundsSafely().center, shown), 0.3f);
        // The one press on Turn must give exactly one step of 15 degrees, so the way of the mouse
        // has added no turning of its own.
        EXPECT_NEAR(DeltaAngle(turn, chair->transform->Eulers().y), 15, 0.5f);
        Destroy(chair->object);
        game.Seconds(0.5f);
    }
}

TEST(Decorating, WhatThePointerLeapsToIsMeantInTheSameFrame)
{
    Decorator game(Hands::MouseAndKeys);
    GameEntity* duck = HouseGame::Prop("duck", {-1.5f, 0, 0});
    GameEntity* mug = HouseGame::Prop("mug", {1, 0, 0.5f});
    game.Mode("Move");
    game.Aim(duck->GetBoundsSafely().center);
    ASSERT_EQ(game.PointedAt(), duck);
    const Vec2 to = game.OnScreen(mug);
    // Move and press fall in the same frame, with no time to hover. The mug has to be taken and
    // not the duck that was pointed at before.
    game.Do("- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 1, mouse: 0}}", to.x, to.y);
    EXPECT_EQ(game.Placer().Target().GameEntity(), mug);
}

TEST(Decorating, OnAPhoneEachTapOnItsButtonTurnsAThingSoFarThatOneSeesIt)
{
    Visitor he(Gear::Fingers, "decorating");
    he.Wait(2);
    PropPlacer& placer = *PropPlacer::Instance();
    placer.Target().Merchandise(PropGame::MerchandiseOf("armchair"));
    he.Wait(1);
    const float start = placer.YawAngleSnapped();
    // The signed shortest way round, so beyond 180 it goes on from below: 195 degrees read as
    // -165.
    const auto turned = [&] { return DeltaAngle(start, placer.YawAngleSnapped()); };
    for (const float angle : {45.0f, 90.0f, 135.0f}) {
        he.Touch(Visitor::Middle(*Visitor::Widget("Turn")));
        EXPECT_EQ(turned(), angle);
    }
    const Vec2 button = Visitor::Middle(*Visitor::Widget("Turn"));
    he.Play(Strings::Format("- {{frame: 1, touch: 0, phase: Began, pos: [{0}, {1}]}}", button.x, button.y));
    // After 135 a further tap of 45 would give 180 and the next 225. That 195 is met on the way
    // shows that holding goes on in smaller steps.
    EXPECT_TRUE(he.Until([&] { return turned() == -165; }, 2)) << "by small steps where it is held";
    he.Play("- {frame: 1, touch: 0, phase: Ended}");
    he.Wait(1);
    // Lifting the finger must neither add a step nor let the turning run on.
    EXPECT_EQ(turned(), -165);
}

TEST(Decorating, NoHintStopsTheMouseOnTheFloor)
{
    Decorator game(Hands::MouseAndKeys);
    game.Placer().Target().Merchandise(PropGame::MerchandiseOf("apple"));
    game.Seconds(0.5f);
    for (const float y : {0.12f, 0.2f, 0.25f, 0.36f})
        for (const float x : {0.1f, 0.3f, 0.5f, 0.7f, 0.87f, 0.92f}) {
            const Vec2 point = Camera::Main()->ViewportToScreen({x, y, 0}).XY();
            const Ray ray = Camera::Main()->ScreenRay(point);
            // Follows the ray to the floor, at height 0. Points that fall close to a wall or
            // beyond it are left out, since a thing can't be shown there.
            const Vec3 floor = ray.Point(-ray.origin.y / ray.direction.y);
            if (std::abs(floor.x) > 3.7f || std::abs(floor.z) > 2.7f)
                continue;
            SCOPED_TRACE(Strings::Format("{0}, {1}", x, y));
            game.PointAt(point);
            const GameEntity* shown = game.Placer().ActivePropPlacerObject()->PlacingEntity();
            // The thing must still follow the pointer to within a tenth of the screen's height, so
            // no hint in between may swallow the movement.
            EXPECT_LT(Distance(game.OnScreen(shown->transform->Position()), point), Screen::Height() / 10);
        }
}

TEST(Decorating, AStickerStaysOnWhatIsMeantWhileTheMouseGoesToItsButton)
{
    Decorator game(Hands::MouseAndKeys);
    GameEntity* duck = HouseGame::Prop("duck", {-1.5f, 0, 0});
    game.Seconds(0.5f);
    const auto glide = [&](Vec2 to, int frames) {
        const Vec2 from = Input::MousePosition();
        // Starts at 1 and not at 0, so the last step lands exactly on the goal.
        for (int i = 1; i <= frames; ++i) {
            const Vec2 at = Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames));
            game.Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
            game.Frames();
        }
    };
    // The two ways of pausing over a thing: quickly onto it, with a rest of 0.12 seconds, or so
    // slowly that 16 pixels take 40 frames.
    for (const bool isSlow : {false, true}) {
        SCOPED_TRACE(isSlow ? "without a stop" : "with a stop on the way");
        game.TakeSticker("hearts");
        // Begins over empty floor, so what is meant can only come from the way that the mouse
        // takes.
        game.Aim({2.5f, 0, -0.5f}); // Nothing is there.
        game.Seconds(1);
        const size_t tags = game.TagsOf(duck);
        const Vec2 thing = game.OnScreen(duck), button = game.Shown("Place");
        glide(thing - Vec2{8, 0}, 10);
        glide(thing + Vec2{8, 0}, isSlow ? 40 : 2);
        if (!isSlow)
            game.Seconds(0.12f);
        glide(Lerp(thing, button, 0.5f), 6);
        if (!isSlow)
            game.Seconds(0.25f);
        // Halfway to the button the duck is no longer under the pointer, and yet the click on
        // Place has to go to it.
        EXPECT_NE(game.PointedAt(), duck);
        glide(button, 6);
        game.Click(button);
        ASSERT_TRUE(game.Placer().IsConfirming());
        EXPECT_EQ(game.TagsOf(duck), tags + 1);
        game.Undo();
        game.PutBack();
    }
}

TEST(Decorating, AClickWhereDoneWasPutsTheStickerBack)
{
    for (const Hands hands : {Hands::MouseAndKeys, Hands::Touch}) {
        SCOPED_TRACE(namesOfHands[static_cast<int>(hands)]);
        Decorator game(hands);
        game.Mode("Stickers");
        game.Seconds(0.5f);
        // Kept from the time before he buys, since the button isn't offered while he holds
        // something.
        const Vec2 done = game.Shown("Done");
        const Ray ray = Camera::Main()->ScreenRay(done);
        // The duck stands on the floor right behind the button. If the click went through to the
        // room, the sticker would land on it and the tags would tell.
        GameEntity* duck = HouseGame::Prop("duck", ray.Point(-ray.origin.y / ray.direction.y));
        const size_t tags = game.TagsOf(duck);
        const int crayons = game.points.Creativity();
        game.Buy(game.StickerFor(duck));
        game.Seconds(0.5f);
        ASSERT_LT(game.points.Creativity(), crayons);
        hands == Hands::Touch ? game.Tap(done) : game.Click(done);
        game.Seconds(0.5f);
        EXPECT_FALSE(game.Placer().IsWorking());
        EXPECT_EQ(game.TagsOf(duck), tags);
        // The sticker was paid for on taking it, so putting it back has to return the full amount.
        EXPECT_EQ(game.points.Creativity(), crayons);
        EXPECT_EQ(game.Shown("Done"), done);
    }
}

TEST(Decorating, TheShelfShowsEachThingWholeInAPictureOfItsOwn)
{
    // The screen is made small, as the pictures in the slots are what is judged and not the
    // screen.
    StartUp small = StartUp::Headless();
    small.screen->width = 480;
    small.screen->height = 270;
    PlayGame game("decorating", small);
    // Set before the rendering begins, which needs a working offscreen device, or the test stops
    // at the assertion.
    Quality::Level(0);
    ASSERT_TRUE(Rendering::Begin(Rendering::Mode::Offscreen));
    Rendering::isScreenWatched = false;
    game.Seconds(1);
    std::set<std::vector<uint8_t>> pictures;
    for (const MerchandiseAgent* slot : Decorator::Slots()) {
        SCOPED_TRACE(slot->Actor()->Name());
        const Texture* shown = slot->GetBelow<RawImage>()->Texture();
        const Texture2D* picture = shown ? shown->As<Texture2D>() : nullptr;
        if (!picture)
            continue;
        // The pixels themselves go into the set, so two things that share a picture count once and
        // the total at the end comes out too small.
        pictures.insert(picture->Level(0).pixels);
        int covered = 0, atTheEdge = 0;
        const int last = picture->Width() - 1;
        for (int x = 0; x <= last; ++x)
            for (int y = 0; y <= last; ++y)
                if (picture->Pixel(x, y).a > 0.5f)
                    ++(x % last && y % last ? covered : atTheEdge);
        EXPECT_GT(covered, last * last / 40);
        EXPECT_EQ(atTheEdge, 0);
    }
    EXPECT_EQ(pictures.size(), 13u);
    // A static switch, so it is set back for the tests that follow in the same run.
    Rendering::isScreenWatched = true;
    Rendering::End();
}

TEST(Decorating, WhatIsSelectedTurnsInItsSlotAndBackBeforeTheNext)
{
    Decorator game(Hands::MouseAndKeys);
    const MerchandisePreviewer& previewer = *MerchandisePreviewer::Instance();
    SceneObject* screen = game.Find("Decorate");
    screen->Active(false);
    game.Seconds(0.5f);
    EXPECT_FALSE(previewer.HasPreviewEntity()) << "nobody sees it";
    screen->Active(true);

    // Measured from 205 degrees, the turn at rest, and read from the dummy that is shown in the
    // slot.
    const auto angle = [&] { return DeltaAngle(205, previewer.gameEntityDummy->transform->Eulers().y); };
    const Merchandise* live = nullptr;
    float lastAngle = 0;
    // Goes through the given time frame by frame, since a flash or a jump would last for just one.
    // It leaves in live what the last frame showed, or null.
    const auto watch = [&](float seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) {
            game.Frames();
            live = nullptr;
            for (const MerchandiseAgent* slot : Decorator::Slots())
                if (const auto pictures = slot->GetAllBelow<RawImage>(); pictures[1]->Enabled()) {
                    live = slot->Actor();
                    EXPECT_FALSE(pictures[0]->Enabled());
                }
            EXPECT_TRUE(
                !live || (live == previewer.PreviewMerchandise() && previewer.previewCamera->Enabled()))
                << "something else flashes up";
            // Hands over the angle of the frame before and stores the new one in the same step.
            // More than 10 degrees between two frames counts as a jump.
            EXPECT_NEAR(DeltaAngle(std::exchange(lastAngle, angle()), angle()), 0, 10) << "it jumps";
        }
    };
    watch(1);
    // The pointer stays on slot 3 for only a tenth of a second, too short for it to come alive. On
    // the others it stays for two.
    for (const int i : {2, 3, 2, 5, 4}) {
        const MerchandiseAgent* slot = Decorator::Slots()[i];
        const Vec2 at = *InputScript::centreOf(*slot->object);
        game.Play(Strings::Format("- {{frame: 1, move: [{0}, {1}]}}", at.x, at.y));
        watch(i == 3 ? 0.1f : 2);
        EXPECT_EQ(live == slot->Actor(), i != 3);
    }
    EXPECT_NEAR(angle(), 42, 5);
    // A press of 60 frames turns it by some 60 degrees: from 42 to -18 by the key, and on from
    // there to -78 by the pad. The order of the two thus matters.
    for (const auto& [button, end] : {std::pair{"key: Q", -18.0f}, {"pad: 0, button: West", -78.0f}}) {
        game.Play(
            Strings::Format("- {{frame: 1, {0}, state: down}}\n- {{frame: 61, {0}, state: up}}", button));
        watch(4);
        EXPECT_NEAR(angle(), end, 5) << button;
    }
}

TEST(Decorating, TheTelevisionComesAliveOnTheShelfWithoutAWhiteFlash)
{
    Decorator game(Hands::MouseAndKeys);
    EventSystem::Current()->Selected(game.SlotOf("television").object);
    const RawImage* film = nullptr;
    for (int frame = 0; frame < 60; ++frame) {
        game.Frames();
        // Looked up again on every frame, as it may not be there at first.
        film = MerchandisePreviewer::Instance()->gameEntityDummy->GetBelow<RawImage>();
        // An image that is on but has no texture yet would be drawn plain white, so this must not
        // happen on any frame.
        EXPECT_FALSE(film && film->Enabled() && !film->Texture());
    }
    EXPECT_TRUE(film && film->Enabled());
}

TEST(Decorating, NextRoomWaitsUntilHeIsInOne)
{
    Decorator game(Hands::Pad);
    // The second press comes 7 frames after the first, when he is still on his way. It has to be
    // ignored, so he ends up in the lounge and not in the kitchen.
    game.Do("- {{frame: 1, pad: 0, button: RightTrigger}}\n- {{frame: 8, pad: 0, button: RightTrigger}}");
    EXPECT_EQ(RoomStorage::CurrentRoomInScene()->Name(), "Lounge");
    game.NextRoom();
    EXPECT_EQ(RoomStorage::CurrentRoomInScene()->Name(), "Kitchen");
}

TEST(Decorating, DreamCoinsBecomePointsWhenTheShopOpens)
{
    Decorating game;
    HouseGame::Story().MarkHasPlayedDeco();
    // The screen is closed while points and coins are set, because the exchange happens when it
    // opens.
    game.Find("Decorate")->Active(false);
    game.points.Prop(0);
    game.points.DreamCoin(7);
    game.Find("Decorate")->Active(true);
    game.Seconds(4);
    // Three coins make a point: 7 coins give 2 points and leave 1.
    EXPECT_EQ(std::pair(game.points.Prop(), game.points.DreamCoin()), std::pair(2, 1));
    EXPECT_FALSE(game.Find("Coins")->Active());
    game.Press("South");
    EXPECT_TRUE(game.Placer().IsPreviewing());
}

namespace {

/// The shop is done, and he can be steered.
class Crawling : public Decorating
{
public:
    Crawling()
    {
        // Without points the marker goes to Done within the half second, and South then presses
        // it.
        points.Prop(0);
        Seconds(0.5f);
        Press("South");
    }

    static std::string RoomNow() { return RoomStorage::CurrentRoomInScene()->Name(); }
    /// Whether he has got into another room.
    bool LeaveBy(Vec3 wayOut)
    {
        // A copy of the name, since it is compared after the room has changed.
        const std::string room = RoomNow();
        for (int i = 0; i < 100 && RoomNow() == room; ++i) {
            // The way is turned into the view of the camera, because the stick steers by what is
            // seen. It is worked out every tenth of a second anew, as both he and the camera move,
            // for 10 seconds at most.
            const Vec3 way =
                Camera::Main()->transform->DirectionToLocal(wayOut - Player::Instance()->Position());
            Stick(Vec2{way.x, way.z}.Normalized());
            Seconds(0.1f);
        }
        Stick({});
        return RoomNow() != room;
    }
};

}

TEST(Doors, HeCrawlsThroughWithAPropInEachHand)
{
    Crawling game;
    // He faces right, with one prop ahead on either side of him, so that each hand has its own
    // within reach.
    game.PutMan({0.8f, 0.05f, 0}, Vec3::Right);
    game.Seconds(1);
    const Ref<GameEntity> can = HouseGame::Prop("can", {1.4f, 0, -0.55f}),
                          duck = HouseGame::Prop("duck", {1.4f, 0, 0.55f});
    game.Seconds(0.5f);
    for (const char* key : {"E", "Q"}) {
        // Each key is held for about a second and a half, and the hand gets as long again to close
        // on its prop before the other one starts.
        game.Do("- {{frame: 1, key: {0}, state: down}}\n- {{frame: 90, key: {0}, state: up}}", key);
        game.Seconds(1.4f);
    }
    const PlayerObjectsPicker& hands = *Player::Instance()->ObjectsPicker();
    ASSERT_TRUE(hands.HasPicked(can.Get()) && hands.HasPicked(duck.Get()));

    ASSERT_TRUE(game.LeaveBy({5, 0, 0}));
    // For two seconds after the door, neither prop may be dropped or dragged along at a speed of 6
    // or more. Looking only at the end would miss a jerk.
    for (int frame = 0; frame < 120; ++frame, game.Frames())
        for (GameEntity* prop : {can, duck}) {
            ASSERT_TRUE(hands.HasPicked(prop)) << frame;
            ASSERT_LT(prop->Get<Rigidbody>()->Velocity().Length(), 6) << frame;
        }
    const Room* lounge = RoomStorage::CurrentRoomInScene();
    ASSERT_EQ(lounge->Name(), "Lounge");
    for (GameEntity* prop : {can, duck}) {
        EXPECT_EQ(prop->GetAbove<Room>(), lounge);
        EXPECT_LT(Distance(prop->transform->Position(), Player::Instance()->Position()), 1.5f);
        EXPECT_TRUE(game.IsInTheRoom(prop->transform->Position()));
    }
}

/// Though he stops right behind the door, whether he had crawled since he took it or not.
TEST(Doors, WhatHeCarriesIsNotBeforeHisFaceAsHeComesIn)
{
    for (const bool hasCrawled : {false, true}) {
        int frames = 0, covered = 0;
        // Four doors with two hands and 90 frames each make 720 frames, of which fewer than 36 may
        // be covered.
        for (const auto& [room, door] : {std::pair{"Lounge", "From bedroom"}, {"Lounge", "From kitchen"},
                 {"Kitchen", "From lounge"}, {"Attic", "From bedroom"}})
            for (const int hand : {0, 1}) {
                Crawling game;
                const Player& man = *Player::Instance();
                game.PutMan({1.5f, 0.05f, 0}, Vec3::Right);
                const Ref<GameEntity> prop = HouseGame::Prop("teddy", {2, 0, hand ? 0.6f : -0.6f});
                game.Seconds(0.5f);
                // Attached directly, so this is about the way through the door and not about
                // whether he can reach the teddy.
                man.ObjectsPicker()->ObjectPickers()[hand]->attacher->Attach(prop->GetBelow<Rigidbody>());
                game.Seconds(1);
                game.Stick(hasCrawled ? Vec2{0, 1} : Vec2());
                game.Seconds(0.5f);
                game.Stick({});
                RoomStorage::Instance()->StartRoom(room, door);
                // The count begins once the prop is in the new room, so frames from before the
                // change don't thin out the result.
                for (int frame = 0; frame < 300 && prop->GetAbove<Room>()->Name() != room; ++frame)
                    game.Frames();
                ASSERT_EQ(prop->GetAbove<Room>()->Name(), room);
                const auto gaze = man.GetBelow<PlayerHeadYawToCamera>();
                for (int frame = 0; frame < 90; ++frame, game.Frames()) {
                    const Vec3 lens = Camera::Main()->transform->Position();
                    const auto isHidden = [&](Vec3 feature) {
                        return Scenery::SurfaceOf(*prop, gaze->AsDrawn(feature), lens).has_value();
                    };
                    ++frames;
                    // A single hidden feature is allowed; from the second on, the frame counts as
                    // covered.
                    covered += std::ranges::count_if(gaze->features, isHidden) > 1;
                }
            }
        EXPECT_LT(covered, frames / 20) << "of " << frames << " frames, crawled: " << hasCrawled;
    }
}

TEST(Doors, WhatSticksOrIsHeldWithBothHandsTearsNobodyAway)
{
    for (const char* name : {"teddy", "wardrobe", "bed", "rug", "sofa"}) {
        SCOPED_TRACE(name);
        Crawling game;
        const Player& man = *Player::Instance();
        game.PutMan({2, 0.05f, 0}, Vec3::Right);
        const Ref<GameEntity> prop = HouseGame::Prop(name, {2.9f, 0, -0.9f});
        // Glue and both hands on the same thing are the hardest case, as neither hand gives way
        // when the thing is moved through the door.
        prop->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>("hashtags/glue"));
        game.Seconds(0.5f);
        for (PlayerObjectPicker* hand : man.ObjectsPicker()->ObjectPickers())
            hand->attacher->Attach(prop->GetBelow<Rigidbody>());
        game.Seconds(1);
        RoomStorage::Instance()->StartRoom("Attic", "From bedroom");
        for (int frame = 0; frame < 150; ++frame, game.Frames()) {
            ASSERT_TRUE(man.ObjectsPicker()->HasPicked(prop.Get())) << frame;
            // Every body that he consists of is watched, since a pull on one arm need not show in
            // the others.
            for (const Rigidbody* body : man.GetAllBelow<Rigidbody>())
                ASSERT_LT(body->Velocity().Length(), 6) << frame << body->Name();
        }
        EXPECT_EQ(prop->GetAbove<Room>()->Name(), "Attic");
    }
}

TEST(Doors, HeIsNotThrownOutWhenHeIsPutBackIntoARoomThatHeHasLeft)
{
    Crawling game;
    for (const float z : {-0.5f, 0.0f, 0.5f}) {
        game.PutMan({1.5f, 0.05f, z}, Vec3::Right);
        game.Seconds(1);
        ASSERT_TRUE(game.LeaveBy({5, 0, z}));
        game.Seconds(1);
        // Called without a door, so he is put back into the room and doesn't come in through the
        // door that he left by.
        RoomStorage::Instance()->StartRoom("Bedroom");
        // Long enough for another change of room to show, if the way he left by still had a hold
        // on him.
        game.Seconds(4);
        ASSERT_EQ(game.RoomNow(), "Bedroom") << z;
        EXPECT_TRUE(game.IsInTheRoom(Player::Instance()->Position() + Vec3::Up * 0.1f));
    }
}

TEST(Doors, AClickHighOnADoorwayLeadsThroughThatDoorAlone)
{
    Crawling game;
    game.PutMan({1.5f, 0.05f, 0}, Vec3::Right);
    game.Seconds(1);
    // The point lies high up and slightly beyond the wall, where a click on the floor alone would
    // find nothing useful.
    game.Click(game.OnScreen(Vec3{4.1f, 2.1f, 0.7f}));
    for (int i = 0; i < 200 && RoomStorage::CurrentRoomInScene()->Name() == "Bedroom"; ++i)
        game.Seconds(0.1f);
    ASSERT_EQ(RoomStorage::CurrentRoomInScene()->Name(), "Lounge");
    // After the door he has to stop. Three seconds would show it if the click led him on to
    // another one.
    game.Seconds(3);
    EXPECT_TRUE(Player::Instance()->IsIdle());
}
