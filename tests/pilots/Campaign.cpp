/*
 * Plays whole stories with a pilot and checks what the game shows against expected numbers.
 * PlayCampaign starts one pilot in "Home" and takes it through the given ways in order: for each
 * it opens the box, moves in and hands the same pilot to PlayDays, PlayEnding and PlayOn. Their
 * order matters, as each begins on the screen where the one before has left off, and PlayOn
 * returns him home for the next box. A fatal check ends just the helper it stands in, so the
 * caller has to pass the failure on. Log and photo tallies are judged once, after the last story.
 */
#include "tests/pilots/Campaign.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/graphics/UiText.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/pilots/PhotoAlbum.h"
#include "tests/pilots/StagedPilot.h"

namespace game {

namespace {

using Phase = GameDirectorStateType;

Story& StoryOf(const PlayThrough& way)
{
    return *Assets::Find("stories/" + Strings::LowerCase(way.scene) + "/story", TypeOf<Story>())->As<Story>();
}

std::string MusicPlaying()
{
    const AudioSource& source = *TestGame::Find("Of the room")->Parent()->Get<AudioSource>();
    // Silence counts as an empty name, so it fails the comparison with the expected music.
    return source.IsPlaying() && source.Clip() ? source.Clip()->Name() : "";
}

/// By its last words.
bool BookSays(const std::string& words)
{
    // Only the last 16 characters are looked for, so the formatted text must have at least that
    // many.
    const std::string told = StoryTextFormatter::Format(words, true), end = told.substr(told.size() - 16);
    return std::ranges::any_of(TestGame::Find("Leaves")->Parent()->GetAllBelow<UiText>(),
        [&](const UiText* text) { return text->Text().find(end) != std::string::npos; });
}

void PlayDays(CardPilot& he, const PlayThrough& way)
{
    for (StoryMissionDesign* card : he.Tale().MissionDesignStorage()->AllStoryMissionDesigns())
        EXPECT_TRUE(card->Playable()) << card->Name();
    const StoryPoints& points = he.Points();
    for (const PlayThrough::Day& day : way.days) {
        SCOPED_TRACE(day.card);
        ASSERT_TRUE(he.Choose(day.card));
        // Read before the card is played, so the suffix depends on the time that the days before
        // have used up. A progress of 0.7 expects "_late", 0.6 doesn't.
        EXPECT_EQ(MusicPlaying(), way.music + (points.TimeProgress() > 0.66f ? "_late" : ""));
        // Taken before Plays, which moves the points on. From time 3 to a day.time of 5 the card
        // takes 2, so Prop must be at least 2 afterwards, or at least 0 for a rest.
        const int timeTaken = day.time - points.Time();
        const bool isRest = GameMissionController::DesignInScene()->energyPoints > 0;
        ASSERT_TRUE(he.Plays(day.card));
        EXPECT_EQ(std::tuple(points.Time(), points.Goal(), points.Energy()),
            std::tuple(day.time, day.goal, day.energy));
        EXPECT_GE(points.Prop(), isRest ? 0 : timeTaken) << "dream coins may add to them";
    }
}

/// The book opens by itself on the last page.
void PlayEnding(CardPilot& he, const PlayThrough& way)
{
    ASSERT_TRUE(he.Plays(way.ending));
    ASSERT_TRUE(he.In(Phase::Ending)());
    he.Wait(5);
    he.Picture("ending");
    // Stopped time is the sign that the book is open.
    ASSERT_TRUE(he.TapUntil(
        PadButton::South, [] { return Time::Scale() == 0; }, 30));
    he.Wait(1);
    he.Picture("book");
    EXPECT_TRUE(BookSays(he.Tale().EndingAchieved()->conclusion.ToString()));
    he.Tap(PadButton::East);
    ASSERT_TRUE(he.Until(he.InScene("Home"), 10));
    he.Wait(8);
    EXPECT_TRUE(StoryOf(way).LooksCompleted());
}

/// From the back, every play is on a page.
void ReadTheBook(CardPilot& he, size_t plays)
{
    he.Wait(2);
    const std::string onCards = he.Blanks(); // They may lie behind it.
    he.Tap(PadButton::Back);
    const StoryPlayRecordStorage::List records = he.Tale().PlayRecordStorage().Records();
    ASSERT_EQ(records.size(), plays);
    int turns = 0;
    for (auto record = records.rbegin(); record != records.rend(); ++record) {
        // The count of turns runs on over all records, so 29 presses must do for the whole book. A
        // record that is on the open page already needs none.
        for (; !BookSays((*record)->Tale()); he.Tap(PadButton::Left))
            ASSERT_LT(++turns, 30) << (*record)->Tale();
        EXPECT_EQ(he.Blanks(), onCards);
    }
    he.Tap(PadButton::East);
    he.Wait(0.5f);
}

void PlayOn(CardPilot& he, const PlayThrough& way)
{
    ASSERT_TRUE(he.OpenBox(way.scene) && he.Until(he.In(Phase::Deco), 20));
    if (way.scene == "Marrow") {
        for (int rooms = 0; rooms < 4 && !he.Prop("fixture_marrow"); ++rooms) {
            he.Wait(1);
            RoomStorage::Instance()->StartNextRoomLooped();
            he.Wait(2);
        }
        ASSERT_TRUE(he.Prop("fixture_marrow"));
        EXPECT_GT(he.Prop("fixture_marrow")->GetBoundsSafely().Size().x, 1.5f) << "it stays grown";
    }
    for (const std::string& card : way.freePlay)
        ASSERT_TRUE(he.Plays(card));
    ASSERT_TRUE(
        he.Until([] { return CardPilot::In(Phase::Deco)() || CardPilot::In(Phase::MissionSelect)(); }, 2))
        << "free play has no ending";
    EXPECT_EQ(he.Tale().EndingAchieved()->missionDesign->Name(), way.ending);
    // One record for each day, one for the ending and one for each free card: 6 days and 2 free
    // cards make 9.
    ReadTheBook(he, way.days.size() + 1 + way.freePlay.size());
    ASSERT_TRUE(he.LeaveForHome());
}

}

void PlayCampaign(const std::vector<PlayThrough>& ways, CardPilot::House house)
{
    // Set up before the pilot, so that messages from the start-up are recorded too.
    const LogRecorder log;
    const std::unique_ptr<CardPilot> he =
        std::getenv("BY_PAD") ? std::make_unique<CardPilot>("Home") : std::make_unique<StagedPilot>("Home");
    for (const PlayThrough& way : ways) {
        SCOPED_TRACE(way.scene);
        // Both are elements of the same vector, so comparing addresses compares their order: while
        // the second of three stories is due, the first two must be unlocked and the third not.
        for (const PlayThrough& other : ways)
            EXPECT_EQ(StoryOf(other).IsUnlocked(), &other <= &way) << other.scene;
        ASSERT_TRUE(he->OpenBox(way.scene) && he->MoveIn(house));
        if (!he->Tale().newHousePresets.empty()) {
            GameEntity* wardrobe = he->Prop("2_wardrobe");
            using enum CardPilot::House;
            // The wardrobe tells the houses apart: none means MovingDay, a centre higher than 2
            // BadNight, and anything lower LivedIn.
            EXPECT_EQ(!wardrobe                                ? MovingDay
                    : wardrobe->GetBoundsSafely().center.y > 2 ? BadNight
                                                               : LivedIn,
                house);
        }
        ASSERT_NO_FATAL_FAILURE(PlayDays(*he, way));
        ASSERT_NO_FATAL_FAILURE(PlayEnding(*he, way));
        ASSERT_NO_FATAL_FAILURE(PlayOn(*he, way));
    }
    EXPECT_EQ(he->Complaints(log), "");
    const PhotoAlbum::Photo photos = PhotoAlbum::Instance().Sum();
    const PhotoAlbum::Tally &closeUps = PhotoAlbum::Instance().CloseUps(),
                            &pages = PhotoAlbum::Instance().Pages();
    std::printf("photos: faces %d of %d, cast %d of %d, fixtures %d of %d; close-ups of the house %d of %d; "
                "pages beside what they tell of %d of %d\n",
        photos.face.seen, photos.face.all, photos.cast.seen, photos.cast.all, photos.fixtures.seen,
        photos.fixtures.all, closeUps.seen, closeUps.all, pages.seen, pages.all);
    EXPECT_GE(pages.Share(), 0.85f); // His face may lie in a pillow.
    EXPECT_GE(photos.face.Share(), 0.8f);
    EXPECT_GE(photos.cast.Share(), 0.8f);     // Of some thirty: each card more deals them anew.
    EXPECT_GE(photos.fixtures.Share(), 0.5f); // They give way to faces.
}

}
