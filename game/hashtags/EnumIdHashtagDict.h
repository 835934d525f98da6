#pragma once
#include "game/entities/identity/EnumIdObjectDict.h"
#include "game/hashtags/Hashtag.h"

namespace game {

enum class HashtagId
{
    None = 0,
    ResizeBigger = 10,
    ResizeSmaller = 11,
    WallHang = 20,
    Fixed = 30,
    Light = 40,
    Button = 50,
    RemoteControl = 60,
    RemoteControlInverted = 61,
    Walk = 70,
    MagnetAttract = 80,
    MagnetRepulse = 81,
    Attacher = 90,
    Treasure = 100,
    Ceiling = 110
};
DESCRIBE_ENUM(HashtagId, None, ResizeBigger, ResizeSmaller, WallHang, Fixed, Light, Button, RemoteControl,
    RemoteControlInverted, Walk, MagnetAttract, MagnetRepulse, Attacher, Treasure, Ceiling)

/// The hashtags that code and merchandise ask for by id.
class EnumIdHashtagDict : public EnumIdObjectDict<HashtagId, Ref<Hashtag>>
{
public:
    /// That of the scene's resources, or none.
    static EnumIdHashtagDict* Instance();

    DESCRIBE(EnumIdHashtagDict, EnumIdObjectDict, ())
};

}
