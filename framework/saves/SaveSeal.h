#pragma once
#include "framework/saves/SaveData.h"

namespace framework {

/// What a saved text says about itself, so that damage and another version of the game are noticed when it is
/// read.
struct SaveSeal
{
    std::string gameVersion;
    std::string checksum;

    /// The whole document as text, sealed.
    static std::string Close(SaveData& document);
    /// False only if the text has a seal and is no longer as it was sealed.
    static bool IsWhole(std::string text);
    /// Takes the seal out of a document that is about to leave the game by another way, as it would not fit.
    static void Remove(SaveData& document);
    /// The version of the game that sealed a document; empty if none did.
    static std::string VersionOf(SaveData& document);
    static std::string ChecksumOf(std::string_view text);

    DESCRIBE(SaveSeal, void, (gameVersion, checksum))
};

}
