/*
 * Holds records in two forms: living objects that callers change, and the texts they are stored
 * as. A record is parsed when first asked for and stays alive from then on, and writing the
 * document turns the living ones back into text. Where both forms exist, the living one counts.
 */
#include "framework/saves/SaveData.h"

namespace framework {

std::shared_ptr<void> SaveData::GetJsonObject(std::string_view key, const TypeInfo& type)
{
    // A living record of an unfitting type is passed over, and the text is read as the wanted type
    // instead.
    if (const Living* living = objects.Find(key); living && living->record && living->type->Is(type))
        return living->record;
    const std::string* text = jsonStrings.Find(key);
    if (!text || text->empty())
        return nullptr;
    std::shared_ptr<void> record = type.createShared();
    try {
        FromJson(*text, type, record.get());
    } catch (const JsonError& error) {
        // Whoever asked will make a new one, which must not take the place of what may still be rescued.
        Log::Warning({}, "The saved {0} can't be read and is kept as {0}_damaged. {1}", key, error.what());
        jsonStrings.Set(std::string(key) + "_damaged", *text);
        jsonStrings.Remove(key);
        return nullptr;
    }
    // Reached only after the whole text was read, so a half-filled record never becomes the living
    // one.
    objects.Set(key, {&type, record});
    return record;
}

void SaveData::DeleteJsonObject(std::string_view key)
{
    // Both forms must go. The text alone would bring the record back at the next question, and the
    // living one would be written again with the document.
    objects.Remove(key);
    jsonStrings.Remove(key);
}

std::string SaveData::JsonOf(std::string_view key) const
{
    const Living* living = objects.Find(key);
    return living && living->record ? ToJson(*living->type, living->record.get()) : jsonStrings.Get(key);
}

void SaveData::Json(std::string_view text)
{
    FromJson(text, *this);
    // Later questions then make records from the new text. If reading throws, this is not reached
    // and the living records stay with the document.
    objects.Clear();
}

bool SaveData::IsEmpty() const
{
    // Living records are not looked at, so one that was just set doesn't count until the document
    // is written.
    return ints.IsEmpty() && floats.IsEmpty() && strings.IsEmpty() && jsonStrings.IsEmpty();
}

std::string SaveData::ToString() const
{
    // Writing changes the texts, which this document must not notice, so a copy is written. Its
    // living records are the same objects, but they are only read.
    SaveData written = *this;
    // Must come before the sections: measuring writes the copy, which brings its texts up to date
    // for the listing.
    const float size = written.SizeInKiloBytes();
    size_t count = 0;
    std::string sections;
    auto add = [&](const char* title, const auto& dictionary) {
        count += dictionary.keys.size();
        if (!dictionary.IsEmpty())
            sections += Strings::Format("### {0}\n{1}\n", title, Listing(dictionary));
    };
    add("ints", written.ints);
    add("floats", written.floats);
    add("strings", written.strings);
    add("jsons", written.jsonStrings);
    return Strings::Format("{0} ({1:0.00} KB) Contents: {2}", TypeOf<SaveData>().name, size, count) +
        (sections.empty() ? "" : "\n") + sections;
}

// The records must be texts before the tables become lists.
void SaveData::OnBeforeSerialize()
{
    for (const auto& [key, living] : objects) {
        if (!living.record)
            continue;
        try {
            // If this throws, the text of the last successful write stays in place.
            jsonStrings.Set(key, ToJson(*living.type, living.record.get()));
        } catch (const JsonError& error) {
            // One record must not keep all others from being saved.
            Log::Error({}, "{0} can't be saved. {1}", key, error.what());
        }
    }
}

void SaveData::OnAfterDeserialize()
{
    for (const auto& [key, living] : objects) {
        const std::string* text = jsonStrings.Find(key);
        if (!text || !living.record)
            continue;
        try {
            // Reads into the existing object, so that those who hold it see the new values.
            // Records without a text are left as they are.
            FromJson(*text, *living.type, living.record.get());
        } catch (const JsonError&) {
            // It stays as it was; whoever asks for it anew hears of the damage.
        }
    }
}

}
