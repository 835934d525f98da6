// What objects do with the materials and renderers on them.
#include "engine/maths/Curve.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/particles/ParticleRenderer.h"
#include "engine/system/Reset.h"
#include "framework/Framework.h"
#include "framework/wiring/Materials.h"

namespace framework {

/// Toolbox: Changes a number of a material as time goes by.
class MaterialPropertyAnimator : public Component
{
public:
    int materialIndex = 0;
    bool tweenSharedMaterial = false;
    std::string propertyName = "_Shininess";
    Curve valueByTime{{0, 0}, {3, 1}};
    bool ignoreTimeScale = false; ///< Then the time of the scene counts, else that of the game.

    Material* TargetMaterial() const
    {
        const Ref<Renderer> renderer = Get<Renderer>();
        if (!renderer)
            return nullptr;
        const auto& materials = tweenSharedMaterial ? renderer->SharedMaterials() : renderer->OwnMaterials();
        const bool exists = materialIndex >= 0 && materialIndex < static_cast<int>(materials.size());
        return exists ? materials[materialIndex].Get() : nullptr;
    }

    void OnFrame() override
    {
        if (Material* material = TargetMaterial())
            material->Float(
                propertyName, valueByTime.Evaluate(ignoreTimeScale ? Time::SceneTime() : Time::Now()));
    }

    DESCRIBE(MaterialPropertyAnimator, Component,
        (materialIndex, tweenSharedMaterial, propertyName, valueByTime, ignoreTimeScale), (TargetMaterial))
};

/// Toolbox: Has its object drawn earlier or later than others.
class OverrideRenderQueue : public Component
{
public:
    int renderQueue = 3001; ///< Solid things have 2000, see-through ones 3000.
    bool useSharedMaterial = false;

    void SetRenderQueue()
    {
        if (Material* material = MaterialOf(Get<Renderer>(), useSharedMaterial))
            material->RenderQueue(renderQueue);
    }
    void LogRenderQueue() const
    {
        if (const Material* material = Get<Renderer>()->SharedMaterial())
            Log::Info(this, "{0}.renderQueue = {1}", material->Name(), material->RenderQueue());
    }

    void OnStart() override { SetRenderQueue(); }

    DESCRIBE(
        OverrideRenderQueue, Component, (renderQueue, useSharedMaterial), (SetRenderQueue, LogRenderQueue))
};

/// Toolbox: Lets renderers flicker, as on something that was just hit.
class RenderersFlasher : public Component
{
public:
    float visibleTime = 0.1f;
    float invisibleTime = 0.03f;
    Ref<Transform> renderersRoot;
    std::vector<Ref<Renderer>> renderers; ///< All below the root but particles, if none are named.
    bool playOnAwake = false;

    float VisibleTime() const { return visibleTime; }
    void VisibleTime(float value) { visibleTime = value; }
    float InvisibleTime() const { return invisibleTime; }
    void InvisibleTime(float value) { invisibleTime = value; }

    void Flash()
    {
        if (!IsRunning("FlashLoop"))
            StartRoutine("FlashLoop", FlashLoop());
    }
    void Stop()
    {
        StopRoutine("FlashLoop");
        Show(true);
    }

    void OnCreate() override
    {
        if (renderersRoot && renderers.empty())
            renderersRoot->object->EachBelow<Renderer>([this](Renderer& renderer) {
                if (!renderer.As<ParticleRenderer>())
                    renderers.push_back(&renderer);
            });
    }
    void OnEnable() override
    {
        if (playOnAwake)
            Flash();
    }

private:
    void Show(bool value)
    {
        for (const Ref<Renderer>& renderer : renderers)
            if (renderer)
                renderer->Enabled(value);
    }
    Routine FlashLoop()
    {
        for (;;) {
            Show(false);
            co_await Seconds(invisibleTime);
            Show(true);
            co_await Seconds(visibleTime);
        }
    }

    DESCRIBE(RenderersFlasher, Component, (visibleTime, invisibleTime, renderersRoot, renderers, playOnAwake),
        ((void(float))VisibleTime, (void(float))InvisibleTime, Flash, Stop))
};

/// Toolbox: Keeps copies of materials that a group of objects shares, so that a change to one of them reaches
/// the whole group and nobody else.
class RuntimeSharedMaterialsStorage : public Component
{
public:
    static RuntimeSharedMaterialsStorage& GlobalInstance()
    {
        if (!globalInstance) {
            SceneObject* host = SceneObject::Make("Global Runtime Shared Materials Storage");
            KeepAcrossLoads(host);
            globalInstance = host->Add<RuntimeSharedMaterialsStorage>();
        }
        return *globalInstance;
    }
    /// A copy stays as it is.
    Material* GetRuntimeMaterial(Material* material)
    {
        for (const auto& [origin, copy] : copies)
            if (copy == material || origin == material)
                return copy;
        return copies.emplace_back(material, Copy(material, "RUNTIME " + material->Name())).second;
    }

private:
    static inline Ref<RuntimeSharedMaterialsStorage> globalInstance;
    static inline ResetAtStart reset{[] { globalInstance = nullptr; }};
    std::vector<std::pair<Ref<Material>, Ref<Material>>> copies; ///< By their origins.

    DESCRIBE(RuntimeSharedMaterialsStorage, Component, ())
};

/// Toolbox: Gives its renderer the shared copy of a material, and goes.
class RuntimeSharedMaterial : public Component
{
public:
    int materialIndex = 0;
    bool findStorageInParent = false;
    Ref<RuntimeSharedMaterialsStorage> storage; ///< That of the whole game, if there is none.
    bool logInfo = false;

    void OnAuthored() override { storage = GetAbove<RuntimeSharedMaterialsStorage>(); }
    void OnCreate() override
    {
        if (const Ref<Renderer> renderer = Get<Renderer>())
            Share(*renderer);
        Destroy(this);
    }

private:
    void Share(Renderer& renderer)
    {
        std::vector<Ref<Material>> materials = renderer.SharedMaterials();
        if (materialIndex < 0 || materialIndex >= static_cast<int>(materials.size()) ||
            !materials[materialIndex])
            return;
        if (findStorageInParent) {
            storage = GetAbove<RuntimeSharedMaterialsStorage>();
            if (logInfo)
                Log::Info(this, "{0} found storage in parent: {1}", Name(), storage);
        }
        auto& used = storage ? *storage : RuntimeSharedMaterialsStorage::GlobalInstance();
        materials[materialIndex] = used.GetRuntimeMaterial(materials[materialIndex]);
        renderer.SharedMaterials(std::move(materials));
    }

    DESCRIBE(RuntimeSharedMaterial, Component, (materialIndex, findStorageInParent, storage, logInfo))
};

}
