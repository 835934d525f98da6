#pragma once
#include "framework/Framework.h"

namespace framework {

enum class LocalizationLanguageTypes;

/// How saves reach the language that the player has chosen, which is itself kept in a save. The languages
/// fill it in.
struct SavedLanguageOption
{
    static inline std::optional<LocalizationLanguageTypes> (*read)() = nullptr;
    static inline void (*write)(LocalizationLanguageTypes) = nullptr;
    static inline std::string (*name)(LocalizationLanguageTypes) = nullptr;
};

}
