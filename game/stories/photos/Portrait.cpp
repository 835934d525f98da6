#include "engine/data/ProjectSettings.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderers.h"
#include "game/camera/rigs/ClearView.h"
#include "game/camera/sight/HisSkin.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/player/Player.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/photos/ArmsAside.h"

namespace game {

/// While the rig beside it is in play he looks into the lens, and a lamp from the camera's side lights his
/// face, which would be murky at night. Nor does anything show through what hides it, as a ghost. Where he is
/// left out, nothing of him is drawn.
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
        if (camera != Camera::Main() || !man)
            return;
        if (share <= 0) {
            craned = 0;
            return;
        }
        gaze = man->GetBelow<PlayerHeadYawToCamera>();
        if (!gaze)
            return;
        HideSilhouettes();
        const Ref<ClearView> view = Get<ClearView>();
        if (view && view->IsWithoutHim() && share >= 1) // When the view goes back to the room, he is there.
            man->object->EachBelow<Renderer>([this](Renderer& part) {
                if (!Renderers::IsHidden(part)) {
                    Renderers::Hide(part, true);
                    leftOut.emplace_back(&part);
                }
            });
        const Vec3 eye = camera->transform->Position();
        gaze->LookInto(eye, share);
        arms.Untangle(*man, eye);
        arms.ShowSoles(*man, eye);
        arms.HideLooseHands(*man, eye);
        arms.Ease(share);
        CraneHisNeck(*man, eye, share);
        if (!lamp)
            return;
        const Vec3 face = gaze->FaceToward(eye).features.back();
        lamp->transform->Position(
            face + (eye - face).Normalized() * lampDistance + camera->transform->Rotation() * lampOffset);
        lamp->Intensity(lampIntensity * share);
    }
    /// Little by little, for as long as the view lasts. His skin is bent seldom, as that takes a while.
    void CraneHisNeck(const Player& man, Vec3 eye, float share)
    {
        constexpr float apart = 0.5f, sluggish = 0.3f;
        if (Time::Now() > lookedAt + apart || Time::Now() < lookedAt) {
            lookedAt = Time::Now();
            farToCrane = HisSkin(man, eye).FarToCrane();
        }
        craned = Lerp(craned, farToCrane, 1 - std::exp(-Time::Delta() / sluggish));
        gaze->Crane(eye, craned * share);
    }
    void Relax(Camera* camera)
    {
        if (camera != Camera::Main())
            return;
        if (gaze)
            gaze->LookAway();
        gaze = nullptr;
        arms.PutBack();
        for (SceneObject* part : silhouettes)
            if (part)
                part->Layer(SeeThroughEffect::ShadowSeeThroughLayer());
        silhouettes.clear();
        for (Renderer* part : leftOut)
            if (part)
                Renderers::Hide(*part, false);
        leftOut.clear();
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
    ArmsAside arms;
    float lookedAt = 0, farToCrane = 0, craned = 0;
    std::vector<Ref<SceneObject>> silhouettes;
    std::vector<Ref<Renderer>> leftOut;

    DESCRIBE(Portrait, Component, (lamp, lampIntensity, lampDistance, lampOffset))
};

}
