/*
 * Reads the colours of two props, mixes them and sends out three colour events. Choosing a prop
 * marks its colour as pending and restarts the update routine, which waits for the prop to be
 * painted, reads its colour, clears the mark and finally raises the mix. The marks outlive a
 * restart, so a choice made while another prop is still awaited isn't lost. Both start out
 * pending, which lets OnStart read props that were set beforehand.
 */
#include "engine/rendering/Renderer.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/maths/HsbColor.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/looks/LightHashtagFunc.h"

namespace game {

/// Tells what colour a liquid has that comes from one prop and is tinted by another.
class WaterColorMixer : public Component
{
public:
    ColorEvent onStartColorUpdated, onTinterColorUpdated, onFinalColorUpdated;
    // How far the mix goes from the base prop's colour towards the tinter's.
    float ColorProgressToTinter = 0.8f;
    // The alphas are added and capped here: 0.5 and 0.3 give 0.8, but 1 and 1 give 0.95, so even a
    // full mix stays slightly see-through.
    float maxFinalAlpha = 0.95f;
    float maxBaseColorValueOfHSV = 1;
    // The tinter may be brighter than 1, unlike the base with its default cap.
    float maxTinterColorValueOfHSV = 1.4f;
    bool logInfo = false;
    Ref<GameEntity> baseEntity, tinterEntity;

    // None leaves the colours as they are.
    GameEntity* BaseEntity() const { return baseEntity; }
    void BaseEntity(GameEntity* value) { Choose(baseEntity, value, needToUpdateStartColor); }
    GameEntity* TinterEntity() const { return tinterEntity; }
    void TinterEntity(GameEntity* value) { Choose(tinterEntity, value, needToUpdateTinterColor); }
    // Takes a component and looks up the prop it belongs to, for events that pass on a part.
    void SetBaseEntity(Component* part) { BaseEntity(GameEntity::GetFrom(part)); }
    void SetTinterEntity(Component* part) { TinterEntity(GameEntity::GetFrom(part)); }
    void UpdateColors() { RestartRoutine("UpdateColors", DoUpdateColors()); }

    void OnStart() override { UpdateColors(); }

private:
    void Choose(Ref<GameEntity>& source, GameEntity* value, bool& isPending)
    {
        // The choice is stored even when it is none, but then nothing is read again, and the last
        // colours stand.
        if (std::exchange(source, value) == value || !value)
            return;
        // Must be set before the update starts, which looks at the marks first of all.
        isPending = true;
        UpdateColors();
    }

    /// A prop has its paint only once it is initialised.
    static Routine UntilPainted(Ref<GameEntity> entity)
    {
        // Waiting ends also when the prop is gone or disabled, or the routine would hang on a prop
        // that won't initialise.
        while (entity && entity->Enabled() && !entity->HasInitialized())
            co_await FrameEnd();
    }

    Routine DoUpdateColors()
    {
        // Noted before the marks are cleared below. With nothing pending, no event is raised.
        const bool mustMix = needToUpdateStartColor || needToUpdateTinterColor;
        if (needToUpdateStartColor && baseEntity) {
            co_await UntilPainted(baseEntity);
            startColor = ColorOf(baseEntity, maxBaseColorValueOfHSV);
            // Cleared only after the wait. If the routine is restarted while waiting, the new run
            // finds the mark still set and reads the colour after all.
            needToUpdateStartColor = false;
            onStartColorUpdated.Raise(startColor);
        }
        if (needToUpdateTinterColor && tinterEntity) {
            co_await UntilPainted(tinterEntity);
            tinterColor = ColorOf(tinterEntity, maxTinterColorValueOfHSV);
            needToUpdateTinterColor = false;
            onTinterColorUpdated.Raise(tinterColor);
        }
        // Mixes with the stored colours, so changing one prop uses the other's last reading; one
        // that hasn't been read yet counts as clear.
        if (mustMix)
            onFinalColorUpdated.Raise(HsbColor::LerpColorByHsb(startColor, tinterColor, ColorProgressToTinter)
                                          .WithAlpha(std::min(maxFinalAlpha, startColor.a + tinterColor.a)));
    }

    Color ColorOf(GameEntity* entity, float brightest) const
    {
        const auto part = entity ? entity->RenderPartsInfo()->GetPartAt(0) : nullptr;
        // The prop may have gone during the wait, or have no part to read.
        if (!part)
            return Color::Black;
        if (logInfo)
            Log::Info(
                this, "Get color from entity {0}. Render part renderers = {1}", entity, part->Renderers());
        const Hsv color = ToHsv(LightHashtagFunc::CalculateTotalColorOfMaterial(part->SharedMaterial()));
        // Only the brightness is capped, so the hue stays: with a cap of 1.4, a V of 1.8 becomes
        // 1.4, and 0.7 is left as it is.
        return FromHsv({color.h, color.s, std::min(color.v, brightest)}, true);
    }

    // Clear means that nothing has been read yet, and adds nothing to the alpha of the mix.
    Color startColor = Color::Clear, tinterColor = Color::Clear;
    bool needToUpdateStartColor = true, needToUpdateTinterColor = true;

    DESCRIBE(WaterColorMixer, Component,
        (onStartColorUpdated, onTinterColorUpdated, onFinalColorUpdated, ColorProgressToTinter, maxFinalAlpha,
            maxBaseColorValueOfHSV, maxTinterColorValueOfHSV, logInfo, baseEntity, tinterEntity),
        ((void(GameEntity*))BaseEntity, (void(GameEntity*))TinterEntity, SetBaseEntity, SetTinterEntity,
            UpdateColors))
};

}
