#include "framework/saves/SaveSeal.h"
#include "engine/system/App.h"

namespace framework {

namespace {

constexpr std::string_view key = "save_seal";
/// What stands before the checksum: a record inside a text.
constexpr std::string_view mark = R"(\"checksum\":\")";
constexpr size_t length = 16;
const std::string blank(length, '0');

/// The text is weighed without its checksum, which can't know itself.
size_t PlaceOfChecksum(const std::string& text)
{
    const size_t found = text.rfind(mark);
    return found == text.npos || found + mark.size() + length > text.size() ? text.npos : found + mark.size();
}

/// Its key or its record: damage may have taken the other.
bool HasSeal(const std::string& text)
{
    constexpr std::string_view recordStart = R"("{\"gameVersion\":)";
    return text.find(Strings::Format("\"{0}\"", key)) != text.npos ||
        (text.find(recordStart) != text.npos && PlaceOfChecksum(text) != text.npos);
}

}

std::string SaveSeal::ChecksumOf(std::string_view text)
{
    uint64_t sum = text.size();
    while (!text.empty()) {
        uint64_t letters = 0;
        const size_t taken = std::min(text.size(), sizeof(letters));
        std::memcpy(&letters, text.data(), taken);
        sum = (sum ^ letters) * 0x9E3779B97F4A7C15;
        sum ^= sum >> 32;
        text.remove_prefix(taken);
    }
    std::string digits;
    for (int shift = 60; shift >= 0; shift -= 4)
        digits += "0123456789abcdef"[sum >> shift & 15];
    return digits;
}

std::string SaveSeal::Close(SaveData& document)
{
    // It goes to the end, where it is found at once.
    document.DeleteJsonObject(key);
    document.SetJsonObject(key, std::make_shared<SaveSeal>(SaveSeal{App::Version(), blank}));
    std::string text = document.Json();
    text.replace(PlaceOfChecksum(text), length, ChecksumOf(text));
    return text;
}

bool SaveSeal::IsWhole(std::string text)
{
    if (!HasSeal(text))
        return true;
    const size_t place = PlaceOfChecksum(text);
    if (place == text.npos)
        return false;
    const std::string checksum = text.substr(place, length);
    text.replace(place, length, blank);
    return checksum == ChecksumOf(text);
}

void SaveSeal::Remove(SaveData& document) { document.DeleteJsonObject(key); }

std::string SaveSeal::VersionOf(SaveData& document)
{
    const auto seal = document.GetJsonObject<SaveSeal>(key);
    return seal ? seal->gameVersion : "";
}

}
