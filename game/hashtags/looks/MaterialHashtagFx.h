#pragma once
#include "engine/maths/Curve.h"
#include "framework/wiring/agents/Agent.h"
#include "game/hashtags/looks/MaterialHashtag.h"

namespace game {

class GameEntity;
class HashtagContainer;

/// Toolbox: Lets a prop flash or glow for a while, by a material hashtag of its own whose colour runs through
/// a gradient.
class MaterialHashtagFx : public AgentBehaviour<GameEntity>
{
public:
    Ref<Material> fxMaterial;
    MaterialHashtag::ChangeMethod changeMethod = MaterialHashtag::ChangeMethod::Replace;
    float fxTime = 1; ///< Seconds of one pass through the gradient.
    bool loop = false;
    std::string materialColorName; ///< Empty: the main colour.
    Gradient fxGradient;
    float colorMultiplier = 1;
    float colorMultiplierFadeInTime = 0;  ///< At the start of each pass,
    float colorMultiplierFadeOutTime = 0; ///< and after it.

    bool IsPlaying() const { return playingMaterialHashtag; }
    float ColorMultiplier() const { return colorMultiplier; }
    void ColorMultiplier(float value) { colorMultiplier = std::max(value, 0.0f); }
    bool Loop() const { return loop; }
    void Loop(bool value) { loop = value; }
    float FxTime() const { return fxTime; }
    void FxTime(float value) { fxTime = std::max(value, 0.0f); }
    void SetSingleColorGradient(Color color) { fxGradient = Gradient({{color, 0}}, {{color.a, 0}}); }
    void SetSingleColorFadeOutGradient(Color color)
    {
        fxGradient = Gradient({{color, 0}, {color, 1}}, {{color.a, 0}, {0, 1}});
    }

    /// A prop, or any object or component of one.
    void PlayFxTo(EngineObject* target);
    void PlayFx();
    /// It fades out.
    void StopFx() { hasStopped = true; }
    void StopFxInstantly();

    void OnDisable() override { StopFxInstantly(); }

private:
    void OnActorChanged(Ref<GameEntity> previous) override;
    Routine DoPlayFx(Ref<Material> material);

    Ref<MaterialHashtag> playingMaterialHashtag;
    Ref<HashtagContainer> playedOn;
    bool hasStopped = false;

    DESCRIBE(MaterialHashtagFx, AgentBehaviour<GameEntity>,
        (fxMaterial, changeMethod, fxTime, loop, materialColorName, fxGradient, colorMultiplier,
            colorMultiplierFadeInTime, colorMultiplierFadeOutTime),
        (IsPlaying, (void(float))ColorMultiplier, (void(bool))Loop, (void(float))FxTime,
            SetSingleColorGradient, SetSingleColorFadeOutGradient, PlayFxTo, PlayFx, StopFx, StopFxInstantly))
};

}
