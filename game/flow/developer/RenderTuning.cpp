// Aids for trying out how the game is drawn.
#include "engine/rendering/Quality.h"
#include "engine/rendering/ReflectionProbe.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/agents/Agent.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Hands settings of the drawing over to numbers, which sliders can then change.
class RenderPipelineAdjuster : public Component
{
public:
    // Pairs one feature of the renderer with the switch that governs it; either may be left empty.
    struct RenderFeatureSettings
    {
        Ref<RenderFeature> renderFeature;
        Ref<BoolBehaviour> active;

        DESCRIBE(RenderFeatureSettings, void, (renderFeature, active))
    };

    Ref<RenderSettings> pipelineAsset;
    Ref<BoolBehaviour> hdr;
    Ref<FloatBehaviour> shadowDistance;
    Ref<IntBehaviour> gradingMode, luteSize;
    Ref<RendererSettings> rendererData;
    Ref<IntBehaviour> renderingMode;
    std::vector<RenderFeatureSettings> allRenderFeatureSettings;

    // Takes the present settings into the numbers first. Otherwise OnFrame would write whatever
    // the numbers held before over them.
    void OnEnable() override
    {
        EachPair([](auto& number, auto& setting) { number->Value(setting); });
    }
    // From then on the numbers rule: a shadow distance number moved to 80 is written at the next
    // frame, and a change made to the setting elsewhere is overwritten.
    void OnFrame() override
    {
        EachPair([](auto& number, auto& setting) { setting = number->Value(); });
    }

private:
    // The one list of which number belongs to which setting, used in both directions, so a new
    // pair needs adding only here. The visitor gets references and decides which side is written.
    template<class Visit>
    void EachPair(const Visit& visit)
    {
        const auto pair = [&visit](auto& number, auto& setting) {
            // A setting without a number is never touched.
            if (number)
                visit(number, setting);
        };
        if (pipelineAsset) {
            pair(hdr, pipelineAsset->hdr);
            pair(shadowDistance, pipelineAsset->shadowDistance);
            pair(gradingMode, pipelineAsset->gradingMode);
            pair(luteSize, pipelineAsset->gradingTableSize);
        }
        if (rendererData)
            pair(renderingMode, rendererData->mode);
        // Each feature is checked by itself, so an empty entry doesn't stop the rest.
        for (RenderFeatureSettings& feature : allRenderFeatureSettings)
            if (feature.renderFeature)
                pair(feature.active, feature.renderFeature->isActive);
    }

    DESCRIBE(RenderPipelineAdjuster, Component,
        (pipelineAsset, hdr, shadowDistance, gradingMode, luteSize, rendererData, renderingMode,
            allRenderFeatureSettings))
};

/// Toolbox: Lets buttons say how often a probe looks around.
class ReflectionProbeAgent : public AgentBehaviour<ReflectionProbe>
{
public:
    void SetTypeToRealtime() { Set(ReflectionProbeMode::Realtime); }
    void SetTypeToCustom() { Set(ReflectionProbeMode::Custom); }
    void SetTypeToBaked() { Set(ReflectionProbeMode::Baked); }

private:
    void Set(ReflectionProbeMode mode)
    {
        // Without a probe to act on, the call does nothing.
        if (ReflectionProbe* probe = Actor())
            probe->Mode(mode);
    }

    DESCRIBE(ReflectionProbeAgent, AgentBehaviour<ReflectionProbe>, (),
        (SetTypeToRealtime, SetTypeToCustom, SetTypeToBaked))
};

}
