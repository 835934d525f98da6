// Small components by which scenes change shadows, cameras and shapes.
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "framework/wiring/agents/Agent.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Lets scenes choose the shadows of the light beside it.
class LightFunctions : public Component
{
public:
    Light* MyLight() const { return Get<Light>(); }
    // The numbers 0, 1 and 2 must match the values of LightShadows, as they are cast to it.
    void SetShadowTypeNone() { SetShadowTypeByInt(0); }
    void SetShadowTypeHard() { SetShadowTypeByInt(1); }
    void SetShadowTypeSoft() { SetShadowTypeByInt(2); }
    // Rounds to the nearest kind, so 1.6 gives 2, soft.
    void SetShadowTypeByFloat(float type) { SetShadowTypeByInt(RoundToInt(type)); }
    void SetShadowTypeByInt(int type)
    {
        // The clamp keeps the cast within the three kinds: -3 becomes 0, none, and 7 becomes 2,
        // soft. Without a light beside it nothing happens.
        if (Light* light = MyLight())
            light->Shadows(static_cast<LightShadows>(Clamp(type, 0, 2)));
    }

    DESCRIBE(LightFunctions, Component, (),
        (SetShadowTypeNone, SetShadowTypeHard, SetShadowTypeSoft, SetShadowTypeByFloat, SetShadowTypeByInt))
};

/// Toolbox: Says for all renderers on its object and below whether they cast shadows.
class SetChildrenShadowCastingMode : public Component
{
public:
    // Also remembers the last mode set by a call, so enabling it again applies that one and not
    // the one it began with.
    ShadowCasting shadowCastingMode = ShadowCasting::Off;
    bool includeInactive = true;
    bool setOnAwake = true; ///< Whenever it is enabled.

    void SetShadowCastingMode() { Apply(shadowCastingMode); }
    void SetShadowCastingModeToOff() { Apply(ShadowCasting::Off); }
    void SetShadowCastingModeToOn() { Apply(ShadowCasting::On); }
    void SetShadowCastingModeToTowSided() { Apply(ShadowCasting::TwoSided); }
    void SetShadowCastingModeToTowShadowsOnly() { Apply(ShadowCasting::ShadowsOnly); }

    // Runs at every enabling, not just the first, so modes that single renderers were given
    // meanwhile are overwritten.
    void OnEnable() override
    {
        if (setOnAwake)
            SetShadowCastingMode();
    }

private:
    // Reaches the renderers that are there now; one added later keeps its own mode until the next
    // call.
    void Apply(ShadowCasting mode)
    {
        shadowCastingMode = mode;
        object->EachBelow<Renderer>([mode](Renderer& renderer) { renderer.Shadows(mode); }, includeInactive);
    }

    DESCRIBE(SetChildrenShadowCastingMode, Component, (shadowCastingMode, includeInactive, setOnAwake),
        (SetShadowCastingMode, SetShadowCastingModeToOff, SetShadowCastingModeToOn,
            SetShadowCastingModeToTowSided, SetShadowCastingModeToTowShadowsOnly))
};

/// Toolbox: While it is enabled, the camera beside it draws over the main one.
class AddToCameraStack : public Component
{
public:
    void OnEnable() override
    {
        // Kept, so that OnDisable takes the camera off the same stack even if another camera is
        // the main one by then. Without a camera beside it there is no host, and only the warning
        // follows.
        host = Get<Camera>() ? Camera::Main() : nullptr;
        if (host)
            host->overlays.push_back(Get<Camera>());
        else
            Log::Warning(this, "Failed to add camera in ({0}) to camera stack.", *object);
    }
    void OnDisable() override
    {
        if (!host)
            return;
        // Searched for by identity, as its place shifts when others before it leave the stack. If
        // it is gone already, nothing is erased.
        if (const auto own = std::ranges::find(host->overlays, Get<Camera>().Get(), &Ref<Camera>::Get);
            own != host->overlays.end())
            host->overlays.erase(own);
    }

private:
    Ref<Camera> host;

    DESCRIBE(AddToCameraStack, Component, ())
};

/// Toolbox: Lets scenes say how a camera wishes to be drawn.
class PipelineCameraDataAgent : public AgentBehaviour<Camera>
{
public:
    void SetAntialiasingToNone() { SetAntialiasing(Antialiasing::None); }
    void SetAntialiasingToFast() { SetAntialiasing(Antialiasing::Fxaa); }
    void SetAntialiasingToSubpixel() { SetAntialiasing(Antialiasing::Smaa); }
    // Like the antialiasing setters, it does nothing while there is no actor.
    void SetRenderer(int index)
    {
        if (actor)
            actor->rendererIndex = index;
    }

private:
    void SetAntialiasing(Antialiasing kind)
    {
        if (actor)
            actor->antialiasing = kind;
    }

    DESCRIBE(PipelineCameraDataAgent, AgentBehaviour<Camera>, (),
        (SetAntialiasingToNone, SetAntialiasingToFast, SetAntialiasingToSubpixel, SetRenderer))
};

/// Toolbox: Lets scenes weigh one blend shape of a mesh.
class SetBlendShapeProperty : public Component
{
public:
    Ref<SkinnedMeshRenderer> targetSkinnedMeshRenderer;
    int targetIndex = 0;

    void SetTargetBlendShapeWeight(float value)
    {
        // A negative index is passed over, so it can stand for no shape. The weight is handed on
        // as it comes, without a clamp.
        if (targetSkinnedMeshRenderer && targetIndex >= 0)
            targetSkinnedMeshRenderer->ShapeWeight(targetIndex, value);
    }

    DESCRIBE(SetBlendShapeProperty, Component, (targetSkinnedMeshRenderer, targetIndex),
        (SetTargetBlendShapeWeight))
};

}
