#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace engine {
class AnimationController;
class Animator;
class Material;
class MeshRenderer;
}

namespace game {

class Player;

/// Shows on the man's face how he is: by itself, or with the eyes and the mouth that somebody asks for.
class PlayerFaceController : public Component
{
public:
    // The states of the animators have the same names.
    enum class EyesType
    {
        Open,
        Close,
        Exhausted,
        Effort,
        Boring,
        Wave,
        Eddy,
        Smile
    };
    enum class MouthType
    {
        Happy,
        Effort,
        Upset,
        Sad,
        Snore,
        Smile,
        Close,
        Talk,
        Kiss,
        Wow,
        Wry,
        Amazed,
        Snicker
    };

    Ref<Animator> anim;
    Ref<Player> player; ///< None: the one it is part of.
    Ref<BoolBehaviour> isSnoozing;
    Ref<NumberBehaviour> storyEnergy;
    float missionEndingFaceDelay = 1;
    int eyesOverrideLayerIndex = 2, mouthOverrideLayerIndex = 3;
    bool controlManually = false;
    EyesType currentEyeType = EyesType::Open;
    MouthType currentMouthType = MouthType::Happy;
    Ref<AnimationController> animManually; ///< Eyes on its first layer, the mouth on its second.
    Ref<Transform> eyesMeshRoot;
    Ref<Material> eyesMaterial;
    std::vector<Ref<MeshRenderer>> eyesMeshes;

    void SetEyesOverrideForDuration(EyesType eyeType, float duration);
    void SetMouthOverrideForDuration(MouthType mouthType, float duration);
    /// Somebody has asked him to.
    bool OpensEyesOnRequest() const;
    Material* EyesMaterial() const { return eyesMaterial; }
    void EyesMaterial(Material* value);

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void UpdateMissionEndingFace();
    void ControlManually();
    void ControlAutomatically();
    Routine Override(std::string_view state, int layer, float duration);

    Ref<AnimationController> animDefault;
    float missionProgressFullTimeElapsed = 0;

    DESCRIBE(PlayerFaceController, Component,
        (anim, player, isSnoozing, storyEnergy, missionEndingFaceDelay, eyesOverrideLayerIndex,
            mouthOverrideLayerIndex, controlManually, currentEyeType, currentMouthType, animManually,
            eyesMeshRoot, eyesMaterial, eyesMeshes),
        ((void(Material*))EyesMaterial))
};
DESCRIBE_ENUM(PlayerFaceController::EyesType, Open, Close, Exhausted, Effort, Boring, Wave, Eddy, Smile)
DESCRIBE_ENUM(PlayerFaceController::MouthType, Happy, Effort, Upset, Sad, Snore, Smile, Close, Talk, Kiss,
    Wow, Wry, Amazed, Snicker)

}
