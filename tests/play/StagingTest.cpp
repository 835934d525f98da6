// The first and the last picture of each story show him, and what it is about, beside the page that tells it.
#include "engine/rendering/Peepholes.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/Texture.h"
#include "engine/ui/graphics/UiText.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/common/ui/TextureSlideShow.h"
#include "game/entities/GameEntityScaler.h"
#include "game/flow/GameDirector.h"
#include "game/flow/TempGameData.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/medals/MedalsAgent.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/body/PlayerBody.h"
#include "game/stories/StoryStorage.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include "game/stories/records/StoryPhotoRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/pilots/Foreigner.h"
#include "tests/pilots/PhotoAlbum.h"
#include "tests/pilots/Stagehand.h"

using namespace game;

namespace {

// One ending of a story, with the names of the props that its last picture must show.
struct Tableau
{
    // The ending is also the design name of the card that leads to it, and "good" decides how many
    // points are given.
    std::string story, ending;
    std::vector<std::string> figures;
};

// The order matters: the test of his nodding off takes numbers 0 and 3 from here, one good ending
// and one bad.
const Tableau tableaux[] = {{"Morning", "good", {"fixture_pendant"}}, {"Morning", "bad", {"fixture_bed"}},
    {"Aunt", "good", {"card_aunt", "fixture_frame"}}, {"Aunt", "bad", {"card_aunt"}},
    {"Marrow", "good", {"fixture_marrow", "card_rosette"}}, {"Marrow", "bad", {"fixture_marrow"}},
    {"Attic", "good", {"fixture_bed"}}, {"Attic", "bad", {"card_sheet"}}};

// Faults gathers what is wrong with the present picture as lines of text, so a failed comparison
// with "" prints all of them at once. It needs the page with the Pillow to be open, and the tests
// wait for that first.
class Staging : public testing::Test
{
protected:
    /// What a player would miss.
    static std::string Faults(const std::vector<std::string>& figures = {})
    {
        std::string faults;
        Camera* camera = Camera::Main();
        // The picture is judged between the two camera events, as it would be drawn. AfterDrawing
        // must follow on every path, so there is no early return in between.
        Camera::BeforeDrawing.Raise(camera); // He poses.
        if (!PhotoAlbum::ShowsFace(*camera, camera->Aspect()))
            faults += "his face is hidden\n";
        const Vec2 head = camera->WorldToScreen(Visitor::Head()).XY();
        // The page is whatever holds the Pillow. Its direct children are tested one by one, and
        // hidden ones don't count; if two of them lie over his head the line appears twice.
        const SceneObject* page = Visitor::Widget("Pillow")->Parent();
        for (const SceneObject* part : page->Children())
            if (const RectTransform* rect = part->Get<RectTransform>();
                rect && part->ActiveInHierarchy() && ScreenRectOf(*rect).Contains(head))
                faults += "the page covers him\n";
        for (const std::string& name : figures) {
            // A prop that can't be found counts as shown by 0, so it is reported like a hidden one
            // instead of stopping the test. A fifth of it in view is enough.
            const GameEntity* figure = Visitor::Prop(name);
            const float shown = figure ? PhotoAlbum::ShareShown(*camera, camera->Aspect(), *figure) : 0;
            if (shown < 0.2f)
                faults += Strings::Format("{0} is shown by {1:p0}\n", name, shown);
        }
        // This has to be asked before AfterDrawing is raised, while the layers are still those of
        // the drawn picture.
        if (std::ranges::any_of(Renderers::All(), [](const Renderer* part) {
                return part->object->Layer() == SeeThroughEffect::ShadowSeeThroughLayer();
            }))
            faults += "something shows as a ghost through what is before it\n";
        Camera::AfterDrawing.Raise(camera);
        return faults;
    }
};

// The parameter pairs a tableau with the gear he plays with; Faults comes from the other base.
class EachStaging : public Staging, public testing::WithParamInterface<std::tuple<Tableau, Gear>>
{
};

}

