#include "game/common/physics/SceneObjectFilter.h"
#include "game/player/Player.h"

namespace game {

/// Toolbox: Lets pass what belongs to the player whose part it is.
class PlayerSelfSceneObjectFilter : public SceneObjectFilter
{
public:
    void OnCreate() override
    {
        myPlayer = GetAbove<Player>();
        if (!myPlayer)
            Log::Warning(object, "Cannot find Player in parent!");
    }

private:
    bool IsValidInNormal(const SceneObject* target) const override
    {
        return target && myPlayer && target->GetAbove<Player>() == myPlayer;
    }

    Ref<Player> myPlayer;

    DESCRIBE(PlayerSelfSceneObjectFilter, SceneObjectFilter, ())
};

}
