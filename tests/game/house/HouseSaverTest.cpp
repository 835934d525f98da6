/*
 * Checks that house layouts survive saving, loading and restarting, and that damaged records,
 * presets and snapshots are handled without losing props. Most tests furnish the house, save it
 * through the saver, load a layout and compare the props found afterwards. Saving updates the
 * saver's data in memory, and Restart takes that through the save file, so a test has to save the
 * house before it restarts. Loading a layout can take several frames, so tests wait for IsLoading
 * to end before they look at the result.
 */
#include "engine/data/Json.h"
#include "framework/saves/SaveFile.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/GameEntityScaler.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/house/layout/HousePreset.h"
#include "game/house/layout/HouseSaverDataProp.h"
#include "game/house/layout/HouseSnapshotTaker.h"
#include "tests/game/house/HouseGame.h"

using namespace game;

namespace {

// Saves the house as it stands now and returns the whole layout as text, so two layouts can be
// compared exactly. It overwrites the saver's current data.
std::string SavedLayout()
{
    HouseGame::Saver().SaveHouse();
    return ToJson(*HouseGame::Saver().Data());
}

/// By way of the file, as after quitting.
void Restart(HouseGame& game)
{
    // Writes and then rereads the active save, so the new scene starts from what the file can
    // hold. The house itself isn't saved here.
    SaveFileStorage::Active().Save();
    SaveFileStorage::Active().Load();
    game.Begin();
}

// Takes the records as bare JSON objects separated by commas and adds the list around them. The
// layout is a local passed by its address; waiting here means it outlives the loading.
void Load(HouseGame& game, const std::string& records, HouseSaver::LoadParams params = {})
{
    HouseSaver::HouseData layout;
    FromJson(R"({"propDatas": [)" + records + "]}", layout);
    game.Saver().LoadHouseFromData(&layout, params);
    game.Until([] { return !HouseGame::Saver().IsLoading(); });
}

void Stick(GameEntity& prop, const char* name)
{
    auto* hashtag = PropGame::Load<Hashtag>(name);
    prop.HashtagContainer()->AddHashtag(hashtag);
    // The container has the hashtag at work now; the save data is a separate list and has to be
    // told as well.
    prop.DynamicHashtagsSaveData().Add(hashtag);
}

// Keyed by prop id, because the order of the props may differ after a restart. Blocks that share
// an id would collapse into one entry.
std::map<int, Vec3> PlacesOfBlocks()
{
    std::map<int, Vec3> places;
    for (const GameEntity* block : HouseGame::Props("block_red"))
        places[block->PropId()] = block->transform->Position();
    return places;
}

constexpr const char* roomNames[] = {"Lounge", "Kitchen", "Attic", "Bedroom"};

}

TEST(HouseSaver, AFurnishedHouseComesBackAsItWas)
{
    HouseGame game;
    for (const char* room : roomNames) {
        game.Enter(room);
        game.Prop("table", {1.5f, 0, 0.9f});
        for (int i = 0; i < 3; ++i)
            game.Prop("block_red", {1.5f, 0.94f + 0.47f * float(i), 0.9f})
                ->transform->Rotate({0, 20.0f * float(i), 0});
        GameEntity* teddy = game.Prop("teddy", {-1, 0, 1});
        Stick(*teddy, "hashtags/bigger");
        Stick(*teddy, "hashtags/blue");
        // Lets the stack settle and the teddy grow before anything is saved.
        game.Seconds(4);
    }
    const float size = game.Props("teddy")[0]->Scaler().GetUniformScale();
    // Makes sure the teddy really has grown; otherwise the comparison of sizes after the restart
    // would prove nothing.
    ASSERT_GT(size, 1.1f);
    const std::string saved = SavedLayout();
    const std::map places = PlacesOfBlocks();
    // Three blocks in each of four rooms. As the map is keyed by id, this also shows that no two
    // blocks share one.
    ASSERT_EQ(places.size(), 12u);

    Restart(game);
    EXPECT_EQ(game.Props("box").size(), 6u) << "those of the scene give way to the saved ones";
    for (const char* room : roomNames) {
        game.Enter(room);
        // Each room is entered and given 200 physics steps, so a stack that comes back slightly
        // off has time to slide or topple before the places are compared.
        game.Seconds(200 * Time::PhysicsStep());
    }
    // The ids have to survive the restart too: at() throws for an id that wasn't there before.
    for (const auto& [id, place] : PlacesOfBlocks())
        EXPECT_LT(Distance(place, places.at(id)), 0.01f) << id;
    ASSERT_EQ(game.Props("teddy").size(), 4u);
    for (GameEntity* teddy : game.Props("teddy")) {
        EXPECT_NEAR(teddy->Scaler().GetUniformScale(), size, 1e-3f);
        EXPECT_EQ(teddy->HashtagContainer()->GetTagAmount(PropGame::Load<Hashtag>("hashtags/blue")), 1);
    }

    // Straight after the load, before anything has had time to settle.
    SaveFileStorage::Active().Load();
    // With time stopped nothing can move between loading and saving, so the layout has to match to
    // the last character rather than within a tolerance.
    Time::Scale(0);
    game.Begin();
    EXPECT_EQ(SavedLayout(), saved);
}

