/*
 * Pins down how save data becomes text and is read back: whole documents, records nested in them,
 * dictionaries, and objects stored by a text key. Records are handed over as shared objects and
 * turn into text when Json() is called, so the tests change them in between. Dictionaries keep a
 * table beside two parallel lists, and the tests check when one takes over from the other.
 */
#include "framework/saves/SaveData.h"
#include "framework/saves/ObjectRefByString.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

struct Points
{
    int won = 0;
    DESCRIBE(Points, void, (won))
};

// The negative value comes back as the key -1 when Days is written, since enum keys go into the
// text as numbers.
enum class Weather
{
    Fog = -1,
    Sun
};
DESCRIBE_ENUM(Weather, Fog, Sun)

struct Forecast : SerializableObjectListByStrings<Weather>
{
    std::string ObjectRefToString(const Weather& weather) const override { return ToText(weather); }
    Weather StringToObjectRef(const std::string& key) const override
    {
        // Text other than "Sun", even an unknown or empty key, gives Fog instead of failing.
        return key == "Sun" ? Weather::Sun : Weather::Fog;
    }

    DESCRIBE(Forecast, SerializableObjectListByStrings, ())
};

struct Today : SerializableObjectRefByString<Weather>
{
    std::string ObjectRefToString(const Weather& weather) const override { return ToText(weather); }
    Weather StringToObjectRef(const std::string& key) const override
    {
        return key == "Sun" ? Weather::Sun : Weather::Fog;
    }

    DESCRIBE(Today, SerializableObjectRefByString, ())
};

struct Days : SerializableEnumKeyDictionary<Weather, int>
{
    DESCRIBE(Days, SerializableDictionary, ())
};

}

TEST(SaveData, IsWrittenByteForByte)
{
    SaveData outer;
    EXPECT_EQ(outer.Json(),
        R"({"ints":{"keys":[],"values":[]},"floats":{"keys":[],"values":[]},)"
        R"("strings":{"keys":[],"values":[]},"jsonStrings":{"keys":[],"values":[]}})");
    EXPECT_TRUE(outer.IsEmpty());
    auto inner = std::make_shared<SaveData>();
    auto points = std::make_shared<Points>();
    inner->SetJsonObject("points", points);
    outer.SetJsonObject("level", inner);
    outer.SetInt("b", 2);
    outer.SetInt("a", 1);
    outer.SetFloat("a", 0.1f);
    // Set after points went into inner and inner into outer; the 7 must still reach the text.
    points->won = 7;
    EXPECT_FALSE(outer.jsonStrings.Has("level")) << "records become text when the document does";
    EXPECT_EQ(outer.Json(),
        R"({"ints":{"keys":["b","a"],"values":[2,1]},"floats":{"keys":["a"],"values":[0.1]},)"
        R"("strings":{"keys":[],"values":[]},"jsonStrings":{"keys":["level"],"values":[)"
        R"("{\"ints\":{\"keys\":[],\"values\":[]},\"floats\":{\"keys\":[],\"values\":[]},)"
        R"(\"strings\":{\"keys\":[],\"values\":[]},\"jsonStrings\":{\"keys\":[\"points\"],)"
        R"(\"values\":[\"{\\\"won\\\":7}\"]}}"]}})");
    // The four contents are two ints, one float and one record text.
    EXPECT_EQ(outer.ToString().substr(0, 55), "SaveData (0.34 KB) Contents: 4\n### ints\nIntDictionary {");

    SaveData read(outer.Json());
    EXPECT_EQ(read.GetInt("a"), 1);
    EXPECT_EQ(read.GetFloat("a"), 0.1f);
    EXPECT_EQ(read.GetJsonObject<SaveData>("level")->GetJsonObject<Points>("points")->won, 7);
}

