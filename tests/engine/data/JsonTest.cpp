/*
 * Writes described structs with ToJson and reads them back with FromJson. The tests fix the exact
 * text and the order of the hooks, then tell input that is merely odd, which is read as far as
 * possible, from broken text, which must throw and change nothing. The rest covers very deep
 * nesting, exact floats and the time that many keys take. The hooks of Entry and Save share one
 * global string, which has to be cleared before an order is checked.
 */
#include "engine/data/Json.h"
#include "engine/core/Component.h"
#include "engine/system/Log.h"
#include <ctime>
#include <gtest/gtest.h>

using namespace engine;

namespace {

std::string hooks;

struct Entry
{
    std::string name = "?";
    int amount = 1;
    void OnBeforeSerialize() { hooks += "<" + name; }
    void OnAfterDeserialize() { hooks += ">" + name; }
    DESCRIBE(Entry, void, (name, amount))
};

// The gap makes the value of Asleep, 4, differ from its place, 1, so the written 4 shows that the
// value is used.
enum class Mood
{
    Tired,
    Asleep = 4
};
DESCRIBE_ENUM(Mood, Tired, Asleep)

/// One field of every kind that saved games hold.
struct Save
{
    bool isNew = true;
    // Has to be written as 0.1, the short form that reads back to the same float, and not with the
    // digits it gains as a double.
    float points = 0.1f;
    std::string title = "a \"b\"\n\xC3\xA9";
    Mood mood = Mood::Asleep;
    Vec3 place{1, 0, -2.5f};
    std::vector<uint8_t> bytes{0, 255};
    std::vector<float> values{1, 1e20f};
    Entry entry;
    // Null is written like a default Entry, so after reading there is an object here. This is why
    // both hook orders count three entries.
    std::shared_ptr<Entry> missing;
    std::vector<std::shared_ptr<Entry>> entries;
    void OnBeforeSerialize() { hooks += "<save"; }
    void OnAfterDeserialize() { hooks += ">save"; }
    DESCRIBE(Save, void, (isNew, points, title, mood, place, bytes, values, entry, missing, entries))
};

struct Number
{
    float value = 0;
    DESCRIBE(Number, void, (value))
};

}

TEST(Json, WritesEveryFieldInOrder)
{
    Save save;
    save.entries = {std::make_shared<Entry>()};
    hooks.clear();
    const std::string text = ToJson(save);
    EXPECT_EQ(text,
        R"({"isNew":true,"points":0.1,"title":"a \"b\"\né","mood":4,"place":{"x":1.0,"y":0.0,"z":-2.5},)"
        R"("bytes":[0,255],"values":[1.0,1e+20],"entry":{"name":"?","amount":1},)"
        R"("missing":{"name":"?","amount":1},"entries":[{"name":"?","amount":1}]})");
    EXPECT_EQ(hooks, "<save<?<?<?") << "parents first";

    Save read;
    // Differs from the default now, so the equal text at the end proves that the title was read.
    read.title.clear();
    hooks.clear();
    FromJson(text, read);
    EXPECT_EQ(hooks, ">?>?>?>save") << "children first";
    EXPECT_EQ(ToJson(read), text);
}

TEST(Json, ReadsOverWhatIsThere)
{
    LogRecorder log;
    Save save;
    save.entry.amount = 5;
    FromJson("", save);
    // amount isn't mentioned and keeps its 5, and 99 is taken although Mood has no such name. The
    // two warnings match the two values of the wrong type, "bad" and "no".
    FromJson(R"({"points":3,"unknown":[1],"mood":99,"entry":{"name":"x"},"values":[2,"bad",4],"isNew":"no"})",
        save);
    EXPECT_EQ(save.points, 3);
    EXPECT_EQ(static_cast<int>(save.mood), 99);
    EXPECT_EQ(save.entry.name, "x");
    EXPECT_EQ(save.entry.amount, 5);
    EXPECT_EQ(save.values, (std::vector<float>{2, 0, 4})) << "a bad element keeps its place";
    EXPECT_TRUE(save.isNew);
    EXPECT_EQ(log.Count(LogKind::Warning), 2);

    // The first broken text holds a good "points":4 before it breaks off. The state afterwards
    // must be the same, so nothing may be assigned until the whole text has proved sound.
    const std::string before = ToJson(save);
    for (const char* broken : {"{\"points\":4", "[1]", "points", "{\"points\":4}x", "\xFF"})
        EXPECT_THROW(FromJson(broken, save), JsonError) << broken;
    EXPECT_EQ(ToJson(save), before);
}

TEST(Json, TextsOfEndlessDepthAreRefused)
{
    Save save;
    // The raw string holds brackets and an escaped quote inside a text. A count of depth that took
    // the quote for the end would go wrong here.
    std::string deep = R"({"title":"[[[\"{{",)";
    FromJson(deep + R"("points":7})", save);
    EXPECT_EQ(save.points, 7) << "brackets in texts don't count";
    // Opens a bracket and a brace per turn, 400,000 levels in all. The reader must throw before
    // recursion of that depth uses up the stack.
    for (int i = 0; i < 200'000; ++i)
        deep += R"("entries":[{)";
    EXPECT_THROW(FromJson(deep, save), JsonError);
}

TEST(Json, FloatsReadBackToTheBit)
{
    LogRecorder quiet;
    uint32_t bits = 12345;
    for (int i = 0; i < 100'000; ++i) {
        // Unsigned arithmetic wraps, so this walks through the same scattered bit patterns on
        // every run, among them infinities and NaNs. JSON has no numbers for those, and they read
        // back as 0.
        bits = bits * 1664525 + 1013904223;
        Number number{std::bit_cast<float>(bits)}, read;
        FromJson(ToJson(number), read);
        if (std::isfinite(number.value))
            ASSERT_EQ(std::bit_cast<uint32_t>(read.value), bits);
        else
            ASSERT_EQ(read.value, 0);
    }
}

// value comes last, after 100,000 unknown keys. Comparing each key with those before it would take
// about 5 billion comparisons, which the limit of 3 s is there to catch.
TEST(Json, ManyKeysDoNotStallTheReader)
{
    std::string text = "{";
    for (int i = 0; i < 100'000; ++i)
        text += "\"k" + std::to_string(i) + "\":0,";
    Number number;
    const std::clock_t start = std::clock();
    FromJson(text + "\"value\":2}", number);
    EXPECT_EQ(number.value, 2);
    EXPECT_LT(std::clock() - start, 3 * CLOCKS_PER_SEC)
        << "of the processor's time; a search for each key takes 15 s";
}
