/*
 * Checks single saved values and the places they go to: the active save, a document of their own,
 * the preferences or picture files. A value is written under its key when it differs from its
 * default, and tests look into the document or folder to see what is really stored. Records can be
 * changed in place, so those in preferences are collected at a pause. Pictures may be written in
 * the background, and there the tests check that reads, deletes and failures respect the writes
 * still under way. The last test follows small numbers packed into one int.
 */
#include "engine/system/BackgroundWork.h"
#include "framework/saves/BasicDataTypeStorage.h"
#include "framework/saves/IntPackers.h"
#include "framework/saves/SavableBytes.h"
#include "framework/saves/SavablesRoot.h"
#include "tests/support/ProcessLimit.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

struct SavedPoints
{
    int won = 0;
    // Gives the record its JSON form, as in {"won":8}.
    DESCRIBE(SavedPoints, void, (won))
};

}

TEST(Savable, StoresOnlyWhatDiffersFromTheDefault)
{
    TestGame game;
    SaveData& data = *SaveFileStorage::Active().Data();
    SavableInt coins("coins", 3);
    std::string trace;
    // Notes the old value at each change. The result "3 5 3 " has no entry for UpdateMax(4), which
    // left 5 alone, and has one for Delete, though the value was already the default.
    auto token = coins.ValueChanged.Add([&](Savable<int>*, int old) { trace += ToText(old) + " "; });
    EXPECT_EQ(coins.Value(), 3);
    coins.Value(5);
    EXPECT_EQ(data.ints.Get("coins"), 5);
    coins.UpdateMax(4);
    // Setting the default takes the entry out of the document instead of storing a 3.
    coins.Value(3);
    EXPECT_FALSE(data.ints.Has("coins"));
    coins.Delete();
    EXPECT_EQ(trace, "3 5 3 ");

    SavableBool flag("flag", false, SaveLocation::Preferences);
    flag.Value(true);
    EXPECT_EQ(Preferences::GetInt("flag"), 1);
    SavableDateTime date("date");
    EXPECT_EQ(date.DateTime(), DateTime(1985, 5, 9));
    date.DateTime(DateTime::Now());
    EXPECT_EQ(date.DateTime(), DateTime::Now());
    const auto diary = std::make_shared<SaveData>();
    // Each line makes a new object, so the second can only find the date through the document. It
    // shares its key with the one above, and neither may see the other's value.
    SavableDateTime("date", diary).DateTime(DateTime(2020, 2, 2));
    EXPECT_EQ(SavableDateTime("date", diary).DateTime(), DateTime(2020, 2, 2));
    EXPECT_EQ(date.DateTime(), DateTime::Now()) << "each document has its own";

    SaveFileStorage::Active().ActiveSlotName("second");
    coins.Value(9);
    SaveFileStorage::Active().ActiveSlotName("");
    EXPECT_EQ(coins.Value(), 3) << "each slot has its own";
}

TEST(Savable, RootHandsOutTheSameValues)
{
    TestGame game;
    auto level = std::make_shared<SaveData>();
    SavablesRoot root("root", level);
    auto stars = root.GetChildInt("stars", 1);
    // The child exists already, so it comes back as it is and the default of 9 is ignored.
    EXPECT_EQ(root.GetChildInt("stars", 9), stars);
    stars->Value(2);
    EXPECT_EQ(level->ints.Get("root_i_stars"), 2);
    // Changed in place without being set again: the document holds the very object that the child
    // hands out.
    root.GetChildJsonObject<SavedPoints>("points")->ValueNotNull()->won = 4;
    EXPECT_EQ(level->GetJsonObject<SavedPoints>("root_j_points")->won, 4);
    root.Data(std::make_shared<SaveData>());
    // The root makes new children for the new document, with no default from before.
    EXPECT_EQ(root.GetChildInt("stars")->Value(), 0);
    EXPECT_EQ(stars->Value(), 2) << "it keeps to its document";
}

TEST(Savable, RecordsOfThePreferencesAreKeptInTime)
{
    TestGame game;
    SavableJsonObject<SavedPoints> points("points", SaveLocation::Preferences);
    points.ValueNotNull()->won = 8;
    // Nothing tells the preferences of a change inside the record. It is written when the game
    // pauses, the last sure moment before it may be closed.
    EXPECT_FALSE(Preferences::Has("points"));
    FrameLoop::Pause(true);
    EXPECT_EQ(Preferences::GetString("points"), R"({"won":8})");
}

TEST(Savable, PicturesLieInFilesOrInTheSave)
{
    TestGame game;
    auto picture = ShareTexture(Texture2D::Make(2, 1));
    picture->Pixel(0, 0, Color(1, 0, 0, 1));
    // Png loses nothing, so the pixel can be compared exactly after the round trip.
    SavableTexture2D photo("photo", "Photos", {PictureEncoding::Png, 75, false});
    photo.Value(picture);
    EXPECT_EQ(photo.Value(), picture);
    EXPECT_TRUE(Files::Exists("Photos/photo.png"));
    // Without this the picture in memory would answer, and the file would never be read.
    photo.ClearCache();
    ASSERT_TRUE(photo.Value());
    EXPECT_NE(photo.Value(), picture);
    EXPECT_EQ(photo.Value()->Pixel(0, 0), Color(1, 0, 0, 1));
    EXPECT_FALSE(photo.Value()->HasAlpha());
    // Setting no picture deletes the file.
    photo.Value(nullptr);
    EXPECT_FALSE(Files::Exists("Photos/photo.png"));

    SavableTexture2D stamp("stamp");
    stamp.Value(picture);
    EXPECT_EQ(SaveFileStorage::Active().Data()->JsonOf("stamp").substr(0, 14), R"({"bytes":[255,)");
    stamp.Delete();
    EXPECT_FALSE(stamp.Value());
    EXPECT_EQ(SaveFileStorage::Active().Data()->JsonOf("stamp"), "");

    SavableTexture2D outside("../outside", "Photos");
    // The key would lead out of the Photos folder, so nothing is written.
    outside.Value(picture);
    EXPECT_FALSE(Files::Exists("outside.jpg")) << "keys from saves stay in their folder";
    Files::WriteText("Photos/torn.jpg", "no picture");
    // A file that isn't a picture reads as no picture.
    EXPECT_FALSE(SavableTexture2D("torn", "Photos").Value());
}

