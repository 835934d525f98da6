/*
 * Plays short stories in a small scene built from the card and scene texts below, then checks what
 * each play leaves behind: its record, photo files, told text and cast. A test builds a CardTable,
 * starts or wins a card by name, lets game time pass and asks the controller or the record
 * storage. The waits matter, because the end of a mission, a boss and the actings take game time.
 * Photo files are written in the background, so BackgroundWork::Finish comes before a look at
 * them. Reload passes the save through its text, so later checks see only what was stored.
 */
#include "engine/rendering/Texture.h"
#include "engine/system/BackgroundWork.h"
#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/HybridSaveEngine.h"
#include "game/bosses/Boss.h"
#include "game/entities/GameEntity.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/actings/StoryMissionActingsController.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include "game/stories/play/BossPlayer.h"
#include "game/stories/preparer/GameMissionPreparer.h"
#include "tests/game/stories/cards/CardTable.h"
#include <gtest/gtest.h>

using namespace game;

namespace {

/// Beaten when the test says so.
class PatientBoss : public Boss
{
public:
    // Reported unchanged as the progress, so a test steers the fight by setting it. The time-out
    // test leaves it at 0 and ends the boss with ForceComplete instead.
    float beaten = 0;

    float GetProgress() const override { return beaten; }
    std::string FormatDescription(const std::string& format) override
    {
        // With a placeholder in the format the text changes together with the progress, which the
        // digest check in BossProgress relies on.
        return Strings::Format(format, beaten);
    }

    DESCRIBE(PatientBoss, Boss, ())
};

// The tests lean on details here. In mug, the acting that destroys the prop is locked behind a
// number of at most -1: energy -1 opens it, energy 1 does not. In dream, the empty prop source
// gives the boss the prop of the mission, while the second source names a fixed sock.
const char* cards = R"(
  mug:
    baseGoalPoints: 2
    designsGroups: [{templateDesign: children/hold, overrideObjectiveDesigns: [{designType: RandomMerch, merchChoices: {merchandises: [things/0_mug]}}]}]
    storyFormat: {defaultText: "He took the {0}."}
    endActingDesigns:
    - acting: {storyFormat: {defaultText: It bred.}, keyObjectiveActions: [{actionDesign: {actionType: Duplicate}, entitySources: [{}]}]}
    - storyNumberLocker: {enabled: true, compareMethod: LessOrEqual, compareValue: -1}
      acting: {keyObjectiveActions: [{actionDesign: {actionType: Destroy}, entitySources: [{}]}]}
    tail: {templateDesign: children/hold, tailObjectiveDesigns: [{}], storyFormat: {defaultText: "The {0} is cold. "}}
  sock:
    designsGroups: [{templateDesign: children/hold, overrideObjectiveDesigns: [{designType: RandomMerch, merchChoices: {merchandises: [things/0_sock]}}]}]
  dream:
    designsGroups: [{templateDesign: children/hold, overrideObjectiveDesigns: [{designType: RandomMerch, merchChoices: {merchandises: [things/0_mug]}}]}]
    bossPlays: [{propSources: [{}, {sourceType: Merchandise, merchandise: things/0_sock}]}]
  cast:
    designsGroups: [{templateDesign: children/hold, overrideObjectiveDesigns: [{designType: Note, noteHashtag: cards/role, merchChoices: {merchandises: [things/0_mug]}}]}]
  duel: {keyMissionObjectiveIndexes: [], designsGroups: [templateDesign: children/beat]}
  role: {$type: NoteHashtag}
  sticker: {$type: Merchandise}
  deck: {$type: StoryMissionDesignStorage, missionDesigns: [cards/mug, cards/sock, cards/dream]}
)";

const std::string house = R"(
- {template: thing, name: Mug, components: [GameEntity: {merchandise: things/0_mug}]}
- {template: thing, name: Sock, components: [GameEntity: {merchandise: things/0_sock}]}
)";
// Ends with a newline, as house does, so that the texts can be joined into one list of objects.
const std::string boss = "- {name: Boss, tag: Boss, components: [PatientBoss]}\n";

