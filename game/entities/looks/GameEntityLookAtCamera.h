#pragma once
#include "framework/values/Ranges.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Toolbox: Turns the prop beside it, bodies and all, until it more or less faces the main camera.
class GameEntityLookAtCamera : public Component
{
public:
    /// In degrees from the rotation that faces the camera.
    struct LookSettings
    {
        ClampRangeFloat yawRange{{-30, 30}}, pitchRange{{30, 60}}, rollRange{{-30, 30}};
        float rotateSpeed = 180;

        DESCRIBE(LookSettings, void, (yawRange, pitchRange, rollRange, rotateSpeed))
    };

    LookSettings lookSettings;
    bool logInfo = false;

    GameEntity* MyEntity() const { return Get<GameEntity>(); }
    static float KeepAngleInRange(float angle, float targetAngle, ClampRangeFloat deltaAngleRange);
    void SetFreezeRotationForMyEntity(bool value);

    void OnEnable() override { SetFreezeRotationForMyEntity(true); }
    void OnStart() override;
    void OnPhysicsStep() override;
    void OnDisable() override { SetFreezeRotationForMyEntity(false); }

private:
    bool TurnMainBody(Rigidbody& body, Quat facing) const;
    bool TurnOtherBodies(GameEntity& entity, const Rigidbody& mainBody) const;

    DESCRIBE(GameEntityLookAtCamera, Component, (lookSettings, logInfo), (SetFreezeRotationForMyEntity))
};

}
