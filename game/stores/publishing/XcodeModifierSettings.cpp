/*
 * Looks for the Xcode settings under their present name first and then under older ones, warning
 * when an old name was needed, so that an asset not yet renamed still works.
 */
#include "game/stores/publishing/XcodeModifierSettings.h"

namespace game {

XcodeModifierSettings* XcodeModifierSettings::Find(std::span<const char* const> legacyNames)
{
    if (const Ref<XcodeModifierSettings> settings = Resources::Load<XcodeModifierSettings>(instanceName))
        return settings;
    for (const char* name : legacyNames)
        if (const Ref<XcodeModifierSettings> settings = Resources::Load<XcodeModifierSettings>(name)) {
            Log::Warning(settings,
                "XcodeModifierSettings is using legacy instance name '{0}'. Please rename it to '{1}'.", name,
                instanceName);
            return settings;
        }
    return nullptr;
}

}
