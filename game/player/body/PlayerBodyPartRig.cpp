/*
 * Finds the skin bone for each rig, sorts the rigs by depth once at the start, and copies the soft
 * body's places onto the bones after each frame.
 */
#include "game/player/body/PlayerBodyPartRig.h"
#include "framework/wiring/Transforms.h"

namespace game {

// Counts the steps up to the player, himself left out: his direct child has depth 1, and no bone
// gives 0.
int PlayerBodyPartRig::RigBoneDepth() const
{
    int depth = 0;
    for (const Transform* bone = rigBone; bone && !bone->Get<Player>(); bone = bone->Parent())
        ++depth;
    return depth;
}

void PlayerBodyPartRig::OnCreate()
{
    if (rigBone || rigBoneName.empty())
        return;
    if (const Ref<Player> player = GetAbove<Player>())
        rigBone = FindChildDeep(player->transform, rigBoneName);
}

void PlayerBodyPartRig::UpdateRigBoneTransform()
{
    if (!rigBone)
        return;
    rigBone->PositionAndRotation(transform->Position(), transform->Rotation() * Quat::Euler(bonusRotation));
    // The offset is in the bone's own space, so the bone must have its new place and rotation
    // first.
    if (offset != Vec3::Zero)
        rigBone->Position(rigBone->PointToWorld(offset));
}

void PlayerBodyPartRigsUpdater::OnStart()
{
    for (PlayerBodyPartRig* rig : GetAllBelow<PlayerBodyPartRig>())
        bodyPartRigs.push_back(rig);
    // Depths are read only here, so the bones must be found by now, and a later change of parent
    // doesn't alter the order.
    std::stable_sort(bodyPartRigs.begin(), bodyPartRigs.end(),
        [](const auto& a, const auto& b) { return a->RigBoneDepth() < b->RigBoneDepth(); });
}

void PlayerBodyPartRigsUpdater::OnAfterFrame()
{
    for (const Ref<PlayerBodyPartRig>& rig : bodyPartRigs)
        if (rig)
            rig->UpdateRigBoneTransform();
}

}