// The width is what tells one picture from another, so a test can see which photo came back.
Texture2D* Snapshot(int width) { return Texture2D::Make(width, 8, false); }

std::string PhotoFiles()
{
    // Without this, a write still under way could be absent from the list, and a check for an
    // empty folder could pass too early.
    BackgroundWork::Finish();
    return ToText(Files::List("Photos"));
}

/// As after a restart: nothing of the save is left but its text.
void Reload(const std::string& what = "", const std::string& with = "")
{
    SaveData& save = *SaveFileStorage::Active().Data();
    // The text is taken before the same SaveData is filled from it again. An empty search text
    // means a plain round trip; otherwise the data is read from the changed text.
    const std::string text = save.Json();
    save.Json(what.empty() ? text : Strings::Replace(text, what, with));
}

}

TEST(PlayRecord, AWinIsRecordedWithTheNumbersBeforeItsRewardItsPropAndItsLatestPhotos)
{
    CardTable table(cards, house);
    // Set before the start, because the record must keep the points as the mission found them. The
    // card has 2 base goal points, so a goal read after the reward would no longer be 5.
    table.Tale().Points().Time(2);
    table.Tale().Points().Goal(5);
    table.Tale().Points().Energy(-1);
    StoryMission& mission = table.Start("mug");
    // Seven pictures compete for five places: widths 1 and 2 drop out and 3 to 7 stay. Hence the
    // first free photo below is 3 wide and the last file is numbered 4.
    for (int width = 1; width <= 7; ++width)
        GamePhotoStorage::Instance()->SaveFreePhoto(Snapshot(width));
    // Free photos stay out of the folder until the mission is won, so a mission that is never won
    // leaves no files.
    EXPECT_EQ(PhotoFiles(), "");

    mission.ForceComplete();
    table.Wait(0.3f);
    ASSERT_TRUE(table.Controller().IsFinished() && table.Controller().Win());
    table.Controller().SavePhotoToLastMissionPlayRecord(Snapshot(20));
    BackgroundWork::Finish();
    EXPECT_TRUE(
        Files::Exists("Photos/tale_mug_hs_0_photo.jpg") && Files::Exists("Photos/tale_mug_hs_0_f_4.jpg"));

    // From here on the points, the prop and the photos have to be found again from the stored
    // text.
    Reload();
    const auto record = table.Controller().LastMissionPlayRecord();
    EXPECT_EQ(std::tuple(record->startTimePoints, record->startGoalPoints, record->startEnergyPoints),
        std::tuple(2, 5, -1));
    EXPECT_EQ(record->FindAchieverEntityAt(0), table.Get<GameEntity>("Mug"));
    EXPECT_EQ(record->PhotoTexture()->Width(), 20);
    ASSERT_EQ(record->FreePhotos().size(), 5u);
    EXPECT_EQ(record->FreePhotos().front()->Texture()->Width(), 3);
    EXPECT_EQ(table.Tale().PlayRecordStorage().Records().size(), 1u);

    // Clearing a record must also remove its files, here the play photo and five free ones.
    record->Clear();
    EXPECT_EQ(PhotoFiles(), "");
}

