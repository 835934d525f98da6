/*
 * Holds settings for how characters treat the things they stand on or push, and finds the right
 * asset by comparing a tag with the asset names.
 */
#pragma once
#include "engine/system/Reset.h"
#include "framework/wiring/Loaders.h"

namespace framework {

/// Toolbox: What characters make of the things whose tag is this asset's name.
class CharMotorRigidInfo : public DataAsset
{
public:
    bool isMovingPlatform = true;
    bool inheritMovingPlatformVelocity = true; ///< Who jumps off keeps its speed.
    float pushForceScale = 1;
    float weightForceScale = 1;

    // One scale other than zero is enough.
    bool IsPushable() const { return pushForceScale != 0 || weightForceScale != 0; }

    DESCRIBE(CharMotorRigidInfo, DataAsset,
        (isMovingPlatform, inheritMovingPlatformVelocity, pushForceScale, weightForceScale), (IsPushable))
};

class CharMotorRigidInfoStorage
{
public:
    static CharMotorRigidInfo* FindRigidInfoByTag(std::string_view tag)
    {
        static ObjectsResourcesLoader<CharMotorRigidInfo> rigidInfos(folder);
        // The loader is static and would outlive a restart, so it is replaced by a fresh one then.
        static const ResetAtStart forget{
            [] { rigidInfos = ObjectsResourcesLoader<CharMotorRigidInfo>(folder); }};
        // If several assets share the name, the first one wins. No match gives null, which callers
        // must expect.
        for (CharMotorRigidInfo* info : rigidInfos.Objects())
            if (info->Name() == tag)
                return info;
        return nullptr;
    }

private:
    static constexpr const char* folder = "Char Motor/Rigid Infos";
};

}
