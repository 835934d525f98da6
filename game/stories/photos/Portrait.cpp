#include "engine/data/ProjectSettings.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderers.h"
#include "game/camera/rigs/ClearView.h"
#include "game/camera/sight/HisSkin.h"
#include "game/camera/sight/MustSee.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerFaceController.h"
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
        HoldHisHeadUp();
    }

private:
    void Pose(Camera* camera)
    {
        const Player* man = Player::Instance();
        const float share = Get<CameraRig>()->Weight();
        if (camera != Camera::Main() || !man)
            return;
        if (share <= 0)
            return HoldHisHeadUp();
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
        LetHisHeadSink(*man, eye);
        gaze->GoLimp(sunk);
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
    void HoldHisHeadUp()
    {
        craned = 0;
        const Player* man = Player::Instance();
        if (std::exchange(sunk, 0.0f) > 0 && man)
            if (const Ref<PlayerHeadYawToCamera> his = man->GetBelow<PlayerHeadYawToCamera>())
                his->GoLimp(0);
    }
    /// Asleep in a result he holds it up no longer, if it then hides nothing, and his face stays free.
    void LetHisHeadSink(const Player& man, Vec3 eye)
    {
        constexpr float apart = 0.5f, sluggish = 0.4f;
        if (Time::Now() > triedAt + apart || Time::Now() < triedAt) {
            triedAt = Time::Now();
            farToSink = SleepsOnGround(man) ? FarToSink(man, eye) : 0;
        }
        sunk = Lerp(sunk, farToSink, 1 - std::exp(-Time::Delta() / sluggish));
    }
    float FarToSink(const Player& man, Vec3 eye) const
    {
        constexpr float step = 0.1f, least = 0.5f; // By less he would still seem to hold it up.
        gaze->GoLimp(0);
        const PlayerHeadYawToCamera::Face upright = gaze->FaceToward(eye);
        if (upright.bulk[1].y < upright.bulk[0].y) // It lies on his cap.
            return 0;
        const float usual = FaultsOfHead(man, eye, 0);
        float far = 1;
        while (far >= least && FaultsOfHead(man, eye, far) > usual)
            far -= step;
        far -= far < 1 ? step : 0; // Not right at what is in the way.
        return far < least ? 0 : far;
    }
    static bool SleepsOnGround(const Player& man)
    {
        constexpr float flat = 0.7f;
        const PlayerBody* body = man.Body();
        return GameDirector::InstanceCurrentStateType() == GameDirectorStateType::MissionComplete && body &&
            body->chestRigidbody && man.Face() && man.Face()->HasEyesShut() &&
            body->GetGroundStickyInfo(body->chestRigidbody->Position()).normal.y > flat;
    }
    /// Where it has sunk so far: what covers his face, limbs in it, and how far it is before or behind what
    /// the card is about.
    float FaultsOfHead(const Player& man, Vec3 eye, float limp) const
    {
        constexpr float worthOfFace = 10, radius = 0.18f;
        gaze->GoLimp(limp);
        const PlayerHeadYawToCamera::Face face = gaze->FaceToward(eye);
        const Ref<ClearView> view = Get<ClearView>();
        const auto isOpen = [&](Vec3 way) { // No paper is there.
            const Vec3 spot = Camera::Main()->WorldToViewport(eye + way);
            return !view || view->OpenArea().Contains(spot.XY());
        };
        float faults = ArmsAside::AgainstHead(man, face, eye) +
            worthOfFace * Scenery::ShareOfFaceCovered(*PlayerEntities::HisHead(), eye, isOpen);
        for (const MustSee& named : MustSee::Of(MustSee::Wanted))
            for (const Vec3 part : face.bulk) {
                const Vec3 size = named.box.extents, way = (named.box.center - eye).Normalized();
                const float room = radius + (size.x + size.y + size.z) / 3;
                if (!named.whose->GetAbove<Player>())
                    faults += std::max(room - ProjectOnPlane(part - eye, way).Length(), 0.0f);
            }
        return faults;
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
    float triedAt = 0, farToSink = 0, sunk = 0;
    std::vector<Ref<SceneObject>> silhouettes;
    std::vector<Ref<Renderer>> leftOut;

    DESCRIBE(Portrait, Component, (lamp, lampIntensity, lampDistance, lampOffset))
};

}