// Plays a story from its opening page to one of its endings and judges the picture at both. At the
// opening no props are asked for, only that he is seen and not covered.
TEST_P(EachStaging, ShowsHimAndWhatTheStoryIsAboutBesideThePage)
{
    const auto& [scene, gear] = GetParam();
    Foreigner he({LocalizationLanguageTypes::English, gear}, scene.story);
    ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 20));
    he.Read("opening-" + scene.story, 4);
    EXPECT_EQ(Faults(), "") << "at the beginning";
    ASSERT_TRUE(he.GoToTheCards());
    // The goal alone tells the endings apart here; the time is 99 for both.
    he.Points().Goal(scene.ending == "good" ? 99 : 0);
    he.Points().Time(99);
    // The marrow is scaled before the card is played, to 8 for the good ending and 4 for the bad;
    // the checks of its width further down depend on this. The storage is marked dirty and read
    // again first, so that the search also covers rooms that are inactive.
    if (scene.story == "Marrow") {
        GameEntityStorage::MarkInactiveRoomsDirty();
        GameEntityStorage::All();
        GameEntityStorage::FindByMerchandiseName("fixture_marrow", true)
            ->Scaler()
            .SetUniformScale(scene.ending == "good" ? 8 : 4);
    }
    ASSERT_TRUE(he.Skim(he.Deck().FindStoryMissionDesignByDesignName(scene.ending)));
    ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 20));
    he.Read("ending-" + scene.story + "-" + scene.ending, 3);
    EXPECT_EQ(Faults(scene.figures), "");
    // Where the bed is among the figures he should be lying down: his head may be at most 0.05
    // higher than his chest.
    if (std::ranges::count(scene.figures, "fixture_bed") > 0) {
        const PlayerBody& body = *Player::Instance()->Body();
        EXPECT_LT(
            body.headRigidbody->WorldCentreOfMass().y, body.chestRigidbody->WorldCentreOfMass().y + 0.05f)
            << "he holds his head up in his sleep";
    }
    // The two names are joined without a space, so "Marrow" and "good" give "Marrowgood".
    if (scene.story + scene.ending == "Marrowgood") {
        const Bounds marrow = Visitor::Prop("fixture_marrow")->GetBoundsSafely();
        EXPECT_GT(marrow.Size().x, 2) << "it would not go through the door";
        const SceneObject* book = Visitor::Find("Viewfinder for the last picture");
        // Two opposite corners of the bounds stand for the whole marrow; both must fall within the
        // viewfinder's rectangle on the screen.
        for (const Vec3 end : {marrow.Min(), marrow.Max()})
            EXPECT_TRUE(
                ScreenRectOf(*book->Get<RectTransform>()).Contains(Camera::Main()->WorldToScreen(end).XY()))
                << "the book's last picture cuts it";
    }
    if (scene.story + scene.ending == "Marrowbad") {
        const Vec3 head = Visitor::Head();
        const Bounds marrow = Visitor::Prop("fixture_marrow")->GetBoundsSafely();
        // Measured from his head to the nearest point of the marrow's bounds, so its size doesn't
        // add to the distance.
        EXPECT_LT(Distance(marrow.ClosestPoint(head), head), 0.9f) << "they stay together";
        EXPECT_LT(marrow.Size().x, 1) << "a brave gherkin";
    }
}

// Eight tableaux with two gears make sixteen tests. The names must be unique and free of spaces
// and signs, so they are joined from story, ending and gear, beginning with "Morninggood".
INSTANTIATE_TEST_SUITE_P(With, EachStaging,
    testing::Combine(testing::ValuesIn(tableaux), testing::Values(Gear::Pad, Gear::Fingers)),
    [](const auto& run) {
        return std::get<0>(run.param).story + std::get<0>(run.param).ending + ToText(std::get<1>(run.param));
    });

