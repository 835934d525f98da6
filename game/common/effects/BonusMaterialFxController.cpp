/*
 * Gives each renderer its own copy of the glow material and its own routine, which paints the copy
 * frame by frame and takes it off at the end. The routine and activeFxs share one FxInfo, so the
 * mark that StopFxs sets through the list reaches the running routine, which then fades out by
 * itself. StopFxsInstantly ends the routines instead and has to remove the materials in their
 * place.
 */
#include "game/common/effects/BonusMaterialFxController.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/time/Tweener.h"
#include <memory_resource>

namespace game {

// Treasures glint all day long, so what one glint took from the heap serves the next.
static std::pmr::memory_resource& GlintMemory()
{
    // It takes no lock, so glints must be made and destroyed on one thread.
    static std::pmr::unsynchronized_pool_resource memory;
    return memory;
}

/// The copy that one renderer shows while it glints.
class GlintMaterial : public Material
{
public:
    GlintMaterial()
    {
        if (spareColors.empty())
            return;
        colors = std::move(spareColors.back());
        spareColors.pop_back();
    }
    ~GlintMaterial() override
    {
        // Clearing keeps the vector's capacity, so the next glint can fill it without new memory
        // as long as its colours fit.
        colors.clear();
        spareColors.push_back(std::move(colors));
    }
    static void* operator new(size_t size) { return GlintMemory().allocate(size); }
    static void operator delete(void* memory, size_t size) { GlintMemory().deallocate(memory, size); }

private:
    static inline std::vector<std::vector<NamedColor>> spareColors;

    DESCRIBE(GlintMaterial, Material, ())
};

// If this is false when Play checks it, the glow ends and is removed; switching the renderer on
// again doesn't bring it back.
bool BonusMaterialFxController::FxInfo::IsValidToApplyFx() const
{
    return fxMaterialInstance && renderer && renderer->EnabledAndActive();
}

void BonusMaterialFxController::FxInfo::RemoveMaterial() const
{
    if (renderer)
        std::erase_if(
            renderer->materials, [this](const Ref<Material>& one) { return Same(one, fxMaterialInstance); });
    // Done even when the renderer is gone, as the copy belongs to this effect alone.
    DestroyNow(fxMaterialInstance);
}

void BonusMaterialFxController::AddFxTo(EngineObject* target)
{
    SetFxTarget(target);
    AddFxTo();
}

void BonusMaterialFxController::AddFxTo()
{
    if (!fxTarget || !fxMaterial || !object->ActiveInHierarchy())
        return;
    const auto add = [this](Renderer& renderer) {
        if (renderer.As<MeshRenderer>() || renderer.As<SkinnedMeshRenderer>())
            AddFx(renderer);
    };
    // Nothing asks whether a renderer glows already, so a second call lays a second copy on it.
    fxTarget->object->EachBelow<Renderer>(add, includeInactive);
}

void BonusMaterialFxController::StopFxs()
{
    for (const auto& fx : activeFxs)
        fx->hasStopped = true;
}

void BonusMaterialFxController::StopFxsInstantly()
{
    // Comes first, as a routine left running would go on to remove its material a second time.
    StopRoutine("Play");
    for (const auto& fx : std::exchange(activeFxs, {}))
        fx->RemoveMaterial();
}

// Lasts only until Play or FadeOut paints again, so it must come after they have run in the frame.
void BonusMaterialFxController::DimAll()
{
    for (const BonusMaterialFxController* glow : switchedOn)
        for (const auto& fx : glow->activeFxs)
            if (fx->IsValidToApplyFx())
                glow->Paint(*fx, {0, 0, 0, 0});
}

void BonusMaterialFxController::MutiplyColorGradientBy(Color color)
{
    // Calls add up: halving twice leaves a quarter. A gradient without colour keys gets one first,
    // so that there is something to multiply.
    std::vector keys(fxGradient.ColorKeys().begin(), fxGradient.ColorKeys().end());
    if (keys.empty())
        keys.emplace_back();
    for (Gradient::ColorKey& key : keys)
        key.color = key.color * color;
    fxGradient.ColorKeys(std::move(keys));
}

void BonusMaterialFxController::MutiplyColorGradientBy(ColorPaletteColor* color)
{
    if (color)
        MutiplyColorGradientBy(color->color);
}

void BonusMaterialFxController::SetSingleColorGradient(ColorPaletteColor* color)
{
    if (color)
        SetSingleColorGradient(color->color);
}

void BonusMaterialFxController::AddFx(Renderer& renderer)
{
    auto* copy = Create<GlintMaterial>(fxMaterial->Name(),
        [this](GlintMaterial& made) { CopyFields(TypeOf<Material>(), &made, fxMaterial.Get()); });
    const auto fx = std::allocate_shared<FxInfo>(
        std::pmr::polymorphic_allocator<FxInfo>(&GlintMemory()), FxInfo{&renderer, copy});
    renderer.materials.push_back(fx->fxMaterialInstance);
    activeFxs.push_back(fx);
    StartRoutine("Play", Play(fx));
}

Routine BonusMaterialFxController::Play(std::shared_ptr<FxInfo> fx)
{
    const auto goesOn = [&fx] { return !fx->hasStopped && fx->IsValidToApplyFx(); };
    do {
        float factor = colorMultiplier;
        for (Tweener pass(0, 1, fxTime, EaseType::linear); !pass.IsCompleted() && goesOn();) {
            factor = colorMultiplier;
            // With a multiplier of 2 and a fade-in of 0.5 seconds, 0.1 seconds into the pass give
            // 2 * 0.1 / 0.5 = 0.4. With a fade-in of 0 the division is never reached.
            if (pass.TimeElapsed() < colorMultiplierFadeInTime)
                factor *= pass.TimeElapsed() / colorMultiplierFadeInTime;
            const Color color = fxGradient.Evaluate(pass.Value());
            Paint(*fx, colorMultiplierIgnoreAlpha ? (color * factor).WithAlpha(color.a) : color * factor);
            co_await NextFrame();
            pass.TimeElapsed(pass.TimeElapsed() + DeltaTime());
        }
        // Marked before the fade-out, so this pass stays the last even if loop is switched on
        // meanwhile. A looping glow fades out after each pass and then begins the next.
        fx->hasStopped |= !loop;
        if (colorMultiplierFadeOutTime > 0)
            co_await FadeOut(fx, factor);
    } while (loop && goesOn());
    std::erase(activeFxs, fx);
    fx->RemoveMaterial();
}

Routine BonusMaterialFxController::FadeOut(std::shared_ptr<FxInfo> fx, float factor)
{
    const Color color = fxGradient.Evaluate(1);
    // From a factor of 2 over 1 second, 0.25 seconds leave 1.5. It breaks off early if the
    // renderer or the copy is no longer usable.
    Tweener fade(factor, 0, colorMultiplierFadeOutTime, EaseType::linear);
    while (!fade.IsCompleted() && fx->IsValidToApplyFx()) {
        co_await NextFrame();
        fade.TimeElapsed(fade.TimeElapsed() + DeltaTime());
        Paint(*fx, color * fade.Value());
    }
}

void BonusMaterialFxController::Paint(const FxInfo& fx, Color color) const
{
    SetColorFallbackToMain(fx.fxMaterialInstance, materialColorName, color);
}

}