TEST(PlayRecord, APhotoIsDeletedOnlyWhenNoSaveShowsItAnyMore)
{
    CardTable table(cards, house);
    StoryPlayRecordStorage& book = table.Tale().PlayRecordStorage();
    HybridSaveEngine::Initialize();
    SaveFile& file = SaveFileStorage::Active();
    // Looks at the photo of record 0 whichever play has just been won, so the result tells whether
    // the oldest picture has survived this play.
    const auto playAfterTheEnding = [&] {
        table.Win("sock");
        table.Controller().SavePhotoToLastMissionPlayRecord(Snapshot(4));
        BackgroundWork::Finish();
        return Files::Exists("Photos/tale_sock_hs_0_photo.jpg");
    };
    book.EndingRecordsCountSaver()->Value(0);
    for (int i = 0; i < 5; ++i)
        EXPECT_TRUE(playAfterTheEnding());
    file.Save();

    // The sixth play pushes record 0 out of the five that are kept, but the file saved above still
    // shows its photo, so the picture has to stay.
    EXPECT_TRUE(playAfterTheEnding());
    EXPECT_EQ(book.Records().size(), 5u);
    file.Amend([](const std::shared_ptr<SaveData>&) {});
    file.Reload();
    EXPECT_TRUE(book.Records().front()->MissionPlayRecord()->PhotoTexture()) << "he has left without saving";

    // The reload brought the five saved records back, so this play drops record 0 a second time.
    // The drop is not saved yet, and the photo must still be there.
    EXPECT_TRUE(playAfterTheEnding());
    // Now the saved file has lost record 0 too, and its photo may go. Record 1 is still among the
    // five and keeps its own.
    file.Save();
    EXPECT_FALSE(Files::Exists("Photos/tale_sock_hs_0_photo.jpg"));
    EXPECT_TRUE(Files::Exists("Photos/tale_sock_hs_1_photo.jpg"));
}

TEST(PlayRecord, AWinWithoutAPhotoShowsNoneOfAStoryThatWasErased)
{
    CardTable table(cards, house);
    table.Win("mug");
    table.Controller().SavePhotoToLastMissionPlayRecord(Snapshot(4));
    // The next win begins the records afresh, and must not pick up the picture taken for the
    // erased play.
    table.Tale().DeleteSaveData();
    table.Win("mug");
    EXPECT_FALSE(table.Controller().LastMissionPlayRecord()->PhotoTexture());
}

TEST(PlayRecord, WhatASaveSaysOfItsIdentifierNamesNoFile)
{
    CardTable table(cards, house);
    table.Win("mug");
    // Only the identifier inside the save changes. The photo name must still come out as the usual
    // one, directly in the photo folder.
    Reload("tale_mug_hs", "../escaped");
    table.Controller().SavePhotoToLastMissionPlayRecord(Snapshot(4));
    EXPECT_EQ(PhotoFiles(), "tale_mug_hs_0_photo.jpg");
}

TEST(PlayRecord, GivingUpRecordsNothingAndLeavesTheEarlierPlayAlone)
{
    CardTable table(cards, house);
    table.Win("sock");
    GameEntity* first = table.Get<GameEntity>("Sock");
    // Read now, because the entity is destroyed two lines on and the pointer must not be used
    // after that.
    const int firstId = first->PropId();
    // Cloned before the first sock goes, so that the next mission has a different prop to take and
    // the two plays can be told apart.
    GameEntity* second = first->Clone();
    DestroyNow(first->object);
    table.Frames();

    StoryMission& mission = table.Start("sock");
    ASSERT_EQ(mission.KeyAchieverAt(0), second);
    // Unlike ForceComplete, this ends a mission whose goal is not met, so it finishes without a
    // win.
    mission.Complete();
    table.Wait(0.3f);
    // Actings can change the last record, as the Actings test shows. After giving up, the last
    // record belongs to the earlier play and must keep the first sock.
    mission.ActingsController()->PlayMissionCompleteActings();
    EXPECT_TRUE(table.Controller().IsFinished());
    EXPECT_FALSE(table.Controller().Win());
    EXPECT_EQ(table.Card("sock")->PlayHistoryOfCurrentStory()->Count(), 1);
    EXPECT_EQ(table.Controller().LastMissionPlayRecord()->achievers.ids.at(0).pid, firstId);
}