// Goes through the aunt's good ending twice, first with nothing hung and then with the picture
// card played before it. Her portrait must be there in the first run and absent in the second,
// where the thing he hung takes its place.
TEST(Ending, HasInTheFrameWhatHeHungThereOrElseHerPortrait)
{
    for (const bool hasHungIt : {false, true}) {
        SCOPED_TRACE(hasHungIt);
        Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Aunt");
        ASSERT_TRUE(he.GoToTheCards());
        StoryMissionDesign* picture = he.Deck().FindStoryMissionDesignByDesignName("picture");
        // Without the picture the condition is true at once and no card is played. With it the
        // card is played, and he must be back at the cards before the next one.
        ASSERT_TRUE(!hasHungIt || (he.Skim(picture) && he.GoToTheCards()));
        const auto showsHer = [] { // The book's picture has no canvas in it.
            return std::ranges::any_of(
                Scenes::FindAll<Renderer>(), [](const Renderer* part) { return part->Name() == "Sitter"; });
        };
        // Set after the picture card, so that these points are the ones the good card starts with.
        he.Points().Goal(99);
        he.Points().Time(99);
        EXPECT_FALSE(showsHer());
        // This card is cast and not skimmed, because the test has to change rooms, place the
        // picture and complete the mission itself.
        ASSERT_TRUE(he.Cast(he.Deck().FindStoryMissionDesignByDesignName("good")));
        RoomStorage::Instance()->StartRoom("Lounge");
        he.Wait(2);
        EXPECT_EQ(showsHer(), !hasHungIt) << "she is about to study it";
        // The latest record of the picture card names the thing that achieved it, which is what he
        // hung. In the first run the card wasn't played, so there is no such record to ask.
        GameEntity* hung = hasHungIt
            ? picture->PlayHistoryOfCurrentStory()->LastRecord()->achievers.Entities().front().Get()
            : nullptr;
        if (hung) {
            // It joins the current room first and is then given a moment before it is put into
            // place; the distance to the frame is checked at the very end.
            hung->MoveToRoom(RoomStorage::Instance()->CurrentRoom());
            he.Wait(0.1f);
            Stagehand::Move(hung, {0, 2.6f, 2.79f});
        }
        Player::Instance()->Get<PlayerTeleporter>()->TeleportTo({0.8f, 0, 1}, Quat::Look(Vec3::Back));
        he.Wait(2);
        // Completing each line by force ends the mission without playing it.
        for (Mission* line : GameMissionController::MissionInScene()->Missions())
            line->ForceComplete();
        ASSERT_TRUE(he.GoOn(Visitor::In(Visitor::Phase::MissionComplete)));
        he.Read("studied", 4);
        // The camera events surround this check too, as in Faults, so that it sees the picture as
        // drawn. In the first run nothing is hung and the check passes by itself.
        Camera::BeforeDrawing.Raise(Camera::Main());
        EXPECT_TRUE(!hung || (hung->object->ActiveInHierarchy() && !OutOfPicture::Holds(*hung)))
            << "she studies an empty frame";
        Camera::AfterDrawing.Raise(Camera::Main());
        ASSERT_TRUE(he.GoOn(Visitor::In(Visitor::Phase::Ending)));
        ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 20));
        he.Read("portrait", 3);
        EXPECT_EQ(showsHer(), !hasHungIt);
        if (hasHungIt) {
            const Vec3 frame = Visitor::Prop("fixture_frame")->GetBoundsSafely().center;
            EXPECT_LT(Distance(hung->GetBoundsSafely().center, frame), 0.5f);
        }
    }
}

// He is sent to sleep during the mission, which is then won or lost at that moment; the last
// picture must be as good as if he had been awake.
TEST_F(Staging, HeIsOnTheCeilingThoughHeNoddedOffAsHeWon)
{
    for (const Tableau& tableau : {tableaux[0], tableaux[3]}) {
        SCOPED_TRACE(tableau.story);
        Foreigner he({LocalizationLanguageTypes::English, Gear::Fingers}, tableau.story);
        ASSERT_TRUE(he.GoToTheCards());
        he.Points().Goal(tableau.ending == "good" ? 99 : 0);
        he.Points().Time(99);
        ASSERT_TRUE(he.Cast(he.Deck().FindStoryMissionDesignByDesignName(tableau.ending)));
        he.Wait(1);
        // The finger goes down on the middle of the Sleep button and stays there from frame 1 to
        // frame 50.
        const Vec2 sleep = Visitor::Middle(*Visitor::Widget("Sleep"));
        Visitor::Play(Strings::Format("- {{frame: 1, touch: 0, phase: Began, pos: [{0}, {1}]}}\n- {{frame: "
                                      "50, touch: 0, phase: Ended}}",
            sleep.x, sleep.y));
        he.Wait(1);
        for (Mission* line : GameMissionController::MissionInScene()->Missions())
            line->ForceComplete();
        // Makes sure that he really has nodded off; otherwise the test could pass without trying
        // the case it is for.
        ASSERT_TRUE(Player::Instance()->IsExhausted());
        ASSERT_TRUE(he.GoOn(Visitor::In(Visitor::Phase::Ending)));
        ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 20));
        he.Read("awake", 3);
        EXPECT_EQ(Faults(tableau.figures), "");
    }
}

