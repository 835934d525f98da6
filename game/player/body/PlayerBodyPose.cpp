/*
 * Saves the place and rotation of the body's bones in the space of the player or walker, and
 * teleports the bones back from there. Bones are found again by their names, so a saved pose
 * outlives the objects it was taken from.
 */
#include "game/player/body/PlayerBodyPose.h"
#include "framework/wiring/Bodies.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/body/PlayerBody.h"

namespace game {

const Transform* PlayerBodyPose::Parent() const
{
    const Player* player = Player::Instance();
    if (!player || !player->Body())
        return nullptr;
    // Saving and loading must use the same isLocal, or the numbers are read in the wrong space.
    return isLocal ? player->Walker()->transform : player->transform;
}

void PlayerBodyPose::SavePose()
{
    const Transform* parent = Parent();
    if (!parent)
        return;
    bodyPartDatas.clear();
    const PlayerBody* body = Player::Instance()->Body();
    for (const Ref<Rigidbody>& rigidbody : body->ChildRigidbodies()) {
        if (!rigidbody)
            continue;
        BodyPartData& data = bodyPartDatas.emplace_back();
        // Climbs from the bone to the body and puts each name in front, the body's own left out: a
        // Leg below Hip gives Hip, Leg.
        for (const SceneObject* part = rigidbody->object; part != body->object; part = part->Parent())
            data.childPath.insert(data.childPath.begin(), part->Name());
        data.localPosition = parent->PointToLocal(rigidbody->transform->Position());
        data.localEulerAngles = (parent->Rotation().Inverse() * rigidbody->transform->Rotation()).Eulers();
    }
}

void PlayerBodyPose::LoadPose()
{
    const Transform* parent = Parent();
    if (!parent)
        return;
    // A bone whose path leads nowhere is skipped and stays where it is.
    for (const BodyPartData& data : bodyPartDatas)
        if (const Transform* part = FindChildByPath(Player::Instance()->Body()->transform, data.childPath))
            TeleportPositionAndRotation(part->Get<Rigidbody>(), parent->PointToWorld(data.localPosition),
                parent->Rotation() * Quat::Euler(data.localEulerAngles));
}

}