TEST(HouseSaver, ALampWithASecondButtonComesBackAsBrightAsItWas)
{
    HouseGame game;
    Stick(*game.Prop("lamp", {0, 0, 0}), "hashtags/button");
    game.Seconds(1);
    // Looks the lamp up on each call, because the restart replaces it and an older pointer would
    // be stale.
    const auto progress = [&] {
        return game.Props("lamp")[0]->TryGetHashtagFunction<ButtonHashtagFunc>()->RawProgress();
    };
    const float before = progress();
    SavedLayout();
    Restart(game);
    game.Seconds(1);
    EXPECT_EQ(progress(), before);
}

TEST(HouseSaver, TwoHundredPropsAppearTogetherWithinATenthOfASecond)
{
    HouseGame game;
    HouseSaver::HouseData layout;
    for (int i = 0; i < 200; ++i) {
        HouseSaverDataProp& record = *layout.propDatas.emplace_back(std::make_shared<HouseSaverDataProp>());
        record.id.merch = "0_apple";
        record.roomName = "Bedroom";
        // Rows of 20 at a height of 2. Number 47 is in column 7 of row 2, so its x is 0.3 * 7 - 3
        // = -0.9 and its z is -0.6.
        record.childRigidbodyTransformDatas.emplace_back().position = {
            0.3f * float(i % 20) - 3, 2, -0.3f * float(i / 20)};
    }
    const float start = Time::UnscaledNow();
    game.Saver().LoadHouseFromData(&layout);
    while (game.Saver().IsLoading()) {
        const size_t shown = game.Props("apple").size();
        // Looked at before every frame: the apples may be missing altogether or complete, but
        // never partly there.
        ASSERT_TRUE(shown == 0 || shown == 200) << shown;
        game.Frames();
    }
    EXPECT_LT(Time::UnscaledNow() - start, 0.1f);
    EXPECT_EQ(game.Props("apple").size(), 200u);
}

TEST(HouseSaver, PlayNeverChangesTheDefaultLayout)
{
    HouseGame game;
    // Counted before anything is changed, to compare with the room once the default layout is
    // back.
    const size_t things = game.Rooms().CurrentRoom()->GetAllBelow<GameEntity>(true).size();
    const Vec3 first = game.Saver().Data()->propDatas[0]->childRigidbodyTransformDatas[0].position;
    Stick(*game.Props("box")[0], "hashtags/blue");
    game.Props("box")[0]->transform->Position({0, 1, 0});
    Destroy(game.Props("box")[1]->object);
    game.Prop("apple", {1, 0, 0});
    game.Frames();
    game.Saver().SaveHouse();
    const auto& records = game.Saver().Data()->propDatas;
    // Six from the start, less the destroyed box, plus the apple, which comes last and gets id 7.
    ASSERT_EQ(records.size(), 6u);
    EXPECT_EQ(records.back()->id.merch, "0_apple");
    EXPECT_EQ(records.back()->id.pid, 7);

    game.Saver().LoadHouseDefault();
    // Saves right after asking for the default layout, without waiting, and then asks for it again
    // two frames later. Neither may let the apple or the blue hashtag slip into the default.
    game.Saver().SaveHouse();
    game.Frames(2);
    game.Saver().LoadHouseDefault();
    game.Until([] { return !HouseGame::Saver().IsLoading(); });
    EXPECT_TRUE(game.Props("apple").empty());
    EXPECT_EQ(game.Rooms().CurrentRoom()->GetAllBelow<GameEntity>(true).size(), things);
    EXPECT_LT(Distance(game.Props("box")[0]->transform->Position(), first), 0.02f);
    // The hashtag was stuck on a box before the reload; its name must not turn up anywhere in the
    // saved text.
    EXPECT_EQ(SavedLayout().find("blue"), std::string::npos);
}

