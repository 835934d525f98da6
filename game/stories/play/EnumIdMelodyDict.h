#pragma once
#include "game/entities/identity/EnumIdObjectDict.h"

namespace framework {
class AudioClipSettingAsset;
}

namespace game {

enum class MelodyId
{
    None = 0,
    Normal1 = 1,
    Relax1 = 101,
    Happy1 = 201,
    Cheer1 = 301,
    Funny1 = 401,
    Bad1 = 501
};
DESCRIBE_ENUM(MelodyId, None, Normal1, Relax1, Happy1, Cheer1, Funny1, Bad1)

/// The short tunes that end missions.
class EnumIdMelodyDict : public EnumIdObjectDict<MelodyId, Ref<AudioClipSettingAsset>>
{
public:
    /// That of the scene's resources, or none.
    static EnumIdMelodyDict* Instance();

    DESCRIBE(EnumIdMelodyDict, EnumIdObjectDict, ())
};

}
