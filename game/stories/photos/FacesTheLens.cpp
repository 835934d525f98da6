#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/flow/GameDirector.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/body/PlayerBodyComesToRest.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

/// While the player chooses a card, he turns over in his sleep, head and shoulders, to the lens of the rig
/// beside it. So no card begins with the back of his cap.
class FacesTheLens : public Component
{
public:
    using Requires = Classes<CameraRig>;

    float enough = 5;    ///< So many degrees aside he is still known well.
    float turnSpeed = 3; ///< In radians per second.
    float patience = 3;  ///< In seconds; then he stays as he lies.

    void OnPhysicsStep() override
    {
        const Player* man = Player::Instance();
        const PlayerBody* body = man ? man->Body() : nullptr;
        const Ref<PlayerHeadYawToCamera> gaze = body ? man->GetBelow<PlayerHeadYawToCamera>() : nullptr;
        const GameDirectorStateType phase = GameDirector::InstanceCurrentStateType();
        const bool isChoosing =
            phase == GameDirectorStateType::MissionSelect || phase == GameDirectorStateType::PrepareMission;
        if (!gaze || Get<CameraRig>()->Weight() < 0.5f || !isChoosing) {
            effort = 0;
            return;
        }
        const Vec3 lens = Get<CameraRig>()->CameraPosition();
        const PlayerHeadYawToCamera::Face face = gaze->FaceToward(lens);
        const Vec3 way = lens - face.features.front();
        effort = Angle(face.ahead, way) > enough ? effort + Time::PhysicsStep() : 0;
        if (effort == 0 || effort > patience)
            return;
        if (const Ref<PlayerBodyComesToRest> rest = body->Get<PlayerBodyComesToRest>())
            rest->StartAnew();
        for (Rigidbody* part : {body->headRigidbody.Get(), body->chestRigidbody.Get()})
            if (part)
                part->AngularVelocity(Cross(face.ahead, way).Normalized() * turnSpeed);
    }

private:
    float effort = 0; ///< For how many seconds he has tried.

    DESCRIBE(FacesTheLens, Component, (enough, turnSpeed, patience))
};

}