TEST(PlayRecord, ABossWhoseInterfaceNeverGetsReadyBeginsAfterTheTimeOutAndOnlyThenIsTheWinRecorded)
{
    CardTable table(cards, house + boss);
    table.Frames(3);
    Boss& dream = *Boss::Instance();
    dream.ReadyToPlay(false);
    table.Start("dream").ForceComplete();
    // Asked for before the boss has begun. It must not count as a win during the wait, which is
    // why the progress is still 0 after 30 seconds.
    dream.ForceComplete();
    table.Wait(30);
    EXPECT_EQ(dream.GetCustomizeProp(0, nullptr).GameEntity(), table.Get<GameEntity>("Mug"));
    // The braces belong to the title itself and must come through unformatted.
    EXPECT_EQ(dream.GetCustomizeProp(1, nullptr).BaseTitle(), "{odd} sock");
    EXPECT_EQ(dream.Progress(), 0);
    EXPECT_FALSE(table.Controller().IsFinished());
    EXPECT_FALSE(table.Controller().LastMissionPlayRecord());

    // The time-out falls between 30 and 31.5 seconds of waiting. Only then does the boss begin and
    // end, and the win gets its record.
    table.Wait(1.5f);
    EXPECT_TRUE(dream.HasFinishedEnding());
    EXPECT_TRUE(table.Controller().Win());
    EXPECT_TRUE(table.Controller().LastMissionPlayRecord());
}

TEST(PlayRecord, CompletingAgainDuringTheBossGivesTheWinUp)
{
    CardTable table(cards, house + boss);
    StoryMission& mission = table.Start("dream");
    mission.ForceComplete();
    table.Wait(2);
    ASSERT_TRUE(mission.IsPlayingBoss());
    // The goal is already met but the boss is not beaten, so completing here counts as giving up:
    // the mission finishes with neither a win nor a record.
    table.Controller().CompleteCurrentMission();
    table.Wait(0.3f);
    EXPECT_TRUE(table.Controller().IsFinished());
    EXPECT_FALSE(table.Controller().Win());
    EXPECT_FALSE(table.Controller().LastMissionPlayRecord());
}

TEST(BossProgress, FollowsTheBossStepByStepAndIsNothingWithoutOne)
{
    CardTable table(cards, boss);
    PatientBoss& opponent = *table.Get<PatientBoss>("Boss");
    const Mission& line = *table.Start("duel").Missions().front();
    opponent.ReadyToPlay(true);
    // These fractions are exact in binary, so the progress can be compared with plain equality.
    for (const float beaten : {0.25f, 0.5f, 0.75f}) {
        const size_t before = line.DescriptionDigest();
        opponent.beaten = beaten;
        table.Frames(3);
        EXPECT_EQ(line.Progress(), beaten);
        EXPECT_NE(line.DescriptionDigest(), before) << line.Description();
    }
    // The mission line outlives its boss and must fall back to 0 rather than keep the last 0.75.
    Destroy(opponent.object);
    table.Frames(3);
    EXPECT_EQ(line.Progress(), 0);
}

TEST(BossPlaySetupCommand, DressesABossWithoutACardAndLeavesTheRolesToHim)
{
    CardTable table(cards, boss + R"(
- name: Dresser
  components:
  - BossPlaySetupCommand:
      executeOnAwake: true
      bossPlay: {propSources: [{}, {sourceType: Merchandise, merchandise: things/0_sock}]}
)");
    table.Frames(3);
    const PatientBoss& dressed = *table.Get<PatientBoss>("Boss");
    Merchandise* own = table.Load<Merchandise>("things/0_mug");
    // With no card there is no mission prop for the empty source, so the caller's own merchandise
    // comes back. At index 1 the named sock wins over the same argument.
    EXPECT_EQ(dressed.GetCustomizeProp(0, own).Merchandise(), own);
    EXPECT_EQ(dressed.GetCustomizeProp(1, own).Merchandise(), table.Load<Merchandise>("things/0_sock"));
}

