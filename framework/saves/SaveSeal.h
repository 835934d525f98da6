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
    /// Whether a text is as it was sealed. One made by hand is not.
    static bool IsWhole(std::string text);
    /// The version of the game that sealed a document; empty if none did.
    static std::string VersionOf(SaveData& document);
    static std::string ChecksumOf(std::string_view text);

    DESCRIBE(SaveSeal, void, (gameVersion, checksum))
};

}
