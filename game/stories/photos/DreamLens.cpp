#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

/// Sees him much as the player does, only from nearer and lower, so that his dream is behind him; from
/// farther round to the side if he looks away.
class DreamLens : public Component
{
public:
    using Requires = Classes<Camera>;

    float distance = 4.8f;
    float fieldOfView = 38;
    float sky = 0.6f; ///< How far above him it aims, in metres.
    std::vector<float> pitches{20, 34, 48}, yaws{0, 25, -25, 50, -50, 80, -80, 115, -115, 150, -150};

    void Place()
    {
        const Camera* view = Camera::Main();
        const Player* man = Player::Instance();
        GameEntity* head = man ? man->Entities().Head() : nullptr;
        if (!view || !head)
            return;
        const Vec3 face = head->GetBoundsSafely().center;
        const float usualYaw = view->transform->Eulers().y;
        float best = Unlimited;
        for (const float yaw : yaws)
            for (const float pitch : pitches) {
                const Vec3 lens = face - Quat::Euler(pitch, usualYaw + yaw, 0) * Vec3::Forward * distance;
                if (const float cost = std::abs(yaw) / 90 + pitch / 100 + Hidden(*man, lens); cost < best) {
                    best = cost;
                    transform->PositionAndRotation(lens, Quat::Look(face + Vec3::Up * sky - lens));
                }
            }
        Get<Camera>()->FieldOfView(fieldOfView);
    }

private:
    /// 0 if his face is in full view, and much more if it isn't.
    static float Hidden(const Player& man, Vec3 lens)
    {
        constexpr float threeQuarters = 45;
        const PlayerHeadYawToCamera* gaze = man.GetBelow<PlayerHeadYawToCamera>();
        if (!gaze)
            return 0;
        const PlayerHeadYawToCamera::Face face = gaze->FaceToward(lens);
        float hidden = std::max(Angle(face.ahead, lens - face.features.front()) - threeQuarters, 0.0f) / 10;
        for (const Vec3 feature : face.features)
            for (const Hit& hit : Physics::RaycastAll(lens, feature - lens, Distance(lens, feature) - 0.03f))
                if (hit.collider->Name() != "head") {
                    ++hidden;
                    break;
                }
        return hidden;
    }

    DESCRIBE(DreamLens, Component, (distance, fieldOfView, sky, pitches, yaws), (Place))
};

}
