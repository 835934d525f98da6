#include "game/entities/GameEntity.h"
#include "game/player/body/PlayerBodyPartRig.h"
#include "game/player/hands/PlayerObjectPicker.h"

namespace game {

/// Turns a hand's palm to what it holds, and closes the fingers round that: it would seem to stick to the
/// back of a flat hand. Only what is drawn moves.
class HandCloses : public Component
{
public:
    Ref<PlayerObjectPicker> objectPicker;
    Vec3 palm{1, 0, 0}; ///< The side of the hand's body where that is.
    float bend = 55;    ///< Of the fingers.
    float time = 0.15f;

    void OnStart() override { skin = objectPicker->HandGameEntity()->Get<PlayerBodyPartRig>(); }
    void OnFrame() override
    {
        if (!skin || !skin->RigBone())
            return;
        GameEntity* held = objectPicker->PickedGameEntity();
        const float step = Time::Delta() / time;
        closed = MoveToward(closed, held ? 1 : 0, step);
        turn = MoveTowardAngle(turn, held ? TurnToward(*held) : 0, step * 90);
        skin->bonusRotation = {0, turn, 0};
        const Transform& hand = *skin->RigBone();
        hand.object->Child(0)->transform->LocalRotation(Quat::Euler(0, 0, -palm.x * bend * closed));
    }

private:
    /// Round the arm. While the thing is at the tips of the fingers, either side will do.
    float TurnToward(GameEntity& held) const
    {
        constexpr Vec3 middle{0, 0.11f, 0};
        constexpr float least = 0.015f;
        const Transform& hand = *skin->transform;
        Vec3 way = hand.PointToLocal(held.PhysicsInfo().ClosestPoint(hand.PointToWorld(middle))) - middle;
        way.y = 0;
        return way.Length() < least ? turn : SignedAngle(palm, way, Vec3::Up);
    }

    Ref<PlayerBodyPartRig> skin;
    float closed = 0, turn = 0;

    DESCRIBE(HandCloses, Component, (objectPicker, palm, bend, time));
};

}