// Stacks three enlarged blocks in the kitchen before the marrow's good ending and expects the same
// figures in view as without them.
TEST_F(Staging, NothingFallsIntoTheLastPicture)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Marrow");
    ASSERT_TRUE(he.GoToTheCards());
    RoomStorage& house = *RoomStorage::Instance();
    Room* kitchen = house.FindRoom("Kitchen");
    house.StartRoom(kitchen);
    he.Wait(3);
    GameEntityStorage::All();
    const Vec3 beforeHim{1, 0, -1.4f};
    float height = 0;
    for (const char* name : {"0_block_red", "0_block_blue", "0_block_yellow"}) {
        GameEntity* block = GameEntityStorage::FindByMerchandiseName(name, true);
        ASSERT_TRUE(block) << name;
        block->MoveToRoom(kitchen);
        // The scale comes before the measuring, since the height of the pile is reckoned from the
        // enlarged size.
        block->Scaler().SetUniformScale(1.6f);
        he.Wait(0.1f);
        const float size = block->GetBoundsSafely().Size().y;
        // Half the block's size is added because its middle is placed, not its foot. Three blocks
        // 0.5 high would have their middles at 0.25, 0.75 and 1.25.
        Stagehand::Move(block, beforeHim + Vec3::Up * (height + size / 2));
        height += size;
    }
    he.Points().Goal(99);
    he.Points().Time(99);
    ASSERT_TRUE(he.Skim(he.Deck().FindStoryMissionDesignByDesignName("good")));
    ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 20));
    he.Read("tower", 3);
    EXPECT_EQ(Faults({"fixture_marrow", "card_rosette"}), "");
}

namespace {

// Four to three; the farewell test compares the shape of the shown picture with this.
constexpr int photoWidth = 56, photoHeight = 42;

// Makes a picture that can be told from its neighbours by its number. Red comes from the remainder
// by seven and green from the quotient, so number 9 gives 2 and 1, which are the bytes 100 and 70.
// Blue changes between 40 and 190 in slanting stripes, six pixels wide along a row.
std::shared_ptr<Texture2D> Photo(int number)
{
    std::vector<uint8_t> pixels;
    for (int i = 0; i < photoWidth * photoHeight; ++i)
        for (const int colour : {number % 7, number / 7, (i % photoWidth + i / photoWidth) / 6 % 2 * 5})
            pixels.push_back(static_cast<uint8_t>(40 + colour * 30));
    return ShareTexture(Texture2D::Make(Image{photoWidth, photoHeight, 3, std::move(pixels)}));
}

/// Each card that is played is photographed, and now and then the player presses the button himself.
int FillTheAlbum(int playsOfEachStory)
{
    // Counts the pictures and numbers them too. Twelve plays of a story make sixteen: one for each
    // play and four of his own, at plays 0, 3, 6 and 9.
    int photos = 0;
    for (Story* story : StoryStorage::Stories()) {
        const auto& cards = story->MissionDesignStorage()->AllStoryMissionDesigns();
        for (int i = 0; i < playsOfEachStory; ++i) {
            // Starts again from the first card when there are more plays than cards. A story
            // without cards would divide by zero here, unless no plays are asked for.
            StoryMissionDesign* card = cards[i % cards.size()];
            const auto play = card->GetPlayHistoryOfStory(story)->AddNewRecord();
            play->PhotoTexture(Photo(photos++));
            if (i % 3 == 0) {
                StoryPhotoRecord own("", true);
                own.Texture(Photo(photos++));
                play->AddPhotoByCategory(&own, PhotoCategory::Free);
            }
            story->PlayRecordStorage().RecordPlay(card);
        }
    }
    return photos;
}

}

// Tries the farewell page with an empty album, where no slide show may appear, and with a full
// one, where the show must get through all pictures in 60 seconds.
TEST(Farewell, AllHisPhotographsGoByWithinAMinute)
{
    for (const int plays : {0, 12}) {
        SCOPED_TRACE(plays);
        Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Attic");
        ASSERT_TRUE(he.GoToTheCards());
        int photos = FillTheAlbum(plays);
        he.Points().Goal(99);
        he.Points().Time(99);
        ASSERT_TRUE(he.Skim(he.Deck().FindStoryMissionDesignByDesignName("good")));
        // Playing the last card adds a photograph of its own. It is counted when the album is
        // full; for the empty album its record is cleared, so that none is left.
        if (plays > 0)
            ++photos;
        else
            TempGameData::CurrentStory()->PlayRecordStorage().ClearRecordAt(0);
        ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 20));
        he.Wait(3);
        // Closing the first page leads on to the farewell.
        he.Open("Pillow");
        he.Read("farewell", 3);

        const Ref<TextureSlideShow> show = Scenes::Find<TextureSlideShow>();
        ASSERT_EQ(show != nullptr, photos > 0);
        if (!show)
            continue;
        const Rect picture = show->FrontTextureDisplayer()->Get<RectTransform>()->Rect();
        EXPECT_NEAR(picture.width / picture.height, float(photoWidth) / photoHeight, 0.01f);
        // Pictures are told apart by their address, which works because Photo makes a new texture
        // for each number. The wait may end without success; the comparison after it then says how
        // many were seen.
        std::set<const Texture*> seen;
        he.Until(
            [&] {
                seen.insert(show->FrontTextureDisplayer()->Texture());
                return std::ssize(seen) == photos;
            },
            60);
        EXPECT_EQ(seen.size(), photos);
    }
}