TEST(SavableTexture2D, WhatIsAskedOfAFileWaitsForItsWriteInTheBackground)
{
    TestGame game;
    // A new object for every call, so the picture can't come from the cache of the one that saved
    // it.
    const auto saver = [] { return SavableTexture2D("late", "Photos", {.isWrittenInBackground = true}); };
    const auto keep = [&](int width) { saver().Value(ShareTexture(Texture2D::Make(width, 900))); };
    keep(1200);
    keep(1000);
    // Both writes may still be running. The read has to wait for the later one, or it would find
    // 1200 or nothing.
    const auto read = saver().Value();
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Width(), 1000);

    keep(1200);
    // Deleted while the write may be under way. A write that finished afterwards would bring the
    // file back.
    saver().Delete();
    BackgroundWork::Finish();
    EXPECT_FALSE(Files::Exists("Photos/late.jpg")) << "a deleted photo doesn't come back";
}

TEST(SavableTexture2D, APhotoThatAFullDiskRefusesIsTriedAgain)
{
    TestGame game("- {name: Notice, components: [UnwrittenSaveNotice]}");
    const auto saver = [] { return SavableTexture2D("late", "Photos", {.isWrittenInBackground = true}); };
    {
        // Files may not grow beyond 64 bytes here, so the write fails as on a full disk. It must
        // finish inside this block, because the limit ends with it.
        const ProcessLimit full(RLIMIT_FSIZE, 64);
        saver().Value(ShareTexture(Texture2D::Make(800, 600)));
        BackgroundWork::Finish();
    }
    EXPECT_FALSE(Files::Exists("Photos/late.jpg"));
    EXPECT_TRUE(saver().Value()) << "the book shows it";
    // Time for the notice in the scene to try the write again, now without the limit.
    game.Frames(11 * 60);
    BackgroundWork::Finish();
    EXPECT_TRUE(Files::Exists("Photos/late.jpg"));
}

TEST(BasicDataTypeStorage, KeepsDatesShortAndNumbersTogether)
{
    TestGame game;
    using Storage = BasicDataTypeStorage;
    EXPECT_EQ(
        Storage::ConvertEnumToStringIdentifier(SaveLocation::Runtime), "framework.SaveLocation_Runtime");
    EXPECT_TRUE(Storage::UpdateIntMax(SaveLocation::Runtime, 5));
    // Only a real rise counts as an update; an equal number doesn't.
    EXPECT_FALSE(Storage::UpdateIntMax(SaveLocation::Runtime, 5));
    EXPECT_EQ(Storage::GetInt("framework.SaveLocation_Runtime"), 5);
    // The hour is dropped, as only the day is stored.
    Storage::SetDateTimeDay("day", DateTime(2013, 1, 3, 18));
    EXPECT_EQ(Storage::GetDateTimeDay("day"), DateTime(2013, 1, 3));
    // This very day can't be kept: it comes back as the current day of the test's clock.
    Storage::SetDateTimeDay("day", DateTime(2013, 1, 1));
    EXPECT_EQ(Storage::GetDateTimeDay("day"), DateTime(2024, 1, 1)) << "reads as today";

    CappedIntArraySaver packed(3, 4, "packed");
    // Index 9 lies outside the array and is ignored.
    for (const auto& [index, value] : {std::pair(0, 1), {1, 0}, {2, 3}, {9, 7}})
        packed.SetValueAt(index, value);
    packed.SetValueAt(3, 2);
    packed.Save();
    // Values from 0 to 3 are digits in base 4, the first one lowest: 1 + 0 * 4 + 3 * 16 + 2 * 64 =
    // 177.
    EXPECT_EQ(Storage::GetInt("packed"), 177);
    EXPECT_EQ(CappedIntArraySaver(3, 4, "packed").GetValueAt(2), 3);

    MultiIntValuesEncoder encoder;
    encoder.AddRangedInt(0, 3, 2);
    encoder.AddRangedInt(0, 1, 1);
    encoder.AddRangedInt(5, 9, 7);
    // Each value counts from its minimum and is multiplied by the sizes of the ranges before it: 2
    // + 1 * 4 + (7 - 5) * 8 = 22.
    EXPECT_EQ(encoder.EncodeToSingleInt(), 22);
    // Backwards: 31 % 4 = 3, then 7 % 2 = 1, and the remaining 3 counts from 5, which gives 8. The
    // fourth value doesn't exist and reads as -1.
    encoder.DecodeFromSingleInt(31);
    EXPECT_EQ(Strings::Format(
                  "{0} {1} {2} {3}", encoder.Value(0), encoder.Value(1), encoder.Value(2), encoder.Value(3)),
        "3 1 8 -1");
}
