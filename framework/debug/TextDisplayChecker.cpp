/*
 * On enabling, notes how each text it finds is set and then loosens those settings; on disabling,
 * writes the noted ones back. Texts that appear in between are left alone.
 */
#include "engine/ui/graphics/UiText.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Lets all texts flow out of their rectangles, so that one sees which of them don't fit.
class TextDisplayChecker : public Component
{
public:
    // Read on enabling only, so a change takes effect after switching the component off and on.
    struct UiTextCheckSettings
    {
        bool enableBestFit = true;
        bool enableVerticleOverflow = true;

        DESCRIBE(UiTextCheckSettings, void, (enableBestFit, enableVerticleOverflow))
    };
    UiTextCheckSettings uiTextCheckSettings;

    void OnEnable() override
    {
        defaultStates.clear();
        for (UiText* text : Scenes::FindAll<UiText>()) {
            // Noted before the changes below, and both values even if just one is changed, so that
            // the way back needs no settings.
            defaultStates.push_back({text, text->BestFit(), text->VerticalOverflow()});
            if (uiTextCheckSettings.enableBestFit)
                text->BestFit(true);
            if (uiTextCheckSettings.enableVerticleOverflow)
                text->VerticalOverflow(VerticalOverflow::Overflow);
        }
    }
    void OnDisable() override
    {
        // Empties the list while going through it, so nothing is restored twice.
        for (const UiTextDefaultState& state : std::exchange(defaultStates, {})) {
            // The text may have been destroyed since it was noted.
            if (!state.uiText)
                continue;
            state.uiText->BestFit(state.bestFit);
            state.uiText->VerticalOverflow(state.verticleWrapMode);
        }
    }

private:
    struct UiTextDefaultState
    {
        Ref<UiText> uiText;
        bool bestFit;
        VerticalOverflow verticleWrapMode;
    };
    std::vector<UiTextDefaultState> defaultStates;

    DESCRIBE(TextDisplayChecker, Component, (uiTextCheckSettings))
};

}
