#pragma once
#include "game/entities/identity/EnumIdEmFxDict.h"

namespace framework {
class ColorPaletteColor;
class TemplateSpawner;
}

namespace game {

class EmFx;

/// How an effect's particles stand to the things around them.
enum class EmFxParticleVisibility
{
    Default = 0,
    Top = 1,  ///< Nothing hides them.
    TopUi = 2 ///< They are drawn with the interface.
};
DESCRIBE_ENUM(EmFxParticleVisibility, Default, Top, TopUi)

/// Which effect is to wrap a prop or the player, how it is drawn and what colour it has.
class EmFxDesign
{
public:
    struct OverrideColor
    {
        enum class OverrideMethod
        {
            None = 0,
            Tint = 1,
            InheritEntity = 2
        };

        OverrideMethod method = OverrideMethod::None;
        Ref<ColorPaletteColor> paletteColor; ///< Wins over the plain colour.
        engine::Color color{1, 1, 1, 1};

        engine::Color Color() const;
        void OnBeforeSerialize();

        DESCRIBE(OverrideColor, void, (method, paletteColor, color))
    };

    Ref<EmFx> fxTemplate;
    EnumIdEmFxDict::Id fxId{}; ///< Counts where there is no template.
    EmFxParticleVisibility particleVisibility = EmFxParticleVisibility::TopUi;
    OverrideColor overrideColor;

    EmFxDesign() = default;
    explicit EmFxDesign(EnumIdEmFxDict::Id fxId) : fxId(fxId) {}

    EmFx* FxTemplate() const;
    /// The new effect, which follows nothing yet; none without a template.
    EmFx* Spawn(TemplateSpawner* spawner = nullptr) const;

    DESCRIBE(EmFxDesign, void, (fxTemplate, fxId, particleVisibility, overrideColor))
};
DESCRIBE_ENUM(EmFxDesign::OverrideColor::OverrideMethod, None, Tint, InheritEntity)

}