TEST(SaveData, RecordsLiveUntilTheDocumentIsReadAnew)
{
    SaveData data;
    auto first = std::make_shared<Points>();
    data.SetJsonObject("points", first);
    // Keeps the text with won at 0, to be read back after won has become 3.
    const std::string empty = data.Json();
    first->won = 3;
    data.SetJsonObject<Points>("points", nullptr);
    EXPECT_NE(data.Json().find("won"), std::string::npos) << "none leaves what was written before";
    data.SetJsonObject("points", first);

    EXPECT_THROW(data.Json("{"), JsonError);
    EXPECT_EQ(data.GetJsonObject<Points>("points"), first) << "bad text changes nothing";
    // Reading fills the record still attached, so won falls from 3 to 0, and then lets go of it:
    // the next GetJsonObject() gives a new object.
    data.Json(empty);
    EXPECT_EQ(first->won, 0) << "who still holds it sees what was read";
    EXPECT_NE(data.GetJsonObject<Points>("points"), first);

    data.jsonStrings.Set("torn", R"({"won":)");
    EXPECT_FALSE(data.GetJsonObject<Points>("torn"));
    EXPECT_EQ(data.jsonStrings.Get("torn_damaged"), R"({"won":)") << "nothing is thrown away";
    data.DeleteJsonObject("points");
    EXPECT_FALSE(data.HasJsonObject("points"));
}

TEST(SerializableDictionary, ListsAndTableMeetWhenItIsReadWrittenOrEdited)
{
    SaveData::IntDictionary amounts;
    // The second "a" replaces the value 1 with 3 but keeps the first one's place; "c" has no
    // fourth value and is dropped.
    FromJson(R"({"keys":["a","b","a","c"],"values":[1,2,3]})", amounts);
    EXPECT_EQ(ToJson(amounts), R"({"keys":["a","b"],"values":[3,2]})");
    amounts.Remove("a");
    amounts.Set("d", 6);
    amounts.Set("b", 5);
    EXPECT_EQ(amounts.keys.size(), 2u) << "the lists wait";
    EXPECT_EQ(ToJson(amounts), R"({"keys":["b","d"],"values":[5,6]})");
    EXPECT_EQ(Listing(amounts), "IntDictionary {\n\tb: 5\n\td: 6\n}");

    amounts.Set("only in the table", 1);
    // SetKeyValue() edits the lists and the table follows them, so the entry that Set() had put in
    // the table alone is lost.
    amounts.SetKeyValue("d", 5);
    EXPECT_EQ(ToJson(amounts), R"({"keys":["b","d"],"values":[5,5]})");
    std::string key;
    // Both b and d hold 5, and the first in order wins.
    EXPECT_TRUE(amounts.TryGetKey(5, key));
    EXPECT_EQ(key, "b");
    EXPECT_FALSE(amounts.TryGetKey(7, key));

    Days days;
    days.Set(Weather::Fog, 3);
    days.Set(Weather::Sun, 1);
    EXPECT_EQ(ToJson(days), R"({"keys":[-1,0],"values":[3,1]})");
    // Outside play the lists lead. A key left without a value is written with 0 here, not dropped
    // as on reading. The switch is global, so it is turned back on afterwards.
    App::IsPlaying(false);
    days.values.resize(1);
    EXPECT_EQ(ToJson(days), R"({"keys":[-1,0],"values":[3,0]})") << "authors edit the lists";
    App::IsPlaying(true);
}

TEST(ObjectRefByString, StoresThingsByTheirOwnTexts)
{
    SaveData written;
    const auto forecast = std::make_shared<Forecast>();
    forecast->objects = {Weather::Sun, Weather::Fog};
    const auto today = std::make_shared<Today>();
    today->object = Weather::Fog;
    written.SetJsonObject("forecast", forecast);
    written.SetJsonObject("today", today);
    // The test never sets today->key: writing derives "Fog" from the object, and reading finds the
    // object again by that text.
    SaveData read(written.Json());
    EXPECT_EQ(read.GetJsonObject<Forecast>("forecast")->objects, forecast->objects);
    EXPECT_EQ(read.GetJsonObject<Today>("today")->key, "Fog");
    EXPECT_EQ(read.GetJsonObject<Today>("today")->object, Weather::Fog);
}