TEST(HouseSaver, ADamagedLayoutCostsNoGoodProp)
{
    HouseGame game;
    // The values go in as raw JSON, so a scale can be null or a quoted word. Each record ends with
    // a comma, which is why the list below has to close with a null.
    const auto record = [](std::string merch, std::string room, std::string scale, std::string poses) {
        return R"({"id": {"merch": ")" + merch + R"("}, "roomName": ")" + room + R"(", "uniformScale": )" +
            scale + R"(, "childRigidbodyTransformDatas": [)" + poses + "]},";
    };
    const auto at = [](std::string x, std::string pitch = "0") {
        return R"({"position": {"x": )" + x + R"(, "y": 0.13, "z": 0}, "eulerAngles": {"x": )" + pitch + "}}";
    };
    const LogRecorder log;
    // One flaw for most records: an unknown room, two poses or none, a scale that is null,
    // negative, huge or a word, and places or angles far out of range. The wardrobe is in order.
    // The last three have an unknown merch, an empty one and no record at all.
    Load(game,
        record("0_apple", "Cellar", "1", at("-2")) +
            record("0_apple", "Bedroom", "1", at("-1") + "," + at("3")) +
            record("0_apple", "Bedroom", "1", "") + record("0_apple", "Bedroom", "null", at("1")) +
            record("0_apple", "Bedroom", "-4", at("1.5")) + record("0_apple", "Bedroom", "1e30", at("2")) +
            record("0_apple", "Bedroom", "1", at("3e38")) + record("0_apple", "Bedroom", "1", at("1e20")) +
            record("0_apple", "Bedroom", "1", at("2.5", "-1e30")) +
            record("2_wardrobe", "Kitchen", "1", at("1")) +
            record("0_apple", "Bedroom", R"("big")", at(R"("far")")) +
            record("0_dodo", "Bedroom", "1", at("0")) + record("", "Bedroom", "1", at("0")) + "null");
    game.Seconds(2);

    EXPECT_EQ(game.Props("wardrobe").size(), 1u);
    // All ten apple records yield an apple, even the one for the unknown Cellar. With the wardrobe
    // that makes the 11 records below; the dodo, the empty merch and the null add none.
    ASSERT_EQ(game.Props("apple").size(), 10u);
    for (GameEntity* apple : game.Props("apple")) {
        // The box spans -4 to 4 in x, 0 to 4 in y and -3 to 3 in z, so places such as 1e20 must
        // have been replaced. Unusable scales have to end up as exactly 1.
        EXPECT_TRUE(Bounds::FromSize({0, 2, 0}, {8, 4, 6}).Contains(apple->transform->Position()));
        EXPECT_EQ(apple->Scaler().GetUniformScale(), 1);
    }
    EXPECT_EQ(game.Saver().Data()->propDatas.size(), 11u);
    EXPECT_TRUE(log.Contains("failed to find Room with name Cellar"));
    EXPECT_EQ(log.Count(LogKind::Exception), 0);
}

TEST(HouseSaver, APresetSparesWhatCannotBePlaced)
{
    HouseGame game;
    // Put in by hand before the load, so it is no prop of the layout. The Ref lets the test see
    // whether the object is still there afterwards.
    const Ref<GameEntity> marrow = Instantiate(PropGame::Load<GameEntity>("house/fixtures/marrow"));
    marrow->object->SetParent(game.Rooms().CurrentRoom()->object);
    game.Frames();
    const LogRecorder log;
    Load(game,
        R"({"id": {"merch": "0_can"}, "roomName": "Attic"}, {"id": {"merch": "fixture_marrow"}, "roomName": "Attic"})",
        {true});
    ASSERT_TRUE(marrow);
    EXPECT_TRUE(
        log.Contains("before loading props.") && log.Contains("from destroying for excludeNotPlaceable"));
    game.Saver().SaveHouse();
    EXPECT_TRUE(log.Contains("Save prop data for "));
    // The can and a single marrow: the layout names a marrow too, but the spared one must not end
    // up doubled. The boxes are gone.
    EXPECT_EQ(game.Saver().Data()->propDatas.size(), 2u);
    EXPECT_TRUE(game.Props("box").empty());
    EXPECT_TRUE(game.Props("can").at(0)->HasInitialized()) << "though its room is off";
}

