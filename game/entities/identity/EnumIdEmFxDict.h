#pragma once
#include "game/entities/identity/EnumIdObjectDict.h"

namespace game {

class EmFx;

enum class EmFxId
{
    None = 0,
    Star = 1,
    Heart = 2,
    GloryLight = 3,
    Wave = 100,
    Sweat = 101,
    Zigzag = 102,
    Zzz = 103
};
DESCRIBE_ENUM(EmFxId, None, Star, Heart, GloryLight, Wave, Sweat, Zigzag, Zzz)

/// The templates of the effects that show how a prop feels.
class EnumIdEmFxDict : public EnumIdObjectDict<EmFxId, Ref<EmFx>>
{
public:
    /// That of the scene's resources, or none.
    static EnumIdEmFxDict* Instance();

    DESCRIBE(EnumIdEmFxDict, EnumIdObjectDict, ())
};

}
