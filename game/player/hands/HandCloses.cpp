#include "engine/physics/Collider.h"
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

    void OnFrame() override
    {
        PlayerBodyPartRig* skin = objectPicker->HandGameEntity()->Get<PlayerBodyPartRig>();
        if (!skin || !skin->RigBone())
            return;
        const Rigidbody* held = objectPicker->PickedRigidbody();
        const float step = Time::Delta() / time;
        closed = MoveToward(closed, held ? 1 : 0, step);
        turn = MoveTowardAngle(turn, held ? TurnToward(*held, *skin->transform) : 0, step * 90);
        skin->bonusRotation = {0, turn, 0};
        skin->RigBone()->object->Child(0)->transform->LocalRotation(
            Quat::Euler(0, 0, -palm.x * bend * closed));
    }

private:
    /// Round the arm. While the thing is at the tips of the fingers, either side will do.
    float TurnToward(const Rigidbody& held, const Transform& hand) const
    {
        constexpr Vec3 middle{0, 0.11f, 0};
        constexpr float least = 0.015f;
        const Vec3 here = hand.PointToWorld(middle);
        Vec3 nearest = held.WorldCentreOfMass();
        held.object->EachBelow<Collider>([&](const Collider& side) {
            if (const Vec3 point = side.ClosestPoint(here); Distance(point, here) < Distance(nearest, here))
                nearest = point;
        });
        Vec3 way = hand.PointToLocal(nearest) - middle;
        way.y = 0;
        return way.Length() < least ? turn : SignedAngle(palm, way, Vec3::Up);
    }

    float closed = 0, turn = 0;

    DESCRIBE(HandCloses, Component, (objectPicker, palm, bend, time));
};

}
