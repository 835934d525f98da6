#include "engine/rendering/Camera.h"
#include "engine/rendering/Environment.h"
#include "engine/rendering/Light.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/common/effects/BonusMaterialFxController.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/player/Player.h"
#include "game/player/PlayerDummy.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/photos/DreamFigure.h"

namespace game {

/// For the moment in which a photograph is taken he looks into the lens, as does what else has a face, and
/// whatever stands between it and them isn't drawn; but he stays in whatever shape he is. In the dark there
/// is a flash.
class PhotoPose : public Component
{
public:
    std::vector<Ref<Camera>> lenses;
    Ref<GameEntitiesFocusCameraRig> tripod; ///< It knows what the picture is about.
    Ref<Camera> dreamLens;                  ///< For it, that is the figures of the dream.
    Ref<Light> flash;
    float flashIntensity = 9;
    ClampRangeFloat flashByAmbientLight{{0.3f, 0.68f}}; ///< From its full strength to none.

    void OnEnable() override
    {
        Camera::BeforeDrawing.Add(this, &PhotoPose::Pose);
        Camera::AfterDrawing.Add(this, &PhotoPose::Relax);
    }
    void OnDisable() override
    {
        Camera::BeforeDrawing.Remove(this, &PhotoPose::Pose);
        Camera::AfterDrawing.Remove(this, &PhotoPose::Relax);
    }

private:
    void Pose(Camera* camera)
    {
        const Player* man = Player::Instance();
        if (!man || !man->Entities().Head() || !std::ranges::count(lenses, Ref(camera)))
            return;
        viewer = camera;
        lens = camera->transform->Position();
        subjects = tripod && camera != dreamLens.Get() ? tripod->gameEntities : FiguresOfDream();
        BonusMaterialFxController::DimAll();
        gaze = man->GetBelow<PlayerHeadYawToCamera>();
        if (gaze) {
            gaze->LookInto(lens);
            const PlayerHeadYawToCamera::Face face = gaze->FaceToward(lens);
            for (const std::span<const Vec3> parts : {std::span<const Vec3>(face.skin), {face.bulk}})
                for (const Vec3 part : parts)
                    ClearTheWay(part, *man->Entities().Head());
        }
        if (flash)
            flash->Intensity(flashIntensity *
                FlashShareAt(Distance(lens, man->Entities().Head()->transform->Position())) *
                (1 - flashByAmbientLight.InverseLerp(Environment::Current()->ambientEquator.g)));
        for (GameEntity* subject : subjects)
            if (subject && !subject->GetAbove<Player>())
                Present(*subject);
        for (const PlayerDummy* copy : Scenes::FindAll<PlayerDummy>())
            aside.Add(*copy->object); // Nobody wonders which of the two is him.
    }
    /// From near it would burn his face out, and from afar he would stay in the dark.
    static float FlashShareAt(float distance)
    {
        constexpr float usual = 4, most = 2;
        return std::min(distance * distance / (usual * usual), most);
    }
    static std::vector<Ref<GameEntity>> FiguresOfDream()
    {
        std::vector<Ref<GameEntity>> figures;
        for (const DreamFigure* figure : DreamFigure::All())
            if (const Ref<GameEntity> thing = figure->GetBelow<GameEntity>())
                figures.push_back(thing);
        return figures;
    }
    void Present(GameEntity& subject)
    {
        ClearTheWay(subject.GetCachedBoundsSafely().center, subject);
        for (const Vec3 spot : Scenery::SpotsOfFace(subject, lens))
            ClearTheWay(spot, subject);
        if (const Ref<KnownByFront> front = subject.Get<KnownByFront>()) {
            front->TurnTo(lens);
            turned.push_back(front);
        }
    }
    void ClearTheWay(Vec3 point, const GameEntity& subject)
    {
        std::vector<SceneObject*> before;
        Scenery::FindAllBefore(point, subject, lens, before);
        for (SceneObject* whole : before)
            if (GameEntity* thing = whole->Get<GameEntity>())
                aside.AddPileOf(*thing, subjects);
            else
                aside.Add(*whole);
    }
    void Relax(Camera* camera)
    {
        if (viewer != camera) // A mirror in the picture has been drawn first.
            return;
        viewer = nullptr;
        if (gaze)
            gaze->LookAway();
        gaze = nullptr;
        if (flash)
            flash->Intensity(0);
        aside.PutBack();
        for (KnownByFront* front : std::exchange(turned, {}))
            if (front)
                front->TurnBack();
    }

    // Of the picture that is taken.
    Ref<Camera> viewer;
    Vec3 lens;
    std::vector<Ref<GameEntity>> subjects; ///< What it is about.
    Ref<PlayerHeadYawToCamera> gaze;
    OutOfPicture aside;
    std::vector<Ref<KnownByFront>> turned;

    DESCRIBE(PhotoPose, Component, (lenses, tripod, dreamLens, flash, flashIntensity, flashByAmbientLight))
};

}
