#pragma once
#include "game/Game.h"

namespace game {

/// Toolbox: What a build for iOS changes in its Xcode project.
class XcodeModifierSettings : public DataAsset
{
public:
    static constexpr const char* instanceName = "xcode_modifier";
    static constexpr const char* legacyInstanceNames[] = {"xcode_plist_modifier"};

    struct PlistString
    {
        std::string key, value;

        DESCRIBE(PlistString, void, (key, value))
    };
    struct PlistBool
    {
        std::string key;
        bool value = false;

        DESCRIBE(PlistBool, void, (key, value))
    };
    struct PlistInt
    {
        std::string key;
        int value = 0;

        DESCRIBE(PlistInt, void, (key, value))
    };
    struct PlistDictionary
    {
        std::string key;
        std::vector<PlistString> strings;
        std::vector<PlistBool> bools;
        std::vector<PlistInt> ints;

        DESCRIBE(PlistDictionary, void, (key, strings, bools, ints))
    };
    struct ModifyTextFileConfig
    {
        std::string name, filePath;
        std::vector<std::string> locationSearchTexts; ///< They lead to the place.
        std::string findText, replaceText;

        DESCRIBE(ModifyTextFileConfig, void, (name, filePath, locationSearchTexts, findText, replaceText))
    };

    PlistDictionary rootDict{"root", {}, {}, {}}; ///< Goes into Info.plist itself.
    std::vector<PlistDictionary> newDicts;
    std::vector<ModifyTextFileConfig> modifyTextFileConfigs;

    /// That of the resources, or none.
    static XcodeModifierSettings* Instance() { return Find(legacyInstanceNames); }
    /// By its name, or else by the first of these that there is.
    static XcodeModifierSettings* Find(std::span<const char* const> legacyNames);

    DESCRIBE(XcodeModifierSettings, DataAsset, (rootDict, newDicts, modifyTextFileConfigs))
};

}