TEST(HouseSnapshotTaker, PutsBackWhatMovedAtOnceAndWhatGrewOrCameLater)
{
    HouseGame game;
    auto* taker = SceneObject::Make("Snapshots")->Add<HouseSnapshotTaker>();
    GameEntity *moved = game.Prop("can", {0, 0, 0}), *grown = game.Prop("block_red", {1, 0, 0});
    game.Seconds(1);
    const Vec3 canPlace = moved->transform->Position();
    // Holds the can and the block as they are now. The duck is made later and so has no entry in
    // it.
    taker->TakeSnapshot();
    moved->transform->Position({-1, 2, 0});
    grown->Scaler().SetUniformScale(2);
    grown->transform->Position({0, 2, -2});
    const GameEntity* later = game.Prop("duck", {-1, 0, -2});
    game.Frames();

    taker->logInfo = true;
    const LogRecorder log;
    taker->RevertToSnapshot();
    for (const char* line :
        {"Reset for ", "(scale changed)", "entities without save data: ", "(no save data)"})
        EXPECT_TRUE(log.Contains(line)) << line;
    // No frame has passed since the call, so what merely moved is back at once. The block, whose
    // scale changed, takes longer, hence the wait below.
    EXPECT_LT(Distance(moved->transform->Position(), canPlace), 1e-4f);
    EXPECT_TRUE(taker->IsReverting());
    game.Until([&] { return !taker->IsReverting(); });
    EXPECT_TRUE(later->object->Active());
    // Looser than for the can, as the block comes back over several frames. The check of its
    // lowest point catches one that was put back at its old height while still too big.
    EXPECT_NEAR(grown->transform->Position().x, 1, 0.3f);
    EXPECT_GT(grown->GetBoundsSafely().Min().y, -0.02f) << "not in the floor";

    const Vec3 blockPlace = grown->transform->Position();
    taker->TakeSnapshot();
    grown->Scaler().SetUniformScale(2.2f);
    game.Enter("Lounge");
    // The Lounge is current now. First the block is still in the Bedroom, which is off; then it is
    // moved to the Lounge and has to return to its own room as well.
    for (const bool isCarriedOff : {false, true}) {
        if (isCarriedOff)
            grown->MoveToRoom(game.Rooms().CurrentRoom());
        taker->RevertToSnapshot();
        game.Until([&] { return !taker->IsReverting(); });
        EXPECT_EQ(grown->GetAbove<Room>()->Name(), "Bedroom");
        EXPECT_LT(Distance(grown->transform->Position(), blockPlace), 1e-4f) << "though its room is off";
    }
}

TEST(HousePresets, EveryThingIsKnownAndStaysWhereItIsPut)
{
    HouseGame game;
    for (const auto& preset : PropGame::Load<Story>("stories/aunt/story")->newHousePresets) {
        game.Saver().LoadHouseFromData(&preset->Layout(), {.excludeNotPlaceable = true});
        game.Until([] { return !HouseGame::Saver().IsLoading(); });
        game.Saver().SaveHouse();
        // A copy of the list, so the records can still be compared after the rooms have been
        // played through.
        const auto records = game.Saver().Data()->propDatas;
        EXPECT_EQ(records.size(), preset->sharedLayout ? preset->Layout().propDatas.size() : 6u);

        for (const char* room : roomNames) {
            game.Enter(room);
            // Repeated in each room, so that the man can't push anything while it settles and only
            // the layout itself is tested.
            Players::IsPhysical(false);
            game.Seconds(2);
        }
        std::set<int> ids;
        for (const auto& record : records) {
            const GameEntity* prop = record->PropGameEntity();
            // The insertion fails when the id is already in the set, so two props with the same id
            // are caught here.
            EXPECT_TRUE(ids.insert(prop->PropId()).second) << record->id.merch;
            HouseSaverDataProp now;
            // Records the prop anew by way of the saver's own format, so both positions are
            // measured the same way.
            now.SaveFor(record->PropGameEntity());
            EXPECT_LT(Distance(now.GetTransformDataByIndex(0).position,
                          record->GetTransformDataByIndex(0).position),
                0.05f)
                << record->id.merch;
        }
    }
}