TEST(Actings, TheyWaitForThePlayerAndTheRecordFollowsWhatTheyMake)
{
    CardTable table(cards, house);
    table.Win("mug");
    StoryMission& mission = *table.Controller().CurrentMission();
    StoryMissionActingsController& actings = *mission.ActingsController();
    std::string told;
    const EventToken listening =
        actings.ActingStarted.Add([&](StoryMissionActingsController*, const auto& acting) {
            told += acting->FormatStory(&mission) + "|";
        });

    actings.PlayMissionCompleteActings();
    table.Wait(2.5f);
    // The card's own story comes first, then its first end acting. The locked one is not told. The
    // copy is not made yet, so there is still one key objective.
    EXPECT_EQ(told, "He took the mug.|It bred.|");
    EXPECT_EQ(mission.KeyObjectives().size(), 1u);
    actings.SkipWait();
    table.Frames(2);
    ASSERT_EQ(mission.KeyObjectives().size(), 2u) << "a skip ends the wait, and the one before the deed";

    // However long it takes, the last acting stays until the player continues.
    table.Wait(5);
    EXPECT_TRUE(actings.IsPlaying());
    actings.ContinueToNextActing();
    table.Wait(1.1f);
    EXPECT_FALSE(actings.IsPlaying());
    // The copy was made after the win had been recorded, so the record has to be extended with the
    // new prop at index 1.
    EXPECT_EQ(table.Controller().LastMissionPlayRecord()->FindAchieverEntityAt(1), mission.KeyAchieverAt(1));
    EXPECT_NE(mission.KeyAchieverAt(1), mission.KeyAchieverAt(0));
}

TEST(CardTexts, APlayIsToldWithTheEnergyThatItBeganWithAndAfterTheTailOfThePlayBefore)
{
    CardTable table(cards, house);
    table.Tale().Points().Energy(-1);
    table.Win("mug");
    const auto tired = table.Controller().LastMissionPlayRecord();
    // Energy 1 would keep the destroying acting locked, so the third line can only come from the
    // -1 kept in the record.
    table.Tale().Points().Energy(1);
    EXPECT_EQ(table.Card("mug")->FormatStory(*tired, true, false),
        "Hold the mug\nAnother mug.\nThe mug is no more.");

    StoryMission& next = table.Start("sock");
    ASSERT_EQ(next.Missions().size(), 2u);
    // The tail of the mug card joins the next mission as a second line with the mug as its prop,
    // while the key prop remains the sock.
    EXPECT_EQ(next.Missions()[1]->Objectives().at(0)->AchieverEntity(), table.Get<GameEntity>("Mug"));
    EXPECT_EQ(next.KeyAchieverAt(0), table.Get<GameEntity>("Sock"));
    next.ForceComplete();
    table.Wait(0.3f);
    EXPECT_EQ(table.Card("sock")->FormatStory(*table.Controller().LastMissionPlayRecord(), true, false),
        "The mug is cold. Hold the {odd} sock");
}

TEST(CardTexts, ATailWhosePropIsGoneIsDropped)
{
    CardTable table(cards, house);
    table.Win("mug");
    DestroyNow(table.Find("Mug"));
    table.Frames();
    // The tail needs the mug of the play before. Without it the sock mission starts with its own
    // line alone.
    EXPECT_EQ(table.Start("sock").Missions().size(), 1u);
}

