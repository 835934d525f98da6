// What scenes put on and around the game's camera.
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/saves/SavableAssets.h"
#include "framework/values/ScreenNumberSync.h"
#include "game/camera/GameCamera.h"

namespace game {

/// Toolbox: A number of the game's camera.
class GameCameraNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        Distance = 0,
        HasControlInput = 1,
        Controllable = 2
    };
    NumberType numberType = NumberType::Distance;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    // The two flags come out as 0 or 1, so only the distance needs a wider scale.
    float MaxValueAsFloat() const override { return numberType == NumberType::Distance ? 100 : 1; }

protected:
    float SyncValue() const override
    {
        const GameCamera* camera = GameCamera::Instance();
        switch (numberType) {
        case NumberType::Distance:
            // Without a camera or its blender the distance reads as 8, while the two flags below
            // read as 0.
            return camera && camera->RigsBlender() ? camera->RigsBlender()->Distance() : 8;
        case NumberType::HasControlInput:
            return camera && camera->HasControlInput();
        case NumberType::Controllable:
            return camera && camera->Controllable();
        }
        return 0;
    }

private:
    DESCRIBE(GameCameraNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(GameCameraNumberSync::NumberType, Distance, HasControlInput, Controllable)

/// Fades the rig beside it in and out.
class CameraRigTransitionWidget : public TransitionWidget
{
public:
    struct GameCameraRigsBlenderSettings
    {
        /// The rig comes into play with the first of its weight, and leaves with the last.
        bool autoAdd = true;
        // Works apart from autoAdd: a rig that other code has added is taken out as well.
        bool removeOnDisable = true;

        DESCRIBE(GameCameraRigsBlenderSettings, void, (autoAdd, removeOnDisable))
    };
    float weightIn = 1;
    float weightOut = 0;
    GameCameraRigsBlenderSettings gameCameraRigsBlenderSettings;

    float WeightIn() const { return weightIn; }
    void WeightIn(float value) { weightIn = value; }
    float WeightOut() const { return weightOut; }
    void WeightOut(float value) { weightOut = value; }
    CameraRig* MyCameraRig() const { return Get<CameraRig>(); }
    CameraRigsBlender* GameCameraRigsBlender() const
    {
        const GameCamera* camera = GameCamera::Instance();
        return camera ? camera->RigsBlender() : nullptr;
    }

    void SaveStateProperties(bool isIn) override
    {
        // Whatever weight the rig has at this moment becomes the end of the fade that is being
        // saved.
        if (const CameraRig* rig = MyCameraRig())
            (isIn ? weightIn : weightOut) = rig->Weight();
    }

    void OnDisable() override
    {
        if (CameraRigsBlender* blender = GameCameraRigsBlender();
            blender && gameCameraRigsBlenderSettings.removeOnDisable)
            blender->RemoveRig(MyCameraRig());
    }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        CameraRig* rig = MyCameraRig();
        if (!rig)
            return;
        rig->Weight(Lerp(weightOut, weightIn, progress));
        CameraRigsBlender* blender = GameCameraRigsBlender();
        if (!blender || !gameCameraRigsBlenderSettings.autoAdd)
            return;
        // The weight decides and not the progress: with a weightOut of 0.2 the rig stays in the
        // blender even when fully faded out. This runs on each update of the progress, not just
        // when the weight crosses zero.
        if (rig->Weight() > 0)
            blender->AddRig(rig);
        else
            blender->RemoveRig(rig);
    }

private:
    DESCRIBE(CameraRigTransitionWidget, TransitionWidget,
        (weightIn, weightOut, gameCameraRigsBlenderSettings), ((void(float))WeightIn, (void(float))WeightOut))
};

/// Keeps the width of the view on narrow screens, by a share that all rigs apply to their field of view.
class CameraFovScalerToKeepHorizontalView : public Component
{
public:
    Ref<SavableIntAsset> fieldOfViewPercentage;
    float aspectRatioToChangeFov = 1.777f;
    // The percentage is worked out for this angle, and rigs multiply it with their own; the width
    // is kept exactly only where the two are equal, as with the default 25 of GameCameraMovement.
    float defaultFov = 25;

    void OnFrame() override
    {
        const float narrower = std::max(aspectRatioToChangeFov / ScreenNumberSync::AspectRatio(), 1.0f);
        // The extent of a view grows with the tangent of half its angle, so the tangent is scaled
        // and not the angle. On a 4:3 screen narrower is about 1.333, which turns 25 degrees into
        // about 32.9 and gives 131 percent.
        const float fieldOfView = 2 * std::atan(narrower * std::tan(defaultFov / 2 * Radians)) * Degrees;
        // On screens that are wide enough 100 is taken directly, since truncating a result a hair
        // below it would give 99.
        const int percentage = narrower > 1 ? TruncateToInt(fieldOfView * 100 / defaultFov) : 100;
        // The percentage also serves as the fallback, so without an asset the two are equal and
        // the pointer isn't followed. Otherwise it is written only when it changes.
        if (SavableIntAsset::Get(fieldOfViewPercentage, percentage) != percentage)
            fieldOfViewPercentage->Value(percentage);
    }

private:
    DESCRIBE(CameraFovScalerToKeepHorizontalView, Component,
        (fieldOfViewPercentage, aspectRatioToChangeFov, defaultFov))
};

}
