#pragma once
#include "game/Game.h"

namespace game {

/// Toolbox: How the man lies, bone by bone, to be taken up again.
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

}