TEST(Casting, TheLastCandidateOfARoleIsNoCandidateForTheOthers)
{
    CardTable table(cards,
        house + "- {template: thing, name: Cup}\n- {name: Preparer, components: [GameMissionPreparer]}\n");
    const struct
    {
        // Names are separated by spaces, one string for each role. In the second case the third
        // role has only Mug, which leaves Sock to the second and then Cup to the first, so one
        // pass from the front would not do. In the third case no role is down to one candidate,
        // and nothing is removed.
        std::vector<std::string> before, after;
    } cases[] = {
        {{"Mug", "Mug"}, {"Mug", ""}},
        {{"Mug Sock Cup", "Mug Sock", "Mug"}, {"Cup", "Sock", "Mug"}},
        {{"Mug Sock", "Mug Sock"}, {"Mug Sock", "Mug Sock"}},
    };
    for (const auto& [before, after] : cases) {
        std::vector<GameMissionPreparer::Info> roles;
        for (const std::string& names : before) {
            roles.push_back(std::make_shared<GameMissionPreparer::StoryHashtagPrepareInfo>());
            for (const std::string& name : Strings::Split(names, " "))
                roles.back()->candidateEntities.push_back(table.Get<GameEntity>(name));
        }
        // The lists are trimmed in place; the roles are shared pointers, so the results are read
        // from the same objects.
        table.Get<GameMissionPreparer>("Preparer")->ValidatePrepareInfosCandidates(roles);
        for (size_t i = 0; i < roles.size(); ++i) {
            std::vector<std::string> names;
            for (const GameEntity* entity : roles[i]->candidateEntities)
                names.push_back(entity->Name());
            EXPECT_EQ(Strings::Join(names, " "), after[i]) << ToText(before);
        }
    }
}

TEST(Casting, NeverHangsTheGameAndStartsNoMissionThatTheHouseCannotPlay)
{
    const std::string preparer = R"(
- {name: Placer, components: [PropPlacer]}
- name: Preparer
  components: [GameMissionPreparer: {storyHashtagMerchTemplate: cards/sticker, onFinished: [{target: $done, call: Active, value: true}]}]
- {name: Done, id: done, active: false}
)";
    for (const bool hasProps : {true, false}) {
        // Created before the table, so it outlives it and is there for messages logged while the
        // scene is built.
        const LogRecorder log;
        CardTable table(cards, (hasProps ? house : "") + preparer);
        table.Controller().SetupStoryMissionDesign(table.Card("cast"));
        table.Get<GameMissionPreparer>("Preparer")->Prepare();
        table.Frames(5);
        // With props the preparer keeps waiting for the placer and the frames still go by. Without
        // them it gives up, logs why and calls onFinished. No mission starts in either case.
        EXPECT_EQ(table.Find("Done")->Active(), !hasProps) << "a placer that never starts is asked again";
        EXPECT_EQ(log.Contains("No prop can take") && log.Contains("no valid design choice"), !hasProps);
        EXPECT_FALSE(table.Controller().CurrentMission());
    }
}

TEST(PlayRecord, WhatIsGoneIsToldAsWellAsCanBeAndStaysInTheSave)
{
    CardTable table(cards, house);
    table.Start("mug").ForceComplete();
    table.Controller().photoStorage->SaveFreePhoto(Snapshot(4));
    table.Wait(0.3f);
    table.Controller().SavePhotoToLastMissionPlayRecord(Snapshot(8));
    DestroyNow(table.Find("Mug"));
    // The real pictures must be on disk first, or a late write could replace the spoiled files
    // made next.
    BackgroundWork::Finish();
    for (const char* photo : {"tale_mug_hs_0_photo.jpg", "tale_mug_hs_0_f_0.jpg"})
        Files::WriteText(Files::Join("Photos", photo), "no picture");
    table.Frames();
    // Drops the pictures held in memory, so the textures have to be read from the spoiled files.
    Reload();

    const auto play = table.Tale().PlayRecordStorage().LastRecord();
    ASSERT_TRUE(play);
    EXPECT_FALSE(play->MissionPlayRecord()->PhotoTexture());
    EXPECT_FALSE(play->GetPhotoRecordsByCategory(PhotoCategory::Free).at(0)->Texture());
    // The entity is gone, so no key objective is found, yet the tale still begins as usual and the
    // save keeps naming the merchandise.
    EXPECT_TRUE(play->FindKeyObjectiveRecords(false, false, false).empty());
    EXPECT_TRUE(play->Tale().starts_with("He took the ")) << play->Tale();
    EXPECT_NE(SaveFileStorage::Active().Data()->Json().find("0_mug"), std::string::npos);
}
