#include "framework/wiring/Bodies.h"
#include "game/locomotion/StickyWalker.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// How the man lies, bone by bone, to be taken up again.
class PlayerBodyPose : public DataAsset
{
public:
    struct BodyPartData
    {
        std::vector<std::string> childPath; ///< Names from the body downward.
        Vec3 localPosition, localEulerAngles;

        DESCRIBE(BodyPartData, void, (childPath, localPosition, localEulerAngles))
    };

    bool isLocal = false; ///< Seen from the walker instead of the player.
    std::vector<BodyPartData> bodyPartDatas;

    void SavePose();
    void LoadPose();

private:
    const Transform* Parent() const;

    DESCRIBE(PlayerBodyPose, DataAsset, (isLocal, bodyPartDatas), (SavePose, LoadPose))
};

const Transform* PlayerBodyPose::Parent() const
{
    const Player* player = Player::Instance();
    if (!player || !player->Body())
        return nullptr;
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
    for (const BodyPartData& data : bodyPartDatas)
        if (const Transform* part = FindChildByPath(Player::Instance()->Body()->transform, data.childPath))
            TeleportPositionAndRotation(part->Get<Rigidbody>(), parent->PointToWorld(data.localPosition),
                parent->Rotation() * Quat::Euler(data.localEulerAngles));
}

}