TEST(Ending, IsSeenBeforeAnyMedalThatItEarns)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Attic"); // With a farewell.
    ASSERT_TRUE(he.GoToTheCards());
    he.Points().Goal(99);
    he.Points().Time(99);
    // The slip counts as shown when there is a text below it that is active.
    const auto isSlipShown = [&] {
        const Ref<UiText> title = he.Find("Slip")->GetBelow<UiText>();
        return title && title->object->ActiveInHierarchy();
    };
    bool covers = false;
    // Besides looking for the page, this notes whether the slip is up during the ending. Once set,
    // covers stays true, so a slip that shows for a single look is not missed.
    const auto seesPage = [&] {
        covers |= GameDirector::InstanceCurrentStateType() == Visitor::Phase::Ending && isSlipShown();
        return Visitor::Widget("Pillow") != nullptr;
    };
    ASSERT_TRUE(he.Skim(he.Deck().FindStoryMissionDesignByDesignName("good")));
    // A medal is unlocked before the ending's pages are read, so that a slip is waiting to be
    // shown.
    Scenes::Find<MedalsAgent>()->medals.front()->IsUnlocked(true);
    for (const char* page : {"conclusion", "farewell"}) {
        SCOPED_TRACE(page);
        ASSERT_TRUE(he.Until(seesPage, 20));
        // Watches the open page for six seconds more and stops early if the slip comes; running
        // out of time is the good outcome.
        he.Until([&] { return seesPage() && covers; }, 6);
        EXPECT_FALSE(covers);
        he.Open("Pillow");
    }
    // The slip must come once both pages are closed. Without this the test would also pass if no
    // slip ever came.
    EXPECT_TRUE(he.Until(isSlipShown, 6));
}

TEST(DressingTable, ShowsHimBesideItAndOpensFurnitureBeforeHim)
{
    Foreigner he({LocalizationLanguageTypes::English, Gear::Pad}, "Aunt");
    ASSERT_TRUE(he.GoToTheCards());
    Player::Instance()->Get<PlayerTeleporter>()->TeleportTo(Vec3::Zero, Quat::Euler(0, 90, 0));
    he.Wait(1);
    // The canvas named "Screens" stands for the cards: it must be there before, gone while he
    // dresses, and back after Done.
    const auto seesCards = [] {
        return std::ranges::any_of(
            Canvas::InOrder(), [](const Canvas* screen) { return screen->Name() == "Screens"; });
    };
    ASSERT_TRUE(seesCards());
    he.Open("Pause button");
    he.Open("Dressing table");
    he.Wait(1);

    Camera* camera = Camera::Main();
    const Vec3 head = Visitor::Head();
    GameEntity* wardrobe = Visitor::Prop("2_wardrobe");
    // Puts the wardrobe on the line from his head to the camera, four tenths of the way along, so
    // that it would hide him.
    Stagehand::Move(wardrobe, Lerp(head, camera->transform->Position(), 0.4f));
    // The cut is looked for between the two camera events, while the picture is set up for
    // drawing.
    const auto opens = [&] {
        Camera::BeforeDrawing.Raise(camera);
        const bool isCut = Peepholes::IsCut(wardrobe->object);
        Camera::AfterDrawing.Raise(camera);
        return isCut;
    };
    EXPECT_TRUE(he.Until(opens, 1));
    he.Read("dressing");
    const Vec2 at = camera->WorldToViewport(head).XY();
    // His head must be between 0.1 and 0.5 across the view and between 0.2 and 0.8 of its height,
    // which leaves the other half free. The extra brackets keep the macro from splitting the
    // braces at their commas.
    EXPECT_TRUE((Rect{0.1f, 0.2f, 0.4f, 0.6f}.Contains(at))) << at.x << ", " << at.y;
    EXPECT_FALSE(seesCards());
    he.Open("Done");
    he.Wait(0.5f);
    EXPECT_TRUE(seesCards());
}
