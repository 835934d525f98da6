#pragma once
#include "game/player/Player.h"

namespace game {

/// Puts a bone of the man's skin where the bone of his soft body is that this sits on.
class PlayerBodyPartRig : public Component
{
public:
    std::string rigBoneName; ///< Of something below the player.
    Vec3 bonusRotation, offset;
    Ref<Transform> rigBone; ///< Goes before the name.

    Transform* RigBone() const { return rigBone; }
    /// How far below the player the bone is.
    int RigBoneDepth() const;
    void UpdateRigBoneTransform();

    void OnCreate() override;

private:
    DESCRIBE(PlayerBodyPartRig, Component, (rigBoneName, bonusRotation, offset, rigBone),
        (UpdateRigBoneTransform, RigBoneDepth))
};

/// Brings the whole skin to where the soft body is.
class PlayerBodyPartRigsUpdater : public Component
{
public:
    void OnStart() override;
    void OnAfterFrame() override;

private:
    /// Bones near the root first, as they take the others along.
    std::vector<Ref<PlayerBodyPartRig>> bodyPartRigs;

    DESCRIBE(PlayerBodyPartRigsUpdater, Component, ())
};

}
