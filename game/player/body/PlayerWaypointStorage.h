#pragma once
#include "framework/wiring/SerializableDictionary.h"
#include "game/Game.h"

namespace game {

enum class PlayerWaypointType
{
    Head = 0,
    HeadBrain = 1,
    HandRight = 10,
    HandLeft = 20,
    FootRight = 30,
    FootLeft = 40,
    Chest = 50
};
DESCRIBE_ENUM(PlayerWaypointType, Head, HeadBrain, HandRight, HandLeft, FootRight, FootLeft, Chest)

/// Names the points of the man's body that others look at and follow.
class PlayerWaypointStorage : public Component
{
public:
    struct TransformByWaypointType : SerializableEnumKeyDictionary<PlayerWaypointType, Ref<Transform>>
    {
        DESCRIBE(TransformByWaypointType, SerializableDictionary, ())
    };
    TransformByWaypointType transformByWaypoint;

    /// Its own transform, with a warning, for one that it lacks.
    Transform* GetWaypoint(PlayerWaypointType type) const;

private:
    DESCRIBE(PlayerWaypointStorage, Component, (transformByWaypoint))
};

}
