#pragma once
#include "framework/wiring/SerializableDictionary.h"
#include "game/Game.h"

namespace framework {
class ValueTransitionManager;
}

namespace game {

enum class RoomTransitionEffectType
{
    BlackScreen = 0,
    EnterDream = 1,
    ExitDream = 2,
    Fast = 3
};
DESCRIBE_ENUM(RoomTransitionEffectType, BlackScreen, EnterDream, ExitDream, Fast)

/// Covers the screen while he leaves a room, and uncovers it in the next. Who asks for a change of room
/// chooses the kind of cover first.
class RoomTransitionEffect : public Component
{
public:
    struct TransitionByEffectTypeDict
        : SerializableEnumKeyDictionary<RoomTransitionEffectType, Ref<ValueTransitionManager>>
    {
        DESCRIBE(TransitionByEffectTypeDict, SerializableDictionary, ())
    };

    RoomTransitionEffectType effectType = RoomTransitionEffectType::BlackScreen;
    TransitionByEffectTypeDict transitionByEffectTypeDict;

    /// On the object with the tag "Room Transition Effect".
    static RoomTransitionEffect* Instance();
    /// That of the scene, if it has one.
    static void SetEffectType(RoomTransitionEffectType effectType);

    RoomTransitionEffectType EffectType() const { return effectType; }
    /// A screen that is covered stays so.
    void EffectType(RoomTransitionEffectType value);
    ValueTransitionManager* ActiveTranstion() const;

    // Real seconds.
    float ExitRoomTime() const;
    float EnterRoomTime() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Cover();
    void Uncover();

    DESCRIBE(RoomTransitionEffect, Component, (effectType, transitionByEffectTypeDict),
        ((void(RoomTransitionEffectType))EffectType, ActiveTranstion, ExitRoomTime, EnterRoomTime))
};

}
