#pragma once
#include "game/Game.h"

namespace game {

class Hashtag;
class LightHashtagFunc;

/// Tells how bright its room is: as bright as the strongest lamp in it, the master light, is switched.
class RoomBrightnessSensor : public Component
{
public:
    struct MasterLightConfig
    {
        Ref<Hashtag> lightHashtag;
        float minLuminance = 20; ///< Weaker lamps don't light a room.
        float findInterval = 1;

        DESCRIBE(MasterLightConfig, void, (lightHashtag, minLuminance, findInterval))
    };

    MasterLightConfig masterLightConfig;

    /// Without a master light 1 if something has the tag "Env Light", else 0.
    float Brightness() const { return brightness; }
    LightHashtagFunc* MasterLightFunc() const { return masterLightFunc; }
    void MasterLightFunc(LightHashtagFunc* value);
    /// Not while the lamps are still being loaded.
    bool CanUpdateBrightness() const;
    void FindMasterLight();

    void OnEnable() override { RestartRoutine("LoopFindMasterLight", LoopFindMasterLight()); }
    void OnFrame() override;

private:
    Routine LoopFindMasterLight();

    Ref<LightHashtagFunc> masterLightFunc;
    Ref<SceneObject> masterEnvLight;
    bool canUpdateBrightnessPrevFrame = false;
    float brightness = 1;

    DESCRIBE(RoomBrightnessSensor, Component, (masterLightConfig),
        (FindMasterLight, Brightness, (void(LightHashtagFunc*))MasterLightFunc, CanUpdateBrightness))
};

}
