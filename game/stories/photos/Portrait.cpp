#include "engine/data/ProjectSettings.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderers.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/player/Player.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

/// While the rig beside it is in play he looks into the lens, as does what else has a face, and a lamp from
/// the camera's side lights his, which would be murky at night. Nor does anything show through what hides it,
/// as a ghost.
class Portrait : public Component
{
public:
    using Requires = Classes<CameraRig>;

    Ref<Light> lamp;
    float lampIntensity = 1;
    float lampDistance = 0.9f;   ///< From his face.
    Vec3 lampOffset{0.5f, 0, 0}; ///< As the camera sees it.

    void OnEnable() override
    {
        Camera::BeforeDrawing.Add(this, &Portrait::Pose);
        Camera::AfterDrawing.Add(this, &Portrait::Relax);
    }
    void OnDisable() override
    {
        Camera::BeforeDrawing.Remove(this, &Portrait::Pose);
        Camera::AfterDrawing.Remove(this, &Portrait::Relax);
    }

private:
    void Pose(Camera* camera)
    {
        const Player* man = Player::Instance();
        const float share = Get<CameraRig>()->Weight();
        if (camera != Camera::Main() || !man || share <= 0)
            return;
        gaze = man->GetBelow<PlayerHeadYawToCamera>();
        if (!gaze)
            return;
        HideSilhouettes();
        const Vec3 eye = camera->transform->Position();
        gaze->LookInto(eye, share);
        if (Get<GameEntitiesFocusCameraRig>()) // What the story sets up looks where it should.
            for (KnownByFront* other : Scenes::FindAll<KnownByFront>()) {
                other->TurnTo(eye, share);
                turned.emplace_back(other);
            }
        if (!lamp)
            return;
        const Vec3 face = gaze->FaceToward(eye).features.back();
        lamp->transform->Position(
            face + (eye - face).Normalized() * lampDistance + camera->transform->Rotation() * lampOffset);
        lamp->Intensity(lampIntensity * share);
    }
    void Relax(Camera* camera)
    {
        if (camera != Camera::Main())
            return;
        if (gaze)
            gaze->LookAway();
        gaze = nullptr;
        for (SceneObject* part : silhouettes)
            if (part)
                part->Layer(SeeThroughEffect::ShadowSeeThroughLayer());
        silhouettes.clear();
        for (KnownByFront* other : std::exchange(turned, {}))
            if (other)
                other->TurnBack();
        if (lamp)
            lamp->Intensity(0);
    }
    void HideSilhouettes()
    {
        for (const Renderer* renderer : Renderers::All())
            if (renderer->object->Layer() == SeeThroughEffect::ShadowSeeThroughLayer())
                silhouettes.emplace_back(renderer->object);
        for (SceneObject* part : silhouettes)
            part->Layer(ProjectSettings::Current().Layer("Player"));
    }

    Ref<PlayerHeadYawToCamera> gaze;
    std::vector<Ref<SceneObject>> silhouettes;
    std::vector<Ref<KnownByFront>> turned;

    DESCRIBE(Portrait, Component, (lamp, lampIntensity, lampDistance, lampOffset))
};

}
