/*
 * Edits a table of clips kept as lists of keys and values, either giving an empty one the
 * available languages or cutting it down to English and the two kinds of Chinese, and ends each
 * edit with UpdateDictionary.
 */
#include "framework/languages/LocalizedMedia.h"

namespace framework {

void LocalizedAudioClip::Reset()
{
    if (!clipByLanguages.IsEmpty())
        return;
    clipByLanguages.keys = LocalizationSettings::Instance().AvailableLanguageTypes();
    clipByLanguages.ValidateKeyValuePairs();
    clipByLanguages.UpdateDictionary();
}

void LocalizedAudioClip::CleanUpForEnglishAndChinese()
{
    using enum LocalizationLanguageTypes;
    // The tie holds references, so assigning to these names changes the asset itself.
    const auto [keys, values] = std::tie(clipByLanguages.keys, clipByLanguages.values);
    clipByLanguages.ValidateKeyValuePairs();
    const auto english = std::ranges::find(keys, English), chinese = std::ranges::find(keys, Chinese);
    if (english == keys.end() || chinese == keys.end()) {
        Log::Warning(this, "This has no voice in English or none in Chinese, so it stays as it is.");
        return;
    }
    // Copied before the lists are replaced, which drops the old clips and makes both iterators
    // invalid.
    const Ref<AudioClip> inEnglish = values[english - keys.begin()],
                         inChinese = values[chinese - keys.begin()];
    keys = {English, Chinese, ChsTraditional};
    values = {inEnglish, inChinese, inChinese};
    clipByLanguages.UpdateDictionary();
}

}
